// Heroes: books raise them and their skills, shards their stars, and enough shards make a new one.
#include "model/hero.h"
#include "server/message.h"
#include "tables/goods.h"
#include "tables/war.h"

namespace server {

constexpr Refusal FEW_STARS{-2710}, HIGHEST_LEVEL{-2712};

// The reference leads into the player's own map, so what is changed through it stays changed. An
// unknown code is refused, not added.
static Hero& heroOf(Player& player, int code) {
    auto found = player.heros.find(code);
    demand(found != player.heros.end(), Refusal::NoHero);
    return found->second;
}

// --- Posts in the city

namespace {
struct Post {
    int building = 0, idx = 0;  // idx: 1 or 2
    // holder needs the equality that comes with this to find a post by its value.
    auto operator<=>(const Post&) const = default;
};

// As the client reads them, by hero
struct Place {
    int idx = 0;
    FIELDS(idx)
};
const Part<std::map<int, int>> buildingsOf("heroAppoint");
const Part<std::map<int, Place>> placesOf("appointData");

// Joins the two stored parts into one map that can be changed freely: nothing reaches the player
// until store is called. A hero who is missing from either part, or no longer among the player's
// heroes, is left out.
struct Posts {
    explicit Posts(const Player& player) {
        for (auto& [hero, building] : buildingsOf(player))
            if (auto place = placesOf(player).find(hero);
                place != placesOf(player).end() && player.heros.contains(hero))  // he hasn't been dismissed
                held[hero] = {building, place->second.idx};
    }
    // Returns 0 for a free post, so callers can use the result as a condition.
    int holder(const Post& post) const {
        auto found = std::ranges::find(held, post, [](auto& each) { return each.second; });
        return found == held.end() ? 0 : found->first;
    }
    Value store(Player& player) const {  // also for the reply
        // Both parts are emptied before they are filled again, so heroes the constructor left out
        // vanish from the stored ones too.
        auto& buildings = buildingsOf(player) = {};
        auto& places = placesOf(player) = {};
        for (auto& [hero, post] : held) buildings[hero] = post.building, places[hero] = {post.idx};
        return {{"heroAppoint", toValue(buildings)}, {"appointData", toValue(places)}};
    }

    std::map<int, Post> held;  // by hero
};
}  // namespace

void addPosts(const Player& player, Buffs& buffs) {
    const Posts posts(player);
    if (posts.held.empty()) return;
    for (auto& [code, post] : posts.held) {
        // at finds each of them, as Posts keeps only heroes the player still has.
        const HeroStats hero = player.heros.at(code).figures(code);
        const BuffValue own = heroes::postBuff(post.building, hero);
        buffs[own.buff] += own.value;
        for (auto& skill : heroes::skillsAt(post.building, hero)) buffs[skill.buffCode] += skill.buffValue;
    }
}

static bool isOpen(const Player& player, const Post& post) {
    constexpr int STATUE = building::statue;  // no building of its own: it grows with the castle
    const AppointRow& row = config::tempAppoint[post.building];
    const int level = player.levelOf(post.building == STATUE ? int(building::castle) : post.building);
    // A row without a code, an idx other than 1 or 2, or a building at level 0 closes the post
    // even where its lock would allow it. The first post asks for lock1, the second for lock2.
    return row.code && (post.idx == 1 || post.idx == 2) && level > 0 &&
           level >= (post.idx == 1 ? row.lock1 : row.lock2);
}

// Each to the free post where he is worth most, building by building.
static void fillAll(const Player& player, Posts& posts) {
    std::vector<HeroStats> free;
    for (auto& [code, hero] : player.heros) free.push_back(hero.figures(code));
    // The first post of every building comes before any second one, so the best heroes aren't used
    // up on second posts early.
    for (int idx : {1, 2})
        for (auto& row : config::tempAppoint) {
            const Post post{row.code, idx};
            // This drops those who held a post before as well as the one placed in the round
            // before, so nobody gets two.
            std::erase_if(free, [&](auto& hero) { return posts.held.contains(hero.code); });
            // A post that is taken keeps its holder, even if a free hero would be worth more
            // there. The test for empty also guards max_element, whose result is read below.
            if (free.empty() || !isOpen(player, post) || posts.holder(post)) continue;
            auto best =
                std::ranges::max_element(free, {}, [&](auto& hero) { return heroes::worthAt(post.building, hero); });
            posts.held[best->code] = post;
        }
}

static const Message appoint("CS_APPOINT_HERO", [](Player& player, const Value& content) -> Value {
    enum { Clear, Fill, FillAll };
    Posts posts(player);
    const Post post{int(content["buildcode"].num()), int(content["idx"].num())};
    const int64_t type = content["type"].num();
    if (type == FillAll) {
        fillAll(player, posts);
    } else {
        demand(isOpen(player, post), Refusal::Locked);
        // The holder goes for Clear and Fill alike. As posts is a copy, a refusal by heroOf below
        // leaves the stored posts untouched.
        if (const int before = posts.holder(post)) posts.held.erase(before);
        const int hero = int(content["herocode"].num());
        // Posts are held by hero, so one who served elsewhere leaves that post by taking this one.
        if (type == Fill) heroOf(player, hero), posts.held[hero] = post;
    }
    const Value reply = posts.store(player);
    // The buffs are asked for after store, because addPosts works from the stored posts.
    return reply.with("totalBuff", toValue(player.buffs()));
});

// --- Books, shards and stars

// What he reads until he can't learn more. `level` and `exp` are his own, or those of a skill.
static Counts study(Player& player, const Value& books, std::string_view kind, int& level, int& exp,
    const Table<HeroExpRow>& levels, size_t color, int highest) {
    // Counts the books that were really read, by code, which can be fewer than were offered.
    Counts read;
    for (auto [key, offered] : books.members()) {
        const int code = int(toNumber(key));
        const GoodsRow& book = config::tempGoods[code];
        demand(book.useType == kind, fmt::format("{} is no book of that kind", code));
        // Books are paid one by one, so those left over at the highest level stay with the player.
        // An offer of zero or less reads none.
        for (int64_t left = offered.num(); left > 0 && level < highest; --left) {
            player.payTool(code);
            ++read[code];
            // The row of a level holds what it takes to leave it, and one book can raise several
            // levels. If this level takes 100 and the next 150, 260 exp raise him by two and leave
            // 10.
            exp += int(book.para.amount);
            while (level < highest && exp >= levels[level].exp.at(color)) exp -= levels[level++].exp.at(color);
        }
    }
    demand(!read.empty(), Refusal::Items);
    // At the highest level no rest is kept.
    if (level >= highest) exp = 0;
    return read;
}

static Value heroReply(const Player& player, const Counts& spent) {
    const Value powers = player.powers();
    return {{"heros", player.herosRecord()}, {"useGoods", toValue(spent)}, {"force", powers["force"]},
        {"heroForce", powers["heroForce"]}};
}

static Value raise(Player& player, int code, const Value& books) {
    Hero& hero = heroOf(player, code);
    const HeroRow& row = config::tempHeroDetail[code];
    const int highest = heroes::highestLevel(row.star);
    // A hero whose stars can still rise is told that he has too few of them; only one without a
    // further star has truly reached the end.
    demand(hero.level < highest, HeroProxy::getStarShards(row) ? FEW_STARS : HIGHEST_LEVEL);
    // study is an argument here, so it has finished before heroReply reads the heroes and powers.
    // Colours count from 2 in the level table: colour 2 reads column 0, colour 5 column 3.
    return heroReply(player,
        study(player, books, "heroExp", hero.level, hero.exp, config::tempHeroExp, size_t(row.color - 2), highest));
}

static const Message levelUp("Hero_Level_Up", [](Player& player, const Value& content) -> Value {
    // The single kind of book is wrapped as one pair of code and number, the form in which
    // levelUpOnce gets its list.
    return raise(player, int(content["code"].num()), {{content["toolCode"].text(), content["num"]}});
});
static const Message levelUpOnce("CS_HERO_LEVEL_UP_ONCE", [](Player& player, const Value& content) -> Value {
    return raise(player, int(content["code"].num()), content["useGoods"]);
});

static const Message raiseSkill("CS_HERO_SKILL_ADDEXP", [](Player& player, const Value& content) -> Value {
    const int code = int(content["code"].num()), skill = int(content["skillCode"].num());
    Hero& hero = heroOf(player, code);
    auto& skills = config::tempHeroDetail[code].skills;
    auto row = std::ranges::find(skills, skill, [](const HeroSkill& each) { return int(each.skill); });
    demand(row != skills.end(), fmt::format("{} has no skill {}", code, skill));
    // The place of the skill in the hero's row, not its code, decides which level opens it.
    demand(hero.level >= heroes::SKILLS_OPEN_AT[row - skills.begin()], Refusal::Locked);
    // A skill never raised before starts at level 1; one he has keeps its level. The reference
    // lets study write the new level straight into the hero.
    int& level = hero.skills.try_emplace(skill, 1).first->second;
    const int highest = heroes::highestSkill();
    demand(level < highest, HIGHEST_LEVEL);
    // Skills take column 0 for heroes of every colour, and each skill gathers its own exp.
    return heroReply(player, study(player, content["useGoods"], "skillExp", level, hero.skillExp[skill],
                                 config::tempHeroSkillExp, 0, highest));
});

static const Message raiseStar("Hero_Star_Up", [](Player& player, const Value& content) -> Value {
    const int code = int(content["code"].num());
    Hero& hero = heroOf(player, code);
    // The same hero with one more star has the next code and the same name. If the next row bears
    // another name, or there is none, he can rise no further.
    const HeroRow &row = config::tempHeroDetail[code], *next = config::tempHeroDetail.find(code + 1);
    demand(next && next->name == row.name, Refusal::FiveStars);
    demand(hero.status != 2, Refusal{173021});  // his march knows him by his code
    const int64_t shards = HeroProxy::getStarShards(row);
    player.payTool(row.analysis.code, shards);
    // Each call pays for one step. Only the last step of a star changes his code; the others just
    // count up.
    if (++hero.starstep == HeroProxy::STEPS_OF_A_STAR) {
        hero.starstep = 0;
        // The posts are read before his code changes: afterwards Posts would no longer find the
        // old code among the heroes and would drop his post.
        Posts posts(player);
        // Taking the node out and putting it back under the new key keeps his level, exp and
        // skills as they are.
        auto risen = player.heros.extract(code);
        risen.key() = next->code;
        player.heros.insert(std::move(risen));
        if (auto post = posts.held.extract(code)) {  // he keeps it
            post.key() = next->code;
            posts.held.insert(std::move(post));
            // Only a hero with a post needs the posts stored and sent; without one the plain reply
            // below is enough.
            return join(heroReply(player, {{row.analysis.code, shards}}), posts.store(player));
        }
    }
    return heroReply(player, {{row.analysis.code, shards}});
});

// He leaves his post, too, and two shards behind.
static const Message dismiss("Hero_Fire", [](Player& player, const Value& content) -> Value {
    const int code = int(content["code"].num());
    demand(heroOf(player, code).status == 0, Refusal::NoHero);
    player.heros.erase(code);
    const int shard = config::tempHeroDetail[code].analysis.code;
    player.tools[shard] += HeroProxy::SHARDS_LEFT;
    // He is erased by now, so Posts leaves him out and store writes the rest. The buffs are
    // counted after that.
    return join(heroReply(player, {}), Posts(player).store(player))
        .with("totalBuff", toValue(player.buffs()))
        .with("toolMap", {{std::to_string(shard), HeroProxy::SHARDS_LEFT}});
});

static const Message exchange("CS_GOODS_EXCHANGE", [](Player& player, const Value& content) -> Value {
    const int shard = int(content["goodsCode"].num()), universal = int(content["convert"].num());
    const int64_t count = content["convertNum"].num();
    // A negative count would take shards away in the addition below.
    demand(count > 0, Refusal::Items);
    const bool isShard =
        std::ranges::any_of(config::tempHeroDetail, [&](auto& hero) { return hero.analysis.code == shard; });
    // The universal shard must be of the same colour: for a shard of colour 4 only 201274 will do.
    // The exchange is one for one.
    demand(isShard && universal == 201270 + config::tempGoods[shard].color,
        fmt::format("{} doesn't become {}", universal, shard));
    player.payTool(universal, count);
    player.tools[shard] += count;
    return {{"tools", player.toolList()}, {"force", player.powers()["force"]}};
});

static const Message compose("CS_COMPOSE_HERO", [](Player& player, const Value& content) -> Value {
    const int code = int(content["herocode"].num());
    const HeroRow& hero = config::tempHeroDetail[code];
    demand(hero.star == 1, fmt::format("{} isn't made of shards", code));
    demand(!player.serves(hero), fmt::format("{} serves him already", code));
    // Paid only after both demands, so one who serves already costs nothing and isn't replaced by
    // a beginner.
    player.payTool(hero.analysis.code, HeroProxy::SHARDS_OF_A_HERO);
    player.heros[code] = {};
    return heroReply(player, {});
});

}  // namespace server
