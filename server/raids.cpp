// Who comes for the player: lords of the neighbourhood, once nothing protects him, and the Black Knight.
#include "model/building.h"
#include "server/campaign.h"
#include "server/host.h"
#include "server/mail.h"
#include "server/marches.h"
#include "server/message.h"

namespace server {

// Milliseconds, like goTime and arriveTime: BURNS comes to 1,800,000.
constexpr int64_t MINUTE = 60'000, BURNS = 30 * MINUTE;

static Side hostOf(const March& march) {
    // Hero and buffs come from the lord, or from the Black Knight where the march's uid belongs to
    // no lord. The army is then replaced by the one that really marches.
    Side side = hostOf(findLord(march.uid).value_or(blackKnight(march)), 0);
    side.fighters[0].army = march.army;
    return side;
}

// --- The watchtower

static Value incoming(const March& march, int64_t nextWave = -1) {
    const Lord lord = findLord(march.uid).value_or(blackKnight(march));
    const Side side = hostOf(march);
    return {{"uid", march.uid},
            {"actionId", march.id},
            {"type", march.type},
            {"guildId", allianceIdOf(march.uid)},
            {"guildShortName", shortNameOf(march.uid)},
            {"fromPosX", march.fromX},
            {"fromPosY", march.fromY},
            {"goTime", march.goTime},
            {"arriveTime", march.arriveTime},
            {"blackKnightNextTime", nextWave},
            {"enemyInfo",
             {{march.uid,
               {{"userName", lord.name},
                {"image", lord.image},
                {"head", lord.head},
                {"lv", lord.castleLevel},
                {"army", toValue(march.army)},
                {"hero", {{"code", side.fighters[0].hero}, {"level", side.fighters[0].stats.level}}},
                {"buff", toValue(side.buffs())}}}}}};
}

Value incomingMarches(const Player& player) {
    std::vector<Value> list;
    // Raids on their way home stay in the campaign but are no longer announced.
    for (auto& [id, march] : campaignOf(player).raids)
        if (march.state == "go") list.push_back(incoming(march, nextWaveTime(player)));
    return Value::list(list);
}

// --- On their way

static void setOut(Player& player, Campaign& campaign, March raid) {
    // The id must be set before the raid is stored and pushed: it is the map's key and the
    // actionId by which arrive names the raid again.
    raid.id = ++campaign.lastId;
    campaign.raids[raid.id] = raid;
    player.push(12002, record(raid));
    player.push(17002, incoming(raid, raid.type == Type::blackKnight ? nextWaveTime(player) : -1));
}

static void setOut(Player& player, Campaign& campaign, int type, const Lord& lord) {
    March raid{.uid = lord.uid,
               .fromX = lord.x,
               .fromY = lord.y,
               .type = type,
               .x = player.x,
               .y = player.y,
               .size = 2,
               .target = player.uid,
               .goTime = now()};
    if (type == Type::attack) {
        // The same 0.8 as in isTempted, so the lord marches with a host made like the one he has
        // tried out there. A scout's army stays empty.
        const Fighter host = hostOf(lord, 0.8).fighters[0];
        raid.army = host.army;
        raid.hero = host.hero;
        raid.heroLevel = host.stats.level;
    }
    // Reckoned after army and hero are set, as secondsOnWay is given the whole march; 90.5 seconds
    // become 90,500 milliseconds.
    raid.arriveTime = raid.goTime + int64_t(secondsOnWay(raid) * 1000);
    setOut(player, campaign, std::move(raid));
}

static void reportScout(Player& player, const March& raid) {
    // Only one ward is reported, hidden before strawArmy when both run; 0 stands for neither.
    const int ward = player.buff(buff::hidden) > 0      ? buff::hidden
                     : player.buff(buff::strawArmy) > 0 ? buff::strawArmy
                                                        : 0;
    const Lord lord = findLord(raid.uid).value_or(Lord{});
    deliver(player, "mailScout",
            {{"isScout", 0},
             {"buffCode", ward},
             {"scoutType", MapObject::castle},
             {"uid", lord.uid},
             {"name", lord.name},
             {"guildShortName", shortNameOf(lord.uid)},
             {"image", lord.image},
             {"head", lord.head},
             {"x", player.x},
             {"y", player.y}});
}

static void attack(Player& player, Campaign& campaign, March& raid) {
    Battle battle{.attackers = hostOf(raid), .defenders = garrisonOf(player), .x = player.x, .y = player.y};
    battle.fight();
    // Fallen means that none of the attackers is left; arrive then drops the raid, while beaten
    // troops still walk home.
    raid.resultState = battle.isWon ? won : battle.attackers.isGone() ? fallen : beaten;
    // Rebuilt from the survivors before the plundering below, because loadOf(raid.army) must
    // reckon with those who can still carry. Troops without survivors get no entry.
    raid.army.clear();
    for (auto& [code, toll] : battle.attackers.fighters[0].tolls)
        if (toll.survival) raid.army[code] = toll.survival;
    lose(player, battle);
    const bool isKnight = raid.type == Type::blackKnight;
    // Entered under the tile he came from. rivalsOf and isTempted ask only whether the tile is in
    // the map, not until when, so he is left out as long as the entry stays.
    if (!battle.isWon && !isKnight) campaign.weak[tileKey(raid.fromX, raid.fromY)] = now() + RECOVERY;
    if (battle.isWon && !isKnight) {
        raid.income =
            plunder(stockOf(player), safeStock(player.levelOf(building::storehouse), player.buff(buff::protectedShare)),
                    loadOf(raid.army));
        for (auto& [field, amount] : raid.income) *player.stock(nameOf(field)) -= amount;
    }
    countFight(player, battle);
    if (isKnight) endWave(player, raid, battle);
    else deliver(player, "mailWar", battle.report(player.uid).with("income", byName(raid.income)));
    if (battle.isWon) setOnFire(player, BURNS);
    player.push(18012,
                {{"army", join(toValue(player.army), toValue(player.traps))}, {"wounded", toValue(player.wounded)}});
    player.push(18004, {{"resource", player.stocks()}});
}

static void arrive(Player& player, Campaign& campaign, March& raid) {
    player.push(17004, {{"uid", raid.uid}, {"actionId", raid.id}});
    // The target tile was fixed when the raid set out. If the player has moved since, nobody is
    // fought or scouted and the march turns back.
    const bool isThere = raid.x == player.x && raid.y == player.y, isFight = raid.type != Type::scout;
    // A shield stops the lords, but not the Black Knight.
    if (isThere && (!isShielded(player) || raid.type == Type::blackKnight))
        isFight ? attack(player, campaign, raid) : reportScout(player, raid);
    // The way home starts after the fight and is given the length of the way out: out at 0 and
    // there at 600,000 makes 600,000.
    goHome(raid, raid.arriveTime + (isFight ? FIGHT : 0), raid.arriveTime - raid.goTime);
    // Has to follow goHome, so that "del" is the last word on the state; advanceRaids then removes
    // the raid.
    if (raid.resultState == fallen || raid.type == Type::blackKnight) raid.state = "del";
}

// A scout has told his lord what is there; he comes if it is worth it, and some come anyway.
static bool isTempted(const Player& player, const Campaign& campaign, const Lord& lord, int64_t scout) {
    if (isShielded(player) || campaign.weak.contains(tileKey(lord.x, lord.y))) return false;
    // A trial on sides made for it, so nobody loses troops. The scout's raid id decides when the
    // trial speaks against it: with id 6 the lord comes all the same, with id 7 he stays at home.
    Battle battle{.attackers = hostOf(lord, 0.8), .defenders = garrisonOf(player)};
    return battle.fight() || scout % 3 == 0;
}

// Those of about his strength who live near, the nearest first.
static std::vector<MapObject> rivalsOf(const Player& player, const Campaign& campaign) {
    // Tiles and castle levels: a castle of level 10 is matched with levels 6 to 14.
    constexpr int REACH = 25, EQUAL = 4;
    const int alliance = allianceIdOf(player.uid);
    std::vector<MapObject> rivals;
    for (auto& each : objectsNear(player, player.x, player.y, REACH)) {
        // Alliance 0 means none, so two lords without an alliance are not friends.
        const bool isFriend = each.uid == player.uid || (alliance && alliance == allianceIdOf(each.uid));
        const bool isReady = !each.stateProtect && !campaign.weak.contains(each.key());
        if (each.type == MapObject::castle && !isFriend && isReady && std::abs(each.lv - player.castleLevel()) <= EQUAL)
            rivals.push_back(each);
    }
    std::ranges::sort(rivals, {}, [&](auto& each) { return std::hypot(each.x - player.x, each.y - player.y); });
    return rivals;
}

void sendRaid(Player& player, int type) {
    // This is a copy; without keep at the end the new raid would be lost.
    Campaign campaign = campaignOf(player);
    if (auto rivals = rivalsOf(player, campaign); !rivals.empty())
        setOut(player, campaign, type, findLord(rivals[0].uid).value_or(Lord{}));
    keep(player, campaign);
}

static bool advance(Player& player, Campaign& campaign, March& raid) {
    // One step a call: a raid that arrives now is not also brought home now, even if its backTime
    // has passed.
    if (raid.state == "go" && raid.arriveTime <= now()) arrive(player, campaign, raid);
    else if (raid.state == "back" && raid.backTime <= now()) raid.state = "returned";
    else return false;
    player.push(12002, record(raid));
    return true;
}

void advanceRaids(Player& player, Campaign& campaign) {
    constexpr int64_t PEACE = 15 * MINUTE, PAUSE = 40 * MINUTE;
    if (!campaign.nextRaid) campaign.nextRaid = now() + PEACE;
    if (campaign.nextRaid <= now()) {
        // Set before anything is tried, so a round without rivals or under a shield is skipped and
        // the next comes 40 minutes later.
        campaign.nextRaid = now() + PAUSE;
        constexpr size_t NEAREST = 5;
        const auto rivals = rivalsOf(player, campaign);
        if (!rivals.empty() && !isShielded(player)) {
            // The minute picks among the five nearest at most: minute 1003 with three rivals gives
            // 1, the second nearest.
            const size_t one = size_t(now() / MINUTE) % std::min(rivals.size(), NEAREST);
            setOut(player, campaign, Type::scout, findLord(rivals[one].uid).value_or(Lord{}));
        }
    }
    // Sent out only after the loop, which might otherwise meet the new raid in the map it walks
    // through. If several scouts come home at once, the last tempted lord attacks.
    std::optional<Lord> attacker;
    for (auto& [id, raid] : campaign.raids) {
        // advance stands first because it must run for every raid; the other tests pick the scouts
        // that came home in this very call.
        if (!advance(player, campaign, raid) || raid.type != Type::scout || raid.state != "returned") continue;
        if (auto lord = findLord(raid.uid); lord && isTempted(player, campaign, *lord, id)) attacker = lord;
    }
    std::erase_if(campaign.raids,
                  [](auto& each) { return each.second.state == "returned" || each.second.state == "del"; });
    if (attacker) setOut(player, campaign, Type::attack, *attacker);
    if (auto wave = nextWave(player)) setOut(player, campaign, *wave);
}

}  // namespace server
