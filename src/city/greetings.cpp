// Who comes into the city is greeted once a session: with news, a reward or an offer, later with an invitation.
#include "city/cityview.h"
#include "city/parts.h"
#include "engine/notice.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "model/guide.h"
#include "model/mail.h"
#include "model/notices.h"
#include "model/shop.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/day.h"
#include "ui/doors/events.h"
#include "ui/doors/shop.h"
#include "ui/doors/start.h"
#include "ui/form.h"
#include "ui/guide/clock.h"
#include "ui/openers.h"
#include "ui/popups/invitation.h"

using proxy::userProxy;

// isStarted is set at the first arrival, isDone once the greeting has been shown, isInvited when
// the look for an invitation has been scheduled. Each is set once and not taken back here.
struct Greeted {
    bool isStarted = false, isDone = false, isInvited = false;
};
static Greeted& greeted = stateObject<Greeted>();

class LayerHeroVersionUpdate : public FormPopup {
public:
    LayerHeroVersionUpdate() : FormPopup("layout/Layer_HeroVersionUpdate.csb") {
        setTexts(layout, {{"txt_name", 123068}, {"txt_content", 123069}});
        setTaps(layout, {{"btn_ok", [this] {
                              close();
                              cls::SceneGoods.push(0, 3);
                          }}});
    }
};

static bool hasCard(MonthlyCard::State state) {
    return std::any_of(config::tempMonthlyCard.begin(), config::tempMonthlyCard.end(),
        [&](auto& row) { return proxy::shopProxy.getMonthlyPackage(row.code).state == state; });
}

// Shows one thing at most: the first condition that holds decides, so the order of the lines is
// their priority.
static void showDaily() {
    enum Page { Cards = 1, Logins = 2 };  // of the welfare centre
    constexpr int DAYS_NEW = 3, PACKAGES = 4;
    if (store::text("firstNewhero") != "0") {
        // Stored before the popup opens, so it doesn't come again at the next start.
        store::set("firstNewhero", "0");
        showPopup<LayerHeroVersionUpdate>();
        return;
    }
    if (userProxy.nva == 1) return (void)cls::PopupUpdate.show();
    auto& centre = cls::SceneWelfareCenter;
    if (centre && userProxy.canRewardLogin) return centre.push(Logins);
    if (centre && hasCard(MonthlyCard::open)) return centre.push(Cards);
    if (userProxy.canOpenRandomDoublePackage()) return openNetSceneShop(PACKAGES, userProxy.randomDoubleCode);
    if (hasCard(MonthlyCard::collected)) return (void)cls::LayerPackageNew.show();

    const bool isNew = proxy::now() - userProxy.firstLoadTime < DAYS_NEW * day::SECONDS;
    if (isNew && userProxy.hasFinishedEvents()) return;
    // 0 to 9. With the welfare centre there, a new player gets the cards on 0, the package on 1 to
    // 6 and nothing on 7 to 9; others get the cards on 0 and 1, else the package. Without it a new
    // player gets the package on 0 to 6, others on every draw.
    const int draw = std::rand() % 10;
    if (centre && (draw == 0 || (draw == 1 && !isNew))) return centre.push(Cards);
    if (draw < 7 || !isNew) cls::LayerPackageNew.show();
}

static void greet(City& city) {
    if (greeted.isStarted) return;
    // Set before the checks below: who is still guided or has a reward waiting isn't greeted at a
    // later return either. isDone then stays false, which holds back the invitation in
    // showJoinUnion too.
    greeted.isStarted = true;
    const int step = proxy::guideProxy.getStep();
    const bool isGuided = step < Guide::CHANGE_STEP || step == Guide::CHAPTER_ONE;
    if (isGuided || userProxy.hasReward) return;  // the reward for the lord's new level is shown already
    after(&city, 0.3, [] {
        showDaily();
        greeted.isDone = true;
    });
}

static void showJoinUnion(City& city) {
    auto& mails = proxy::emailProxy;
    // Runs before the conditions, so an invitation that is no longer wanted goes away at every
    // call.
    if (!mails.showDialog) removeInvitation();
    if (!greeted.isDone || greeted.isInvited || userProxy.guildId > 0 || !GuideManager::isGuideOver()) return;
    // Set before the wait, since another popup may close within these two seconds and would start
    // a second one. It also counts when no unread mail is found.
    greeted.isInvited = true;
    after(&city, 2, [&mails] {
        Mail* mail = mails.getUnreadInvitation();
        if (!mail) return;
        mails.showDialog = true;
        showInvitation(mail->id);
    });
}

// Lives in the city as a node, so that it hears notices and settled() for it. Notices about a
// building refresh its node; a closing popup gives the invitation its chance.
class Arrivals : public Node {
public:
    explicit Arrivals(City& city) : city(city) {
        listen(this, notice::POPUPLAYER_EXIT, [this](const Value&) { showJoinUnion(this->city); });
        listen(this, notice::INVITE_JOIN_UNION, [](const Value& data) { showInvitation(data["mailId"].num()); });
        listen(this, notice::REFRESH_WORKSHOP, [this](const Value& data) { refresh(data); });
        listen(this, notice::REFRESH_TROOPS_DETAILS, [this](const Value& data) {
            // refresh() needs the building's location, so a notice without one is passed over.
            if (data["buildingInfo"]) refresh(data);
        });
        listen(this, notice::REFRESH_EQUIPMENT_FORGE, [this](const Value& data) {
            // refresh() runs first and yields the site, so the finger is placed by the building's
            // current node.
            this->city.view.visit({.site = refresh(data), .isPointed = !data["notShowFinger"].flag()});
        });
    }

    // At the start, and whenever the player comes back: other screens may have changed what the city shows.
    void settled() override {
        city.refreshBuildings();
        greet(city);
        // On the first arrival greet() has merely scheduled the greeting, so this stops at isDone.
        // The invitation follows when a popup closes or the player comes back.
        showJoinUnion(city);
    }

private:
    int refresh(const Value& data) {
        const int site = int(data["buildingInfo"]["location"].num());
        city.refreshBuilding(site);
        return site;
    }

    City& city;
};

void addGreetings(City& city) { city.add<Arrivals>(city); }
