// What the watchtower knows of one march that comes for the player.
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "model/buff.h"
#include "model/building.h"
#include "tables/bonuses.h"
#include "tables/city.h"
#include "tables/resources.h"
#include "tables/war.h"
#include "ui/cells/armyrows.h"
#include "ui/format.h"
#include "ui/screen.h"
#include "world/menu.h"
#include "world/watchtower.h"

namespace {
// Every row but those of the incoming march and of the armies is a named part of this one layout:
// "heading", "sender", "figure", "buff" and "hint".
constexpr const char* FILE = "layout/Scene_MilitaryDetail.csb";

// Those of one kind of soldiers, and of all.
constexpr std::pair<int, int> BUFFS[] = {{buff::archerHealth, buff::troopHealth},
    {buff::archerDefence, buff::troopDefence}, {buff::archerAttack, buff::troopAttack},
    {buff::cavalryHealth, buff::troopHealth}, {buff::cavalryDefence, buff::troopDefence},
    {buff::cavalryAttack, buff::troopAttack}, {buff::siegeHealth, buff::troopHealth},
    {buff::siegeDefence, buff::troopDefence}, {buff::siegeAttack, buff::troopAttack},
    {buff::infantryHealth, buff::troopHealth}, {buff::infantryDefence, buff::troopDefence},
    {buff::infantryAttack, buff::troopAttack}};

// The constructor fills the list once, from top to bottom, and nothing is added later. Most parts
// ask sees() first, and what the tower can't tell is left out or left blank.
class SceneMilitaryDetail : public Screen {
public:
    // Screen has to be built first, as the list is looked up in its layout.
    explicit SceneMilitaryDetail(const IncomingMarch& march)
        : Screen(FILE, config::tempBuilding[building::watchtower].name.id),
          march(march),
          list(layout.find<ListView>("list")) {
        list.addRow<IncomingRow>(march, [this] { onKeyBack(); });
        addSender();
        // A transport shows its load and a scout shows neither load nor troops; every other type
        // goes through addTroops.
        if (march.type == March::transport) addIncome();
        else if (march.type != March::scout) addTroops();
        // The hint closes the list as long as the sight falls short of MoreBuffs, but not for
        // marches from ruins.
        if (!sees(march, Sight::MoreBuffs) && !isFromRuins(march)) list.addRow(Layout::loadPart(FILE, "hint"));
    }

private:
    // The icon is only the middle of the picture's name: "load" becomes ui/kit/icon_load.png.
    void addHeading(const std::string& words, const char* icon) {
        auto& row = list.addRow<FormNode>(FILE, "heading");
        setTexts(row, {{"txt_heading", words}});
        row.find<Image>("img_heading").setPicture(fmt::format("ui/kit/icon_{}.png", icon));
    }

    // Without Origin there is no row at all; with Origin but without LordLevel the row comes with
    // an empty level.
    void addSender() {
        const bool hasOrigin = sees(march, Sight::Origin), hasLevel = sees(march, Sight::LordLevel);
        if (!hasOrigin) return;
        auto& row = list.addRow<FormNode>(FILE, "sender");
        setTexts(row, {{"txt_level", hasLevel ? levelText(senderOf(march)["lv"].num()) : ""},
                          {"txt_origin", placeText(march.fromPosX, march.fromPosY)}});
        // The tap keeps its own copy of the tile and needs nothing from the march later.
        setTaps(row, {{"btn_origin", [tile = Tile{march.fromPosX, march.fromPosY}] { visitTile(tile); }}});
    }

    void addIncome() {
        addHeading(text(105604), "load");
        for (auto [key, amount] : unpacked(senderOf(march)["income"]).members()) {
            auto* resource = findGain(&Resource::key, key);
            // A key that matches no known resource gets no row.
            if (!resource) continue;
            auto& row = list.addRow<FormNode>(FILE, "figure");
            row.find<Image>("img_icon").setPicture(resource->picture);
            setTexts(row, {{"txt_value", number_format(amount.num())}});
        }
    }

    // Total opens this part, Troops adds the soldiers under it, Counts their exact numbers, and
    // Buffs the last section. A rally of two lords with 300 and 200 soldiers gets the heading 500,
    // then one heading of 300 and one of 200, each above its own army.
    void addTroops() {
        if (!sees(march, Sight::Total)) return;
        int64_t all = 0;
        for (auto [uid, lord] : march.enemyInfo.members()) all += countOf(unpacked(lord["army"]));
        addHeading(fmt::format("{}: {}", text(102149), number_format(all)), "army");
        const bool isRally = march.type == March::joinRally;
        for (auto [uid, lord] : march.enemyInfo.members()) {
            const Value army = unpacked(lord["army"]);
            if (isRally) addHeading(nameOf(lord) + ": " + number_format(countOf(army)), "soldier");
            // It goes on instead of returning, so that the other lords of a rally still get their
            // headings.
            if (!sees(march, Sight::Troops)) continue;
            auto& troops = list.addRow<Column>();
            troops.setGap(8);
            troops.setSize({list.size().width, 0});
            addArmy(troops, army, read<Leader>(unpacked(lord["hero"])),
                sees(march, Sight::Counts) ? Known::Exactly : Known::No);
        }
        // These are the buffs of the sender alone, even when several lords march together.
        if (sees(march, Sight::Buffs)) addBuffs(unpacked(senderOf(march)["buff"]));
    }

    // The alliance's short name comes from the march and is the same for all its lords; name and
    // level are the lord's own.
    std::string nameOf(const Value& lord) const {
        const std::string name = lordName(march.guildShortName, lord["userName"].text());
        return sees(march, Sight::LordLevel) ? levelText(name, lord["lv"].num()) : name;
    }

    // The attacker's three buffs need the finer sight and stand alone, while those in BUFFS are
    // sums: 5 for archerHealth and 10 for troopHealth show as 15 under the archers' name.
    void addBuffs(const Value& buffs) {
        addHeading(text(114140), "power");
        if (sees(march, Sight::MoreBuffs))
            for (int code : {buff::attackersAttack, buff::attackersDefence, buff::attackersHealth})
                addBuff(code, buffs[code].real());
        // A buff for all troops is part of every kind's sum, so troopHealth alone already gives
        // four rows.
        for (auto [own, all] : BUFFS) addBuff(own, buffs[own].real() + buffs[all].real());
    }

    // A buff of nothing gets no row, so a lord without buffs shows only the heading.
    void addBuff(int code, double value) {
        if (value == 0) return;
        auto& row = list.addRow<FormNode>(FILE, "buff");
        setTexts(row, {{"txt_name", config::tempBuffList[code].name.id},
                          {"txt_value", "+" + config::tempBuffList[code].written(value, AS_NEEDED)}});
    }

    // This is a copy, so the screen doesn't depend on how long the caller keeps the march.
    const IncomingMarch march;
    ListView& list;
};
}  // namespace

std::unique_ptr<Scene> incomingDetail(const IncomingMarch& march) {
    return std::make_unique<SceneMilitaryDetail>(march);
}
