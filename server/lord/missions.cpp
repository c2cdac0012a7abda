// The missions shown to the player, and how far he is with each.
#include "server/lord/missions.h"

#include "server/activity/tasks.h"
#include "server/equip/equip.h"
#include "server/lord/reached.h"
#include "server/message.h"
#include "tables/lord.h"

namespace server {

// Keeps the missions in one map from code to step, shared by the main line, the others and the
// chapters. A step is progress so far or a negative mark, DONE for waiting and CLAIMED for paid.
// Player::did counts deeds, and checkMissions measures the shown missions again and pushes what
// changed. The completing messages pay and then bring in what follows, through showMissions or
// openChapter.
static void tellOfChapter(Player& player);

// Whole-number division: 3'000'007 gives 3, as do the other codes of that million.
static bool isChapter(int code) { return code / 1'000'000 == 3; }

// The deed decides which column of the row names the subject: completeValue1 for raising and
// monsters, go for clearing and training, completeValue2 for the rest. para2 is the target in each
// case.
static int64_t stepOf(Player& player, const TaskRow& task) {
    auto so = [&](Deed deed, int subject = 0) { return reached(player, deed, subject, task.para2); };
    switch (const Deed deed = task.deed()) {
        case Deed::Raise: return so(deed, task.completeValue1);
        case Deed::Clear:
        case Deed::Train: return so(deed, task.go);
        case Deed::World: return so(Deed::Gather);  // whatever the map gives
        // Both kinds of monster mission are measured as StrongMonster, by completeValue1.
        case Deed::Monster:
        case Deed::StrongMonster: return so(Deed::StrongMonster, task.completeValue1);
        default: return so(deed, task.completeValue2);
    }
}

static void setStep(Player& player, int code, int64_t step) {
    if (step >= config::taskConfig[code].para2) step = DONE;
    int64_t& shown = player.missions[code];
    // A mission that is DONE or CLAIMED stays so, even if the measure falls again later. An
    // unchanged step pushes nothing.
    if (shown == step || shown < 0) return;
    // Written before the push, because chapterInfo counts the finished missions from this map.
    shown = step;
    Value news{{"code", code}, {"step", step}};
    player.push(Push::mission, isChapter(code) ? news.with("capitalInfo", chapterInfo(player)) : news);
}

// The daily quest a deed counts for, 0 for none. Training is split by hall, so there the quest is
// the one whose go names that hall.
static int questOf(Deed deed, int hall) {
    switch (deed) {
        case Deed::Research: return int(Quest::Study);
        case Deed::Monster: return 5000009;
        case Deed::Ruins: return 5000010;
        case Deed::Scout: return 5000022;
        case Deed::Wish: return 5000012;
        case Deed::Forge: return 5000024;
        case Deed::Heal: return int(Quest::Heal);
        case Deed::Help: return int(Quest::Help);
        case Deed::Train:
            for (auto& quest : config::tempDailyQuest)
                if (quest.go == hall) return quest.code;
            return 0;
        default: return 0;
    }
}

// Counts twice: raising a farm adds to the total for Raise and to the one for farms, so missions
// can ask for either. Subject 0 adds to the total alone. Missions aren't measured here;
// checkMissions does that.
void Player::did(Deed deed, int subject, int64_t count) {
    openRounds(*this);
    deedsOf(*this)[deedKey(deed)] += count;
    if (subject) deedsOf(*this)[deedKey(deed, subject)] += count;
    if (int quest = questOf(deed, subject)) countQuest(*this, Quest(quest), count);
    tellEvents(*this, deed, subject, count);
}

void checkMissions(Player& player) {
    // Goes through a copy, so that the loop doesn't depend on the map that setStep writes to.
    for (auto& [code, step] : Counts(player.missions)) setStep(player, code, stepOf(player, config::taskConfig[code]));
    tellOfChapter(player);
    tellOfHonours(player);
    tellTasks(player);
}

// Unlike setStep this pushes nothing, and it overwrites an old step. A target already met makes
// the mission appear as DONE at once.
static void showMission(Player& player, const TaskRow& task) {
    const int64_t step = stepOf(player, task);
    player.missions[task.code] = step >= task.para2 ? DONE : step;
}

// To a page outside the game, which counts by itself.
static bool isVisit(const TaskRow& task) { return !task.completeType; }

// The main line has one mission at a time; of the others those of the castle's level, each after the one before it.
void showMissions(Player& player) {
    // What is already shown is counted first, so a call after one mission was finished fills just
    // the free places.
    bool main = false;
    int others = 0;
    auto count = [&](const TaskRow& task) {
        if (task.order == 1) main = true;
        else if (!isVisit(task)) ++others;  // who doesn't want to go there misses nothing else
    };
    for (auto& [code, step] : player.missions)
        if (!isChapter(code)) count(config::taskConfig[code]);
    const Counts& done = missionsDone(player);
    for (auto& task : config::taskConfig) {
        if (isChapter(task.code) || player.missions.count(task.code) || done.contains(task.code)) continue;
        // The castle's next level counts too: with castle 5, missions up to level 6 come in. One
        // that follows another waits until that one is done.
        if (task.lv > player.castleLevel() + 1 || (task.lastCode && !done.contains(task.lastCode))) continue;
        // A main mission enters when none is shown, the others while fewer than eight are. The
        // loop goes on when the places are full, as the main one may stand further down the table.
        if (task.order == 1 ? main : others >= 8) continue;
        count(task);
        showMission(player, task);
    }
}

Value missionList(const Player& player) {
    Counts shown = player.missions;
    std::erase_if(shown, [](auto& each) { return isChapter(each.first); });
    return toValue(shown);
}

// The lowest code wins, as the map is ordered; an empty map tells the client that no main mission
// is shown.
Value mainMission(const Player& player) {
    for (auto& [code, step] : player.missions)
        if (config::taskConfig[code].order == 1) return toValue(Counts{{code, step}});
    return Value::map({});
}

static void payMission(Player& player, const TaskRow& task) {
    player.gain({.food = task.food, .wood = task.wood});
    player.gold += task.gold;
    // Through gainExp, so an item may double it and it may raise the lord's level.
    player.gainExp(task.exp);
}

static const Message complete("Mission_Complete", [](Player& player, const Value& content) -> Value {
    int code = int(content["missionCode"].num());
    auto mission = player.missions.find(code);
    // Chapter missions are refused here, since they are paid by their own messages and must stay
    // in the map until the chapter ends.
    demand(mission != player.missions.end() && mission->second == DONE && !isChapter(code), Refusal::NotYet);
    player.missions.erase(mission);
    // Has to come before showMissions, which opens the next mission by its lastCode and would
    // offer this one again without the mark.
    missionsDone(player)[code] = 1;
    payMission(player, config::taskConfig[code]);
    std::vector<Value> gifts;
    // The table's qualities are one higher than those gainEquip takes: 1 there is 0 here.
    for (auto& gift : config::taskConfig[code].rewards)
        gifts.push_back(toValue(gainEquip(player, gift.code, gift.quality - 1)));
    showMissions(player);
    player.push(Push::mainMission, mainMission(player));
    return join(join(player.stocks(), player.powers()),
        {{"showMissions", missionList(player)}, {"addGifts", Value::list(gifts)}});
});

static const Message visit("FinishFaceBookTask", [](Player& player, const Value& content) -> Value {
    int code = int(content["missionCode"].num());
    demand(player.missions.count(code) && isVisit(config::taskConfig[code]), "This mission asks for no visit");
    // Taken on the client's word. The reward isn't paid yet; Mission_Complete does that once the
    // mission is DONE.
    player.missions[code] = DONE;
    return {{"showMissions", missionList(player)}};
});

// --- The chapters that lead a new player, six missions each

static constexpr struct {
    int name, castle;  // text, castle level that opens it
} chapters[] = {{108957, 1}, {108958, 2}, {109231, 4}, {109232, 6}, {109233, 8}, {109234, 10}};

// The state of a chapter, beside the number of its missions that are done; ENDED: there is none left.
static constexpr int LOCKED = -2, ENDED = -1;

// Without a kept number a player counts as being at the last chapter. midGamePlayer opens none, so
// he has none of its missions and chapterInfo gives ENDED.
static const Part<int> chapterOf("chapter", [](const Player&, std::string_view) { return int(std::size(chapters)); });
static int chapterAt(const Player& player) { return std::clamp(chapterOf(player), 1, int(std::size(chapters))); }
// Chapter 1 has 3'000'001 to 3'000'006, chapter 2 starts at 3'000'007. The loops use the next
// chapter's first code as their end, also after the last chapter.
static int firstMission(int chapter) { return 3'000'001 + 6 * (chapter - 1); }

Value chapterInfo(const Player& player) {
    int number = chapterAt(player), ended = 0;
    for (int code = firstMission(number); code < firstMission(number + 1); ++code) {
        auto mission = player.missions.find(code);
        ended += mission != player.missions.end() && mission->second < 0;
    }
    auto& row = chapters[number - 1];
    // Too low a castle gives LOCKED even when missions are finished. The first mission stands for
    // all six below, because openChapter adds them together and chapterEnd removes them together.
    int state = player.castleLevel() >= row.castle ? ended : LOCKED;
    return {{"code", row.name}, {"index", 6'508'000 + number}, {"desc", 6'509'000 + number},
        {"state", player.missions.count(firstMission(number)) ? state : ENDED}, {"total", 6}};
}

// The castle may have opened it.
static void tellOfChapter(Player& player) {
    static const Part<bool> isOpenFor("chapterIsOpen");
    const Value info = chapterInfo(player);
    const bool isOpen = info["state"].num() >= 0;
    // Stores the new state and compares it with the old, so the client hears of a change once and
    // not at each check.
    if (std::exchange(isOpenFor(player), isOpen) == isOpen) return;
    player.push(Push::mission, {{"capitalInfo", info}});
}

void openChapter(Player& player, int number) {
    // Kept with the player, since the missions alone don't tell the number once they are erased.
    chapterOf(player) = number;
    for (int code = firstMission(number); code < firstMission(number + 1); ++code)
        showMission(player, config::taskConfig[code]);
}

// For chapter 3: 15 of 200201, 3 of 200300 and 150 gold.
static Value chapterGifts(int number) { return {{"200201", 5 * number}, {"200300", number}, {"gold", 50 * number}}; }

static const Message chapter("New_Guide_Mission", [](Player& player, const Value&) -> Value {
    int number = chapterAt(player);
    std::vector<Value> missions;
    for (int code = firstMission(number); code < firstMission(number + 1); ++code) {
        // After the last chapter its missions are gone from the map and are shown as CLAIMED.
        int64_t step = player.missions.count(code) ? player.missions.at(code) : CLAIMED;
        Value item{{"state", step}, {"reward", {{"exp", config::taskConfig[code].exp}}}};
        missions.push_back(Value::map({{std::to_string(code), item}}));
    }
    Value info = chapterInfo(player);
    // For a locked chapter indexInt is the castle's level, to set against unlocklv; otherwise it
    // is the number of finished missions, or ENDED.
    return {{"capitalInfo", info},
        {"indexInt", info["state"].num() == LOCKED ? player.castleLevel() : info["state"].num()}, {"totalInt", 6},
        {"unlocklv", chapters[number - 1].castle}, {"missions", Value::list(missions)},
        {"rewards", chapterGifts(number)}};
});

static void payChapterMission(Player& player, int code) {
    // Marked and not erased: chapterInfo still counts it, and chapterEnd asks for all six entries.
    player.missions[code] = CLAIMED;
    payMission(player, config::taskConfig[code]);
    // The extra item isn't reported from here, so both callers add it to their replies.
    ++player.tools[200201];
}

static const Message chapterMission("CS_GET_GUILD_REWARD_ONE", [](Player& player, const Value& content) -> Value {
    int code = int(content["missionCode"].num());
    auto mission = player.missions.find(code);
    demand(mission != player.missions.end() && mission->second == DONE && isChapter(code), Refusal::NotYet);
    payChapterMission(player, code);
    Value info = chapterInfo(player);
    return join(join(player.stocks(), player.powers()),
        {{"showMissions", missionList(player)}, {"tools", Value::list({{{"code", 200201}, {"num", 1}}})},
            {"capital", info["total"]},  // the same: no new chapter
            {"index", info["state"]}, {"total", info["total"]}});
});

static const Message chapterEnd("CS_GET_GUILD_REWARD", [](Player& player, const Value&) -> Value {
    int number = chapterAt(player);
    // All six are checked before anything is given or erased, so a refusal leaves the chapter as
    // it was.
    for (int code = firstMission(number); code < firstMission(number + 1); ++code)
        demand(player.missions.count(code) && player.missions[code] < 0, Refusal::NotYet);
    Value gifts = chapterGifts(number);
    Counts tools = {{200201, gifts["200201"].num()}, {200300, gifts["200300"].num()}};
    for (auto& [code, count] : tools) player.tools[code] += count;
    for (int code = firstMission(number); code < firstMission(number + 1); ++code) {
        if (player.missions[code] == DONE) {  // what still waits comes with it
            payChapterMission(player, code);
            // Counts the extra item for the reply: chapter 2 with three missions still unpaid
            // reports 10 + 3 of 200201.
            ++tools[200201];
        }
        player.missions.erase(code);
    }
    player.gold += gifts["gold"].num();
    Value reply{{"addTools", toValue(tools)}, {"steel", player.steel}, {"rewards", gifts}};
    // After the last chapter no new one opens; with its missions erased, chapterInfo then gives
    // ENDED.
    if (number < int(std::size(chapters))) {
        openChapter(player, number + 1);
        reply = reply.with("capitalChange", number + 1);
    }
    // chapterInfo is asked after openChapter, so it already tells of the new chapter.
    return join(join(player.stocks(), player.powers()), reply.with("capitalInfo", chapterInfo(player)));
});

}  // namespace server
