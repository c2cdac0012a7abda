/*
 * Leads to the city, the kingdom's map, the battle field, and to screens that first need fresh
 * figures. The maps, and the city when reached from elsewhere, go through transit(): clouds close
 * over a SceneTransit, whose callback then replaces it with the new scene. Which map is meant lies
 * in global.kingdomUrl and global.toKingdomSid, so these are set before the scene opens. Screens
 * that need figures send a request and open in its reply.
 */
#include "ui/openers.h"

#include "engine/timer.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/alliance.h"
#include "model/buff.h"
#include "model/mail.h"
#include "model/march.h"
#include "model/user.h"
#include "model/world.h"
#include "tables/terrain.h"
#include "ui/doors/alliance.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/equip.h"
#include "ui/doors/lord.h"
#include "ui/doors/mail.h"
#include "ui/doors/shop.h"
#include "ui/doors/world.h"
#include "ui/effects/clouds.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

namespace {
class SceneTransit : public Scene {
public:
    explicit SceneTransit(std::function<void()> then) : then(std::move(then)) { add<Clouds>(); }
    // Runs from a timer of this scene rather than within settled(), as it replaces the very scene
    // that is settling.
    void settled() override { after(this, 0, then); }  // once the clouds have closed and can be seen
    void back() override {}

private:
    std::function<void()> then;
};
}  // namespace

void transit(std::function<void()> then) {
    // Read before popToRoot(), which may change the running scene. With no scene yet, or with
    // clouds already closed, the change takes no time and no second clouds are added.
    const bool areClosed = !director().running() || dynamic_cast<SceneTransit*>(director().running());
    director().popToRoot();
    director().replace(
        std::make_unique<SceneTransit>(std::move(then)), areClosed ? 0 : Clouds::CLOSES, Director::Passage::Covered);
    if (!areClosed) director().overlay().add<Clouds>().close();
}

void partClouds(Node& scene) {
    constexpr int BELOW_POPUPS = POPUP_Z - 1;
    scene.add(std::make_unique<Clouds>(), BELOW_POPUPS);
    // The scene has taken the clouds over, so they are fetched back as its newest child.
    static_cast<Clouds&>(*scene.children().back()).part();
}

static void lookAtOwnKingdom() {
    global.kingdomUrl = config::settings.SERVER_URL;
    global.toKingdomSid = userProxy.kingdom;
}

// Tiles are those of the battle field while he is there, but what he looks for is in the kingdom.
static bool isOfField(const WorldVisit& visit) {
    // A negative x means that no tile is asked for, which suits the field too.
    const bool hasTile = visit.x < 0 || TileMap::get("world/battleField1").holds(visit.x, visit.y);
    return userProxy.isNowInBattleField() && !visit.type && !visit.opened && hasTile;
}

static void openMap(WorldVisit visit) {
    visit.clouded = true;
    if (!cls::SceneWorld) return cls::SceneWorld.push(visit);  // which says so
    transit([visit] { cls::SceneWorld.replace(visit); });
    for (auto& asset : config::assets2) loadPicture(asset.texture);  // while the clouds close
}

void openWorld(WorldVisit visit) {
    if (isOfField(visit)) {
        // He is there already, so it is enough to close what lies over it.
        if (visit.x < 0) return director().popToRoot();
        return openBattleField(visit);
    }
    lookAtOwnKingdom();
    openMap(visit);
}

void openBattleField(WorldVisit visit) {
    auto& field = userProxy.getBattleField();
    global.kingdomUrl = field.fieldUrl;
    global.toKingdomSid = field.fieldSid;
    visit.clouded = true;
    transit([visit] { cls::SceneBattleField.replace(visit); });
}

// As the list of kingdoms tells it. Who can't enter it hears why.
static void visitKingdom(const Value& kingdom, const WorldVisit& visit) {
    enum State { Open = 1, Closed, NotNow, Soon };
    constexpr int UNKNOWN = 6547002;
    // A kingdom without a state counts as open; one without a url is passed by in silence.
    const int64_t state = kingdom["state"].num(Open);
    if (!kingdom) return Toast::show(text(UNKNOWN));
    if (state != Open) return Toast::show(text(state == NotNow ? 3030412 : state == Soon ? 3030413 : 4300034));
    if (kingdom["url"].text().empty()) return;
    global.kingdomUrl = kingdom["url"].text();
    global.toKingdomSid = int(kingdom["sid"].num());
    openMap(visit);
}

// The order of the tests matters. The player's own kingdom is made the present one first, so it
// passes the later comparison and opens without a request: with home 12 and 30 shown last, asking
// for 12 sets toKingdomSid to 12. On the battle field 0 goes to openWorld(), as toKingdomSid may
// then be the field's. Another kingdom needs its url from the server.
void openKingdom(int kingdom, const WorldVisit& visit) {
    if (userProxy.isInBattleField() && kingdom == userProxy.getBattleField().fieldSid) return openBattleField(visit);
    if (kingdom == userProxy.kingdom) lookAtOwnKingdom();
    if (!kingdom && userProxy.isNowInBattleField()) return openWorld(visit);
    if (!kingdom || kingdom == global.toKingdomSid) return openMap(visit);
    Alert::showLoading();
    Request::sendService("getAllServers", {{"sid", kingdom}},
        {.screen =
                on(director().running(), [visit](const Value& reply) { visitKingdom(reply["servers"][0], visit); })});
}

void openMonster(int level) { openWorld({.type = MapObject::monster, .level = level, .leadsBack = true}); }

void openCity(const CityVisit& visit) {
    // From elsewhere the city's scene is made anew behind clouds; within the city, the screens
    // above close and the visit goes to the scene that is there.
    if (!isInCity())
        return transit([visit] {
            CityVisit clouded = visit;
            clouded.clouded = true;
            popToSceneMain(clouded);
        });
    director().popToRoot();
    visitCity(visit);
}

void popToSceneMain(const CityVisit& visit) {
    lookAtOwnKingdom();
    // World and marches are cleared before the city's scene takes over, and the server is told
    // last.
    proxy::worldProxy.clear();
    proxy::marchProxy.clear();
    director().popToRoot();
    cls::SceneMain.replace(visit);
    Request::send("SYN_LOCALIZE_PLAYER_INFO", {{"incity", 1}});
}

static const PushCommand thrownOut(Push::thrownOut, [](const Value&) { openCity(); });  // of his alliance

static void compose(const Value& order, const MarchSetup& setup, const Value& reply, bool showFull) {
    // The reply's limit goes before the player's own figure. With 2 of 3 marches under way the
    // screen opens; with 3 of 3 the popup tells so, or nothing happens if showFull is off.
    const int64_t most = reply["maxAction"].num(userProxy.getMaxAction());
    if (reply["nowAction"].num(proxy::marchProxy.getCount()) < most) {
        // What leads to the world from elsewhere concerns the kingdom, even while he looks at the battle field.
        cls::SceneTroopMarch.push(setup.toWorld ? order : userProxy.withField(order), setup);
    } else if (showFull) {
        cls::PopupOverMarch.show(int(most));
    }
}

void openNetSceneMarch(const Value& order, MarchSetup setup, bool showFull) {
    Value whole{{"isForceSend", true}, {"massActionId", 0}, {"massLastTime", 0}, {"state", "go"}};
    for (auto [key, value] : order.members()) whole = whole.with(key, value);
    auto store = [](const Value& reply) { applyReply(reply); };
    // Copies all it needs, as the reply comes after this call has returned.
    auto open = [=](const Value& reply) { compose(whole, setup, reply, showFull); };
    Alert::showLoading();
    Request::send("CS_GET_ARMY_REFRESH", {}, {.success = store, .screen = open});
}

void openBlackStore() {
    constexpr int CASTLE = 9;
    if (userProxy.getLevel() < CASTLE) Toast::show(text(109268, CASTLE));
    else cls::Layer_Black_Store.show();
}

void openMailbox() {
    if (proxy::emailProxy.isRequest) return cls::SceneEmailNew.push();
    Alert::showLoading();
    proxy::emailProxy.load({.screen = [](const Value&) { cls::SceneEmailNew.push(); }});
}

// The other edition's smithy has no button for its work.
bool openForge() { return config::settings.PP && cls::Layer_Equipment_Select.show(); }

const ScreenDoor<>& allianceHome() { return config::settings.PP ? cls::SceneUnion_pp : cls::SceneUnion; }

static void withSecurityData(std::function<void()> open) {
    Alert::showLoading();
    Request::send("GET_SECRUITYRES_INFO", {}, {.success = applyReply, .screen = [open](const Value&) { open(); }});
}

// The counters at the top lead from each of these to the other: one takes the other's place.
static void leaveCounter() {
    if (cls::SceneResource.isRunning() || cls::SceneShop.isRunning()) director().pop();
}

void openNetSceneResource(int tab, const Costs& need, std::function<void()> closed) {
    withSecurityData([=] {
        // Only in the reply, so the present counter stays until the new one can open.
        leaveCounter();
        cls::SceneResource.push(tab, need, closed);
    });
}

void openNetSceneResHelp(const std::string& uid, bool toWorld) {
    withSecurityData([=] { cls::SceneResHelp.push(uid, toWorld); });
}

void openNetLord(const std::string& uid, std::function<void()> arrived, bool showsFigures) {
    // The player's own page needs no request; arrived still runs before the push.
    if (uid == UserProxy::uid) {
        if (arrived) arrived();
        return cls::SceneHead.push();
    }
    Alert::showLoading();
    Request::send("Lord_Info", {{"otherUid", uid}}, {.screen = [=](const Value& reply) {
        if (arrived) arrived();
        const bool isMember = proxy::unionMemberProxy.getMemberByUid(uid);
        (isMember || showsFigures ? cls::SceneUserInfo : cls::SceneOtherUserInfo).push(reply);
    }});
}

void openNetSceneShop(int tab, int kind, std::function<void()> closed) {
    leaveCounter();
    cls::SceneShop.push(tab, kind, closed);
}
