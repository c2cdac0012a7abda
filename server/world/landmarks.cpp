#include "server/world/landmarks.h"

#include "server/field/field.h"
#include "server/mail/mail.h"
#include "server/message.h"

namespace server {

namespace {
constexpr int VISITS = 3;  // a day, to landmarks of one kind

struct Visits {
    int64_t day = 0;
    std::map<int, int> made;  // by the landmark's type
    FIELDS(day, made)
};
}  // namespace

static int& visitsOf(Player& player, int type) {
    static const Part<Visits> keptOf("landmarks");
    Visits& visits = keptOf(player);
    if (visits.day != today()) visits = {today(), {}};
    return visits.made[type];
}

// Each part of the land has one of both kinds.
std::vector<MapObject> landmarksNear(int x, int y, int reach) {
    constexpr int PART = 80, SHIFT = 20;  // SHIFT: where there is no room, it stands up to so many tiles aside
    static constexpr struct {
        int type, code, dx, dy;
    } KINDS[] = {{MapObject::statue, 20002, 15, 60}, {MapObject::festiveTree, 20003, 60, 15}};
    static std::map<std::pair<int, int>, std::pair<int, int>> places;  // by the tile near which they were to stand
    std::vector<MapObject> landmarks;
    if (isOnField(y)) return landmarks;
    for (int top = std::max(0, y - reach - SHIFT) / PART * PART; top <= y + reach + SHIFT; top += PART)
        for (int left = std::max(0, x - reach - SHIFT) / PART * PART; left <= x + reach + SHIFT; left += PART)
            for (auto& kind : KINDS) {
                const std::pair wanted{left + kind.dx, top + kind.dy};
                if (!isTile(wanted.first, wanted.second)) continue;
                auto [place, isNew] = places.try_emplace(wanted);
                if (isNew) place->second = castleRoomNear(wanted.first, wanted.second);
                const auto [atX, atY] = place->second;
                landmarks.push_back(
                    {.id = tileKey(atX, atY), .x = atX, .y = atY, .code = kind.code, .type = kind.type, .amount = 1});
            }
    return landmarks;
}

void demandVisit(Player& player, const MapObject& landmark) {
    demand(visitsOf(player, landmark.type)++ < VISITS, Refusal::NotYet);
}

void visit(Player& player, const MapObject& landmark) {
    enum Words { Title = 110241, AtStatue = 6403034, AtTree = 6403035 };
    static constexpr std::pair<const char*, int> GIFTS[] = {
        {"200201", 2}, {"200300", 2}, {"200330", 2}, {"200350", 1}, {"200031", 1}};
    auto& [item, count] = GIFTS[below(std::size(GIFTS))];
    deliver(player, "mailAJiaSha",
        {{"subtype", "eventScore"}, {"title", int(Title)},
            {"content", int(landmark.type == MapObject::statue ? AtStatue : AtTree)}, {"isReceived", false},
            {"gift", {{item, count}}}});
}

static const Message wishes("GET_CHRITREE_WISHING_REMAIN_NUM", [](Player& player, const Value&) -> Value {
    return {{"remainNum", std::max(0, VISITS - visitsOf(player, MapObject::festiveTree))}, {"maxNum", VISITS}};
});

}  // namespace server
