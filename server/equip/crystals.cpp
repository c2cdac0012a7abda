// Crystals: setting them into equipment, and feeding them to each other.
#include "server/equip/equip.h"
#include "server/message.h"

namespace server {

// Answers the messages that set a crystal into a piece, take it out, or feed it to another. A set
// crystal is recorded twice, as its id under the socket in equip.crystals and as state 1 on the
// crystal itself, and the two must change together: takeOut clears both, inlay writes both. Every
// handler ends with wornChange, because buffs and power can depend on what it changed.
static Crystal& crystalOf(Player& player, const Value& id) {
    auto held = player.crystals.find(id.num());
    demand(held != player.crystals.end(), fmt::format("There is no crystal {}", id.text()));
    return held->second;
}

// An empty socket is no error, so inlay can call this without asking whether an old crystal must
// make room.
static void takeOut(Player& player, Equip& equip, int socket) {
    auto set = equip.crystals.find(socket);
    if (set == equip.crystals.end()) return;
    if (auto crystal = player.crystals.find(set->second); crystal != player.crystals.end()) crystal->second.state = 0;
    equip.crystals.erase(set);
}

static int socketOf(const Equip& equip, const Value& content) {
    // The message counts sockets from 1, equip.crystals from 0: pos 1 gives 0, while pos 0 gives
    // -1 and is refused.
    const int64_t socket = content["pos"].num() - 1;
    demand(socket >= 0 && socket < int64_t(equip.row().crystalType.size()), "There is no such socket");
    return int(socket);
}

static const Message inlay("CS_EQUIPMENT_CRYSTAL_INLAY", [](Player& player, const Value& content) -> Value {
    Equip& equip = equipOf(player, content["id"]);
    const int socket = socketOf(equip, content);
    Crystal& crystal = crystalOf(player, content["crystalId"]);
    demand(crystal.state == 0, "It is in a socket");
    demand(std::ranges::count(equip.row().crystalType[size_t(socket)], crystal.row().para.amount) > 0,
        "It doesn't fit that socket");
    // This comes after the last demand, so a crystal that is refused leaves the old one in its
    // socket.
    takeOut(player, equip, socket);
    equip.crystals[socket] = crystal.id;
    crystal.state = 1;
    return wornChange(player).with("equip", toValue(equip));
});

static const Message remove("CS_EQUIPMENT_CRYSTAL_REMOVE", [](Player& player, const Value& content) -> Value {
    Equip& equip = equipOf(player, content["id"]);
    takeOut(player, equip, socketOf(equip, content));
    return wornChange(player).with("equip", toValue(equip));
});

static const Message feed("CS_EQUIPMENT_CRYSTAL_UPGRADE", [](Player& player, const Value& content) -> Value {
    // A copy: what it gains reaches player.crystals only with the assignment at the end.
    Crystal grown = crystalOf(player, content["id"]);
    demand(grown.row().para.next != 0, Refusal{-7523});
    auto feed = [&](const GoodsRow& food, const Value& num) {
        demand(num.num() > 0 && food.para.exp > 0, "It is no food");
        grown.exp += food.para.exp * num.num();
    };
    for (auto [id, num] : content["crystals"].members()) {
        const Crystal eaten = crystalOf(player, Value(toNumber(id)));
        demand(eaten.id != grown.id && num.num() == 1, "It can't be eaten");
        feed(eaten.row(), num);
        // An eaten crystal may sit in a socket, so its id is cleared from the pieces before the
        // crystal itself goes.
        for (auto& [piece, equip] : player.equips)
            std::erase_if(equip.crystals, [&](auto& socket) { return socket.second == eaten.id; });
        player.crystals.erase(eaten.id);
    }
    for (auto [code, num] : content["stones"].members()) {
        const int stone = int(toNumber(code));
        demand(stone >= 201408 && stone <= 201413, "It is no food");
        // This refuses a count below 1 before payTool sees it.
        feed(config::tempGoods[stone], num);
        player.payTool(stone, num.num());
    }
    // One meal can raise it several times, and the rest carries over: 250 exp against needs of 100
    // and then 200 makes one step and leaves 150. At the top, where next is 0, exp just stays.
    while (grown.row().para.next && grown.exp >= grown.row().para.need) {
        grown.exp -= grown.row().para.need;
        grown.code = grown.row().para.next;
    }
    player.crystals[grown.id] = grown;
    return wornChange(player).with("crystal", toValue(grown));
});

}  // namespace server
