/*
 * Holds the kingdoms of one world and says which of them is at hand; code that asks for realm()
 * gets that one. The first always exists, the far ones are founded when they are first entered, so
 * a number has to be checked before enterKingdom is called. Abroad enters another kingdom for a
 * limited scope, and Sight uses it to answer a message from the kingdom the player looks at.
 * Emigrating changes a player's kingdom for good.
 */
#include "server/kingdom/kingdoms.h"

#include "model/goods.h"
#include "server/alliance/alliance.h"
#include "server/field/field.h"
#include "server/kingdom/court.h"
#include "server/kingdom/strongholds.h"
#include "server/mail/mail.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tables/realm.h"

namespace server {

namespace {
struct Kingdom {
    const char *name, *king;  // as long as nobody has changed them
    int face, state, flag;
};
constexpr int OPEN = 1;  // a state; the others are closed to strangers
// A kingdom's number is its place here plus one. The flag is a place in the list of flags, not a
// code.
constexpr Kingdom KINGDOMS[] = {
    {"Fernholt", "Leonor", 10002, OPEN, 5},
    {"Westmark", "Aldous", 10003, OPEN, 3},
    {"Ravensea", "Brunhild", 10002, 3, 8},
    {"Highmoor", "", 0, 4, 12},
    {"Saltholm", "Cedric", 10001, 2, 17},
    {"Goldwold", "Mirela", 10002, 4, 21},
    {"Thornby", "Odo", 10009, 3, 30},
    {"Larkfell", "Sunniva", 10002, 2, 40},
    {"Ostwyn", "Hakon", 10008, 4, 52},
};
constexpr Refusal CLOSED{4300034}, LEADS{6547001}, NO_ROOM{108732};

Realm* atHand = nullptr;  // the first
}  // namespace

Realm& firstKingdom() {
    static Realm first;
    return first;
}
Kingdoms& farKingdoms() {
    static Kingdoms far;
    return far;
}
std::vector<Realm*> allKingdoms() {
    std::vector<Realm*> all = {&firstKingdom()};
    for (auto& [number, realm] : farKingdoms()) all.push_back(&realm);
    return all;
}
Realm& realm() { return atHand ? *atHand : firstKingdom(); }

void foundWorld() {
    // The kingdom at hand may be one of those cleared, so the first must be entered before realm()
    // is used again.
    farKingdoms().clear();
    enterKingdom(1);
    realm() = {};
    realm() = freshRealm();
}

void enterKingdom(int64_t number) {
    if (number == 1) return void(atHand = &firstKingdom());
    auto [place, isNew] = farKingdoms().try_emplace(int(number));
    atHand = &place->second;
    if (!isNew) return;
    // Has to be set before freshRealm runs, which finds this kingdom at hand.
    atHand->kingdom = int(number);  // its land goes by it
    *atHand = freshRealm();
    ageLike(firstKingdom());
}

void mendKingdoms() {
    // With nine kingdoms in the table, numbers 2 to 9 stay. The first is kept outside this map.
    std::erase_if(farKingdoms(), [](auto& each) { return each.first < 2 || each.first > int(std::size(KINGDOMS)); });
    firstKingdom().kingdom = 1;
    for (auto& [number, realm] : farKingdoms()) realm.kingdom = number;
    for (Realm* kingdom : allKingdoms())  // who looked for room once left a lord without a name
        std::erase_if(kingdom->lords, [](auto& each) { return each.second.uid.empty(); });
}

std::pair<std::string, int> firstKing(int kingdom) { return {KINGDOMS[kingdom - 1].king, KINGDOMS[kingdom - 1].face}; }

static bool isOpen(int64_t number) {
    // The range is tested first, as the number may come straight from a message.
    return number >= 1 && number <= int64_t(std::size(KINGDOMS)) && KINGDOMS[number - 1].state == OPEN;
}

bool livesHere(const Player& player) { return kingdomOf(player) == realm().kingdom; }

// Other kingdoms have x and y swapped: for (300, 500) they look near (500, 300).
std::pair<int, int> roomFor(int x, int y) { return realm().kingdom == 1 ? castleRoomNear(x, y) : castleRoomNear(y, x); }

// The first digit gives way to the kingdom's number: in kingdom 2, 1000311 becomes 2000311.
std::string resident(std::string_view uid) { return fmt::format("{}{}", realm().kingdom, uid.substr(1)); }

int64_t homeOf(std::string_view uid) {
    for (const Realm* each : allKingdoms())
        if (each->lords.contains(uid)) return each->kingdom;
    constexpr std::string_view BY_PLACE = "lord";
    // For a lord no kingdom knows yet, the number in his uid tells: below PLACES it is kingdom 1,
    // the next PLACES are kingdom 2. If that one isn't open, the kingdom at hand is taken.
    const int64_t number = uid.starts_with(BY_PLACE) ? toNumber(uid.substr(BY_PLACE.size())) / PLACES + 1 : 0;
    return isOpen(number) ? number : realm().kingdom;
}

Abroad::Abroad(int64_t number) {
    if (number == home || !number) return;
    // Must come before entering, which would found a kingdom for whatever number it is given. A
    // closed one may be visited once it has been founded.
    demand(isOpen(number) || farKingdoms().contains(int(number)), CLOSED);
    enterKingdom(number);
}

Sight::Sight(std::string_view name, Answer answer)
    : Message(name, [answer = std::move(answer)](Player& player, const Value& content) {
          const int64_t shown = content["toSid"].num();
          // 0 means to stay where he is.
          const Abroad there(shown == FIELD_SID ? 0 : shown);
          return answer(player, content);
      }) {}

Value kingdomRecord(int64_t number) {
    const Kingdom& kingdom = KINGDOMS[number - 1];
    const int flag = std::next(config::tempCountryFlagList.begin(), kingdom.flag)->code;
    const Value record{{"sid", number}, {"kindomName", kingdom.name}, {"kingName", kingdom.king}, {"url", "local"},
        {"state", kingdom.state}, {"flagId", flag}};
    // A kingdom not yet founded is shown from the table alone; going there would found it.
    if (number > 1 && !farKingdoms().contains(int(number))) return record;
    const Abroad there(number);
    return join(record, courtRecord());
}

static const Message list("getAllServers", [](Player&, const Value& content) -> Value {
    std::vector<Value> list;
    for (int64_t number = 1; number <= int64_t(std::size(KINGDOMS)); ++number)
        if (content["sid"].num(number) == number) list.push_back(kingdomRecord(number));
    return {{"servers", Value::list(list)}};
});

// He leaves behind what belongs to the old one: his alliance, his offices, what he held or had marked there.
static const Message emigrate("CS_SERVERS_MIGRATION", [](Player& player, const Value& content) -> Value {
    const int64_t kingdom = content["sid"].num();
    const int x = int(content["toPosX"].num()), y = int(content["toPosY"].num());
    demand(kingdom != kingdomOf(player), "He lives there");
    Alliance* alliance = allianceOf(player.uid);
    demand(!alliance || roleOf(*alliance, player.uid) != 1, LEADS);
    {
        // A look at the new kingdom within this block only. What could stop him there is asked
        // before he pays.
        const Abroad there(kingdom);
        demand(cityFits(player, x, y), NO_ROOM);
    }
    player.payTool(goods::kingdomMigration);

    // From here to the extract the old kingdom must still be at hand, since alliances, court and
    // lords are looked up in it.
    bringAllHome(player);
    if (alliance) leave(*alliance, player.uid);
    for (auto& [id, each] : realm().alliances) forgetRequest(each, player.uid);
    for (Value mail : player.more["mails"])  // their invitations can't be followed any more
        if (mail["guildMailType"].num() == int(AllianceMail::Invitation)) changeMail(player, mail.with("isHead", true));
    resign(player.uid);
    giveUp(player.uid);
    marksOf(player).clear();
    // The campaign starts empty, but its ids go on from the last one.
    campaignOf(player) = {.lastId = campaignOf(player).lastId};

    // The record is taken out of the old kingdom before realm() means the new one, and is moved
    // over whole.
    auto lord = realm().lords.extract(player.uid);
    enterKingdom(kingdomOf(player) = kingdom);
    realm().lords.insert(std::move(lord));
    // Comes last, as the place he chose lies in the kingdom just entered.
    moveCity(player, x, y);
    return Value::map({});
});

}  // namespace server
