// The earlier way to make up a march: the idle heroes side by side, and one button that takes as many soldiers as can
// go.
#include "model/march.h"

#include "army/marchplan.h"
#include "army/trooprow.h"
#include "engine/listview.h"
#include "engine/sound.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/system.h"
#include "tables/resources.h"
#include "ui/cells/herocard.h"
#include "ui/colors.h"
#include "ui/doors/army.h"
#include "ui/doors/heroes.h"
#include "ui/doors/shop.h"
#include "ui/format.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/dialog.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
class SceneMarch : public Screen {
public:
    SceneMarch(const Value& message, const MarchSetup& setup)
        : Screen("layout/Scene_March.csb", MarchPlan::titleOf(int(message["type"].num()))),
          message(message),
          order(read<MarchOrder>(message)),
          toWorld(setup.toWorld),
          plan(order, setup.room),
          heroes(layout.find<ListView>("heroes")),
          list(layout.find<ListView>("list")) {
        Audio::playEffect("sound42");
        const bool isHunt = plan.isHunt();
        layout.find<Image>("img_target").setPicture(pictureOf(isHunt));
        setTexts(layout, {{"txt_target", isHunt ? text(119013) + std::to_string(plan.energy())
                                                : placeText(order.toPosX, order.toPosY)},
                             {"txt_march", order.type == March::reinforce ? 108728 : 105150}});
        setTaps(layout, {{"btn_info",
                             [isHunt] {
                                 if (isHunt) cls::SceneEnergy.show();
                                 else Alert::tell(text(102194));
                             }},
                            {"btn_add", [] { cls::SceneMarchSize.push(); }}, {"btn_select", [this] { selectAll(); }},
                            {"btn_march", [this] { march(); }}});
        // Rows are rebuilt only when plan.refresh() returns true; otherwise the cards and troop
        // rows stay as they are.
        keep(*this, [this] {
            if (plan.refresh()) showHeroes(), showTroops();
        });
    }

    // What the player comes back from may have changed how many he can send.
    void entered() override {
        // The plan has to be started and its fill set before anything is drawn, since both show
        // methods read the leader and the counts back from it.
        plan.start();
        plan.setFill(MarchPlan::byHand);
        showHeroes();
        showTroops();
    }

private:
    std::string pictureOf(bool isHunt) const {
        // Null when no resource has order.code as its field; a gathering march then falls through
        // to one of the two general icons.
        auto* resource = findGain(&Resource::field, order.code);
        if (order.type == March::gather && resource) return resource->picture;
        return isHunt ? "ui/kit/icon_energy.png" : "ui/kit/icon_load.png";
    }

    void showHeroes() {
        heroes.clear();
        const auto idle = proxy::heroProxy.getIdleHeros();
        for (const Hero* hero : idle) {
            // The handlers below run long after this loop, so they take copies of code and level
            // rather than the Hero pointer.
            const int code = hero->code, level = hero->level;
            auto& card = heroes.addRow<HeroCard>(code, level);
            press(card, {.slack = 20}, [this, code] { lead(code); });
            auto& mark = card.add<Image>("ui/kit/help.png");
            mark.setSize({40, 40});
            mark.setPosition(card.size().width - 24, card.size().height - 20);
            press(mark, [code, level] { cls::PopupHeroInfo.show(code, level); });
        }
        layout.find("txt_noHero").setVisible(idle.empty());
        showLeader();
    }

    void lead(int code) {
        plan.setHero(code);
        showLeader();
        showFigures();
    }

    // Marks the leader by full opacity and dims the others. Card i stands for idle hero i, so the
    // cards must have been built from the same idle heroes in the same order. That is why
    // showHeroes() adds exactly one card per hero and calls this last.
    void showLeader() {
        const auto idle = proxy::heroProxy.getIdleHeros();
        for (size_t i = 0; i < idle.size(); ++i)
            heroes.content().children()[i]->setOpacity(idle[i] == plan.hero() ? 255 : 130);
    }

    void showTroops() {
        list.clear();
        // rows holds plain pointers to the rows in list, so the two are emptied together;
        // showFigures() would otherwise follow pointers to rows that are gone.
        rows.clear();
        for (const Troops& troops : plan.troops()) {
            auto& row = list.addRow<TroopRow>(troops);
            rows.push_back(&row);
            // A row reports only its new count. The plan keeps it, and showFigures() then writes
            // the plan's counts back to each row, so the plan stays the one source of what is
            // shown.
            row.onChange = [this, code = troops.armsCode](int64_t count) {
                plan.choose(code, count);
                showFigures();
            };
        }
        layout.find("txt_noTroops").setVisible(rows.empty());
        showFigures();
    }

    void showFigures() {
        for (auto* row : rows) {
            const int64_t count = plan.chosen(row->inCity.armsCode);
            // The second argument says that the whole stock goes: true for 500 chosen of 500 in
            // the city, false for 499.
            row->show(count, count == row->inCity.num);
        }
        const int64_t total = plan.total();
        // With nobody chosen the time is put at 0 without asking the plan for its seconds, and the
        // load below turns red.
        setTexts(layout, {{"txt_troops", number_format(total) + "/" + number_format(plan.capacity())},
                             {"txt_load", number_format(plan.load())},
                             {"txt_time", clockText(total ? int64_t(plan.seconds()) : 0)}});
        layout.find<Text>("txt_load").setColor(total ? COLOR_INK : COLOR_RED);
    }

    void selectAll() {
        // The button works as a switch: with nothing chosen it asks for bestFirst, with at least
        // one soldier chosen it goes back to byHand.
        plan.setFill(plan.total() ? MarchPlan::byHand : MarchPlan::bestFirst);
        showFigures();
    }

    void march() {
        // A non-empty hindrance is the text to show, and it ends the attempt before anything is
        // sent.
        if (const std::string hindrance = plan.hindrance(); !hindrance.empty()) return Toast::show(hindrance);
        auto send = on(this, [this] { plan.send(message, toWorld); });
        // Only gathering asks first, and only if a "go" march to the same place is found; the
        // other cases send at once. The question gets the same send, so both ways end in one
        // plan.send().
        if (order.type != March::gather || !proxy::marchProxy.getAction(order.toPosX, order.toPosY, "go")) send();
        else Alert::ask({.words = text(104920), .button = text(104921), .then = send});
    }

    const Value message;
    const MarchOrder order;
    const bool toWorld;
    // Built from order, so it must stay declared below it: members are initialised in the order of
    // their declaration, not of the constructor's list.
    MarchPlan plan;
    ListView &heroes, &list;
    std::vector<TroopRow*> rows;
};
const bool opened = cls::SceneMarch.opens<SceneMarch>();
}  // namespace
