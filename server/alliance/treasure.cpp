// Treasures: a lord finds one, another member of his alliance digs it up, and both get what is in it.
#include "server/alliance/treasure.h"

#include "model/gold.h"
#include "rules/alliances.h"
#include "server/alliance/alliance.h"
#include "server/message.h"
#include "server/world/land.h"
#include "tables/realm.h"

namespace server {

namespace {
constexpr int TRIES = 3, HELPS = 3, ON_OFFER = 5;  // a day; at a time

// A treasure becomes ready through two fields together: a helper's name and an endTime that has
// passed. A freshly dug one has endTime 0, so the empty helperName alone holds it back.
struct Treasure {  // as the client reads it
    int id = 0, index = 0, code = 0, image = 0;
    std::string uid, name, helperName, helperUid;
    int64_t endTime = 0, askedAt = 0;
    bool requestHelp = false;
    FIELDS(id, index, code, image, uid, name, helperName, helperUid, endTime, askedAt, requestHelp)

    bool isReady() const { return !helperName.empty() && endTime <= now(); }
};

struct Treasures {  // of a player
    int64_t day = 0, listEnd = 0;
    int digs = 0, helps = 0, refreshes = 0;  // that day
    // One counter numbers the treasures of myList, helpList and otherList, and it also feeds
    // draw(). It must go on rising, or a new treasure would replace an older one with the same
    // key.
    int lastId = 0;
    std::map<int, int> list;                              // on offer: codes
    std::map<int, Treasure> myList, helpList, otherList;  // his, those that he digs up, those that wait for a helper
    FIELDS(day, listEnd, digs, helps, refreshes, lastId, list, myList, helpList, otherList)
};
}  // namespace

// The draw depends on lastId, on the hour in which the list ends and on question. Callers raise
// lastId first, so two lists with the same listEnd are still drawn from different numbers.
static int draw(const Treasures& all, int question) {
    const auto count = uint32_t(std::distance(config::tempAlliTreasure.begin(), config::tempAlliTreasure.end()));
    return 1 + int(chance(all.lastId, int(all.listEnd / HOUR), question, count));
}

// The keys are places 1 to 5 on the list, not numbers from lastId. A place that has been dug stays
// empty until the next layout.
static void layOut(Treasures& all) {
    all.list.clear();
    ++all.lastId;
    for (int i = 1; i <= ON_OFFER; ++i) all.list[i] = draw(all, i);
}

// Somebody of the alliance has found one, too.
static void letOthersAsk(Treasures& all, const Player& player) {
    constexpr size_t MOST = 2;
    // Requests that ran out or whose owner has left the alliance go first, which makes room for
    // new ones below.
    std::erase_if(all.otherList,
        [&](auto& each) { return each.second.endTime <= now() || !areAllies(player.uid, each.second.uid); });
    std::vector<const Lord*> lords;
    if (const Alliance* alliance = allianceOf(player.uid))
        for (auto& [uid, member] : alliance->members)
            if (uid != player.uid) lords.push_back(&realm().lords[uid]);
    // Raising the id moves the choice on to the next member: with three lords, id 7 takes lords[1]
    // and id 8 takes lords[2]. Each pass adds a new key, so the loop ends at two entries. The
    // request is written into this player's list alone, not into that of the lord it names.
    while (!lords.empty() && all.otherList.size() < MOST) {
        const int id = ++all.lastId;
        const Lord& lord = *lords[size_t(id) % lords.size()];
        all.otherList[id] = {.id = id,
            .code = draw(all, id),
            .image = lord.image,
            .uid = lord.uid,
            .name = lord.name,
            .endTime = now() + 2 * HOUR};
    }
}

static const Part<Treasures> keptOf("treasures");

// Handlers come through here so that daily counts, offers and requests are current before they are
// used. The beat and treasureRecord() read the stored state instead.
static Treasures& treasuresOf(Player& player) {  // as they are by now
    Treasures& all = keptOf(player);
    // The exchange stores today and hands back the day kept before, so the counts are cleared
    // once, on the first call of a new day.
    if (std::exchange(all.day, today()) != today()) all.digs = all.helps = all.refreshes = 0;
    if (all.listEnd <= now()) {
        // The new end has to be set before layOut(), because draw() reads it.
        all.listEnd = now() + 4 * HOUR;
        layOut(all);
    }
    letOthersAsk(all, player);
    return all;
}

// The numbers here must agree with the prices taken later. After 3 digs excavateTempTimes is 1,
// and dig() then asks the price for max(0, 4 - 3) = 1. In the same way refreshTimes is the number
// that the next refresh will pay for.
static Value record(const Treasures& all) {
    return {
        {"treasure", {{"excavateTimes", std::max(0, TRIES - all.digs)},
                         {"excavateTime", all.digs ? day::end(now()) : 0}, {"autoRefreshTime", all.listEnd},
                         {"refreshTimes", all.refreshes + 1}, {"excavateTempTimes", std::max(0, all.digs - TRIES + 1)},
                         {"list", toValue(all.list)}, {"myList", toValue(all.myList)},
                         {"helpTimes", std::max(0, HELPS - all.helps)}, {"helpList", toValue(all.helpList)}}},
        {"otherList", toValue(all.otherList)}};
}

// The reference points into the map, so whoever erases the entry must copy it first, as help and
// receive do.
static Treasure& at(std::map<int, Treasure>& list, const Value& id) {
    auto found = list.find(int(id.num()));
    demand(found != list.end(), Refusal::NotYet);
    return found->second;
}

Value treasureRecord(const Player& player) {
    // The state is read as stored, without renewal. Going through treasuresOf() would lay out a
    // new list, and the refresh status could not show that the old one has run out.
    const Treasures& all = keptOf(player);
    auto ready = [](auto& list) {
        return int(std::ranges::count_if(list, [](auto& each) { return each.second.isReady(); }));
    };
    return {{"guildTreasureRefreshStatus", int(allianceOf(player.uid) && all.listEnd <= now())},
        {"guildTreasureStatus", ready(all.myList)}, {"guildTreasureStatusHelp", ready(all.helpList)}};
}

static const Message info("GUILD_TREASURE_INFO", [](Player& player, const Value&) {
    ownAlliance(player);
    return record(treasuresOf(player));
});

static const Message refresh("GUILD_TREASURE_REFRESH", [](Player& player, const Value&) -> Value {
    Treasures& all = treasuresOf(player);
    // The price follows the number of refreshes today, this one included. listEnd stays as it is,
    // so the free renewal still comes at its hour.
    player.payGold(alliances::refreshPrice(++all.refreshes));
    layOut(all);
    return {{"gold", player.gold}};
});

static const Message dig("GUILD_TREASURE_EXCAVATE", [](Player& player, const Value& content) -> Value {
    Treasures& all = treasuresOf(player);
    auto found = all.list.find(int(content["id"].num()));
    demand(found != all.list.end(), Refusal::NotYet);
    // The first three digs of a day ask the price for 0, the fourth for 1, the fifth for 2.
    player.payGold(alliances::digPrice(std::max(0, ++all.digs - TRIES)));
    const int id = ++all.lastId;
    // The code is copied before the offer is erased. With no helper yet, the treasure waits in
    // myList until ask marks it and the beat finds somebody.
    all.myList[id] = {.id = id, .index = id, .code = found->second, .uid = player.uid};
    all.list.erase(found);
    return {{"gold", player.gold}};
});

static const Message ask("GUILD_TREASURE_REQUEST", [](Player& player, const Value& content) -> Value {
    ownAlliance(player);
    Treasures& all = treasuresOf(player);
    Treasure& mine = at(all.myList, content["id"]);
    mine.requestHelp = true;
    // The beat measures its pause from this moment, so asking again before help has come starts
    // the wait anew.
    mine.askedAt = now();
    return {};
});

static const Message help("GUILD_TREASURE_HELP", [](Player& player, const Value& content) -> Value {
    Treasures& all = treasuresOf(player);
    // This is a copy, because the entry leaves otherList before it goes to helpList.
    Treasure found = at(all.otherList, content["id"]);
    demand(found.uid == content["otherUid"].text(), Refusal::NotYet);
    demand(all.helps < HELPS, Refusal::NotYet);
    ++all.helps;
    all.otherList.erase(found.id);
    // The index equals the key in helpList, since hurry looks the treasure up by index and receive
    // by id.
    found.index = found.id;
    // In helpList this field carries the owner's name. isReady() needs some name here, or the
    // treasure could not be collected.
    found.helperName = found.name;
    found.helperUid = player.uid;
    found.endTime = now() + config::tempAlliTreasure[found.code].needtime * SECOND;
    all.helpList[found.index] = found;
    return {};
});

static const Message hurry("GUILD_TREASURE_SPEED", [](Player& player, const Value& content) -> Value {
    Treasures& all = treasuresOf(player);
    Treasure& found = at(all.helpList, content["index"]);
    // Whole seconds that remain are paid for; a treasure whose time is over counts as 0 seconds.
    player.payGold(GoldProxy::calculateGold(std::max<int64_t>(0, found.endTime - now()) / SECOND));
    // An endTime of 0 has passed at any moment, so isReady() holds at once.
    found.endTime = 0;
    return {{"gold", player.gold}};
});

static const Message receive("GUILD_TREASURE_RECEIVE", [](Player& player, const Value& content) -> Value {
    Treasures& all = treasuresOf(player);
    auto& list = content["type"].num() == 1 ? all.myList : all.helpList;
    // The copy keeps the code for the reward after the entry is gone. Since the entry is erased
    // before the reward is given, a second request for it is refused.
    const Treasure found = at(list, content["id"]);
    demand(found.isReady(), Refusal::NotYet);
    list.erase(found.id);
    for (auto& [kind, count] : config::tempAlliTreasure[found.code].reward) player.gain(kind, count);
    return {{"tools", player.toolList()}, {"exp", player.exp}, {"level", player.level}};
});

// Whoever asks for help soon gets it.
static const Beat beat([](Player& player) {
    constexpr int64_t PAUSE = 8 * SECOND;
    const Alliance* alliance = allianceOf(player.uid);
    if (!alliance) return false;
    Treasures& all = keptOf(player);
    std::vector<const Lord*> lords;
    // Only lords that are not players lend a hand by themselves.
    for (auto& [uid, member] : alliance->members)
        if (const Lord& lord = realm().lords[uid]; !lord.isPlayer) lords.push_back(&lord);
    // The lowest id that qualifies is served, one in each beat. The check for an empty helperName
    // keeps a treasure from getting a second helper and a later endTime.
    auto waiting = std::ranges::find_if(all.myList, [](auto& each) {
        return each.second.requestHelp && each.second.helperName.empty() && each.second.askedAt + PAUSE <= now();
    });
    if (lords.empty() || waiting == all.myList.end()) return false;
    Treasure& mine = waiting->second;
    // The id picks the helper: treasure 12 among five lords goes to lords[2].
    const Lord& helper = *lords[size_t(mine.id) % lords.size()];
    mine.helperName = helper.name;
    mine.helperUid = helper.uid;
    mine.endTime = now() + config::tempAlliTreasure[mine.code].needtime * SECOND;
    return true;
});

}  // namespace server
