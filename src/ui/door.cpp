/*
 * Keeps openers in one map by name and runs them on request; a repeated name replaces the earlier
 * opener.
 */
#include "ui/door.h"

#include "tables/text.h"
#include "ui/popups/toast.h"

#include <map>

static auto& doors() {
    // Built on first use, since static initialisers elsewhere call addDoor; keys only view the
    // names, which must outlive it.
    static std::map<std::string_view, std::function<void(const Value&)>> all;
    return all;
}

void addDoor(const char* name, std::function<void(const Value&)> open) { doors()[name] = std::move(open); }

bool openDoor(std::string_view name, const Value& arguments) {
    auto door = doors().find(name);
    if (door != doors().end()) door->second(arguments);
    return door != doors().end();
}

void Door::sayLater() const { Toast::show(text(101207)); }
