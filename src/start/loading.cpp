// The first scene of every run: brings the resources up to date, loads the city's pictures, then logs the player in.
#include "engine/button.h"
#include "engine/layout.h"
#include "engine/sound.h"
#include "engine/store.h"
#include "link/settings.h"
#include "model/language.h"
#include "model/state.h"
#include "start/login.h"
#include "start/update.h"
#include "tables/city.h"
#include "tables/text.h"
#include "ui/doors/start.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

#include <random>

// Runs in a fixed order: settled() starts the update, preload() follows it or takes its place, and
// finish() leads to the login once the last picture has answered.
class SceneLoading : public SceneBase {
public:
    explicit SceneLoading(std::string why) : why(std::move(why)) {
        resetState();
        loadLanguage();
        layout = &add(Layout::loadScene("layout/Scene_Loading.csb"));
        bar.emplace(*layout);
        login = &add<Login>(*bar);

        Audio::playMusic("loading", true);
        static std::mt19937 random{std::random_device{}()};
        auto& tips = config::tempLoadingTips;
        layout->find<Text>("txt_tip").setText(text((tips.begin() + long(random() % tips.size()))->tips));
        bar->say(109026);
    }

    void settled() override {
        if (!why.empty()) Alert::tell(why);
        // If start() returns false, loading begins at once. Otherwise done or failed calls
        // preload(), so it follows either way.
        if (!update.start()) preload();
    }
    void onKeyBack() override {}

private:
    void preload() {
        // The pictures share what the update has left of the bar: from 40 percent, 30 pictures
        // move it by 2 each, up to 100.
        float from = bar->percent(), step = (100 - from) / float(config::assets.size());
        auto loaded = std::make_shared<int>(0);
        for (auto& asset : config::assets)
            loadPicture(asset.texture, on(this, [=, this](bool) {
                // The result is ignored and every answer counts, so a picture that could not be
                // loaded does not keep finish() from being reached. The counter is shared by all
                // the callbacks.
                bar->moveTo(from + step * float(++*loaded), 5);
                if (*loaded == int(config::assets.size())) finish();
            }));
    }

    // Players who have bound another account choose how to log in.
    void showLoginChoices() {
        Node& account = layout->find("account");
        account.setVisible(true);
        if (config::settings.IS_HIDE_GOOGLE) account.find("btn_google").remove();
        bar->setVisible(false);
        auto choose = [this, &account] {
            account.setVisible(false);
            bar->setVisible(true);
            login->begin();
        };
        // All three buttons do the same and go on to login->begin(). seek() gives null for a
        // button that was removed above, and that one is skipped.
        for (const char* name : {"btn_facebook", "btn_google", "btn_guest"})
            if (auto* button = account.seek<Button>(name)) button->onTap(choose);
    }

    void finish() {
        bar->say(0);
        // With nothing stored the value is -1, so a new device goes straight to the login, as it
        // does with a stored 0.
        if (store::num("last_login_type", -1) > 0) showLoginChoices();
        else login->begin();
    }

    const std::string why;  // the player is here again
    Node* layout;
    // Optional because it needs the layout, which is loaded only in the constructor's body.
    std::optional<LoadingBar> bar;
    Login* login;
    // These callbacks use the bar, so start() is left to settled(), when the constructor has
    // finished building it.
    ResourceUpdate update{{
        .progress =
            [this](const std::string& asset, int percent) {
                bar->show(float(percent));
                bar->say(asset + std::to_string(percent));
            },
        .done =
            [this] {
                loadLanguage();  // its texts may have come just now
                preload();
            },
        .failed =
            [this](const std::string& why) {
                Toast::showTipsLogin(why);
                preload();  // what is there will do
            },
    }};
};

static const bool opened = cls::SceneLoading.opens<SceneLoading>();
