// What the network has to tell: it is busy, lost, or has refused something.
#include "engine/action.h"
#include "engine/image.h"
#include "engine/notice.h"
#include "link/channel.h"
#include "link/plugin.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/global.h"
#include "model/guide.h"
#include "model/notices.h"
#include "tables/text.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/reboot.h"

namespace Alert {

constexpr int WIFI_Z = 99999, WARNING_Z = 1'000'000;  // above the counsellor, too

// Weak, because the scene owns these nodes and may take them along when it goes. Each is tested
// before use.
static Weak<Popup> loadingVeil, networkVeil, lostWarning;
static int awaited = 0;  // by the loading veil, the request's number

static Image& addInMiddle(Node& veil, std::string_view picture) {
    auto& image = veil.add<Image>(picture);
    image.setPosition(veil.size().width / 2, veil.size().height / 2);
    return image;
}

// There is one loading veil at a time, and a new call replaces the old one. Call it directly
// before the request it waits for, as it reckons with the next number.
void showLoading(Node* over) {
    hideLoading();
    if (!over) over = director().running();
    if (!over) return;
    auto veil = std::make_unique<Popup>(Popup::Style{.dim = 0, .closesOnTap = false, .tellsCity = false});
    veil->setKeyBack(false);
    // Puts the veil at the screen's origin, wherever `over` itself lies.
    veil->setPosition(over->toLocal({0, 0}));
    addInMiddle(*veil, "ui/loading_bg.png");
    std::vector<std::string> steps;
    for (int i = 0; i < 10; ++i) steps.push_back(fmt::format("loading/silhouette/000{}.png", i));
    auto& figure = addInMiddle(*veil, steps[0]);
    figure.setScale(0.6f);
    figure.run(forever(frames(0.05, steps)));
    for (auto& part : veil->children()) {  // touches wait at once, but a quick answer needs no picture
        part->setOpacity(0);
        part->run(sequence(delay(0.35), fadeIn(0.2)));
    }
    loadingVeil = veil.get();
    // The request isn't sent yet, so its number is foretold: with 41 asked so far the veil waits
    // for 42, and the end of 41 leaves it up.
    awaited = Request::asked + 1;
    over->add(std::move(veil), POPUP_Z);
}

void hideLoading() {
    if (loadingVeil) loadingVeil->remove();
}

// On the city or the map itself, so that screens above it stay clear.
void showWifi() {
    Scene* root = director().rootScene();
    // A veil already on this root stays as it is and keeps blinking. One on a former root doesn't
    // count, and hideWifi() below clears it away.
    if (global.view == RootView::None || !root || (networkVeil && networkVeil->parent() == root)) return;
    if (lostWarning) return;  // which says more
    hideWifi();
    auto veil = std::make_unique<Popup>(Popup::Style{.tellsCity = false});
    veil->setListenActive(false);
    addInMiddle(*veil, "common/WiFi.png").run(forever(sequence(fadeIn(0.6), fadeOut(0.6))));
    networkVeil = veil.get();
    root->add(std::move(veil), WIFI_Z);
}

void hideWifi() {
    if (networkVeil) networkVeil->remove();
}

// Further calls do nothing while the warning stands, so the first caller's `restarts` holds. It
// only decides whether writing to the support also restarts; the main button does so each time.
void showConnectionLost(bool restarts) {
    if (lostWarning) return;
    hideWifi();
    auto write = [restarts] {
        plugin::showConversation();
        if (restarts) reboot();
    };
    Question question{.words = text(4000186), .button = text(105248), .then = reboot};
    // The second button appears only when the settings name an address for the support.
    if (!config::settings.WEBVIEW_EMAIL_GM_URL.empty()) question.other = {text(101214), write};
    lostWarning = ask(std::move(question));
    lostWarning->setZ(WARNING_Z);
}

static void hideConnectionLost() {
    hideWifi();
    if (lostWarning) lostWarning->remove();
}

static void showUpdate(const std::string& address) {
    ask({.words = text(101459) + "\n" + address, .title = text(102999), .then = [address] {
             plugin::openStore(address);
         }});
}

// A code without a text is shown as its bare number, so that no refusal passes in silence.
static void say(int code) { Toast::show(hasText(code) ? text(code) : std::to_string(code)); }

// The codes with a popup of their own return early; the rest get a short notice. Three of those
// also fetch the food anew, after the notice.
static void refuse(int code, const Value& content) {
    enum { UPDATE = -1004, CLOSED = -1005, NO_GOLD = -2122, NO_GOLD_EITHER = -2016 };
    if (code == UPDATE) return showUpdate(content["downUrl"].text());
    // Without "info" in the reply the words are text 109602.
    if (code == CLOSED) return void(ask({.words = content["info"].text(text(109602))}));
    if (code == NO_GOLD || code == NO_GOLD_EITHER) return showNoGold();
    say(code);
    // The food that the client counts by itself has gone astray.
    if (code == -2005 || code == -2242 || code == -2186)
        Request::send("User_Refresh_Food", {}, {.success = applyReply});
}

void connect() {
    Request::hooks.ended = [](int number) {
        // Answers to other requests, sent before or after, leave the veil alone.
        if (number == awaited) hideLoading();
    };
    Request::hooks.online = hideConnectionLost;
    // A new lord has nothing else to do than that.
    Request::hooks.guideBreak = [](std::string_view) {
        if (proxy::guideProxy.isLed()) showConnectionLost(true);
    };
    Request::hooks.refused = refuse;
    Request::hooks.toast = say;
    Request::channelHooks.lost = showWifi;
    Request::channelHooks.gaveUp = [] { showConnectionLost(); };
    // A static is initialised once, so a second connect() sets the hooks again but adds no second
    // listener, which would show each notice twice. The Owner is never deleted and keeps the
    // listener for the whole run.
    static const bool hears = [] {
        listenAlways(new Owner, notice::TOAST, [](const Value& data) { Toast::show(data["text"].text()); });
        return true;
    }();
    (void)hears;
}

}  // namespace Alert
