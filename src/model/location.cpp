/*
 * Sorts the player's bookmarks into a list of all and one for each type, anew whenever the server
 * sends them.
 */
#include "model/location.h"

#include "model/stateobject.h"
#include "model/world.h"

template LocationProxy& stateObject<LocationProxy>();

static const ReplyKey key("collectionCoordinates", [](const Value& list) { proxy::locationProxy.setData(list); });

void LocationProxy::setData(const Value& collectionCoordinates) {
    if (!collectionCoordinates) return;
    lists = {};
    for (Value each : collectionCoordinates) {
        auto mark = read<Bookmark>(each);
        if (!isTile(mark.x, mark.y)) {
            log("A bookmark of {},{} is dropped", mark.x, mark.y);
            continue;
        }
        lists[Bookmark::all].push_back(mark);
        // Keeps the index within the four lists; a mark of another type stays in the first one
        // alone.
        if (mark.type >= Bookmark::favorite && mark.type <= Bookmark::enemy) lists[mark.type].push_back(mark);
    }
}
