// What the alliance has built on the world map, and what it could build: fortresses, one field, and the snowman.
#include "model/territory.h"

#include "engine/tableview.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/palace.h"
#include "model/user.h"
#include "model/world.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::territoryProxy, proxy::userProxy;

namespace {
// Shows what the alliance has built on the map and what it could build, under three tabs.
// refresh() turns the state in territoryProxy into a list of Slots, one builder function per tab,
// and a SlotCell draws each of them. The screen first draws what is already known, then sends
// three requests and refreshes after the reply to each. A press on the build button runs the
// function made by building(), which brings the player to the map and opens the popup there with
// the place kept in x and y.
constexpr const char* LAYOUT = "layout/Scene_Territory.csb";

// A built slot has a place and neither function. One that is free has build, and one that is
// barred has a state text and explain. The cell shows its buttons by these alone, and a name or
// state of 0 is no text to look up: the cell leaves a state of 0 blank.
struct Slot {  // built, free to build, or why it can't be built
    int code = 0, name = 0, state = 0;
    std::string ownName = {}, value = {};
    bool isBuilt = false;
    int x = 0, y = 0;
    std::function<void()> build = {}, explain = {};
};

class SlotCell : public FormNode {
public:
    SlotCell() : FormNode(LAYOUT, "slot") {}

    void show(const Slot& slot) {
        find<Image>("img_building").setPicture(fmt::format("territory/{}.png", slot.code));
        find("img_building").setGray(!slot.isBuilt);
        // The name given by the alliance comes before the general one, which is used when ownName
        // is empty.
        setTexts(*this, {{"txt_name", slot.ownName.empty() ? text(slot.name) : slot.ownName},
                            {"txt_state", slot.state ? text(slot.state) : ""}, {"txt_value", slot.value}});
        find("btn_place").setVisible(slot.isBuilt);
        find("btn_build").setVisible(bool(slot.build));
        find("btn_info").setVisible(bool(slot.explain));
        setTexts(*this, {{"btn_place", placeText(slot.x, slot.y)}});
        // Cells are used again for other slots, so the taps are set anew with each one; the place
        // is copied, as the slot itself may be replaced by the next refresh().
        setTaps(*this,
            {{"btn_place", [x = slot.x, y = slot.y] { openWorld({.x = x, .y = y, .type = MapObject::fortress}); }},
                {"btn_build", slot.build}, {"btn_info", slot.explain}});
        // Only dims the button for a role that may not build. It can still be pressed, and
        // building() then tells the player why nothing happens.
        find<Button>("btn_build").setBright(territory::mayBuild(userProxy.guildRole));
    }
};

class SceneTerritory : public Screen {
public:
    SceneTerritory(int x, int y, int tab)
        : Screen(LAYOUT, 4300029, {.forMembers = true}), x(x || y ? x : userProxy.x), y(x || y ? y : userProxy.y) {
        list.setColumns(2);
        list.setCells([] { return std::make_unique<SlotCell>(); },
            [this](SlotCell& cell, int index) { cell.show(slots[size_t(index)]); });
        for (auto* name : {"tab_fortress", "tab_field", "tab_snowman"}) tabs.add(layout.find<Button>(name));
        tabs.onChoose = [this](int) { refresh(); };
        // Callers count the tabs from 1: a tab of 2 chooses index 1, while 0 falls back to index 0
        // and 9 to index 2. onChoose must be set before, so that the choice fills the list.
        tabs.choose(std::clamp(tab, 1, 3) - 1);
        keep(*this, [this] { refresh(); });
        load("GET_UNION_SNOWMAN", [](const Value& reply) {
            territoryProxy.guildSnowmanOpen = int(reply["guildSnowmanOpen"].num());
            territoryProxy.setSnowMan(reply["guildSnowman"]);
        });
        load("Get_Fortress", [](const Value& reply) { territoryProxy.setFortresses(reply["info"]); });
        load("Get_Mine", [](const Value& reply) { territoryProxy.setMine(reply["guildMine"]); });
    }

private:
    // What was built meanwhile; the state hears of it only while the map is open.
    void load(std::string_view message, void (*store)(const Value&)) {
        // The store is a plain function pointer, so it can't capture the screen and writes to the
        // proxy alone; drawing is left to the second function.
        Request::send(message, {}, {.success = store, .screen = on(this, [this](const Value&) { refresh(); })});
    }

    void refresh() {
        constexpr float HEIGHT = 340;
        const std::string hints[] = {text(4300033), text(4300050) + "\n" + text(4300051), text(109121)};
        const int tab = tabs.chosen();
        setTexts(layout, {{"txt_info", hints[tab]}});
        // Must be done before reload(), because the cells read slots by index.
        slots = tab == 0 ? fortresses() : tab == 1 ? fields() : std::vector{snowman()};
        list.reload(slots.size(), HEIGHT);
        list.refill();
    }

    std::function<void()> building(int code) {
        // Copies the place and the code instead of holding the screen, since the function goes on
        // to leave it.
        return [x = x, y = y, code] {
            if (!territory::mayBuild(userProxy.guildRole)) return Toast::show(text(4300115));
            // Away from the player's own world the map has to be opened first, and the popup waits
            // for it in the opened function.
            if (!isInWorld() || isAbroad())
                return openWorld({.x = x, .y = y, .opened = [=](Scene&) { cls::PopupBuildMine.show(code, x, y); }});
            // Put on the root scene and not on this one, which popToRoot() takes away, and
            // arranged before that call.
            after(director().rootScene(), 0, [=] { cls::PopupBuildMine.show(code, x, y); });  // once it is up again
            director().popToRoot();
        };
    }

    std::vector<Slot> fortresses() {
        using territory::FORTRESS, territory::MOST_FORTRESSES;
        std::vector<Slot> found;
        for (auto* fortress : territoryProxy.getAllianceFortresses()) {
            // Never lists more than there are numbers for, whatever the proxy holds.
            if (found.size() == MOST_FORTRESSES) break;
            found.push_back({.code = FORTRESS,
                .name = config::tempAllianceBuilding[int(found.size()) + 1].name,
                .state = territory::stateText(FORTRESS, fortress->state),
                .ownName = fortress->castleName == "UNKNOWN" ? "" : fortress->castleName,
                .value = text(4300044, number_format(fortress->hp)),
                .isBuilt = true,
                .x = fortress->posX,
                .y = fortress->posY});
        }
        // Fills up the remaining numbers: with 2 fortresses built, it goes on with number 3. Each
        // number has conditions of its own, so one may be free while another is barred.
        for (int number = int(found.size()) + 1; number <= MOST_FORTRESSES; ++number) {
            Slot slot{.code = FORTRESS, .name = config::tempAllianceBuilding[number].name};
            const BuildCheck check = territoryProxy.canBuildFortress(number);
            if (check.allowed) slot.build = building(FORTRESS);
            else slot.state = 4300034, slot.explain = [number] { cls::PopupFortressCondition.show(number); };
            found.push_back(slot);
        }
        return found;
    }

    static Slot built(const AllianceBuildingRow& row, const AllianceBuilding& is) {
        // A finished field tells how much is left in it; one under construction, and the snowman
        // in any state, tell their hp.
        const bool isFull = row.code != territory::SNOWMAN && is.state > 1;
        return {.code = row.code,
            .name = row.name,
            .state = territory::stateText(row.code, is.state),
            .value =
                isFull ? text(4300100) + ": " + number_format(is.currentAmount) : text(4300044, number_format(is.hp)),
            .isBuilt = true,
            .x = is.posX,
            .y = is.posY};
    }

    std::vector<Slot> fields() {
        constexpr int FIRST = 6, LAST = 9;
        const AllianceBuilding& mine = territoryProxy.getMine();
        std::vector<Slot> found;
        // One entry of the table for each kind of field. The alliance has a single field, so the
        // entry with its code is shown as built and the others as free or barred.
        for (int index = FIRST; index <= LAST; ++index) {
            auto& row = config::tempAllianceBuilding[index];
            if (row.code == mine.code) {
                found.push_back(built(row, mine));
                continue;
            }
            Slot slot{.code = row.code, .name = row.name};
            if (territoryProxy.canBuildMine()) slot.build = building(row.code);
            else slot.state = 4300052, slot.explain = [why = mine.code ? 4300114 : 4300049] { Toast::show(text(why)); };
            found.push_back(slot);
        }
        return found;
    }

    Slot snowman() {
        auto& row = config::tempAllianceBuilding[AllianceBuildingRow::snowman];
        // A code of 0 means that no snowman stands, and the slot is then made from the table.
        if (auto& snowman = territoryProxy.getSnowMan(); snowman.code) return built(row, snowman);
        Slot slot{.code = row.code, .name = row.name};
        const BuildCheck check = territoryProxy.canBuildSnowMan();
        if (check.allowed) slot.build = building(row.code);
        else slot.state = 4300034, slot.explain = [] { cls::PopupFortressCondition.show(int(territory::SNOWMAN)); };
        return slot;
    }

    const int x, y;  // where the view begins to look for a place
    std::vector<Slot> slots;
    TableView& list = layout.find<TableView>("list");
    Tabs tabs;
};
const bool opened = cls::SceneTerritory.opens<SceneTerritory>();
}  // namespace
