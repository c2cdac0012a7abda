// The moderators: players who help others. One can write to them, and become one.
#include "link/plugin.h"
#include "link/settings.h"
#include "model/user.h"
#include "ui/doors/chat.h"
#include "ui/doors/lord.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
class SceneContactMod : public Screen {
public:
    SceneContactMod() : Screen("layout/Scene_ContactMod.csb", 132000) {
        setTaps(layout,
            {{"btn_contactMod",
                 [] {
                     // The same chat that contactUs in the settings opens where there is no
                     // customer service: uid 0 under the name MOD.
                     cls::SceneChat.push(Value{{"uid", 0}, {"name", "MOD"}});
                 }},
                {"btn_becomeMod",
                    [] {
                        constexpr int LEAST_LEVEL = 10;
                        // Level 10 is enough; level 9 gets the message instead.
                        if (proxy::userProxy.getUserLevel() >= LEAST_LEVEL) cls::SceneBecomeMod.push();
                        else Toast::show(text(101210));
                    }},
                {"btn_language", [] { cls::SceneModLanguage.push(); }}, {"btn_contactGM", plugin::openFacebookPage}});
        // Hidden where the settings give no address of a fan page.
        layout.find("btn_contactGM").setVisible(!config::settings.FAN_PAGE_URL.empty());
    }
};

class SceneBecomeMod : public Screen {
public:
    // All that it shows comes from the layout; no taps are set here.
    SceneBecomeMod() : Screen("layout/Scene_BecomeMod.csb", 132000) {}
};

class SceneModLanguage : public Screen {
public:
    SceneModLanguage() : Screen("layout/Scene_ModLanguage.csb", 132000, {.resources = false}) {}
};
}  // namespace

// Each door is opened only if the one before gave true, since && stops at the first false.
static const bool opened = cls::SceneContactMod.opens<SceneContactMod>() &&
                           cls::SceneBecomeMod.opens<SceneBecomeMod>() &&
                           cls::SceneModLanguage.opens<SceneModLanguage>();
