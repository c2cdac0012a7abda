// Goblins run about the city. Who catches one gets what it carries.
#include "city/parts.h"
#include "engine/action.h"
#include "engine/notice.h"
#include "engine/particles.h"
#include "engine/press.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/doors/popups.h"
#include "ui/effects/winnings.h"
#include "ui/figures/figure.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

// By place: from the first point to the last and back the same way, or round.
struct Round {
    std::vector<Vec2> points;
    // When false, the way back is made from the same points in reverse.
    bool closes = false;
};
// The keys are the places in goblinInfo->points. A place without a round gets no goblin, since
// patrol() looks it up with at().
static const std::map<int, Round> ROUNDS = {
    {1, {{{3102, 2921}, {2959, 2803}, {3027, 2595}}}},
    {2, {{{2231, 1758}, {3000, 2120}}}},
    {3, {{{595, 2135}, {904, 2306}, {1070, 1776}}}},
    {4, {{{1409, 1538}, {1147, 1378}, {1345, 1325}}}},
    {5, {{{1047, 2616}, {869, 2721}, {772, 2816}, {246, 3108}}}},
    {6, {{{3203, 2035}, {2925, 2172}, {2716, 2028}}}},
    {7, {{{1699, 1580}, {1591, 1520}, {1738, 1461}}}},
    {8, {{{1825, 2062}, {1661, 2209}, {1518, 2131}, {1458, 1920}, {1691, 1891}}, true}},
    {9, {{{3381, 2370}, {3094, 2227}}}},
};

// Walks its round until it is pressed, which halts it. A press that is cancelled lets it go on; a
// tap sets `asked` and claims the reward half a second later. The reply removes it, and a request
// that ends with the goblin still there puts it back on its way.
class Goblin : public Node {
public:
    explicit Goblin(int place) : place(place) {
        setSize({50, 80});
        setAnchor({0.5f, 0});
        setScale(SCALE);
        // Sets `figure`, which the steps of patrol() use, so it has to come first.
        wear("city/patrol2.csb", 1);
        patrol();
        press(*this, {.darkens = false, .sound = "", .pressed = [this] { halt(); }, .cancelled = [this] { goOn(); }},
            [this] { caught(); });
    }

private:
    static constexpr float SCALE = 1.5f, SPEED = 40;

    bool isGold() const { return userProxy.isGoldGoblin(place); }

    void wear(const char* layout, float scale) {
        removeChildren();
        figure = &add<Figure>(layout);
        figure->setPosition(size().width / 2, 0);
        figure->setScale(scale);
        figure->play("stand", 0);
    }

    void patrol() {
        auto& round = ROUNDS.at(place);
        std::vector<Vec2> way = round.points;
        // Points A, B, C become A, B, C, B, A, or A, B, C, A when the round closes. The way back
        // skips the last point, which would otherwise make a leg of no length. Both end where they
        // began, so the sequence can repeat without a jump.
        if (round.closes) way.push_back(way.front());
        else way.insert(way.end(), round.points.rbegin() + 1, round.points.rend());

        std::vector<Action> legs;
        for (size_t i = 1; i < way.size(); ++i) {
            Vec2 by = way[i] - way[i - 1];
            const int direction = directionOf(by);
            // Reads `figure` when the step runs, not now, because wear() may have replaced it by
            // then.
            legs.push_back(call([this, direction] { figure->play("walk", direction); }));
            // Time from distance keeps the speed even: the 321 units between the points of place 9
            // take about 8 seconds.
            legs.push_back(moveTo(by.length() / SPEED, way[i]));
            legs.push_back(call([this, direction] { figure->play("stand", direction); }));
            legs.push_back(delay(0.5));
        }
        setPosition(way.front());
        run(forever(sequence(std::move(legs))));
    }

    void halt() {
        pauseActions(true);
        figure->setPaused(true);
        // Only a gold one shows a message and changes its look, and not again once it has been
        // caught.
        if (!isGold() || asked) return;
        Toast::show(text(hasText(122245) ? 122245 : 133243));
        wear("city/patrol3.csb", 0.35f);
    }

    void goOn() {
        // Once caught it stays halted. When the request finishes, `asked` is cleared before this
        // is called, or it would stand still for good.
        if (asked) return;
        pauseActions(false);
        figure->setPaused(false);
    }

    void caught() {
        if (asked) return;
        // Set at the tap, not when the request goes out, so further taps during the half second
        // claim nothing twice.
        asked = true;
        add<Particles>("particle/Collection_fig_3.plist").setPosition(25, 40);
        if (isGold()) setScale(2 * SCALE);
        after(this, 0.5, [this] { claim(); });
    }

    void claim() {
        // Read once, so that the request and the handling of its reply agree even if the record
        // changes in between.
        bool gold = isGold();
        auto goblin = Weak<Goblin>(this);
        Request::send("GET_GOBLIN_REWARD_INFO", {{"loc", place}, {"num", gold ? 9999 : 1}},
            {.success =
                    [place = place](const Value& reply) {
                        // Works with a copy of the place instead of the goblin, which may be gone
                        // when the reply comes.
                        userProxy.catchGoblin(place);
                        proxy::goodsProxy.addGoods(reply["addTools"]);
                    },
                .screen =
                    [gold, goblin](const Value& reply) {
                        if (goblin) goblin->remove();
                        if (!gold) return showWinnings(itemsOf(reply["addTools"]));
                        cls::PopupRewardGoods.show(reply["addTools"]);
                        if (reply["showCode"]) Toast::show(text(int(reply["showCode"].num())));
                    },
                .finished = on(this, [this] { asked = false, setScale(SCALE), goOn(); })});
    }

    const int place;
    Figure* figure;
    bool asked = false;
};

// One that is gone from the record leaves, a new one comes.
static void updateGoblin(City& city, std::map<int, Weak<Goblin>>& goblins) {
    if (!userProxy.goblinInfo) return;
    for (auto [place, state] : userProxy.goblinInfo->points) {
        // The entry is empty for a new place and again after its goblin has been removed, so the
        // place can be filled anew. A goblin that is still running is left alone.
        auto& goblin = goblins[place];
        if (state <= 0 && goblin) goblin->remove();
        if (state > 0 && !goblin && ROUNDS.contains(place)) goblin = city.tipBgr.add<Goblin>(place);
    }
}

static void askForGoblins() {
    constexpr int CROWD = 4, WAVES = 8, TIMES = 80;
    auto& info = userProxy.goblinInfo;
    if (!info || info->wave < 0 || info->waveTimes < 0 || userProxy.getGoblinNum() >= CROWD ||
        (info->wave >= WAVES && info->waveTimes >= TIMES))
        return;
    // Below 80 times the pause is 10 seconds. From then on it grows with the wave: wave 3 waits 3
    // * 30 + 10 = 100.
    int64_t now = proxy::now(), interval = info->waveTimes >= TIMES ? info->wave * 30 + 10 : 10;
    if (now - info->lastRefreshTime <= interval) return;
    // Set before sending, so the next ticks don't ask again while the reply is under way, and a
    // failed request waits its turn too.
    info->lastRefreshTime = now;
    Request::send("UPDATE_GOBLIN_POINTS", {},
        {.success = applyReply, .failure = [](const Value&) {}, .error = [](int) {}});  // nobody has tapped for it
}

void addGoblins(City& city) {
    // Shared with the listener, which goes on using the map after this function has returned.
    auto goblins = std::make_shared<std::map<int, Weak<Goblin>>>();
    updateGoblin(city, *goblins);
    listen(&city, notice::SERVER_TIME_CHANGED, [&city, goblins](const Value&) {
        askForGoblins();
        updateGoblin(city, *goblins);
    });
}
