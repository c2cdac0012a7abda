// The battle field: a map of its own, on which lords of several kingdoms meet. The engine is that of the world.
#include "engine/notice.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"
#include "world/mapscene.h"
#include "world/menu.h"

using proxy::userProxy;

static void leaveField() { openKingdom(userProxy.kingdom, {}); }
// The field is left in the handler of the server's reply, not at the tap, so the user stays where
// he is until the quitting has gone through.
static void quit() {
    submit({.question = text(133002),
        .button = text(115039),
        .isGrave = true,
        .message = "SERVERS_WAR_QUIT",
        .screen = [](const Value&) { leaveField(); }});
}

static TileTarget emptyTile(Tile tile) { return {tile, "space", {}, "sound50"}; }

// Search and locations are taken out of the shared map layout, and btn_quit is given the way out
// of the field.
static void changeControls(Node& layout) {
    for (auto* name : {"btn_search", "btn_locations"}) layout.find(name).remove();
    setTexts(layout, {{"txt_kingdom", 6403032}});
    setTaps(layout, {{"btn_quit", quit}});
}

// The functions for places are empty on purpose: the field adds none and asks for none, but the
// map still gets something it can call.
static const MapKind FIELD{.view = RootView::BattleField,
    .land = "world/battleField1",
    .picture = "world/thumb_field.jpg",
    .addPlaces = [](World&) {},
    .askForPlaces = [] {},
    .emptyTile = emptyTile,
    .changeControls = changeControls};

class SceneBattleField : public MapScene {
public:
    explicit SceneBattleField(const WorldVisit& visit) : MapScene(FIELD, visit, startOf(visit)) {
        // Watches for the end of the user's stay: once he no longer counts as being in the field,
        // he is told so and sent back to his own kingdom.
        listen(this, notice::SERVER_TIME_CHANGED, [](const Value&) {
            if (userProxy.isInBattleField()) return;
            Toast::show(text(6403040));
            leaveField();
        });
    }

private:
    // Static, because it is called for the base class before this object is built. A negative x
    // means that the visit names no tile, and the user's own place in the field is taken; 0 is a
    // valid x.
    static Tile startOf(const WorldVisit& visit) {
        auto& own = userProxy.getBattleField();
        return visit.x >= 0 ? Tile{visit.x, visit.y} : Tile{own.x, own.y};
    }
};

static const bool opened = cls::SceneBattleField.opens<SceneBattleField>();
