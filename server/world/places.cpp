// Places of the world map: who lives there, marks on them, moving the city to one.
#include "model/goods.h"
#include "server/equip/equip.h"
#include "server/field/field.h"
#include "server/kingdom/kingdoms.h"
#include "server/message.h"
#include "tables/goods.h"
#include "tables/text.h"

namespace server {

// Answers the client's messages about places on the world map: the details of a lord, the marks
// that the player keeps, and moving his city. Saving and deleting a mark both go through eraseMark
// and answer with the whole list from markRecord. Both kinds of move share one function and differ
// in the item that pays. Saving and moving test the tile first and change the player only after
// that.
static const Message lordInfo("Lord_Info", [](Player& player, const Value& content) -> Value {
    const std::string uid = content["otherUid"].text();
    const Abroad there(homeOf(uid));
    const auto lord = findLord(uid);
    demand(lord.has_value(), fmt::format("There is no lord {}", uid));
    const Alliance* alliance = allianceOf(uid);
    // These numbers are not stored but drawn from his tile and a question number that differs for
    // each deed. The bound grows with his level: for won attacks at level 10 it is 6 * 10 = 60.
    auto deeds = [&](int question, int most) {
        return int(chance(lord->x, lord->y, question, uint32_t(most * lord->level)));
    };
    return {{"uid", uid}, {"name", lord->name}, {"image", lord->image}, {"head", lord->head},
        {"guildId", alliance ? alliance->id : 0}, {"guildShortName", alliance ? alliance->shortName : ""},
        {"sid", realm().kingdom}, {"lv", lord->level}, {"force", lord->force}, {"killingNum", lord->killingNum},
        {"completedAchievementsDegree", std::min(100, lord->level * 3)}, {"medalNum", lord->level / 2},
        {"attackCityWinNum", deeds(23, 6)}, {"attackCityLoseNum", deeds(24, 3)}, {"defenseCityWinNum", deeds(25, 4)},
        {"defenseCityLoseNum", deeds(26, 3)}, {"scoutNum", deeds(27, 9)}, {"lossArmyNum", deeds(28, 3000)},
        {"treatArmyNum", deeds(29, 2000)}, {"isShowEquip", 1}, {"equips", wornBy(player, *lord)}};
});

// A mark whose uid belongs to no known lord keeps the coordinates from the table.
std::vector<Value> firstMarks(const Player& player, std::string_view key) {
    auto marks = asAtFirst<std::vector<Value>>(player, key);
    for (Value& mark : marks)  // lords have settled where the land let them
        if (const auto lord = findLord(mark["uid"].text())) mark = mark.with("x", lord->x).with("y", lord->y);
    return marks;
}

// Takes away whatever marks lie on the tile, and does nothing if there are none.
static void eraseMark(Player& player, int64_t x, int64_t y) {
    std::erase_if(marksOf(player), [x, y](auto& mark) { return mark["x"].num() == x && mark["y"].num() == y; });
}

// Those that came with the world bear a text's number.
Value markRecord(const Player& player) {
    // A copy, so that the stored marks keep the number and only the answer carries the text.
    std::vector<Value> marks = marksOf(player);
    for (Value& mark : marks)
        if (mark["name"].kind() == Value::Kind::Whole) mark = mark.with("name", text(int(mark["name"].num())));
    return {{"collectionCoordinates", Value::list(marks)}};
}

static const Message saveLocation("World_Save_Location", [](Player& player, const Value& content) -> Value {
    const int x = int(content["x"].num()), y = int(content["y"].num());
    const std::string name = content["name"].text();
    // The length is in bytes, so a name in letters outside ASCII reaches 80 sooner.
    demand(isTile(x, y) && !name.empty() && name.size() <= 80, "A mark needs a tile and a name");
    // The mark keeps what stood there when it was saved; an empty tile gives the defaults of
    // MapObject.
    const MapObject there = objectAt(player, x, y).value_or(MapObject{});
    // Erasing first makes saving on a marked tile replace the old mark, so a tile does not get
    // two.
    eraseMark(player, x, y);
    auto& marks = marksOf(player);
    // The newest mark comes first.
    marks.insert(marks.begin(),
        {{"x", x}, {"y", y}, {"name", name}, {"type", content["type"]}, {"id", there.type}, {"status", there.code},
            {"lv", there.lv}, {"uname", there.name}, {"guildShortName", there.guildShortName}});
    return markRecord(player);
});

static const Message deleteLocation("World_Delete_Location", [](Player& player, const Value& content) -> Value {
    eraseMark(player, content["x"].num(), content["y"].num());
    return markRecord(player);
});

// With an item, or with gold for one.
static Value move(Player& player, const Value& content, int item) {
    // The client counts rows its own way: rowOf turns its row into ours, and shownRow turns it
    // back for the answer.
    const int x = int(content["toPosX"].num()), y = rowOf(content, "toPosY");
    constexpr Refusal NO_ROOM{108732};
    // Comes before the payment, so a refused move costs nothing.
    demand(cityFits(player, x, y), NO_ROOM);
    // A code other than zero means that he pays with the item itself; zero means the gold price of
    // that same item.
    if (content["code"].num()) player.payTool(item);
    else player.payGold(config::tempGoods[item].price);
    moveCity(player, x, y);
    return {{"x", x}, {"y", shownRow(y)}, {"gold", player.gold}, {"tools", player.toolList()}};
}
static const Message migrate(
    "World_Migrate", [](Player& player, const Value& content) { return move(player, content, goods::migration); });
static const Message migrateToLeader("World_Union_Migrate", [](Player& player, const Value& content) {
    constexpr int TO_LEADER = 201256;
    return move(player, content, TO_LEADER);
});

}  // namespace server
