// The lucky wheel: a stone turns it. Four of its twelve fields deal nine cards, which are turned over for balls.
#include "model/lucky.h"

#include "model/reward.h"
#include "server/message.h"

namespace server {

// A stone costs 10 gold; by the shop's prices a spin brings about as much.
static constexpr std::string_view PRIZES[] = {"res,food,2000", "res,wood,2000", "res,iron,800", "res,silver,300",
    "res,food,5000", "res,stone,1", "res,ball,1", "tools,200201,1", "tools,200061,1", "tools,200306,2",
    "tools,201270,1", "tools,201402,1", "tools,200203,1", "res,wood,5000", "tools,200336,3", "res,ball,2"};
// The doubles aren't among these, since deal() puts both into each hand.
static constexpr std::string_view CARDS[] = {"tools,200201,1", "tools,200061,2", "tools,201270,1", "tools,201402,1",
    "tools,200306,5", "tools,200336,5", "tools,200825,1", "tools,201402,2", "tools,200203,1", "Gold_5", "Gold_10",
    "Gold_20"};

// Walks from the end and swaps each place with one of those up to and including itself. This needs
// below(i) to give 0 to i - 1.
static void shuffle(std::vector<std::string>& texts) {
    for (size_t i = texts.size(); i > 1; --i) std::swap(texts[i - 1], texts[size_t(below(i))]);
}

// Shuffles a copy and keeps its head, so no entry is drawn twice. The count must not exceed N, or
// resize() would fill up with empty texts.
template <size_t N>
static std::vector<std::string> pick(const std::string_view (&from)[N], size_t count) {
    std::vector<std::string> some(std::begin(from), std::end(from));
    shuffle(some);
    some.resize(count);
    return some;
}

namespace {
// The base holds the round of cards, the rest belongs to the wheel itself. Assigning only the base
// part therefore resets a round and leaves the fields and the sum of turns as they are.
struct Wheel : LuckyGame {
    std::vector<std::string> turntableItemList;
    int64_t turnSum = 0, times = 1;  // times: what a card multiplies is the next thing that the player finds
    FIELDS(turntableItemList, turnSum, times, randomItems, sudokuInfos, turntableState)
};
}  // namespace

// Eight prizes and the four lottery fields, which stand last. Their place doesn't matter to the
// odds, as spin() draws any of the twelve.
static std::vector<std::string> newFields() {
    std::vector<std::string> fields = pick(PRIZES, 8);
    for (int i = 1; i <= 4; ++i) fields.push_back(fmt::format("lottery,{}", i));
    return fields;
}

// Seven drawn cards and the two doubles make nine. The numbers are put on after the shuffle, as in
// "3|Gold_10", and the whole text then serves turn() as the id of the card.
static std::vector<std::string> deal() {
    std::vector<std::string> cards = pick(CARDS, 7);
    cards.insert(cards.end(), {"Double_2", "Double_3"});
    shuffle(cards);
    for (size_t i = 0; i < cards.size(); ++i) cards[i] = fmt::format("{}|{}", i + 1, cards[i]);
    return cards;
}

static const Part<Wheel> wheelOf("turntable", [](const Player&, std::string_view) {
    Wheel wheel;
    wheel.turntableItemList = newFields();
    return wheel;
});

static Value spin(Player& player, Wheel& wheel) {
    // No spin while cards are on the table, because a new deal would replace them.
    demand(wheel.turntableState == LuckyGame::None, Refusal::NotYet);
    demand(player.stone > 0, Refusal::Items);
    // The count after paying and before the prize, so a stone won by this spin isn't in it.
    const int64_t stones = --player.stone;
    ++wheel.turnSum;
    const std::string won = wheel.turntableItemList.at(size_t(below(wheel.turntableItemList.size())));
    const Reward reward = readRewards(std::string_view(won)).at(0);
    if (reward.kind == Reward::Lottery) {
        // The members not named here fall back to their defaults, which clears the cards turned in
        // the last round. `times` isn't part of the base and is reset by hand, so a double left
        // over from that round is lost.
        static_cast<LuckyGame&>(wheel) = {.randomItems = deal(), .turntableState = LuckyGame::Dealt};
        wheel.times = 1;
    } else player.gain(reward.key, reward.num);
    return {{"itemStr", won}, {"stone", stones}};
}

// The position only says where the player tapped. Which card lies there is drawn now from those
// still closed, and both are kept together in sudokuInfos.
static Value turn(Player& player, Wheel& wheel, int pos) {
    auto isOpen = [&](const std::string& card) {
        return std::ranges::count(wheel.sudokuInfos, card, &LuckyGame::Turned::id) > 0;
    };
    demand(wheel.turntableState == LuckyGame::Shuffled, Refusal::NotYet);
    demand(pos >= 1 && pos <= 9 && !std::ranges::count(wheel.sudokuInfos, pos, &LuckyGame::Turned::pos),
        fmt::format("There is no card at {}", pos));
    // The price goes by how many cards are open already, so it must be taken before this one is
    // added.
    const int64_t price = luckyPrice(wheel.sudokuInfos.size());
    demand(player.ball >= price, Refusal::Items);
    player.ball -= price;

    std::vector<std::string> closed;
    std::ranges::remove_copy_if(wheel.randomItems, std::back_inserter(closed), isOpen);
    const std::string found = closed[size_t(below(closed.size()))];
    wheel.sudokuInfos.push_back({pos, found});
    // The ninth card ends the round and frees the wheel for the next spin.
    if (closed.size() == 1) wheel.turntableState = LuckyGame::None;

    const LuckyCard card = readLuckyCard(found);
    // Doubles multiply each other until a thing or gold uses them up: Double_2, Double_3 and then
    // Gold_10 bring 2 * 3 * 10 = 60 gold, and `times` is 1 again. For a double the reply gives its
    // own factor, not the product.
    const int64_t num = card.kind == LuckyCard::Double ? card.num : card.num * wheel.times;
    wheel.times = card.kind == LuckyCard::Double ? wheel.times * card.num : 1;
    Value reply{{"itemId", found}, {"num", num}, {"ball", player.ball}};
    if (card.kind == LuckyCard::Thing) {
        player.tools[card.code] += num;
        return reply.with("code", card.code);
    }
    if (card.kind != LuckyCard::Gold) return reply;
    player.gold += num;
    return reply.with("gold", player.gold);
}

static const Message turntable("CS_TURNTABLE", [](Player& player, const Value& content) -> Value {
    // The client sends these numbers, 1 to 5, as the type; others are refused.
    enum { Look = 1, Spin, Shuffle, Turn, GiveUp };
    Wheel& wheel = wheelOf(player);
    Value reply = Value::map({});
    switch (content["type"].num()) {
        case Look: break;
        case Spin: reply = spin(player, wheel); break;
        // Only the state moves on, which lets turn() begin. The cards needn't be mixed here, since
        // each turn draws at random.
        case Shuffle:
            demand(wheel.turntableState == LuckyGame::Dealt, Refusal::NotYet);
            wheel.turntableState = LuckyGame::Shuffled;
            break;
        case Turn: reply = turn(player, wheel, int(content["pos"].num())); break;
        // Ends a round before its last card and gives the wheel new fields, which a finished round
        // doesn't. Neither the stone nor the balls come back.
        case GiveUp:
            demand(wheel.turntableState != LuckyGame::None, Refusal::NotYet);
            static_cast<LuckyGame&>(wheel) = {};
            wheel.turntableItemList = newFields();
            break;
        default: throw Refused{Refusal::Broken, "The wheel can't do that"};
    }
    return reply.with("turntableBody", toValue(wheel));
});

}  // namespace server
