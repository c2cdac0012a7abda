/*
 * Lets pictures of a reward fall over the running scene. rainReward() looks its kind up in a small
 * table that gives picture, sound, number and scale, along with the function that builds the fall.
 * Each drop starts hidden above its own ground, waits up to a second, falls, fades and removes
 * itself, so the caller has nothing to clear away.
 */
#include "engine/director.h"
#include "engine/image.h"
#include "engine/sound.h"
#include "lord/mission.h"

static float between(float low, float high) { return low + (high - low) * float(std::rand()) / float(RAND_MAX); }

static Action coin(Vec2 ground, float) {
    std::vector<std::string> turns;
    // Eight pictures at a twelfth of a second each take two thirds of a second.
    for (int i = 1; i <= 8; ++i) turns.push_back(fmt::format("icon/jinbi0{}.png", i));
    return sequence(eased(ease::bounceOut, moveTo(1, ground)), frames(1.0 / 12, turns), fadeOut(2.0 / 3));
}
static Action log(Vec2 ground, float) {
    return sequence(eased(ease::bounceOut, moveTo(1, ground)), eased(ease::inOut(0.5f), rotateBy(5.0 / 24, -90)),
        fadeOut(19.0 / 24));
}
static Action grain(Vec2, float height) {
    // Each of three drifts sinks by a third of the height, give or take 10: a height of 300 makes
    // about 100 each. The sideways moves go left, right and left again.
    const auto drift = [height](float aside) { return moveBy(5.0 / 12, {aside, between(-10, 10) - height / 3}); };
    return sequence(drift(between(-70, -50)), drift(between(50, 80)), drift(between(-70, -50)), fadeOut(19.0 / 24));
}

void rainReward(std::string_view kind) {
    static constexpr struct {
        std::string_view kind;
        const char *picture, *sound;
        int count;
        float scale;
        Action (*fall)(Vec2 ground, float height);
    } RAINS[] = {{"gold", "icon/jinbi01.png", "sound39", 20, 1, coin},
        {"food", "icon/maizi01.png", "sound37", 20, 0.7f, grain}, {"wood", "icon/mutou01.png", "sound38", 15, 1, log}};
    auto rain = std::ranges::find(RAINS, kind, [](auto& each) { return each.kind; });
    // An unknown kind ends here, without sound or drops.
    if (rain == std::end(RAINS)) return;
    Audio::playEffect(rain->sound);

    constexpr int BEHIND_WINNINGS_Z = 9999;
    const auto [width, height] = director().window();
    for (int i = 0; i < rain->count; ++i) {
        const Vec2 ground{between(30, width - 30), height / 2 + between(-30, 30)};
        // In a window 1000 high a drop starts 370 to 430 above its ground.
        const float fall = height / 2 - 100 + between(-30, 30);
        Node& drop = director().running()->add(std::make_unique<Image>(rain->picture), BEHIND_WINNINGS_Z);
        drop.setPosition(ground + Vec2{0, fall});
        drop.setScale(rain->scale);
        // Hidden until its delay is over, or the drops would hang in the air before they fall.
        drop.setVisible(false);
        drop.run(sequence(delay(between(0, 1)), show(), rain->fall(ground, fall), removeSelf()));
    }
}
