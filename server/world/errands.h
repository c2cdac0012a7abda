// What marches do at the places of the world map. Each area declares it in its own file:
//   static const Errands errands({{MapObject::statue, Type::scout, Errand::anyone, visit, demandVisit}});
// A march for which there is no errand at its target is refused. What is known of a kind: tables/objectkinds.cpp.
#pragma once
#include "server/world/campaign.h"

namespace server {

struct Errand {
    enum Side { others, allies, anyone };

    int place = 0, march = 0;  // MapObject's type, 0 for free land; March::Type
    Side side = others;        // to whom the place may belong, if it belongs to somebody
    // What happens once they are there. They go home afterwards, unless it gives the march another state. False: there
    // was nothing that they could do, as their lord will hear. Rallies have an arrival of their own.
    bool (*arrive)(Player& player, Campaign& campaign, March& march, const MapObject& place) = nullptr;
    void (*begin)(Player& player, const March& march, const MapObject& place) = nullptr;  // refuses what can't be done
};

class Errands {
public:
    Errands(std::initializer_list<Errand> errands);
    static const Errand* find(int place, int march);
};

}  // namespace server
