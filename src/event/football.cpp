// The pitch of the football cup: the lord kicks at the goal, for gold or for free.
#include "event/football.h"

#include "engine/action.h"
#include "engine/image.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/user.h"
#include "rules/events.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

#include <random>
#include <set>

using proxy::userProxy;

namespace {
// A kick is known by its address: the sets below hold pointers, and refresh and play compare with
// &FREE and &SERIES. Pass the constants by reference; a copy would match none of them.
struct Kick {
    const char* button;
    int type;
    int64_t price;
};
constexpr Kick FREE{"btn_free", 1, 0}, SINGLE{"btn_single", 2, cup::KICK}, SERIES{"btn_series", 3, cup::SERIES};

// The generator is seeded once and shared by all calls. The range must not be reversed, so from
// may not exceed to.
float any(float from, float to) {
    static std::mt19937 chance{std::random_device{}()};
    return std::uniform_real_distribution<float>(from, to)(chance);
}

// Each button runs its own round: send marks the kick busy and asks the server, play lets a ball
// fly for the reply, and release frees the button after the landing. As the state is held per
// kick, the other buttons stay usable meanwhile.
class LayerFootballCup : public ScreenLayer {
public:
    LayerFootballCup() : ScreenLayer("layout/Layer_FootballCup.csb", 122994) {
        setTexts(
            layout, {{"txt_price", number_format(SINGLE.price)}, {"txt_price_series", number_format(SERIES.price)}});
        for (const Kick* kick : {&FREE, &SINGLE, &SERIES})
            layout.find<Button>(kick->button).onTap([this, kick] { send(*kick); });
        setTaps(layout, {{"btn_ranking", [this] {
                              submit({.message = "CS_FOOTBALL_RANK", .screen = on(this, [](const Value& reply) {
                                          showFootballRank(reply["footballRank"]);
                                      })});
                          }}});
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        const int64_t score = userProxy.football["score"].num(), free = userProxy.football["freetimes"].num();
        setTexts(layout, {{"txt_score", fmt::format("{}: {}", text(105815), number_format(score))},
                             {"txt_left", fmt::format("{}: {}", text(122189), free)}});
        // A busy kick stays disabled whatever the data says; the free one also needs a free turn
        // left.
        for (const Kick* kick : {&FREE, &SINGLE, &SERIES})
            layout.find<Button>(kick->button).setEnabled(!busy.contains(kick) && (kick != &FREE || free));
    }

    void send(const Kick& kick) {
        if (userProxy.stock(resource::gold) < kick.price) return Alert::showNoGold();
        // Marked before the request goes out, so that a second tap on the same button cannot send
        // it twice.
        busy.insert(&kick);
        refresh();
        Request::send("CS_FOOTBALL_REWARD", {{"type", kick.type}},
            {.success =
                    [](const Value& reply) {
                        // This step takes nothing from the layer, so gold and goods are booked
                        // without regard to what is on the screen.
                        applyReply(reply);
                        for (Value goods : reply["goodsList"]) proxy::goodsProxy.addGoods(goods);
                    },
                .screen = on(this, [this, &kick](const Value& reply) { play(kick, reply); }),
                .finished = on(this, [this, &kick] {
                    // When a ball is in the air, its landing releases the kick. Otherwise, as
                    // after a failure, nothing else would, and the button would stay disabled.
                    // This needs play to have run before.
                    if (!flying.contains(&kick)) release(kick);
                })});
    }

    void release(const Kick& kick) {
        busy.erase(&kick);
        refresh();
    }

    void play(const Kick& kick, const Value& reply) {
        setFlying(kick, true);
        const Value results = reply["result"], goods = reply["goodsList"];
        // One ball flies for a whole series too, and the first result decides whether it hits. The
        // values are captured by copy because the landing comes after this call has returned.
        startPlayAnim(results[0].num() == 1, [this, &kick, results, goods] {
            setFlying(kick, false);
            release(kick);
            // A series hands over its whole list, the other kicks a single result; the popup tells
            // them apart by isList.
            cls::PopupAlert_showFootballReward.show(&kick == &SERIES ? results : results[0], goods);
        });
    }

    void setFlying(const Kick& kick, bool isFlying) {
        if (isFlying) flying.insert(&kick);
        else flying.erase(&kick);
        // The resting ball returns when the last one has landed, not the first, as another may
        // still be flying.
        for (auto* resting : {"ball", "shadow"}) layout.find(resting).setVisible(flying.empty());
    }

    // A ball of its own for each kick: they may fly at the same time.
    void startPlayAnim(bool isGoal, std::function<void()> landed) {
        constexpr double SECONDS = 0.5;
        Node& field = layout.find("field");
        const Rect goal = layout.find("goal").box();
        const float left = goal.x, right = goal.x + goal.width, width = field.size().width;
        // With a goal from 100 to 300 in a field 400 wide, a hit lands between 124 and 276, a miss
        // with equal chance in 0 to 100 or 300 to 400. The goal must be wider than 48, or the
        // range for a hit would be reversed.
        const float x = isGoal ? any(left + 24, right - 24) : any(0, 1) < 0.5f ? any(0, left) : any(right, width);
        const Vec2 over{any(0, width), any(0, field.size().height)}, to{x, any(goal.y, goal.y + goal.height)};

        // A moving double starts at the place and size of the resting node, which can then be
        // hidden. Removing the double is left to the caller.
        auto fly = [&](const char* name, const char* picture, Vec2 bend, Vec2 end) -> Node& {
            const Node& resting = layout.find(name);
            auto& image = field.add<Image>(picture);
            image.setSize(resting.size());
            image.setPosition(resting.position());
            image.run(together(bezierTo(SECONDS, resting.position(), bend, end), scaleTo(SECONDS, 0.1f)));
            return image;
        };
        // The shadow shares the ball's x but stays on the goal's lower line from the bend on,
        // while the ball may end higher up.
        fly("shadow", "activity/footshadow.png", {over.x, goal.y}, {x, goal.y})
            .run(sequence(delay(SECONDS), removeSelf()));
        Node& ball = fly("ball", "activity/football.png", over, to);
        ball.run(rotateBy(SECONDS, -1080));
        // The delay equals the flight, so landed runs as the ball arrives. The three full turns
        // above run beside it for the same time.
        ball.run(sequence(delay(SECONDS), call(std::move(landed)), removeSelf()));
    }

    // Whatever is in flying is also in busy: play adds to it after send, and the landing erases it
    // there before it calls release.
    std::set<const Kick*> busy, flying;  // from the tap on, and while the ball is in the air
};
const bool opened = cls::LayerFootballCup.opens<LayerFootballCup>();
}  // namespace
