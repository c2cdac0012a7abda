// What the lord should do next, the way there, and the reward.
#include "city/cityview.h"
#include "city/scene.h"
#include "engine/button.h"
#include "engine/notice.h"
#include "link/request.h"
#include "model/equip.h"
#include "model/missions.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/lord.h"
#include "ui/colors.h"
#include "ui/flyin.h"
#include "ui/form.h"
#include "ui/keep.h"
#include "ui/openers.h"

using proxy::buildingProxy;
using proxy::missionsProxy;
using proxy::userProxy;

static std::string titleOf(int mission) {
    auto& row = config::taskConfig[mission];
    return text(row.name, row.para2);
}

static std::string shortAmount(int amount) {
    return amount < 1000 ? fmt::format("+{}", amount) : fmt::format("+{:g}k", amount / 1000.0);
}

namespace {
class TaskTip : public Node {
public:
    TaskTip(Node& layout, CityView& view)
        : tip(layout.find("img_task")),
          title(tip.find<Text>("txt_tip")),
          done(tip.find<Text>("txt_tip_reward")),
          claim(tip.find("txt_tip_1")),
          chapter(layout.find("btn_chapter")),
          view(view) {
        keep(*this, {notice::UPDATE_GIFTMISSION, notice::UPDATE_RECOMMONDMISSION, notice::UPDATE_TASKLIST},
             [this] { refresh(); });
        press(tip, [this] { tapped(); });
        setTaps(layout,
                {{"btn_taskTip", [this] { toggle(); }}, {"btn_chapter", [] { cls::LayerNewGuideTask.show(); }}});
    }

private:
    void refresh() {
        constexpr int TO_CLAIM = -2;
        chapter.setVisible(userProxy.getCapitalInfo()["state"].num() == TO_CLAIM);
        auto* complete = userProxy.isShowCapitalInfo() ? nullptr : missionsProxy.getNoticeGetReward();
        title.setVisible(!complete);
        done.setVisible(complete);
        claim.setVisible(complete);
        if (complete) return done.setText(titleOf(complete->code));
        if (!userProxy.isShowCapitalInfo()) {
            int next = userProxy.getRecommondMission().code;
            return title.setText(next ? titleOf(next) : "");
        }
        auto& task = userProxy.getCapitalInfo();
        title.setText(fmt::format("{} {} ({}/{})", text(int(task["index"].num())), text(int(task["code"].num())),
                                  task["state"].num(), task["total"].num()));
    }

    void toggle() {
        isOpen = !isOpen;
        tip.stopActions();
        tip.run(eased(isOpen ? ease::backOut : ease::backIn, scaleTo(0.2, isOpen ? 1 : 0, 1)));
    }

    void tapped() {
        if (userProxy.isShowCapitalInfo()) cls::LayerNewGuideTask.show();
        else if (auto* mission = missionsProxy.getNoticeGetReward()) getReward(mission->code);
        else if (int next = userProxy.getRecommondMission().code) goTo(next);
    }

    void getReward(int mission) {
        if (std::exchange(isAsking, true)) return;
        Request::send("Mission_Complete", {{"missionCode", mission}},
                      {.success =
                           [](const Value& reply) {
                               applyReply(reply, {"food", "wood", "gold", "showMissions"});
                               userProxy.updateExp(reply["exp"], reply["lv"]);
                               for (Value gift : reply["addGifts"]) proxy::equipProxy.insertEquip(gift);
                           },
                       .screen = on(this, [this, mission](const Value&) { showReward(mission); }),
                       .finished = on(this, [this] { isAsking = false; })});
    }

    // What it brings appears beside the middle and flies to where it is counted.
    void showReward(int mission) {
        auto& row = config::taskConfig[mission];
        Node& layout = *tip.parent();
        const auto [width, height] = layout.size();
        struct Gain {
            const char *kind, *picture, *counter;
            int amount;
        };
        std::vector<Gain> gains;
        for (Gain gain : {Gain{"exp", "icon/renwu_icon_lingzhujingyan.png", "progress_exp", row.exp},
                          {"food", "icon/icon_food.png", "icon_food", row.food},
                          {"wood", "icon/icon_wood.png", "icon_wood", row.wood},
                          {"gold", "icon/icon_gold1.png", "icon_gold", row.gold}})
            if (gain.amount) gains.push_back(gain);

        constexpr float STEP = 130, SIDE = 96;
        float x = width / 2 - STEP * float(gains.size() - 1) / 2;
        for (auto& gain : gains) {
            auto& item = static_cast<Image&>(layout.add(std::make_unique<Image>(gain.picture), 20));
            item.setSize({SIDE, SIDE});
            item.setPosition(x, height / 2);
            item.setScale(0);
            auto& amount = item.add<Text>(shortAmount(gain.amount), 28.f, COLOR_WHITE);
            amount.setOutline(2);
            amount.setAnchor({0.5f, 1});
            amount.setPosition(SIDE / 2, 0);
            Node& counter = layout.find(gain.counter);
            const Vec2 target = layout.toLocal(counter.toWindow({counter.size().width / 2, counter.size().height / 2}));
            item.run(sequence(eased(ease::backOut, scaleTo(0.5, 1)), delay(0.7),
                              together(moveTo(0.5, target), scaleTo(0.5, 0.2f)), removeSelf()));
            if (std::string_view kind = gain.kind; kind == "food" || kind == "wood")
                harvestProducts(kind, 6, layout.toWindow({x, height / 2}));
            x += STEP;
        }
        std::vector<EquipGift> equips;
        for (auto& gift : row.rewards) equips.push_back({gift.code, gift.quality - 1});
        if (!equips.empty()) collectEquipsAnimalNum(equips, true);
    }

    void goTo(int mission) {
        auto& task = config::taskConfig[mission];
        const int site = buildingProxy.getLocByTask(mission);
        switch (task.completeType) {
            case 3:
                if (BuildingProxy::isOuterBuilding(task.completeValue2))
                    buildingProxy.isBuildFromTask = task.completeValue2;
                break;
            case 11:
            case 13:
            case 16: return openWorld();
            case 12:
            case 23: return openWorld({.type = 2, .level = task.completeValue1});
        }
        if (site <= 0) return;
        view.goToLocation(site);
        view.goldFinger(City::spot(site));
        const bool opensMenu = task.completeType == 1 || task.completeType == 2 || task.completeType == 21;
        if (opensMenu && buildingProxy.getBuilding(site)) view.city.tipMenu.add(site);
        else view.city.tipMenu.remove();
    }

    Node& tip;
    Text &title, &done;
    Node &claim, &chapter;
    CityView& view;
    bool isOpen = true, isAsking = false;
};
}  // namespace

void addTaskTip(Node& layout, CityView& view) { layout.add<TaskTip>(layout, view); }
