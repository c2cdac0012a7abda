// The login, and the players that can log in: one in the middle of the game, whose wall may burn ("7fire"), one who
// leads an alliance of fifty ("7lead"), and a new one ("7new"), who may do without the tutorial ("7newfree").
#include "model/guide.h"
#include "server/activity/activities.h"
#include "server/activity/benefits.h"
#include "server/alliance/alliance.h"
#include "server/alliance/rallies.h"
#include "server/alliance/tech.h"
#include "server/alliance/treasure.h"
#include "server/chat/chat.h"
#include "server/equip/equip.h"
#include "server/event/games.h"
#include "server/lord/lord.h"
#include "server/lord/missions.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/realm.h"
#include "server/setting/account.h"
#include "server/shop/shop.h"
#include "server/world/marches.h"
#include "tables/lord.h"
#include "tables/offers.h"

namespace server {

// Makes the two kinds of starting player and answers the login. Both makers begin with the same
// base, a home position and clocks set to now, then add city, goods and missions, in that order
// because missions are measured against what he already has. The record for the client is laid in
// layers: a fixed reply, parts that areas keep, then values read from the player at that moment. A
// login first runs the steps for energy, materials, army, offers and wishes, so the record built
// after them shows their outcome; GET_PLAYER_INFO builds the same record without those steps and
// returns one key of it.
static Player freshPlayer(const std::string& uid, const std::string& name) {
    Player player{.uid = uid,
        .name = name,
        .x = HOME_X,
        .y = HOME_Y,
        .firstLoadTime = now(),
        .energyTime = now(),
        .fedTime = now()};
    // The first builder is hired for a hundred years of 365 days, so in practice he stays; the
    // second one, which midGamePlayer hires, has a real end.
    player.workers[1].exceedTime = now() + 100 * 365 * DAY;
    return player;
}

// Set by newPlayer and left alone by midGamePlayer; it decides which fixed replies the record
// starts from.
static const Part<bool> isNew("isNew");
Value firstRecord(const Player& player) {
    const Value record = fixedReply("player");
    return isNew(player) ? join(record, fixedReply("newplayer")) : record;  // what he hasn't done yet
}

Player newPlayer(const std::string& uid) {
    // At most eight characters of the uid go into the name; a shorter uid is used whole.
    Player player = freshPlayer(uid, "Roland " + uid.substr(0, 8));
    isNew(player) = true;
    player.food = player.wood = 10000;
    player.gold = 500;
    // Pairs of building and site, all raised to level 1. The first entry spells out std::pair
    // because the element type is deduced from it; the bare braces after it are converted to that
    // type.
    for (auto [code, site] : {std::pair{building::castle, 1}, {building::wall, 2}, {building::storehouse, 3},
             {building::watchtower, 4}, {building::wishingWell, 8}, {building::tavern, 17}, {building::blacksmith, 18},
             {building::ship, 19}, {building::materialWorkshop, 56}})
        player.build(code, site, 1);
    for (int group : {9990, 9991, 9996}) player.sites[group] = 1;
    // Written as 0 rather than left out, so that unlockPositions in the record has an entry for
    // these too.
    for (int woods : {9992, 9993, 9994, 9995}) player.sites[woods] = 0;
    player.heros = {{70025, {}}};  // who leads his first march
    player.tools = {{200201, 10}, {200300, 2}, {200330, 2}};
    player.defenseValue = player.maxDefense();
    // A uid such as "7newfree" starts with the tutorial's place at its end. record() copies
    // guideID to the client, and Guide_Step_Change writes the same key later.
    if (uid.ends_with("free")) player.more.set("guideID", Guide::CHAPTER_END);
    // The chapter's six missions are put in here; showMissions passes over chapter codes and adds
    // the main line and the others. Both measure progress at once, so they come after the
    // buildings and tools.
    openChapter(player, 1);
    showMissions(player);
    return player;
}

// The order counts: the jobs look buildings up by site, the daily quests and missions ask for the
// castle's level, so the city has to stand before them.
Player midGamePlayer(const std::string& uid) {
    Player player = freshPlayer(uid, "Aldwin");
    player.firstLoadTime = now() - 30 * DAY;
    player.food = 2'450'000, player.wood = 2'280'000, player.iron = 160'000, player.silver = 4'000;
    player.gold = 12'500, player.steel = 30'000, player.stone = 40, player.ball = 15;
    player.level = 14, player.exp = 900, player.energy = 82;
    player.vipLevel = 4, player.vipPoints = 6200, player.vipEndTime = now() + 3 * DAY;

    static constexpr struct {
        int code, site, level;
    } inside[] = {{building::castle, 1, 12}, {building::wall, 2, 12}, {building::storehouse, 3, 11},
        {building::watchtower, 4, 10}, {building::stable, 5, 10}, {building::barracks, 6, 11},
        {building::college, 7, 11}, {building::wishingWell, 8, 9}, {building::square, 9, 8},
        {building::archeryRange, 10, 9}, {building::trapWorkshop, 12, 8}, {building::chariotWorkshop, 13, 12},
        {building::embassy, 14, 9}, {building::market, 15, 8}, {building::warHall, 16, 7}, {building::tavern, 17, 1},
        {building::blacksmith, 18, 9}, {building::ship, 19, 1}};
    for (auto& each : inside) player.build(each.code, each.site, each.level);
    static constexpr int outside[] = {building::farm, building::sawmill, building::farm, building::sawmill,
        building::tent, building::farm, building::sawmill, building::hospital, building::ironMine, building::tent,
        building::farm, building::sawmill, building::hospital, building::ironMine, building::tent, building::farm};
    // Sixteen buildings from site 20 on, with site 34 left out: i = 13 goes to 33, i = 14 to 35
    // and the last to 36. The levels go round from 8 to 11, so the farm on site 20 has level 8.
    for (int i = 0; i < int(std::size(outside)); ++i) player.build(outside[i], 20 + i + (i > 13), 8 + i % 4);
    player.build(building::materialWorkshop, 56, 1);
    // Five hours count as passed since the last collecting, for the whole city alike.
    for (auto& [id, building] : player.buildings) building.lastCollectTime = now() - 5 * HOUR;
    for (int group : {9990, 9991, 9995, 9996, 9994}) player.sites[group] = 1;
    player.sites[9993] = player.sites[9992] = 0;

    // One builder is at work, so are a hall and the college.
    Building& rising = *player.at(20);
    // The farm on site 20, built above, is an hour's work: begun 20 minutes ago and done in 40.
    // The worker gets the same end as the building, so both finish together.
    rising.status = Building::Rising;
    rising.canAskForHelp = true;
    rising.beginUpgradeTime = now() - 1'200'000;
    rising.endUpgradeTime = now() + 2'400'000;
    player.startWork(rising, rising.endUpgradeTime);
    // The second builder is hired for a day, well beyond the 40 minutes the farm still needs.
    player.workers[2].exceedTime = now() + DAY;
    Building& hall = *player.at(5);
    hall.status = Building::Working;
    // The stable on site 5 has a job of 25 minutes, 10 of them gone, for 60 of 42400003.
    hall.job = {now() - 600'000, now() + 900'000, 42400003, 60};
    Building& college = *player.at(7);
    college.status = Building::Working;
    college.canAskForHelp = true;
    // Of 54 minutes 10 are gone. The job is for 700100, which the research below already holds at
    // 3.
    college.job = {now() - 600'000, now() + 2'640'000, 700100, 1};

    player.army = {
        {42300001, 1200}, {42300003, 900}, {42400002, 700}, {42400003, 350}, {42500002, 800}, {42600001, 150}};
    player.traps = {{41600001, 400}, {41600002, 250}};
    player.wounded = {{42300003, 85}, {42400002, 30}};
    player.heros = {
        {70007, {.level = 12, .status = 1}}, {70019, {.level = 15}}, {70025, {.level = 6}}, {70037, {.level = 9}}};
    player.research = {{700100, 3}, {700200, 4}, {700300, 2}};
    player.tools = {{200001, 2}, {200002, 1}, {200007, 60}, {200009, 4}, {200021, 1}, {200027, 1}, {200028, 2},
        {200031, 3}, {200033, 5}, {200061, 12}, {200062, 4}, {200100, 1}, {200200, 9}, {200201, 40}, {200202, 2},
        {200203, 15}, {200204, 6}, {200206, 4}, {200208, 3}, {200216, 2}, {200220, 3}, {200300, 6}, {200301, 2},
        {200320, 3}, {200330, 8}, {200331, 1}, {200350, 3}, {200370, 1}, {200380, 4}, {200409, 1}, {200414, 1},
        {200561, 2}, {200802, 3}, {200803, 3}, {200804, 2}, {200967, 12}, {200973, 8}, {200979, 5}, {201040, 6},
        {201082, 2}, {201150, 25}, {201208, 4}, {201270, 13}, {201278, 25}, {201281, 12}};
    outfit(player);
    player.defenseValue = player.maxDefense();
    if (uid.ends_with("fire")) {  // he has just lost a battle
        // A fifth is taken off in whole numbers, so 1000 would become 800. It has to follow the
        // line that fills the defence. The fire began 10 minutes ago and lasts 25 more.
        player.defenseValue -= player.maxDefense() / 5;
        player.burningBeginTime = now() - 600'000;
        player.burningEndTime = now() + 1'500'000;
    }
    enrol(player);
    // A uid ending in "lead" gets the great alliance; the rest, "7fire" among them, join alliance
    // 11 with role 4, as members for 20 days.
    if (uid.ends_with("lead")) leadGreatAlliance(player);
    else realm().alliances[11].members[uid] = {.role = 4, .joinTime = now() - 20 * DAY};
    // Goes through countQuest like real deeds, so quests above his castle's level are left out. It
    // may push new points, which is why the pushes are cleared after these four.
    countQuest(player, Quest::Food, 25'000);
    countQuest(player, Quest::Wood, 25'000);
    countQuest(player, Quest::Iron, 5'000);
    countQuest(player, Quest::Collect, 18);
    player.pushes.clear();  // he isn't there yet
    // Missions below his castle's level count as done, so showMissions doesn't offer them and the
    // ones that follow them are open. With castle 12 it chooses from levels 12 and 13.
    Counts done;
    for (auto& task : config::taskConfig)
        if (task.lv < player.castleLevel()) done[task.code] = 1;
    missionsDone(player) = done;
    loginDays(player) = 7;  // the eighth brings the best gift
    showMissions(player);
    // The same counts that Player::did adds to, under the keys deedKey makes, so later deeds go on
    // from here.
    deedsOf(player) = {{"6", 2'400'000}, {"11", 46}, {"16", 9}, {"101", 4870}, {"102", 64}};
    // The grades already claimed, under the key honours.cpp reads: 9003 has three behind it, so
    // its next grade is the one at index 3.
    player.more.set("honours", {{"9000", 1}, {"9001", 1}, {"9002", 1}, {"9003", 3}, {"9006", 1}, {"9008", 2}});
    return player;
}

// The alliance that has his application; 0 for none.
static int askedBy(const std::string& uid) {
    // The first alliance found is the answer, even if he has applied to several.
    for (auto& [id, alliance] : realm().alliances)
        if (hasAsked(alliance, uid)) return id;
    return 0;
}

// Takes the player unguarded by const because reading may change him: dailyRecord and goblinsOf
// start a new day when the old one is over.
static Value record(Player& player) {
    Value record = firstRecord(player);
    // What areas keep under the record's own keys, as it changes.
    for (auto* key : {"guideID", "guideChapter", "userflag", "image", "head", "lordActiveSkill", "heroRecruitInfo",
             "heroAppoint", "appointData", "killMonsterMaxLv", "passExploreMax", "messageNotification", "setting",
             "language", "isReceiveMarkScoreReward", "battleField", "sid"})
        if (Value kept = player.more[key]) record = record.with(key, kept);
    // Null without an alliance. Then guildId and guildRole go out as 0, while joinGuildTime and
    // guildInfo are left out.
    const Alliance* guild = allianceOf(player.uid);
    // The single values. levelReward becomes an empty list when nothing is kept, so the client
    // gets a list either way.
    record = join(join(record, markRecord(player)),
        {{"uid", player.uid}, {"name", player.name}, {"x", player.x}, {"y", player.y},
            {"firstLoadTime", player.firstLoadTime}, {"steel", player.steel}, {"stone", player.stone},
            {"ball", player.ball}, {"manual", player.energy}, {"manualLastRefreshTime", player.energyTime},
            {"vipLevel", player.vipLevel}, {"vipPoints", player.vipPoints}, {"vipEndTime", player.vipEndTime},
            {"levelReward", player.more["levelReward"] ? player.more["levelReward"] : Value::list({})},
            {"unreadMailNum", unreadMails(player)}, {"refineInfo", {{"refineNum", washes(player)}}},
            {"equipSetEveryDayGift", hasSetGift(player)}, {"usingGoods", toValue(player.usingGoods)},
            {"guildId", guild ? guild->id : 0}, {"christmasSocksIsOpen", int(isChristmas())},
            {"militaryInformation", incomingMarches(player)},
            {"guildRole", guild ? guild->members.at(player.uid).role : 0}, {"askForGuildId", askedBy(player.uid)}});
    if (guild) record = record.with("joinGuildTime", guild->members.at(player.uid).joinTime);
    // The larger parts: army, city, missions, tools and heroes. missionList leaves the chapter's
    // missions out; capitalInfo tells of those.
    record = join(record,
        {{"army", toValue(player.army)}, {"traps", toValue(player.traps)}, {"buildings", player.buildingsRecord()},
            {"workers", player.workersRecord()}, {"showMissions", missionList(player)},
            {"recommendMissions", mainMission(player)}, {"capitalInfo", chapterInfo(player)},
            {"dailyEvents", dailyRecord(player)}, {"achievements", honours(player)}, {"tools", player.toolList()},
            {"collegeBuff", toValue(player.research)}, {"wishTimes", toValue(wishesOf(player))},
            {"heros", player.herosRecord()}, {"maxAction", BASE_MARCHES}, {"unlockPositions", toValue(player.sites)},
            {"timeReward", toValue(shipGiftOf(player))}, {"goblin", toValue(goblinsOf(player))}});
    record = join(record, donationRecord(player))
                 .with("actionList", alliedMarchList(player))
                 .with("football", cupRecord(player));
    record = join(join(record, treasureRecord(player)), shopRecord(player));
    if (guild) record = record.with("guildInfo", guild->record());
    // talentRecord brings the talents, the points left and totalBuff, reckoned from the buffs he
    // has now.
    record = join(join(join(record, player.talentRecord()), player.hospital()), wallRecord(player));
    return join(record, join(player.stocks(), player.figures()));
}

// The whole record is built for one key: "army" as typeName gives back just the army. Chat,
// benefits and events are joined at login, not here.
static const Message info("GET_PLAYER_INFO", [](Player& player, const Value& content) -> Value {
    const std::string part = content["typeName"].text();
    const Value value = record(player)[part];
    // A key without a value is refused, so the client gets an error instead of an empty part.
    demand(bool(value), fmt::format("Nothing is known of \"{}\"", part));
    return {{part, value}};
});

static const Message login("User_Login", [](Player& player, const Value& content) -> Value {
    enrol(player);  // his alliance counts his power
    keepLogins(player, content);
    growEnergy(player);
    makeMaterials(player);
    feedArmy(player);
    refreshOffers(player);
    refreshWishes(player);
    welcome(player);
    isEntering(player) = true;
    // Called ahead of the reply, so that whatever it may change in the player is already there
    // when the record is built.
    const Value doubled = doublePackages(player);
    return {
        {"player", join(join(record(player), chatRecord(player)), join(benefitsRecord(player), eventsRecord(player)))},
        {"isOpenSubReward", 0}, {"tempStatuaryCount", 1}, {"aidMinLevel", 0}, {"aidMaxLevel", 0}, {"gdpr", 0},
        {"tempPackage", doubled}, {"packagesToday", packagesToday(player)}, {"tempSubCard", Value::map({})}};
});

}  // namespace server
