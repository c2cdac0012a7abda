// What scouts saw: the higher the player's watchtower, the more of it. He may share it with his alliance, who then see
// as much as he does.
#include "engine/layout.h"
#include "engine/place.h"
#include "model/army.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/user.h"
#include "model/world.h"
#include "report/parts.h"
#include "tables/bonuses.h"
#include "tables/resources.h"
#include "tables/war.h"
#include "ui/cells/armyrows.h"
#include "ui/doors/mail.h"
#include "ui/format.h"
#include "ui/mailscreen.h"
#include "ui/outside.h"
#include "ui/say.h"

using proxy::userProxy;

constexpr const char* FILE_NAME = "layout/Scene_ScoutReport.csb";

namespace {
// And the watchtower level that it takes.
enum Sight {
    // Each value is compared with the watchtower's level, so a higher level keeps everything that
    // a lower one shows.
    Resources = 2,
    Troops = 4,
    Traps = 6,
    Allies = 8,
    // Between the kinds and the counts of the same group, here levels 10 to 17, the numbers are
    // known only roughly; knows() pairs the two.
    TroopKinds = 10,
    TrapKinds = 12,
    AllyHeroes = 14,
    AllyKinds = 16,
    TroopCounts = 18,
    TrapCounts = 20,
    AllyCounts = 22,
    Bonuses = 24,
    AllBonuses = 28
};

// Builds the rows in a fixed order and skips what the watchtower is too low for. The two structs
// that derive from it differ only in the isOfCity they pass.
class ScoutReport : public MailScreen {
protected:
    // A report with an id is his own mail and is shown with the levels he has now, so it may tell
    // more after an upgrade. One without an id was shared, and takes the levels handed over with
    // it.
    ScoutReport(const Mail& report, int tower, int castle, bool isOfCity)
        : MailScreen(report, 105522, 105527),
          report(report),
          tower(report.id ? proxy::buildingProxy.getLevel(building::watchtower) : tower),
          castle(report.id ? userProxy.getLevel() : castle),
          isOfCity(isOfCity) {
        setTexts(layout, {{"txt_sender", ""}});
        // The button has to be inserted before setTaps can find it by name. A shared report has no
        // footer, so it can't be passed on from here.
        if (report.id) {
            layout.find("buttons").insert(part("btn_share"), 1);
            setTaps(layout, {{"btn_share", [this] { showToAlliance(); }}});
        } else {
            layout.find("footer").remove();
        }
        // An alliance's castle always passes. For a city's owner the scouted tile must be the
        // castle itself; of other tiles only the lord, the troops and the bonuses are shown.
        const bool isCastle = !isOfCity || report["scoutType"].num() == MapObject::castle;
        addLord();
        if (isOfCity && isCastle && sees(Resources)) addResources();
        if (sees(Troops)) addTroops();
        if (isOfCity && isCastle && sees(Traps)) addTraps();
        if (isCastle && sees(Allies)) addAllies();
        if (sees(Bonuses)) addBonuses();
        // Below level 28 something is still hidden, and the hint stands at the end.
        if (!sees(AllBonuses)) list.addRow(part("hint"));
    }

private:
    static std::unique_ptr<Node> part(const char* name) { return Layout::loadPart(FILE_NAME, name); }
    bool sees(Sight sight) const { return tower >= sight; }
    // For troops, with 10 and 18: level 9 gives No, level 12 About and level 18 Exactly. The
    // counts are asked first because their level is the higher one.
    Known knows(Sight kinds, Sight counts) const {
        return sees(counts) ? Known::Exactly : sees(kinds) ? Known::About : Known::No;
    }

    void addLord() {
        Node& row = list.addRow(part("lord"));
        setTexts(row, {{"txt_name", lordName(report["guildShortName"].text(), report["name"].text())}});
        updateHead(row.find<Image>("img_head"), int(report["image"].num()), report["head"].text());
        showTile(row.find("place"), int(report["x"].num()), int(report["y"].num()), report.record);
    }

    void addHeading(int words, const std::string& total) {
        setTexts(list.addRow(part("heading")), {{"txt_heading", words}, {"txt_total", total}});
    }
    // The "~" only marks the total as rough; the number behind it is not rounded here.
    void addTotal(int words, int64_t total, Sight exactly) {
        addHeading(words, (sees(exactly) ? "" : "~") + number_format(total));
    }

    void addResources() {
        addHeading(105604, "");
        list.addRow(part("columns"));
        // The level of the castle decides which resources are listed, in a shared report that of
        // the player who shared it.
        for (auto& kind : resourcesAt(castle)) {
            Node& row = list.addRow(part("resource"));
            row.find<Image>("img_icon").setPicture(kind.picture);
            setTexts(row,
                {{"txt_name", kind.name}, {"txt_held", UserProxy::formatResource(report["resource"][kind.key].num())},
                    {"txt_uncollected", UserProxy::formatResource(report["unCollectedResource"][kind.key].num())}});
        }
    }

    // Of an army or of traps: those that there are, or all that are named.
    static Value kindsOf(const Value& army, bool areTraps) {
        // Codes of the other sort and codes unknown to the arms table are dropped. Soldiers need a
        // count above 0, while traps stay in the list with 0 too.
        std::vector<Value::Member> kinds;
        for (auto [code, count] : army.members())
            if (isTrap(int(toNumber(code))) == areTraps && config::tempArms.find(int(toNumber(code))) &&
                (areTraps || count.num() > 0))
                kinds.emplace_back(code, count);
        std::ranges::sort(kinds, {}, &Value::Member::first);
        return Value::map(kinds);
    }

    // A hero that the table doesn't know is passed on as 0. If the kinds are hidden an empty army
    // is passed, which leaves room for the hero alone, and a box that stays empty is removed.
    void addArmyRows(const Value& army, int hero, Known counts) {
        Node& rows = list.addRow(part("troops"));
        const auto* row = config::tempHeroDetail.find(hero);
        addArmy(rows, counts == Known::No ? Value::map({}) : army, {row ? hero : 0, 0}, counts);
        if (rows.children().empty()) rows.remove();
    }

    // The total is there from level 4 on, the rows by kind only from level 10. A hero is passed on
    // only for a city's owner.
    void addTroops() {
        const Value army = kindsOf(report["army"], false);
        addTotal(105530, countOf(army), TroopCounts);
        addArmyRows(army, isOfCity ? int(report["hero"]["code"].num()) : 0, knows(TroopKinds, TroopCounts));
    }

    void addTraps() {
        const Value traps = kindsOf(report["trap"], true);
        addTotal(102142, countOf(traps), TrapCounts);
        addArmyRows(traps, 0, knows(TrapKinds, TrapCounts));
    }

    // The sum needs a pass of its own, because the heading with the total comes before the allies.
    // From level 8 to 13 that heading is all there is.
    void addAllies() {
        int64_t total = 0;
        for (auto [key, ally] : report["aidInfo"].members()) total += countOf(ally["army"]);
        addTotal(105531, total, AllyCounts);
        if (!sees(AllyHeroes)) return;
        for (auto [key, ally] : report["aidInfo"].members()) {
            Node& row = list.addRow(part("ally"));
            updateHead(row.find<Image>("img_head"), int(ally["image"].num()));
            setTexts(row, {{"txt_name", ally["name"].text()}, {"txt_level", levelText(ally["level"].num())}});
            if (const int hero = int(ally["hero"]["code"].num()))
                addArmyRows(ally["army"], hero, knows(AllyKinds, AllyCounts));
        }
    }

    // The buff table tells from when on each is seen.
    void addBonuses() {
        addHeading(114140, "");
        // The late bonuses come first and need level 28; the early ones follow and are always
        // shown once this method is called. In the table a `screen` of 2 marks the late ones, 1
        // and 4 the early ones.
        for (bool areEarly : {false, true})
            if (areEarly || sees(AllBonuses)) {
                // Sorted by code with the highest first. Unknown codes and values of 0 or less
                // never get in.
                std::map<int, double, std::greater<>> bonuses;
                for (auto [key, value] : report["fBuff"].members())
                    if (auto* buff = config::tempBuffList.find(int(toNumber(key))))
                        if (value.real() > 0 && (areEarly ? buff->screen == 1 || buff->screen == 4 : buff->screen == 2))
                            bonuses[buff->code] = value.real();
                for (auto& [code, value] : bonuses)
                    setTexts(list.addRow(part("bonus")),
                        {{"txt_name", config::tempBuffList[code].name.id},
                            {"txt_value", config::tempBuffList[code].written(value, AS_NEEDED)}});
            }
    }

    void showToAlliance() {
        // Carries his two levels along with the record, so that the others see what he sees and
        // not what their own watchtowers would show. The last number is 3 for a city and 4 for an
        // alliance's castle, as in the names of the two structs below.
        const Value shared = Value::list({tower, castle, report.record, isOfCity ? 3 : 4});
        share(Ear::Alliance, "scoutShare|" + shared.json(), {}, Heard::AtHome);
    }

    // A copy, because sharing reads it when the button is tapped, after the constructor has ended.
    const Mail report;
    const int tower, castle;
    const bool isOfCity;  // else of an alliance's castle, which has neither stores nor traps
};

// Takes the levels as parameters for shared reports; for a report with an id the base class
// ignores them.
struct SceneBattleSpy3 : ScoutReport {
    SceneBattleSpy3(const Mail& report, int tower, int castle) : ScoutReport(report, tower, castle, true) {}
};
struct SceneBattleSpy4 : ScoutReport {
    SceneBattleSpy4(const Mail& report, int tower, int castle) : ScoutReport(report, tower, castle, false) {}
};

// --- What needs few words

std::string otherOf(const Mail& report) { return lordName(report["guildShortName"].text(), report["name"].text()); }

struct SceneBattleSpy : MailScreen {  // somebody scouted the player
    explicit SceneBattleSpy(const Mail& report) : MailScreen(report, 105522, "") {
        struct Scouted {
            int subject, message;
        };
        // What was scouted decides both the subject and the message. A type that isn't listed here
        // leaves both empty.
        static const std::map<int, Scouted> WHAT = {{MapObject::resource, {105567, 105667}},
            {MapObject::castle, {105523, 105693}}, {MapObject::camp, {105605, 105668}}};
        setTexts(layout, {{"txt_sender", ""}});
        Node& row = list.addRow(Layout::loadPart(FILE_NAME, "message"));
        updateHead(row.find<Image>("img_head"), int(report["image"].num()), report["head"].text());
        auto what = WHAT.find(int(report["scoutType"].num()));
        const bool isKnown = what != WHAT.end();
        // The base class got an empty subject, because the right one is known only after the
        // lookup.
        setTexts(layout, {{"txt_subject", isKnown ? text(what->second.subject) : ""}});
        setTexts(row, {{"txt_message", isKnown ? text(what->second.message, otherOf(report)) : ""}});
    }
};

struct SceneBattleSpy2 : MailScreen {  // a scout was kept off
    explicit SceneBattleSpy2(const Mail& report) : MailScreen(report, 105522, 114102) {
        // There are three cases: somebody else's scout was kept off, his own was stopped by the
        // hiding buff, or his own failed otherwise. Only the second message goes without a name.
        const bool isOwn = report["isScout"].num() == 1, isFog = report["buffCode"].num() == buff::hidden;
        // The tile is given only for his own scout; for a foreign one the line stays as the base
        // class set it.
        if (isOwn) setTexts(layout, {{"txt_sender", placeText(report["x"].num(), report["y"].num())}});
        addText(!isOwn ? text(105554, otherOf(report)) : isFog ? text(114005) : text(3110117, otherOf(report)));
    }
};

// The calls are chained, so each one is made only if those before it returned true.
const bool opened = cls::SceneBattleSpy3.opens<SceneBattleSpy3>() && cls::SceneBattleSpy4.opens<SceneBattleSpy4>() &&
                    cls::SceneBattleSpy.opens<SceneBattleSpy>() && cls::SceneBattleSpy2.opens<SceneBattleSpy2>();
}  // namespace
