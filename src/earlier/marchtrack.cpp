// The earlier ways to show marches, on the map that is open. Drive scripts choose them:
//   open MarchTrack [{"numInLine": [8, 6, 8, 2, 0.8, 0.8], "fadesIn": true, "isSilent": true}]
//   open WorldTrack      open MarchTrack.pause, .resume or .stand for the player's own
#include "model/march.h"
#include "ui/doors/world.h"
#include "world/marchmenu.h"
#include "world/menu.h"

static MarchTrack* liveTrack() {
    auto* menus = TileMenus::live();
    return menus ? menus->camera.world.seek<MarchTrack>("marchTrack") : nullptr;
}

static void choose(const MarchLook& look) {
    auto* track = liveTrack();
    if (!track) return;
    track->setLook(look);
    track->onTapped = [track](int64_t id) {
        auto& menus = *TileMenus::live();
        menus.removeTip(true);
        const March* march = proxy::marchProxy.getMarch(id);
        if (Popup* menu = march ? cls::TipMarchArmy.show(id) : nullptr) goAlong(*menu, *march, *track, menus.camera);
    };
}

constexpr MarchLook EARLIER{.size = 0.75f, .slowest = 64, .fastest = 64, .staging = {.fight = 8}};

// In a rank of each kind, then how far apart they are, and the ranks.
static void openMarchTrack(const Value& told) {
    const Value& options = told[0];
    MarchLook look = EARLIER;
    RankLook& ranks = look.staging.ranks;
    if (const Value& line = options["numInLine"]) {
        for (size_t i = 0; i < ranks.numInLine.size(); ++i) ranks.numInLine[i] = int(line[i].num());
        if (line[4]) ranks.gap = float(line[4].real());
        if (line[5]) ranks.depth = float(line[5].real());
    }
    look.staging.fadesIn = options["fadesIn"].flag();
    look.staging.isSilent = options["isSilent"].flag();
    choose(look);
}

static void openWorldTrack(const Value&) {
    MarchLook look = EARLIER;
    look.footprints = "ui/world_track.png";
    look.size = 0.5f;
    look.staging.ranks = {.gap = 0.7f, .most = 1};
    look.staging.fadesIn = 2;
    choose(look);
}

template <class F>
static void addOrder(const char* name, F give) {
    addDoor(name, [give](const Value&) {
        auto* track = liveTrack();
        for (auto* march : proxy::marchProxy.getMyActions())
            if (auto* troops = track ? track->getTroops(march->id) : nullptr) give(*troops);
    });
}

static const bool opened = [] {
    addDoor("MarchTrack", openMarchTrack);
    addDoor("WorldTrack", openWorldTrack);
    addOrder("MarchTrack.pause", [](MarchTroops& troops) { troops.setPaused(true); });
    addOrder("MarchTrack.resume", [](MarchTroops& troops) { troops.setPaused(false); });
    addOrder("MarchTrack.stand", [](MarchTroops& troops) { troops.playStand(); });
    return true;
}();
