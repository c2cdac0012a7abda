/*
 * Holds the player's equipment and crystals by id and answers what is worn, what it is worth and
 * what can be forged. Nothing is here until load() has asked for the storage; its reply runs
 * through the reply keys into setData(), which replaces both maps and passes the counts of forge
 * materials on to goodsProxy. Later replies add or change single pieces. A crystal's state has to
 * follow the sockets of the pieces, so changes to a piece go through markCrystals().
 */
#include "model/equip.h"

#include "link/request.h"
#include "model/stateobject.h"

template EquipProxy& stateObject<EquipProxy>();

static const ReplyKey keys[] = {
    {"storage", [](const Value& storage) { proxy::equipProxy.setData(storage); }},
    {"equip", [](const Value& equip) { proxy::equipProxy.insertEquip(equip); }},
    {"oldEquip", [](const Value& equip) { proxy::equipProxy.updateEquip(equip); }},  // taken off for another
};

// `equipment` is compared with the type in a storage record, the others with the type in the goods
// table.
enum Type { material = 7, equipment = 16, soulStone = 17, innerSoulStone = 18, crystalType = 21 };

// Crystals are won as items; the server makes them single ones when the box is asked for.
static bool hasNewCrystals() {
    return std::ranges::any_of(
        proxy::goodsProxy.getGoods(), [](auto& goods) { return goods.row().type == crystalType; });
}

void EquipProxy::load(std::function<void()> then) {
    // A non-empty `waiting` also means that a request is under way, so even a caller without a
    // callback has to put something into it.
    if (!then) then = [] {};
    if (loaded && !hasNewCrystals()) return then();
    waiting.push_back(std::move(then));
    if (waiting.size() > 1) return;
    Request::send(
        "CS_GET_PLAYER_ONE_INFO", {{"typeName", "storage"}}, {.success = applyReply, .finished = on(this, [this] {
                                                                  // The list is emptied before the callbacks run, so
                                                                  // one that calls load() again can start a new
                                                                  // request. If the storage didn't arrive and none was
                                                                  // loaded before, they are dropped and the next
                                                                  // load() asks afresh.
                                                                  auto ready = std::exchange(waiting, {});
                                                                  if (!loaded) return;
                                                                  for (auto& each : ready)
                                                                      guarded("the equipment's arrival", each);
                                                              })});
}

void EquipProxy::loadWon(const Value& gains) {
    // A key with a '|' makes the held storage out of date. The exchange lets only the first such
    // key send a request; if nothing was loaded yet, there is nothing to renew.
    for (auto [kind, count] : gains.members())
        if (kind.find('|') != kind.npos && std::exchange(loaded, false)) load();
}

void EquipProxy::reload(int64_t id) { Request::send("CS_EQUIPMENT_INFO", {{"id", id}}, {.success = applyReply}); }

void EquipProxy::setData(const Value& storage) {
    if (!storage) return;
    loaded = true;
    equips.clear();
    crystals.clear();
    std::map<int, int64_t> materials;
    // Forge goods start at 0, so what the storage no longer lists is cleared: 5 held here become 3
    // if it says 3, and 0 if it says nothing.
    for (auto& goods : proxy::goodsProxy.getGoods())
        if (goods.row().isForForge()) materials[goods.code] = 0;
    for (Value record : storage) {
        if (record["type"].num() == equipment) {
            store(record);
            continue;
        }
        const int code = int(record["code"].num()), type = config::tempGoods[code].type;
        if (type == crystalType) fill(crystals[record["id"].num()], record);
        else if (config::tempGoods[code].isForForge()) materials[code] = record["num"].num();
    }
    proxy::goodsProxy.setCounts(materials);
}

// The pointers lead into the map: they survive insertions, but not the removal of their item or a
// new setData().
template <class Item, class Order, class Wanted>
static std::vector<const Item*> select(const std::unordered_map<int64_t, Item>& items, Order order, Wanted wanted) {
    std::vector<const Item*> list;
    for (auto& [id, item] : items)
        if (wanted(item)) list.push_back(&item);
    std::sort(list.begin(), list.end(), [&](auto* a, auto* b) { return order(*a) < order(*b); });
    return list;
}

// The id comes last to settle ties, since the map itself has no fixed order.
static auto equipOrder(const Equip& equip) { return std::tuple(equip.level, equip.quality, equip.id); }

std::vector<const Equip*> EquipProxy::getEquips() const {
    return select(equips, equipOrder, [](auto&) { return true; });
}

// Pieces from 600000 on are a family of their own.
std::vector<const Equip*> EquipProxy::getEquips(int forCode) const {
    return select(equips, equipOrder, [&](auto& equip) { return (equip.code >= 600000) == (forCode >= 600000); });
}

const Equip* EquipProxy::getEquipById(int64_t id) const {
    auto held = equips.find(id);
    return held == equips.end() ? nullptr : &held->second;
}

const Equip* EquipProxy::getWorn(int part) const {
    auto worn = std::ranges::find_if(
        equips, [part](auto& held) { return held.second.state == 1 && held.second.row().equiptype == part; });
    return worn == equips.end() ? nullptr : &worn->second;
}

std::vector<EquipSetEffect> EquipProxy::getSetEffects(const std::vector<const Equip*>& pieces) {
    std::vector<EquipSetEffect> sets;
    for (auto* equip : pieces) {
        const int setcode = equip->row().setcode;
        if (equip->state != 1 || !setcode) continue;
        // Pieces count together only in the same set and quality: three worn of set 7 in quality 4
        // and one in quality 5 give one entry with 3, and the single piece is dropped below.
        auto known = std::ranges::find_if(
            sets, [&](auto& set) { return set.setcode == setcode && set.quality == equip->quality; });
        if (known == sets.end()) sets.push_back({setcode, equip->quality, 1});
        else ++known->num;
    }
    std::erase_if(sets, [](auto& set) { return set.num < 2; });
    return sets;
}

int64_t EquipProxy::getPower(const Equip& equip) const {
    auto& powers = equip.row().power;
    // A negative quality turns into a huge index, so this one comparison covers both ends of the
    // table.
    int64_t power = size_t(equip.quality) < powers.size() ? powers[size_t(equip.quality)] : 0;
    for (auto& [socket, id] : equip.crystals)
        if (auto* crystal = getCrystalDataById(id)) power += crystal->row().para.power;
    return power;
}

void EquipProxy::store(const Value& record) {
    auto equip = read<Equip>(record);
    markCrystals(equip, 1);
    if (equip.row().code) equips[equip.id] = std::move(equip);
}

void EquipProxy::insertEquip(const Value& record) {
    // The record itself can be dropped here, because the whole storage is asked for instead.
    if (!loaded) return load();
    if (getEquipById(record["id"].num())) return updateEquip(record);
    store(record);
}

void EquipProxy::updateEquip(const Value& record) {
    auto held = equips.find(record["id"].num());
    if (held == equips.end()) return;
    auto changed = read<Equip>(record);
    // The old crystals are freed before the new ones are marked. If 11 and 12 give way to 12 and
    // 13, 12 ends at 1; the other way round it would end at 0. Only the buffs, crystals and state
    // are taken over, the rest of the piece stays as it was.
    markCrystals(held->second, 0);
    markCrystals(changed, 1);
    held->second.buffs = std::move(changed.buffs);
    held->second.refineBuffs = std::move(changed.refineBuffs);
    held->second.crystals = std::move(changed.crystals);
    held->second.state = changed.state;
}

void EquipProxy::deleteEquipById(int64_t id) {
    // The sockets are read from the piece, so this has to come before the erase. The crystals
    // themselves stay, as free ones.
    if (const Equip* gone = getEquipById(id)) markCrystals(*gone, 0);
    equips.erase(id);
}

template <class Wanted>
static GoodsList materials(Wanted wanted) {
    GoodsList list = proxy::goodsProxy.getGoods();
    std::erase_if(list, [&](auto& goods) { return !wanted(goods.row()); });
    std::ranges::sort(list, {},
        [](auto& goods) { return std::tuple(goods.row().para.amount, goods.row().para.quality, goods.code); });
    return list;
}

GoodsList EquipProxy::getMaterials() {
    return materials([](auto& row) { return row.type == material; });
}
GoodsList EquipProxy::getSoulStones() {
    return materials([](auto& row) { return row.type == soulStone || row.type == innerSoulStone; });
}
GoodsList EquipProxy::getMaterials(int kind) {
    // para.amount serves as the kind of a material here, not as a number of pieces.
    return materials([kind](auto& row) { return row.para.amount == kind && row.isForForge(); });
}

std::vector<const GoodsRow*> EquipProxy::getMaterialLine(const GoodsRow& of) {
    // Taken from the goods table, so qualities that the player doesn't hold are in it too.
    std::vector<const GoodsRow*> line;
    for (auto& row : config::tempGoods)
        if (row.type == of.type && row.para.amount == of.para.amount) line.push_back(&row);
    std::ranges::sort(line, {}, [](auto* row) { return row->para.quality; });
    return line;
}

static auto crystalOrder(const Crystal& crystal) {
    auto& para = crystal.row().para;
    return std::tuple(para.amount, para.quality, crystal.id);
}

std::vector<const Crystal*> EquipProxy::getCrystalData() const {
    return select(crystals, crystalOrder, [](auto&) { return true; });
}

std::vector<const Crystal*> EquipProxy::getCrystalData(const std::vector<int>& kinds) const {
    return select(crystals, crystalOrder,
        [&](auto& crystal) { return std::find(kinds.begin(), kinds.end(), crystal.row().para.amount) != kinds.end(); });
}

const Crystal* EquipProxy::getCrystalDataById(int64_t id) const {
    auto held = crystals.find(id);
    return held == crystals.end() ? nullptr : &held->second;
}

void EquipProxy::markCrystals(const Equip& of, int state) {
    for (auto& [socket, id] : of.crystals)
        if (auto held = crystals.find(id); held != crystals.end()) held->second.state = state;
}

void EquipProxy::deleteCrystal(int64_t id, int64_t count) {
    auto held = crystals.find(id);
    // The subtraction is part of the test: 3 less 1 leaves 2 in place, 1 less 1 removes the entry.
    if (held != crystals.end() && (held->second.num -= count) <= 0) crystals.erase(held);
}

void EquipProxy::updateCrystal(int64_t id, const Value& upgraded) {
    auto held = crystals.find(id);
    auto now = read<Crystal>(upgraded);
    if (held == crystals.end() || !now.row().code) return;
    if (now.code == held->second.code) {
        held->second.exp = now.exp;
    } else {
        // Another code means that one crystal of the old entry became a different one. The old is
        // taken off first, since the new may carry the same id and would otherwise be reduced or
        // erased itself.
        deleteCrystal(id, 1);
        crystals[now.id] = now;
    }
}

static std::vector<const EquipRow*> pieces(int part, int level, bool ofSets) {
    std::vector<const EquipRow*> rows;
    // Below 40 a level covers itself and the four under it: 12 takes 8 to 12. From 40 on only
    // pieces of exactly 40 match, and level 0 skips the test.
    auto inBand = [&](int of) { return level >= 40 ? of == 40 : of <= level && level < of + 5; };
    for (auto& row : config::DB_tempEquips)
        if (row.equiptype == part && bool(row.setcode) == ofSets && (!level || inBand(row.level))) rows.push_back(&row);
    std::stable_sort(rows.begin(), rows.end(), [](auto* a, auto* b) { return a->level < b->level; });
    return rows;
}

std::vector<const EquipRow*> EquipProxy::getPieces(int part, int level) { return pieces(part, level, false); }
std::vector<const EquipRow*> EquipProxy::getPiecesOfSets(int part, int level) { return pieces(part, level, true); }

std::vector<const EquipRow*> EquipProxy::getSet(int setcode) {
    std::vector<const EquipRow*> rows;
    for (auto& row : config::DB_tempEquips)
        if (row.setcode == setcode) rows.push_back(&row);
    std::sort(rows.begin(), rows.end(), [](auto* a, auto* b) { return a->code < b->code; });
    return rows;
}

// The qualities of a material don't add up.
static bool hasMaterial(const EquipRow::Material& need) {
    // One quality has to cover the need alone: for 4, holding 3 of one and 2 of another isn't
    // enough.
    return std::ranges::any_of(EquipProxy::getMaterials(need.type), [&](auto& held) { return held.num >= need.count; });
}

bool EquipProxy::canForge(const EquipRow& piece) const {
    auto& needs = piece.makematerials;
    // A piece without a list of materials can't be forged at all, whereas an empty list of levels
    // below asks for nothing. Otherwise one held piece of a listed level will do, worn or not.
    if (needs.empty() || !std::ranges::all_of(needs, hasMaterial)) return false;
    auto& levels = piece.makeEquip;
    return levels.empty() || std::any_of(equips.begin(), equips.end(), [&](auto& held) {
        return std::find(levels.begin(), levels.end(), held.second.row().level) != levels.end();
    });
}

std::vector<BuffText> EquipProxy::getEquipBuff(const EquipRow& piece, int quality) {
    std::vector<BuffText> texts;
    if (quality < 0 || quality >= int(piece.bufflist.size())) return texts;
    auto& buffs = piece.bufflist[quality];
    // Two buffs at most are shown, the first with its high value and the second with its low one.
    for (size_t i = 0; i < std::min<size_t>(buffs.size(), 2); ++i)
        texts.push_back(BuffProxy::getBuffName(buffs[i].buff, i ? buffs[i].low : buffs[i].high));
    return texts;
}
