// The king and his court: officials, gifts, taxes, the kingdom's name and flag.
#include "server/kingdom/court.h"

#include "model/buff.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/message.h"
#include "server/realm.h"
#include "server/setting/account.h"
#include "server/world/land.h"
#include "tables/bonuses.h"
#include "tables/goods.h"
#include "tables/realm.h"
#include "tables/text.h"

namespace server {

namespace {
constexpr Refusal NOT_KING{-2226};
enum Words { King = 110217, KingGave = 110126 };
// Texts of what a post brings
enum Effect { Construction = 110221, Research, Training, Attack, Defence, Output, Gathering, Marching };

struct Post {
    int code;  // its name
    std::map<int, int> buffs;
    int tax;  // of the crown's income, in percent
};
// The order counts: a post's place here gives the number that officeOf and the client's records
// use. 110201 is at place 0, so officeOf says 2 and its record has index 1.
const Post POSTS[] = {
    {110201, {{Construction, 10}, {Research, 10}}, 5},
    {110202, {{Attack, 10}, {Marching, 5}}, 5},
    {110203, {{Output, 15}}, 5},
    {110204, {{Gathering, 15}, {Output, 5}}, 5},
    {110205, {{Construction, 15}}, 4},
    {110206, {{Research, 15}}, 4},
    {110207, {{Marching, 15}}, 4},
    {110208, {{Training, 15}}, 4},
    {110209, {{Output, -10}}, 0},
    {110210, {{Research, -15}}, 0},
    {110211, {{Attack, -10}}, 0},
    {110212, {{Output, -5}, {Gathering, -10}}, 0},
    {110213, {{Gathering, -15}}, 0},
    {110214, {{Marching, -10}}, 0},
    {110215, {{Defence, -10}}, 0},
    {110216, {{Attack, -5}, {Defence, -5}, {Training, -10}}, 0},
};
const std::map<int, int> KING_BUFFS = {{Construction, 10}, {Attack, 10}, {Output, 10}};
constexpr int KING_TAX = 40, HIGHEST_TAX = 20;
constexpr std::pair<int, size_t> GIFTS[] = {{200821, 20}, {200822, 10}, {200823, 3}};  // items, how many a week has

struct Reign {
    std::string uid;
    int64_t begin = 0;
    FIELDS(uid, begin)
};

// One for each kingdom. A last reign with an empty uid means a free throne; king() then gives an
// empty string, the same as when there are no reigns at all.
struct Court {
    std::vector<Reign> reigns = {};  // the last is the king's own
    int forgotten = 0;               // before those
    std::string name = {};           // of the kingdom
    int flag = 0;
    std::map<int, std::string> posts = {};               // who holds them
    std::map<int, std::vector<std::string>> gifts = {};  // names of those who got them
    int rate = 8, tomorrow = 8;                          // taxes, in percent
    int64_t day = 0, paidTime = 0;
    FIELDS(reigns, forgotten, name, flag, posts, gifts, rate, tomorrow, day, paidTime)

    std::string king() const { return reigns.empty() ? "" : reigns.back().uid; }
};
}  // namespace

// The oldest reign comes first, since the last one is the king's: here 1000500, crowned a week
// ago. Half an hour of taxes is already waiting, 60 * 8 * 30 = 14400 food at the starting rate of
// 8.
static Court firstCourt(const Realm&, std::string_view) {
    return {.reigns = {{resident("1000311"), now() - 21 * DAY}, {resident("1000901"), now() - 14 * DAY},
                {resident("1000500"), now() - 7 * DAY}},
        .posts = {{110201, resident("1000501")}, {110202, resident("1000503")}, {110206, resident("1000311")},
            {110213, resident("1000905")}},
        .gifts = {{200821, {"Yrsa", "Ferran"}}, {200823, {"Cosimo"}}},
        .day = today(),
        .paidTime = now() - 30 * MINUTE};
}

// Nothing runs at midnight: the court catches up when it is next asked for. A new day brings in
// the rate set for tomorrow, a new week empties the lists of gifts. The reference belongs to the
// kingdom at hand at the time of the call, and stays with it if another is entered later.
static Court& court() {
    static const Part<Court, Realm> courtOf("court", firstCourt);
    Court& court = courtOf(realm());
    // exchange writes today and hands back the day last seen, which both checks below compare
    // with.
    const int64_t before = std::exchange(court.day, today());
    if (before != court.day) court.rate = court.tomorrow;
    if (day::week(day::midnight(before)) != day::week(now())) court.gifts.clear();
    return court;
}

std::string kingUid() { return court().king(); }

// A king who wins again keeps his officials, the name and the gift lists, but a further reign is
// still written down. Anybody else, and nobody too, begins without them; flag and tax rates stay
// as they were.
void crown(const std::string& uid) {
    Court& court = server::court();
    if (court.king() != uid) court.posts.clear(), court.name.clear(), court.gifts.clear();
    constexpr size_t REMEMBERED = 20;
    // A free throne is only a mark at the end of the list. It goes when the next reign begins, so
    // it never shows among the past kings.
    if (court.king().empty() && !court.reigns.empty()) court.reigns.pop_back();
    court.reigns.push_back({uid, now()});
    // The 21st reign pushes out the oldest, and forgotten grows by one so that the numbers of the
    // others don't shift.
    if (court.reigns.size() > REMEMBERED) court.reigns.erase(court.reigns.begin()), ++court.forgotten;
}

// Does nothing for a lord without post or crown. If the king goes, crown("") also clears everybody
// else's posts.
void resign(const std::string& uid) {
    Court& court = server::court();
    std::erase_if(court.posts, [&](auto& post) { return post.second == uid; });
    if (court.king() == uid) crown("");
}

// Points into POSTS, so that officeOf can count the place from it; null if he holds no post. One
// post is enough to look for, as appoint gives nobody a second.
static const Post* postOf(const Court& court, const std::string& uid) {
    auto post = std::ranges::find_if(POSTS, [&](auto& each) {
        auto seat = court.posts.find(each.code);
        return seat != court.posts.end() && seat->second == uid;
    });
    return post == std::end(POSTS) ? nullptr : post;
}

int officeOf(const std::string& uid) {
    const Court& court = server::court();
    const Post* post = postOf(court, uid);
    // The king is 1 and the first post 2, hence the 2 added to a place that starts at 0.
    return court.king() == uid ? 1 : post ? int(post - POSTS) + 2 : 0;
}

Buffs officeBuffs(const std::string& uid) {
    // POSTS names its effects by their texts, the rules by buff codes. Each Effect needs an entry
    // here, because at() throws for one that has none.
    static const std::map<int, int> CODES = {{Construction, buff::buildingSpeed}, {Research, buff::researchSpeed},
        {Training, buff::trainingSpeed}, {Attack, buff::troopAttack}, {Defence, buff::troopDefence},
        {Output, buff::resourceOutput}, {Gathering, buff::gatheringSpeed}, {Marching, buff::marchSpeed}};
    const Court& court = server::court();
    const Post* post = postOf(court, uid);
    // A king has no post: appoint refuses him one, and crown clears the posts when the king
    // changes. So it doesn't matter which of the two is asked first.
    const std::map<int, int>* held = post ? &post->buffs : court.king() == uid ? &KING_BUFFS : nullptr;
    Buffs buffs;
    if (held)
        for (auto& [words, percent] : *held) buffs[CODES.at(words)] = percent / 100.0;
    return buffs;
}

// Where no lord is found, as for a vacant post, the record keeps the same keys with blanks and
// image -1.
static Value holder(const std::string& uid) {
    const auto lord = findLord(uid);
    if (!lord) return {{"uid", ""}, {"name", ""}, {"image", -1}, {"head", ""}, {"guildName", ""}};
    const Alliance* alliance = allianceOf(uid);
    return {{"uid", uid}, {"name", lord->name}, {"image", lord->image}, {"head", lord->head},
        {"guildName", alliance ? alliance->name : ""}};
}

static Value signedValues(const std::map<int, int>& buffs) {
    std::map<int, std::string> texts;
    // The sign is always written: 10 becomes "+10" and -5 becomes "-5".
    for (auto& [buff, value] : buffs) texts[buff] = fmt::format("{:+}", value);
    return toValue(texts);
}

static Value kingRecord(const Court& court) {
    const Value record =
        join(holder(court.king()), {{"code", int(King)}, {"buff", signedValues(KING_BUFFS)}, {"tax", KING_TAX}});
    return court.name.empty() ? record : record.with("kingdomName", court.name);
}

static Value postRecords(const Court& court) {
    std::vector<Value> list;
    for (auto& post : POSTS) {
        auto held = court.posts.find(post.code);
        // The index is taken before the record is added, so the first post gets 1.
        list.push_back(join(holder(held == court.posts.end() ? "" : held->second),
            {{"index", int(list.size()) + 1}, {"code", post.code}, {"buff", signedValues(post.buffs)},
                {"tax", post.tax}}));
    }
    return Value::list(list);
}

static const Sight officials("CS_PALACE_OFFICIAL", [](Player&, const Value&) -> Value {
    const Court& court = server::court();
    return {{"king", kingRecord(court)}, {"roles", postRecords(court)}};
});

static const Message pastKings("CS_PALACE_HALLFAME", [](Player&, const Value&) -> Value {
    std::vector<Value> list;
    // This has to be a copy: the pop below would otherwise dethrone the king.
    Court court = server::court();
    if (!court.reigns.empty()) court.reigns.pop_back();  // the king's own
    for (auto& reign : court.reigns) {
        const Abroad there(homeOf(reign.uid));  // he may have moved away
        // A lord who can't be found gets a record with blank names, not none at all, as the
        // numbers are counted from the length of the list. With 3 forgotten, the second record is
        // 3 + 1 + 1 = 5.
        const Lord king = findLord(reign.uid).value_or(Lord{});
        list.push_back({{"kingId", reign.uid}, {"kingName", king.name}, {"image", king.image}, {"head", king.head},
            {"kingTime", reign.begin}, {"guildShortName", shortNameOf(reign.uid)},
            {"number", court.forgotten + int(list.size()) + 1}});
    }
    return {{"historyKings", Value::list(list)}};
});

// --- What only the king may do

static Court& courtOf(const Player& player) {
    Court& court = server::court();
    // The orders below that change the court get it from here, so a new one should too. It is the
    // court of the kingdom at hand.
    demand(court.king() == player.uid, NOT_KING);
    return court;
}

static const Message appoint("CS_OFFICIAL_APPOINT", [](Player& player, const Value& content) -> Value {
    constexpr Refusal NO_OFFICE{110151};
    Court& court = courtOf(player);
    const std::string uid = content["roleUid"].text();
    const int code = int(content["roleId"].num());
    demand(std::ranges::find(POSTS, code, &Post::code) != std::end(POSTS) && findLord(uid), "There is no such post");
    const bool hasOffice = std::ranges::any_of(court.posts, [&](auto& post) { return post.second == uid; });
    // The post must be vacant and the lord without one, so to move an official the king dismisses
    // him first. He can't appoint himself.
    demand(!court.posts.contains(code) && !hasOffice && uid != player.uid, NO_OFFICE);
    court.posts[code] = uid;
    return Value::map({});
});

static const Message dismiss("CS_OFFICIAL_REMOVE", [](Player& player, const Value& content) -> Value {
    Court& court = courtOf(player);
    // erase gives the number of posts removed; 0 means it was vacant, and the order is refused.
    demand(court.posts.erase(int(content["roleId"].num())), "Nobody holds that post");
    return Value::map({});
});

static const Message rename("CS_OFFICIAL_RENAME", [](Player& player, const Value& content) -> Value {
    constexpr size_t LONGEST = 60;
    Court& court = courtOf(player);
    const std::string name = content["newName"].text();
    // size() counts bytes, not letters: 60 plain Latin letters fit, but only 20 that take three
    // bytes each.
    demand(!name.empty() && name.size() <= LONGEST, "A kingdom needs a name");
    court.name = name;
    return {{"name", name}};
});

static const Message reflag("CS_OFFICIAL_REFLAG", [](Player& player, const Value& content) -> Value {
    Court& court = courtOf(player);
    court.flag = int(content["code"].num());
    demand(config::tempCountryFlagList.find(court.flag), "There is no such flag");
    return Value::map({});
});

// Any lord may do this for his own castle; it leaves the kingdom's flag alone. The picture is kept
// both in the lord's record and with the player, so the two must be set together.
static const Message ownFlag("CS_UPDATE_FLAG", [](Player& player, const Value& content) -> Value {
    auto* flag = config::tempCountryFlagList.find(int(content["code"].num()));
    demand(flag, "There is no such flag");
    realm().lords[player.uid].userflag = flag->flagpic;
    flagOf(player) = flag->flagpic;
    player.push(Push::mapObject, {{"objectInfo", {{"x", player.x}, {"y", player.y}, {"type", int(MapObject::castle)},
                                                     {"userflag", flag->flagpic}}}});
    return {{"userflag", flag->flagpic}};
});

// --- Gifts

static const Message gifts("CS_OFFICIAL_GIFT", [](Player&, const Value&) -> Value {
    Court& court = server::court();
    std::map<int, std::vector<Value>> state;
    // Asking with [] makes an empty list for a gift nobody has had yet, so each kind in GIFTS is
    // shown with its names and its number for the week.
    for (auto& [item, most] : GIFTS) state[item] = {toValue(court.gifts[item]), int(most)};
    return {{"gifts", toValue(state)}};
});

static const Message award("CS_OFFICIAL_AWARD", [](Player& player, const Value& content) -> Value {
    Court& court = courtOf(player);
    const int item = int(content["code"].num());
    const auto lord = findLord(content["toUid"].text());
    auto* gift = std::ranges::find(GIFTS, item, &std::pair<int, size_t>::first);
    // This comes before the list is asked for, as court.gifts[item] would make an entry for an
    // item that is no gift.
    demand(gift != std::end(GIFTS) && lord, "There is no such gift");
    auto& given = court.gifts[item];
    // Of 200823 there are 3, so with three names on the list a fourth lord is refused until the
    // week changes.
    demand(given.size() < gift->second, NONE_LEFT);
    // The list holds names, so it is the name that is looked up. It is the list of this item
    // alone: a lord may still get a gift of another kind.
    demand(lord->uid != player.uid && !std::ranges::count(given, lord->name), HAD_HIS);
    given.push_back(lord->name);
    // A resident who isn't a player takes up a place on the list but is sent nothing.
    if (lord->isPlayer)
        present(lord->uid, item, text(KingGave, player.name, lord->name, text(config::tempGoods[item].name)));
    return Value::map({});
});

// --- Taxes

// What has come in since the king last shared it out.
static Costs income(const Court& court) {
    constexpr int64_t A_MINUTE = 60;  // a percent brings so much food
    // Whole minutes count, up to those of a day, after which nothing more gathers. An hour at rate
    // 8 brings 60 * 8 * 60 = 28800 food and wood, 7200 iron and 1800 silver. Today's rate is used
    // for all of the time, even if part of it lies before a change.
    const int64_t sum = A_MINUTE * court.rate * std::min((now() - court.paidTime) / MINUTE, DAY / MINUTE);
    return {.food = sum, .wood = sum, .iron = sum / 4, .silver = sum / 16};
}

static const Message taxes("CS_KING_GET_TAX", [](Player& player, const Value&) -> Value {
    const Court& court = courtOf(player);
    const Costs sum = income(court);
    // The revenue shown is the whole sum, not the king's part of it.
    return {{"king", kingRecord(court)}, {"roles", postRecords(court)},
        {"revenue", {{"rate", court.rate}, {"tax_max", HIGHEST_TAX}, {"tomorrow_rate", court.tomorrow},
                        {"food", sum.food}, {"wood", sum.wood}, {"iron", sum.iron}, {"silver", sum.silver}}}};
});

static const Message setRate("CS_KING_MODIFY_REVENUE_RATE", [](Player& player, const Value& content) -> Value {
    Court& court = courtOf(player);
    const int64_t rate = content["rate"].num();
    demand(rate >= 1 && rate <= HIGHEST_TAX, "There is no such rate");
    // Today's rate stays; court() takes over the new one on its first call of another day.
    court.tomorrow = int(rate);
    return Value::map({});
});

static const Message share("CS_KING_REWARD_REVENUE", [](Player& player, const Value&) -> Value {
    Court& court = courtOf(player);
    const Costs sum = income(court);
    // Before a full minute has passed the sum is 0 and there is nothing to share.
    demand(sum.food > 0, Refusal::NotYet);
    // Multiplied before it is divided, so just the last fraction is lost: of 28800 food the king
    // gets 11520.
    auto own = [](int64_t amount) { return amount * KING_TAX / 100; };
    player.gain({.food = own(sum.food), .wood = own(sum.wood), .iron = own(sum.iron), .silver = own(sum.silver)});
    // The time starts anew only after the sum was taken. What is left of a begun minute is
    // dropped.
    court.paidTime = now();
    player.push(Push::stocks, {{"resource", player.stocks()}});
    return Value::map({});
});

// kingdomRecord joins this to what its table says, so the keys must be spelled as they are there.
// Name and flag are left out while nobody has set them; the king's name is always given, empty if
// the throne is free.
Value courtRecord() {
    const Court& court = server::court();
    Value record{{"kingName", findLord(court.king()).value_or(Lord{}).name}};
    if (!court.name.empty()) record = record.with("kindomName", court.name);
    return court.flag ? record.with("flagId", court.flag) : record;
}

}  // namespace server
