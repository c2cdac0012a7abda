// Materials and soul stones: raising them to the next quality, and the workshop that makes new ones.
#include "model/gold.h"
#include "rules/forging.h"
#include "server/city/jobs.h"
#include "server/equip/equip.h"
#include "server/message.h"

namespace server {

// Changes materials and soul stones into the next quality up or down, and runs the workshop's
// queue. The queue has no timer here: makeMaterials brings it up to date from the clock, and each
// workshop handler calls it before it looks at the queue. Finished materials wait in finishIds
// until the collect message moves them to player.tools. Only the front of materialIds is in
// production, and startProduceTime always belongs to that one.
static const GoodsRow& materialOf(const Value& content) {
    auto* row = config::tempGoods.find(int(content["code"].num()));
    demand(row && (row->type == 7 || row->type == 17 || row->type == 18) && row->para.need > 0, "It is no material");
    demand(content["num"].num() > 0, "None of them");
    return *row;
}

static const Message raise("CS_EQUIPMENT_MATERIAL_INTEGRATE", [](Player& player, const Value& content) -> Value {
    auto& row = materialOf(content);
    const int up = row.para.next;
    demand(up, Refusal{-7523});
    // The row's need is the price of one piece of the next quality: with a need of 4, a num of 3
    // takes 12 and gives 3.
    player.payTool(row.code, row.para.need * content["num"].num());
    player.tools[up] += content["num"].num();
    return {{"code", row.code}, {"num", player.tools[row.code]}, {"materialUpCode", up},
        {"materialUpNum", player.tools[up]}};
});

static const Message breakUp("CS_EQUIPMENT_MATERIAL_DECOMPOSING", [](Player& player, const Value& content) -> Value {
    auto& row = materialOf(content);
    const int down = row.para.lower;
    demand(down, Refusal{-7524});
    player.payTool(row.code, content["num"].num());
    // Uses the need of the lower row, the same one that raise charges for the step up: if it is 4,
    // breaking up 2 gives 8.
    player.tools[down] += config::tempGoods[down].para.need * content["num"].num();
    return {{"code", row.code}, {"num", player.tools[row.code]}, {"materialDownCode", down},
        {"materialDownNum", player.tools[down]}};
});

void findSoulStones(Player& player, int64_t load) {
    constexpr int FIRST = 201040, PARTS = 6;
    constexpr int64_t LOAD_OF_ONE = 2000, MOST = 8;
    // One stone for each full 2000 of load, at most 8: 5000 gives 2, and 16000 or more gives 8.
    // They are all of one part, drawn below.
    const int64_t found = std::min(load / LOAD_OF_ONE, MOST);
    if (found < 1) return;
    player.tools[FIRST + workshop::QUALITIES * below(PARTS)] += found;
    player.push(Push::bag, {{"tools", player.toolList()}});
}

// --- The workshop

static constexpr int HURRIES = 5;  // a day

static Building& workshopOf(Player& player) {
    Building* building = player.at(workshop::SITE);
    demand(building && building->level > 0, Refusal::Locked);
    return *building;
}

void makeMaterials(Player& player) {
    Building* building = player.at(workshop::SITE);
    if (!building) return;
    Workshop& queue = building->workshop;
    // firstBuyTime is the first hurry after a refill, so the hurries come back once the day of
    // that one has passed.
    if (today() > day::of(queue.firstBuyTime)) queue.buyRemainTimes = HURRIES;
    // The start moves on by the time needed, not to now, so that time away counts for the next in
    // line. Started at 0:00 with 1 and 2 hours queued, at 2:30 the first is done and the second
    // counts from 1:00, ready at 3:00.
    while (!queue.materialIds.empty() && queue.startProduceTime + queue.materialIds.front().needTime <= now()) {
        queue.startProduceTime += queue.materialIds.front().needTime;
        queue.finishIds.push_back(queue.materialIds.front().code);
        queue.materialIds.erase(queue.materialIds.begin());
    }
}

// Each handler gets the queue as it is now.
static Message atWorkshop(std::string_view message, void (*act)(Player&, Workshop&, const Value& content)) {
    return Message(message, [act](Player& player, const Value& content) -> Value {
        // Comes before act, so that free places, indexes and the time left are judged by what is
        // still in production.
        makeMaterials(player);
        Building& building = workshopOf(player);
        act(player, building.workshop, content);
        return {{"workshop", building.record()}, {"gold", player.gold}};
    });
}

// Does nothing itself: the update and the reply in atWorkshop are all it needs.
static const Message info = atWorkshop("CS_WORKSHOP_GET_INFO", [](Player&, Workshop&, const Value&) {});

static const Message add = atWorkshop("CS_WORKSHOP_ADD_MATERIAL", [](Player&, Workshop& queue, const Value& content) {
    // Codes run through all qualities of one line before the next begins, so the remainder is the
    // quality. Only those that have an entry in HOURS can be made.
    const int code = int(content["code"].num()), quality = (code - workshop::FIRST) % workshop::QUALITIES;
    demand(code >= workshop::FIRST && code < workshop::material(workshop::LINES, 0) &&
               size_t(quality) < std::size(workshop::HOURS),
        fmt::format("{} isn't made here", code));
    // Only unfinished materials take up places; those in finishIds don't count.
    demand(int(queue.materialIds.size()) < queue.usedSize, Refusal{109249});
    // An idle queue has an old start, and without this the new material would be credited with the
    // idle time.
    if (queue.materialIds.empty()) queue.startProduceTime = now();
    queue.materialIds.push_back({code, workshop::HOURS[quality] * HOUR});
});

static const Message drop =
    atWorkshop("CS_WORKSHOP_REMOVE_MATERIAL", [](Player&, Workshop& queue, const Value& content) {
        const int64_t index = content["index"].num();  // 1 waits behind the one in production
        // Taking away the front would leave its start time to the next one, so index 0 is refused.
        demand(index > 0 && index < int64_t(queue.materialIds.size()), "Nothing waits there");
        queue.materialIds.erase(queue.materialIds.begin() + index);
    });

static const Message open =
    atWorkshop("CS_WORKSHOP_BUY_POS_MATERIAL", [](Player& player, Workshop& queue, const Value&) {
        demand(queue.usedSize < workshop::PLACES, "All places are open");
        player.payGold(workshop::placePrice(queue.usedSize));
        ++queue.usedSize;
    });

static const Message hurry =
    atWorkshop("CS_WORKSHOP_COMPLETE_MATERIAL", [](Player& player, Workshop& queue, const Value&) {
        demand(!queue.materialIds.empty() && queue.buyRemainTimes > 0, Refusal::NotYet);
        auto& first = queue.materialIds.front();
        player.payGold(GoldProxy::calculateGold(secondsLeft(queue.startProduceTime + first.needTime)));
        // Compares before it counts down: only the first hurry, from 5 to 4, sets the time that
        // decides on the refill.
        if (queue.buyRemainTimes-- == HURRIES) queue.firstBuyTime = now();
        // Moves the start back so that the front ends exactly now. makeMaterials then finishes it,
        // and the next one starts from this moment.
        queue.startProduceTime = now() - first.needTime;
        makeMaterials(player);
    });

static const Message collect("CS_WORKSHOP_GET_MATERIAL", [](Player& player, const Value&) -> Value {
    makeMaterials(player);
    Building& building = workshopOf(player);
    // Empties the list as it reads it, so nothing can be collected twice, and the record in the
    // reply already shows it empty.
    const auto made = std::exchange(building.workshop.finishIds, {});
    demand(!made.empty(), Refusal::NotYet);
    for (int code : made) ++player.tools[code];
    return {{"workshop", building.record()}, {"goodsCodes", toValue(made)}};
});

}  // namespace server
