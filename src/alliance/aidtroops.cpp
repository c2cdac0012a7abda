// Sends troops that help to defend the city of a member of the alliance.
#include "engine/bars.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/building.h"
#include "model/march.h"
#include "model/world.h"
#include "rules/marching.h"
#include "tables/city.h"
#include "ui/doors/alliance.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/openers.h"

namespace {
// Asks for the embassy of the receiver and the help already there, and lets troops be sent only
// when the reply leaves room for more.
class SoldierAid : public FormPopup {
public:
    SoldierAid(const MapObject& city, bool toWorld)
        : FormPopup("layout/Node_SoldierAid.csb"), city(city), toWorld(toWorld) {
        setTexts(layout, {{"txt_content", ""}});
        layout.find("troops").setVisible(false);
        // Stays off until show() has worked out the room; before that, room is 0 and a march would
        // start with no place for troops.
        allow(false);
        setTaps(layout, {{"btn_cancel", [this] { close(); }}, {"btn_ok", [this] { march(); }}});
        Request::send("Guild_Get_BuildingLv", {{"buildingCode", building::embassy}, {"fid", city.uid}},
            {.screen = on(this,
                 [this](const Value& reply) { show(int(reply["buildingLv"].num()), reply["totalAidArmy"].num()); })});
    }

private:
    void allow(bool sends) {
        auto& button = layout.find<Button>("btn_ok");
        button.setEnabled(sends);
        button.setBright(sends);
    }

    void show(int embassy, int64_t troops) {
        setTexts(layout, {{"txt_content", embassy ? 115152 : 115174}});
        // Without an embassy the text says so, and the button and the bar stay as the constructor
        // left them.
        if (!embassy) return;
        // The level is capped at topLevel, and the empty Buffs means that no bonus is counted. The
        // result also divides below, so it has to be above 0. If 5000 fit and 2000 are there, the
        // bar stands at 40 and 3000 may still come; with no room left the button stays off.
        const int64_t most = marching::alliedRoom(std::min(embassy, topLevel), Buffs{});
        setTexts(layout, {{"txt_count", number_format(troops) + "/" + number_format(most)}});
        layout.find<Bar>("bar_count").setPercent(100 * float(troops) / float(most));
        layout.find("troops").setVisible(true);
        room = most - troops;
        allow(room > 0);
    }

    void march() {
        if (!proxy::unionMemberProxy.getMemberByUid(city.uid)) return close();  // he has left meanwhile
        // Order and setup are put together before close(), so that nothing of this popup is read
        // once it is closed.
        const Value order{
            {"type", March::reinforce}, {"toPosX", city.x}, {"toPosY", city.y}, {"uid", city.uid}, {"size", 2}};
        const MarchSetup setup{.toWorld = toWorld, .room = room};
        close();
        openNetSceneMarch(order, setup);
    }

    // A copy, because the city is needed again at the tap, when the object passed in may be gone.
    const MapObject city;
    const bool toWorld;
    int64_t room = 0;
};
const bool opened = cls::SoldierAid.opens<SoldierAid>();
}  // namespace
