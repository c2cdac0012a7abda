// Where the bonuses on one line of a battle report come from: the player's side by side with his enemy's.
#include "engine/bars.h"
#include "engine/layout.h"
#include "model/buff.h"
#include "tables/bonuses.h"
#include "tables/war.h"
#include "ui/doors/mail.h"
#include "ui/format.h"
#include "ui/popups/listpopup.h"

// Takes a fraction, 0.15 for 15 percent. Only an exact 0 becomes "--", which is why small
// remainders are set to 0 before they get here.
static std::string shareText(double share) { return share == 0 ? "--" : percentText(share * 100); }

// Adds up the values of the given buffs, leaving out those in `without`.
static double sum(const Value& values, const std::vector<int>& buffs, std::initializer_list<int> without = {}) {
    double total = 0;
    for (int buff : buffs)
        if (std::find(without.begin(), without.end(), buff) == without.end()) total += values[buff].real();
    return total;
}

namespace {
// A heading, one row for each source in the player's details, and a last row for what these
// sources don't account for.
class PopupAlert_BattleReportBuffDetail : public ListPopup {
public:
    PopupAlert_BattleReportBuffDetail(const BuffSources& sources)
        : ListPopup(sources.buffs.empty() ? 0 : config::tempBuffList[sources.buffs.back()].name) {
        addRow("", text(122034), text(122035), {});
        // Both begin as the totals of the report line, and each row takes its share away.
        double ownRest = sources.own, enemyRest = sources.enemy;
        for (auto [source, values] : sources.ownDetail.members()) {
            // The garrison buffs are left out on the player's side only; what sources.own contains
            // of them remains for the last row.
            double own = sum(values, sources.buffs, {buff::garrisonAttack, buff::garrisonDefence});
            double enemy = sum(sources.enemyDetail[source], sources.buffs);
            addRow(text(int(toNumber(source))), shareText(own), shareText(enemy), partOf(own, enemy));
            ownRest -= own, enemyRest -= enemy;
        }
        constexpr double LEAST = 0.01;  // less comes of rounding
        // This also catches a remainder below zero, so partOf never gets a negative share in the
        // last row.
        if (ownRest <= LEAST) ownRest = 0;
        if (enemyRest <= LEAST) enemyRest = 0;
        addRow(text(122029), shareText(ownRest), shareText(enemyRest), partOf(ownRest, enemyRest));
        fit();
    }

private:
    // The player's part of the bar in percent: 0.3 against 0.1 gives 75. Where neither has
    // anything it stands in the middle, as there would be a division by zero.
    static float partOf(double own, double enemy) { return own + enemy == 0 ? 50 : float(own / (own + enemy) * 100); }

    void addRow(
        const std::string& source, const std::string& own, const std::string& enemy, std::optional<float> part) {
        Node& row = list.addRow(Layout::loadNode("layout/Node_BattleReportBuffDetail_Item.csb"));
        setTexts(row, {{"txt_source", source}, {"txt_own", own}, {"txt_enemy", enemy}});
        // The heading passes no part and so shows no bar.
        row.find("track").setVisible(part.has_value());
        row.find<Bar>("bar").setPercent(part.value_or(0));
    }
};
const bool opened = cls::PopupAlert_BattleReportBuffDetail.opens<PopupAlert_BattleReportBuffDetail>();
}  // namespace
