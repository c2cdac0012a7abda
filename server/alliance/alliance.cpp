// Alliances: to find one, to join it, to found it and to leave it.
#include "server/alliance/alliance.h"

#include "rules/alliances.h"
#include "server/alliance/tech.h"
#include "server/alliance/territory.h"
#include "server/kingdom/kingdoms.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/land.h"
#include "tables/realm.h"
#include "tables/text.h"

#include <algorithm>

namespace server {

// Answers the client's requests to find, join, found and leave alliances, and holds the helpers
// that alliance.h shares. A handler passes its conditions through demand before it changes the
// alliances in realm(). Both ways in by message go through join, as does create for the founder,
// and membership then builds the reply from the stored alliance. Quitting and dissolving both end
// in farewell, which resets what the player may ask for. Searches cut their finds into pages of
// PAGE rows.
constexpr size_t PAGE = 10;

// --- Shared with the files beside this one

Alliance& ownAlliance(const Player& player) {
    Alliance* alliance = allianceOf(player.uid);
    demand(alliance != nullptr, Refusal::NoAlliance);
    return *alliance;
}

Alliance& demandRight(const Player& player, int right) {
    Alliance& alliance = ownAlliance(player);
    const int role = roleOf(alliance, player.uid);
    for (auto& row : config::allianceRights)
        if (row.name == right) {
            // Role 1, the leader, reads column R5 and role 5 reads R1. ownAlliance has already
            // refused a lord without an alliance, whose role 0 would read before the array.
            const bool holders[] = {row.R5, row.R4, row.R3, row.R2, row.R1};
            demand(holders[role - 1], Refusal::Rank);
        }
    return alliance;
}

Alliance& allianceById(const Value& id) {
    auto found = realm().alliances.find(int(id.num()));
    demand(found != realm().alliances.end(), Refusal::Gone);
    return found->second;
}

// An id carries its kingdom: ids 0 to IDS - 1 give kingdom 1, the next IDS ids kingdom 2.
Abroad visitAlliance(const Value& id) { return Abroad(id.num() / IDS + 1); }

int roleOf(const Alliance& alliance, std::string_view uid) {
    auto member = alliance.members.find(std::string(uid));
    return member == alliance.members.end() ? 0 : member->second.role;
}

bool hasRoom(const Alliance& alliance) { return int(alliance.members.size()) < roomIn(alliance); }

// Both conditions are checked before anything changes. The member starts with the default role;
// create sets the leader's afterwards. His requests are dropped everywhere, so none stays open
// once he is a member.
void join(Alliance& alliance, const std::string& uid) {
    demand(!allianceOf(uid), Refusal::InAlliance);
    demand(hasRoom(alliance), Refusal::Full);
    alliance.members[uid] = {.joinTime = now()};
    for (auto& [id, each] : realm().alliances) forgetRequest(each, uid);
    chronicle(alliance, Happening::Joined, realm().lords[uid].name);
}

// Checks nothing itself: quit refuses the leader first, or the alliance would be left without one.
// The alliance stays in the realm even when its last member goes.
void leave(Alliance& alliance, const std::string& uid) {
    alliance.members.erase(uid);
    formerAlliance(realm().lords[uid]) = alliance.id;
    chronicle(alliance, Happening::Left, realm().lords[uid].name);
}

// The oldest entry stands in front. One comes in per call, so dropping one is enough: 30 and a new
// one make 31, and the first goes.
static Value newest(const Value& list, const Value& added, size_t most) {
    std::vector<Value> all;
    for (Value each : list) all.push_back(each);
    all.push_back(added);
    if (all.size() > most) all.erase(all.begin());
    return Value::list(all);
}

void chronicle(Alliance& alliance, Happening type, const Value& params) {
    constexpr size_t MOST = 30;
    alliance.log = newest(alliance.log, {{"type", int(type)}, {"params", params}, {"time", now()}}, MOST);
}

// The details travel as JSON text inside params, not as a nested map.
void chronicle(
    Alliance& alliance, Happening attack, const std::string& member, const std::string& enemy, int x, int y) {
    chronicle(alliance, attack, Value{{"mname", member}, {"fname", enemy}, {"x", x}, {"y", y}}.json());
}

Value chronicleOf(const Alliance& alliance) {
    std::map<size_t, Value> places;
    // The key is worked out from the size before the insertion, so the entries are numbered 1, 2,
    // 3 from the oldest on.
    for (Value each : alliance.log) places.emplace(places.size() + 1, each);
    return toValue(places);
}

Value write(Alliance& alliance, const Lord& author, const Alliance* from, std::string_view words) {
    constexpr size_t MOST = 50;
    const Value post{{"uid", author.uid}, {"name", author.name}, {"image", author.image}, {"head", author.head},
        {"userflag", author.userflag}, {"guildId", from ? from->id : 0},
        {"guildShortName", from ? from->shortName : ""}, {"guildFlag", from ? from->flag : 0}, {"message", words},
        {"time", now()}};
    alliance.board = newest(alliance.board, post, MOST);
    return post;
}

// Role and alliance are written as 0 whoever the lord is, so the entry as it stands fits only a
// lord without an alliance.
Value lordEntry(const Lord& lord) {
    return {{"uid", lord.uid}, {"name", lord.name}, {"image", lord.image}, {"head", lord.head}, {"force", lord.force},
        {"level", lord.castleLevel}, {"isOnline", lord.isOnline()}, {"lastLoadTime", lord.lastLoadTime},
        {"guildRole", 0}, {"guildId", 0}};
}

bool hasAsked(const Alliance& alliance, std::string_view uid) {
    return std::ranges::any_of(alliance.requests, [&](auto& each) { return each == uid; });
}
void forgetRequest(Alliance& alliance, std::string_view uid) { std::erase(alliance.requests, uid); }

void tellMembers(Player& player) {
    if (const Alliance* alliance = allianceOf(player.uid))
        player.push(Push::alliance, {{"guildInfo", alliance->record()}});
}

// isHead starts as false, for a mail not yet answered; answerInvitation sets it and refuses an
// invitation where it is set.
void sendMail(Player& player, AllianceMail kind, const Alliance& alliance, const Lord& sender, const Value& more) {
    const Value mail{{"guildMailType", int(kind)}, {"guildId", alliance.id}, {"guildName", alliance.name},
        {"guildShortName", alliance.shortName}, {"guildForce", alliance.force()},
        {"memberNum", int(alliance.members.size())}, {"maxNumbers", roomIn(alliance)},
        {"language", alliance.languageCode}, {"flag", alliance.flag}, {"uid", sender.uid}, {"name", sender.name},
        {"image", sender.image}, {"head", sender.head}, {"isHead", false}};
    deliver(player, "mailGuild", more ? join(mail, more) : mail);
}

// --- To find one

static bool holds(std::string text, std::string part) {
    // Both texts are copies, so the stored names keep their case. An empty part is found in every
    // text, which is how recommend gets all alliances.
    for (auto* each : {&text, &part}) std::ranges::transform(*each, each->begin(), [](char c) { return tolower(c); });
    return text.find(part) != text.npos;
}

// The part of a list that the request asks for.
template <class T, class Write>
static Value page(const std::vector<T>& found, const Value& content, Write write) {
    std::vector<Value> rows;
    // A negative skip counts as 0, and one past the end gives an empty page. Of 25 finds, a skip
    // of 20 gives the last five.
    for (size_t i = size_t(std::max<int64_t>(content["skip"].num(), 0)); i < found.size() && rows.size() < PAGE; ++i)
        rows.push_back(write(found[i]));
    return Value::list(rows);
}

// The pointers lead into the realm's own map and hold only until their alliance is erased, so they
// serve one reply and mustn't be kept.
static std::vector<const Alliance*> alliancesWith(const std::string& words) {
    std::vector<const Alliance*> found;
    for (auto& [id, alliance] : realm().alliances)
        if (holds(alliance.name, words) || holds(alliance.shortName, words)) found.push_back(&alliance);
    std::ranges::stable_sort(found, std::greater(), &Alliance::force);
    return found;
}

// The strongest first, then those whom one knows from the map alone, the nearest first.
static std::vector<Lord> lordsWith(const Player& player, const std::string& words) {
    std::vector<Lord> found;
    for (auto& [uid, lord] : realm().lords)
        if (holds(lord.name, words) && !isRaiders(lord)) found.push_back(lord);
    std::ranges::stable_sort(found, std::greater(), &Lord::force);
    auto others = lordsByPlace([&](auto& name) { return holds(name, words); });
    // The realm's own lords were searched above; without this step those who also stand on the map
    // would appear twice.
    std::erase_if(others, [](auto& lord) { return isRaiders(lord) || realm().lords.contains(lord.uid); });
    std::ranges::sort(others, {}, [&](auto& lord) { return std::hypot(lord.x - player.x, lord.y - player.y); });
    found.insert(found.end(), others.begin(), others.end());
    return found;
}

static const Message search("Guild_Search_Union", [](Player&, const Value& content) -> Value {
    return {{"guildList",
        page(alliancesWith(content["findStr"].text()), content, [](auto* alliance) { return alliance->record(); })}};
});

static const Message recommend("Guild_Get_Recommonded", [](Player&, const Value&) -> Value {
    auto open = alliancesWith("");
    // What is left can be joined at once through ask: no approval is needed and a place is free.
    std::erase_if(open, [](auto* each) { return each->joinVerify || !hasRoom(*each); });
    return {{"guildList", page(open, {}, [](auto* alliance) { return alliance->record(); })}};
});

static const Message findLords("Search_For_Lord", [](Player& player, const Value& content) -> Value {
    return {{"users", page(lordsWith(player, content["findStr"].text()), content, [](auto& lord) -> Value {
                 const Alliance* alliance = allianceOf(lord.uid);
                 return {{"uid", lord.uid}, {"name", lord.name}, {"image", lord.image}, {"head", lord.head},
                     {"guildName", alliance ? alliance->name : ""}, {"sid", realm().kingdom}};
             })}};
});

static const Message findFree("Guild_Get_Player", [](Player& player, const Value& content) -> Value {
    auto free = lordsWith(player, content["findStr"].text());
    // Filtered before the page is cut; otherwise skip would count lords who aren't shown.
    std::erase_if(free, [](auto& lord) { return allianceOf(lord.uid); });
    return {{"users", page(free, content, [](auto& lord) { return lordEntry(lord); })}};
});

static const Message info("Guild_Get_Info", [](Player& player, const Value& content) -> Value {
    // The visit comes before the search and is kept in a named object: a temporary would end at
    // once, before allianceById looks.
    const Abroad there = visitAlliance(content["guildId"]);
    const Alliance& alliance = allianceById(content["guildId"]);
    const Value reply{{"guildInfo", alliance.record()}};
    return roleOf(alliance, player.uid) ? reply.with("guildActivityMap", chronicleOf(alliance)) : reply;
});

// --- To join it

static Value membership(const Player& player, const Alliance& alliance) {
    // The join time is the present moment, not the stored one, so this fits only a reply made
    // right after join.
    return {{"guildId", alliance.id}, {"guildRole", roleOf(alliance, player.uid)}, {"joinGuildTime", now()},
        {"guildInfo", alliance.record()}, {"guildActivityMap", chronicleOf(alliance)}, {"askForGuildId", 0},
        {"actionList", Value::list({})}};
}

static const Message ask("Guild_Ask_For", [](Player& player, const Value& content) -> Value {
    Alliance& alliance = allianceById(content["guildId"]);
    demand(!allianceOf(player.uid), Refusal::InAlliance);
    // Without approval he is a member at once, and join checks the room. With approval his request
    // is only noted, whether there is room or not.
    if (!alliance.joinVerify) {
        join(alliance, player.uid);
        return membership(player, alliance);
    }
    for (auto& [id, each] : realm().alliances) forgetRequest(each, player.uid);  // one at a time
    alliance.requests.push_back(player.uid);
    return {{"askForGuildId", alliance.id}};
});

static const Message withdraw("Guild_Cancel_Ask", [](Player& player, const Value& content) -> Value {
    forgetRequest(allianceById(content["guildId"]), player.uid);
    return {{"askForGuildId", 0}};
});

static const Message answerInvitation("Guild_Join_By_Invite", [](Player& player, const Value& content) -> Value {
    const Value mail = mailWith(player, content["mailId"].num());
    demand(mail["guildMailType"].num() == int(AllianceMail::Invitation) && !mail["isHead"].flag(), Refusal::Gone);
    // Marked before the answer is looked at, so a declined invitation is used up as well.
    changeMail(player, mail.with("isHead", true));
    if (!content["isInvite"].flag()) return Value::map({});
    Alliance& alliance = allianceById(mail["guildId"]);
    join(alliance, player.uid);
    return membership(player, alliance);
});

// --- To found it

void checkName(const std::string& name) {
    demand(alliances::isName(name), "An alliance needs a name");
    for (auto& [id, each] : realm().alliances) demand(each.name != name, Refusal::NameTaken);
}
void checkShortName(const std::string& name) {
    demand(alliances::isShortName(name), "A short name has three letters");
    for (auto& [id, each] : realm().alliances) demand(each.shortName != name, Refusal::NameTaken);
}

static const Message canFound("Guild_Iscan_Create", [](Player&, const Value& content) -> Value {
    // Reserves nothing: the name may be taken before the founding, so found checks it again.
    checkName(content["name"].text());
    return {{"name", content["name"]}};
});

// The first letters of the name, and others where these are taken.
static std::string shortNameFor(std::string name) {
    std::erase_if(name, [](unsigned char c) { return isspace(c); });
    // The padding gives even a name of one letter its three: X becomes XAA, while Hart and Hound
    // becomes HAR.
    name = (name + "AAA").substr(0, 3);
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return toupper(c); });
    auto isTaken = [&](auto& each) { return each.second.shortName == name; };
    while (std::ranges::any_of(realm().alliances, isTaken)) {
        // Counts up from the last letter: HAR becomes HAS, HAZ carries over to HBA, ZZZ starts
        // again at AAA. If the place to be raised holds no letter, such as a digit, it becomes A.
        // isTaken holds name by reference and so sees each new try.
        size_t i = 2;
        while (name[i] == 'Z' && i > 0) name[i--] = 'A';
        name[i] = name[i] >= 'Z' || name[i] < 'A' ? 'A' : char(name[i] + 1);
    }
    return name;
}

static Alliance& create(const std::string& name, const std::string& notice, const std::string& leader) {
    // The map is ordered by id, so its last key is the highest. The new id is one above it, or one
    // above firstOf(IDS) in a realm without alliances.
    const int id = (realm().alliances.empty() ? firstOf(IDS) : realm().alliances.rbegin()->first) + 1;
    Alliance& alliance = realm().alliances[id];
    alliance = {.id = id,
        .name = name,
        .shortName = shortNameFor(name),
        .notice = notice,
        .titles = {{1, text(103756)}, {2, text(122137)}, {3, text(122133)}, {4, text(122124)}, {5, text(122120)}}};
    beginTechnology(alliance);
    // Must follow the assignment of the whole record, which would wipe the members, and precede
    // the role, since join writes a fresh member entry.
    join(alliance, leader);
    alliance.members[leader].role = 1;
    return alliance;
}

// Fills the alliance to its room from ever wider surroundings: reach 10, then 20, then 30. These
// lords are entered directly, not through join, so they leave no lines in the chronicle. Each is
// also stored among the realm's lords, where members are looked up by uid. Roles go round with the
// member count: 1 gives 4, 2 gives 5, 3 gives 3.
void leadGreatAlliance(const Player& player) {
    Alliance& alliance = create("Hart and Hound", text(6530041), player.uid);
    const auto most = size_t(roomIn(alliance));
    for (int reach = 10; alliance.members.size() < most; reach += 10)
        for (auto& lord : strangersNear(player, player.x, player.y, reach)) {
            if (alliance.members.size() >= most) break;
            realm().lords[lord.uid] = lord;
            alliance.members[lord.uid] = {.role = 3 + int(alliance.members.size() % 3), .joinTime = now()};
        }
    snowballsOf(alliance) = 167'900;  // one is missing
}

static const Message found("Guild_Create_Task", [](Player& player, const Value& content) {
    const std::string name = content["name"].text();
    checkName(name);
    demand(!allianceOf(player.uid), Refusal::InAlliance);
    player.payGold(alliances::FOUND);
    const Alliance& alliance = create(name, content["notice"].text(), player.uid);
    return membership(player, alliance).with("gold", player.gold);
});

// --- To leave it

static Value farewell(Player& player, int from) {
    // His next alliance may help with what is under way.
    for (auto& [id, building] : player.buildings) building.canAskForHelp = building.status != Building::Idle;
    invitedAt(player) = now();  // nobody asks him again at once
    return {{"guildId", 0}, {"guildRole", 0}, {"askForGuildId", 0}, {"lastQuitGuildId", from},
        {"lastQuitGuildTime", now()}, {"buildings", player.buildingsRecord()}};
}

static const Message quit("Guild_Quit", [](Player& player, const Value&) {
    Alliance& alliance = ownAlliance(player);
    // The leader is refused even when he is alone; his way out is dissolve.
    demand(roleOf(alliance, player.uid) != 1, Refusal::Rank);
    leave(alliance, player.uid);
    return farewell(player, alliance.id);
});

static const Message dissolve("Guild_Delete", [](Player& player, const Value&) {
    const Alliance& alliance = ownAlliance(player);
    demand(roleOf(alliance, player.uid) == 1 && alliance.members.size() == 1, Refusal::Rank);
    // Copied because the reference to the alliance dies with the erase, while the sites and the
    // reply still need the id.
    const int id = alliance.id;
    realm().alliances.erase(id);
    std::erase_if(realm().sites, [id](auto& each) { return each.second.alliance == id; });
    return farewell(player, id);
});

}  // namespace server
