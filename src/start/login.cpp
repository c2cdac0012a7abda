/*
 * Takes the player from the phone's account to the first scene, and repeats the login while the
 * game runs. The account message goes through hear() to the server list; its button leads to
 * chooseServer() and send(), whose reply is stored by take() before consent() and enter() open a
 * scene. relogin() is the second way in: it is started by the hooks and the clock listener that
 * connectLogin() sets, and shares loginContent(), hasPlayer(), take() and reasonOf() with the
 * first. It keeps its state in statics, so it needs no Login node.
 */
#include "start/login.h"

#include "city/city.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/sound.h"
#include "engine/store.h"
#include "link/channel.h"
#include "link/plugin.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/building.h"
#include "model/defense.h"
#include "model/global.h"
#include "model/guide.h"
#include "model/mail.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/shop.h"
#include "model/system.h"
#include "model/user.h"
#include "model/world.h"
#include "rules/day.h"
#include "tables/text.h"
#include "tutorial/opening.h"
#include "ui/doors/city.h"
#include "ui/doors/start.h"
#include "ui/doors/world.h"
#include "ui/popups/alert.h"
#include "ui/popups/purchase.h"
#include "ui/reboot.h"

using config::settings;
using proxy::userProxy;

static Value loginContent() {
    return {{"mapCode", 0}, {"waveCode", 0}, {"VersionName", 0}, {"version", "1.0.0"},
        {"packageName", settings.ANDROID_PACKAGE_NAME}, {"channel", settings.CHANNEL},
        {"installId", userProxy.installationId}, {"googleId", userProxy.googleId},
        {"facebookId", userProxy.facebookId}};
}

// Without a name and a castle there is no game to enter; a repeated login may leave the buildings out.
static bool hasPlayer(const Value& reply) {
    const Value player = reply["player"], buildings = player["buildings"];
    // The proxy is asked only when the reply has no buildings; a list that is there must name the
    // castle itself, whatever the proxy holds.
    bool hasCastle = !buildings && proxy::buildingProxy.getBuildingByCode(building::castle);
    for (Value value : buildings) hasCastle |= value.num() == building::castle;
    return hasCastle && !player["uid"].text().empty();
}

// On the world map it asks for all that march there.
static void askForMarches() {
    if (global.view == RootView::World || global.view == RootView::BattleField) return;
    // The position is read from userProxy, which is why take() stores the record before it calls
    // this. A failure is ignored and leaves marchProxy as it was.
    Request::send("World_Login", {{"x", userProxy.x}, {"y", userProxy.y}, {"first", 1}},
        {.success = [](const Value& reply) { proxy::marchProxy.setData(reply["actionList"]); },
            .error = [](int) {},
            .needsChannel = false});
    Request::send("SYN_LOCALIZE_PLAYER_INFO", {{"incity", 1}},
        {.error = [](int) {}, .needsChannel = false});  // but he stays at home
}

// What every login brings: the first, and those after a lost line, at midnight and after a long rest. What one lacks
// stays as it was.
static void take(const Value& reply) {
    userProxy.setData(reply);
    proxy::shopProxy.setOffers(reply);
    global.isOpenSubReward = reply["isOpenSubReward"].flag(global.isOpenSubReward);
    global.statueData = int(reply["tempStatuaryCount"].num(global.statueData));
    global.aidMinLevel = int(reply["aidMinLevel"].num(global.aidMinLevel));
    global.aidMaxLevel = int(reply["aidMaxLevel"].num(global.aidMaxLevel));
    global.gdpr = reply["gdpr"].flag(global.gdpr);
    askForMarches();
    Request::send("CS_GET_ACTIVITY_INFO", {}, {.error = [](int) {}, .needsChannel = false});
    resumeOrders();
}

static std::string reasonOf(const Value& refusal) {
    enum { UPDATE = -1004, CLOSED = -1005 };
    // A closed server gives its own words, or 109602 without them; a needed update adds the
    // download address on a second line; any other code is itself the text's id if there is such a
    // text. The last resort must stay 101202: LayerLoginFail compares its message with that text
    // to decide whether "img_lost" is kept.
    const int code = int(refusal["feedback"].num());
    if (code == CLOSED) return refusal["info"].text(text(109602));
    if (code == UPDATE) return text(101459) + "\n" + refusal["downUrl"].text();
    return text(hasText(code) ? code : 101202);
}

Login::Login(LoadingBar& bar) : bar(bar) {
    setSize(director().window());
    // The logout branch uses nothing of this Login, so it doesn't depend on the node; all other
    // messages go through the handler bound to it by on().
    plugin::setCallback(
        [login = on(this, [this](const std::string& message) { hear(message); })](auto& message) mutable {
            if (message.starts_with("logout")) return reboot();  // also from within the game
            login(message);
        });
}

void Login::begin() { plugin::login(); }

void Login::hear(const std::string& message) {
    std::vector<std::string> fields;
    // Gives exactly seven fields, so the indexes below are valid for any message. Once the text is
    // used up the rest are empty: "login|ab|cd" yields account "ab", token "cd" and an empty
    // installation. What follows a seventh separator is dropped.
    for (std::string_view rest = message; fields.size() < 7;) {
        size_t end = std::min(rest.find('|'), rest.size());
        fields.emplace_back(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    if (fields[0] != "login") return;
    account = fields[1], token = fields[2], installation = fields[6];
    showServers();
}

void Login::showServers() {
    // The account may be heard more than once, as the enter button can ask for it again; the old
    // layer goes first, so that two never lie upon each other.
    hideServers();
    servers = &add(Layout::loadLayer("layout/Node_Login.csb"));
    Node& place = servers->find("servers");
    // The prefix keeps the accounts apart in the store: account "ab" and server 7 share the key
    // "i_ab_7".
    auto& list = place.add<ServerListView>("i_" + account + "_");
    list.setPosition(place.size().width / 2, place.size().height / 2);
    auto& enter = servers->find<Button>("btn_enter");
    enter.setVisible(false);
    // A failed fetch shows the button too; whether one may go on is then decided by canEnter() at
    // the tap.
    list.onAnswer = [&enter] { enter.setVisible(true); };
    enter.onTap([this, &list] {
        // The account is asked for again only if both values are shorter than two characters; one
        // of them is enough to go on.
        if (account.size() < 2 && token.size() < 2) return plugin::login();
        if (!list.canEnter()) return;
        // The list goes with its layer, so nothing after this may use it. The server's address is
        // in the settings already, put there by the list when the server was chosen.
        hideServers();
        chooseServer();
    });
    servers->find<Button>("btn_logout").onTap([this] {
        account.clear(), token.clear();
        hideServers();
        plugin::logout();
    });
}

void Login::hideServers() {
    // The pointer is emptied before the node is removed, so a second call finds nothing to do.
    if (servers) std::exchange(servers, nullptr)->remove();
}

void Login::chooseServer() {
    // All that identifies the player is put into userProxy before send(), as loginContent() reads
    // the installation and the bound accounts from there.
    UserProxy::uid = account;
    userProxy.tokenId = token;
    userProxy.installationId = installation;
    const plugin::Account saved = plugin::savedAccount();
    userProxy.setBind(saved.googleId, saved.facebookId, saved.googleEmail);
    bar.say(109023);
    bool isNewGame = store::text("newgameStart") == "1";
    // This has to follow the setting of uid above, or the account would be put back. The mark is
    // used up here, before the answer is known; a retry goes from fail() straight to send() and so
    // still finds the uid empty.
    if (isNewGame) {
        bar.moveTo(100, 5);
        bar.say(109024);
        UserProxy::uid.clear();  // the server begins a new game then
        store::set("newgameStart", "0");
        store::set("last_login_type", "0");
    }
    send();
}

void Login::send() {
    proxy::systemProxy.start();
    bar.say(109020);
    Request::send("User_Login", loginContent(),
        {.success =
                [](const Value& reply) {
                    // Storing the reply captures nothing of this Login, while what touches the bar
                    // stands in the handlers bound to it. The server is remembered only after a
                    // login that was accepted.
                    take(reply);
                    store::set("last_serverId", settings.ServerId);
                },
            .screen = on(this,
                [this](const Value&) {
                    bar.moveTo(98, 5);
                    bar.say(109022);
                    consent();
                }),
            .failure = on(this, [this](const Value& refusal) { fail(refusal); }),
            .accepts = hasPlayer,
            .needsChannel = false,
            .isLogin = true,
            .beside = {{"flag", ""}}});
}

void Login::fail(const Value& refusal) {
    plugin::errorLog("User Login Failed!!!!");
    after(this, 3, [this, refusal] {
        // A refusal that brings a download address opens the store first. Then the login is sent
        // again in either case, since findServerAgain() calls back even if the list can't be had.
        cls::LayerLoginFail.show(reasonOf(refusal), on(this, [this, newer = refusal["downUrl"].text()] {
            if (!newer.empty()) plugin::openStore(newer);
            findServerAgain(*this, [this] { send(); });
        }));
    });
}

void Login::consent() {
    // The flag comes from the reply by way of take(), so this may be asked only after the login.
    // The popup is passed over once "agree" is in the store.
    if (global.gdpr && store::text("gdpr_local") != "agree") cls::LyaerGdpr.show(on(this, [this] { enter(); }));
    else enter();
}

void Login::enter() {
    if (!proxy::defenseProxy.hasFallen()) return openFirstScene(false);
    // Serves the button and the refusal alike, so either sends the reset. The reply is applied in
    // `success`, and `finished` looks at hasFallen() anew: a request that changed nothing brings
    // the same question back.
    auto reset = on(this, [this] {
        Request::send("User_Reset_Defense", {},
            {.success =
                    [](const Value& reply) {
                        applyReply(reply);
                        if (reply["x"]) proxy::worldProxy.setMyLocation(int(reply["x"].num()), int(reply["y"].num()));
                        // A mail tells of it.
                        proxy::emailProxy.load({.failure = [](const Value&) {}, .needsChannel = false});
                    },
                .screen = on(this, [this](const Value&) { openFirstScene(true); }),
                .finished = on(this,
                    [this] {
                        if (proxy::defenseProxy.hasFallen()) enter();  // it asks again
                    }),
                .needsChannel = false});
    });
    Alert::ask({.words = text(102310), .button = text(102305), .then = reset, .declined = reset})
        .find("btn_close")
        .remove();  // there is nothing to decline
}

void Login::openFirstScene(bool afterReset) {
    Request::socketConnect();
    bar.moveTo(100, 10);
    // The bar needs 10 steps of 0.02 s, that is 0.2 s, so it is full before the scene changes.
    after(this, 0.5, [afterReset] {
        const bool isNewLord = proxy::guideProxy.getStep() == Guide::NEWBEE_ANIMATION;
        // The opening goes before the move: a lord at NEWBEE_ANIMATION sees it even after a reset,
        // and then the music is "main", not "world".
        const bool isMoved = afterReset && !isNewLord;
        Audio::preloadMusic(isMoved ? "world" : "main");
        director().replace(isNewLord ? opening()
                           : isMoved ? cls::SceneWorld.make(WorldVisit{.migrates = true})
                                     : cls::SceneMain.make());
    });
}

static int pushes = 0;  // heard since the start

// One login is on its way at a time. What is pushed meanwhile may be newer than what it brings: then it is left, and
// asked for again, at once a few times and then after a pause.
static void relogin() {
    constexpr double PAUSE = 3;
    constexpr int AT_ONCE = 3;
    static double pause = PAUSE;  // longer after each failure
    static bool isUnderway = false, isAsked = false, isOvertaken = false;
    static int overtaken = 0;
    static Timer next;
    // A call during a login only leaves a mark; `finished` finds it and asks again after the
    // pause.
    if (isUnderway) return void(isAsked = true);
    isUnderway = true;
    // A repeat that still waits is dropped, as this call takes its place.
    next.stop();
    Request::send("User_Login", loginContent().with("channel", "").with("relogin", 1),
        {.success =
                [heard = pushes](const Value& reply) {
                    // `heard` was copied at the sending. If it was 7 then and `pushes` is 8 now,
                    // something was pushed in between: `overtaken` becomes 1, the reply is left
                    // and `finished` asks again without delay.
                    isOvertaken = pushes != heard && ++overtaken <= AT_ONCE;
                    if (isOvertaken) return;
                    overtaken = 0;
                    pause = PAUSE;
                    take(reply);
                    if (City* city = City::live()) city->refreshBuildings();
                    fire(notice::LOGGED_IN_AGAIN);
                },
            .failure = [](const Value& refusal) { leaveGame(reasonOf(refusal)); },
            .accepts = hasPlayer,
            .error =
                [](int) {
                    constexpr double LONGEST = 60;
                    isAsked = true;
                    // The pause doubles with each error in a row, 3, 6, 12, 24, 48, and then stays
                    // at 60 s; a reply that is taken sets it back to 3. The mark above makes
                    // `finished` plan the next try.
                    pause = std::min(2 * pause, LONGEST);
                },
            .finished =
                [] {
                    // This must fall before relogin() runs again, or that call would only leave a
                    // mark. Both marks are emptied as they are read, so one request leads to one
                    // repeat.
                    isUnderway = false;
                    const bool isNow = std::exchange(isOvertaken, false), isLater = std::exchange(isAsked, false);
                    if (isNow || isLater) next = after(&userProxy, isNow ? 0 : pause, relogin);
                },
            .needsChannel = false,
            .isLogin = true});
}

// A day ends with the server's midnight, and after a long rest of the device much may be old.
static void watchClock() {
    constexpr int64_t REST = 600;
    constexpr double LATER = 3;  // the server's clock may be a little behind
    static int64_t last = 0;
    // The first reading has nothing before it: `before` is 0, so the time is only noted. Later
    // ones are compared in seconds: 1000 and then 1700 are more than 600 apart, so the record
    // counts as old.
    const int64_t now = proxy::now(), before = std::exchange(last, now);
    const bool isOld = day::of(now * 1000) > day::of(before * 1000) || now > before + REST;
    if (before && isOld && Request::socketConnectedState) after(&userProxy, LATER, relogin);
}

void connectLogin() {
    // The static lets the listener be added once, however often this is called; its owner isn't
    // deleted here. The hooks below are simply set anew by each call.
    static const bool watches = [] {
        listenAlways(new Owner, notice::SERVER_TIME_CHANGED, [](const Value&) { watchClock(); });
        return true;
    }();
    (void)watches;
    Request::channelHooks.heartbeat = [] {
        Request::send("User_Refresh_Food", {}, {.success = applyReply, .needsChannel = false});
    };
    Request::channelHooks.relogin = [] { after(&userProxy, 0, relogin); };  // once all that came with it is heard
    Request::channelHooks.push = [](int command, const Value& body) {
        // Counted before it is handed on, so that relogin() can tell that something came while its
        // request was underway.
        ++pushes;
        dispatchPush(command, body);
    };
}
