#include "ui/popups/toast.h"

#include "engine/action.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/particles.h"
#include "engine/sound.h"
#include "model/user.h"
#include "tables/city.h"
#include "tables/lord.h"
#include "tables/text.h"
#include "ui/form.h"

namespace Toast {

constexpr float BELOW_TOP = 200;

static Vec2 middle() { return {director().window().width / 2, director().window().height / 2}; }
static Vec2 upper() { return {middle().x, director().window().height - BELOW_TOP}; }

static Node& put(std::unique_ptr<Node> notice, Vec2 window, Node* on) {
    Node& ground = on ? *on : director().overlay();
    notice->setPosition(ground.toLocal(window));
    return ground.add(std::move(notice), TOAST_Z);
}

static std::unique_ptr<Node> makeBox(const std::string& words) {
    auto box = Layout::loadNode("layout/Node_Toast.csb");
    box->setAnchor({0.5f, 0.5f});
    box->find<Text>("text").setText(words);
    return box;
}

static void unfold(Node& notice, double opening, double staying) {
    notice.setScale(1, 0);
    notice.run(sequence(scaleTo(opening, 1, 1), delay(staying), scaleTo(opening, 1, 0), removeSelf()));
}

void show(const std::string& text, Node* on) { unfold(put(makeBox(text), upper(), on), 0.1, 1.2); }

void showFormat(const std::string& text, Node* on) {
    auto box = makeBox(text);
    box->find<Text>("text").setAlign(Align::Left);
    unfold(put(std::move(box), upper(), on), 0.1, 1.2);
}

void showTipsLogin(const std::string& text) {
    log("show info {}", text);
    auto box = makeBox(text);
    box->find<Text>("text").setColor({0xE0, 0x6A, 0x52, 255});
    put(std::move(box), upper(), nullptr).run(sequence(delay(3.1), scaleTo(0.1, 1, 0), removeSelf()));
}

void showModal(const std::string& text, Node* on) {
    auto veil = std::make_unique<Popup>();
    put(makeBox(text), middle(), veil.get());
    put(std::move(veil), {0, 0}, on ? on : director().running());
}

void showTaskReward(const Value& reward, const std::string& words, Node* on) {
    std::string line = reward ? "" : words;
    for (auto [key, amount] : reward.members())
        if (auto* resource = findGain(&Resource::key, key))
            line += fmt::format("{}{} +{}", line.empty() ? "" : " ", text(resource->name), amount.num());
    auto banner = Layout::loadNode("layout/Node_TaskReward.csb");
    setTexts(*banner, {{"text_finish", 107519}, {"text_reward", line}});
    unfold(put(std::move(banner), middle(), on), 0.2, 1.3);
}

void showReward(
    const Value& exp, int64_t expBefore, int64_t power, int64_t powerBefore, int location, Node& ground, Node* on) {
    if (!exp) return;
    int64_t gained = exp.num() - expBefore;
    if (gained < 0) gained += config::tempLordExp[proxy::userProxy.getUserLevel() - 1].exp;  // a new level began
    Audio::playEffect("sound47");
    auto banner = Layout::loadNode("layout/Node_ExpAndForce.csb");
    setTexts(*banner, {{"text_exp", 107509}, {"text_force", 107510}, {"text_expNum", fmt::format("+{}", gained)},
                          {"text_forceNum", fmt::format("+{}", power - powerBefore)}});
    banner->setOpacity(0);
    auto fly = [ground = Weak<Node>(ground), location] {
        if (!ground) return;
        addExpParticle(*ground, location);
        addForceParticle(*ground, location);
    };
    put(std::move(banner), {middle().x, middle().y * 1.5f}, on)
        .run(sequence(delay(1.4), fadeIn(0.1), delay(1.2), fadeOut(0.1), call(fly), removeSelf()));
}

static void fly(const Node& ground, int location, std::string_view sparks, std::string_view trail, Vec2 to) {
    auto flight = std::make_unique<Node>();
    for (int i = 1; i <= 5; ++i) flight->add<Particles>(fmt::format("particle/Collection_{}_{}.plist", sparks, i));
    for (int i = 1; i <= 3; ++i) flight->add<Particles>(fmt::format("particle/Collection_{}_{}.plist", trail, i));
    auto site = config::pitConfig[location].coordinate;
    flight->setPosition(ground.toWindow({float(site.x), float(site.y) + 200}));
    if (Scene* scene = director().running()) scene->add(std::move(flight)).run(sequence(moveTo(0.7, to), removeSelf()));
}

void addExpParticle(Node& ground, int location) {
    Size window = director().window();
    fly(ground, location, "exp", "expF", {window.width - 586, window.height - 60});
}

void addForceParticle(Node& ground, int location) {
    Size window = director().window();
    fly(ground, location, "fig", "expH", {window.width / 2, window.height - 123});
}

}  // namespace Toast
