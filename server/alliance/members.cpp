// What members do with members: ranks, removals, invitations, and what they write and set together.
#include "rules/alliances.h"
#include "server/alliance/alliance.h"
#include "server/chat/chat.h"
#include "server/message.h"

namespace server {

// The client's names of the rights.
enum Right {
    // The values go to demandRight as plain numbers, directly or through memberBelow, so changing
    // one changes which right is asked for. Promote covers raising and lowering alike.
    Rename = 115909,
    Abbreviate = 115908,
    Entitle = 115907,
    HandOver = 115916,
    Admit = 115915,
    Announce = 115905,
    SetLanguage = 115906,
    Promote = 115912,
    Remove = 115911,
    Answer = 115921,
    Invite = 115920,
    Replace = 115914,
    InviteToMove = 115918
};

// Call it after the change is complete: the members are sent first, and the reply is handed back
// unchanged.
static Value told(Player& player, const Value& reply = Value::map({})) {
    tellMembers(player);
    return reply;
}

static const Message members("Guild_Get_Members", [](Player& player, const Value& content) -> Value {
    // Needs a name although it is not used again: it has to live until the handler returns, and an
    // unnamed value would be gone before allianceById runs.
    const Abroad there = visitAlliance(content["guildId"]);
    const Alliance& alliance = allianceById(content["guildId"]);
    const Value record = alliance.record();
    const Value members{{"members", record["members"]}};
    // The role is 0 for somebody who is no member, hence the first half of the test. Open requests
    // are shown to ranks 1 and 2 only.
    const int role = roleOf(alliance, player.uid);
    return {{"guildMember", role && role <= 2 ? members.with("requests", record["requests"]) : members}};
});

// --- Ranks

static Alliance::Member& memberBelow(const Player& player, int right, const Value& uid) {
    // A larger number is a lower rank, so the target must have a strictly larger role than the
    // player. That rules out equals, superiors and the player himself. The handlers below use this
    // even when they need only the checks and not the member.
    Alliance& alliance = demandRight(player, right);
    auto member = alliance.members.find(uid.text());
    demand(member != alliance.members.end(), Refusal::Gone);
    demand(member->second.role > roleOf(alliance, player.uid), Refusal::Rank);
    return member->second;
}

static const Message promote("Guild_Up_Authority", [](Player& player, const Value& content) {
    Alliance::Member& member = memberBelow(player, Promote, content["fid"]);
    // The new rank must still be below the player's own. An officer of rank 2 can raise somebody
    // from 4 to 3, but not from 3 to 2, since 2 > 2 fails.
    demand(member.role - 1 > roleOf(ownAlliance(player), player.uid), Refusal::Rank);
    --member.role;
    return told(player);
});
static const Message demote("Guild_Down_Authority", [](Player& player, const Value& content) {
    constexpr int LOWEST = 5;
    Alliance::Member& member = memberBelow(player, Promote, content["fid"]);
    demand(member.role < LOWEST, Refusal::Rank);
    ++member.role;
    return told(player);
});
static const Message remove("Guild_Kick", [](Player& player, const Value& content) {
    memberBelow(player, Remove, content["fid"]);
    leave(ownAlliance(player), content["fid"].text());
    return told(player);
});

// Stepping down comes before the crowning, so exactly one member has role 1 afterwards, even if
// the uid was the leader's already. The uid must belong to a member, or at() throws.
static void crown(Alliance& alliance, const std::string& uid) {
    for (auto& [id, member] : alliance.members)
        if (member.role == 1) member.role = 2;
    alliance.members.at(uid).role = 1;
}

static const Message handOver("Guild_Transer", [](Player& player, const Value& content) {
    memberBelow(player, HandOver, content["fid"]);
    crown(ownAlliance(player), content["fid"].text());
    return told(player);
});

static const Message replace("Guild_Replace_Manager", [](Player& player, const Value&) {
    constexpr int64_t AWAY = 10 * DAY;
    Alliance& alliance = demandRight(player, Replace);
    // A copy taken before the change, because the mail below names and shows the old leader, while
    // alliance.leader() means the player after crown.
    const Lord before = alliance.leader();
    demand(now() - before.lastLoadTime >= AWAY, Refusal::NotYet);
    // Payment stands between the last check and the change: who is refused pays nothing, and who
    // can't pay gains no rank.
    player.payGold(alliances::REPLACE_LEADER);
    crown(alliance, player.uid);
    sendMail(player, AllianceMail::LeaderReplaced, alliance, before,
        {{"oldManagerName", before.name}, {"newManagerName", player.name}});
    return told(player, {{"gold", player.gold}});
});

// --- New members

static std::string asking(Alliance& alliance, const Value& uid) {
    demand(hasAsked(alliance, uid.text()), Refusal::Gone);
    forgetRequest(alliance, uid.text());
    return uid.text();
}

static const Message accept("Guild_Answer_Agree", [](Player& player, const Value& content) {
    Alliance& alliance = demandRight(player, Answer);
    join(alliance, asking(alliance, content["fid"]));
    return told(player);
});
static const Message refuse("Guild_Answer_Refuse", [](Player& player, const Value& content) {
    asking(demandRight(player, Answer), content["fid"]);
    return told(player);
});

static const Message invite("Guild_Invite_Friend", [](Player& player, const Value& content) {
    Lord* lord = meetLord(content["fid"].text());
    demand(lord, Refusal::Gone);
    demand(!allianceOf(lord->uid), Refusal::InAlliance);
    const Alliance& alliance = ownAlliance(player);
    demand(hasRoom(alliance), Refusal::Full);
    // Only noted here. followInvitations takes it up on a later beat and checks again whether he
    // is free and there is room. There is one such note for each lord, so a newer invitation
    // replaces an older one.
    invitedTo(*lord) = alliance.id;  // he thinks it over
    return Value::map({});
});

static const Message inviteAll("Guild_Notice_Invite", [](Player& player, const Value&) -> Value {
    const Alliance& alliance = demandRight(player, Invite);
    demand(hasRoom(alliance), Refusal::Full);
    player.payGold(alliances::ANNOUNCE);
    sayJoinUs(player);
    constexpr size_t READERS = 5;
    // freeLords passes over those who hold an invitation already, so a second call soon after
    // reaches other lords.
    for (Lord* lord : freeLords(player, alliance, READERS)) invitedTo(*lord) = alliance.id;
    return {{"gold", player.gold}};
});

// --- What they write

static const Message announce("Guild_Update_Whine", [](Player& player, const Value& content) {
    Alliance& alliance = demandRight(player, Announce);
    alliance.whine = content["whine"].text();
    announcedAt(alliance) = now();
    return told(player);
});
static const Message board("Get_Alliance_Message", [](Player&, const Value& content) -> Value {
    const Abroad there = visitAlliance(content["guildId"]);
    return {{"guildMessageList", allianceById(content["guildId"]).board}};
});
static const Message post("Send_Alliance_Message", [](Player& player, const Value& content) -> Value {
    const std::string words = content["message"].text();
    demand(!words.empty(), "A post needs words");
    // Author and own alliance are looked up before the visit begins and are the same whichever
    // board is written on. The alliance is null for an author who has none.
    const Lord& author = realm().lords[player.uid];
    const Alliance* own = allianceOf(player.uid);
    const Abroad there = visitAlliance(content["guildId"]);
    return {{"guildMessage", write(allianceById(content["guildId"]), author, own, words)}};
});

// --- Settings

static Value changed(Player& player) {
    // Sends the gold along because some of the callers charge for the change, as rename does, and
    // the whole record because they alter different parts of it.
    return told(player, {{"guildInfo", ownAlliance(player).record()}, {"gold", player.gold}});
}

static const Message notice("Guild_Change_Notice", [](Player& player, const Value& content) {
    demandRight(player, Announce).notice = content["notice"].text();
    return changed(player);
});
static const Message joining("Guild_Update_Setting", [](Player& player, const Value& content) -> Value {
    Alliance& alliance = demandRight(player, Admit);
    // Any number but 0 becomes 1. askToJoin in life.cpp reads this to decide whether a lord has to
    // wait for an answer or joins at once.
    alliance.joinVerify = content["verify"].num() ? 1 : 0;
    return told(player, {{"verify", alliance.joinVerify}});
});
static const Message rename("Guild_Change_Name", [](Player& player, const Value& content) {
    Alliance& alliance = demandRight(player, Rename);
    checkName(content["name"].text());
    player.payGold(alliances::RENAME);
    alliance.name = content["name"].text();
    return changed(player);
});
static const Message abbreviate("Guild_Change_ShortName", [](Player& player, const Value& content) {
    Alliance& alliance = demandRight(player, Abbreviate);
    checkShortName(content["shortName"].text());
    // If payGold throws, the counter has still moved, but it was above 0 by then, so a failed
    // payment does not use up the free change.
    if (alliance.changeShortNameNum++ > 0) player.payGold(alliances::ABBREVIATE);  // the first change is free
    alliance.shortName = content["shortName"].text();
    return changed(player);
});
static const Message language("Guild_Set_Lanague", [](Player& player, const Value& content) -> Value {
    Alliance& alliance = demandRight(player, SetLanguage);
    alliance.languageCode = int(content["languageCode"].num());
    return told(player, {{"language", alliance.languageCode}});
});
static const Message titles("Guild_Set_RankName", [](Player& player, const Value& content) {
    Alliance& alliance = demandRight(player, Entitle);
    for (auto& [role, title] : alliance.titles) {
        // The client counts ranks the other way round: role 1 is R5 and role 5 is R1.
        const std::string given = content[fmt::format("R{}", 6 - role)].text();
        demand(!given.empty(), "Each rank needs a title");
        title = given;
    }
    return changed(player);
});
static const Message flag("Guild_Update_Flag", [](Player& player, const Value& content) -> Value {
    const int64_t flag = content["flag"].num();
    demand(flag >= 1 && flag <= alliances::FLAGS, "There is no such flag");
    Alliance& alliance = ownAlliance(player);
    player.payGold(alliances::FLY_FLAG);
    alliance.flag = int(flag);
    return told(player, {{"gold", player.gold}});
});

// --- Their cities

static const Message inviteToMove("Invite_Move_City", [](Player& player, const Value& content) {
    const std::string uid = content["sid"].text();
    demand(roleOf(demandRight(player, InviteToMove), uid) > 0, Refusal::Gone);
    // Only a note for followNeighbours, which moves a lord of the server or sends the mail on a
    // later beat.
    invitedBy(realm().lords[uid]) = player.uid;
    return Value::map({});
});

}  // namespace server
