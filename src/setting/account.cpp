// Logins outside the game: bound to one, a castle is safe, and any phone can go to it.
#include "engine/store.h"
#include "engine/timer.h"
#include "link/plugin.h"
#include "link/request.h"
#include "model/user.h"
#include "ui/doors/lord.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/reboot.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// GOOGLE and FACEBOOK are the two of these, and the code below tells them apart by address. Pass a
// House by reference: a copy of GOOGLE would be handled as Facebook.
struct House {  // that gives logins
    const char *row, *id;
    int name;
    std::string Player::*held;
    void (*ask)(plugin::Heard);
    void (*leave)(plugin::Heard);
    void (*choose)(plugin::Heard);
    const char *bind, *unbind, *change;  // messages
    // Stored as last_login_type after binding; a new game stores 0 there.
    const char* loginType;
};
const House GOOGLE{"google", "googleId", 105073, &Player::googleId, plugin::bindGoogle, plugin::removeBindGoogle,
    plugin::switchGoogleAccount, "bindGoogle", "removeBindGoogle", "switchGoogleId", "1"};
const House FACEBOOK{"facebook", "facebookId", 105072, &Player::facebookId, plugin::bindFacebook,
    plugin::removeBindFacebook, plugin::switchFacebookAccount, "bindFacebook", "removeBindFacebook", "switchFacebookId",
    "2"};

// The state, and with it the phone, which logs in with this castle from now on.
void setBound(const House& house, const Value& id, const Value& email) {
    if (&house == &GOOGLE) userProxy.setBind(id, {}, email);
    else userProxy.setBind({}, id, {});
    // Reads the ids back from userProxy, so it has to come after setBind.
    plugin::saveAccount({UserProxy::uid, userProxy.googleId, userProxy.facebookId, userProxy.googleEmail});
}

// Shows which logins are bound and lets him bind, unbind, switch or start anew. Binding and
// unbinding go first to the plugin for the login, then to the server, and only the success handler
// changes userProxy and the saved account; the rows are then drawn again from userProxy.
class SceneAccount : public Screen {
public:
    SceneAccount() : Screen("layout/Scene_Account.csb", 105253) {
        updateHead(layout.find<Image>("img_head"), userProxy.image, userProxy.head);
        setTexts(layout, {{"txt_name", text(6510009, userProxy.name, userProxy.kingdom)},
                             {"txt_level", text(109080, userProxy.getUserLevel())}});
        // The handlers keep these pointers for later; they stay good because both houses are
        // constants of the file.
        for (auto* house : {&GOOGLE, &FACEBOOK}) {
            Node& row = layout.find(house->row);
            setTexts(row, {{"txt_house", house->name}});
            setTaps(row, {{"btn_bind",
                              [this, house] {
                                  house->ask(
                                      on(this, [this, house](const std::string& login) { bind(*house, login); }));
                              }},
                             {"btn_unbind", [this, house] { askToUnbind(*house); }}});
        }
        setTaps(layout,
            {{"btn_switch", [] { cls::SceneSwitchAccount.push(); }}, {"btn_start", [this] { askForNewGame(); }}});
        refresh();
    }

private:
    void refresh() {
        for (auto* house : {&GOOGLE, &FACEBOOK}) {
            Node& row = layout.find(house->row);
            const std::string& id = userProxy.*house->held;
            // Only Google has an e-mail, shown in place of the bare id when there is one.
            const bool hasEmail = house == &GOOGLE && !userProxy.googleEmail.empty();
            setTexts(row, {{"txt_login", id.empty() ? text(105230) : hasEmail ? userProxy.googleEmail : id}});
            row.find("btn_bind").setVisible(id.empty());
            row.find("btn_unbind").setVisible(!id.empty());
        }
        setTexts(layout, {{"txt_status", userProxy.isBindGoogleOrFacebook()
                                             ? text(105255) + text(105258)
                                             : text(105255) + text(103748) + "\n" + text(105257) + text(105258)}});
    }

    // Google tells its id and the e-mail: "id|e-mail".
    void bind(const House& house, const std::string& login) {
        // Without a '|' the cut is the end of the text, so all of it is the id. "12|a@b" gives 12
        // and a@b, "12" gives 12 and an empty e-mail; the second min keeps substr from starting
        // past the end, which would throw.
        const size_t cut = std::min(login.find('|'), login.size());
        if (cut == 0) return;  // he has thought better of it
        Value beside{{house.id, login.substr(0, cut)}};
        if (&house == &GOOGLE) beside = beside.with("googleEmail", login.substr(std::min(cut + 1, login.size())));
        Alert::showLoading();
        Request::sendService(house.bind, {},
            {.success =
                    [&house](const Value& reply) {
                        // Has to run before the message below, which sends the ids as userProxy
                        // then holds them.
                        setBound(house, reply[house.id], reply["googleEmail"]);
                        store::set("last_login_type", house.loginType);
                        Request::send(
                            "Bind_Account", {{"googleId", userProxy.googleId}, {"facebookId", userProxy.facebookId}});
                    },
                .screen = on(this, [this](const Value&) { changed(-7112); }),
                .beside = beside});
    }

    // Asks first, then has the plugin let go of the login, and only then tells the server. The
    // lambda ignores the text that the plugin hands it.
    void askToUnbind(const House& house) {
        auto unbind = [this, &house](const std::string&) {
            Alert::showLoading();
            Request::sendService(house.unbind, {},
                {.success = [&house](const Value&) { setBound(house, "", ""); },
                    .screen = on(this, [this](const Value&) { changed(-7113); }),
                    .beside = {{house.id, userProxy.*house.held}}});
        };
        Alert::ask(
            {.words = text(105067), .button = text(105068), .isGrave = true, .then = on(this, [this, &house, unbind] {
                 house.leave(on(this, unbind));
             })});
    }

    void changed(int message) {
        refresh();
        Toast::show(text(message));
    }

    // Two questions in a row stand before the new game: 105089 for a bound castle or 105265 for an
    // unbound one, then 105081 for both. startAnew runs only when both are agreed to.
    void askForNewGame() {
        auto ask = [](int question, Alert::Do then) {
            Alert::ask({.words = text(question), .button = text(105263), .isGrave = true, .then = std::move(then)});
        };
        // Written from the end backwards: sure holds the second question, which comes up 0.2
        // seconds after the first is agreed to.
        auto sure = on(this, [this, ask] { ask(105081, on(this, [this] { startAnew(); })); });
        ask(userProxy.isBindGoogleOrFacebook() ? 105089 : 105265, on(this, [this, sure] { after(this, 0.2, sure); }));
    }

    void startAnew() {
        Alert::showLoading();
        Request::sendService("newgame", {},
            {.success =
                    [](const Value& reply) {
                        const std::string uid = reply["uid"].text();
                        // Without a uid nothing is saved, and the handler for the screen makes the
                        // same check, so the old castle stays and the game doesn't restart.
                        if (uid.empty()) return;
                        // Only the uid is given, so the old castle's logins aren't carried over to
                        // the new one.
                        plugin::saveAccount({.uid = uid});
                        store::set("newgameStart", "1");
                        store::set("last_login_type", "0");
                    },
                .screen = on(this, [](const Value& reply) {
                    if (!reply["uid"].text().empty()) reboot();
                })});
    }
};

class SceneSwitchAccount : public Screen {
public:
    SceneSwitchAccount() : Screen("layout/Scene_SwitchAccount.csb", 105282) {
        for (auto* house : {&GOOGLE, &FACEBOOK})
            setTaps(layout, {{fmt::format("btn_{}", house->row), [this, house] {
                                  house->choose(on(this, [this, house](const std::string& id) { go(*house, id); }));
                              }}});
    }

private:
    void go(const House& house, const std::string& id) {
        Alert::showLoading();
        Request::sendService(house.change, {},
            {.screen = on(this,
                 [](const Value& reply) {
                     // Any flag but 1 means no move: he gets a message and the saved account stays
                     // as it was.
                     if (reply["flag"].num() != 1) return Toast::show(text(105083));
                     // The account has to be saved before the restart, which logs in with what the
                     // phone keeps.
                     plugin::saveAccount(read<plugin::Account>(reply));
                     reboot();
                 }),
                .beside = {{house.id, id}}});
    }
};
}  // namespace

// Runs when the program's static objects are set up, so nobody has to call in here; the second
// door is opened only if the first opens() gave true.
static const bool opened =
    cls::SceneAccount.opens<SceneAccount>() && cls::SceneSwitchAccount.opens<SceneSwitchAccount>();
