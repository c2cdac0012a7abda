#include "ui/openers.h"

#include "engine/image.h"
#include "engine/timer.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/alliance.h"
#include "model/buff.h"
#include "model/mail.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/user.h"
#include "model/world.h"
#include "tables/terrain.h"
#include "ui/doors/alliance.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/lord.h"
#include "ui/doors/mail.h"
#include "ui/doors/shop.h"
#include "ui/doors/world.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

namespace {
std::unique_ptr<Image> cover() {
    Size window = director().window();
    auto cover = std::make_unique<Image>("burn/0.png");
    cover->setSize(window);
    cover->setPosition(window.width / 2, window.height / 2);
    return cover;
}

class SceneTransit : public Scene {
public:
    explicit SceneTransit(std::function<void()> then) : then(std::move(then)) { add(cover()); }
    void entered() override { after(this, 0, then); }  // once the cover can be seen
    void back() override {}

private:
    std::function<void()> then;
};
}  // namespace

void transit(std::function<void()> then) {
    director().popToRoot();
    director().replace(std::make_unique<SceneTransit>(std::move(then)));
}

void burnAway(Node& scene) {
    constexpr int TOP = 1000000, FRAMES = 21;
    std::vector<std::string> pictures;
    for (int i = 0; i < FRAMES; ++i) pictures.push_back(fmt::format("burn/{}.png", i));
    scene.add(cover(), TOP).run(sequence(frames(0.05, pictures), removeSelf()));
}

static void lookAtOwnKingdom() {
    global.kingdomUrl = config::settings.SERVER_URL;
    global.toKingdomSid = userProxy.kingdom;
}

// Tiles are those of the battle field while he is there, but what he looks for is in the kingdom.
static bool isOfField(const WorldVisit& visit) {
    const bool hasTile = visit.x < 0 || TileMap::get("world/battleField1").holds(visit.x, visit.y);
    return userProxy.isNowInBattleField() && !visit.type && !visit.opened && hasTile;
}

void openWorld(WorldVisit visit) {
    visit.burns = true;
    if (isOfField(visit)) {
        if (visit.x < 0) return director().popToRoot();
        return openBattleField(visit);
    }
    if (userProxy.isNowInBattleField()) lookAtOwnKingdom();
    if (!cls::SceneWorld) return cls::SceneWorld.push(visit);  // which says so
    transit([visit] { cls::SceneWorld.replace(visit); });
}

void openBattleField(WorldVisit visit) {
    auto& field = userProxy.getBattleField();
    global.kingdomUrl = field.fieldUrl;
    global.toKingdomSid = field.fieldSid;
    visit.burns = true;
    transit([visit] { cls::SceneBattleField.replace(visit); });
}

void openKingdom(int kingdom, const WorldVisit& visit) {
    if (userProxy.isInBattleField() && kingdom == userProxy.getBattleField().fieldSid) return openBattleField(visit);
    if (kingdom == userProxy.kingdom) lookAtOwnKingdom();
    if (!kingdom || kingdom == global.toKingdomSid) return openWorld(visit);
    Alert::showLoading();
    Request::sendService(
        "getAllServers", {{"sid", kingdom}}, {.screen = on(director().running(), [visit](const Value& reply) {
            Value server = reply["servers"][0];
            if (!server) return;
            global.kingdomUrl = server["url"].text();
            global.toKingdomSid = int(server["sid"].num());
            openWorld(visit);
        })});
}

void openMonster(int level) { openWorld({.type = MapObject::monster, .level = level, .leadsBack = true}); }

void openCity(const CityVisit& visit) {
    if (!isInCity())
        return transit([visit] {
            CityVisit burning = visit;
            burning.burns = true;
            popToSceneMain(burning);
        });
    director().popToRoot();
    fire(notice::GO_TO, {{"site", visit.site}, {"deed", int(visit.deed)}, {"build", visit.build},
                            {"level", visit.level}, {"isPointed", visit.isPointed}});
}

void popToSceneMain(const CityVisit& visit) {
    lookAtOwnKingdom();
    proxy::worldProxy.clear();
    proxy::marchProxy.clear();
    director().popToRoot();
    cls::SceneMain.replace(visit);
    Request::send("SYN_LOCALIZE_PLAYER_INFO", {{"incity", 1}});
}

static const PushCommand thrownOut(Push::thrownOut, [](const Value&) { openCity(); });  // of his alliance

static void compose(const Value& order, const MarchSetup& setup, const Value& reply, bool showFull) {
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
    auto open = [=](const Value& reply) { compose(whole, setup, reply, showFull); };
    Alert::showLoading();
    Request::send("CS_GET_ARMY_REFRESH", {}, {.success = store, .screen = open});
}

void openMailbox() {
    if (proxy::emailProxy.isRequest) return cls::SceneEmailNew.push();
    Alert::showLoading();
    proxy::emailProxy.load({.screen = [](const Value&) { cls::SceneEmailNew.push(); }});
}

static void withSecurityData(std::function<void()> open) {
    Alert::showLoading();
    Request::send("GET_SECRUITYRES_INFO", {}, {.success = applyReply, .screen = [open](const Value&) { open(); }});
}

void openNetSceneResource(int tab, int64_t need, std::function<void()> closed) {
    withSecurityData([=] { cls::SceneResource.push(tab, need, closed); });
}

void openNetSceneResHelp(const std::string& uid, bool toWorld) {
    withSecurityData([=] { cls::SceneResHelp.push(uid, toWorld); });
}

void openNetLord(const std::string& uid, std::function<void()> arrived) {
    if (uid == UserProxy::uid) {
        if (arrived) arrived();
        return cls::SceneHead.push();
    }
    Alert::showLoading();
    Request::send("Lord_Info", {{"otherUid", uid}}, {.screen = [=](const Value& reply) {
        if (arrived) arrived();
        const bool isMember = proxy::unionMemberProxy.getMemberByUid(uid);
        (isMember ? cls::SceneUserInfo : cls::SceneOtherUserInfo).push(reply);
    }});
}

void openNetSceneShop(int tab, int kind, std::function<void()> closed) { cls::SceneShop.push(tab, kind, closed); }
