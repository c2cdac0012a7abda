// The lord himself: levels, talents, name, energy; the tutorial's place; the goblins of his city.
#include "tables/lord.h"

#include "rules/energy.h"
#include "server/lord/lord.h"
#include "server/message.h"
#include "server/realm.h"
#include "server/setting/account.h"
#include "tables/goods.h"

namespace server {

// Answers what concerns the lord himself and changes the player directly. Experience turns into
// levels, and levels into gifts that wait here in order until Lord_Level_Up fetches them; the
// level also sets how many talent points there are. Energy is brought up to date on call. Name and
// picture are paid for with an item or its price in gold. The tutorial's place is kept as the
// client tells it, and goblins are counted anew each day.
static const Part<std::vector<int>> waitingLevels("levelReward");  // whose gifts he hasn't fetched

int64_t Player::gainExp(int64_t amount) {
    constexpr int FIRST_COUNSEL = 200422, LAST_COUNSEL = 200423;
    // Either of the two items doubles the amount, and the doubled amount is what the caller gets
    // back.
    if (isInUse(*this, FIRST_COUNSEL, LAST_COUNSEL)) amount *= 2;
    exp += int(amount);
    auto& waiting = waitingLevels(*this);
    const int before = level;
    // One gain may bring several levels. If level 5 asks 100 and level 6 asks 150, then 300 leads
    // to level 7 with 50 left, and gifts for 6 and 7 wait. A row asking 0 ends the climb, and
    // experience just piles up.
    for (int next; (next = config::tempLordExp[level].exp) > 0 && exp >= next;) {
        exp -= next;
        waiting.push_back(++level);
    }
    if (level > before) push(Push::lordLevel, {{"exp", exp}, {"level", level}, {"levelReward", toValue(waiting)}});
    return amount;
}

static const Message levelGift("Lord_Level_Up", [](Player& player, const Value&) -> Value {
    auto& waiting = waitingLevels(player);
    demand(!waiting.empty(), Refusal::NotYet);
    // One level's gift for a request, the oldest first; the client asks again for the next.
    for (auto& gift : config::tempLordExp[waiting.front()].reward) player.tools[gift.code] += gift.count;
    waiting.erase(waiting.begin());
    return {{"levelReward", toValue(waiting)}, {"tools", player.toolList()}};
});

// --- Talents

int64_t talentPoints(const Player& player) {
    // The table holds the total for a level, not its increase: 20 points with talents at 3 and 5
    // leave 12.
    int64_t points = config::tempLordExp[player.level].skillpoints;
    for (auto& [code, level] : player.talents) points -= level;
    return points;
}

Value Player::talentRecord() const {
    return {{"lordSkill", toValue(talents)}, {"skillPoint", talentPoints(*this)}, {"totalBuff", toValue(buffs())}};
}

static const Message learn("LordSkill_LevelUp", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    auto* row = config::tempLordScience.find(code);
    demand(row, fmt::format("There is no talent {}", code));
    demand(row->opens([&](int needed) { return player.talents[needed]; }), Refusal::Locked);
    // Limited by the talent's top level and by the free points: at 2 of 10 with 5 free, "full"
    // leads to 7 and a plain request to 3. Nothing left on either side is refused.
    int64_t level = player.talents[code], most = std::min(row->max_lv - level, talentPoints(player));
    demand(most > 0, Refusal::NoPoints);
    player.talents[code] = level + (content["full"].flag() ? most : 1);
    return player.talentRecord();
});

static const Message forget("LordSkill_Reset", [](Player& player, const Value&) -> Value {
    // Payment comes first, so that if it is refused the talents stay.
    player.payGold(1000);
    player.talents.clear();
    return player.talentRecord().with("gold", player.gold);
});

static const Message buffs("User_Refresh_Buff", [](Player& player, const Value&) -> Value {
    // The values are end times. What has run out goes first, so that usingGoods in the reply lists
    // what still lasts.
    std::erase_if(player.usingGoods, [](auto& each) { return each.second <= now(); });
    return {{"totalBuff", toValue(player.buffs())}, {"vipEndTime", player.vipEndTime},
        {"usingGoods", toValue(player.usingGoods)}, {"lordActiveSkill", player.more["lordActiveSkill"]}};
});

void growEnergy(Player& player) {
    // The rules give seconds, the clock here counts milliseconds.
    const int64_t interval = energy::interval(player.buffs()) * 1000;
    const Energy grown = energy::grown({player.energy, player.energyTime}, now(), interval);
    // Points and their time belong together: storing one without the other would count the same
    // stretch twice or lose it.
    player.energy = grown.points, player.energyTime = grown.since;
}

// --- Name and looks

static bool isFree(const std::string& name) {
    // Compares exactly, so capitals make a different name; an empty one is refused.
    return !name.empty() && std::ranges::none_of(realm().lords, [&](auto& each) { return each.second.name == name; });
}

static const Message nameIsFree("User_Can_Be_Rename", [](Player&, const Value& content) -> Value {
    return {{"canBeRename", isFree(content["name"].text())}};
});

static void payChange(Player& player, const Value& content, int item) {
    content["isUseGold"].flag() ? player.payGold(config::tempGoods[item].price) : player.payTool(item);
}

static const Message rename("User_Change_Name", [](Player& player, const Value& content) -> Value {
    std::string name = content["newName"].text();
    constexpr Refusal TAKEN{105251};
    // Asked again, since the name may have been taken after User_Can_Be_Rename said yes. The limit
    // is 64 bytes, which is fewer letters where one takes several bytes.
    demand(isFree(name) && name.size() <= 64, TAKEN);
    // Paid after the check, so a refused name costs nothing.
    payChange(player, content, 200021);
    player.name = name;
    return {{"gold", player.gold}, {"tools", player.toolList()}, {"name", name}};
});

static const Message changeHead("User_Change_Head", [](Player& player, const Value& content) -> Value {
    payChange(player, content, 200026);
    imageOf(player) = int(content["newImage"].num());
    return {{"gold", player.gold}, {"tools", player.toolList()}};
});

static const Message ownHead("SET_UPLOAD_HEAD_PICTURE_URL", [](Player& player, const Value& content) -> Value {
    headOf(player) = content["head"].text();
    return Value::map({});
});

// --- Where the tutorial is

static const Part<int64_t> stepOf("guideID"), chapterOf("guideChapter");

// Stored as the client says it; the record hands both back at the next login under the same keys.
static const Message guideStep("Guide_Step_Change", [](Player& player, const Value& content) -> Value {
    stepOf(player) = content["nextGuideID"].num();
    chapterOf(player) = content["guideChapter"].num();
    return Value::map({});
});

// --- Goblins run about the city and leave something when caught

Goblins& goblinsOf(Player& player) {
    static const Part<Goblins> keptOf("goblin");
    Goblins& goblins = keptOf(player);
    // Sets the day and looks at the old one in one go. A new day restarts the counts, but goblins
    // not yet caught stay.
    if (std::exchange(goblins.day, today()) != today()) goblins.wave = goblins.waveTimes = 0;
    return goblins;
}

static const Message moreGoblins("UPDATE_GOBLIN_POINTS", [](Player& player, const Value&) -> Value {
    constexpr int MOST = 80, WAVE = 10;  // the client asks for no more than that in a day
    Goblins& goblins = goblinsOf(player);
    demand(goblins.waveTimes < MOST, Refusal::NotYet);
    const int count = ++goblins.waveTimes;
    goblins.wave = count / WAVE;
    // Places go round from 1 to 9 and every fifth goblin is of kind 2. The 25th comes to place 8,
    // as kind 2, in wave 2, and replaces whatever was there.
    goblins.points[1 + count % 9] = count % 5 == 0 ? 2 : 1;
    goblins.lastRefreshTime = now();
    return {{"goblin", toValue(goblins)}};
});

static const Message catchGoblin("GET_GOBLIN_REWARD_INFO", [](Player& player, const Value& content) -> Value {
    // Leaves 0 behind, so a second catch at the same place is refused, as is a place that had no
    // goblin.
    const int kind = std::exchange(goblinsOf(player).points[int(content["loc"].num())], 0);
    demand(kind > 0, Refusal::NotYet);
    Counts found = kind == 2 ? Counts{{200201, 3}, {200361, 1}} : Counts{{200201, 1}};
    for (auto& [code, count] : found) player.tools[code] += count;
    return {{"addTools", toValue(found)}};
});

}  // namespace server
