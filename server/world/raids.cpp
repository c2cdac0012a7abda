// Who comes for the player: lords of the neighbourhood, once nothing protects him, and the Black Knight.
#include "model/building.h"
#include "rules/gathering.h"
#include "server/alliance/alliance.h"
#include "server/army/host.h"
#include "server/field/field.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tables/bonuses.h"
#include "tables/resources.h"

namespace server {

// Runs the marches that others send against the player. advanceRaids drives it: it sends out
// scouts from time to time, moves each raid on from "go" over "back" to "returned", or to "del",
// and may turn a scout's return into an attack. What an arrival does is decided by how things
// stand then, not when the raid set out. Raids live in campaign.raids under their id, apart from
// the player's own marches in campaign.marches, which fights at fields and camps change too. The
// army travels in the raid itself, so its losses stay with it on the way home.
constexpr int64_t BURNS = 30 * MINUTE;

// Hero and buffs come from the lord as he is now, but his army is replaced by the one that
// marches. A uid that belongs to no lord is taken for the Black Knight.
static Side hostOf(const March& march) {
    Side side = hostOf(findLord(march.uid).value_or(blackKnight(march)), 0);
    side.fighters[0].army = march.army;
    return side;
}

// The player's who gather or camp; not his city.
static bool isForTroops(const March& raid) {
    // Goes by the place that setOut wrote into the raid, so it still holds when the troops have
    // left or the city has moved.
    return raid.place == MapObject::resource || raid.place == MapObject::camp;
}

// --- The watchtower

static Value incoming(const March& march, int64_t nextWave = -1) {
    const Lord lord = findLord(march.uid).value_or(blackKnight(march));
    const Side side = hostOf(march);
    return {{"uid", march.uid}, {"actionId", march.id}, {"type", march.type}, {"guildId", allianceIdOf(march.uid)},
        {"guildShortName", shortNameOf(march.uid)}, {"fromPosX", march.fromX}, {"fromPosY", march.fromY},
        {"goTime", march.goTime}, {"arriveTime", march.arriveTime}, {"blackKnightNextTime", nextWave},
        {"enemyInfo",
            {{march.uid, {{"userName", lord.name}, {"image", lord.image}, {"head", lord.head}, {"lv", lord.castleLevel},
                             {"army", toValue(march.army)},
                             {"hero", {{"code", side.fighters[0].hero}, {"level", side.fighters[0].stats.level}}},
                             {"buff", toValue(side.buffs())}}}}}};
}

Value incomingMarches(const Player& player) {
    std::vector<Value> list;
    // A raid on its way to a tile that the city has left is not listed, nor is one against troops
    // elsewhere.
    for (auto& [id, march] : campaignOf(player).raids)
        if (march.state == "go" && march.x == player.x && march.y == player.y)
            list.push_back(incoming(march, nextWaveTime(player)));
    return Value::list(list);
}

// --- On their way

static void setOut(Player& player, Campaign& campaign, March raid) {
    raid.id = ++campaign.lastId;
    campaign.raids[raid.id] = raid;
    player.push(Push::march, record(raid));
    // Raids on troops are pushed as marches only; the watchtower hears of those against the city.
    // Only the Black Knight's carry the time of a next wave, others have -1.
    if (!isForTroops(raid))
        player.push(Push::raid, incoming(raid, raid.type == Type::blackKnight ? nextWaveTime(player) : -1));
}

// To his city, or to troops of his that stay somewhere.
static void setOut(Player& player, Campaign& campaign, int type, const Lord& lord, const March* to = nullptr) {
    March raid{.uid = lord.uid,
        .fromX = lord.x,
        .fromY = lord.y,
        .type = type,
        .x = player.x,
        .y = player.y,
        .size = 2,
        .place = MapObject::castle,
        .target = player.uid,
        .goTime = now()};
    // Without troops to aim at, the city's tile from above stays the target.
    if (to) {
        raid.x = to->x, raid.y = to->y, raid.size = to->size;
        raid.place = to->state == "camp" ? MapObject::camp : MapObject::resource;
    }
    // A scout goes without an army. The 0.8 is the same share that isTempted tries out, so the
    // lord comes with what he has weighed.
    if (type == Type::attack) {
        const Fighter host = hostOf(lord, 0.8).fighters[0];
        raid.army = host.army;
        raid.hero = host.hero;
        raid.heroLevel = host.stats.level;
    }
    // Needs the final target, so it must stay below the change of x and y.
    raid.arriveTime = raid.goTime + travelTime(player, raid);
    setOut(player, campaign, std::move(raid));
}

// Nobody disturbs those on a field of their alliance.
static March* whoStays(Campaign& campaign, const std::function<bool(const March&)>& fits = {}) {
    // Gives the first that fits in the order of the map, not the nearest, as a pointer into
    // campaign.marches; null if nobody stays out.
    for (auto& [id, march] : campaign.marches)
        if ((march.state == "work" || march.state == "camp") && march.place != MapObject::mine &&
            (!fits || fits(march)))
            return &march;
    return nullptr;
}

static void reportScout(Player& player, const March& raid, int place) {
    // If both buffs run, the hidden one is reported; 0 means neither.
    const int ward = player.buff(buff::hidden) > 0      ? buff::hidden
                     : player.buff(buff::strawArmy) > 0 ? buff::strawArmy
                                                        : 0;
    const Lord lord = findLord(raid.uid).value_or(Lord{});
    deliver(player, "mailScout",
        {{"isScout", 0}, {"buffCode", ward}, {"scoutType", place}, {"uid", lord.uid}, {"name", lord.name},
            {"guildShortName", shortNameOf(lord.uid)}, {"image", lord.image}, {"head", lord.head}, {"x", raid.x},
            {"y", raid.y}});
}

static void fight(March& raid, Battle& battle) {
    battle.fight();
    // A loser with troops left is beaten and goes home; one with none left has fallen, and arrive
    // removes his march.
    raid.resultState = battle.isWon ? won : battle.attackers.isGone() ? fallen : beaten;
    // From here on the raid holds only the survivors, and the load for plunder is reckoned from
    // them.
    raid.army = battle.attackers.fighters[0].left();
}

// His alliance hears of it.
static void chronicle(const Player& player, Happening attack, const March& raid) {
    const auto enemy = findLord(raid.uid);
    // Nothing is written if the player has no alliance or the enemy is no known lord.
    if (Alliance* alliance = allianceOf(player.uid); alliance && enemy)
        chronicle(*alliance, attack, player.name, enemy->name, raid.x, shownRow(raid.y));
}

static void attack(Player& player, Campaign& campaign, March& raid) {
    Battle battle{.attackers = hostOf(raid), .defenders = garrisonOf(player), .x = player.x, .y = player.y};
    fight(raid, battle);
    lose(player, battle);
    const bool isKnight = raid.type == Type::blackKnight;
    if (!isKnight) chronicle(player, Happening::CityAttacked, raid);
    // Noted under the tile he came from, and counted from the arrival, so a late call does not
    // lengthen his recovery.
    if (!battle.isWon && !isKnight) campaign.weak[tileKey(raid.fromX, raid.fromY)] = raid.arriveTime + RECOVERY;
    if (battle.isWon && !isKnight && !hasSealedVaults(player)) {
        // Takes the stock, the part that the storehouse keeps safe and what the survivors can
        // carry, so the fight has to come first.
        raid.income = plunder(
            stockOf(player), safeStock(player.levelOf(building::storehouse), player.buffs()), loadOf(player, raid));
        // The raid's income is taken from the player field by field; a name that findGain does not
        // know is passed over.
        for (auto& [field, amount] : raid.income)
            if (auto* each = findGain(&Resource::field, field)) player.*each->amount -= amount;
    }
    // A knight's battle counts for his wave and brings no income; a lord's ends like other fights,
    // with what he took.
    if (isKnight) countFight(player, battle), endWave(player, raid, battle);
    else endFight(player, battle, raid.income);
    // The fire starts with the arrival, which may lie some time before this call.
    if (battle.isWon) setOnFire(player, raid.arriveTime, BURNS);
    // Pushed after losses and plunder, so that the client gets the new numbers.
    player.push(Push::strength,
        {{"army", toValue(player.army)}, {"traps", toValue(player.traps)}, {"wounded", toValue(player.wounded)}});
    player.push(Push::stocks, {{"resource", player.stocks()}});
}

// Beaten gatherers go home with nothing.
static void attackTroops(Player& player, March& raid, March& troops) {
    chronicle(player, troops.state == "camp" ? Happening::CampAttacked : Happening::FieldAttacked, raid);
    Battle battle{.attackers = hostOf(raid),
        .defenders = hostOf(player, troops.army, troops.hero),
        .x = raid.x,
        .y = raid.y,
        .kind = troops.state == "camp" ? 4 : 1};
    fight(raid, battle);
    // Must come before the load is reckoned below, as fewer troops carry less.
    takeLosses(player, troops, battle.defenders.fighters[0]);
    endFight(player, battle);
    if (battle.isWon) {
        // The way home takes as long as the way out: troops who set out at 10:00, arrived at 10:12
        // and are beaten at 11:00 are back at 11:12.
        goHome(troops, raid.arriveTime, troops.arriveTime - troops.goTime);
    } else if (auto& gathering = troops.gathering; troops.state == "work") {  // so many fewer carry less
        // The room can only shrink. With room for 1000, a load of 4000 and a weight of 5, it falls
        // to 800.
        gathering.room = std::min(gathering.room, loadOf(player, troops) / gathering::weightOf(troops.code));
        // What is gathered so far is kept and the count starts anew from now, so that end() gives
        // the time for the smaller room.
        gathering = {gathering.room, gathering.by(now()), now(), gathering.speed};
        troops.workEndTime = gathering.end();
    }
    player.push(Push::march, record(troops));
}

static void arrive(Player& player, Campaign& campaign, March& raid) {
    const bool isFight = raid.type != Type::scout, isAtCity = !isForTroops(raid);
    // Sent for every raid on the city, whatever comes of it, so that the watchtower drops it.
    if (isAtCity) player.push(Push::raidOver, {{"uid", raid.uid}, {"actionId", raid.id}});
    // He may have moved while they marched; then they find nothing and turn back.
    const bool isThere = raid.x == player.x && raid.y == player.y;
    const bool isAlly = areAllies(raid.uid, player.uid);  // by now
    // The shield is judged at the time of arrival, not of this call, and does not stop the Black
    // Knight. If a lord's attack fails here though the city is there and he is no ally, only the
    // shield can be the reason, and the player is told. A scout held off by it goes unmentioned.
    if (isAtCity && isThere && !isAlly && (!isShielded(player, raid.arriveTime) || raid.type == Type::blackKnight))
        isFight ? attack(player, campaign, raid) : reportScout(player, raid, MapObject::castle);
    else if (isAtCity && isThere && !isAlly && isFight) tellShieldHeld(player, findLord(raid.uid).value_or(Lord{}));
    auto isHere = [&](const March& march) { return march.x == raid.x && march.y == raid.y; };
    // Troops who have left the tile meanwhile are not found, and the raid goes home without a
    // fight.
    if (March* troops = isAtCity || isAlly ? nullptr : whoStays(campaign, isHere))
        isFight ? attackTroops(player, raid, *troops) : reportScout(player, raid, raid.place);
    // Also reached when nothing happened. Fighters start back after FIGHT, scouts at once.
    goHome(raid, raid.arriveTime + (isFight ? FIGHT : 0), raid.arriveTime - raid.goTime);
    // Has to follow goHome, since it overrides the way back. The march is still pushed once as
    // "del" before advanceRaids erases it.
    if (raid.resultState == fallen || raid.type == Type::blackKnight) raid.state = "del";
}

// A scout has told his lord what is there; he comes if it is worth it, and some come anyway.
static bool isTempted(const Player& player, const Campaign& campaign, const Lord& lord, int64_t scout) {
    if (isShielded(player) || areAllies(lord.uid, player.uid) || fitShare(campaign, tileKey(lord.x, lord.y)) < 1)
        return false;
    // A trial whose losses are applied to nobody. If it is lost, the scout's id decides: 3, 6 and
    // 9 bring the attack all the same, 4 and 5 do not.
    Battle battle{.attackers = hostOf(lord, 0.8), .defenders = garrisonOf(player)};
    return battle.fight() || scout % 3 == 0;
}

// Those of about his strength who live near, the nearest first.
static std::vector<MapObject> rivalsOf(const Player& player, const Campaign& campaign) {
    constexpr int REACH = 25, EQUAL = 4;
    const int alliance = allianceIdOf(player.uid);
    std::vector<MapObject> rivals;
    for (auto& each : objectsNear(player, player.x, player.y, REACH)) {
        // An alliance of 0 means none, so two lords without one are not taken for friends.
        const bool isFriend = each.uid == player.uid || (alliance && alliance == allianceIdOf(each.uid));
        const bool isReady = !each.stateProtect && fitShare(campaign, each.key()) == 1;
        // With a castle of level 10, those from 6 to 14 count.
        if (each.type == MapObject::castle && !isFriend && isReady && std::abs(each.lv - player.castleLevel()) <= EQUAL)
            rivals.push_back(each);
    }
    std::ranges::sort(rivals, {}, [&](auto& each) { return std::hypot(each.x - player.x, each.y - player.y); });
    return rivals;
}

void sendRaid(Player& player, int type, bool toCity) {
    Campaign& campaign = campaignOf(player);
    // Takes the nearest rival; without one nothing is sent. If his troops are wanted but nobody
    // stays out, whoStays gives null and the raid goes to the city.
    if (auto rivals = rivalsOf(player, campaign); !rivals.empty())
        setOut(player, campaign, type, findLord(rivals[0].uid).value_or(Lord{}), toCity ? nullptr : whoStays(campaign));
}

// Takes one step at a time: a raid whose arrival and return are both past fights in this call and
// is back in the next. True means that its state has changed.
static bool advance(Player& player, Campaign& campaign, March& raid) {
    if (raid.state == "go" && raid.arriveTime <= now()) arrive(player, campaign, raid);
    else if (raid.state == "back" && raid.backTime <= now()) raid.state = "returned";
    else return false;
    player.push(Push::march, record(raid));
    return true;
}

void advanceRaids(Player& player, Campaign& campaign) {
    constexpr int64_t PEACE = 15 * MINUTE, PAUSE = 4 * HOUR;
    // Zero means that no time was set yet, so a new player has 15 minutes before the first scout.
    if (!campaign.nextRaid) campaign.nextRaid = now() + PEACE;
    if (campaign.nextRaid <= now()) {
        // Counted from now, so after 12 hours away one scout comes, not three. The pause also
        // starts anew if a shield or a lack of rivals keeps him at home.
        campaign.nextRaid = now() + PAUSE;
        constexpr size_t NEAREST = 5;
        const auto rivals = rivalsOf(player, campaign);
        if (!rivals.empty() && !isShielded(player)) {
            auto draw = [&](size_t below) { return chance(player.x, player.y, int(now() / PAUSE), uint32_t(below)); };
            const size_t one = draw(std::min(rivals.size(), NEAREST));
            // Of 0, 1 and 2, two lead to the city.
            const bool toCity = draw(3) > 0;  // else to who gathers or camps, if anyone does
            setOut(player, campaign, Type::scout, findLord(rivals[one].uid).value_or(Lord{}),
                toCity ? nullptr : whoStays(campaign));
        }
    }
    std::optional<Lord> attacker;
    const March* prey = nullptr;
    for (auto& [id, raid] : campaign.raids) {
        // advance has to stand first, as it must run for every raid; the rest picks out scouts who
        // have just come home.
        if (!advance(player, campaign, raid) || raid.type != Type::scout || raid.state != "returned") continue;
        // Looked up anew, since those whom the scout saw may be gone; then the lord weighs the
        // city instead.
        prey = isForTroops(raid) ? whoStays(campaign) : nullptr;
        const auto lord = findLord(raid.uid);
        if (lord && (prey || isTempted(player, campaign, *lord, id))) attacker = lord;
    }
    std::erase_if(
        campaign.raids, [](auto& each) { return each.second.state == "returned" || each.second.state == "del"; });
    // Waits until the loop is done, because setOut adds to the very map it runs through. So at
    // most one attack sets out in a call, by the last lord found.
    if (attacker) setOut(player, campaign, Type::attack, *attacker, prey);
    if (auto wave = nextWave(player)) setOut(player, campaign, *wave);
}

}  // namespace server
