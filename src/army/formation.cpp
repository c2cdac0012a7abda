// Sets up a saved formation.
#include "army/formation.h"

#include "army/marchplan.h"
#include "army/trooprow.h"
#include "engine/bars.h"
#include "engine/listview.h"
#include "link/request.h"
#include "model/hero.h"
#include "rules/gathering.h"
#include "ui/cells/herocard.h"
#include "ui/doors/army.h"
#include "ui/doors/heroes.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
class SceneTroopMarshalling : public Screen {
public:
    explicit SceneTroopMarshalling(int slot)
        : Screen("layout/Formation.csb", 109323, {.closesAll = true}),
          slot(slot),
          formation(readFormation(slot)),
          list(layout.find<ListView>("list")),
          modes(layout.find("modes")) {
        // amounts() picks its map by the saved assignType, so the saved numbers land in the map of
        // their own mode and the other mode starts out empty.
        amounts() = formation.armys;
        setTexts(layout, {{"txt_troopsLabel", text(109325) + "/" + text(109326)}});
        setTaps(layout, {{"hero",
                             [this] {
                                 cls::PopupChoseHero.show(
                                     on(this, [this](int code) { lead(code); }), true, formation.heroCode);
                             }},
                            {"btn_size", [] { cls::SceneMarchSize.push(); }}, {"btn_rename", [this] { rename(); }},
                            {"btn_mode", [this] { modes.setVisible(!modes.visible()); }},
                            {"by_count", [this] { setMode(Formation::byCount); }},
                            {"by_percent", [this] { setMode(Formation::byPercent); }},
                            {"btn_cancel", [this] { onKeyBack(); }}, {"btn_save", [this] { save(); }}});
        auto& recommends = layout.find<CheckBox>("recommends");
        recommends.setChecked(formation.openRecommend);
        recommends.onChange = [this](bool on) { formation.openRecommend = on; };
        showName();
        // The troops are still unknown here and the capacity is 0; refresh() supplies both and
        // draws the rows again.
        showMode();
        keep(*this, [this] { refresh(); });
    }

private:
    bool byPercent() const { return formation.assignType == Formation::byPercent; }
    // Each mode has its own map, so switching to the other one and back loses nothing. Code that
    // works in both modes goes through here.
    std::map<int, double>& amounts() { return byPercent() ? percentages : counts; }

    // The list is rebuilt only when the troops in the city have changed. It comes before lead(),
    // which sets the capacity and then shows each row by it. What was chosen survives, as it is
    // kept by code in the maps and not in the rows.
    void refresh() {
        if (auto now = proxy::armsProxy.getAvailableArms(); now != troops) {
            troops = std::move(now);
            fillList();
        }
        lead(formation.heroCode);  // the limit may have grown
    }

    // Another hero means another capacity, and with it another share at which a row counts as
    // full, so the rows are shown again. The chosen amounts stay. Without a hero the card shows
    // text 122966 and the power is 0.
    void lead(int code) {
        formation.heroCode = code;
        capacity = marchCapacity(code);
        const Hero* hero = proxy::heroProxy.getHeroByName(code);
        Node& card = layout.find("hero");
        card.removeChildren();
        if (hero) card.add<HeroCard>(hero->code, hero->level);
        else card.add<HeroCard>(text(122966));
        setTexts(layout, {{"txt_heroPower", number_format(hero ? hero->force : 0)}});
        for (TroopRow* row : rows) show(*row);
        showFigures();
    }

    void showName() { setTexts(layout, {{"txt_title", formation.name}}); }

    void rename() {
        // Here the name changes in `formation` alone; save() sends it with the rest.
        auto renamed = on(this, [this](const std::string& name) {
            Toast::show(text(105151));
            formation.name = name;
            showName();
        });
        cls::PopupChangeArmyMarName.show(renamed, formation.name);
    }

    void setMode(int assignType) {
        // The box closes even if the player taps the mode he already has.
        modes.setVisible(false);
        if (formation.assignType == assignType) return;
        formation.assignType = assignType;
        showMode();
    }

    void showMode() {
        struct Look {
            const char *name, *icon, *iconChosen;
            int text;
        };
        constexpr Look LOOKS[] = {
            {"by_count", "ui/c1-1.png", "ui/c1.png", 109330}, {"by_percent", "ui/c2.png", "ui/c2-1.png", 109331}};
        for (auto& look : LOOKS) {
            // The address differs from LOOKS only for the second entry, the one for percent. By
            // count, the first compares false with false and is chosen; the second compares false
            // with true and isn't.
            const bool isChosen = byPercent() == (&look != LOOKS);
            Image& row = layout.find<Image>(look.name);
            row.setPicture(isChosen ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
            row.find<Image>("icon").setPicture(isChosen ? look.iconChosen : look.icon);
            if (!isChosen) continue;
            layout.find<Image>("img_mode").setPicture(look.iconChosen);
            setTexts(layout, {{"txt_mode", look.text}});
        }
        // showFigures() writes no power in percent mode, so an old number would be left standing
        // here.
        layout.find("power").setVisible(!byPercent());
        // A TroopRow is told its mode when it is made, so a change of mode needs new rows.
        fillList();
        showFigures();
    }

    void fillList() {
        list.clear();
        rows.clear();
        // Soldiers may have been lost since the counts were chosen, so these are cut to what
        // getArmsHave gives; percentages are left alone. A kind that has no row now keeps its
        // entry, and total() and save() still include it.
        for (auto& [code, count] : counts) count = std::min(count, double(proxy::armsProxy.getArmsHave(code)));
        for (const Troops& kind : troops) {
            auto& row = list.addRow<TroopRow>(kind, byPercent());
            rows.push_back(&row);
            row.onChange = [this, &row](int64_t wanted) { choose(row, wanted); };
            show(row);
        }
        layout.find("empty").setVisible(rows.empty());
    }

    // By percent, `wanted` comes in hundredths: 2550 is 25.5. With 80 taken by the others and 150
    // soldiers for a capacity of 1000, the limits are 20 and 15, so it becomes 15. By count, 300
    // wanted beside 900 others in a capacity of 1000 becomes 100.
    void choose(TroopRow& row, int64_t wanted) {
        double& amount = amounts()[row.inCity.armsCode];
        // `amount` refers to the entry in the map, so total() includes its old value, which has to
        // come off again.
        const double others = total() - amount;
        amount = byPercent() ? std::min({double(wanted) / 100, 100 - others, shareOfAll(row)})
                             : double(std::min(wanted, capacity - int64_t(others)));
        // The others can exceed the limit after a change to a hero who leads fewer: 900 in a
        // capacity of 800 would give -100.
        amount = std::max(amount, 0.0);
        show(row);
        showFigures();
    }

    // Percent of the march that they would be if all of them went.
    double shareOfAll(const TroopRow& row) const { return 100 * double(row.inCity.num) / double(capacity); }

    void show(TroopRow& row) {
        // The lookup adds a 0 for a kind that has no amount yet, so each kind with a row is also
        // among what save() sends.
        const double amount = amounts()[row.inCity.armsCode];
        // Turns percent back into the hundredths that choose() takes, 25.5 into 2550. The 1e-9
        // keeps a rounding error from making a full row look partly filled.
        if (byPercent()) row.show(std::llround(amount * 100), amount >= shareOfAll(row) - 1e-9);
        else row.show(int64_t(amount), int64_t(amount) >= row.inCity.num);
    }

    double total() {
        double total = 0;
        for (auto& [code, amount] : amounts()) total += amount;
        return total;
    }

    void showFigures() {
        const std::string most = number_format(capacity);
        if (byPercent()) {
            setTexts(layout, {{"txt_troops", percentText(total(), 2) + " / " + most},
                                 {"txt_load", decimal_format(meanLoad(), 2) + " /" + text(109328)}});
            return;
        }
        ArmsCounts soldiers;
        // The map holds doubles for the sake of both modes; load and power are reckoned with whole
        // soldiers.
        for (auto& [code, count] : counts) soldiers[code] = int64_t(count);
        const Hero* hero = proxy::heroProxy.getHeroByName(formation.heroCode);
        setTexts(layout, {{"txt_troops", number_format(int64_t(total())) + "/" + most},
                             {"txt_load", number_format(gathering::loadOf(soldiers, marchBuff(formation.heroCode)))},
                             {"txt_power", number_format(int64_t(powerOf(hero, soldiers)))}});
    }

    double meanLoad() {  // of a soldier
        const Buff buff = marchBuff(formation.heroCode);
        double load = 0, soldiers = 0;
        for (auto& [code, num] : troops) {
            const double share = percentages[code] * double(num);
            load += share * gathering::loadOf(code, buff);
            soldiers += share;
        }
        // With nothing chosen there is no mean, and dividing would give NaN.
        return soldiers > 0 ? load / soldiers : 0;
    }

    void save() {
        // Only the amounts of the current mode are sent, under the code as text: percentages with
        // their fractions, counts as whole numbers. assignType goes along to tell which they are.
        Value armys = Value::map({});
        for (auto& [code, amount] : amounts())
            armys = armys.with(std::to_string(code), byPercent() ? Value(amount) : Value(int64_t(amount)));
        Alert::showLoading();
        // The handler for the screen has its own copy of the name, so the toast names what was
        // sent even if the player renames the formation before the reply.
        Request::send("SAVE_ARMY_MARSHALLING",
            {{"id", slot}, {"name", formation.name}, {"assignType", formation.assignType},
                {"openRecommend", formation.openRecommend}, {"heroCode", formation.heroCode}, {"armys", armys}},
            {.success = applyReply,
                .screen = on(this, [name = formation.name](const Value&) { Toast::show(name + ": " + text(1000)); })});
    }

    const int slot;
    Formation formation;
    std::map<int, double> counts, percentages;  // what the player has chosen in either mode
    std::vector<Troops> troops;                 // in the city
    int64_t capacity = 0;
    ListView& list;
    Node& modes;
    std::vector<TroopRow*> rows;
};
const bool opened = cls::SceneTroopMarshalling.opens<SceneTroopMarshalling>();
}  // namespace
