// The lord's equipment: forging, wearing, refining, combining, taking apart.
#include "server/equip/equip.h"

#include "rules/forging.h"
#include "server/city/jobs.h"
#include "server/message.h"
#include "server/realm.h"
#include "server/world/land.h"

#include <numeric>

namespace server {

// Keeps the player's pieces of equipment from their making to their end, and works out what the
// worn ones give him. Pieces live in player.equips by id; state 1 marks a worn one, and only those
// count for buffs and power. Forging takes two messages: the first takes the materials and draws
// the quality into the smithy's job, the second turns that job into a piece through gainEquip.
// Pieces that are used up go through giveUp, which frees their crystals. Handlers that may change
// what is worn answer with wornChange, called once the change is made.
static constexpr int BEST = 5;                      // quality
static constexpr Refusal WORN{109245}, TOP{-7523};  // texts

// --- What he has

int64_t newEquipId(Player& player) {
    // The storage message numbers crystals from this counter too, so a piece and a crystal never
    // share an id.
    static const Part<int64_t> lastId("lastEquip");
    return ++lastId(player);
}

// Draws in steps of 0.0001 with both ends possible: from 0.01 to 0.02 there are 100 steps and one
// more for the upper end. Rounding keeps a difference such as 99.9999 from losing a step.
static double roll(const EquipRow::Range& range) {
    const auto steps = size_t(std::llround((range.high - range.low) * 10'000)) + 1;
    return range.low + below(steps) / 10'000.0;
}

// Rolls each buff that the row lists for this quality. The reference returned is to the piece
// stored in player.equips, so callers can go on to set its state or crystals.
Equip& gainEquip(Player& player, int code, int quality) {
    auto* row = config::DB_tempEquips.find(code);
    demand(row && quality >= 0 && quality <= BEST, fmt::format("There is no piece {} of quality {}", code, quality));
    Equip equip{.id = newEquipId(player), .code = code, .level = row->level, .quality = quality};
    for (auto& range : row->bufflist[size_t(quality)]) equip.buffs[range.buff] = roll(range);
    return player.equips[equip.id] = equip;
}

// The reference is to the stored piece, so changes through it last; it is dead once giveUp has
// erased that piece.
Equip& equipOf(Player& player, const Value& id) {
    auto held = player.equips.find(id.num());
    demand(held != player.equips.end(), fmt::format("There is no piece {}", id.text()));
    return held->second;
}

// Doesn't look at equip.state itself: both callers skip pieces that aren't worn. An id without a
// crystal is passed over.
template <class F>
static void eachWornCrystal(const Player& player, const Equip& equip, F f) {
    for (auto& [socket, id] : equip.crystals)
        if (auto crystal = player.crystals.find(id); crystal != player.crystals.end()) f(crystal->second.row().para);
}

void addEquipment(const Player& player, Buffs& buffs) {
    for (auto& [id, equip] : player.equips) {
        if (equip.state != 1) continue;
        for (auto& [buff, value] : equip.buffs) buffs[buff] += value;
        eachWornCrystal(player, equip, [&](auto& para) {
            // A buff of 0 marks an unused place among the effects.
            for (auto& effect : para.effects.each)
                if (effect.buff) buffs[effect.buff] += effect.value;
        });
    }
    // Quality is part of the key, so two pieces of a set at quality 2 and two at quality 3 count
    // as two pairs, not as four of a kind.
    std::map<std::pair<int, int>, size_t> sets;  // pieces worn by set and quality
    for (auto& [id, equip] : player.equips)
        if (equip.state == 1 && equip.row().setcode) ++sets[{equip.row().setcode, equip.quality}];
    for (auto& [set, count] : sets) {
        auto& bonuses = config::DB_tempEquipSets[set.first].bonuses(set.second);
        // Each full pair brings the next bonus in the list: 5 pieces give 5 / 2 = 2 bonuses, and a
        // list of one bonus stops at one.
        for (size_t i = 0; i < std::min(bonuses.size(), count / 2); ++i) buffs[bonuses[i].buff] += bonuses[i].value;
    }
}

// Counts the same worn pieces and crystals as addEquipment, but set bonuses add nothing here.
int64_t equipPower(const Player& player) {
    int64_t power = 0;
    for (auto& [id, equip] : player.equips) {
        if (equip.state != 1) continue;
        power += equip.row().power[size_t(equip.quality)];
        eachWornCrystal(player, equip, [&](auto& para) { power += para.power; });
    }
    return power;
}

// Reads the player as he is at the call, so it has to come after the change that it reports.
Value wornChange(const Player& player) {
    return {{"totalBuff", toValue(player.buffs())}, {"force", player.powers()["force"]}};
}

// Erases the piece, so a caller that still needs its fields must have copied or used them before.
static void giveUp(Player& player, int64_t id) {  // its crystals come back
    // Indexing would create a blank crystal for an unknown id. Sockets must therefore hold only
    // ids found in player.crystals, which is why feeding a crystal away clears its socket.
    for (auto& [socket, crystal] : player.equips.at(id).crystals) player.crystals[crystal].state = 0;
    player.equips.erase(id);
}

// Crystals come as items; here each becomes one of its own.
static const Message storage("CS_GET_PLAYER_ONE_INFO", [](Player& player, const Value& content) -> Value {
    demand(content["typeName"].text() == "storage", "Only the storage is told so");
    std::vector<Value> records;
    // Walks a copy, because the loop erases from player.tools.
    for (auto& [code, num] : Counts(player.tools)) {
        const int type = config::tempGoods[code].type;
        if (type == 21) {
            player.tools.erase(code);
            // A stack of 3 becomes three crystals with ids of their own, since each can be set and
            // grown separately. The stack is erased first, so asking again doesn't turn it into
            // crystals twice.
            for (int64_t i = 0; i < num; ++i) {
                const int64_t id = newEquipId(player);
                player.crystals[id] = {.id = id, .code = code};
            }
        } else if (type == 7 || type == 17 || type == 18) {
            records.push_back({{"type", type}, {"code", code}, {"num", num}, {"exp", 0}, {"state", 0}});
        }
    }
    // Pieces and crystals are listed after the loop, so the crystals just made are in the same
    // reply.
    for (auto& [id, equip] : player.equips) records.push_back(toValue(equip).with("type", 16).with("num", 1));
    for (auto& [id, crystal] : player.crystals) records.push_back(toValue(crystal).with("type", 21));
    return {{"storage", Value::list(records)}, {"tools", player.toolList()}};
});

static const Message info("CS_EQUIPMENT_INFO", [](Player& player, const Value& content) -> Value {
    return {{"equip", toValue(equipOf(player, content["id"]))}};
});

// --- Forging

// Percent for each quality: the better what goes in, the better what comes out.
static std::array<int, BEST + 1> chances(const std::vector<int>& qualities) {
    // Needs at least one quality, as it divides by their number.
    const double mean = std::accumulate(qualities.begin(), qualities.end(), 0.0) / double(qualities.size());
    std::array<double, BEST + 1> weights{};
    // Weight falls with the distance from the mean and is 0 from 2 away. For a mean of 2,
    // qualities 1, 2 and 3 weigh 1, 4 and 1, the others nothing.
    for (int quality = 0; quality <= BEST; ++quality)
        weights[size_t(quality)] = std::pow(std::max(0.0, 2 - std::abs(quality - mean)), 2);
    const double sum = std::accumulate(weights.begin(), weights.end(), 0.0);
    std::array<int, BEST + 1> percents{};
    double passed = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        // Rounds the running totals rather than the shares, so that the percents add up to 100.
        // Weights 1, 4, 1 give totals 16.7, 83.3 and 100, thus 17, 66 and 17; rounded one by one
        // they would make 101.
        const double before = std::exchange(passed, passed + weights[i] / sum * 100);
        percents[i] = int(std::lround(passed) - std::lround(before));
    }
    return percents;
}

// One entry for each code, however many of it are used: a material that goes in tenfold weighs no
// more in the mean than a single one.
static std::vector<int> qualitiesOf(const Value& materials) {
    std::vector<int> qualities;
    for (Value code : materials) qualities.push_back(config::tempGoods[int(code.num())].para.quality);
    return qualities;
}

// An earlier piece counts as it is, or a quality less when its level is lower.
static int worth(int quality, bool hasSameLevel) { return std::max(0, quality - !hasSameLevel); }

// A preview that changes nothing. It puts the qualities through the same chances as forge, so the
// percents shown are those drawn from, provided the message describes the same materials and
// earlier piece.
static const Message rate("CS_EQUIPMENT_GET_MANUFACTURE_RATE", [](Player&, const Value& content) -> Value {
    auto qualities = qualitiesOf(content["materialCodes"]);
    // Without an earlier piece the quality falls back to -1 and adds nothing to the mean. Type 1
    // says that the piece has the same level; forge compares the levels itself.
    if (const int quality = int(content["equipQuality"].num(-1)); quality >= 0)
        qualities.push_back(worth(quality, content["type"].num() == 1));
    demand(!qualities.empty(), "Nothing is forged of nothing");
    std::vector<Value> rates;
    for (int percent : chances(qualities)) rates.push_back(Value(fmt::format("{}%", percent)));
    return {{"rates", Value::list(rates)}};
});

// Walks down the percents until the draw fits. With 0, 17, 66, 17, 0, 0 a draw of 50 passes
// quality 0, leaves 33 after quality 1 and stops at 2; a draw of 83 leaves 0 after quality 2 and
// gives 3. The bound at BEST keeps the index inside the array.
static int drawn(const std::array<int, BEST + 1>& percents) {
    int left = below(100), quality = 0;
    while (quality < BEST && left >= percents[size_t(quality)]) left -= percents[size_t(quality++)];
    return quality;
}

static const Message forge("CS_EQUIPMENT_MANUFACTURE", [](Player& player, const Value& content) -> Value {
    auto* row = config::DB_tempEquips.find(int(content["code"].num()));
    Building* smithy = player.at(18);
    demand(row && smithy, "It can't be forged");
    demand(smithy->level > 0 && smithy->status == Building::Idle, Refusal::AtWork);

    Value codes = content["materialCodes"];
    // Codes must come in the order of the row's makematerials, as each is checked against the need
    // at the same index.
    demand(codes.size() == row->makematerials.size(), Refusal::Items);
    auto qualities = qualitiesOf(codes);
    Counts used;
    for (size_t i = 0; i < codes.size(); ++i) {
        const int code = int(codes[i].num());
        auto& need = row->makematerials[i];
        demand(config::tempGoods[code].para.amount == need.type, fmt::format("{} doesn't go into it", code));
        player.payTool(code, need.count);
        // Adds up, since one code may fill more than one need.
        used[code] += need.count;
    }
    if (!row->makeEquip.empty()) {
        const Equip& earlier = equipOf(player, content["needEquipId"]);
        // The earlier piece must have one of the listed levels, and both codes must lie on the
        // same side of 600000.
        demand(
            std::ranges::count(row->makeEquip, earlier.level) > 0 && (earlier.code >= 600000) == (row->code >= 600000),
            fmt::format("A piece of level {} doesn't go into it", earlier.level));
        // The quality is read before giveUp, which ends the reference. The piece is gone from the
        // start of the work, not from its completion.
        qualities.push_back(worth(earlier.quality, earlier.level == row->level));
        giveUp(player, earlier.id);
    }
    const int64_t steel = ::forge::steel(*row, smithy->level);
    demand(player.steel >= steel, Refusal::Resources);
    player.steel -= steel;
    smithy->status = Building::Working;
    smithy->canAskForHelp = true;
    // The quality is drawn now and kept as the job's num, so speeding up or waiting can't change
    // it. The end is in milliseconds, hence the factor of 1000.
    smithy->job = {now(), now() + ::forge::seconds(*row, smithy->level) * 1000, row->code, drawn(chances(qualities))};
    // The earlier piece may have been a worn one, so buffs and power are sent as well.
    return join(
        wornChange(player), {{"changeGoods", toValue(used)}, {"steel", player.steel}, {"smithy", smithy->record()}});
});

static const Message hurry("CS_EQUIPMENT_MANUFACTURE_SPEEDUP", [](Player& player, const Value& content) -> Value {
    Building& smithy = player.building(content["id"]);
    speedUp(player, smithy);
    return player.stocks().with("smithy", smithy.record());
});

static const Message forged("CS_EQUIPMENT_MANUFACTURE_COMPLETE", [](Player& player, const Value& content) -> Value {
    Building& smithy = player.building(content["id"]);
    endJob(smithy);
    // Reads the job after endJob, which must therefore leave its code and num in place.
    const Equip& equip = gainEquip(player, smithy.job.code, int(smithy.job.num));
    if (comesToCount(smithy)) player.did(Deed::Forge);
    return {{"smithy", smithy.record()}, {"equip", toValue(equip)}};
});
// Only records the deed for a smithy at work; the piece itself is made when the completing message
// comes.
static const Beat ready([](Player& player) {
    for (auto& [id, each] : player.buildings)
        if (each.code == building::blacksmith && each.status == Building::Working && comesToCount(each))
            player.did(Deed::Forge);
    return false;
});

// --- Wearing

static const Message wear("CS_EQUIPMENT_PUT_ON", [](Player& player, const Value& content) -> Value {
    Equip& equip = equipOf(player, content["id"]);
    Value reply = Value::map({});
    // Keeps at most one worn piece for each equiptype. The piece itself is left out, so putting on
    // what is already worn doesn't report it as the old one.
    for (auto& [id, other] : player.equips)
        if (other.state == 1 && other.row().equiptype == equip.row().equiptype && id != equip.id) {
            other.state = 0;
            reply = {{"oldEquip", toValue(other)}};
        }
    equip.state = 1;
    return join(join(reply, wornChange(player)), {{"equip", toValue(equip)}});
});

static const Message takeOff("CS_EQUIPMENT_TAKE_OFF", [](Player& player, const Value& content) -> Value {
    Equip& equip = equipOf(player, content["id"]);
    equip.state = 0;
    return wornChange(player).with("equip", toValue(equip));
});

// --- Refining, taking apart, combining

namespace {
// The number holds only for the day beside it. Nothing resets it at midnight: washes reads a count
// from another day as 0, and the next wash overwrites both.
struct Washes {
    int64_t day = 0;
    int num = 0;
    FIELDS(day, num)
};
}  // namespace
static const Part<Washes> washesOf("washes");
int washes(const Player& player) { return washesOf(player).day == today() ? washesOf(player).num : 0; }

// Rolls new values for the chosen buffs, but puts them aside in refineBuffs; the piece's own buffs
// change only when the player accepts them with the replace message.
static const Message wash("CS_EQUIPMENT_FORGING", [](Player& player, const Value& content) -> Value {
    constexpr int FREE = 2;  // a day
    Equip& equip = equipOf(player, content["id"]);
    auto& row = equip.row();
    const auto quality = size_t(equip.quality);
    Value codes = content["refineBuffCodes"];
    demand(row.refine[quality] == 1, Refusal{109210});
    demand(codes.size() > 0, "Nothing is refined");
    const int made = washes(player);
    // Counts washes, not buffs: the first two of a day are free however many buffs they roll. From
    // the third on, each code costs refinecost, so 3 codes cost three times that.
    if (made >= FREE) player.payGold(row.refinecost[quality] * int64_t(codes.size()));
    // A result that wasn't accepted is lost with the next wash.
    equip.refineBuffs.clear();
    for (Value code : codes) {
        // Only buffs that the row lists for this quality can be rolled, and within the same range
        // as when the piece was made.
        auto range = std::ranges::find(row.bufflist[quality], code.num(), [](auto& each) { return each.buff; });
        demand(range != row.bufflist[quality].end(), fmt::format("It has no buff {}", code.text()));
        equip.refineBuffs[range->buff] = roll(*range);
    }
    washesOf(player) = {today(), made + 1};
    return {{"refineInfo", {{"refineNum", made + 1}}}, {"equip", toValue(equip)}, {"gold", player.gold}};
});

static const Message keepNew("CS_EQUIPMENT_REFINE_REPLACE", [](Player& player, const Value& content) -> Value {
    Equip& equip = equipOf(player, content["id"]);
    // Taking the values out as they are applied means they serve once; a second call finds nothing
    // and changes nothing. Buffs that weren't refined keep their values.
    for (auto& [buff, value] : std::exchange(equip.refineBuffs, {})) equip.buffs[buff] = value;
    return wornChange(player).with("equip", toValue(equip));
});

// Some of what it was made of, in its own quality.
static const Message takeApart("CS_EQUIPMENT_DECOMPOSING", [](Player& player, const Value& content) -> Value {
    // A copy, as its row, quality and id are read until the reply, after giveUp has erased the
    // piece.
    const Equip equip = equipOf(player, content["id"]);
    demand(equip.state == 0, WORN);
    Counts yield;
    // Each of the fusenum draws picks anew among the needs, so one kind may come up several times
    // and another not at all.
    for (int i = 0; i < equip.row().fusenum; ++i) {
        auto& materials = equip.row().makematerials;
        const int type = materials[size_t(below(materials.size()))].type;
        // A need names only a kind, so the goods are searched for the material of that kind in the
        // piece's quality. A quality without such a material yields nothing for that draw.
        for (auto& item : config::tempGoods)
            if ((item.type == 7 || item.type == 17) && item.para.amount == type && item.para.quality == equip.quality)
                ++yield[item.code];
    }
    for (auto& [code, count] : yield) player.tools[code] += count;
    giveUp(player, equip.id);
    return {{"fuseMaterials", toValue(yield)}, {"id", equip.id}};
});

static const Message combine("CS_EQUIPMENT_INTEGRATE", [](Player& player, const Value& content) -> Value {
    Value ids = content["equipIds"];
    demand(ids.size() == 4, Refusal::Items);
    // A copy, since the first piece is given up in the loop below while its code, state and
    // crystals are still needed.
    const Equip first = equipOf(player, ids[0]);
    demand(first.quality < BEST, TOP);
    for (Value id : ids) {
        const Equip& each = equipOf(player, id);
        demand(each.level == first.level && each.quality == first.quality, "These don't go together");
        // Giving up each piece at once also catches a repeated id: equipOf no longer finds it the
        // second time and refuses.
        giveUp(player, each.id);
    }
    // Only level and quality had to match, so the first piece decides what comes out: four of
    // quality 2 make one of its code in quality 3, with freshly rolled buffs.
    Equip& made = gainEquip(player, first.code, first.quality + 1);
    made.state = first.state;  // it takes that one's place, and keeps its crystals
    made.crystals = first.crystals;
    // giveUp has just freed these, so they are marked as set again; otherwise inlay would accept
    // them for a second piece. The crystals of the other three stay free.
    for (auto& [socket, crystal] : made.crystals) player.crystals[crystal].state = 1;
    return wornChange(player).with("equip", toValue(made));
});

// --- The daily chest beside the sets

static const Part<int64_t> giftDay("setGiftDay");
// Compares days rather than hours, so the chest opens again at the change of day, however late it
// was last taken.
bool hasSetGift(const Player& player) { return giftDay(player) != today(); }

static const Message gift("CS_GET_EQUIPSET_DAY_REWARD", [](Player& player, const Value&) -> Value {
    demand(hasSetGift(player), Refusal::NotYet);
    giftDay(player) = today();
    constexpr int SOUL_STONES = 201040, PARTS = 6, STEEL = 201208;
    // One random workshop line at quality 0, the first soul stone of one random part, whose codes
    // lie QUALITIES apart, and the fixed item.
    const Counts reward = {{workshop::material(below(workshop::LINES), 0), 4},
        {SOUL_STONES + workshop::QUALITIES * below(PARTS), 4}, {STEEL, 2}};
    for (auto& [code, count] : reward) player.tools[code] += count;
    return {{"reward", toValue(reward)}};
});

// The player's own pieces are read from his store. For any other lord a set is made up from his
// level and place for this reply, and nothing of it is kept.
Value wornBy(const Player& player, const Lord& lord) {
    constexpr int PARTS = 6, STEP = 5, TOP = 40, IN_A_PART = 8;
    std::vector<Value> pieces;
    if (lord.uid == player.uid) {
        for (auto& [id, equip] : player.equips)
            if (equip.state == 1) pieces.push_back(toValue(equip));
        return Value::list(pieces);
    }
    // One step for each 5 levels up to 40: level 23 gives 4, so pieces of level 20, and below
    // level 5 he wears nothing.
    const int step = std::min(lord.level, TOP) / STEP;
    for (int part = 0; part < PARTS && step > 0; ++part) {
        // Each part has 8 codes, one for each step: part 2 at step 4 is 500000 + 16 + 3 = 500019.
        // The id only tells the pieces of this reply apart.
        Equip piece{.id = part + 1, .code = 500000 + part * IN_A_PART + step - 1, .level = step * STEP, .state = 1};
        piece.quality = int(chance(lord.x, lord.y, 40 + part, BEST + 1));
        // Takes the upper end of each range instead of a roll.
        for (auto& range : piece.row().bufflist[size_t(piece.quality)]) piece.buffs[range.buff] = range.high;
        pieces.push_back(toValue(piece));
    }
    return Value::list(pieces);
}

void outfit(Player& player) {
    // The worn ones are of three different parts by the layout in wornBy, 8 codes to a part, as
    // this sets the state directly without the check that wear makes.
    for (auto [code, quality, isWorn] : {std::tuple{500001, 3, true}, {500008, 2, true}, {500016, 1, true},
             {500000, 1, false}, {500000, 1, false}, {500009, 2, false}, {500032, 0, false}})
        gainEquip(player, code, quality).state = isWorn;
    // Qualities 0, 1 and 2 take turns along the lines.
    for (int line = 0; line < workshop::LINES; ++line) player.tools[workshop::material(line, line % 3)] += 9;
    for (int soulStone = 201040; soulStone < 201076; soulStone += 6) player.tools[soulStone] += 14;
    // Given as items; the storage message later turns such stacks into single crystals.
    for (auto [crystal, count] : {std::pair{201082, 2}, {201089, 2}, {201096, 3}, {201097, 1}})
        player.tools[crystal] += count;
    player.tools[201408] += 12;  // their experience
}

}  // namespace server
