// What the player decides before some marches: how long a rally waits, how deep an exploration goes. And what he hears
// when no march is left to send.
#include "engine/timer.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/march.h"
#include "model/study.h"
#include "model/user.h"
#include "model/world.h"
#include "rules/day.h"
#include "rules/marching.h"
#include "tables/bonuses.h"
#include "tables/offers.h"
#include "ui/cells/count.h"
#include "ui/cells/items.h"
#include "ui/cells/tabs.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/shop.h"
#include "ui/doors/world.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"

namespace {
// Three popups stand between a tap and the marching scene. Two of them gather a choice, the
// waiting time of a rally or the level of an exploration, and pass it with the target to
// openNetSceneMarch. The third sends nothing: it leads to VIP or to the college, or gives way to a
// toast if neither can add a march. They share no state, and the constant at the end registers
// them.
class PopupDeclare : public FormPopup {
public:
    explicit PopupDeclare(const MapObject& target) : FormPopup("layout/Layer_Declare.csb") {
        setTexts(layout, {{"txt_title", 115132}, {"txt_info", 114141}, {"btn_ok", 101274}});
        // Options are added in the order of MINUTES, and march() reads MINUTES again by the chosen
        // index, so the two must stay in step. The layout needs a button for each value, such as
        // btn_30.
        for (int minutes : MINUTES) {
            auto& option = layout.find<Button>(fmt::format("btn_{}", minutes));
            option.setTitle(text(105590, minutes));
            waits.add(option);
        }
        waits.choose(0);
        // The target is captured by copy, since the reference given to the constructor need not
        // last until the tap.
        setTaps(layout, {{"btn_ok", [this, target] { march(target); }}});
    }

private:
    static constexpr int MINUTES[] = {5, 10, 30, 60};

    void march(const MapObject& target) {
        close();
        const int hall = proxy::buildingProxy.getLevel(building::warHall);
        // The choice is sent as a length of time, not as an index: the third option gives 30 *
        // MINUTE. The room for troops depends on the level of the war hall.
        openNetSceneMarch(
            {{"state", "mass"}, {"type", March::joinRally}, {"toPosX", target.x}, {"toPosY", target.y},
                {"uid", target.uid}, {"size", target.size}, {"massLastTime", MINUTES[waits.chosen()] * MINUTE}},
            {.room = marching::rallyRoom(hall, buffOf)});
    }

    Tabs waits;
};

class PopupExplore : public FormPopup {
public:
    explicit PopupExplore(const MapObject& ruins)
        : FormPopup("layout/Layer_Explore.csb"), ruins(ruins), level(layout.find("level").add<CountChooser>()) {
        setTexts(
            layout, {{"txt_title", 108655}, {"txt_info", 108656}, {"txt_description", 108674}, {"btn_ok", 105150}});
        // Set ahead of the range and the count, so that it is in place when the first count
        // arrives. It looks the level up without a check and so relies on a row for each level
        // that can be chosen.
        level.onChange = [this](int64_t chosen) {
            Items finds;
            for (int code : config::tempExplore[int(chosen)].screen) finds.push_back(goodsItem(code));
            showItems(layout.find("finds"), finds, true);
        };
        level.setRange({.most = deepest()});
        level.setCount(deepest());
        setTaps(layout, {{"btn_ok", [this] { march(); }}});
    }

private:
    static int deepest() {  // two beyond what he has passed
        // Steps down from there until the table has a row: 7 passed gives 9, or 8 if the table
        // ends at 8. It stops at 1 without asking whether that row exists.
        int level = proxy::userProxy.passExploreMax + 2;
        while (level > 1 && !config::tempExplore.find(level)) --level;
        return level;
    }

    void march() {
        close();
        openNetSceneMarch({{"type", March::explore}, {"toPosX", ruins.x}, {"toPosY", ruins.y}, {"size", ruins.size},
            {"exploreNum", level.count()}});
    }

    const MapObject ruins;
    // The chooser belongs to the layout, which comes with the base class and so exists before this
    // reference is bound.
    CountChooser& level;
};

class PopupOverMarch : public FormPopup {
public:
    explicit PopupOverMarch(int most) : FormPopup("layout/Layer_OverMarch.csb") {
        constexpr int SECOND_BANNER = 731100, ALL_OUT = -7116;
        auto& study = config::tempCollegeBuff[SECOND_BANNER];
        // With both the study and VIP at their most there is nothing to offer, so the popup
        // withdraws before it sets any text or tap.
        if (proxy::studyProxy.getSkillLevel(study.code) >= study.maxLv && hasMostOfVip()) {
            closeUnseen();
            Toast::show(text(ALL_OUT));
            return;
        }
        setTexts(
            layout, {{"txt_info", text(108863, most, text(study.name))}, {"btn_vip", 114020}, {"btn_college", 108865}});
        setTaps(layout, {{"btn_vip",
                             [this] {
                                 close();
                                 cls::SceneVIP.push();
                             }},
                            {"btn_college", [this] {
                                 close();
                                 // Without a college there is no scene to show, so the player is
                                 // taken to the city instead.
                                 if (proxy::buildingProxy.getBuildingByCode(building::college))
                                     cls::SceneCollege.push();
                                 else openCity();
                             }}});
    }

private:
    static bool hasMostOfVip() {
        // The marches that a VIP level adds, or 0 if its row has no such buff.
        auto marches = [](int level) {
            auto& buffs = config::tempVIP[level].buff;
            auto more = std::ranges::find(buffs, int(buff::extraMarches), [](auto& each) { return int(each.buff); });
            return more == buffs.end() ? 0 : more->value;
        };
        // Marches are compared, not levels: if the top level gives 2 and his gives 2 as well,
        // rising further brings nothing. An inactive VIP counts as room to gain. The top level is
        // the number of rows less one, so levels must run from 0 without gaps.
        return proxy::userProxy.vipIsActive() &&
               marches(proxy::userProxy.getVipLevel()) >= marches(int(config::tempVIP.size()) - 1);
    }
};
// Chained with &&, so a false from one would keep those after it from being registered.
const bool opened = cls::PopupDeclare.opens<PopupDeclare>() && cls::PopupExplore.opens<PopupExplore>() &&
                    cls::PopupOverMarch.opens<PopupOverMarch>();
}  // namespace
