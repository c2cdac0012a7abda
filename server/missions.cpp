// The missions shown to the player, and how far he is with each.
#include "server/message.h"
#include "tables/lord.h"

namespace server {

static constexpr int DONE = -1;

// Goals that are a state of the city, not something to do again.
static int64_t standing(const Player& player, const TaskRow& task) {
    int64_t count = 0;
    switch (Deed(task.completeType)) {
        case Deed::Raise:
            return player.levelOf(task.completeValue1);
        case Deed::Build:
            for (auto& [id, building] : player.buildings)
                count += building.code == task.completeValue2 && building.level > 0;
            return count;
        case Deed::Clear:
            for (auto& [code, clear] : player.sites)
                for (int site : config::tempUnlockPosition[code].location) count += clear && site == task.go;
            return count;
        default:
            return -1;
    }
}

static bool counts(const TaskRow& task, Deed deed, int subject) {
    if (Deed(task.completeType) != deed) return false;
    return deed != Deed::Train || task.go == subject;
}

static void setStep(Player& player, int code, int64_t step) {
    auto& task = config::taskConfig[code];
    if (step >= task.para2) step = DONE;
    int64_t& shown = player.missions[code];
    if (shown == step || shown == DONE) return;
    shown = step;
    player.push(13002, {{"code", code}, {"step", step}});
}

void Player::did(Deed deed, int subject, int64_t count) {
    for (auto& [code, step] : Counts(missions)) {
        auto& task = config::taskConfig[code];
        if (counts(task, deed, subject) && standing(*this, task) < 0) setStep(*this, code, step + count);
    }
}

void checkMissions(Player& player) {
    for (auto& [code, step] : Counts(player.missions))
        if (int64_t now = standing(player, config::taskConfig[code]); now >= 0) setStep(player, code, now);
}

// The main line has one mission at a time; of the others those of the castle's level, each after the one before it.
void showMissions(Player& player) {
    auto isMain = [](auto& each) { return config::taskConfig[each.first].order == 1; };
    bool main = std::any_of(player.missions.begin(), player.missions.end(), isMain);
    Value done = player.more["missionsDone"];
    size_t others = player.missions.size() - size_t(main);
    for (auto& task : config::taskConfig) {
        if (player.missions.count(task.code) || done[task.code]) continue;
        if (task.lv > player.castleLevel() + 1 || task.code / 1000000 == 3) continue;  // chapters have their own
        if (task.lastCode && !done[task.lastCode] && config::taskConfig[task.lastCode].order == task.order) continue;
        if (task.order == 1 ? main : others >= 8) continue;
        (task.order == 1 ? main = true : ++others);
        int64_t step = std::max<int64_t>(0, standing(player, task));
        player.missions[task.code] = step >= task.para2 ? DONE : step;
    }
}

static const Message complete("Mission_Complete", [](Player& player, const Value& content) -> Value {
    int code = int(content["missionCode"].num());
    auto mission = player.missions.find(code);
    demand(mission != player.missions.end() && mission->second == DONE, Refusal::NotYet);
    player.missions.erase(mission);
    player.remember("missionsDone", player.more["missionsDone"].with(std::to_string(code), 1));
    auto& task = config::taskConfig[code];
    player.gain({.food = task.food, .wood = task.wood});
    player.gold += task.gold;
    player.gainExp(task.exp);
    showMissions(player);
    return join(join(player.stocks(), player.powers()), {{"showMissions", toValue(player.missions)}});
});

}  // namespace server
