// The trial of arms: a chain of formations to fight, with a chest for each beaten one.
#include "event/timearray.h"

#include "engine/action.h"
#include "engine/bars.h"
#include "engine/listview.h"
#include "link/request.h"
#include "model/notices.h"
#include "model/reward.h"
#include "model/user.h"
#include "ui/cells/countdown.h"
#include "ui/cells/prizes.h"
#include "ui/doors/events.h"
#include "ui/effects/celebration.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/listpopup.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

#include <numeric>

using proxy::userProxy;

// --- Ranks and stages

std::vector<const MilitaryRankRow*> militaryRanks() {
    // The pointers lead into the config table and own nothing. Sorting by code makes the result
    // fit for a binary search by code, as showHeader does it, and puts the highest rank at the
    // back.
    std::vector<const MilitaryRankRow*> ranks;
    for (auto& rank : config::tempMilitaryRank) ranks.push_back(&rank);
    std::ranges::sort(ranks, {}, &MilitaryRankRow::code);
    return ranks;
}

const MilitaryRankRow& militaryRank(int64_t points) {
    auto* rank = findMilitaryRankData(points);
    // With no band found the highest rank is taken. This needs at least one rank in the table,
    // since back() of an empty vector is undefined.
    return rank ? *rank : *militaryRanks().back();
}

int64_t pointsOfStage(const Value& data) {
    const int64_t base = data["basePoint"].num();
    // Each fight takes 2 points off the extra part, but the base stays. With base 10 and extra 20,
    // 3 fights leave 24; 12 fights would leave 6, so 10 is given.
    return std::max(base, base + data["addPoint"].num() - 2 * data["fightNum"].num());
}

Item militaryPoints(int64_t points) {
    return {.picture = "goods/item737.png", .color = 4, .count = number_format(points), .name = text(122261)};
}

static constexpr int IN_VIEW = 5;

// Stages come in blocks of five. The block before the last known one stays in view while one of
// its chests has state 1, which is a chest to be opened; else the block of the current stage is
// shown.
StageView stagesInView(const Value& data, int stages) {
    const int current = int(data["curIndex"].num()) + 1;
    // With 12 known states, before is 11 / 5 - 1 = 1, so indexes 5 to 9 are looked through. With 5
    // or fewer it is -1 and there is no earlier block.
    const int known = int(data["states"].size()), before = (known - 1) / IN_VIEW - 1;
    if (before >= 0)
        for (int i = 0; i < IN_VIEW; ++i)
            if (data["states"][before * IN_VIEW + i].num() == 1) return {before * IN_VIEW + 1, current};
    // Stage 7 of 15 gives 6 as the first in view. Once all 15 are beaten current is 16; it is
    // capped for the block, which starts at 11, but returned as 16, so that each of the 15 counts
    // as beaten.
    return {(std::min(current, std::max(stages, 1)) - 1) / IN_VIEW * IN_VIEW + 1, current};
}

// --- How a fight has ended

namespace {
class LayerWin : public ListPopup {
public:
    // A won fight lists the points, then the goods; a lost one has just a note. The points come
    // from the matrixData of the result, not from what the stage screen still holds.
    explicit LayerWin(const Value& result) : ListPopup(result["isWin"].flag() ? 102139 : 115237) {
        if (result["isWin"].flag()) {
            addGoods(list, {militaryPoints(pointsOfStage(result["matrixData"]))});
            addGoods(list, itemsOf(readRewards(result["curRewards"])));
        } else {
            addNote(text(122267));
        }
        addButton(101274, [this] { close(); });
        fit();
    }
};

// --- The stages

constexpr const char* FILE_NAME = "layout/Scene_TimeArray.csb";

class SceneTimeArray : public Screen {
public:
    SceneTimeArray() : Screen(FILE_NAME, 122252), list(layout.find<ListView>("list")) {
        setTaps(layout, {{"btn_help", [] { Alert::showAddHelp(text(122264)); }}, {"btn_mail", openMailbox},
                            {"btn_ranks", [] { cls::SceneMilitaryRank.push(); }}});
        // The texts are emptied and the bar set to zero, so that nothing from the layout file is
        // taken for a real figure before the reply.
        for (auto* label : {"txt_rank", "txt_next", "txt_points", "txt_place", "txt_stage", "txt_time"})
            setTexts(layout, {{label, ""}});
        layout.find<Bar>("bar_points").setPercent(0);
        keep(*this, {notice::LOGGED_IN_AGAIN}, [this] { load(); });
    }

private:
    void load() {
        // The first handler updates the user's model and needs no screen, so it captures nothing.
        // The second one draws, and is tied to this screen by on.
        Request::send("CS_GET_MATRIX_INFO", {},
            {.success =
                    [](const Value& reply) {
                        userProxy.setMilitaryRewardScoreData(int(reply["matrixRankScore"].num()));
                    },
                .screen = on(this, [this](const Value& reply) {
                    // To be stored first: showHeader and showStages take no arguments and read
                    // state.
                    state = reply;
                    showHeader();
                    showStages();
                })});
    }

    void showHeader() {
        const int64_t points = state["matrixRankScore"].num(), stages = state["indexSum"].num();
        const MilitaryRankRow& rank = militaryRank(points);
        const auto ranks = militaryRanks();
        // Finds the first rank with a higher code, which relies on the order that militaryRanks
        // gives. At the highest rank it is the end: then no next name is shown, and the points
        // stand without a limit.
        const auto next = std::ranges::upper_bound(ranks, rank.code, {}, &MilitaryRankRow::code);
        const auto [low, high] = std::pair(rank.ranknum.low, rank.ranknum.high);
        layout.find<Image>("img_rank").setPicture(fmt::format("ui/MilitaryRank_{}.png", rank.code));
        setTexts(layout, {{"txt_rank", rank.name.id}, {"txt_next", next == ranks.end() ? "" : text((*next)->name)},
                             {"txt_points", next == ranks.end() ? number_format(points) : shareText(points, high)},
                             {"txt_place", text(105816) + ": " + number_format(state["myRank"].num())},
                             {"txt_stage", fmt::format("{}: {}/{}", text(122266),
                                               std::min(state["matrixData"]["curIndex"].num() + 1, stages), stages)}});
        // The bar shows the way through the band of this rank, not from zero: 150 points in a band
        // from 100 to 300 give 25. A band without width counts as 1, and points beyond its ends
        // are clamped.
        layout.find<Bar>("bar_points")
            .setPercent(std::clamp(100 * float(points - low) / float(std::max(1, high - low)), 0.f, 100.f));
        countdown(
            layout.find<Text>("txt_time"), {.end = secondsDown(state["endTime"].num()), .asks = [this] { load(); }});
    }

    void showStages() {
        const Value data = state["matrixData"];
        const StageView view = stagesInView(data, int(state["indexSum"].num()));
        list.clear();
        for (int stage = view.first; stage < view.first + IN_VIEW; ++stage) {
            Node& row = list.addRow<FormNode>(FILE_NAME, "stage");
            row.setName(fmt::format("stage_{}", stage));
            const bool isCurrent = stage == view.current, isBeaten = stage < view.current;
            // A beaten stage has nothing left and a coming one its full strength; the running one
            // alone is worked out from its army.
            const double left = isBeaten ? 0 : isCurrent ? strengthLeft(data) : 1;
            setTexts(row, {{"txt_name", text(122240, stage)}, {"txt_left", percentText(int(left * 100))}});
            row.find<Bar>("bar_left").setPercent(float(left * 100));
            Node& attack = row.find("img_attack");
            attack.setVisible(isCurrent);
            if (isCurrent) attack.run(forever(sequence(scaleTo(0.5, 1.2f), scaleTo(0.5, 1))));
            row.find("img_lock").setVisible(!isCurrent && !isBeaten);
            row.find<Image>("plate").setPicture(isCurrent ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
            // Stages count from 1, states from 0. States are read for beaten stages only; the
            // others get 0, which shows no chest.
            const int chest = isBeaten ? int(data["states"][stage - 1].num()) : 0;
            showChest(row, chest, stage);
            if (isBeaten && chest != 1 && chest != 2) Toast::show(text(122265));
            // Beaten stages take no press. The handler keeps the values of this drawing, and
            // showStages replaces the rows, with their handlers, after each reply.
            if (!isBeaten) press(row.find("plate"), {.slack = 20}, [this, isCurrent, left] { open(isCurrent, left); });
        }
    }

    // The share of soldiers still standing, from 0 to 1: 300 and 200 left of 2000 give 0.25. An
    // empty army gives 0, and a sum of 0 is raised to 1 before the division.
    static double strengthLeft(const Value& data) {
        int64_t left = 0;
        for (auto [code, num] : data["curArmy"].members()) left += num.num();
        return std::clamp(double(left) / double(std::max<int64_t>(1, data["armySum"].num())), 0.0, 1.0);
    }

    // 1 is a chest to be opened, 2 an opened one; with other values the image is hidden. The tap
    // is set for 1 alone, so an opened chest cannot be claimed from its row.
    void showChest(Node& row, int chest, int stage) {
        auto& image = row.find<Image>("btn_chest");
        image.setVisible(chest == 1 || chest == 2);
        image.setPicture(chest == 1 ? "icon/huodongbaoxiang.png" : "icon/huodongbaoxiangkai.png");
        if (chest == 1) setTaps(row, {{"btn_chest", [this, stage] { claim(stage); }}});
    }

    void claim(int stage) {
        // The rewards are booked in success, which does not touch the screen, and shown in the
        // screen handler. The load after that fetches the new states, and with the last chest of a
        // block opened the view can move on.
        submit({.message = "CS_GET_REWARD_MATRIX",
            .content = {{"index", stage}},
            .success = [](const Value& reply) { collectRewards(readRewards(reply["rewards"])); },
            .screen = on(this, [this](const Value& reply) {
                showWinnings(itemsOf(readRewards(reply["rewards"])));
                load();
            })});
    }

    void open(bool isCurrent, double left) {
        // A stage further on is refused first, as its strength is given as 1 and would pass the
        // next check.
        if (!isCurrent) return Toast::show(text(109381));
        if (left <= 0) return Toast::show(text(122265));
        cls::SceneTimeArrayDetail.push(state, on(this, [this](const Value& result) { showResult(result); }));
    }

    // Once this screen is back.
    void showResult(const Value& result) {
        if (result["isWin"].flag()) userProxy.setMilitaryData();  // his place among the others
        // The detail screen reports the result before it pops itself, so the celebration waits 0.1
        // seconds for this screen to be back. The result is captured by value because the
        // reference does not last that long.
        run(sequence(delay(0.1), call([result] {
            celebrate(
                [result]() -> Popup* {
                    auto& popup = showPopup<LayerWin>(result);
                    popup.bounceIn();
                    return &popup;
                },
                result["isWin"].flag());
        })));
    }

    ListView& list;
    // The last reply to CS_GET_MATRIX_INFO. It is also handed to the detail screen, which draws
    // the army, price and rewards from it without asking again.
    Value state;
};
const bool opened = cls::SceneTimeArray.opens<SceneTimeArray>();
}  // namespace
