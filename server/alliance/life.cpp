// What the lords of an alliance do by themselves while the player plays.
#include "server/alliance/alliance.h"
#include "server/alliance/rallies.h"
#include "server/alliance/tech.h"
#include "server/alliance/territory.h"
#include "server/army/host.h"
#include "server/chat/chat.h"
#include "server/message.h"
#include "tables/goods.h"
#include "tables/text.h"

#include <algorithm>

namespace server {

// Text ids of the posts that writeSomething puts on the board in turn. It takes its index modulo
// the size of this list, so entries can be added or removed here without touching other code.
constexpr int POSTS[] = {6530027, 6530028, 6530029, 6530030, 6530031};

// Those whom the kingdom knows already, then who have only a castle near the alliance's leader.
std::vector<Lord*> freeLords(const Player& player, const Alliance& alliance, size_t most) {
    std::vector<Lord*> found;
    // Passed over are players, members of an alliance, holders of an open invitation, those whose
    // former alliance is this one, and those whose request still waits with some alliance. So
    // nobody is claimed from two sides at once.
    for (auto& [uid, lord] : realm().lords)
        if (found.size() < most && !lord.isPlayer && !allianceOf(uid) && !invitedTo(std::as_const(lord)) &&
            formerAlliance(std::as_const(lord)) != alliance.id &&
            std::ranges::none_of(realm().alliances, [&uid = uid](auto& each) { return hasAsked(each.second, uid); }))
            found.push_back(&lord);
    const Lord& leader = alliance.leader();
    // The reach doubles, 10, 20, 40 and so on, until enough are found or it comes to the width of
    // the world. Each stranger taken is stored in realm().lords first, because the pointer handed
    // out must lead to the lord whom the realm keeps and not to an entry of the search result.
    for (int reach = 10; found.size() < most && reach < worldWidth; reach *= 2)
        for (auto& lord : strangersNear(player, leader.x, leader.y, reach))
            if (found.size() < most) found.push_back(&(realm().lords[lord.uid] = lord));
    return found;
}

// The last places are for whom its leader invites.
static int placesLeft(const Alliance& alliance) {
    // The result may be negative: with room for 50 and 48 members it is -1. The callers differ at
    // the edge: at 0 askToJoin still lets one more ask, growAlliances already stops, and
    // leaveForGood acts only below 0.
    constexpr int KEPT = 3;
    return roomIn(alliance) - KEPT - int(alliance.members.size());
}
// Then the server's lords decide nothing.
static bool hasPlayerInCharge(const Alliance& alliance) {
    // Ranks count downwards: 1 is the leader, 5 the lowest. A player of rank 3 to 5 thus leaves
    // the decisions to the server's lords.
    constexpr int OFFICER = 2;
    return std::ranges::any_of(
        alliance.members, [](auto& each) { return each.second.role <= OFFICER && realm().lords[each.first].isPlayer; });
}

// Those of a role whom the server plays, the strongest first.
static std::vector<Lord*> lordsOf(const Alliance& alliance, int role) {
    std::vector<Lord*> found;
    for (auto& [uid, member] : alliance.members)
        if (Lord& lord = realm().lords[uid]; member.role == role && !lord.isPlayer) found.push_back(&lord);
    // leaveForGood counts on this order when it takes the last one as the weakest.
    std::ranges::sort(found, std::greater(), &Lord::force);
    return found;
}

// --- What happens by turns

static void askToJoin(const Player& player, Alliance& alliance) {
    constexpr size_t MOST = 4;
    if (alliance.requests.size() >= MOST || placesLeft(alliance) < 0) return;
    for (Lord* lord : freeLords(player, alliance, 1)) {
        // Asking counts as a visit, so he is seen as active just now.
        lord->lastLoadTime = now();
        if (alliance.joinVerify) alliance.requests.push_back(lord->uid);
        else join(alliance, lord->uid);
    }
}

static void writeSomething(Alliance& alliance, size_t number) {
    std::vector<const Lord*> writers;
    for (auto& [uid, member] : alliance.members)
        if (const Lord& lord = realm().lords[uid]; !lord.isPlayer) writers.push_back(&lord);
    if (!writers.empty())
        write(alliance, *writers[number % writers.size()], &alliance, text(POSTS[number % std::size(POSTS)]));
}

// The longest waiting request comes first, since askToJoin appends at the end. It is taken off the
// list whatever follows, so somebody who has found another alliance meanwhile is simply dropped.
static void answerRequest(Alliance& alliance) {
    if (alliance.requests.empty() || !hasRoom(alliance)) return;
    // A copy, not a reference: the entry it comes from is removed in the next step, while the uid
    // is still needed after that.
    const std::string uid = alliance.requests.front();
    forgetRequest(alliance, uid);
    if (!allianceOf(uid)) join(alliance, uid);
}

static bool isLedByPlayer(const Alliance& alliance) { return realm().lords[alliance.leader().uid].isPlayer; }

// Who has given most of those of his rank.
static void promoteSomeone(Alliance& alliance) {
    if (isLedByPlayer(alliance)) return;  // that is his to do
    constexpr std::ptrdiff_t OFFICERS = 6;
    auto& members = alliance.members;
    // At most one promotion for each call, looked for from the lowest rank upwards. A rank with
    // fewer than two members is skipped, so that it is not emptied, and rank 3 also when there are
    // six officers. With one member of rank 5 and three of rank 4, somebody of rank 4 moves to 3.
    for (int role : {5, 4, 3}) {
        auto hasRole = [&members](int wanted) {
            return std::ranges::count_if(members, [wanted](auto& each) { return each.second.role == wanted; });
        };
        if (hasRole(role) < 2 || (role == 3 && hasRole(2) >= OFFICERS)) continue;
        // Members of other ranks count as -1 and so lose even to one who has given nothing. The
        // check above has made sure that at least two have the rank.
        auto best = std::ranges::max_element(
            members, {}, [role](auto& each) { return each.second.role == role ? givenBy(each.second) : -1; });
        --best->second.role;
        return;
    }
}

// The player's troops who stay there.
static std::vector<March*> guestsOf(Player& player, const Lord& lord) {
    std::vector<March*> guests;
    for (auto& [id, march] : campaignOf(player).marches)
        if (march.state == "aid" && march.target == lord.uid) guests.push_back(&march);
    return guests;
}

// A lord of another alliance comes for one of them.
static void defendSomeone(Player& player, Alliance& alliance, int64_t turn) {
    constexpr int EQUAL = 3;
    constexpr double SENT = 0.8;
    std::vector<const Lord*> enemies;
    for (auto& [uid, lord] : realm().lords)
        if (const Alliance* theirs = allianceOf(uid); !lord.isPlayer && theirs && theirs != &alliance)
            enemies.push_back(&lord);
    std::vector<std::pair<const Lord*, const Lord*>> pairs;
    for (auto& [uid, member] : alliance.members)
        for (const Lord* enemy : enemies)
            if (const Lord& lord = realm().lords[uid];
                !lord.isPlayer && std::abs(lord.castleLevel - enemy->castleLevel) <= EQUAL)
                pairs.emplace_back(&lord, enemy);
    if (pairs.empty()) return;
    // The turn alone decides which pair fights, without a random draw. With ten pairs turn 6 gives
    // 42 % 10, so pair 2, and turn 42 gives 294 % 10, so pair 4.
    const auto& [lord, enemy] = pairs[size_t(turn) * 7 % pairs.size()];
    Battle battle{.attackers = hostOf(*enemy, SENT), .defenders = garrisonOf(*lord), .x = lord->x, .y = lord->y};
    auto& defenders = battle.defenders.fighters;
    // Marks where the guests begin among the defenders: guest i stands at own + i. The losses are
    // read back by this index below, so guests must be appended in the order of the list and
    // nothing else may be added after them.
    const size_t own = defenders.size();
    const auto guests = guestsOf(player, *lord);
    for (auto* march : guests) defenders.push_back(hostOf(player, march->army, march->hero).fighters[0]);
    battle.fight();
    for (size_t i = 0; i < guests.size(); ++i) {
        March& march = *guests[i];
        takeLosses(player, march, defenders[own + i]);
        if (march.army.empty()) goHome(march, now(), 0);  // the hero alone
        player.push(Push::march, record(march));
    }
    endFight(player, battle);
    chronicle(alliance, Happening::CityAttacked, lord->name, enemy->name, lord->x, lord->y);
}

// One a day where it is crowded.
static void leaveForGood(Alliance& alliance) {
    static const Part<int64_t, Alliance> lastTime("leftAt");
    auto lords = lordsOf(alliance, 5);
    // Crowded means that fewer than the kept places are free. The time is noted only when somebody
    // really leaves, so a day without need does not delay the next departure.
    if (placesLeft(alliance) >= 0 || lords.empty() || now() - lastTime(alliance) < DAY) return;
    lastTime(alliance) = now();
    leave(alliance, lords.back()->uid);
}

static const Part<std::string> askedToMove("askedToMove");  // by whom

static void inviteToMove(Player& player, const Alliance& alliance, const Lord& host) {
    askedToMove(player) = host.uid;
    sendMail(player, AllianceMail::Move, alliance, host, {{"x", host.x}, {"y", host.y}});
}

// Each leader asks once, as soon as who lives elsewhere can pay for it.
static void inviteToMove(Player& player, const Alliance& alliance) {
    constexpr double NEAR = 20;
    const Lord& leader = alliance.leader();
    // One migration item in the bag or enough gold for its price will do. Without either the mail
    // is put off and askedToMove stays as it is, so a later turn can still send it.
    const bool canMove = player.tools[goods::migration] || player.gold >= config::tempGoods[goods::migration].price;
    if (leader.uid != player.uid && std::hypot(leader.x - player.x, leader.y - player.y) > NEAR && canMove &&
        askedToMove(player) != leader.uid)
        inviteToMove(player, alliance, leader);
}

namespace {
struct Life {
    int64_t turn = 0, time = 0;
    FIELDS(turn, time)
};
}  // namespace
// The clock of a new life starts at the present, which puts the first turn a full PAUSE away.
// Starting from 0 would make it due at once.
static const Part<Life> lifeOf(
    "allianceLife", [](const Player&, std::string_view) -> Life { return {.turn = 0, .time = now()}; });

static void liveTogether(Player& player, Alliance& alliance) {
    constexpr int64_t VISIT = 90 * SECOND, PAUSE = 15 * MINUTE;
    // In each rank the current span of 90 seconds picks one lord: with four of them, span 10 picks
    // number 2. The comparison with VISIT keeps a visit from being written again on every call
    // within the same span.
    for (int role : {1, 2, 3, 4, 5})  // some look in
        if (auto lords = lordsOf(alliance, role); !lords.empty())
            if (Lord& lord = *lords[size_t(now() / VISIT) % lords.size()]; now() - lord.lastLoadTime >= VISIT)
                lord.lastLoadTime = now();
    Life& life = lifeOf(player);
    if (now() - life.time < PAUSE) return;
    const int64_t turn = life.turn++;
    // Set to the present instead of moved on by PAUSE, so a long gap brings one turn and not a row
    // of them to catch up.
    life.time = now();
    constexpr int64_t TURNS = 9, WRITTEN = 2, FIGHTS = 4;  // of each round; a fight comes in every fourth
    // Turn 13 is 13 % 9 = 4, a promotion. Turns 0 and 5 of a round reach the default and write.
    // There turn * 2 / 9 yields 0, 1, 2, 3 for turns 0, 5, 9 and 14, so posts and writers go on
    // one by one. Fights fall on turns 6, 42 and 78.
    switch (turn % TURNS) {
        case 1: return askToJoin(player, alliance);
        case 2:
            if (!isLedByPlayer(alliance)) restock(alliance);
            return rollSnow(alliance);
        case 3:
            if (!hasPlayerInCharge(alliance)) answerRequest(alliance);
            return;
        case 4: return promoteSomeone(alliance);
        case 6:
            if (turn / TURNS % FIGHTS == 0) defendSomeone(player, alliance, turn);
            return;
        case 7: return leaveForGood(alliance), buildTogether(player, alliance);
        case 8: return inviteToMove(player, alliance);
        default: return writeSomething(alliance, size_t(turn * WRITTEN / TURNS));
    }
}

// --- What waits for an answer

// A lord who was invited comes, unless another alliance was faster or his place is taken.
static void followInvitations() {
    for (auto& [uid, lord] : realm().lords) {
        if (!invitedTo(std::as_const(lord))) continue;
        // The invitation is used up before it is examined. One that fails, because the alliance is
        // full or gone, is not tried again on the next call.
        const int id = std::exchange(invitedTo(lord), 0);
        auto alliance = realm().alliances.find(id);
        if (alliance == realm().alliances.end() || lord.isPlayer || allianceOf(uid) || !hasRoom(alliance->second))
            continue;
        join(alliance->second, uid);
    }
}

// Members who were asked to live closer together.
static void followNeighbours(Player& player, const Alliance& alliance) {
    constexpr int COMES = 6547003;
    for (auto& [uid, member] : alliance.members) {
        Lord& lord = realm().lords[uid];
        if (invitedBy(std::as_const(lord)).empty() || (lord.isPlayer && uid != player.uid)) continue;
        // Here too the request is cleared first, so it is followed once even if the host has left
        // or no place is found near him.
        const auto host = findLord(std::exchange(invitedBy(lord), ""));
        if (!host || !areAllies(host->uid, uid)) continue;
        // The player's castle is not moved for him. He gets a mail with the host's position, while
        // the server's lords move at once.
        if (lord.isPlayer) {
            inviteToMove(player, alliance, *host);
            continue;
        }
        const auto place = nearestPlace(host->x, host->y, [&](int x, int y) { return cityIsSeen(player, x, y); });
        if (!place) continue;
        std::tie(lord.x, lord.y) = *place;
        player.push(Push::castle, {{"migrateInfo", told(castleOf(lord))}});
        if (host->uid == player.uid) writeLetter(player, lord, text(COMES));
    }
}

// Alliances take whom they can use.
static void answerPlayer(Player& player) {
    for (auto& [id, alliance] : realm().alliances) {
        if (!hasAsked(alliance, player.uid)) continue;
        const Lord& leader = alliance.leader();
        // Half the level of the leader's castle is enough: with a leader of level 25, level 13 is
        // welcome (26 >= 25) and level 12 is not (24).
        const bool isWelcome = hasRoom(alliance) && player.castleLevel() * 2 >= leader.castleLevel;
        forgetRequest(alliance, player.uid);
        if (isWelcome) {
            join(alliance, player.uid);
            player.push(Push::admitted, {{"joinTime", now()}, {"actionList", Value::list(alliedMarches(player))}});
            tellMembers(player);
        } else {
            player.push(Push::notAdmitted, Value::map({}));
        }
        return sendMail(player, isWelcome ? AllianceMail::Accepted : AllianceMail::Refused, alliance, leader);
    }
}

static void invitePlayer(Player& player) {
    constexpr int SETTLED = 5;
    // While invitedAt still equals the time of the first load, ten minutes are enough. Sending an
    // invitation sets it to the present, and from then on a day must pass.
    const int64_t pause = invitedAt(player) == player.firstLoadTime ? 10 * MINUTE : DAY;
    if (player.castleLevel() < SETTLED || now() - invitedAt(player) < pause) return;
    invitedAt(player) = now();
    // The age of the kingdom picks the sender in rotation: at age 7 with five alliances it is the
    // one at position 2.
    const size_t turn = size_t(kingdomAge()) % realm().alliances.size();
    const Alliance& alliance = std::next(realm().alliances.begin(), long(turn))->second;
    sendMail(player, AllianceMail::Invitation, alliance, alliance.leader());
}

// About three lords a day join each.
bool growAlliances(const Player& player) {
    constexpr int FOUNDERS = 5, A_DAY = 3;
    bool hasGrown = false;
    for (auto& [id, alliance] : realm().alliances) {
        // The target grows with the kingdom's age, so missed days are made up. At age 4 it is 5 +
        // 3 * 4 = 17; with 10 members 7 are due, and if placesLeft says 5, only 5 are taken.
        const int due = FOUNDERS + A_DAY * kingdomAge() - int(alliance.members.size());
        const int taken = std::min(due, placesLeft(alliance));
        if (taken <= 0 || hasPlayerInCharge(alliance)) continue;
        for (const Lord* lord : freeLords(player, alliance, size_t(taken))) {
            join(alliance, lord->uid);
            hasGrown = true;
        }
    }
    return hasGrown;
}

static const Beat recruits([](Player& player) {
    if (!growAlliances(player)) return false;
    tellMembers(player);
    return true;
});

void liveOn(Player& player) {
    Alliance* alliance = allianceOf(player.uid);
    // While Past::lives() holds, both looks give an empty text, so nothing seems changed and the
    // members are not sent.
    auto look = [&] { return alliance && !Past::lives() ? alliance->record().json() : ""; };
    const std::string before = look();
    // Runs after the first look, so that lords who join the player's alliance here show up as a
    // change. It passes over players, so the alliance pointer fetched above still fits.
    followInvitations();
    if (alliance) {
        liveTogether(player, *alliance);
        followNeighbours(player, *alliance);
        if (look() != before) tellMembers(player);
    } else {
        answerPlayer(player);
        invitePlayer(player);
    }
}

static const Beat beat([](Player& player) {
    constexpr int64_t PAUSE = 10 * SECOND;
    static const Part<int64_t> lastTurn("allianceBeat");
    const int64_t turn = now() / PAUSE;
    // Time is cut into spans of ten seconds and the number of the last one is stored at once.
    // Seconds 23 and 29 share span 2, so the second call does nothing; second 30 opens span 3.
    if (std::exchange(lastTurn(player), turn) == turn) return false;
    const size_t pushed = player.pushes.size();
    liveOn(player);
    return player.pushes.size() > pushed;
});

}  // namespace server
