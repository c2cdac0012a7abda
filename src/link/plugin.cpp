/*
 * Stands in for the phone's services, with answers from the DEV_ settings, the local store and web
 * pages. Logins and messages to the callback go through after() with no delay, while the
 * subscription status and the picture are handed over within the call itself. Accounts lie in the
 * store as JSON, one key per device, and login() names the uid that saveAccount() last put under
 * the key of DEV_UID.
 */
#include "link/plugin.h"

#include "engine/app.h"
#include "engine/edit.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "link/request.h"
#include "link/settings.h"
#include "tables/text.h"

#include <random>

static std::function<void(const std::string&)> callback;

// The callback is looked up when the timer fires, not when the message is posted, so one that is
// set in between still hears it.
static void answer(const std::string& message) {
    after(nullptr, 0, [message] {
        if (callback) callback(message);
    });
}

void plugin::setCallback(std::function<void(const std::string&)> heard) { callback = std::move(heard); }

void plugin::login() {
    // The empty places keep the positions: split at "|", the uid is part 1, the token part 2 and
    // the installation part 6.
    answer(fmt::format("login|{}|{}||||{}", savedAccount().uid, config::settings.DEV_TOKEN, getUid()));
}

void plugin::logout() { answer("logout"); }

static void tell(const std::string& login, plugin::Heard heard) {
    after(nullptr, 0, [login, heard = std::move(heard)] { heard(login); });
}
void plugin::bindGoogle(Heard heard) { tell(config::settings.DEV_GOOGLE, std::move(heard)); }
void plugin::bindFacebook(Heard heard) { tell(config::settings.DEV_FACEBOOK, std::move(heard)); }
void plugin::removeBindGoogle(Heard heard) { tell("", std::move(heard)); }
void plugin::removeBindFacebook(Heard heard) { tell("", std::move(heard)); }
// Only the id is wanted here: "id|e-mail" gives "id". Without a bar find() returns npos, and
// substr() takes the whole login.
void plugin::switchGoogleAccount(Heard heard) {
    const std::string& login = config::settings.DEV_GOOGLE;
    tell(login.substr(0, login.find('|')), std::move(heard));
}
void plugin::switchFacebookAccount(Heard heard) { tell(config::settings.DEV_FACEBOOK, std::move(heard)); }

// Each development account is a device of its own.
static std::string accountKey(const std::string& device) { return "account_" + device; }

// The three uids are copied into the list before the first write, so savedAccount() still names
// the account being left. With DEV_UID 7, 8 saved and 9 coming, the same record goes under the
// keys of 7, 8 and 9.
void plugin::saveAccount(const Account& account) {
    const Value record{{"uid", account.uid}, {"googleId", account.googleId}, {"facebookId", account.facebookId},
        {"googleEmail", account.googleEmail}};
    // The next run may begin as who has played last, whom he leaves now or whom he goes to.
    for (auto& device : {config::settings.DEV_UID, savedAccount().uid, account.uid})
        store::set(accountKey(device), record.json());
}

// Reads under DEV_UID, whoever plays now; the uid starts as DEV_UID and the stored record is
// filled in over it.
plugin::Account plugin::savedAccount() {
    Account account{.uid = config::settings.DEV_UID};
    fill(account, Value::parse(store::text(accountKey(config::settings.DEV_UID))));
    return account;
}

std::string plugin::getUid() {
    static constexpr auto KEY = "__uid__";
    std::string id = store::text(KEY);
    // all_of() is true for an empty text, too, hence the separate test for that below.
    const bool isWhole = std::ranges::all_of(id, [](unsigned char c) { return std::isalnum(c); });  // files suffer
    if (!id.empty() && isWhole) return id;
    std::random_device random;
    // Seconds and six padded digits: second 1700000000 with 42 gives "1700000000000042".
    id = fmt::format("{}{:06}", wallTime() / 1000, random() % 1'000'000);
    store::set(KEY, id);
    return id;
}

// Six to the dollar, rounded up: 4.99 gives 29.94 and shows as 30. The tiny subtraction keeps a
// product that floating point lifts just above 30 from becoming 31.
std::string plugin::shownPrice(double dollars) { return number_format(int64_t(std::ceil(dollars * 6 - 1e-6))); }

void plugin::getSubStatus(
    const std::string&, const std::string&, const std::function<void(const std::string&)>& heard) {
    heard(config::settings.DEV_SUB_STATUS);
}

void plugin::takePhoto(const std::function<void(const std::string&)>& chosen) { pickPicture(chosen); }
// With no picture set, `chosen` is not called at all.
void plugin::pickPicture(const std::function<void(const std::string&)>& chosen) {
    if (!config::settings.DEV_PICTURE.empty()) chosen(config::settings.DEV_PICTURE);
}

// A build may lack some of its pages: then the player is told.
static void visit(const std::string& page) {
    constexpr int NOT_YET = 101207;
    if (!page.empty()) openPage(page);
    else if (Request::hooks.toast) Request::hooks.toast(NOT_YET);
}
void plugin::openStore(const std::string& address) { visit(address); }
void plugin::gotoAppGoogleStore() { visit(config::settings.GOOGLEPLAY_URL); }
void plugin::share() {
    const std::string& page = config::settings.GOOGLEPLAY_URL;
    setClipboard(text(6515021) + (page.empty() ? "" : " " + page));
}
void plugin::showConversation() { visit(config::settings.WEBVIEW_EMAIL_GM_URL); }
void plugin::openWebView(const std::string& address) { visit(address); }
void plugin::openFacebookPage() { visit(config::settings.FAN_PAGE_URL); }
void plugin::reportChat(const std::string&) {}  // nobody reads reports of the desktop build
void plugin::exitGame() { quit(); }
void plugin::errorLog(std::string_view text) { log("str={}", text); }
