// The posts in the city: two heroes to a building, and what they bring there.
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "engine/press.h"
#include "hero/appoint.h"
#include "model/building.h"
#include "model/hero.h"
#include "model/user.h"
#include "ui/cells/herocard.h"
#include "ui/cells/tabs.h"
#include "ui/doors/heroes.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::heroProxy;

namespace {
constexpr const char* LAYOUT = "layout/Scene_NewHero_work.csb";
// The index is that of the chosen tab: 0 lists the college, the statue and the storehouse, 1 the
// six others. A further page needs a tab of its own in the constructor.
const std::vector<int> PAGES[] = {{building::college, building::statue, building::storehouse},
    {building::hospital, building::barracks, building::stable, building::archeryRange, building::chariotWorkshop,
        building::trapWorkshop}};

const Building* standing(int code) { return proxy::buildingProxy.getBuildingByCode(code); }
// The statue's posts open with the castle.
int levelOf(const Building& place) {
    return place.code == building::statue ? proxy::userProxy.getLevel() : place.level;
}
// A building that isn't there is not busy.
bool isBusy(int code) {
    const Building* place = standing(code);
    return place && (place->status == building::upgrading || place->status == building::working);
}

// Rows are never changed in place: `refresh()` throws the list away and builds it again from
// `heroProxy` and the buildings. Orders go out through `appoint()`, whose reply replaces the
// stored appointments, so nothing is drawn ahead of the server's answer.
class SceneHeroesWork : public Screen {
public:
    SceneHeroesWork() : Screen(LAYOUT, 110064), list(layout.find<ListView>("list")) {
        for (auto page : {"tab_0", "tab_1"}) tabs.add(layout.find<Button>(page));
        tabs.choose(0);
        // Set after the first tab is chosen, so that choice doesn't run it. On later choices the
        // list is refilled before it is scrolled back to its top.
        tabs.onChoose = [this](int) {
            refresh();
            list.scrollTo(0);
        };
        setTaps(layout, {{"btn_all", [this] { appoint({{"type", FILL_ALL}}); }}});
        keep(*this, [this] { refresh(); });
    }

private:
    // These go to the server as plain numbers, CLEAR as 0, FILL as 1 and FILL_ALL as 2, so their
    // order is part of the message.
    enum Type { CLEAR, FILL, FILL_ALL };

    void appoint(const Value& order) {
        submit({.message = "CS_APPOINT_HERO", .content = order, .success = [](const Value& reply) {
                    heroProxy.setHeroAppoint(reply["heroAppoint"]);  // without it nobody is left
                }});
    }

    void refresh() {
        list.refill([this] {
            for (int code : PAGES[tabs.chosen()]) addBuilding(code);
        });
    }

    // Adds one row: the building with its state, the sum of what its heroes give, both posts and
    // the bonuses. An unbuilt one gets its row too, only with its posts locked, so `place` may be
    // null here.
    void addBuilding(int code) {
        const AppointRow& row = config::tempAppoint[code];
        const Building* place = standing(code);
        const auto heroes = heroProxy.getHeroesAt(code);
        Node& panel = list.addRow(Layout::loadPart(LAYOUT, "building"));
        panel.find<Image>("img_building").setPicture("icon/" + row.icon + ".png");
        double sum = 0;
        for (int hero : heroes) sum += heroProxy.getPostAttribute(code, hero).value;
        // 0 stands for no status and leaves the text empty. `place` is tested first because the
        // other branches read through it.
        const int status = !place                                 ? 0
                           : place->status == building::upgrading ? 109349
                           : place->status == building::working   ? int(row.statues)
                                                                  : 0;
        setTexts(
            panel, {{"txt_name", int(row.name)}, {"txt_status", status ? text(status) : ""},
                       {"txt_sum", fmt::format("{}: {}", text(row.type == 1 ? 123072 : 123073), returnFormat2(sum))},
                       {"txt_introduce", heroes.empty() ? text(row.introduce) : ""}});
        panel.find("txt_introduce").setVisible(heroes.empty());
        for (int number : {1, 2}) fillPost(panel.find(fmt::format("post_{}", number)), code, number);
        // Without heroes the introduction is shown instead, and no bonus lines are added.
        if (!heroes.empty()) addBonuses(panel.find("bonuses"), code, heroes);
    }

    // A single one without a place of his own stands at the second post.
    static int holderOf(int code, int number) {
        // Works on a copy padded with 0, so 0 means that nobody holds the post. With only hero 7,
        // his place 1 puts him at post 1 and leaves post 2 empty; any other place puts him at post
        // 2. With 7 and 9, where 7 has place 2, post 2 gets 7 and post 1 gets 9.
        auto heroes = heroProxy.getHeroesAt(code);
        heroes.resize(2);
        const int first = heroProxy.getPlaceAtPost(heroes[0]) == 1 ? 1 : 2;
        return heroes[number == first ? 0 : 1];
    }

    void fillPost(Node& post, int code, int number) {
        const AppointRow& row = config::tempAppoint[code];
        const Building* place = standing(code);
        // Each post has its own opening level. With `opensAt` 10, a building at level 9 keeps the
        // post locked and one at level 10 opens it.
        const int opensAt = number == 1 ? row.lock1 : row.lock2, holder = holderOf(code, number);
        const bool isOpen = place && opensAt <= levelOf(*place);
        post.find("lock").setVisible(!isOpen);
        post.find("btn_add").setVisible(isOpen && !holder);
        post.find("btn_clear").setVisible(isOpen && holder);
        // A locked post gets only the reason, either the level it waits for or that the building
        // is missing. Returning here also leaves its buttons without handlers.
        if (!isOpen) {
            const std::string name = text(code == building::statue ? 102000 : int(row.name));
            setTexts(post, {{"txt_lock", place ? text(123036, name, opensAt) : text(109350)}});
            return;
        }
        // Captures codes and numbers by value, since the row may have been rebuilt by the time a
        // hero is chosen. The same action serves the empty post's button and a tap on the card of
        // its holder, whom it passes on to the chooser.
        auto replace = [this, code, number, holder] {
            chooseForPost(code, holder, on(this, [this, code, number](int hero) {
                appoint({{"type", FILL}, {"buildcode", code}, {"herocode", hero}, {"idx", number}});
            }));
        };
        setTaps(post, {
                          {"btn_add", unlessBusy(code, replace)},
                          {"btn_clear", unlessBusy(code,
                                            [this, code, number, holder] {
                                                appoint({{"type", CLEAR}, {"buildcode", code},
                                                    {"herocode", std::to_string(holder)}, {"idx", number}});
                                            })},
                      });
        if (holder) press(post.find("card").add<HeroCard>(holder, heroProxy.getLevel(holder)), {.slack = 20}, replace);
    }

    // Wraps a tap so that the building is checked at the moment of tapping. It may have started
    // work since the row was drawn.
    static std::function<void()> unlessBusy(int code, std::function<void()> f) {
        return [code, f = std::move(f)] {
            if (isBusy(code)) Toast::show(text(-7905));
            else f();
        };
    }

    // The first line is the bonus of the post itself, under a flag. After it comes a line for each
    // skill that `skillsAt` yields for this building, hero by hero.
    static void addBonuses(Node& to, int code, const std::vector<int>& heroes) {
        auto add = [&](int buff, double value, const std::string& icon) {
            const BuffText bonus = BuffProxy::getBuffName(buff, value);
            Node& line = to.add(Layout::loadPart(LAYOUT, "bonus"));
            line.find<Image>("img_skill").setPicture(icon);
            setTexts(line, {{"txt_bonus", bonus.name}, {"txt_value", bonus.value}});
        };
        const auto [buff, value] = heroProxy.getPostBonus(code);
        add(buff, value, "ui/kit/icon_flag.png");
        for (int hero : heroes)
            for (auto& skill : heroes::skillsAt(code, heroProxy.statsOf(hero))) {
                // `skillNum` counts from 1 and the config's skills from 0, so skill 2 takes its
                // icon from `skills[1]`.
                auto& row = config::tempHeroDetail[hero].skills[size_t(skill.skillNum) - 1];
                add(skill.buffCode, skill.buffValue, "icon/" + row.skillicon + ".jpg");
            }
    }

    ListView& list;
    Tabs tabs;
};
const bool opened = cls::SceneHeroesWork.opens<SceneHeroesWork>();
}  // namespace
