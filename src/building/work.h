// Panels that have a building built or raised: what that needs and costs, and the two ways to have it done, by a
// builder or at once for gold.
#pragma once
#include "building/panel.h"
#include "model/building.h"
#include "ui/doors/popups.h"

struct Work {
    Building on;  // as it is before; of level 0: it is to be built
    List<BuildingRow::Need, ';'> needs;
    BuildingRow::Item item = {};
    Costs costs;
    int64_t seconds = 0;
    int age = 0;  // of the kingdom, that has to begin first
};

class WorkPanel : public CityPanel {
protected:
    struct Names {  // of what both have in their layouts
        std::string_view list, build, now;
    };
    WorkPanel(std::string_view file, const Words& title, const Names& names);

    void show(Work work);
    void begin();  // by a builder, if there is one
    void send(bool atOnce, bool usingGold);

    virtual void refresh() = 0;  // shows the work to do
    virtual void begun() = 0;    // a builder is at it
    virtual void done() = 0;
    virtual void goTo(const BuildingRow::Need& need) = 0;  // a building that has to be there first

    Work work;
    Lack lack;
    int64_t price = 0;  // of having it done at once
    bool isBuilderBusy() const { return bool(busyRow); }

private:
    void addAge();
    void addBuilder();
    void addNeed(const BuildingRow::Need& need);
    void addItem();
    void enableButtons();
    bool offerHire() const;

    ListView& list;
    Button &build, &now;
    Weak<Node> busyRow;
    bool isPossible = false, isSending = false;
};
