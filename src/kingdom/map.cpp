// All kingdoms on one map. A tap on an open one leads to its world.
#include "engine/layout.h"
#include "engine/mapview.h"
#include "link/request.h"
#include "model/user.h"
#include "tables/realm.h"
#include "ui/doors/kingdom.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"

namespace {
constexpr const char* LAYOUT = "layout/Layer_Kindom.csb";

struct Kingdom {
    int sid = 0, state = 1;  // open where nothing is told
    std::string kindomName, kingName;
    int flagId = 0;
    FIELDS(sid, state, kindomName, kingName, flagId)
};

// The window opens before anything is known of the kingdoms: one bare sheet lies there until the
// reply comes, then show() lays the sheets anew and puts the kingdoms on them.
class KindomLayout : public Popup {
public:
    KindomLayout() : Popup({.closesOnTap = false}), layout(add(Layout::loadLayer(LAYOUT), 1)), map(add<MapView>()) {
        setTaps(layout, {{"btn_close", [this] { close(); }}});
        map.setSize(director().window());
        map.setZoomLimits(0.5f, 1.4f);
        addSheets(1);
        Alert::showLoading(this);
        Request::sendService("getAllServers", {{"uid", UserProxy::uid}},
            {.screen = on(this, [this](const Value& reply) { show(reply["servers"]); })});
    }

private:
    static constexpr int ON_SHEET = 8;  // kingdoms

    // Lays across × across sheets, column by column, and drops all that lay on the map, kingdoms
    // too, so kingdoms are added after it. It also reads the picture's size into sheet, which
    // placeOf() needs.
    void addSheets(int across) {
        map.content().removeChildren();
        for (int i = 0; i < across * across; ++i) {
            auto& land = map.content().add<Image>("world/serMap.png");
            land.setAnchor({0, 0});
            sheet = land.size();
            land.setPosition(float(i / across) * sheet.width, float(i % across) * sheet.height);
        }
        map.setInnerSize({sheet.width * float(across), sheet.height * float(across)});
    }

    // They fill a square of sheets, with a sheet of empty land round them.
    void show(const Value& servers) {
        // Finds the smallest square with room for all: 8 kingdoms fit on 1 sheet, 9 need 2 × 2. An
        // empty list leaves 0, but then the loop below doesn't run and placeOf() never divides by
        // it.
        int across = 0;
        while (ON_SHEET * across * across < int(servers.size())) ++across;
        addSheets(across + 2);
        constexpr float OVERVIEW = 0.8f;
        for (size_t i = 0; i < servers.size(); ++i) {
            const auto kingdom = read<Kingdom>(servers[i]);
            const Vec2 at = placeOf(int(i), across);
            addKingdom(kingdom, at);
            if (kingdom.sid == proxy::userProxy.kingdom) map.moveTo(map.offsetFor(at, OVERVIEW), OVERVIEW, 0.5);
        }
    }

    // Two by two, along the lowest fourth of all sheets in a row, then along the next.
    Vec2 placeOf(int index, int across) const {
        // With across = 2 a group has 4 kingdoms. Index 5 is inGroup 1 of group 1: slot 1 * 2 + 1
        // + 1 = 4 on the first inner sheet. Index 16 begins group 4, which is back at slot 1 but
        // one row of sheets further. Slots are thus numbered from 1 to 8.
        const int inGroup = index % (2 * across), group = index / (2 * across);
        const auto& slot = config::kingdomSlots[group % 4 * 2 + inGroup % 2 + 1];
        return {
            float(inGroup / 2 + 1) * sheet.width + float(slot.x), float(group / 4 + 1) * sheet.height + float(slot.y)};
    }

    void addKingdom(const Kingdom& kingdom, Vec2 at) {
        Node& place = map.content().add<FormNode>(LAYOUT, "kingdom");
        place.setName(fmt::format("kingdom_{}", kingdom.sid));
        place.setAnchor({0.5f, 0.5f});
        place.setPosition(at);
        const std::string king = kingdom.kingName.empty() ? text(110077) : kingdom.kingName;
        setTexts(place, {{"txt_name", kingdom.kindomName}, {"txt_king", text(110037) + ": " + king}});
        auto& flag = place.find<Image>("img_flag");
        const auto* row = config::tempCountryFlagList.find(kingdom.flagId);
        // A flag that the table doesn't know is hidden, and no picture is asked for.
        flag.setVisible(row);
        if (row) flag.setPicture(fmt::format("flag/{}.png", row->flagpic));
        const bool isOwn = kingdom.sid == proxy::userProxy.kingdom;
        place.find("img_own").setVisible(isOwn);
        if (isOwn) place.find<Image>("plate").setPicture("ui/kit/button_blue.png");
        constexpr int OPEN = 1;
        place.find("img_lock").setVisible(kingdom.state != OPEN);
        place.find<Image>("img_palace").setGray(kingdom.state != OPEN);
        // The sid is copied, as the kingdom itself lives only for one turn of the loop in show().
        press(place, {.slack = 20}, [sid = kingdom.sid] { openKingdom(sid, {}); });
    }

    Node& layout;
    MapView& map;
    // Size of one sheet, set by addSheets().
    Size sheet;
};
const bool opened = cls::KindomLayout.opens<KindomLayout>();
}  // namespace
