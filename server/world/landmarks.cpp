/*
 * Sets a statue and a winter tree into each part of the kingdom and mails a gift to whoever sends
 * scouts there, a few times a day. Their places are worked out once and handed to the map through
 * Standing, so that marches find them like other objects. As errands they take two steps:
 * demandVisit counts the visit when the scouts set out, and visit sends the gift when they arrive.
 */
#include "server/world/landmarks.h"

#include "server/field/field.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/errands.h"

namespace server {

namespace {
constexpr int VISITS = 3;  // a day, to landmarks of one kind

struct Landmark {
    int type, code, dx, dy;  // where it stands in each part of the land
    int words;               // of who brings its gift
};
constexpr Landmark LANDMARKS[] = {
    {MapObject::statue, 20002, 15, 60, 6403034}, {MapObject::festiveTree, 20003, 60, 15, 6403035}};

struct Visits {
    int64_t day = 0;
    std::map<int, int> made;  // by the landmark's type
    FIELDS(day, made)
};
}  // namespace

// The first call of a new day drops the counts of all kinds at once. The reference leads into the
// kept record, so the caller can count up through it.
static int& visitsOf(Player& player, int type) {
    static const Part<Visits> keptOf("landmarks");
    Visits& visits = keptOf(player);
    if (visits.day != today()) visits = {today(), {}};
    return visits.made[type];
}

std::vector<MapObject> landmarksNear(int x, int y, int reach) {
    constexpr int PART = 80, SHIFT = 20;  // SHIFT: where there is no room, it stands up to so many tiles aside
    static std::map<std::pair<int, int>, std::pair<int, int>> places;  // by the tile near which they were to stand
    std::vector<MapObject> landmarks;
    if (isOnField(y)) return landmarks;
    // Begins with the part that holds the lowest tile in question: for x at 70 and reach 10 that
    // is (70 - 10 - 20) / 80 * 80 = 0, and the part at 80 follows.
    for (int top = std::max(0, y - reach - SHIFT) / PART * PART; top <= y + reach + SHIFT; top += PART)
        for (int left = std::max(0, x - reach - SHIFT) / PART * PART; left <= x + reach + SHIFT; left += PART)
            for (auto& kind : LANDMARKS) {
                const std::pair wanted{left + kind.dx, top + kind.dy};
                if (!isTile(wanted.first, wanted.second)) continue;
                // The search for room is costly and its result doesn't change, so each wanted tile
                // is searched for only once, for all players.
                auto [place, isNew] = places.try_emplace(wanted);
                if (isNew) place->second = castleRoomNear(wanted.first, wanted.second);
                const auto [atX, atY] = place->second;
                landmarks.push_back(
                    {.id = tileKey(atX, atY), .x = atX, .y = atY, .code = kind.code, .type = kind.type, .amount = 1});
            }
    return landmarks;
}

static const Standing landmarks(landmarksNear);

// The count can pass VISITS, since demandVisit raises it even when it refuses; what is left must
// not fall below 0.
Value visitsLeft(Player& player, int type) {
    return {{"remainNum", std::max(0, VISITS - visitsOf(player, type))}, {"maxNum", VISITS}};
}

static void demandVisit(Player& player, const March&, const MapObject& landmark) {
    demand(visitsOf(player, landmark.type)++ < VISITS, Refusal::NotYet);
}

// Each visit draws one of the gifts anew. The landmark's type finds the words, so every type with
// this errand needs its row in LANDMARKS.
static bool visit(Player& player, Campaign&, March&, const MapObject& landmark) {
    constexpr int TITLE = 110241;
    static constexpr std::pair<const char*, int> GIFTS[] = {
        {"200201", 2}, {"200300", 2}, {"200330", 2}, {"200350", 1}, {"200031", 1}};
    auto& [item, count] = GIFTS[below(std::size(GIFTS))];
    deliver(player, "mailAJiaSha",
        {{"subtype", "eventScore"}, {"title", TITLE},
            {"content", std::ranges::find(LANDMARKS, landmark.type, &Landmark::type)->words}, {"isReceived", false},
            {"gift", {{item, count}}}});
    return true;
}
static const Errands errands({{MapObject::statue, Type::scout, Errand::anyone, visit, demandVisit},
    {MapObject::festiveTree, Type::scout, Errand::anyone, visit, demandVisit}});

static const Message wishes("GET_CHRITREE_WISHING_REMAIN_NUM",
    [](Player& player, const Value&) -> Value { return visitsLeft(player, MapObject::festiveTree); });

}  // namespace server
