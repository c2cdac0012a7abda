/*
 * Peoples a kingdom from two tables, lets its lords grow with the days and answers who belongs to
 * whom. freshRealm sets up the alliances, then the lords who join them, and last what needs both.
 * Growth is reckoned from each lord's stored start and the kingdom's age, not step by step, so it
 * can be repeated at will. The lookups work on realm(), the kingdom at hand, so the right one must
 * have been entered before. Logged-in players come in through enrol and are left out of the
 * growth.
 */
#include "server/realm.h"

#include "server/activity/benefits.h"
#include "server/alliance/alliance.h"
#include "server/alliance/tech.h"
#include "server/alliance/territory.h"
#include "server/kingdom/kingdoms.h"
#include "server/message.h"
#include "server/setting/account.h"
#include "server/world/land.h"
#include "tables/text.h"

namespace server {

namespace {
// Alliance and role are 0 for a lord who belongs to none. The order of the rows matters: personOf
// counts the rows before one to choose its name in other kingdoms.
struct LordRow {
    const char *uid, *name, *flag;
    int alliance, role, image, vip, castleLevel, x, y;
};
// Each lives near the place given, where there is room.
constexpr LordRow LORDS[] = {
    {"1000207", "Rowan", "FR", 11, 1, 10003, 2, 15, 412, 388},
    {"1000208", "Maud", "GB", 11, 2, 10004, 0, 13, 415, 380},
    {"1000210", "Osric", "GB", 11, 3, 10009, 1, 11, 396, 392},
    {"1000211", "Isabeau", "FR", 11, 3, 10005, 3, 12, 407, 402},
    {"1000212", "Tancred", "IT", 11, 4, 10001, 0, 10, 391, 411},
    {"1000213", "Ragnhild", "DK", 11, 4, 10004, 0, 9, 377, 389},
    {"1000209", "Hugh", "US", 11, 5, 10008, 0, 8, 401, 377},
    {"1000214", "Wenna", "GB", 11, 5, 10005, 0, 5, 389, 383},
    {"1000311", "Gisela", "DE", 12, 1, 10005, 6, 14, 352, 418},
    {"1000415", "\u0637\u0627\u0631\u0642", "AE", 12, 2, 10008, 4, 12, 347, 425},
    {"1000416", "Konrad", "AT", 12, 3, 10001, 0, 13, 360, 411},
    {"1000417", "Milena", "CZ", 12, 3, 10004, 2, 11, 366, 423},
    {"1000418", "Ludo", "BE", 12, 4, 10003, 0, 9, 371, 405},
    {"1000419", "Zofia", "CZ", 12, 5, 10005, 0, 6, 357, 431},
    {"1000500", "Leonor", "ES", 13, 1, 10002, 10, 22, 575, 588},
    {"1000501", "Bastien", "FR", 13, 2, 10003, 8, 20, 569, 594},
    {"1000502", "Yrsa", "DK", 13, 2, 10004, 5, 19, 582, 577},
    {"1000503", "Cosimo", "IT", 13, 3, 10001, 7, 18, 590, 570},
    {"1000504", "Adela", "ES", 13, 3, 10005, 3, 17, 561, 583},
    {"1000505", "Ferran", "ES", 13, 4, 10009, 2, 16, 566, 571},
    {"1000506", "Hedda", "DK", 13, 5, 10005, 0, 14, 578, 601},
    {"1000901", "Corentin", "FR", 14, 1, 10009, 4, 17, 430, 431},
    {"1000902", "Sunniva", "EE", 14, 2, 10004, 2, 14, 437, 424},
    {"1000903", "Ivo", "HR", 14, 3, 10001, 0, 12, 416, 441},
    {"1000904", "Perpetua", "AO", 14, 4, 10005, 0, 10, 441, 436},
    {"1000905", "Guntram", "DE", 14, 5, 10003, 0, 7, 427, 420},
    {"1000420", "Agnes", "GB", 0, 0, 10005, 0, 6, 381, 412},
    {"1000421", "Wulfric", "GB", 0, 0, 10003, 0, 7, 393, 403},
    {"1000422", "Oda", "DE", 0, 0, 10004, 0, 4, 379, 396},
    {"1000423", "Bertrand", "FR", 0, 0, 10009, 1, 9, 374, 413},
    {"1000424", "Signe", "DK", 0, 0, 10005, 0, 11, 398, 416},
    {"1000425", "Matteo", "IT", 0, 0, 10001, 0, 8, 368, 397},
};

// notice and whine are numbers for text(), not the texts themselves.
struct AllianceRow {
    int id;
    const char *name, *shortName;
    int notice, whine, flag, joinVerify;
};
// nameOf pairs these rows with ELSEWHERE by position, so a row added or moved here needs the same
// there.
constexpr AllianceRow ALLIANCES[] = {
    {11, "Oakshield", "OAK", 6530033, 6530034, 3, 1},
    {12, "Elmwatch", "ELM", 6530035, 6530036, 5, 0},
    {13, "Owl's Rest", "OWL", 6530037, 6530038, 8, 1},
    {14, "Foxglove", "FOX", 6530039, 6530040, 12, 0},
};
}  // namespace

// His name and his face. In the other kingdoms others have these parts.
static std::pair<std::string, int> personOf(const LordRow& row) {
    static const std::vector<const char*> MEN = {"Baldwin", "Dunstan", "Gerold", "Halvard", "Jocelin", "Lucan", "Niall",
        "Quentin", "Roderic", "Torsten", "Ulric", "Walram", "Ansgar", "Everard", "Godric", "Ivar", "Kasimir", "Morgan",
        "Aubrey"};
    static const std::vector<const char*> WOMEN = {"Clemence", "Frida", "Ingrid", "Matilda", "Odilia", "Petronel",
        "Sibyl", "Verena", "Ysolt", "Bertha", "Dorothea", "Felicia", "Hildegard", "Joan", "Lioba", "Nicola", "Ximena"};
    constexpr std::string_view KING = "1000500";
    const int kingdom = realm().kingdom;
    if (kingdom == 1) return {row.name, row.image};
    // Compares the text, as KING is a string_view. This row takes name and image from firstKing
    // instead of the lists.
    if (row.uid == KING) return firstKing(kingdom);
    auto isWoman = [](auto& each) { return each.image == 10004 || each.image == 10005; };
    // Counts the rows of the same sex before this one. The row must be an element of LORDS itself,
    // not a copy, since its address ends the range.
    const auto before = std::count_if(LORDS, &row, [&](auto& each) { return isWoman(each) == isWoman(row); });
    auto& names = isWoman(row) ? WOMEN : MEN;
    // Maud in kingdom 2 has no woman before her: (0 + 2) % 17 picks Ingrid. Each list is longer
    // than its group of rows, 17 names for 15 women and 19 for 17 men, so no name from it comes
    // twice in a kingdom.
    return {names[size_t(before + kingdom) % names.size()], row.image};
}
static std::pair<const char*, const char*> nameOf(const AllianceRow& row) {
    static constexpr std::pair<const char*, const char*> ELSEWHERE[] = {
        {"Ravenmoor", "RAV"}, {"Silverbrook", "SIL"}, {"Stagholt", "STA"}, {"Heronsmere", "HER"}};
    // The position in ALLIANCES is the index, so this row, too, must be the table's own element.
    // Every kingdom but the first shares these four names.
    return realm().kingdom == 1 ? std::pair{row.name, row.shortName} : ELSEWHERE[&row - ALLIANCES];
}

Realm freshRealm() {
    // The number comes from the realm at hand, so the kingdom to be founded must be entered first.
    Realm fresh{.kingdom = realm().kingdom};
    for (auto& row : ALLIANCES) {
        const auto [name, shortName] = nameOf(row);
        // Members and requests below must add the same firstOf(IDS), or they would miss their
        // alliance.
        const int id = row.id + firstOf(IDS);
        fresh.alliances[id] = {.id = id,
            .name = name,
            .shortName = shortName,
            .notice = text(row.notice),
            .whine = text(row.whine),
            .flag = row.flag,
            .joinVerify = row.joinVerify,
            .titles = {{1, text(122136)}, {2, text(122131)}, {3, text(122133)}, {4, text(122124)}, {5, text(122120)}}};
    }
    for (auto& row : LORDS) {
        const uint32_t luck = chance(row.x, row.y, 30, 1000);
        // 64 bits wide, so that the products below are reckoned in 64 bits as well.
        const int64_t level = row.castleLevel;
        const auto [x, y] = roomFor(row.x, row.y);
        const auto [name, image] = personOf(row);
        const std::string uid = resident(row.uid);
        // Force goes with the square of the castle level and killingNum with its cube, the same
        // powers by which growLords scales them. Level 10 with luck 500 gives 185,000 and 9,500.
        fresh.lords[uid] = {.uid = uid,
            .name = name,
            .userflag = row.flag,
            .image = image,
            .vipLevel = row.vip,
            .level = row.castleLevel + 2,
            .castleLevel = row.castleLevel,
            .x = x,
            .y = y,
            .force = 1800 * level * level + luck * level,
            .killingNum = 9 * level * level * level + luck,
            .lastLoadTime = now() - luck % 7 * luck % 5 * HOUR};
        if (row.alliance)
            fresh.alliances[row.alliance + firstOf(IDS)].members[uid] = {
                .role = row.role, .joinTime = now() - luck % 90 * DAY};
    }
    // A second pass, because the leader's message and the entries for new members need lords who
    // are already in the realm.
    for (auto& [id, alliance] : fresh.alliances)
        for (auto& [uid, member] : alliance.members) {
            const Lord& lord = fresh.lords[uid];
            if (member.role == 1) write(alliance, lord, &alliance, text(6530032));
            if (member.role == 5) chronicle(alliance, Happening::Joined, lord.name);
        }
    // This lord belongs to no alliance in the table and asks to join the first one.
    fresh.alliances[11 + firstOf(IDS)].requests = {resident("1000420")};
    addFirstSites(fresh);
    return fresh;
}

// --- The other lords look in and grow as the days pass, about as fast as who plays each day.

static const Part<int64_t, Realm> foundedAt("founded", [](const Realm&, std::string_view) { return now(); });
// Whole days only: 47 hours make 1, and the first day is 0.
int kingdomAge() { return int((now() - foundedAt(realm())) / DAY); }

int castleAfter(int first, int days) {
    constexpr double PACE = 3.5;
    // Growth slows with height: in 100 days level 10 reaches 21, as the root of 450 is 21.2, but
    // level 20 only 27. The inner max keeps the upper bound from falling below first, which clamp
    // doesn't allow.
    return std::clamp(int(std::sqrt(first * first + PACE * days)), first, std::max(first, highestCastle()));
}

namespace {
// Where a lord's growth is counted from: his castle level and the kingdom's age at that time.
struct Start {
    int castle = 0, day = 0;
    FIELDS(castle, day)
};
}  // namespace

static void growLords() {
    static const Part<Start, Lord> startOf("start", [](const Lord& lord, std::string_view) -> Start {
        return {lord.castleLevel, kingdomAge()};
    });
    for (auto& [uid, lord] : realm().lords) {
        if (lord.isPlayer) continue;
        // Moves forward only, to at most 23 hours ago.
        lord.lastLoadTime = std::max(lord.lastLoadTime, now() - chance(lord.x, lord.y, kingdomAge(), 24) * HOUR);
        const Start start = startOf(lord);
        // Always from the start, so days without a call are made up for and a second call on the
        // same day adds nothing.
        const int castle = castleAfter(start.castle, kingdomAge() - start.day);
        if (castle == lord.castleLevel) continue;
        // From castle 10 to 12 this is 1.2, so force grows by 1.44 and killingNum by 1.728.
        const double growth = double(castle) / std::max(1, lord.castleLevel);
        lord.force = int64_t(double(lord.force) * growth * growth);
        lord.killingNum = int64_t(double(lord.killingNum) * growth * growth * growth);
        lord.level += castle - lord.castleLevel;
        lord.castleLevel = castle;
    }
}

void ageLike(const Realm& older) {
    // Makes each lord's start while the kingdom is still new. Without this call the starts would
    // be made after the founding is moved back, with the full age as their day, and nobody would
    // have grown.
    growLords();  // from the first day on
    foundedAt(realm()) = foundedAt(older);
    growLords();
    growAlliances({});
    for (auto& [id, alliance] : realm().alliances) alliance.log = Value::list({});  // that was long ago
    realm().calendar = older.calendar;
}

static const Beat growth([](Player&) {
    static const Part<int, Realm> lastDay("grownOn");
    const int today = kingdomAge() + 1;  // the first day counts, too
    // The day is kept with the realm, not with the player, so the beats of several players in one
    // kingdom let it grow once a day.
    if (lastDay(realm()) >= today) return false;
    lastDay(realm()) = today;
    growLords();
    return true;
});

// Within the last ten minutes, in milliseconds.
bool Lord::isOnline() const { return now() - lastLoadTime < 600'000; }

const Lord& Alliance::leader() const {
    for (auto& [uid, member] : members)
        if (member.role == 1)
            if (auto found = realm().lords.find(uid); found != realm().lords.end()) return found->second;
    // Static because a reference is returned: without a known leader the callers read an empty
    // name and uid.
    static const Lord none;
    return none;
}

int64_t Alliance::force() const {
    int64_t sum = 0;
    for (auto& [uid, member] : members) sum += realm().lords[uid].force;
    return sum;
}

Value Alliance::record() const {
    std::vector<Value> list;
    for (auto& [uid, member] : members) {
        const Lord& lord = realm().lords[uid];
        list.push_back({{"uid", uid}, {"guildId", id}, {"guildRole", member.role}, {"isOnline", lord.isOnline()},
            {"force", lord.force}, {"lastLoadTime", lord.lastLoadTime}, {"x", lord.x}, {"y", lord.y},
            {"name", lord.name}, {"image", lord.image}, {"head", lord.head}, {"level", lord.castleLevel},
            {"killingNum", lord.killingNum}});
    }
    std::vector<Value> asking;
    for (auto& uid : requests) asking.push_back(lordEntry(realm().lords[uid]));
    Value record{{"guildId", id}, {"name", name}, {"shortName", shortName}, {"flag", flag}, {"manager", leader().uid},
        {"managerName", leader().name}, {"guildForce", force()}, {"memberNum", int(members.size())},
        {"maxNumbers", roomIn(*this)}, {"languageCode", languageCode}, {"notice", notice}, {"whine", whine},
        {"joinVerify", joinVerify}, {"changeShortNameNum", changeShortNameNum}, {"requests", Value::list(asking)},
        {"members", Value::list(list)}};
    // The client counts the other way round: role 1 becomes R5Name, role 5 R1Name.
    for (auto& [role, title] : titles) record = record.with(fmt::format("R{}Name", 6 - role), title);
    // What its areas keep under the record's own keys.
    return join(join(record, technologyRecord(*this)),
        {{"guildSnowmanValue", snowballsOf(*this)}, {"whineTime", announcedAt(*this)},
            {"needHelp", more["needHelp"] ? more["needHelp"] : Value::list({})}});
}

std::optional<Lord> findLord(std::string_view uid) {
    // Gives a copy, so changes to it are lost; meetLord gives the lord in the realm itself.
    if (auto found = realm().lords.find(uid); found != realm().lords.end()) return found->second;
    return lordByPlace(uid);
}

Alliance* allianceOf(std::string_view uid) {
    for (auto& [id, alliance] : realm().alliances)
        if (alliance.members.count(std::string(uid))) return &alliance;
    return nullptr;
}

int allianceIdOf(std::string_view uid) {
    const Alliance* alliance = allianceOf(uid);
    return alliance ? alliance->id : 0;
}

bool areAllies(std::string_view uid, std::string_view other) {
    const int own = allianceIdOf(uid);
    // Two lords without an alliance both have 0 and are no allies.
    return own && own == allianceIdOf(other);
}

Lord* meetLord(std::string_view uid) {
    const auto lord = findLord(uid);
    // try_emplace leaves a lord who is already there as he is; one known only by his place is
    // stored and from then on grows with the others.
    return lord ? &realm().lords.try_emplace(std::string(uid), *lord).first->second : nullptr;
}

std::string shortNameOf(std::string_view uid) {
    const Alliance* alliance = allianceOf(uid);
    return alliance ? alliance->shortName : "";
}

void enrol(const Player& player) {
    const Value figures = player.figures();
    // Makes the entry at the first call. All later calls overwrite these fields, so a change made
    // to them on the Lord alone does not last for a player.
    Lord& lord = realm().lords[player.uid];
    lord.uid = player.uid;
    lord.name = player.name;
    lord.userflag = flagOf(player);
    lord.image = imageOf(player);
    lord.head = headOf(player);
    lord.vipLevel = player.vipLevel;
    lord.level = player.level;
    lord.castleLevel = player.castleLevel();
    lord.x = player.x;
    lord.y = player.y;
    lord.force = figures["force"].num();
    lord.killingNum = figures["killingNum"].num();
    lord.lastLoadTime = now();
    lord.isPlayer = true;
}

}  // namespace server
