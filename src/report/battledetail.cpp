// Everyone who took part in a battle, and how each kind of his troops fared.
#include "engine/layout.h"
#include "model/army.h"
#include "report/battle.h"
#include "tables/war.h"
#include "ui/format.h"
#include "ui/popups/listpopup.h"

constexpr const char* FILE_NAME = "layout/Node_BattleDetail.csb";

namespace {
// One list for both sides: the column titles, then the attackers, then the defenders, each side
// under its own ribbon. A member is a name row followed by rows for the hero and the troops.
class BattleDetail : public ListPopup {
public:
    explicit BattleDetail(const Mail& report) : ListPopup(115138) {
        list.addRow(Layout::loadPart(FILE_NAME, "columns"));
        const bool isOwnAttack = report["isAttack"].num() == 1;
        addSide(105559, "ui/kit/ribbon_crimson.png");
        // Passing isOwnAttack picks the attackers in either case: his own side if he attacked, the
        // other one if he was attacked.
        for (auto& member : membersOf(report, isOwnAttack)) addMember(member, true);
        addSide(105560, "ui/kit/ribbon_blue.png");
        Members defenders = membersOf(report, !isOwnAttack);
        // Puts defenders with traps ahead of the others. The sort is stable, so apart from that
        // the leader stays first and the rest keep their order.
        std::ranges::stable_sort(defenders, std::greater{}, [](auto& member) { return bool(member["trapDetails"]); });
        for (auto& member : defenders) addMember(member, false);
        fit();
    }

private:
    struct Count {  // none of what doesn't apply
        // An empty Value means that the figure doesn't apply and is written "~", which keeps it
        // apart from a real 0.
        Value number = {};
        std::string text() const { return number ? number_format(number.num()) : "~"; }
    };

    void addSide(int name, const char* ribbon) {
        Node& flag = list.addRow(Layout::loadPart(FILE_NAME, "side"));
        flag.find<Image>("ribbon").setPicture(ribbon);
        setTexts(flag, {{"txt_side", name}});
    }

    // The hero leads, then come his soldiers, and at the end what stands still.
    void addMember(const Value& member, bool attacks) {
        setTexts(list.addRow(Layout::loadPart(FILE_NAME, "member")), {{"txt_name", member["name"].text()}});
        // An attacker without a known hero gets a row that says so; a defender without one gets no
        // row for it.
        if (auto* hero = config::tempHeroDetail.find(int(member["hero"]["code"].num()))) addHero(member["hero"], *hero);
        else if (attacks) list.addRow(Layout::loadPart(FILE_NAME, "leaderless"));
        addTroops(member["army"]);
        if (attacks) return;
        // Traps can't be wounded, so that column shows "~" for them.
        addTroops(member["trapDetails"], false);
        for (auto [key, tower] : member["arrowTowerDetails"].members())
            addRow(fmt::format("icon/army_{}_icon1.png", tower["code"].num()), {}, {}, {tower["kill"]}, {});
    }

    // A hero has no count of those left or lost. One that "isLost" marks with 1 shows a 1 among
    // the wounded, any other "~".
    void addHero(const Value& hero, const HeroRow& row) {
        Node& line = addRow("hero/" + row.pic + ".png", {}, {}, {hero["kill"]},
            {hero["isLost"].num() == 1 ? Value(1) : Value()}, "hero");
        // The layout has six stars and only the missing ones are changed: a hero with 4 stars has
        // stars 5 and 6 switched off.
        for (int star = row.star + 1; star <= 6; ++star)
            line.find<Image>(fmt::format("star_{}", star)).setPicture("ui/kit/star_off.png");
    }

    void addTroops(const Value& tolls, bool areWounded = true) {
        auto troops = EmailProxy::sortTroops(tolls);
        // Walks backwards, so the rows stand in the reverse of the order that sortTroops gives.
        for (auto each = troops.rbegin(); each != troops.rend(); ++each)
            addRow(TrainProxy::getArmsImage(each->code).icon + "_icon1.png", {each->value["survival"]},
                {each->value["lost"]}, {each->value["kill"]}, {areWounded ? each->value["wounded"] : Value()});
    }

    // `kind` names the part of the layout to load; each such part must have the icon and the four
    // texts that are filled in here.
    Node& addRow(const std::string& icon, const Count& left, const Count& lost, const Count& kills,
        const Count& wounded, const char* kind = "troops") {
        Node& row = list.addRow(Layout::loadPart(FILE_NAME, kind));
        row.find<Image>("img_icon").setPicture(icon);
        setTexts(row, {{"txt_left", left.text()}, {"txt_lost", lost.text()}, {"txt_kills", kills.text()},
                          {"txt_wounded", wounded.text()}});
        return row;
    }
};
}  // namespace

void showBattleDetail(const Mail& report) { showPopup<BattleDetail>(report); }
