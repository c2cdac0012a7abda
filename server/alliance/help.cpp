// Members of an alliance help with each other's jobs: each of them once, and each time the job ends sooner.
#include "server/alliance/alliance.h"
#include "server/city/jobs.h"
#include "server/world/land.h"
#include "tables/realm.h"

namespace server {

namespace {
// Lets members of an alliance ask for help with a job and keeps count of who has helped. The
// requests lie in one list with the alliance, which goes to the client whole. ask enters the
// player's own request, and help adds him to those of others. The beat then shortens the player's
// job by the helps not yet counted, removes what is done, lets the server's lords help, and may
// have one of them begin a request.
enum Kind { Build = 1, Heal, Study, Forge };

// count rises with each help, and thanked follows once the time is taken off the job; the
// difference is what thank still has to do. The player's own requests leave end at 0, because
// endOf reads the end from the job itself.
struct Request {  // kept with the alliance, and sent as it is
    int64_t id = 0;
    std::string uid, head;
    int image = 0;
    int type = 0, buildingCode = 0, buildingLevel = 0, taskId = 0, equipCode = 0;
    int count = 0, totalCount = 0;
    std::string helpPeople;           // "1000207;1000209"
    int buildingId = 0, thanked = 0;  // thanked: the helps that have shortened the job
    int64_t end = 0, nextHelp = 0;    // of a job of the server's lords; when the next of them helps
    FIELDS(id, uid, head, image, type, buildingCode, buildingLevel, taskId, equipCode, count, totalCount, helpPeople,
        buildingId, thanked, end, nextHelp)

    bool isFull() const { return count >= totalCount; }
    // The semicolons around both texts let only whole uids match: 100020 isn't found in
    // 1000207;1000209.
    bool hasHelped(const std::string& lord) const {
        return (";" + helpPeople + ";").find(";" + lord + ";") != std::string::npos;
    }
    void help(const std::string& lord) {
        helpPeople += (helpPeople.empty() ? "" : ";") + lord;
        ++count;
    }
};
using Requests = std::vector<Request>;
}  // namespace

static const Part<Requests, Alliance> requestsOf("needHelp");

// Requests are appended and erased but not reordered, so the last one has the highest id.
static int64_t newId(const Requests& requests) { return requests.empty() ? 1 : requests.back().id + 1; }

// --- The player asks

static Value ask(Player& player, Building& building, Request request) {
    Alliance& alliance = ownAlliance(player);
    // The flag allows one request for a job; once it is cleared, a second one is refused.
    demand(building.canAskForHelp, Refusal::NotYet);
    building.canAskForHelp = false;
    Requests& requests = requestsOf(alliance);
    std::erase_if(requests, [&](auto& each) {  // of the same job, before he left and came back
        return each.uid == player.uid && each.buildingId == building.id;
    });
    request.id = newId(requests);
    request.uid = player.uid;
    request.image = realm().lords[player.uid].image;
    request.buildingId = building.id;
    request.totalCount = config::allianceHelpConfig[player.levelOf(building::embassy)].num;
    request.nextHelp = now() + 3 * SECOND;
    requests.push_back(request);
    player.push(Push::helpRequests, {{"needHelp", toValue(requests)}});
    return {{"canAskForHelp", false}};
}

static Building& working(Player& player, int code) {
    for (auto& [id, building] : player.buildings)
        if (building.code == code && building.status == Building::Working && building.canAskForHelp) return building;
    throw Refused{Refusal::NotYet, {}};
}

static const Message askBuild("Guild_Ask_For_Help_Build", [](Player& player, const Value& content) -> Value {
    Building& building = player.building(content["buildingId"]);
    return ask(player, building, {.type = Build, .buildingCode = building.code, .buildingLevel = building.level + 1});
});
static const Message askTreat("Guild_Ask_For_Help_Treat", [](Player& player, const Value&) -> Value {
    Building& hospital = working(player, building::hospital);
    // All hospitals share one end of treatment, player.treatEndTime, so one request speaks for
    // them all. If the others kept their flags, the same healing could be asked for again.
    for (auto& [id, each] : player.buildings)
        if (each.code == building::hospital && each.status == Building::Working && id != hospital.id)
            each.canAskForHelp = false;
    return ask(player, hospital, {.type = Heal});
});
static const Message askStudy("Guild_Ask_For_Help_Study", [](Player& player, const Value&) -> Value {
    Building& college = working(player, building::college);
    // The code of the study is kept so that endOf can tell when the college has turned to another
    // one.
    return ask(player, college, {.type = Study, .taskId = college.job.code});
});
static const Message askForge("CS_GUILD_ASK_FOR_HELP_EQUIP", [](Player& player, const Value& content) -> Value {
    Building& smithy = player.building(content["buildingId"]);
    return ask(player, smithy, {.type = Forge, .equipCode = smithy.job.code});
});

// --- He helps

static const Message list("Guild_Get_Help_List", [](Player& player, const Value&) -> Value {
    return {{"needHelp", toValue(requestsOf(ownAlliance(player)))}};
});

static const Message help("Guild_Market_Help", [](Player& player, const Value& content) -> Value {
    constexpr int ALL = -1, FOOD = 1000;  // that each help earns
    Alliance& alliance = ownAlliance(player);
    const int64_t wanted = content["id"].num();
    int helped = 0;
    for (auto& request : requestsOf(alliance)) {
        if (wanted != ALL && request.id != wanted) continue;
        if (request.uid == player.uid || request.isFull() || request.hasHelped(player.uid)) continue;
        request.help(player.uid);
        ++helped;
    }
    // Unsuitable requests were passed over silently; he is refused only if none was left to help.
    // Three helps earn 3000 food.
    demand(helped > 0, Refusal::NotYet);
    player.food += helped * FOOD;
    player.did(Deed::Help, 0, helped);
    return {{"food", player.food}};
});

// --- The others

// The end of the job that he has asked help for; none when it is done.
static int64_t* endOf(Player& player, const Request& request) {
    // The result points into the player's own data, so that thank shortens the job itself. It is
    // null when the building is gone, when it no longer does what help was asked for, or when the
    // end has passed.
    auto found = player.buildings.find(request.buildingId);
    if (found == player.buildings.end()) return nullptr;
    Building& building = found->second;
    int64_t* end = request.type == Build ? (building.isTornDown() ? &building.endDestroyTime : &building.endUpgradeTime)
                   : request.type == Heal ? &player.treatEndTime
                                          : &building.job.end;
    const bool isSame = request.type == Build   ? building.status == Building::Rising
                        : request.type == Study ? building.job.code == request.taskId
                        : request.type == Forge ? building.job.code == request.equipCode
                                                : !player.treatArmy.empty();
    return isSame && *end > now() ? end : nullptr;
}

static void thank(Player& player, Request& request, int64_t& end) {
    const int64_t saved = config::allianceHelpConfig[player.levelOf(building::embassy)].time * SECOND;
    std::string_view helpers = request.helpPeople;
    // The names stand in the order of help, so cutting off those already counted makes the next
    // cut yield the first new helper.
    for (int i = 0; i < request.thanked; ++i) Cell::cut(helpers, ';');
    for (; request.thanked < request.count; ++request.thanked) {
        // With 100 seconds left and 60 saved by each help, the first leaves 40 and the second ends
        // the job now, not in the past.
        end = std::max(now(), end - saved);
        // The worker carries a copy of the end, which must move with the building's.
        if (request.type == Build)
            for (auto& [number, worker] : player.workers)
                if (worker.buildingId == request.buildingId) worker.workEndTime = end;
        player.push(
            Push::helped, {{"helpUid", Cell::cut(helpers, ';')}, {"type", request.type},
                              {"taskId", request.type == Study ? request.taskId : request.buildingId},
                              {"equipCode", request.equipCode}, {"level", request.buildingLevel}, {"time", end}});
    }
}

static void letOthersHelp(const Alliance& alliance, Request& request) {
    if (request.isFull() || request.nextHelp > now()) return;
    std::vector<std::string> helpers;
    for (auto& [uid, member] : alliance.members)
        if (uid != request.uid && !realm().lords[uid].isPlayer && !request.hasHelped(uid)) helpers.push_back(uid);
    // nextHelp moves on from its old value, so several helps that fell due since the last beat are
    // made up here.
    while (!helpers.empty() && !request.isFull() && request.nextHelp <= now()) {
        // Taken before help raises count, so each round gets another number. The pause lies
        // between 4 and 26 seconds: request 5 without helps gives 35 % 23 = 12, thus 16 seconds.
        // With three helpers left, 5 % 3 picks the one at index 2.
        const auto luck = uint32_t(request.id + request.count);
        request.nextHelp += (4 + luck * 7 % 23) * SECOND;
        const auto helper = helpers.begin() + luck % helpers.size();
        request.help(*helper);
        helpers.erase(helper);
    }
}

// A lord whom the server plays has begun something.
static const Part<int64_t, Alliance> lastTurn("helpTurn");
static void begin(Alliance& alliance, Requests& requests) {
    // Time is cut into turns of 90 seconds, and the number of the turn chooses lord and job. The
    // limit of four counts the player's request too. A turn is marked only when a request is made,
    // so if no lord was free it may be tried again.
    constexpr int64_t PAUSE = 90 * SECOND;
    constexpr size_t MOST = 4;
    const int64_t turn = now() / PAUSE;
    if (requests.size() >= MOST || lastTurn(alliance) >= turn) return;
    std::vector<const Lord*> lords;
    for (auto& [uid, member] : alliance.members) {
        const Lord& lord = realm().lords[uid];
        if (!lord.isPlayer && !std::ranges::count(requests, uid, &Request::uid)) lords.push_back(&lord);
    }
    if (lords.empty()) return;
    const Lord& lord = *lords[size_t(turn) % lords.size()];
    static constexpr int BUILDINGS[] = {building::college, building::wall, building::embassy, building::hospital};
    static constexpr int STUDIES[] = {700100, 700200, 700600};
    // The kind runs from 1 to 3, so these lords don't ask for Forge. Helps don't shorten their
    // end; the beat removes the request after its 600 seconds.
    Request request{.id = newId(requests),
        .uid = lord.uid,
        .head = lord.head,
        .image = lord.image,
        .type = 1 + int(turn % 3),
        .totalCount = config::allianceHelpConfig[std::max(1, lord.castleLevel - 1)].num,
        .end = now() + 600 * SECOND,
        .nextHelp = now() + 20 * SECOND};
    if (request.type == Build) {
        request.buildingCode = BUILDINGS[size_t(turn) % std::size(BUILDINGS)];
        request.buildingLevel = lord.castleLevel;
    }
    if (request.type == Study) request.taskId = STUDIES[size_t(turn) % std::size(STUDIES)];
    requests.push_back(request);
    lastTurn(alliance) = turn;
}

static const Beat beat([](Player& player) {
    Alliance* alliance = allianceOf(player.uid);
    if (!alliance) return false;
    Requests& requests = requestsOf(*alliance);
    // Kept as text because the steps below change the list in place; the comparison at the end
    // spares the client a push when nothing changed.
    const std::string before = toValue(requests).json();
    const size_t pushed = player.pushes.size();
    // The player's helps are counted before his request may be dropped, so one that finishes the
    // job is still reported to him. A request of a server's lord goes when its time is up.
    std::erase_if(requests, [&](Request& request) {
        if (request.uid != player.uid) return !realm().lords[request.uid].isPlayer && request.end <= now();
        int64_t* end = endOf(player, request);
        if (!end) return true;
        thank(player, request, *end);
        return *end <= now();
    });
    // Helps given here come after this beat's thanks, so they shorten the player's job in the next
    // one.
    for (auto& request : requests) letOthersHelp(*alliance, request);
    begin(*alliance, requests);
    const Value record = toValue(requests);
    if (before == record.json() && player.pushes.size() == pushed) return false;
    player.push(Push::helpRequests, {{"needHelp", record}});
    return true;
});

}  // namespace server
