// The tavern: heroes come as guests, for a token each; some draws a day are free.
#include "model/hero.h"
#include "server/activity/benefits.h"
#include "server/lord/missions.h"
#include "server/message.h"
#include "tables/war.h"

namespace server {

namespace {
// One kind of invitation. Both colours are included in the range, and chance counts only for draws
// that aren't lucky.
struct Guests {
    int token, book;  // what each costs, and brings beside
    int chance;       // percent for a hero
    int worst, best;  // his colours
    Counts gifts;     // the others bring one of these
};
const Guests tavern{.token = 201270,
    .book = 200061,
    .chance = 8,
    .worst = 2,
    .best = 3,
    .gifts = {{200201, 2}, {200300, 1}, {200330, 1}, {201402, 2}, {200202, 1}}};
const Guests nobles{.token = 201271,
    .book = 200063,
    .chance = 20,
    .worst = 3,
    .best = 5,
    .gifts = {{200202, 2}, {200062, 3}, {201403, 3}, {201404, 1}, {201274, 2}, {201275, 2}}};
}  // namespace

static Value gift(Player& player, int code, int64_t num) {
    player.tools[code] += num;
    return {{"code", code}, {"num", num}};
}

// Lists the heroes a kind of guest can bring, as pointers into the table. Draws, hires and the
// list of prizes all use it, so they agree on who may come. Only rows of one star count, so each
// hero appears at his beginning.
static std::vector<const HeroRow*> heroesAmong(const Guests& guests) {
    std::vector<const HeroRow*> heroes;
    for (auto& row : config::tempHeroDetail)
        if (row.star == 1 && row.color >= guests.worst && row.color <= guests.best) heroes.push_back(&row);
    return heroes;
}

// Carries out one draw and returns what came, already added to the player. An ordinary guest of
// the tavern is a hero in 8 of 100 cases; the other 92 are split evenly between a gift and shards.
static Value draw(Player& player, const Guests& guests, bool isLucky) {
    auto heroes = heroesAmong(guests);
    auto isNew = [&](const HeroRow* hero) { return !player.serves(*hero); };
    // A lucky draw leaves only heroes he lacks. If he has them all the list stays whole, since the
    // choice below needs at least one.
    if (isLucky && std::ranges::any_of(heroes, isNew)) std::erase_if(heroes, std::not_fn(isNew));
    // The hero is chosen before it is known whether he comes, because the shards given instead are
    // his.
    const HeroRow& hero = *heroes[size_t(below(heroes.size()))];
    if (!isLucky && below(100) >= guests.chance) {
        auto chosen = std::next(guests.gifts.begin(), below(guests.gifts.size()));
        // Either one of the gifts in its fixed number, or 1 to 3 shards.
        return below(2) ? gift(player, chosen->first, chosen->second) : gift(player, hero.analysis.code, 1 + below(3));
    }
    // One who serves already turns into the shards of a whole hero, and "analysis" tells the
    // client whom they stand for. This can happen in a lucky draw too, once nobody new is left.
    if (player.serves(hero))
        return gift(player, hero.analysis.code, HeroProxy::SHARDS_OF_A_HERO).with("analysis", hero.code);
    player.heros[hero.code] = {};
    player.did(Deed::Recruit);
    return {{"hero", hero.code}};
}

namespace {
constexpr int FREE_DRAWS = 5, LUCKY = 5;  // a day; one of so many guests is a hero who doesn't serve him yet

struct Draws {
    int64_t day = 0;
    int64_t freeTime = 0;  // when the next free one may be made
    int freeTimes = 0;
    int64_t countTimes = 0, goodsTimes = 0;  // made so far, of both kinds
    FIELDS(day, freeTime, freeTimes, countTimes, goodsTimes)
};
}  // namespace

// Each day some are free again.
static Draws& drawsOf(Player& player) {
    static const Part<Draws> keptOf("heroRecruitInfo", asAtFirst);
    Draws& draws = keptOf(player);
    // The exchange stores today and hands back the day before it, so this is true once a day. Free
    // draws left over are replaced, not added to, and freeTime stays, so a pause goes on into the
    // new day.
    if (std::exchange(draws.day, today()) != today()) draws.freeTimes = FREE_DRAWS;
    return draws;
}

Value drawsRecord(Player& player) { return toValue(drawsOf(player)); }

static const Message recruit("CS_HERO_RECRUIT", [](Player& player, const Value& content) -> Value {
    constexpr int64_t PAUSE = 600'000;  // between free ones
    const int64_t count = content["index"].num(1);
    const bool isNoble = content["type"].flag();
    demand(count == 1 || count == 10, fmt::format("{} guests at once", count));
    const Guests& guests = isNoble ? nobles : tavern;

    Draws& draws = drawsOf(player);
    // Only a single guest of the tavern can be free; ten at once, or nobles, cost tokens even
    // while free draws are left. A single one during the pause is paid for as well.
    if (!isNoble && count == 1 && draws.freeTimes > 0 && draws.freeTime <= now())
        --draws.freeTimes, draws.freeTime = now() + PAUSE;
    else player.payTool(guests.token, count);

    // The book comes with each guest, free or paid, beside whatever the draw brings.
    player.tools[guests.book] += count;
    countQuest(player, Quest::Tavern, count);
    std::vector<Value> came;
    // The reference makes the count go on in the stored draws, apart for each kind and across
    // days. With 3 made so far, ten more are numbers 4 to 13, and 5 and 10 are lucky; ten in a row
    // hold two lucky ones wherever they start.
    for (int64_t& drawn = isNoble ? draws.goodsTimes : draws.countTimes; int64_t(came.size()) < count;)
        came.push_back(draw(player, guests, ++drawn % LUCKY == 0));
    return {{"heros", player.herosRecord()}, {"addTools", Value::list(came)}, {"heroRecruitInfo", toValue(draws)}};
});

// What the guests can bring.
static const Message prizes("CS_HERO_SKILL_JACKPOL", [](Player&, const Value& content) -> Value {
    const Guests& guests = content["type"].num() == 2 ? nobles : tavern;
    std::vector<Value> heroes, shards, gifts;
    // Shards are listed in the order of their heroes, one for each.
    for (auto* hero : heroesAmong(guests)) {
        heroes.push_back(hero->code);
        shards.push_back(int(hero->analysis.code));
    }
    for (auto& [code, num] : guests.gifts) gifts.push_back(code);
    return {{"rewardListHero", Value::list(heroes)}, {"rewardListDebris", Value::list(shards)},
        {"rewardListGoods", Value::list(gifts)}};
});

// --- The earlier tavern: three heroes for hire, and three ways to see others

static constexpr int FREE[] = {3, 1, 1};                         // of each way,
static constexpr int64_t PAUSES[] = {600'000, 14'400'000, DAY};  // and how long after the last one they come back

// As the client reads them.
static Value& offersFor(Player& player) {
    static const Part<Value> keptFor("heroRefreshInfo", asAtFirst);
    Value& info = keptFor(player);
    for (int kind = 1; kind <= 3; ++kind) {
        const std::string number = std::to_string(kind);
        // When the time has come the number is set to its full value again, whatever was left.
        // Each free use puts the time off, so after one use of the first way 2 are left, and 3
        // come back once 600000 have passed without another.
        if (info["nextRefreshTime" + number].num() <= now()) info = info.with("times" + number, FREE[kind - 1]);
    }
    return info;
}
Value hiresRecord(Player& player) { return offersFor(player); }

static Value heroReply(const Player& player) {
    const Value powers = player.powers();
    return {{"heros", player.herosRecord()}, {"force", powers["force"]}, {"heroForce", powers["heroForce"]}};
}

static const Message hire("Hero_Hire", [](Player& player, const Value& content) -> Value {
    const int code = int(content["code"].num());
    std::vector<Value> list;
    bool isOffered = false;
    Value& offers = offersFor(player);
    for (Value each : offers["codeList"]) {
        // A flag marks one who was hired from this list, so asking for him again finds no offer
        // and is refused.
        const bool isHe = each["code"].num() == code && !each["flag"].flag();
        isOffered |= isHe;
        list.push_back(isHe ? each.with("flag", 1) : each);
    }
    const HeroRow& row = config::tempHeroDetail[code];
    demand(isOffered, Refusal::NoHero);
    // Stored only once the offer is known to be real; the reference writes it into the player's
    // own part.
    offers = offers.with("codeList", Value::list(list));
    Value left;
    if (player.serves(row)) {  // who isn't needed goes as one who is sent away
        player.tools[row.analysis.code] += HeroProxy::SHARDS_LEFT;
        // Filled only for one who serves already; otherwise the client gets an empty toolMap.
        left = {{std::to_string(row.analysis.code), HeroProxy::SHARDS_LEFT}};
    } else {
        player.heros[code] = {};
        player.did(Deed::Recruit);
    }
    // The quest counts every hire, while the deed above counts only a hero who is new.
    countQuest(player, Quest::Tavern);
    return heroReply(player).with("codeList", Value::list(list)).with("toolMap", left);
});

static const Message seeOthers("Hero_Refresh", [](Player& player, const Value& content) -> Value {
    const int64_t kind = content["type"].num();
    demand(kind >= 1 && kind <= 3, fmt::format("There is no way {}", kind));
    const std::string number = std::to_string(kind), times = "times" + number, next = "nextRefreshTime" + number;
    Value& info = offersFor(player);
    // The count belongs to the stored day; on another day it starts from 0. Views paid with gold
    // count towards the 30 as well.
    const int64_t drawn = info["day"].num() == today() ? info["drawn"].num() : 0;
    demand(drawn < 30, Refusal{109505});  // as the page says
    info = info.with("day", today()).with("drawn", drawn + 1);
    // Gold leaves the free times and their pause as they are.
    if (content["isUsingGold"].flag()) player.payGold(HeroProxy::REFRESH_GOLD[kind - 1]);
    else {
        demand(info[times].num() > 0, Refusal::NotYet);
        // The pause starts anew with every free use, not just with the last.
        info = info.with(times, info[times].num() - 1).with(next, now() + PAUSES[kind - 1]);
    }
    auto heroes = heroesAmong(kind == 1 ? tavern : nobles);
    auto isNew = [&](const HeroRow* hero) { return !player.serves(*hero); };
    // Three different heroes are needed, so those who serve already are left out only if at least
    // three others remain. With two new ones, the whole list is used.
    if (std::ranges::count_if(heroes, isNew) >= 3) std::erase_if(heroes, std::not_fn(isNew));
    std::vector<Value> list;
    for (int i = 0; i < 3; ++i) {
        auto chosen = heroes.begin() + below(heroes.size());
        list.push_back({{"code", (*chosen)->code}, {"flag", 0}});
        // Taking the chosen one out keeps him from being offered twice, which hire relies on when
        // it marks by code.
        heroes.erase(chosen);
    }
    // The new three replace the old list, including those not yet hired.
    info = info.with("codeList", Value::list(list));
    return {
        {"code", Value::list(list)}, {"gold", player.gold}, {"times", info[times]}, {"nextRefreshTime", info[next]}};
});

static const Message refreshTimes("Hero_Refresh_Times", [](Player& player, const Value&) -> Value {
    // Asked through offersFor, so free times that have come due are filled up before they are
    // shown.
    return {{"heroRefreshInfo", offersFor(player)}};
});

}  // namespace server
