/*
 * Holds the player's state and keeps it in step with what the server sends. The static tables
 * further down bind reply keys and push commands to handlers, which fill fields directly or call
 * the setters above them; setters fire notices where others have to follow. Many setters go
 * through take(), so a value that a message lacks leaves its field alone. Alliance data runs
 * through setGuildInfo, which hands its parts to the other alliance objects. Energy, VIP time,
 * donations and offers are not ticked down but worked out against now() when asked for or when the
 * server's time changes.
 */
#include "model/user.h"

#include "link/request.h"
#include "model/alliance.h"
#include "model/alliancewar.h"
#include "model/buff.h"
#include "model/global.h"
#include "model/language.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/shop.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/territory.h"
#include "rules/energy.h"
#include "rules/marching.h"
#include "tables/city.h"
#include "tables/lord.h"
#include "tables/text.h"

template UserProxy& stateObject<UserProxy>();

using proxy::userProxy;

using proxy::now;

UserProxy::UserProxy() {
    // Energy grows by time alone, so a change of the server's time is the moment to recount it.
    listenAlways(this, notice::SERVER_TIME_CHANGED, [this](const Value&) { refreshEnergy(); });
}

// Fills the field only if there is a value and tells whether it did, so that callers can hang a
// notice or a dependent field on it.
template <class T>
static bool take(T& field, const Value& value) {
    if (value) fill(field, value);
    return bool(value);
}

// A missing amount falls back to what is held, which makes the change 0 and fires nothing. The
// notice carries the difference and not the new total: from 500 to 700 it says 200.
int64_t UserProxy::setStock(const Resource& of, const Value& amount) {
    int64_t& held = stocks.*of.amount;
    const int64_t change = amount.num(held) - held;
    held += change;
    if (change && !of.changed.empty()) fire(of.changed, {{of.key, change}});
    return change;
}

// The record's keys are "securityfood" and "barnFood".
void UserProxy::setSafeStock(const Value& record) {
    for (auto& resource : COSTS) {
        std::string name(resource.key);
        safeStock.*resource.amount = record["security" + name].num();
        name[0] = char(std::toupper(name[0]));
        barnStock.*resource.amount = record["barn" + name].num();
    }
}

// Negative amounts pass the first test and are written out in full, without a unit.
std::string UserProxy::formatResource(int64_t amount) {
    if (amount < 1000) return std::to_string(amount);
    // What would round up to a thousand of its unit has the next one.
    if (amount < 999'950) return decimal_format(double(amount) / 1e3, 1) + "K";
    // The limits lie where one decimal would round up: 999,949 is still 999.9K, 999,950 is already
    // 1.0M, and 999,950,000 is 1.0B.
    if (amount < 999'950'000) return decimal_format(double(amount) / 1e6, 1) + "M";
    return decimal_format(double(amount) / 1e9, 1) + "B";
}

// The new level is stored before any notice goes out, so listeners read it already. The notice for
// levels 10 and 15 fires even if the level was the same before; the other two need a real change.
void UserProxy::setCastleLevel(int level) {
    bool changed = std::exchange(castleLevel, level) != level;
    if (level == 10 || level == 15) fire(notice::UPDATE_CASTLE_LEVEL);
    if (!changed) return;
    fire(notice::UPDATE_CASTLE_LEVEL_GIFT);
    if (level == 6) fire(notice::REFRESH_PANDECT_XYCLOCK);
}

// A level that comes without experience is ignored. Who has only a level to set passes the present
// experience along with it.
void UserProxy::updateExp(const Value& newExp, const Value& newLevel) {
    if (!newExp) return;
    take(level, newLevel);
    take(exp, newExp);
}

// The stored experience counts from the start of the current level, so the rows of all levels
// before it are added: at level 3 with 50, that is rows 1 and 2 plus 50.
int64_t UserProxy::getWholeExp() const {
    int64_t whole = exp;
    for (int each = 1; each < level; ++each) whole += config::tempLordExp[each].exp;
    return whole;
}

int UserProxy::getEnergyInterval() const { return energy::interval(buffOf); }

void UserProxy::updateEnergy(const Value& points) { take(energy, points); }

// The start of the count is stored even when no point was gained, as it belongs to the points just
// worked out. updateEnergy tells nobody, hence the stateChanged() here, and only when the points
// differ.
void UserProxy::refreshEnergy() {
    const Energy grown = energy::grown({energy, energyRefreshTime}, now(), getEnergyInterval());
    energyRefreshTime = grown.since;
    if (grown.points == energy) return;
    updateEnergy(grown.points);
    stateChanged();
}

bool UserProxy::vipIsActive() const { return vipEndTime > now(); }
void UserProxy::updateVipLevel(const Value& level) { take(vipLevel, level); }
// The last row whose threshold is reached decides the level, so the table has to be in rising
// order. If no row is reached, the level stays as it was.
void UserProxy::updateVipPoints(const Value& points) {
    if (!take(vipPoints, points)) return;
    for (auto& row : config::tempVIP)
        if (row.lvexp <= vipPoints) vipLevel = row.lv;
}
void UserProxy::updateVipEndTime(const Value& end) { take(vipEndTime, end); }

std::vector<Value> UserProxy::getVipPayItemList() const {
    std::vector<Value> packages;
    for (int level = 1; level <= 10; ++level)
        if (Value package = vipPayPackage[std::to_string(level)]) packages.push_back(package);
    return packages;
}

// The highest level has no package of its own.
bool UserProxy::hasFreeVipPackage() const {
    const Value own = vipPayPackage[std::to_string(std::min(vipLevel, 9))];
    return own["freeTimes"].num() > 0 && !proxy::shopProxy.sellsVipPackage(own);
}

// The notice goes out whenever a power arrives, even an equal one.
void UserProxy::updatePower(const Value& newPower) {
    if (take(power, newPower)) fire(notice::USER_POWER_CHANGED);
}

int UserProxy::getMaxAction() const { return marching::atATime(maxAction, buffOf); }

void UserProxy::setUnreadMailNum(int count) { unreadMailNum = count; }

// The email belongs to the Google account and is therefore replaced only together with its id.
void UserProxy::setBind(const Value& google, const Value& facebook, const Value& email) {
    if (take(googleId, google)) googleEmail = email.text();
    take(facebookId, facebook);
}

// Takes the language the server knows and compares it with the one chosen here. The field follows
// the choice only once the server has accepted it; after a failure it still holds the server's, so
// the next call sends again.
void UserProxy::setLanguage(const std::string& known) {
    language = known;
    const std::string& wanted = chosenLanguage().config;
    if (wanted == language) return;
    Request::send("User_Set_Language", {{"language", wanted}},
        {.success = on(this, [this, wanted](const Value&) { language = wanted; }), .needsChannel = false});
}

// An empty record means no alliance: what hangs on it is cleared first. The lines after that run
// all the same; the missing keys change nothing, and the member list and guildInfo receive the
// empty record.
void UserProxy::setGuildInfo(Value record) {
    if (record.isList()) record = {};  // "[]": none
    if (!record) {
        guildShortName.clear();
        skillLevel = 0;
        proxy::unionHelpProxy.setData({});
        proxy::unionGoodsProxy.setData({});
        proxy::unionWarProxy.clear();
        proxy::marchProxy.forgetRallies();
    }
    take(guildShortName, record["shortName"]);
    take(skillLevel, record["skillLevel"]);
    // The unpacked skills go back into the record before it is handed on, so the member list and
    // later readers of guildInfo get the same form.
    if (record["skill"]) record = record.with("skill", unpacked(record["skill"]));
    proxy::unionMemberProxy.setData(record);
    // Either list is replaced only if the record brings it; otherwise the old one stays.
    if (Value requests = record["needHelp"]) proxy::unionHelpProxy.setData(requests);
    if (Value stock = record["storeItemList"]) proxy::unionGoodsProxy.setData(stock);
    // Stored last, since the record is moved away here. Until this line getGuildInfo() still gives
    // the former alliance.
    guildInfo = std::move(record);
}

// Whether the player is in an alliance is decided by guildInfo alone, not by the ids: a reply
// without it counts as having left, whatever guildId says.
void UserProxy::updateUnionData(const Value& reply) {
    take(guildId, reply["guildId"]);
    take(askForGuildId, reply["askForGuildId"]);
    take(guildRole, reply["guildRole"]);
    take(joinGuildTime, reply["joinGuildTime"]);
    take(lastQuitGuildId, reply["lastQuitGuildId"]);
    take(lastQuitGuildTime, reply["lastQuitGuildTime"]);
    setGuildInfo(reply["guildInfo"]);
    constexpr int RECRUIT = 5;
    if (guildInfo) {
        // A reply may bring the alliance without a role; the newcomer then gets the lowest one.
        if (!guildRole) guildRole = RECRUIT;
        askForGuildId = 0;
    } else {
        // An application in askForGuildId is left standing here, because a player without an
        // alliance may still be waiting for an answer.
        guildId = guildRole = 0;
        guildTreasureStatus = guildTreasureStatusHelp = guildTreasureRefreshStatus = 0;
        proxy::unionGiftProxy.setData({});
        proxy::unionLists.guildActivityMap = {};
        proxy::territoryProxy.clear();
    }
    fire(notice::UPDATE_GUILDINFO);
}

// One costs 720 seconds, of 14400 at most.
double UserProxy::getRemainDonationCount() const {
    if (isDonationCD && donationEndTime > now()) return 0;  // the next one when all are free again
    // 14400 / 720 makes 20 when the end time has passed. If it lies 1440 seconds ahead, 12960 /
    // 720 leaves 18. The result has fractions while a donation is being regained.
    return (now() + 14400 - std::max<int64_t>(donationEndTime, now())) / 720.0;
}

// The login tells it as {code: step}, everyone else as {code, step}.
void UserProxy::setRecommendedMission(const Value& mission) {
    if (!mission) return;
    // In the login's form there is no "code" to read, so its member is taken apart instead: {"12":
    // 3} gives code 12, step 3.
    recommendedMission = read<RecommendedMission>(mission);
    if (!mission["code"])
        for (auto [code, step] : mission.members()) recommendedMission = {int(toNumber(code)), int(step.num())};
}

void UserProxy::setCapitalInfo(const Value& chapter) { take(capitalInfo, chapter); }

bool UserProxy::hasFinishedEvents() const {
    return std::any_of(events.begin(), events.end(), [](auto& event) { return event.second == -1; });
}

bool UserProxy::isOpenSevenTask() const { return sevenEndTime > now(); }

void UserProxy::setFirstEventPackage(const Value& bought) { take(firstEventPackage, bought); }

int64_t UserProxy::getPackageRefreshTime() const { return std::max<int64_t>(packageNextRefreshReTime - now(), 0); }

// Without data the old list stays. Entries with code 0 stand for no item and are dropped.
static void readItems(std::vector<Reward>& rewards, const Value& packed) {
    if (!packed) return;
    rewards = readRewards(packed);
    std::erase_if(rewards, [](auto& reward) { return !reward.code; });
}

void UserProxy::setHeavenRewards(const Value& packed) { readItems(heavenRewards, packed); }
void UserProxy::setHeavenRewardsWon(const Value& packed) { readItems(heavenRewardsWon, packed); }

// Unlike the setters that use take(), a missing record is meaningful here: it removes the goblins,
// and the questions below then answer 0 or false.
void UserProxy::setGoblin(const Value& record) {
    if (record) goblinInfo = read<Goblins>(record);
    else goblinInfo.reset();
}

int UserProxy::getGoblinNum() const {
    if (!goblinInfo) return 0;
    return int(
        std::count_if(goblinInfo->points.begin(), goblinInfo->points.end(), [](auto& p) { return p.second > 0; }));
}

bool UserProxy::isGoldGoblin(int place) const {
    if (!goblinInfo) return false;
    auto point = goblinInfo->points.find(place);
    return point != goblinInfo->points.end() && point->second == 2;
}

// The place is kept with 0 instead of being erased, which is enough for the count and the golden
// check to pass over it.
void UserProxy::catchGoblin(int place) {
    if (!goblinInfo) return;
    if (auto point = goblinInfo->points.find(place); point != goblinInfo->points.end()) point->second = 0;
}

constexpr int OLD = 1800, PAUSE = 60;  // seconds, of the military ranks

// Returns at once what is there, which may be empty or old, while a request brings the new data
// later. The first call asks because the time of the data starts at 0. Once the ranking has ended,
// one more request is due; that request moves militaryDataTime past endTime, so isOver does not
// hold again for the same end.
const std::optional<Military>& UserProxy::getMilitaryData() {
    const bool isOver = military && military->endTime < now() && militaryDataTime <= military->endTime;
    if (isOver || now() - militaryDataTime > OLD) setMilitaryData();
    return military;
}

void UserProxy::setMilitaryData() {
    // Stamped before the answer comes, so that calls made meanwhile do not send the request again.
    militaryDataTime = now();
    Request::send("CS_GET_MATRIX_INFO", {{"type", 0}},
        {.success = on(this, [this](const Value& content) { military = read<Military>(content); }),
            .finished = on(this, [this] {
                // With nothing received, the stamp moves back by 1740 seconds, so getMilitaryData
                // asks again after 60 seconds and not after 1800.
                if (!military) militaryDataTime -= OLD - PAUSE;  // who needs it later asks again
            })});
}

// Claims and points can arrive before the ranking itself, so an empty record is made to hold them.
void UserProxy::setMilitaryRewardData(const Value& claimed) {
    if (!military) military.emplace();
    fill(military->matrixMilitaryReward, claimed);
}

void UserProxy::setMilitaryRewardScoreData(int score) {
    if (!military) military.emplace();
    military->matrixRankScore = score;
}

// Counts the ranks whose lower limit the points reach and whose reward is unclaimed, that is,
// absent from the map or 0. With 500 points, ranks from 100, 300 and 800, and the first one
// claimed, the result is 1.
int UserProxy::getMilitaryRankRewardCount() const {
    if (!military) return 0;
    return int(std::count_if(config::tempMilitaryRank.begin(), config::tempMilitaryRank.end(), [&](auto& rank) {
        auto claimed = military->matrixMilitaryReward.find(rank.code);
        return rank.ranknum.low <= military->matrixRankScore &&
               (claimed == military->matrixMilitaryReward.end() || !claimed->second);
    }));
}

int UserProxy::getTreasureCount() const {
    if (getLevel() < TREASURES_OPEN_AT) return 0;
    return guildTreasureStatus + guildTreasureStatusHelp + guildTreasureRefreshStatus;
}

void UserProxy::setBattleField(const Value& record) {
    if (record) battleField = read<BattleField>(record);
}

// Taking part is not enough: the map on view must be the battle field, and its kingdom the one
// being looked at.
bool UserProxy::isNowInBattleField() const {
    return isInBattleField() && battleField.fieldSid == global.toKingdomSid && global.view == RootView::BattleField;
}

// Adds the field's id only while the player looks at it, since the same coordinates otherwise mean
// tiles of a kingdom.
Value UserProxy::withField(const Value& order) const {
    return isNowInBattleField() ? order.with("toSid", battleField.fieldSid) : order;
}

// The handler is registered under "level", so "lv" is copied there, over any "level" that the
// reply already has.
void applyWithLevel(const Value& reply) { applyReply(reply["lv"] ? reply.with("level", reply["lv"]) : reply); }

// Registers the fields of Player under their own names, so a field added to FIELDS is filled from
// replies without further code. The handlers keep references to the fields, so the object behind
// userProxy must stay at its address.
static const bool plainKeys = [] {
    // Replies call others and other places so, too, and a limit that has its bonus in it.
    static constexpr std::string_view COMMON[] = {"name", "head", "image", "x", "y", "maxAction"};
    eachField<Player&>(userProxy, [](std::string_view name, auto& field) {
        if (std::ranges::count(COMMON, name)) return;
        ReplyKey(name, [&field](const Value& value) { fill(field, value); });
    });
    return true;
}();

// Serves both the single reply keys and setFigures. If a record has both spellings of the troops'
// power, the later entry wins.
static constexpr std::pair<std::string_view, int64_t Player::*> FIGURES[] = {
    {"lordForce", &Player::lordPower},
    {"armyForce", &Player::troopPower},
    {"amyForce", &Player::troopPower},  // so one message spells it
    {"buildingForce", &Player::buildingPower},
    {"scienceForce", &Player::sciencePower},
    {"heroForce", &Player::heroPower},
    {"killingNum", &Player::kills},
    {"lossArmyNum", &Player::losses},
    {"treatArmyNum", &Player::healedTroops},
    {"scoutNum", &Player::scoutCount},
    {"attackCityWinNum", &Player::attackWins},
    {"attackCityLoseNum", &Player::attackLosses},
    {"defenseCityWinNum", &Player::defenseWins},
    {"defenseCityLoseNum", &Player::defenseLosses},
};
static const bool figures = [] {
    // The member pointer is copied into each handler, because the loop's variable is gone by the
    // time a reply comes.
    for (auto [name, field] : FIGURES)
        ReplyKey(name, [field = field](const Value& value) { fill(userProxy.*field, value); });
    return true;
}();

// The total comes last, so that those who hear its notice find the single figures already updated.
void UserProxy::setFigures(const Value& record) {
    for (auto [name, field] : FIGURES) take(userProxy.*field, record[name]);
    updatePower(record["force"]);
}

// Stocks go through setStock and not fill, as only that fires the notice of the resource.
static const bool stocks = [] {
    for (auto& resource : RESOURCES)
        ReplyKey(resource.key, [&resource](const Value& amount) { userProxy.setStock(resource, amount); });
    return true;
}();

// Keys that need more than a plain fill, or whose field is not in FIELDS. They must match the
// server's spelling letter by letter, odd ones included. "level" passes the present experience
// because updateExp ignores a level that comes alone.
static const ReplyKey keys[] = {
    {"exp", [](const Value& exp) { userProxy.updateExp(exp); }},
    {"level", [](const Value& level) { userProxy.updateExp(userProxy.getExp(), level); }},
    {"manualLastRefreshTime", [](const Value& time) { fill(userProxy.energyRefreshTime, time); }},
    {"manual", [](const Value& points) { userProxy.updateEnergy(points); }},
    {"vipLevel", [](const Value& level) { userProxy.updateVipLevel(level); }},
    {"vipPoints", [](const Value& points) { userProxy.updateVipPoints(points); }},
    {"vipEndTime", [](const Value& end) { userProxy.updateVipEndTime(end); }},
    {"force", [](const Value& power) { userProxy.updatePower(power); }},
    {"guildDonationEndTime", [](const Value& time) { fill(userProxy.donationEndTime, time); }},
    {"secruityData", [](const Value& data) { userProxy.setSafeStock(data); }},
    {"guildInfo", [](const Value& record) { userProxy.setGuildInfo(record); }},
    {"capitalInfo", [](const Value& chapter) { userProxy.setCapitalInfo(chapter); }},
    {"goblin", [](const Value& record) { userProxy.setGoblin(record); }},
    {"battleField", [](const Value& record) { userProxy.setBattleField(record); }},
};

// What the server sends unasked. The handlers use the same setters as replies do, so the same
// notices follow.
static const PushCommand pushes[] = {
    {Push::energy,
        [](const Value& body) {
            take(userProxy.energyRefreshTime, body["manualLastRefreshTime"]);
            userProxy.updateEnergy(body["manual"]);
        }},
    {Push::castle, [](const Value& body) { userProxy.setBattleField(body["battleField"]); }},
    {Push::mainMission, [](const Value& mission) { userProxy.setRecommendedMission(mission); }},
    {Push::openingTask,
        [](const Value& event) { userProxy.events[int(event["code"].num())] = int(event["step"].num()); }},
    {Push::alliance,
        [](const Value& body) {
            // Without this check a message lacking the record would pass for having no alliance,
            // and setGuildInfo would clear everything.
            if (!body["guildInfo"]) return;
            userProxy.setGuildInfo(body["guildInfo"]);
            // Role and id are read from the player's own entry in the member list, which
            // setGuildInfo has just refilled; the order matters.
            if (auto* self = proxy::unionMemberProxy.getMemberByUid(UserProxy::uid)) {
                userProxy.guildRole = self->guildRole;
                userProxy.guildId = self->guildId;
                userProxy.askForGuildId = 0;
            }
            fire(notice::UPDATE_GUILDINFO);
        }},
    {Push::thrownOut,
        [](const Value&) {
            // The reply made up here has no guildInfo, which sends updateUnionData down the path
            // for leaving and clears gifts, treasures and territory as well.
            userProxy.updateUnionData({{"guildId", 0}, {"askForGuildId", 0}, {"guildRole", 0}});
            fire(notice::TOAST, {{"text", text(115098)}});
        }},
    {Push::notAdmitted, [](const Value&) { userProxy.askForGuildId = 0; }},
    {Push::admitted,
        [](const Value& body) {
            take(userProxy.joinGuildTime, body["joinTime"]);
            std::vector<March> marches;
            for (Value record : body["actionList"])
                if (auto march = readMarch(record)) marches.push_back(std::move(*march));
            proxy::unionWarProxy.setActions(marches);
        }},
    {Push::lordLevel,
        [](const Value& body) {
            take(userProxy.levelReward, body["levelReward"]);
            // Puts in the present experience if none was sent, so that the new level is still
            // taken.
            userProxy.updateExp(body["exp"] ? body["exp"] : userProxy.getExp(), body["level"]);
        }},
    {Push::stocks, [](const Value& body) { applyReply(body["resource"]); }},
    {Push::strength, applyReply},
    {Push::coolingClock, [](const Value& body) { setCoolingClock(body["coolingClock"]); }},
    {Push::readyTasks,
        [](const Value& body) {
            take(global.taskCompleteCount, body["taskCompleteCount"]);
            take(userProxy.sevenCompleteCount, body["sevenCompleteCount"]);
            fire(notice::DISMISS_ACTIVITY);
        }},
    {Push::vipPackages, applyReply},
    {Push::offersTime,
        [](const Value& body) { take(userProxy.packageNextRefreshReTime, body["packageNextRefreshTime"]); }},
    {Push::castleSkin, [](const Value& body) { setCastleSkin(int(body["code"].num(global.castleSkin))); }},
};

// Becomes a number only if writing that number gives the same text again: "4711" does, while
// "0123" would come back as "123" and so stays text, as a name does.
Value lordId(const std::string& uid) {
    const int64_t number = toNumber(uid);
    return std::to_string(number) == uid ? Value(number) : Value(uid);
}
