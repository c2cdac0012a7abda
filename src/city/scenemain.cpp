// The home city: its map with the controls over it.
#include "city/cityview.h"
#include "city/scene.h"
#include "engine/layout.h"
#include "engine/picture.h"
#include "engine/sound.h"
#include "engine/store.h"
#include "hud/hud.h"
#include "model/guide.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/doors/city.h"
#include "ui/doors/lord.h"
#include "ui/effects/celebration.h"
#include "ui/effects/horn.h"
#include "ui/effects/sounds.h"
#include "ui/openers.h"

using proxy::userProxy;

class SceneMain : public SceneBase {
public:
    explicit SceneMain(const CityVisit& visit) : visit(visit) {
        global.view = RootView::City;
        preloadGameEffect();
        Audio::playMusic(proxy::guideProxy.getStep() <= Guide::MARCH ? "world" : "main", true);

        // The map is added first, as a member, and the controls lie over it at 2; the tutorial
        // goes above both at 10.
        Node& layout = add(Layout::loadScene("layout/Scene_Main.csb"), 2);
        view.layout = &layout;
        addHud(layout);
        addBuilders(layout);
        addWeather(layout);
        addTaskTip(layout);
        addPointer(layout);
        addOverview(layout);
        addCastleLevel(layout);
        checkSubscriptions();
        // There may be no tutorial to make, and then nothing is added.
        if (auto tutorial = cls::Tutorial.make()) add(std::move(tutorial), 10);
        // Has to look at the visit here, since settled() empties it.
        if (visit.clouded) partClouds(*this);
    }

    void entered() override {
        setCastleSkin(global.castleSkin);
        celebrateLevels();
        PopupHorn::checkQueue();
    }

    // Both the forge and the visit are taken out as they are read, so a later call doesn't lead
    // the player there again. A visit that names a site goes before the forge, which is forgotten
    // all the same.
    void settled() override {
        const int forge = std::exchange(global.forgeToShow, 0);
        if (forge && visit.site < 0) visit = {.site = forge, .isPointed = false};
        view.visit(std::exchange(visit, {}));
        askForOpinion();
    }

    void onKeyBack() override {}  // it is the root of all other screens

private:
    static void askForOpinion() {
        constexpr const char* ASKED = "__has_show_comment__";
        if (userProxy.comment_reward || userProxy.getUserLevel() < 4 || store::flag(ASKED)) return;
        whenFree([]() -> Popup* {
            // The question waits for a free moment, so all may have changed by now: the player may
            // have left the city, or another wait may have asked already. The flag is set before
            // the popup is shown, which keeps it to one time.
            if (!isInCity() || store::flag(ASKED)) return nullptr;
            store::set(ASKED, true);
            return cls::PopupLike.show();
        });
    }

    CityView& view = add<CityView>();
    CityVisit visit;
};

// Hands the class to cls::SceneMain while static objects are set up, before any screen is opened.
static const bool opened = cls::SceneMain.opens<SceneMain>();
