/*
 * Works out who marches to a map tile and with how many soldiers, then sends them. The leader sets
 * how many may go, the fill rule sorts the troops in the city, and muster() hands out places in
 * that order. A new leader or rule therefore goes through muster() again, while choose() changes
 * one kind alone. Power, load and travel time are computed from the chosen counts whenever they
 * are asked for. hindrance() has to come back empty before send(), which uses the leader without a
 * null check.
 */
#include "army/marchplan.h"

#include "link/channel.h"
#include "model/alliance.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/hero.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/user.h"
#include "model/world.h"
#include "rules/gathering.h"
#include "rules/marching.h"
#include "tables/text.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"

using proxy::heroProxy, proxy::userProxy;

// The counts are 64 bits wide, so the products are too and a large army doesn't overflow an int.
static int64_t sum(const ArmsCounts& soldiers, int ArmsRow::*figure) {
    int64_t sum = 0;
    for (auto [code, num] : soldiers) sum += config::tempArms[code].*figure * num;
    return sum;
}

// The table holds battle in tenths: 100 soldiers with a battle of 25 add 250. Without a leader
// only the soldiers count.
double powerOf(const Hero* leader, const ArmsCounts& soldiers) {
    return double(leader ? leader->force : 0) + double(sum(soldiers, &ArmsRow::battle)) / 10;
}

static int recommendation(const MarchOrder& order) {  // of recommendHero
    switch (order.type) {
        case March::gather: return 1;
        case March::attack: return order.size == 1 ? 3 : 2;
        case March::settle: return 4;
        default: return 5;
    }
}

// At castle level 20 a monster of level 15 is easy (20 - 15 = 5) and the fastest go; for one of
// level 16 the best go. A code that is not in the table also gets the best.
static MarchPlan::Fill usualFill(const MarchOrder& order) {
    constexpr int EASY = 5;  // levels below the castle's
    if (order.type == March::gather) return MarchPlan::loadFirst;
    const MonsterRow* monster = order.type == March::attack ? config::tempMonster.find(order.code) : nullptr;
    return monster && userProxy.getLevel() - monster->level >= EASY ? MarchPlan::speedFirst : MarchPlan::bestFirst;
}

// Kind 0 stands in when it is no attack or nothing is on the tile, so energy() and isHunt() need
// no null check.
static const ObjectKind& attackedBy(const MarchOrder& order) {
    const MapObject* target = proxy::worldProxy.getObject(order.toPosX, order.toPosY);
    return objectKind(order.type == March::attack && target ? target->type : 0);
}

// The capacity stays 0 and the list of troops empty until start(), setHero() or apply() has run.
MarchPlan::MarchPlan(const MarchOrder& order, int64_t room)
    : order(order), room(room), attacked(attackedBy(order)), filling(usualFill(order)) {}

void MarchPlan::start() {
    const auto idle = heroProxy.getIdleHeros();
    setHero(idle.empty() ? 0 : idle.front()->code);
}

// The leader comes first, because muster() reads both his capacity and his buffs.
void MarchPlan::setHero(int code) {
    lead(code);
    muster();
}

void MarchPlan::setFill(Fill fill) {
    filling = fill;
    muster();
}

void MarchPlan::clear() {
    // Set before setHero(), whose muster() would otherwise fill the places again.
    filling = byHand;
    setHero(0);
}

void MarchPlan::lead(int code) {
    heroCode = code;
    most = marchCapacity(code);
    // The smaller limit holds: a capacity of 50,000 and a room of 20,000 give 20,000.
    if (room) most = std::min(most, room);
}

static void sortFor(MarchPlan::Fill fill, std::vector<Troops>& troops) {
    if (fill == MarchPlan::byHand) return;
    // Highest first by the figure that matters, then by the last three digits of the code. Equal
    // kinds keep their order, so refresh() can compare two sorted lists directly.
    std::ranges::stable_sort(troops, std::greater(), [fill](const Troops& each) {
        const ArmsRow& arms = config::tempArms[each.armsCode];
        const int rank = each.armsCode % 1000;
        return std::pair(fill == MarchPlan::loadFirst    ? arms.heavy
                         : fill == MarchPlan::speedFirst ? arms.speed
                                                         : rank,
            rank);
    });
}

void MarchPlan::muster() {
    inCity = proxy::armsProxy.getAvailableArms();
    sortFor(filling, inCity);
    soldiers.clear();
    const Buff buff = marchBuff(heroCode);
    int64_t places = filling == byHand ? 0 : most, load = loadThere();
    for (auto [code, num] : inCity) {
        // At least 1, so that the division below can't be by zero.
        const double each = std::max(gathering::loadOf(code, buff), 1.0);
        // With a load of 1000 and 30 for each soldier, 34 are needed. They carry 1020, the rest of
        // the load drops to 0 and the kinds after them get nobody.
        const auto carriers = int64_t(std::ceil(double(load) / each));
        const int64_t count = std::min({places, num, carriers});
        // Kinds that get nobody are entered too, since chosen() and choose() look up each kind
        // here.
        soldiers[code] = count;
        places -= count;
        load = std::max<int64_t>(load - int64_t(double(count) * each), 0);
    }
}

bool MarchPlan::refresh() {
    auto now = proxy::armsProxy.getAvailableArms();
    sortFor(filling, now);
    const bool hasLeader = !heroCode || hero();
    // A leader who can no longer be looked up counts as a change even if the troops are the same.
    if (now == inCity && hasLeader) return false;
    if (!hasLeader) lead(0);
    inCity = std::move(now);
    const ArmsCounts before = std::exchange(soldiers, {});
    // Nothing is refilled: of 500 chosen with 300 left, 300 stay, and a kind that is new in the
    // city starts at 0.
    for (auto [code, num] : inCity) soldiers[code] = before.contains(code) ? std::min(before.at(code), num) : 0;
    return true;
}

// No more go to a field than it takes to carry away what is left there: of the rarer resources a soldier carries less.
int64_t MarchPlan::loadThere() const {
    constexpr int64_t NO_LIMIT = 905'000'000;
    const MapObject* field = proxy::worldProxy.getObject(order.toPosX, order.toPosY);
    // What the map shows goes before the amount in the order, which serves when the tile isn't
    // known.
    const int64_t amount = field ? field->amount : order.resource;
    if (order.type != March::gather || !amount) return NO_LIMIT;
    // Converts the resource into load, the reverse of load(): 1000 units of weight 4 need a load
    // of 4000.
    return amount * gathering::weightOf(order.code);
}

void MarchPlan::apply(const Formation& formation) {
    const Hero* leader = heroProxy.getHeroByName(formation.heroCode);
    // The formation's own hero leads only if he is idle; otherwise a recommended one does, or
    // none.
    if (leader && leader->status == Hero::idle) lead(leader->code);
    else lead(formation.openRecommend ? heroProxy.recommendHero(recommendation(order)) : 0);
    // By hand, muster() puts every kind at 0, so kinds that the formation doesn't name stay at
    // home.
    filling = byHand;
    muster();
    for (auto [code, num] : inCity) {
        auto share = formation.armys.find(code);
        if (share == formation.armys.end()) continue;
        const bool byCount = formation.assignType == Formation::byCount;
        // A share is a head count or a percentage of the capacity: 25 of 10,000 makes 2,500.
        const double count = byCount ? share->second : double(most) * share->second / 100;
        // The small addition keeps a product like 2499.9999999 from being cut to 2499. Head counts
        // may add up to more than the capacity, which hindrance() reports.
        soldiers[code] = std::clamp<int64_t>(int64_t(count + 1e-6), 0, num);
    }
}

void MarchPlan::choose(int armsCode, int64_t count) {
    auto held = soldiers.find(armsCode);
    if (held == soldiers.end()) return;  // they have just left
    int64_t& chosen = held->second;
    const int64_t others = total() - chosen;
    // With a capacity of 1000 and 700 others, a wish for 500 gives 300; if the others already fill
    // it, 0. The count must not be negative, as clamp needs its bounds in order.
    chosen = std::clamp<int64_t>(most - others, 0, count);
}

const Hero* MarchPlan::hero() const { return heroProxy.getHeroByName(heroCode); }

ArmsCounts MarchPlan::army() const {
    ArmsCounts army = soldiers;
    std::erase_if(army, [](auto& each) { return each.second == 0; });
    return army;
}

std::string MarchPlan::packedArmy() const {
    Value army = Value::map({});
    for (auto [code, count] : this->army()) army = army.with(std::to_string(code), count);
    return army.json();
}

int64_t MarchPlan::total() const {
    int64_t total = 0;
    for (auto [code, num] : soldiers) total += num;
    return total;
}

int64_t MarchPlan::power() const { return int64_t(std::ceil(powerOf(hero(), soldiers))); }

int64_t MarchPlan::load() const {
    return gathering::loadOf(soldiers, marchBuff(heroCode)) / gathering::weightOf(order.code);
}

double MarchPlan::seconds() const {
    const auto& field = userProxy.getBattleField();
    // The way starts at the player's place on the battle field if the tile is there, otherwise at
    // his castle.
    const auto [x, y] = order.toSid ? std::pair{field.x, field.y} : std::pair{userProxy.x, userProxy.y};
    const marching::Way way{.tiles = marching::tilesBetween(x, y, order.toPosX, order.toPosY, order.size),
        .isHunt = isHunt(),
        .isReinforcement = order.type == March::reinforce,
        .isRally = order.type == March::joinRally,
        .isToAlly = proxy::unionMemberProxy.getMemberByUid(order.uid) != nullptr};
    return marching::seconds(way, soldiers, marchBuff(heroCode));
}

// Only the first reason found is told. The leader is checked before the rest.
std::string MarchPlan::hindrance() const {
    if (!hero()) return text(173019);
    if (energy() > userProxy.getEnergy()) return text(4000148);
    if (inCity.empty()) return text(102151);
    if (total() > most) return text(122228) + ": " + number_format(most);
    return total() ? "" : text(105112);
}

void MarchPlan::send(const Value& message, bool toWorld) const {
    // What comes of it is pushed. A march that can't go out now stays on the screen.
    if (!Request::socketSend(message.with("army", packedArmy()).with("heroCode", hero()->code), Push::setOut)) return;
    // From here on no member of the plan is read, only the argument and globals.
    director().popToRoot();
    if (!toWorld) return;
    if (userProxy.isNowInBattleField()) openKingdom(userProxy.kingdom, {});
    else cls::SceneWorld.replace();
}

int MarchPlan::titleOf(int type) {
    return type == March::reinforce ? 102306 : type == March::joinRally ? 108582 : 108562;
}

// Soldiers chosen for a tile alone: the first hero who is free leads them.
static void march(const Value& chosen) {
    const Value order{{"type", chosen["_aim"]}, {"state", "go"}, {"toPosX", chosen["_x"]}, {"toPosY", chosen["_y"]}};
    MarchPlan plan(read<MarchOrder>(order), 0);
    plan.start();
    // Comes after start(), which sets the leader and so the capacity that choose() needs. It puts
    // the counts back to 0 and the troops in the city's own order, by which the numbers in _army
    // are matched.
    plan.setFill(MarchPlan::byHand);
    for (size_t i = 0; i < plan.troops().size(); ++i)
        plan.choose(plan.troops()[i].armsCode, chosen["_army"][int(i)].num());
    if (const std::string hindrance = plan.hindrance(); !hindrance.empty()) Toast::show(hindrance);
    else plan.send(order, isInCity());
}
// Registers the listener while the program loads. Its Owner is never deleted here, so it listens
// as long as the program runs.
static const bool hears = (listenAlways(new Owner, notice::WORLD_MARCH, march), true);
