// The report of a battle between lords: what was taken, how both sides came out of it, who led them, what helped them.
#include "report/battle.h"

#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/place.h"
#include "model/user.h"
#include "rules/battle.h"
#include "tables/resources.h"
#include "tables/war.h"
#include "ui/cells/herocard.h"
#include "ui/colors.h"
#include "ui/doors/mail.h"
#include "ui/format.h"
#include "ui/mailscreen.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"

#include <set>

using proxy::userProxy;

// Names the layout from which part() loads the rows of the full report; the short screen at the
// end of the namespace doesn't use it.
constexpr const char* FILE_NAME = "layout/Scene_BattleReport.csb";
constexpr int MATRIX = 13, CITY = 3;  // fight types: the stages of a challenge, an attack on a city

// A missing result, and one outside 0 and 1, both give 105549. Otherwise 1 gives 105117 and 0
// gives 105118, so a report with 2 counts as neither won nor lost.
Words outcomeOf(const Mail& report) {
    const Value isWin = report["isWin"];
    return !isWin || isWin.num() > 1 || isWin.num() < 0 ? 105549 : isWin.num() == 1 ? 105117 : 105118;
}

static bool isOwnAttack(const Mail& report) { return report["isAttack"].num() == 1; }
// In a challenge "fName" holds the number of the stage instead of a lord's name. Anything below 1
// is raised to 1, so a 0 is shown as stage 1.
static std::string stageOf(const Mail& report) { return text(122240, std::max<int64_t>(1, report["fName"].num())); }
static std::string enemyOf(const Mail& report) {
    return lordName(report["fGuildShortName"].text(), report["fName"].text());
}

// Needs a city attacked by somebody else, and a "mUid" that is filled and differs from "uid". An
// empty "mUid" therefore counts as his own city.
static bool defendsAlly(const Mail& report) {  // where he has sent troops
    const std::string lord = report["mUid"].text();
    return !isOwnAttack(report) && report["fightType"].num() == CITY && !lord.empty() && lord != report["uid"].text();
}

// The order of the tests matters: defendsAlly holds only for fights of type CITY, so it has to be
// asked before the last line, which would otherwise word them as attacks on his own city.
std::string headlineOf(const Mail& report) {
    const int type = int(report["fightType"].num());
    if (isOwnAttack(report)) return text(105695, type == MATRIX ? stageOf(report) : enemyOf(report));
    if (type == 1 || type == 4 || defendsAlly(report)) return text(105699, enemyOf(report));
    return type == CITY ? text(105696, enemyOf(report)) : enemyOf(report);
}

// The tile belongs to the side that was attacked: the "f" coordinates when he attacked, the "m"
// ones when he was attacked. For an ally's city the ally's name comes first, with the tile in
// brackets.
std::string placeOf(const Mail& report) {
    const bool isThere = isOwnAttack(report);
    const std::string place = placeText(report[isThere ? "fX" : "mX"].num(), report[isThere ? "fY" : "mY"].num());
    return text(105518, defendsAlly(report) ? fmt::format("{} ({})", report["mName"].text(), place) : place);
}

// "massDetails" holds the attackers and "enemyDetails" the defenders, whichever side is his. If he
// was attacked ("isAttack" 0) and areOwn is true, the comparison is false and gives
// "enemyDetails".
Members membersOf(const Mail& report, bool areOwn) {
    const Value all = report[isOwnAttack(report) == areOwn ? "massDetails" : "enemyDetails"];
    const std::string leader = report[areOwn ? "uid" : "fUid"].text();
    Members members;
    // The leader goes in at the front and the others at the end, so these keep the order of the
    // report. Without a member under the leader's id nobody is moved.
    for (auto [uid, member] : all.members()) members.insert(uid == leader ? members.begin() : members.end(), member);
    return members;
}

namespace {
// The constructor builds the whole screen from top to bottom, and the order of its calls is the
// order of the rows. The add… methods read the member `report`, so they can run only once it is
// initialised.
class SceneBattleReport : public MailScreen {
public:
    // The base class is given the parameter, because the member isn't constructed yet at that
    // point. The tap handler runs after the constructor has ended, so it goes through this->report
    // and not through the parameter of the same name.
    explicit SceneBattleReport(const Mail& report)
        : MailScreen(report, outcomeOf(report), headlineOf(report)), report(report) {
        setTexts(layout, {{"txt_sender", isMatrix() ? "" : placeOf(report)}});
        if (hasPlunder()) addPlunder();
        addSides();
        if (!report["hideHero"].flag()) addHeroes();
        if (isMatrix()) addPoints();
        else setTaps(list.addRow(part("details")), {{"btn_details", [this] { showBattleDetail(this->report); }}});
        addBonuses();
    }

private:
    static std::unique_ptr<Node> part(const char* name) { return Layout::loadPart(FILE_NAME, name); }
    bool isMatrix() const { return report["fightType"].num() == MATRIX; }
    // Figures of both sides have the same names behind a letter, "m" for his side and "f" for the
    // other: "LostForce" is read as "mLostForce" or "fLostForce".
    Value of(bool isOwn, const char* figure) const { return report[(isOwn ? "m" : "f") + std::string(figure)]; }

    // --- What was taken

    bool hasPlunder() const {
        const Value income = report["income"];
        // Goods change hands when he attacked and won (1 and 1) or was attacked and lost (0 and
        // 0). A missing "isWin" reads as -1 and matches neither. Income with a "basePoint" is
        // points, not goods.
        return !income["basePoint"] && !isMatrix() && income.size() > 0 &&
               report["isAttack"].num() == report["isWin"].num(-1);
    }

    // Lays the goods out in two columns. The box is added before it is known whether anything goes
    // into it, and is taken out again if nothing did.
    void addPlunder() {
        constexpr float HEADING = 44, ROW = 56;
        Node& box = list.addRow(part("plunder"));
        int cells = 0;
        for (auto& kind : resourcesAt(userProxy.getLevel())) {
            const Value amount = report["income"][kind.key];
            // Only cells that are really shown are counted, so a missing resource leaves no gap in
            // the grid.
            if (!amount) continue;
            Node& cell = box.add(part("resource"));
            cell.setPosition(cells % 2 ? 288 : 12, 0);
            // The division is in whole numbers: cells 0 and 1 stand at 44, cells 2 and 3 at 44 +
            // 56 = 100. Odd cells go to the right column.
            cell.setPlacement({{.fromStart = Length{cells % 2 ? 292.f : 12.f}},
                {.fromEnd = Length{HEADING + float(cells / 2) * ROW}}});
            cell.find<Image>("img_icon").setPicture(kind.picture);
            setTexts(cell, {{"txt_name", kind.name}, {"txt_amount", (isOwnAttack(report) ? "" : "-") +
                                                                        UserProxy::formatResource(amount.num())}});
            if (!isOwnAttack(report)) cell.find<Text>("txt_amount").setColor(COLOR_RED);
            ++cells;
        }
        if (!cells) return box.remove();  // his level doesn't know it yet
        // An odd last cell still takes a full row, hence the + 1: three cells make two rows and a
        // height of 44 + 112 + 8 = 164.
        box.setSize({WIDTH, HEADING + float((cells + 1) / 2) * ROW + 8});
    }

    void addPoints() {
        const Value income = report["income"];
        setTexts(list.addRow(part("points")),
            {{"txt_points", number_format(income["basePoint"].num() + income["getAddPoint"].num())}});
    }

    // --- Both sides

    void addSides() {
        Node& row = list.addRow(part("sides"));
        for (bool isOwn : {true, false}) showTeam(row.add(part("team")), isOwn);
    }

    // Fills one half of the row; every figure comes through of(), so both sides share the same
    // part and the same code.
    void showTeam(Node& team, bool isOwn) {
        const std::string alliance = of(isOwn, "GuildShortName").text(), lord = of(isOwn, "Name").text();
        // A loss is a number below zero here. It is shown in red, while 0 or more shows text
        // 105508 instead of a number.
        const int64_t force = of(isOwn, "LostForce").num();
        // A missing id reads as "?" and still counts as a lord; only an id that is there but empty
        // marks raiders and guards.
        const bool isLord = !of(isOwn, "Uid").text("?").empty();  // raiders and guards have none
        setTexts(team, {{"txt_name", !isOwn && isMatrix()         ? stageOf(report)
                                     : isLord && alliance.empty() ? text(105595, lord)
                                                                  : lordName(alliance, lord)},
                           {"txt_force", force < 0 ? number_format(force) : text(105508)},
                           {"txt_sent", number_format(of(isOwn, "AttackArmyNum").num())},
                           {"txt_lost", number_format(of(isOwn, "LostArmyNum").num())},
                           {"txt_wounded", number_format(of(isOwn, "InjuredNum").num())},
                           {"txt_left", number_format(of(isOwn, "SurvivalNum").num())},
                           {"txt_traps", number_format(of(isOwn, "LostTrapNum").num())}});
        if (force < 0) team.find<Text>("txt_force").setColor(COLOR_RED);
        const std::string leader = report["mUid"].text();
        // Under his own lead the picture is the one he has now, not the one in the report. When an
        // ally led the side, "mUid" is the ally's and the reported picture is used.
        const bool isSelf = isOwn && (leader.empty() || leader == UserProxy::uid);
        updateHead(team.find<Image>("img_head"), int(of(isOwn, "Image").num()),
            isSelf ? userProxy.head : of(isOwn, "Head").text());
        // A challenge may have no tile. Both halves test the "m" coordinates, so the place
        // disappears from both or from neither.
        const bool isNowhere = isMatrix() && report["mX"].num() == 0 && report["mY"].num() == 0;
        team.find("place").setVisible(!isNowhere);
        showTile(team.find("place"), int(of(isOwn, "X").num()), int(of(isOwn, "Y").num()), report.record);
    }

    // --- Heroes

    void addHeroes() {
        // Takes the same row as the two sides above, only with a height of its own.
        Node& row = list.addRow(part("sides"));
        row.setSize({WIDTH, 264});
        for (bool isOwn : {true, false}) showHeroes(row.add(part("heroes")), isOwn);
    }

    // A code that the hero table doesn't know gets a card with text 105697 instead of a hero. A
    // missing level counts as 1.
    static std::unique_ptr<Node> cardOf(const Value& hero) {
        const int code = int(hero["code"].num());
        std::unique_ptr<Node> card = config::tempHeroDetail.find(code)
                                         ? std::make_unique<HeroCard>(code, int(hero["level"].num(1)))
                                         : std::make_unique<HeroCard>(text(105697));
        card->setScale(0.75f);
        card->setPlacement({});
        return card;
    }

    // None shows a note, one hero stands alone, and two or more go into a strip that scrolls
    // sideways. As membersOf puts the leader first, the leader's hero, if there is one, opens the
    // strip.
    void showHeroes(Node& panel, bool isOwn) {
        setTexts(panel, {{"txt_title", isOwn ? 123119 : 123120}, {"txt_bonus", number_format(of(isOwn, "HAdd").num())},
                            {"txt_weakening", number_format(of(isOwn, "HReduce").num())}});
        Node& place = panel.find("card");
        Members heroes = membersOf(report, isOwn);
        // Members without a hero have to go before the counting, since the choice between card and
        // strip rests on the number of heroes.
        std::erase_if(heroes, [](auto& member) { return !member["hero"]; });
        panel.find("txt_none").setVisible(heroes.empty());
        if (heroes.size() == 1) place.add(cardOf(heroes[0]["hero"]));
        if (heroes.size() < 2) return;
        panel.find("arrows").setVisible(heroes.size() > 2);  // others stand further on
        auto& strip = place.add<ListView>(ScrollView::Direction::Horizontal);
        strip.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
        for (auto& member : heroes) strip.addRow(part("member")).add(cardOf(member["hero"]));
    }

    // --- What helped each kind of soldiers

    void addBonuses() {
        // A set, so that each kind gets one block however many members brought it, in ascending
        // order. Both sides are gathered, so a kind that only the enemy had is listed too.
        std::set<int> kinds;
        for (bool isOwn : {true, false})
            for (auto& member : membersOf(report, isOwn))
                for (auto [code, toll] : member["army"].members())
                    if (auto* arms = config::tempArms.find(int(toNumber(code))); arms && arms->armytype)
                        kinds.insert(arms->armytype);
        for (int kind : kinds) {
            // The names are numbered by kind: kind 1 has text 123075. The soldiers' kinds must
            // keep step with these texts.
            constexpr int NAMES = 123074;  // "Swordsmen", … follow
            Node& block = list.addRow(part("bonuses"));
            setTexts(block, {{"txt_title", NAMES + kind}});
            for (auto figure : battle::FIGURES) addBonus(block.find("rows"), battle::buffs(kind, figure), figure);
        }
    }

    // Adds up the given buffs for each side. Those of a garrison are left out of the own sum,
    // while the enemy's sum takes all of them.
    void addBonus(Node& to, const std::vector<int>& buffs, battle::Figure figure) {
        // Read by the number of the figure, so the order has to match that of battle::Figure.
        static constexpr const char* ICONS[] = {"force", "defence", "life", "reduce"};
        double own = 0, enemy = 0;
        for (int buff : buffs) {
            if (!battle::isOfGarrison(buff)) own += report["mBuff"][buff].real();
            enemy += report["fBuff"][buff].real();
        }
        // The sums are fractions: 0.25 is written as 25 percent, and exactly 0 as "--".
        auto share = [](double value) { return value == 0 ? "--" : percentText(value * 100); };
        Node& row = to.add(part("bonus"));
        row.find<Image>("img_icon").setPicture(fmt::format("common/soldier_{}.png", ICONS[int(figure)]));
        setTexts(row, {{"txt_own", share(own)}, {"txt_enemy", share(enemy)}});
        // The bar shows his part of both sums: 0.3 against 0.1 gives 75. With nothing on either
        // side it stands in the middle, which also avoids dividing by zero.
        row.find<Bar>("bar").setPercent(own + enemy == 0 ? 50 : float(own / (own + enemy) * 100));
        // The list of buffs is captured as a copy, because the parameter is only a reference and
        // the tap comes later. Without "mBuffDetail" a message is shown instead of the popup.
        setTaps(row, {{"btn_sources", [this, buffs, own, enemy] {
                           if (!report["mBuffDetail"]) return Alert::tell(text(4300034));
                           cls::PopupAlert_BattleReportBuffDetail.show(
                               BuffSources{buffs, own, enemy, report["mBuffDetail"], report["fBuffDetail"]});
                       }}});
    }

    // Held by the screen itself, since the tap handlers read it long after the constructor has
    // returned.
    const Mail report;
};

// Of an attack from which nobody came back.
class SceneBattleReport2 : public MailScreen {
public:
    // Reads the report only while it is being built and has no tap handlers of its own, so it
    // keeps no copy.
    explicit SceneBattleReport2(const Mail& report) : MailScreen(report, outcomeOf(report), headlineOf(report)) {
        setTexts(layout, {{"txt_sender", placeOf(report)}});
        addText(text(105585));
    }
};

// Initialising this constant is what makes both calls; the second is made only if the first
// returns true.
const bool opened =
    cls::SceneBattleReport.opens<SceneBattleReport>() && cls::SceneBattleReport2.opens<SceneBattleReport2>();
}  // namespace
