/*
 * Keeps the player's heroes, their posts in the city and the tavern's offers as the server tells
 * them. Login and replies come in through the setters; march pushes change only a hero's status.
 * The heroes live in one vector, and sort() rebuilds the two indexes that point into it, by code
 * and by name, on which the lookups and the remapping of posts rest. The requests change nothing
 * when they are sent: their success callbacks store the reply. The rest is reckoned from this
 * state and the tables on each call.
 */
#include "model/hero.h"

#include "model/buff.h"
#include "model/goods.h"
#include "model/stateobject.h"
#include "model/user.h"
#include "tables/bonuses.h"
#include "tables/text.h"

template HeroProxy& stateObject<HeroProxy>();

using proxy::heroProxy;

static const ReplyKey keys[] = {
    {"heros", [](const Value& heros) { heroProxy.setHeros(heros); }},
    {"heroRefreshInfo", [](const Value& tavern) { heroProxy.setRefreshInfo(tavern); }},
    {"codeList",
        [](const Value& offers) {
            // Wrapped like a tavern record without times, so that only the offers change.
            heroProxy.setRefreshInfo({{"codeList", offers}});
        }},
    {"heroAppoint", [](const Value& posts) { heroProxy.setHeroAppoint(posts); }},
    {"appointData", [](const Value& places) { heroProxy.setAppointData(places); }},
};

static const PushCommand push(Push::march, [](const Value& march) {
    // A push may concern someone else's march; heroes are looked up by code alone, so without this
    // test it would mark the player's own.
    if (!march["uid"] || march["uid"].text() != UserProxy::uid) return;
    std::string state = march["state"].text();
    // The hero comes as text that holds a record of its own, hence the second parsing. A code that
    // the player doesn't own changes nothing.
    int code = int(Value::parse(march["hero"].view())["code"].num());
    if (state == "go" || state == "mass") heroProxy.march(code);
    if (state == "returned" || state == "del") heroProxy.back(code);
});

Hero Hero::read(const Value& record) {
    auto hero = ::read<Hero>(record);
    // Skills aren't among the FIELDS: the record keeps each under its skill number from the hero's
    // row. One that is lacking, or has level 0, counts as level 1.
    for (size_t i = 0; i < hero.skills.size(); ++i) {
        fill(hero.skills[i], record[int(hero.row().skills[i].skill)]);
        hero.skills[i].lv = std::max(hero.skills[i].lv, 1);
    }
    return hero;
}

void HeroProxy::setData(const Value& player) {
    setHeroAppoint(player["heroAppoint"]);
    setAppointData(player["appointData"]);
    setHeros(player["heros"]);  // who was sent away has no post
    setRefreshInfo(player["heroRefreshInfo"]);
    isFirstLvUp = player["herosInfo"]["isFirstLvUp"].num();
}

// Takes the list as the whole, so a hero who isn't in it is gone. Pointers that the getters gave
// out before are void afterwards.
void HeroProxy::setHeros(const Value& records) {
    heros.clear();
    for (Value record : records)
        if (auto hero = Hero::read(record); hero.row().code) heros.push_back(hero);
    sort();
    // Needs the new byName, so it comes after sort(). Posts are kept by hero code, which changes
    // with each star: if 70001 had a post and he is now 70002, the post is found by his name and
    // goes over to 70002; whoever is no longer owned loses it.
    for (auto* posts : {&heroAppoint, &appointData}) {  // whoever has a new star keeps his
        std::map<int, int> kept;
        for (auto [code, post] : *posts)
            if (const Hero* hero = getHeroByName(code)) kept[hero->code] = post;
        *posts = std::move(kept);
    }
}

void HeroProxy::setFirstType(int type) {
    firstType = type;
    sort();
}

void HeroProxy::sort() {
    auto order = [&](const Hero& hero) {
        // False sorts before true, so the chosen type leads; the minus signs put high colour and
        // power first, and the code settles ties.
        return std::tuple(hero.row().type != firstType, -hero.row().color, -hero.force, hero.code);
    };
    std::sort(heros.begin(), heros.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
    // Sorting moves heroes within the vector, so older pointers would lead to the wrong ones.
    byCode.clear();
    byName.clear();
    for (auto& hero : heros) {
        byCode[hero.code] = &hero;
        byName.emplace(hero.row().name, &hero);
    }
}

// Works by the order of Hero::Status: a limit of defender lets idle ones and the defender through,
// but none who is marching.
static std::vector<const Hero*> select(const std::vector<Hero>& heros, int highestStatus) {
    std::vector<const Hero*> list;
    for (auto& hero : heros)
        if (hero.status <= highestStatus) list.push_back(&hero);
    return list;
}

std::vector<const Hero*> HeroProxy::getIdleHeros() const { return select(heros, Hero::idle); }
std::vector<const Hero*> HeroProxy::getDefendableHeros() const { return select(heros, Hero::defender); }

const Hero* HeroProxy::getHeroByCode(int code) const {
    auto found = byCode.find(code);
    return found == byCode.end() ? nullptr : found->second;
}

const Hero* HeroProxy::getHeroByName(int code) const {
    auto* row = config::tempHeroDetail.find(code);
    auto found = row ? byName.find(row->name) : byName.end();
    return found == byName.end() ? nullptr : found->second;
}

const Hero* HeroProxy::getDefender() const {
    auto defends = [](auto& hero) { return hero.status == Hero::defender; };
    auto defender = std::find_if(heros.begin(), heros.end(), defends);
    return defender == heros.end() ? nullptr : &*defender;
}

bool HeroProxy::setStatus(int code, int status) {
    auto found = byCode.find(code);
    if (found == byCode.end()) return false;
    found->second->status = status;
    return true;
}

int HeroProxy::getLevel(int code) const {
    auto* hero = getHeroByCode(code);
    return hero ? hero->level : 0;
}

static int64_t shardsOf(const HeroRow& row) { return proxy::goodsProxy.getGoodsNum(row.analysis.code); }

int HeroProxy::getStarShards(const HeroRow& row) {
    auto& needs = config::tempHeroStar[row.star].Goods;  // by colour, from 2
    // Colour 1 gives -1, which as size_t is huge and fails the test below, so it needs 0 shards,
    // like a colour beyond the list.
    const size_t color = size_t(row.color - 2);
    return row.star < 5 && color < needs.size() ? needs[color] : 0;
}

bool HeroProxy::isStarReady(const HeroRow& row) {
    const int need = getStarShards(row);
    // A need of 0 means that there is no further step, and must not count as met by any stock.
    return need > 0 && shardsOf(row) >= need;
}

int HeroProxy::countReadyHeroes() const {
    int count = 0;
    for (auto& hero : heros) count += isStarReady(hero.row());
    // Rows of one star stand for each hero once; the search by name leaves out those owned at a
    // higher star.
    for (auto& row : config::tempHeroDetail)
        count += row.star == 1 && !byName.contains(row.name) && shardsOf(row) >= SHARDS_OF_A_HERO;
    return count;
}

static void store(const Value& reply) {
    applyReply(reply);
    applyGoods(reply);
}
// Replaces any success callback that the caller has set, so screens have to use the others.
static void ask(std::string_view message, const Value& content, Request::Callbacks callbacks) {
    callbacks.success = store;
    Request::send(message, content, std::move(callbacks));
}

void HeroProxy::levelUp(int code, int toolCode, int num, Request::Callbacks callbacks) {
    callbacks.success = [this](const Value& reply) {
        store(reply);
        isFirstLvUp = true;
    };
    Request::send("Hero_Level_Up", {{"code", code}, {"toolCode", toolCode}, {"num", num}}, std::move(callbacks));
}
void HeroProxy::levelUpOnce(int code, const Value& useGoods, Request::Callbacks callbacks) {
    ask("CS_HERO_LEVEL_UP_ONCE", {{"code", code}, {"useGoods", useGoods}}, std::move(callbacks));
}
void HeroProxy::starUp(int code, Request::Callbacks callbacks) {
    ask("Hero_Star_Up", {{"code", code}}, std::move(callbacks));
}
void HeroProxy::skilllevelUp(int code, int skillCode, const Value& useGoods, Request::Callbacks callbacks) {
    ask("CS_HERO_SKILL_ADDEXP", {{"code", code}, {"skillCode", skillCode}, {"useGoods", useGoods}},
        std::move(callbacks));
}
void HeroProxy::compose(int code, Request::Callbacks callbacks) {
    callbacks.success = [code](const Value& reply) {
        applyReply(reply);
        proxy::goodsProxy.removeGoods(config::tempHeroDetail[code].analysis.code, SHARDS_OF_A_HERO);
    };
    Request::send("CS_COMPOSE_HERO", {{"herocode", code}}, std::move(callbacks));
}
void HeroProxy::setDefender(int code, Request::Callbacks callbacks) {
    ask("Hero_Defense", {{"code", code}}, std::move(callbacks));
}
void HeroProxy::fireHero(int code, Request::Callbacks callbacks) {
    ask("Hero_Fire", {{"code", code}}, std::move(callbacks));
}
void HeroProxy::refreshTimes(Request::Callbacks callbacks) { ask("Hero_Refresh_Times", {}, std::move(callbacks)); }

void HeroProxy::hireHero(int offer, Request::Callbacks callbacks) {
    ask("Hero_Hire", {{"code", offers.at(offer).code}}, std::move(callbacks));
}

void HeroProxy::refreshHeros(int kind, Request::Callbacks callbacks) {
    callbacks.success = on(this, [this, kind](const Value& reply) {
        // The reply has bare names, so they are given the number of the kind: for kind 2 its times
        // become times2. The two other kinds keep theirs.
        std::string number = std::to_string(kind);
        setRefreshInfo({{"codeList", reply["code"]}, {"times" + number, reply["times"]},
            {"nextRefreshTime" + number, reply["nextRefreshTime"]}});
        applyReply(reply);
    });
    Request::send(
        "Hero_Refresh", {{"type", kind}, {"isUsingGold", getFreeTimes(kind) > 0 ? 0 : 1}}, std::move(callbacks));
}

// What a record lacks stays as it was.
void HeroProxy::setRefreshInfo(const Value& tavern) {
    if (Value codes = tavern["codeList"]) fill(offers, codes);
    for (size_t i = 0; i < refreshes.size(); ++i) {
        std::string number = std::to_string(i + 1);
        if (Value times = tavern["times" + number]) fill(refreshes[i].times, times);
        if (Value next = tavern["nextRefreshTime" + number]) fill(refreshes[i].nextRefreshTime, next);
    }
}

const HeroOffer* HeroProxy::getBestOffer() const {
    constexpr int neverTheBest = 170001;
    const HeroOffer* best = nullptr;
    auto order = [](const HeroOffer& offer) {
        auto& row = config::tempHeroDetail[offer.code];
        // The smallest tuple wins: most stars, then highest colour, then lowest code.
        return std::tuple(-row.star, -row.color, offer.code);
    };
    for (auto& offer : offers)
        if (config::tempHeroDetail[offer.code].name != neverTheBest && (!best || order(offer) < order(*best)))
            best = &offer;
    return best;
}

void HeroProxy::setAppointData(const Value& places) {
    if (!places) return;
    appointData.clear();
    for (auto [code, place] : places.members()) appointData[int(toNumber(code))] = int(place["idx"].num());
}

std::vector<int> HeroProxy::getHeroesAt(int post) const {
    std::vector<int> codes;
    for (auto [code, building] : heroAppoint)
        if (building == post) codes.push_back(code);
    return codes;
}

int HeroProxy::getPlaceAtPost(int code) const {
    auto place = appointData.find(code);
    return place == appointData.end() ? 0 : place->second;
}

std::vector<int> HeroProxy::getCandidates(int post) const {
    std::vector<std::pair<double, int>> valued;
    for (auto& hero : heros) {
        // Worth is negated to put the best first: 50 and 30 sort as -50 and -30. Equal worth goes
        // by the lower code.
        if (!heroAppoint.contains(hero.code)) valued.emplace_back(-heroes::worthAt(post, hero.stats()), hero.code);
    }
    std::sort(valued.begin(), valued.end());
    std::vector<int> codes;
    for (auto [value, code] : valued) codes.push_back(code);
    return codes;
}

HeroStats HeroProxy::statsOf(int code) const {
    auto* hero = getHeroByCode(code);
    return hero ? hero->stats() : HeroStats{.level = 0};
}

BuffValue HeroProxy::getPostAttribute(int post, int code) const {
    constexpr int NAMES[] = {0, 122978, 122979};
    return {NAMES[std::clamp(config::tempAppoint[post].type, 0, 2)], heroes::attributeAt(post, statsOf(code))};
}

BuffValue HeroProxy::getPostBonus(int post) const {
    BuffValue sum;
    for (int code : getHeroesAt(post)) {
        auto [buff, value] = heroes::postBuff(post, statsOf(code));
        sum = {buff, sum.value + value};
    }
    return sum;
}

BuffText HeroProxy::getSkillEffect(int code, int skill, int level, double of) {
    constexpr int REVIVAL = buff::savedTroops;  // a number of soldiers, then a share of them
    auto& hero = config::tempHeroDetail[code];
    auto& row = hero.skills.at(skill);
    BuffText effect{hero.type == 1 ? 122977 : hero.type == 2 ? 122978 : 122979, ""};
    // Two different base values are shown as two gains; if they are equal, one stands for both.
    bool both = row.add.size() == 2 && row.add[0] != row.add[1];
    std::vector<std::string> gains;
    for (size_t i = 0; i < std::min<size_t>(row.count(), both ? 2 : 1); ++i) {
        BuffRow buff = config::tempBuffList[row.buff[i]];
        if (!of) buff.type = BuffRow::Share;  // of the attribute
        else if (buff.code == REVIVAL && both && i == 0) buff.type = BuffRow::Number;
        // With a base of 10 and 2 more per level, level 3 gives 2 * 2 + 10 = 14. Without an
        // attribute that is shown as a share of 0.14; of an attribute of 500 it is 14 * 5 = 70,
        // which a Share again divides by 100.
        const double value = ((level - 1) * row.UpgradeValue[i] + row.add[i]) * (of ? of / 100 : 1);
        gains.push_back(buff.gain(buff.type == BuffRow::Share ? value / 100 : value));
    }
    effect.value = listText(gains);
    return effect;
}

// Three heroes are the best at one attribute each; their rows follow by star.
HeroProxy::Stats HeroProxy::getBestStats(int level, int starstep, int star) {
    // For star 3 these are 70003, 70051 and 70081. Each gives only the attribute it is best at, so
    // the result needn't belong to a single hero.
    auto best = [&](int first) { return heroes::statsOf(first + star, level, starstep); };
    return {best(70000).attack, best(70048).defence, best(70078).health};
}

int HeroProxy::recommendHero(int mode) const {
    auto value = [&](const Hero& hero) {
        if (mode == 2) return double(hero.force);
        double best = 0;
        for (auto& [buff, value, skill] : heroes::allSkills(hero.stats()))
            if (mode == 1 ? buff == buff::gatheringSpeed
                          : mode == 3 && (buff == buff::defenceAgainstMonsters || buff == buff::attackOnMonsters))
                best = std::max(best, value);
        return best;
    };
    // All zeros, which is the answer when nobody is idle. Equal values go by level, colour, star
    // and code, so even without a fitting skill an idle hero is chosen.
    std::tuple<double, int, int, int, int> best;  // the last: his code
    for (auto* hero : getIdleHeros())
        best = std::max(best, {value(*hero), hero->level, hero->row().color, hero->row().star, hero->code});
    return std::get<4>(best);
}
