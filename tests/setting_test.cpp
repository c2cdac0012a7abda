// The settings: switches, the account and its logins, the language, codes.
#include "engine/bars.h"
#include "engine/edit.h"
#include "engine/sound.h"
#include "engine/store.h"
#include "link/plugin.h"
#include "model/global.h"
#include "model/language.h"
#include "model/notification.h"
#include "tests/play.h"
#include "ui/doors/lord.h"
#include "ui/doors/start.h"

using proxy::userProxy;

namespace {
// Takes the text the real scene is given and ignores it. It loads nothing, so a restart can be
// noticed without the client really starting over.
struct Restart : Scene {  // in the place of the loading scene
    explicit Restart(const std::string&) {}
};

class SettingScreens : public Play {
protected:
    // The Google login is written as number and address with a bar between: "g7" becomes the saved
    // id and the rest is what the account screen shows. The Facebook login has a number alone.
    SettingScreens() {
        connectState();
        config::settings.DEV_GOOGLE = "g7|aldwin@castle.example";
        config::settings.DEV_FACEBOOK = "f7";
        client.show<SceneBase>();
    }

    template <class Door>
    void open(const Door& door) {
        door.push();
        client.wait(0.5);
    }
    // The cast is to a reference, so a name that belongs to some other kind of node throws instead
    // of passing for an unchecked box.
    bool isChecked(std::string_view name) { return dynamic_cast<CheckBox&>(client.find(name)).checked(); }
    static bool hasRestarted() { return cls::SceneLoading.isRunning(); }

    // As a member it lasts as long as the fixture, so the replacement holds for one test and is in
    // place before the constructor's body runs.
    StandIn<Restart, decltype(cls::SceneLoading)> loading{cls::SceneLoading};
};
}  // namespace

// A switch changes for good only if the server accepts it. Logging in again shows which value was
// really stored, as the client then takes its state from the server.
TEST_F(SettingScreens, ARefusedSwitchGoesBack) {
    open(cls::SceneNotification);
    tap("notice_800003/btn_check");
    EXPECT_FALSE(proxy::notificationProxy.isOpen(800003));
    EXPECT_TRUE(proxy::notificationProxy.isOpen(800002));
    login();
    EXPECT_FALSE(proxy::notificationProxy.isOpen(800003)) << "the server keeps it";

    // Both requests that switches send now get a negative feedback added to their answers, which
    // the client has to treat as a refusal and put the check mark back. Clearing the additions
    // below makes the same tap succeed.
    server.additions["Message_Notification"] = server.additions["CS_PLAYER_SETTING"] = {{"feedback", -2103}};
    tap("notice_800002/btn_check");
    EXPECT_TRUE(isChecked("notice_800002/btn_check"));

    open(cls::SceneOptions);
    tap("equipment/btn_check");
    EXPECT_TRUE(isChecked("equipment/btn_check"));
    server.additions.clear();
    tap("equipment/btn_check");
    EXPECT_FALSE(isChecked("equipment/btn_check"));
    login();
    EXPECT_EQ(userProxy.isShowEquip, 0);

    tap("music/btn_check");
    tap("sounds/btn_check");
    EXPECT_FALSE(Audio::isMusicOn() || Audio::isEffectOn());
    EXPECT_TRUE(client.find("sounds/img_off").visible());
    tap("music/btn_check");
    tap("sounds/btn_check");
    EXPECT_TRUE(Audio::isMusicOn() && Audio::isEffectOn());
}

// Follows one login through its life: it is bound, refused to another castle, and finally used to
// come back from a new game. The saved account on the device is checked along the way, because the
// next start depends on it.
TEST_F(SettingScreens, ACastleIsBoundToALoginAndFoundByIt) {
    open(cls::SceneSetting);
    EXPECT_TRUE(client.sees("!")) << "it isn't safe yet";
    open(cls::SceneAccount);
    tap("google/btn_bind");
    EXPECT_TRUE(client.sees("aldwin@castle.example"));
    EXPECT_EQ(plugin::savedAccount().googleId, "g7");
    tap("bar/btn_back");
    EXPECT_FALSE(client.sees("!"));

    // Nobody else can have that login, and no other castle is behind the second one.
    EXPECT_EQ(
        server.answer("bindGoogle", {{"messageId", "bindGoogle"}, {"googleId", "g7"}}, "2000002")["feedback"].num(),
        -7114);
    open(cls::SceneSwitchAccount);
    tap("btn_facebook");
    EXPECT_TRUE(client.sees(text(105083)));
    EXPECT_FALSE(hasRestarted());

    // Only uid is named, so the other fields take their defaults and the device forgets the bound
    // login. The way back must therefore come from the server, which knows the castle behind "g7".
    plugin::saveAccount({.uid = "2000002"});  // he has begun a new game, and goes back
    tap("btn_google");
    EXPECT_TRUE(hasRestarted());
    EXPECT_EQ(plugin::savedAccount().uid, "1000001");
    for (auto* last : {"1000001", "2000002"}) {  // the next run begins so, whether or not he has entered his castle
        // The saved account has to win over the uid in the settings, both when they agree and when
        // the settings name the newer game.
        config::settings.DEV_UID = last;
        EXPECT_EQ(plugin::savedAccount().uid, "1000001");
    }
}

TEST_F(SettingScreens, AWorldThatHasLostALoginHearsOfItFromThePhone) {
    // Asks the server which castle a login leads to; an empty text means that there is none.
    auto castleOf = [this](const char* login) {
        return server.answer("switchGoogleId", {{"messageId", "switchGoogleId"}, {"googleId", login}})["uid"].text();
    };
    // Logs a castle in while the phone reports its login in the content, which gives the server
    // the chance to note it.
    auto enter = [this](const char* uid, const char* login) {
        server.answer("User_Login", {{"content", {{"googleId", login}}}}, uid);
    };
    // The first castle to report "g7" gets it, and the second one's report changes nothing. When
    // the first then reports "g8", that isn't noted either, since it already has a login.
    enter("1000001", "g7");
    enter("2000002", "g7");
    EXPECT_EQ(castleOf("g7"), "1000001") << "it belongs to one castle";
    enter("1000001", "g8");
    EXPECT_EQ(castleOf("g8"), "") << "and a castle has one";
}

TEST_F(SettingScreens, ADamagedDeviceGetsANewNumber) {
    // The stored number ends in a byte that is no digit, so it can't be used. A new one made of
    // digits must replace it, and the second call must return the same one, or the device would
    // change its identity with each question.
    store::set("__uid__", "17\xFF");
    const std::string number = plugin::getUid();
    EXPECT_EQ(number.find_first_not_of("0123456789"), number.npos);
    EXPECT_EQ(plugin::getUid(), number);
}

// The first tap only opens the question, and the login stays bound until it is confirmed. The kind
// of the last login is remembered even after unbinding.
TEST_F(SettingScreens, UnbindingAsksFirst) {
    open(cls::SceneAccount);
    tap("facebook/btn_bind");
    EXPECT_EQ(store::text("last_login_type"), "2");
    tap("facebook/btn_unbind");
    EXPECT_TRUE(userProxy.isBindGoogleOrFacebook());
    tap("btn_ok");
    EXPECT_FALSE(userProxy.isBindGoogleOrFacebook());
    EXPECT_EQ(plugin::savedAccount().facebookId, "");
    EXPECT_EQ(store::text("last_login_type"), "2");
}

// Starting over leaves the present castle behind, so one confirmation isn't enough: the first
// leads to a second question, and only that one gives the device another uid and restarts.
TEST_F(SettingScreens, ANewGameNeedsTwoAnswers) {
    open(cls::SceneAccount);
    tap("btn_start");
    tap("btn_ok");
    EXPECT_FALSE(hasRestarted());
    tap("btn_ok");
    EXPECT_TRUE(hasRestarted());
    EXPECT_NE(plugin::savedAccount().uid, "1000001");
    EXPECT_EQ(store::text("newgameStart"), "1");
}

TEST_F(SettingScreens, AnotherLanguageStartsAnew) {
    open(cls::SceneLanguage);
    tap("temp_de/tile");
    tap("btn_ok");
    EXPECT_TRUE(hasRestarted());
    EXPECT_EQ(chosenLanguage().language_code, "de");
}

// Without a code the popup stays open and says what is wrong, so the same popup can take the code
// afterwards. An accepted code closes it.
TEST_F(SettingScreens, AnEmptyGiftCodeIsntSent) {
    open(cls::SceneSetting);
    tap("btn_code/tile");
    tap("PopupActivationCode/btn_ok");
    EXPECT_TRUE(client.sees(text(-9003)));
    client.type("PopupActivationCode/edit", "WELCOME");
    tap("PopupActivationCode/btn_ok");
    EXPECT_FALSE(robot::find("PopupActivationCode"));
}

TEST_F(SettingScreens, AKindWordIsThankedForOnce) {
    const int64_t gold = userProxy.stock(resource::gold);
    EXPECT_GT(server.ask("User_comment")["gold"].num(), gold);
    // The second answer carries no gold, and a missing value counts as false. The login then has
    // to tell the client that the reward was taken.
    EXPECT_FALSE(server.ask("User_comment")["gold"]);
    login();
    EXPECT_TRUE(userProxy.comment_reward);
}

TEST_F(SettingScreens, DataProtectionHasItsOwnEntries) {
    open(cls::SceneSetting);
    EXPECT_FALSE(robot::find("btn_data"));
    global.gdpr = true;
    config::settings.SUPPORT_EMAIL = "help@castle.example";
    // The scene is opened a second time because its entries depend on settings that were changed
    // after the first one had been built.
    open(cls::SceneSetting);
    tap("btn_data/tile");
    EXPECT_TRUE(client.sees("help@castle.example"));
}
