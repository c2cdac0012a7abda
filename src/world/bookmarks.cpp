// The places that the player has marked. A tap brings the map there.
#include "engine/tableview.h"
#include "model/global.h"
#include "model/location.h"
#include "model/user.h"
#include "model/world.h"
#include "tables/resources.h"
#include "ui/cells/tabs.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/screen.h"
#include "world/menu.h"

using proxy::locationProxy;

namespace {
struct Look {
    std::string name, picture;
};

// For a field, status says which resource it yields. If no resource matches, the mark keeps its
// own name and gets the picture of kind 0.
Look lookOfField(const Bookmark& mark) {
    auto* resource = findGain(&Resource::field, mark.status);
    if (!resource) return {mark.name, objectKind(0).picture};
    return {levelText(text(resource->fieldName), mark.lv), fmt::format("world/resource_{}.png", mark.status)};
}

Look lookOfCastle(const Bookmark& mark) {
    return {lordName(mark.guildShortName, mark.uname),
        mark.status == MapObject::RAIDERS ? "world/resrobots.png" : castlePicture(mark.lv)};
}

// Builds the look in layers: the kind's name and picture, then those of a field or castle, then
// the mark's own name over them.
Look plainLookOf(const Bookmark& mark) {
    // A kind without a name is shown as kind 0, the land.
    const ObjectKind &land = objectKind(0), &there = objectKind(mark.id), &kind = there.name ? there : land;
    Look look{text(kind.name), kind.picture};
    if (mark.id == MapObject::resource) look = lookOfField(mark);
    else if (mark.id == MapObject::castle) look = lookOfCastle(mark);
    // A name equal to that of plain land counts as none given, so the name found above stays.
    if (mark.name != text(land.name)) look.name = mark.name;
    return look;
}

// Adds the level to a castle's name for the list only. The edit popup gets plainLookOf, so the
// level doesn't end up in the name that is edited.
Look lookOf(const Bookmark& mark) {
    Look look = plainLookOf(mark);
    if (mark.id == MapObject::castle) look.name = levelText(look.name, mark.lv);
    return look;
}

class LocationItem : public FormNode {
public:
    LocationItem() : FormNode("layout/Node_LocationItem.csb") {}

    void show(const Bookmark& mark) {
        const Look look = lookOf(mark);
        setTexts(*this, {{"txt_name", look.name}, {"txt_location", placeText(mark.x, mark.y)}});
        // Picture and frame quality by mark.type, so the order must follow Bookmark's types from
        // favorite to enemy. The empty first entry isn't read: isMarked guards both uses.
        static constexpr std::pair<const char*, int> MARKS[] = {{}, {"like", 4}, {"friend", 1}, {"enemy", 5}};
        const bool isMarked = mark.type >= Bookmark::favorite && mark.type <= Bookmark::enemy;
        find("img_mark").setVisible(isMarked);
        if (isMarked) find<Image>("img_mark").setPicture(fmt::format("world/{}.png", MARKS[mark.type].first));
        find<Image>("frame").setPicture(fmt::format("ui/kit/quality_{}.png", isMarked ? MARKS[mark.type].second : 0));
        auto& icon = find<Image>("img_icon");
        icon.setPicture(look.picture);
        const Size size = icon.size(), room = find("picture").size();
        // The smaller ratio fits the whole picture without distortion: 200 × 100 in a room of 100
        // × 100 is scaled by 0.5. The size is read after the picture is set.
        icon.setScale(std::min(room.width / size.width, room.height / size.height));
    }
};

class SceneLocations : public Screen {
public:
    SceneLocations() : Screen("layout/Scene_Locations.csb", 108521), table(layout.find<TableView>("list")) {
        table.setCells([] { return std::make_unique<LocationItem>(); },
            [this](LocationItem& row, int index) { fill(row, marks[size_t(index)]); });
        // The index of a tab is cast to Bookmark::Type in refresh, so this order has to match that
        // enum.
        for (auto* tab : {"tab_all", "tab_like", "tab_friend", "tab_enemy"}) tabs.add(layout.find<Button>(tab));
        tabs.onChoose = [this](int) { refresh(); };
        // Comes last, when the cells and onChoose are in place to fill the list.
        tabs.choose(Bookmark::all);
    }

private:
    void refresh() {
        constexpr float ROW_HEIGHT = 140;
        // Replaced before the reload, because the cells read marks by index.
        marks = locationProxy.get(Bookmark::Type(tabs.chosen()));
        table.reload(marks.size(), ROW_HEIGHT);
        layout.find("none").setVisible(marks.empty());
    }

    void fill(LocationItem& row, const Bookmark& mark) {
        row.show(mark);
        // The handlers copy the mark: refresh replaces the vector, and a reference into it would
        // dangle.
        setTaps(row, {{"btn_edit", [this, mark] { edit(mark); }}, {"btn_delete", [this, mark] { askToDelete(mark); }}});
        press(row, {.slack = 20}, [mark] {
            const int home = proxy::userProxy.kingdom;  // all marks are of it
            // If the map shows another kingdom, home is opened at the mark. Otherwise this screen
            // is popped and the map's camera scrolls there, provided that a TileMenus is live.
            if (global.toKingdomSid != home) return openKingdom(home, {.x = mark.x, .y = mark.y});
            director().pop();
            if (auto* menus = TileMenus::live()) menus->camera.scrollToPos({mark.x, mark.y});
        });
    }

    void edit(const Bookmark& mark) {
        cls::PopupSaveLocation.show(mark.x, mark.y, plainLookOf(mark).name, on(this, [this] { refresh(); }));
    }

    void askToDelete(const Bookmark& mark) {
        // The list is refreshed from the reply, not at once, so the row stays until then.
        submit({.question = text(108526),
            .button = text(108523),
            .isGrave = true,
            .message = "World_Delete_Location",
            .content = {{"x", mark.x}, {"y", mark.y}},
            .screen = on(this, [this](const Value&) { refresh(); })});
    }

    TableView& table;
    Tabs tabs;
    std::vector<Bookmark> marks;
};
const bool opened = cls::SceneLocations.opens<SceneLocations>();
}  // namespace
