// A member's troops in a list; a tap shows them below. After them come places for more.
#pragma once
#include "engine/place.h"
#include "engine/value.h"

#include <functional>
#include <string>

class ListView;

struct MemberTroops {
    std::string name, head;
    int image = 0;
    Value army;           // {"42300001": 500}
    std::string caption;  // what they do there
};

class MemberRow : public Column {
public:
    // `isOpen` keeps whether they are shown, for the row that takes this one's place.
    explicit MemberRow(const MemberTroops& member, bool* isOpen = nullptr);

private:
    void toggle();

    const Value army;
    Weak<Node> troops;
};

void addFreePlaces(ListView& list, int count, const std::string& caption, const std::function<void()>& tapped);
void addLockedPlaces(ListView& list, int count);  // that alliance technology opens
