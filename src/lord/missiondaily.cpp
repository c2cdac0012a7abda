/*
 * Shows the quests of the day as a table of cards, with the day's points on a bar and the chests
 * that they open along it. addDailyQuests() adds one DailyQuests node to the page; its constructor
 * counts and places the chests, and refresh() then brings bar, chests and table in line with
 * dailyRewardProxy. The table asks for its cards by their index in the sorted list, so sorting has
 * to come before the reload. A tap on a card or a chest leads to a popup, or to a toast if there
 * is nothing to open.
 */
#include "engine/bars.h"
#include "engine/particles.h"
#include "engine/place.h"
#include "engine/tableview.h"
#include "lord/mission.h"
#include "model/missions.h"
#include "model/shop.h"
#include "model/user.h"
#include "tables/offers.h"
#include "ui/cells/countdown.h"
#include "ui/cells/packages.h"
#include "ui/doors/lord.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

using proxy::dailyRewardProxy;

std::string iconOf(const DailyQuestRow& quest) {
    // An icon "item7" becomes "goods/item7.png", while "sword" becomes "icon/sword.png".
    return (quest.icon.starts_with("item") ? "goods/" : "icon/") + quest.icon + ".png";
}

// The level that the quest names is enough: a quest of level 5 is locked at 4 and open at 5.
static bool isLocked(const DailyQuestRow& quest) { return proxy::userProxy.getLevel() < quest.lv; }
static bool isComplete(const DailyQuestRow& quest) { return dailyRewardProxy.getSteps(quest) >= quest.phase; }

namespace {
class QuestCard : public FormNode {
public:
    QuestCard() : FormNode("layout/Node_DailyReward_Item.csb") {
        press(find("card"), {.scale = 0.95f, .slack = 20}, [this] { open(); });
    }

    void show(const DailyQuestRow& row) {
        // A card can be given another quest later, so a tap goes by the one shown last. The
        // pointer leads into the config table and stays good when the list of quests is cleared.
        quest = &row;
        // Both numbers become floats before the division, or 2 of 5 steps would count as 0. Steps
        // beyond the goal are cut: 7 of 5 is still 100 percent.
        const float share = std::min(float(dailyRewardProxy.getSteps(row)) / float(row.phase), 1.f);
        const bool locked = isLocked(row);
        auto& icon = find<Image>("img_icon");
        icon.setPicture(iconOf(row));
        icon.setGray(locked);
        setTexts(*this, {{"txt_title", int(row.name)}, {"txt_point", signedText(row.point)},
                            {"txt_percent", percentText(int(share * 100))}});
        find<Bar>("bar_progress").setPercent(share * 100);
        // A locked quest shows the lock alone, even if its steps are already done.
        find("img_done").setVisible(!locked && share >= 1);
        find("img_lock").setVisible(locked);
    }

private:
    void open() {
        if (isLocked(*quest)) Toast::show(text(133007, quest->lv));
        else cls::DetailReward.show(quest->code);
    }

    const DailyQuestRow* quest = nullptr;
};

class DailyQuests : public Node {
public:
    explicit DailyQuests(Node& page) : page(page), table(page.find<TableView>("list_daily")) {
        table.setColumns(3);
        table.setCells([] { return std::make_unique<QuestCard>(); },
            [this](QuestCard& card, int index) { card.show(*quests[size_t(index)]); });
        while (page.seek(nameOf(count + 1))) ++count;
        // The loop above has counted the chests by their names, from dailyboxbg_1 up to the first
        // one missing. The names must therefore have no gaps, and the proxy must know the points
        // of each chest counted.
        for (int box = 1; box <= count; ++box) placeBox(box);
        if (Node* packages = page.seek("packages")) addPackages(*packages);
        keep(*this, [this] { refresh(); });
    }

private:
    static std::string nameOf(int box) { return fmt::format("dailyboxbg_{}", box); }
    Button& boxAt(int box) const { return page.find<Button>(nameOf(box)); }
    // The last chest marks the full bar: if it needs 100 points, 40 points are a share of 0.4.
    // count must be final before this is called, and at least 1. The result can exceed 1.
    float shareOf(int points) const { return float(points) / float(dailyRewardProxy.boxes[size_t(count) - 1]); }

    // Where the bar reaches its points; they take turns above and below it.
    void placeBox(int box) {
        constexpr float OFF = 56;
        auto& button = boxAt(box);
        const int points = dailyRewardProxy.boxes[size_t(box) - 1];
        // The share is counted from the middle: 40 of 100 points give 0.4 - 0.5 = -0.1, a little
        // left of the centre.
        button.setPlacement({{.shift = Length{0, shareOf(points) - 0.5f}}, {.shift = Length{box % 2 ? OFF : -OFF}}});
        button.find<Text>("txt_points").setText(number_format(points));
        button.onTap([this, box] {
            // The state is read at the tap, so a chest opened since then answers with the toast.
            if (dailyRewardProxy.getBoxState(box)) Toast::show(text(133192));
            else cls::RewardBox.show(box);
        });
    }

    void refresh() {
        countdown(page.find<Text>("text_time"), {.end = dailyRewardProxy.getRefreshTime(), .write = [](int64_t left) {
                                                     return text(115824, clockText(left));
                                                 }});
        const int points = dailyRewardProxy.getPoints();
        setTexts(page, {{"text_score", text(133200) + number_format(points)}});
        // Points beyond the last chest must not push the bar and its trail past the end.
        const float share = std::min(shareOf(points), 1.f);
        page.find<Bar>("bar_points").setPercent(100 * share);
        page.find("trail").setPlacement({.across = {.fromStart = Length{0, share}}});
        page.find("trail").setVisible(points > 0);
        for (int box = 1; box <= count; ++box) showBox(box, points);
        // The cells read the list by index, so it has to be complete and in order before the table
        // is reloaded.
        sortQuests();
        table.reload(quests.size(), 196);
    }

    void showBox(int box, int points) {
        constexpr int GLOW = 1000;
        auto& button = boxAt(box);
        const int needed = dailyRewardProxy.boxes[size_t(box) - 1];
        const bool isOpen = dailyRewardProxy.getBoxState(box);
        button.setPicture(isOpen            ? "icon/huodongbaoxiangkai.png"
                          : points < needed ? "icon/huodongbaoxianghui.png"
                                            : "icon/huodongbaoxiang.png");
        // refresh() comes here again and again; without this the glows would pile up, and an
        // opened chest would keep its own.
        if (Node* glow = button.child(GLOW)) glow->remove();
        if (isOpen || points <= needed) return;
        auto glow = std::make_unique<Particles>("particle/huodongbaoxiang01.plist");
        glow->add<Particles>("particle/huodongbaoxiang02.plist");
        glow->setPosition(button.size().width / 2, button.size().height / 2);
        button.add(std::move(glow), -1, GLOW);
    }

    // What can be done now comes first.
    void sortQuests() {
        quests.clear();
        for (auto& quest : config::tempDailyQuest) quests.push_back(&quest);
        // False sorts before true, and the lock counts first: open quests still to do, then those
        // done, then the locked ones. Within a group the stable sort keeps the order of the
        // config.
        std::ranges::stable_sort(
            quests, {}, [](auto* quest) { return std::pair(isLocked(*quest), isComplete(*quest)); });
    }

    static void addPackages(Node& in) {
        // The kind is drawn once, from the constructor, so a refresh does not swap the packages on
        // offer.
        auto packages = packagesOf(proxy::shopProxy.drawPackageKind());
        std::ranges::stable_sort(packages, {}, &PackageRow::lv);
        showPackages(in, packages);
    }

    Node& page;
    TableView& table;
    int count = 0;  // of the boxes that the page shows
    std::vector<const DailyQuestRow*> quests;
};
}  // namespace

void addDailyQuests(Node& page) { page.add<DailyQuests>(page); }
