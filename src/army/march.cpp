// Makes up a march and sends it out.
#include "model/march.h"

#include "army/marchplan.h"
#include "army/soldiers.h"
#include "army/trooprow.h"
#include "engine/listview.h"
#include "engine/sound.h"
#include "link/channel.h"
#include "link/request.h"
#include "model/global.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/herocard.h"
#include "ui/colors.h"
#include "ui/doors/army.h"
#include "ui/doors/heroes.h"
#include "ui/doors/shop.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/dialog.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// `icon` is the start of a file name: the chosen fill adds "_1.png" to it, the others ".png".
struct FillLook {
    int text;
    const char* icon;
};
// The fills count from 1, so entry 0 belongs to fill 1 and is read as FILLS[fill - 1]. The order
// has to match MarchPlan::Fill, as the index is cast to it.
constexpr FillLook FILLS[] = {
    {109343, "ui/peibing_dengji"}, {109344, "ui/peibing_fuzhong"}, {109345, "ui/peibing_sudu"}};  // from bestFirst on

class SceneTroopMarch : public Screen {
public:
    SceneTroopMarch(const Value& message, const MarchSetup& setup)
        : Screen("layout/MarchSetup.csb", MarchPlan::titleOf(int(message["type"].num())), {.closesAll = true}),
          message(message),
          order(read<MarchOrder>(message)),
          setup(setup),
          plan(order, setup.room),
          list(layout.find<ListView>("list")),
          fills(layout.find("fills")),
          formations(layout.find("formations")) {
        Audio::playEffect("sound42");
        loadArmy({});  // with the formations
        setTaps(layout,
            {{"hero", [this] { choseHero(); }}, {"btn_size", [] { cls::SceneMarchSize.push(); }},
                {"btn_energy", [] { cls::SceneEnergy.show(); }}, {"btn_loadHelp", [] { Alert::tell(text(102194)); }},
                {"btn_formation1", [this] { marshallingAmrys(1); }},
                {"btn_formation2", [this] { marshallingAmrys(2); }},
                {"btn_formation3", [this] { marshallingAmrys(3); }},
                {"btn_formations",
                    [this] { toggleFormations(formations, [this](int slot) { marshallingAmrys(slot); }); }},
                {"btn_fill", [this] { fills.setVisible(!fills.visible()); }},
                {"btn_clear", [this] { change([this] { plan.clear(); }); }},
                {"btn_march", [this] { onMarchClick(); }}});
        showOrder();
        for (int fill = 1; fill <= int(std::size(FILLS)); ++fill) {
            Node& row = fills.find(fmt::format("fill_{}", fill));
            setTexts(row, {{"txt_name", FILLS[fill - 1].text}});
            press(row, [this, fill] { change([this, fill] { plan.setFill(MarchPlan::Fill(fill)); }); });
        }
        keep(layout, [this] {
            // Hero and troops are drawn again only if the plan reports a change; the figures are
            // drawn each time, as they also depend on things outside it, such as the player's
            // energy.
            if (plan.refresh()) showHero(), showTroops();
            showFigures();
        });
    }

    // Whatever was chosen before: what the player comes back from may have changed how many he can send.
    void entered() override {
        change([this] { plan.start(); });
    }

private:
    void showOrder() {
        const bool gathers = order.type == March::gather, attacks = order.type == March::attack;
        // Null unless this is an attack on a code found in the table; the target is then shown by
        // its place.
        const auto* monster = attacks ? config::tempMonster.find(order.code) : nullptr;
        const std::string place = placeText(order.toPosX, order.toPosY);
        setTexts(
            layout, {{"txt_targetLabel", text(115224) + ":"},
                        {"txt_target", gathers   ? text(115307)
                                       : monster ? text(monster->name)
                                                 : place},
                        {"txt_troopsLabel", text(109325) + "/" + text(109326)},
                        {"txt_loadLabel", gathers ? 109327 : 109413}, {"txt_march", MarchPlan::titleOf(order.type)}});
        layout.find("target").setVisible(!setup.isTimeArray);
        layout.find("btn_energy").setVisible(attacks);
        layout.find("btn_loadHelp").setVisible(gathers);
        layout.find<Image>("img_load").setPicture(gathers ? "ui/kit/icon_load.png" : "ui/kit/icon_energy.png");
        // showNeed() returns early for the same types, so the two conditions have to be changed
        // together.
        if (!gathers && !attacks) layout.find("need").remove();
        // showFigures() leaves out the time by the same flag.
        if (setup.isTimeArray) layout.find("way").remove();  // they fight at once
    }

    // Changes to the hero, the fill or the whole army go through here: both boxes close, `how`
    // alters the plan, and then everything that shows the plan is drawn from it. Calling the plan
    // directly would leave old numbers on the screen. A count changed in a single row takes a
    // shorter way, in fillList().
    void change(const std::function<void()>& how) {
        fills.setVisible(false);
        formations.setVisible(false);
        how();
        showHero();
        showFill();
        showTroops();
        showFigures();
    }

    void showHero() {
        const Hero* hero = plan.hero();
        Node& card = layout.find("hero");
        card.removeChildren();
        if (hero) card.add<HeroCard>(hero->code, hero->level);
        else card.add<HeroCard>(text(122966));
        setTexts(layout, {{"txt_heroPower", number_format(hero ? hero->force : 0)}});
    }

    void showFill() {
        // A fill of 0 means that none is set. It is shown as speedFirst, but the plan itself isn't
        // changed.
        const int current = plan.fill() ? plan.fill() : MarchPlan::speedFirst;
        layout.find<Image>("img_fill").setPicture(FILLS[current - 1].icon + std::string("_1.png"));
        setTexts(layout, {{"txt_fill", FILLS[current - 1].text}});
        for (int fill = 1; fill <= int(std::size(FILLS)); ++fill) {
            Image& row = fills.find<Image>(fmt::format("fill_{}", fill));
            row.setPicture(fill == current ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
            row.find<Image>("icon").setPicture(FILLS[fill - 1].icon + std::string(fill == current ? "_1.png" : ".png"));
        }
    }

    void showTroops() {
        // Only the codes are compared. If just the numbers differ, the rows stay and setInCity()
        // updates them; new rows are made when the kinds or their order change.
        auto isOf = [](const Troops& troops, const TroopRow* row) { return troops.armsCode == row->inCity.armsCode; };
        if (!std::ranges::equal(plan.troops(), rows, isOf)) list.refill([this] { fillList(); });
        // By now rows and plan.troops() have the same length and order, so one index serves both.
        for (size_t i = 0; i < rows.size(); ++i) {
            rows[i]->setInCity(plan.troops()[i].num);
            showCount(*rows[i]);
        }
        layout.find("empty").setVisible(rows.empty());
    }

    void fillList() {
        // The refill replaces the rows of the list, so the pointers to the old ones have to go
        // first.
        rows.clear();
        for (const Troops& troops : plan.troops()) {
            TroopRow& row = list.addRow<TroopRow>(troops);
            rows.push_back(&row);
            // Only this row and the figures are drawn again. showCount() reads the number back
            // from the plan, so the row shows what the plan holds and not what was entered.
            row.onChange = [this, &row](int64_t count) {
                plan.choose(row.inCity.armsCode, count);
                showCount(row);
                showFigures();
            };
        }
    }

    void showCount(TroopRow& row) {
        const int64_t count = plan.chosen(row.inCity.armsCode);
        row.show(count, count == row.inCity.num);
    }

    void showFigures() {
        const int64_t total = plan.total();
        setTexts(layout, {{"txt_power", number_format(plan.power())},
                             {"txt_troops", number_format(total) + "/" + number_format(plan.capacity())}});
        // With nobody chosen the clock shows 0 instead of the time of an empty march.
        if (!setup.isTimeArray) setTexts(layout, {{"txt_time", clockText(total ? int64_t(plan.seconds()) : 0)}});
        // The total can be above the capacity, and the red tells the player so.
        layout.find<Text>("txt_troops").setColor(total > plan.capacity() ? COLOR_RED : COLOR_INK);
        showNeed();
    }

    void showNeed() {
        const bool gathers = order.type == March::gather;
        if (!gathers && order.type != March::attack) return;
        const int energy = plan.energy();
        setTexts(
            layout, {{"txt_load", gathers ? number_format(plan.load()) : shareText(energy, userProxy.getEnergy())}});
        layout.find<Text>("txt_load").setColor(energy > userProxy.getEnergy() ? COLOR_RED : COLOR_INK);
    }

    // 0 stands for no hero, both for the popup and in the request of tryFormation().
    int heroCode() const { return plan.hero() ? plan.hero()->code : 0; }

    void choseHero() {
        cls::PopupChoseHero.show(
            on(this, [this](int code) { change([this, code] { plan.setHero(code); }); }), false, heroCode());
    }

    void marshallingAmrys(int slot) {
        formations.setVisible(false);
        // A slot that is set up is applied at once. For an empty one the player is asked first; if
        // he agrees, the army is loaded again and the screen to set it up opens after that.
        if (isSaved(slot)) return change([this, slot] { plan.apply(readFormation(slot)); });
        Alert::ask({.words = text(109354), .button = text(109355), .then = on(this, [this, slot] {
                        loadArmy(on(this, [slot] { cls::SceneTroopMarshalling.push(slot); }));
                    })});
    }

    // A time array goes its own way before any other check. Otherwise a hindrance stops the march
    // with a toast, and at most one question follows: about a "go" action already found at the
    // place to gather, or about coming too late for a rally. Both answers lead to the same `send`.
    void onMarchClick() {
        if (setup.isTimeArray) return tryFormation();
        if (const std::string hindrance = plan.hindrance(); !hindrance.empty()) return Toast::show(hindrance);

        auto send = on(this, [this] { plan.send(message, setup.toWorld); });
        if (order.type == March::gather && proxy::marchProxy.getAction(order.toPosX, order.toPosY, "go"))
            Alert::ask({.words = text(104920), .button = text(104921), .then = send});
        else if (comesLate()) Alert::ask({.words = text(122061), .button = text(104921), .then = send});
        else send();
    }

    bool comesLate() const {  // for the rally that it is to join
        // Without both times there is nothing to compare with, so the march doesn't count as late.
        if (order.type != March::joinRally || !order.massTime || !order.massLastTime) return false;
        // The two times are in milliseconds, now() and seconds() in seconds. 1000000 and 300000
        // make 1300; at 1000, a march of 400 seconds arrives at 1400 and is late, while one of 300
        // arrives just in time.
        const double leaves = double(order.massTime + order.massLastTime) / 1000;
        return double(proxy::now()) + plan.seconds() > leaves;
    }

    // Sends the army and its hero with a request of their own instead of plan.send(), and hands
    // the reply to setup.sent, if there is one. An empty army is turned away first.
    void tryFormation() {
        if (!plan.total()) return Toast::show(text(105112));
        Alert::showLoading();
        Request::send("CS_FIGHT_MATRIX", {{"armys", plan.packedArmy()}, {"heroes", heroCode()}},
            {.success = applyReply, .screen = on(this, [this](const Value& reply) {
                 director().pop();
                 if (setup.sent) setup.sent(reply);
             })});
    }

    // Kept whole beside `order`, which holds only the fields that were read from it, because
    // plan.send() is given the message itself.
    const Value message;
    // Has to be declared before `plan`, which is built from it: members are built in the order of
    // their declaration.
    const MarchOrder order;
    const MarchSetup setup;
    MarchPlan plan;
    ListView& list;
    Node &fills, &formations;
    std::vector<TroopRow*> rows;
};
const bool opened = cls::SceneTroopMarch.opens<SceneTroopMarch>();
}  // namespace
