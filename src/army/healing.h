// Heals wounded soldiers: as many of each kind as the player chooses, with time or for gold. It fills a layout with the
// names of Scene_Hospital.xml.
#pragma once
#include "engine/listview.h"
#include "model/hospital.h"
#include "ui/cells/count.h"

class Healing : public Owner {
public:
    struct Then {
        std::function<void()> begun;  // the treatment; it outlasts the screen
        std::function<void()> leave;
    };
    // `fillsGaps`: where the resources don't reach for one kind, those after it are still offered.
    Healing(Node& layout, Then then, bool fillsGaps = false);
    void refresh();  // what the player has chosen stays

private:
    struct Chosen {
        Troops wounded;
        CountChooser* count;
    };
    void fill();
    void addRows();
    void recount();
    bool hasChosen() const;
    void clear();
    void selectAll();
    ArmsCounts chosen() const;
    void showCost(std::string_view name, int64_t cost, int64_t held);
    void showTime(int64_t time);
    void heal();
    void send(bool isNow, bool usingGold);

    Node& layout;
    const Then then;
    const bool fillsGaps;
    ListView& list;
    std::vector<Chosen> rows;
    bool hasSelected = false;  // by itself, as much as the resources allowed
    std::map<int, int64_t> missing;
};
