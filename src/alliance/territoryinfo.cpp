// What a building of an alliance is like now, who is there, and the places for more troops.
#include "alliance/memberrow.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/march.h"
#include "model/territory.h"
#include "model/user.h"
#include "model/world.h"
#include "ui/cells/armyrows.h"
#include "ui/cells/countdown.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::territoryProxy;

namespace {
// Shows a building of an alliance: its state, up to three lines of numbers, the armies in it and
// the places for more. BuildingInfo holds what the screens share and lets a player of sufficient
// role destroy the building. SceneTerritoryInfo takes most of its differences from a table indexed
// by the fortress's state; SceneMineInfo serves the field and the snowman, and for a finished
// field asks for the rates to show the yield as it changes. Rows are appended in the order of the
// calls, so the armies must be listed before the free places.
class BuildingInfo : public ScreenLayer {
protected:
    explicit BuildingInfo(const MapObject& object)
        : ScreenLayer("layout/Layer_TerritoryInfo.csb", 102161), object(object) {
        layout.find<Image>("img_building").setPicture(fmt::format("territory/{}.png", object.code));
        setTexts(layout, {{"txt_name", territory::name(object.code)}});
    }

    void tell(int state, int description) { setTexts(layout, {{"txt_state", state}, {"txt_info", description}}); }

    // Returns the text of the value, so that showTime() can run its countdown in it.
    Text& showLine(int line, int label, const std::string& value) {
        Node& row = layout.find(fmt::format("line_{}", line));
        row.setVisible(true);
        setTexts(row, {{"txt_label", label}, {"txt_value", value}});
        return row.find<Text>("txt_value");
    }
    void showTime(int label, const Value& end) { countdown(showLine(3, label, ""), {.end = read<Seconds>(end)}); }

    void listArmies(const Value& armies, int caption) {
        // The index is compared before it is lowered, which is what lets an unsigned one count
        // down to 0: a size of 3 gives 2, 1, 0, and an empty list gives nothing.
        for (size_t i = armies.size(); i-- > 0;) {  // who came last stands first
            const Value army = armies[i];
            list.addRow<MemberRow>(MemberTroops{.name = army["userName"].text(),
                .head = army["userHead"].text(),
                .image = int(army["userImage"].num()),
                .army = unpacked(army["army"]),
                .caption = caption ? text(caption) : ""});
        }
    }

    void offerPlaces(size_t taken, int caption, int marchType) {
        constexpr int PLACES = 253100;
        // What is left of the player's limit: with a value of 5 and 2 armies there, 3 places are
        // free. A tap on one starts a march of the given type to this building.
        addFreePlaces(list, int(UnionTechProxy::getBuffValue(PLACES)) - int(taken), text(caption), [this, marchType] {
            openNetSceneMarch({{"type", marchType}, {"toPosX", object.x}, {"toPosY", object.y}, {"size", object.size},
                                  {"code", object.code}},
                {.toWorld = true});
        });
        addLockedPlaces(list, 1);
    }

    void offerDestruction() {
        // Other players never see the button, as nothing here makes it visible for them.
        if (!territory::mayBuild(proxy::userProxy.guildRole)) return;
        layout.find("destroy").setVisible(true);
        setTaps(layout, {{"btn_destroy", [this] {
                              Alert::ask({.words = text(4300138, text(territory::name(object.code))),
                                  .button = text(102121),
                                  .isGrave = true,
                                  .then = on(this, [this] { destroy(); })});
                          }}});
    }

    // A copy, since taps and replies use it long after the constructor has returned.
    const MapObject object;
    ListView& list = layout.find<ListView>("list");

private:
    void destroy() {
        submit({.message = "Destroy_Alliance_Building",
            .content = {{"castleId", object.uid}, {"x", object.x}, {"y", object.y}},
            .success =
                [object = object](const Value&) {
                    proxy::worldProxy.removeObject(object.x, object.y);
                    // Fortresses are told apart by their id, whereas there is one field at most.
                    // The snowman doesn't get here, because its screen doesn't offer destruction.
                    if (object.type == MapObject::fortress) territoryProxy.removeFortress(toNumber(object.uid));
                    else territoryProxy.removeMine();
                },
            .screen = on(this, [this](const Value&) { close(); })});
    }
};

int64_t soldiersIn(const Value& armies) {
    int64_t sum = 0;
    for (Value each : armies) sum += countOf(unpacked(each["army"]));
    return sum;
}
std::string ofMost(const Value& has, const Value& most) {
    return number_format(has.num()) + "/" + number_format(most.num());
}

// --- A fortress

struct FortressLook {
    int info, troops;
    const char* armies;
    // A caption of 0 leaves the armies without one, and places of 0 means that no more troops can
    // be sent.
    int caption, places, march;
};
// One row for each state from 0 to 6, in that order. The key in the third column decides which
// list of armies is read from the reply.
constexpr FortressLook FORTRESS[] = {
    {4300081, 4300105, "buildArmy", 0, 4300074, March::buildFortress},
    {4300081, 4300105, "buildArmy", 4300035, 4300074, March::buildFortress},
    {4300082, 4300071, "guardArmy", 0, 4300075, March::garrison},
    {4300083, 4300136, "repairArmy", 0, 4300076, March::repair},
    {4300108, 4300136, "repairArmy", 4300041, 4300076, March::repair},
    {4300078, 4300071, "guardArmy", 4300072, 4300075, March::garrison},
    {4300120, 4300119, "destroyArmy", 4300040, 0, 0},
};
enum { Building = 1, Repairing = 4, Falling = 6 };

class SceneTerritoryInfo : public BuildingInfo {
public:
    SceneTerritoryInfo(const MapObject& object, const Value& reply, bool isOther) : BuildingInfo(object) {
        const Value info = reply["info"];
        // Keeps the index within the table: a state of 9 is treated as 6, and one below 0 as 0.
        const auto state = int(std::clamp<int64_t>(info["state"].num(), 0, Falling));
        const FortressLook& look = FORTRESS[state];
        const Value armies = info[look.armies];
        const int64_t troops = soldiersIn(armies);
        tell(isOther && state == Falling ? 4300040 : territory::stateText(object.code, state), look.info);
        showLine(1, 4300070, ofMost(info["hp"], info["maxHp"]));
        // A falling fortress shows the bare number of troops. Otherwise an empty one reads 0/0, as
        // the limit is used only if somebody is there.
        showLine(
            2, look.troops, state == Falling ? number_format(troops) : ofMost(troops, troops ? info["armyLimit"] : 0));
        if (state == Building || state == Repairing || state == Falling) showTime(4300104, info["completeTime"]);
        // Players of another alliance see the armies only while the fortress is falling; its own
        // members see them in each state.
        if (!isOther || state == Falling) listArmies(armies, look.caption);
        if (!isOther && look.places) offerPlaces(armies.size(), look.places, look.march);
        if (!isOther) offerDestruction();
    }
};

// --- A field or the snowman

class SceneMineInfo : public BuildingInfo {
public:
    SceneMineInfo(const MapObject& object, const Value& reply) : BuildingInfo(object), mine(reply["mine"]) {
        const bool isSnowman = object.code == territory::SNOWMAN;
        const Value armies = mine["armyList"];
        const auto state = mine["state"].num();
        const bool isDone = state > 1;
        tell(territory::stateText(object.code, int(state)),
            isSnowman ? (isDone ? 109104 : 109120) : (isDone ? 4300103 : 4300096));
        if (!isDone || isSnowman) {
            showLine(1, 4300070, ofMost(mine["hp"], mine["maxHp"]));
            showLine(2, 4300105, ofMost(soldiersIn(armies), mine["armyLimit"]));
        }
        if (state == 1) showTime(4300104, mine["completeTime"]);
        // Three cases: 108735 when finished, 4300035 in state 1, and 172025 in state 0.
        listArmies(armies, isDone ? 108735 : state ? 4300035 : 172025);
        if (!isDone) offerPlaces(armies.size(), isSnowman ? 109120 : 4300096, March::buildMine);
        // The snowman can't be destroyed from here and has no yield to show.
        if (isSnowman) return;
        offerDestruction();
        if (isDone)
            Request::send("World_Get_Mine_Info", {{"id", object.uid}},
                {.screen = on(this, [this](const Value& rates) { showYield(rates); })});
    }

private:
    // What is left falls and what the player has gathered grows, as he looks on.
    void showYield(const Value& rates) {
        constexpr double BONUS = 1.15;  // of an alliance's field
        const double speed = rates["speed"].real(), own = rates["mySpeed"].real();
        // The player's speed is per second and already includes the bonus, so the usual share is
        // found by dividing. A speed of 1 makes 3600 an hour, of which 3130 are usual and 469 come
        // on top, both cut to whole numbers.
        const double hourly = own * 3600, usual = hourly / BONUS;
        const int64_t begin = proxy::marchProxy.getCollectBeginTime();
        // Seconds gathered before the screen was opened. A begin of 0 means that the player isn't
        // gathering, and his line then stays at 0.
        const double before = begin ? double(proxy::now() - begin) : 0;
        showLine(2, 4300101, own ? number_format(int64_t(usual)) + " +" + text(105594, int64_t(hourly - usual)) : "0");
        // The start is captured once and each call counts from it, so rounding doesn't add up.
        // With 10000 in the field, a speed of 2 and 30 seconds passed, 9940 are left.
        auto refresh = [this, speed, own, begin, before, since = runTime()] {
            const double passed = runTime() - since;
            const int64_t left = mine["currentAmount"].num() - int64_t(passed * speed);
            // The estimate would go on below 0 once the field is empty, so it ends there.
            showLine(1, 4300100, number_format(std::max<int64_t>(0, left)));
            showLine(3, 4300102, number_format(begin ? int64_t(own * (before + passed)) : 0));
        };
        // Fills the lines at once, before the repeated calls take over.
        refresh();
        every(this, 0.5, refresh);
    }

    // Kept for showYield(), which goes on reading currentAmount from it as the starting amount.
    const Value mine;
};
const bool opened = cls::SceneTerritoryInfo.opens<SceneTerritoryInfo>() && cls::SceneMineInfo.opens<SceneMineInfo>();
}  // namespace
