// The lucky wheel: twelve prizes, four of which lead to the lucky cards.
#include "engine/layout.h"
#include "lucky/lucky.h"
#include "model/reward.h"
#include "model/user.h"
#include "ui/cells/items.h"
#include "ui/cells/resources.h"
#include "ui/doors/heroes.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// Sets twelve prizes round a wheel, turns it to the one the server has drawn and shows what was
// won. Opening the screen asks for the prizes and takes up a card game that is still on. A spin
// goes from the reply through turnTo to award, which shows the winnings or starts the cards. While
// isTurning is set, the kept display of stones stands still and the button stays off. A game given
// up sends new prizes back to showFields.
constexpr const char* LAYOUT = "layout/Layer_lucky_roll.csb";
constexpr int FIELDS_ROUND = 12;
constexpr float STEP = 360.f / FIELDS_ROUND;

bool leadsToCards(std::string_view prize) { return prize.starts_with("lottery"); }

// Every third field leads to the cards, from the second on.
std::vector<std::string> arrange(const Value& prizes) {
    std::vector<std::string> cards, others, fields;
    for (Value prize : prizes) (leadsToCards(prize.view()) ? cards : others).push_back(prize.text());
    size_t card = 0, other = 0;
    for (int i = 0; i < FIELDS_ROUND; ++i) {
        // This picks fields 1, 4, 7 and 10, four for cards and eight for the rest. A list that
        // runs out leaves empty strings, which showFields passes over; prizes beyond the places
        // are dropped.
        const bool isCard = i % 3 == 1;
        auto& from = isCard ? cards : others;
        size_t& at = isCard ? card : other;
        fields.push_back(at < from.size() ? from[at++] : "");
    }
    return fields;
}

class SceneLuckyRoll : public Screen {
public:
    SceneLuckyRoll()
        : Screen(LAYOUT, 109312), wheel(layout.find("wheel")), spinButton(layout.find<Button>("btn_spin")) {
        constexpr float TO_FIELD = 176;
        const Vec2 middle{wheel.size().width / 2, wheel.size().height / 2};
        for (int i = 0; i < FIELDS_ROUND; ++i) {
            const float turn = float(i) * STEP * std::numbers::pi_v<float> / 180;
            // The index is the tag by which showFields and turnTo find the field again.
            Node& field = wheel.add(Layout::loadPart(LAYOUT, "field"), 0, i);
            field.setAnchor({0.5f, 0.5f});
            // Sine for x and cosine for y put field 0 at the top and go round clockwise: field 3,
            // at 90 degrees, lies 176 to the right.
            field.setPosition(middle + Vec2{std::sin(turn), std::cos(turn)} * TO_FIELD);
            field.setVisible(false);
        }
        layout.find("stand").setScale(fitted());
        setTaps(layout, {{"btn_spin", [this] { spin(); }}, {"btn_stones", [] { openLuckyItems(LuckyMoney::Stones); }}});
        // Off until the first reply has filled the fields, because turnTo reads all twelve.
        spinButton.setEnabled(false);
        keep(*this, [this] {
            if (!isTurning) showStones(userProxy.stock(resource::stone));  // else it would tell what he wins
        });
        askLucky(Lucky::Look, {}, {.screen = on(this, [this](const Value& reply) {
            const Value table = reply["turntableBody"];
            // A turnSum of zero picks the hint for a player who has not spun yet.
            showFields(table["turntableItemList"], table["turnSum"].num() == 0);
            spinButton.setEnabled(true);
            if (auto game = read<LuckyGame>(table); game.turntableState) play(game);
        })});
    }

private:
    void showStones(int64_t count) { setTexts(layout, {{"txt_stones", number_format(count)}}); }

    void showFields(const Value& prizes, bool isFirst = false) {
        setTexts(layout, {{"txt_hint", isFirst ? 109338 : 109318}});
        fields = arrange(prizes);
        for (int i = 0; i < FIELDS_ROUND; ++i) {
            const std::string& prize = fields[size_t(i)];
            if (prize.empty()) continue;
            Node& field = *wheel.child(i);
            const auto rewards = readRewards(std::string_view(prize));
            // A prize that yields no reward is skipped, unless it leads to the cards; those have a
            // picture of their own and need no reward.
            if (rewards.empty() && !leadsToCards(prize)) continue;
            const Item item = leadsToCards(prize) ? Item{.picture = "goods/item610.png"} : itemOf(rewards[0]);
            field.setVisible(true);
            field.find<Image>("img_prize").setPicture(item.picture);
            const std::string things = item.name + (item.count == "1" ? "" : " ×" + item.count);
            // An item with a num, or without a name, shows its count alone. Otherwise a count of 5
            // is written after the name, and a count of 1 is left out.
            setTexts(field, {{"txt_prize", item.name.empty() || item.num ? item.count : things}});
        }
    }

    void spin() {
        spinButton.setEnabled(false);
        askLucky(Lucky::Spin, {},
            {.screen = on(this,
                 [this](const Value& reply) {
                     // New prizes must be in place before turnTo looks among them for the one that
                     // was won.
                     if (Value prizes = reply["turntableBody"]["turntableItemList"]) showFields(prizes);
                     if (Value left = reply["stone"]) showStones(left.num());
                     turnTo(reply);
                 }),
                .finished = on(this, [this] {
                    // Gives the button back when no turn has begun, as after a failed request.
                    // Otherwise the end of the turn does it.
                    if (!isTurning) spinButton.setEnabled(true);
                })});
    }

    // The fields stand upright once the wheel has stopped.
    void turnTo(const Value& reply) {
        // Stays at the top field if no prize matches; of several equal ones the last is taken.
        int field = 0;
        for (int i = 0; i < FIELDS_ROUND; ++i)
            if (fields[size_t(i)] == reply["itemStr"].text()) field = i;
        // The fields are turned against the wheel beforehand. For field 4 they get 120 degrees and
        // the wheel stops at -120 after its full rounds.
        for (int i = 0; i < FIELDS_ROUND; ++i) wheel.child(i)->setRotation(float(field) * STEP);
        for (auto& item : itemsOf(readRewards(reply["itemStr"].view()))) won.emplace(item.kind, item.num);
        isTurning = true;
        wheel.setRotation(0);
        // Four rounds in a second, one more in the next, then 30 degrees per quarter second to the
        // field: field 4 takes one second for 120 degrees. Field 0 has no way left and gets 0.1
        // seconds.
        wheel.run(
            sequence(rotateBy(1, -1440), rotateBy(1, -360), rotateBy(std::max(0.1, 0.25 * field), -float(field) * STEP),
                call([this, reply] { award(reply); }), delay(1.5), call([this] {
                    isTurning = false;
                    spinButton.setEnabled(true);
                })));
    }

    void award(const Value& reply) {
        won.reset();
        const std::string prize = reply["itemStr"].text();
        // isTurning is still set, so the kept display would not write the stones; they are written
        // here.
        showStones(userProxy.stock(resource::stone));
        if (!leadsToCards(prize)) return showWinnings(itemsOf(readRewards(std::string_view(prize))));
        LuckyGame game{.turntableState = LuckyGame::Dealt};
        // The game counts as dealt from the start, and the reply is then laid over it.
        fill(game, reply["turntableBody"]);
        // A second's pause leaves the wheel in sight before the cards cover it.
        run(sequence(delay(1), call([this, game] { play(game); })));
    }

    void play(const LuckyGame& game) {
        playCards(*this, game, on(this, [this](const Value& prizes) { showFields(prizes); }));
    }

    Node& wheel;
    Button& spinButton;
    std::vector<std::string> fields;  // clockwise, the first at the top
    bool isTurning = false;
    std::optional<Underway> won;  // while it turns
};
const bool opened = cls::SceneLuckyRoll.opens<SceneLuckyRoll>();
}  // namespace
