// Looks for the nearest monster, ruin or field. The player's last choice is kept on the device.
#include "engine/store.h"
#include "link/request.h"
#include "model/global.h"
#include "model/palace.h"
#include "model/user.h"
#include "ui/cells/count.h"
#include "ui/cells/tabs.h"
#include "ui/doors/world.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "world/menu.h"
#include "world/scene.h"

using proxy::userProxy;

// A level of 0 asks for any level. Given an `answered`, it shows the loading sign and calls back
// once the reply is there; without one the search runs silently.
void findNearest(WorldCamera& camera, int type, int level, std::function<void()> answered) {
    if (answered) Alert::showLoading();  // a popup waits
    Request::send("CS_WORLD_GET_RESOURCE_POINT",
        onMap({{"x", userProxy.x}, {"y", userProxy.y}, {"type", type}, {"lv", level}}),
        {.screen = on(&camera, [&camera, answered = std::move(answered)](const Value& reply) {
            // Called before the result is looked at, so the waiting popup closes even if nothing
            // was found, and the toast or the moving map is not hidden behind it.
            if (answered) answered();
            const Value found = reply["typeList"][0];
            if (!found["x"]) return Toast::show(text(-7117));
            camera.scrollToPos({int(found["x"].num()), int(found["y"].num())});
        })});
}

namespace {
struct Quarry {
    const char* button;
    // A highest of 1 means that there are no levels to choose from; search() then sends 0.
    int type, highest;
    int castle = 0;  // the level that offers it
};
// The position here is also the index of the tab and of the level in the saved record. Moving or
// inserting an entry changes the meaning of what players have stored.
const Quarry KINDS[] = {{"btn_monster", MapObject::monster, 30}, {"btn_explore", 10006, 1},
    {"btn_food", resource::food.field, 7}, {"btn_wood", resource::wood.field, 7},
    {"btn_iron", resource::iron.field, 7, resource::iron.castleLevel},
    {"btn_silver", resource::silver.field, 7, resource::silver.castleLevel}};
constexpr int LAST = std::size(KINDS);  // its place among the player's levels is that of his last kind, from 1

Value records() { return Value::parse(store::text("worldSearchRecords")); }

// Writes the player's whole list anew, with 1 for levels never chosen. Wood, at index 3, with
// level 4 and no earlier record gives 1, 1, 1, 4, 1, 1 and then 4 for the last kind, counted from
// 1. Records of other players on the device are kept.
void remember(int kind, int64_t level) {
    const Value all = records(), before = all[UserProxy::uid];
    std::vector<Value> levels;
    for (int i = 0; i < LAST; ++i) levels.push_back(i == kind ? level : before[i].num(1));
    levels.push_back(kind + 1);
    store::set("worldSearchRecords", all.with(UserProxy::uid, Value::list(levels)).json());
}

class LayerWorldSearch : public FormPopup {
public:
    LayerWorldSearch() : FormPopup("layout/Layer_search.csb"), level(layout.find("count").add<CountChooser>()) {
        for (auto& kind : KINDS) {
            auto& button = layout.find<Button>(kind.button);
            // choose() and search() use the tab's index as an index into KINDS. That holds only
            // while the buttons removed here are the last of the table.
            if (userProxy.getLevel() < kind.castle) button.remove();
            else kinds.add(button);
        }
        // Set before the first kinds.choose() below, so that this choice can already fill in range
        // and level.
        kinds.onChoose = [this](int kind) { choose(kind); };
        const int last = int(records()[UserProxy::uid][LAST].num(1)) - 1;
        // With no record the default 1 less 1 gives the first tab. So does a stored kind that is
        // out of range or needs a higher castle than this player has.
        kinds.choose(last >= 0 && last < LAST && userProxy.getLevel() >= KINDS[last].castle ? last : 0);
        setTaps(layout, {{"btn_search", [this] { search(); }}});
    }

private:
    void choose(int kind) {
        const int highest = KINDS[kind].highest;
        // The range comes before the count, as the one left from the tab before may be too small:
        // 7 for a field, 30 for a monster.
        level.setRange({.most = highest});
        level.setCount(records()[UserProxy::uid][kind].num(1));
        setTexts(layout, {{"txt_most", fmt::format("/{}", highest)}});
    }

    void search() {
        const Quarry& quarry = KINDS[kinds.chosen()];
        // Saved before the request, so the choice is kept even if nothing is found.
        remember(kinds.chosen(), level.count());
        const bool hasLevels = quarry.highest > 1;
        if (auto* menus = TileMenus::live())
            findNearest(menus->camera, quarry.type, hasLevels ? int(level.count()) : 0, on(this, [this] { close(); }));
    }

    Tabs kinds;
    CountChooser& level;
};
const bool opened = cls::layer_world_search.opens<LayerWorldSearch>();
}  // namespace
