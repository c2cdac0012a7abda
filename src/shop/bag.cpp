// What the player holds, and the shop where gold buys more of it.
#include "shop/bag.h"

#include "ui/cells/tabs.h"
#include "ui/doors/shop.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::goodsProxy;

namespace {
// Two sets of tabs, views for bag or shop and tabs for the kind of goods, together pick one of
// eight pages in the layout. Each choice goes through refresh, which swaps the visible page and
// redraws the badges.
class SceneGoods : public Screen {
public:
    SceneGoods(int view, int page) : Screen("layout/Scene_Goods.csb", 102160) {
        for (auto name : {"tab_bag", "tab_shop"}) views.add(layout.find<Button>(name));
        for (int i = 0; i < int(TABS.size()); ++i) tabs.add(tabButton(i));
        // Both are chosen before the handlers are set, so refresh first runs when the pair is
        // settled. A view other than 1 opens the bag, and a page of 9 is clamped to 3.
        views.choose(view == 1 ? 1 : 0);
        tabs.choose(std::clamp(page, 0, int(TABS.size()) - 1));
        views.onChoose = tabs.onChoose = [this](int) { refresh(); };
        refresh();
        listenForSwipes();
        keep(*this, [this] { showNews(); });
    }

    void onKeyBack() override {
        Screen::onKeyBack();
        goodsProxy.clearGoodsUpTip();
    }

private:
    static constexpr std::array TABS = {GoodsTab::Resources, GoodsTab::Buff, GoodsTab::War, GoodsTab::Others};

    Button& tabButton(int index) const { return layout.find<Button>(fmt::format("tab_{}", index + 1)); }

    // A page is filled when it is first looked at, and then stays as it is left.
    void refresh() {
        if (shown) shown->setVisible(false);
        const bool isShop = views.chosen() == 1;
        // Bag pages come first, then shop pages: view 1 with tab 2 gives 1 * 4 + 2 = 6, which is
        // page_7.
        const size_t index = size_t(views.chosen()) * TABS.size() + size_t(tabs.chosen());
        shown = &layout.find(fmt::format("page_{}", index + 1));
        shown->setVisible(true);
        showNews();
        // Filling adds content to the page's node, so a second pass would put another set on top
        // of the first.
        if (std::exchange(isFilled[index], true)) return;
        const GoodsTab tab = TABS[size_t(tabs.chosen())];
        if (isShop) addShopPage(*shown, tab);
        else addBagPage(*shown, tab, [this] { tabs.choose(0); });
    }

    void showNews() {
        // In the shop view each badge gets 0, as the counts belong to the bag.
        for (int i = 0; i < int(TABS.size()); ++i)
            setBadge(tabButton(i), views.chosen() == 1 ? 0 : goodsProxy.getUpCount(TABS[size_t(i)]));
    }

    void listenForSwipes() {
        constexpr float WAY = 200;
        Node& area = layout.find("pages");
        area.onTouch({.pressed = [&area](const Touch& touch) { return area.covers(touch.at); },
            .released =
                [this](const Touch& touch) {
                    const float way = touch.at.x - touch.start.x;
                    // A finger that goes from x 500 to 250 has a way of -250 and asks for the next
                    // tab; the same way to the right asks for the one before. At 200 or less
                    // nothing changes.
                    if (std::abs(way) > WAY) tabs.choose(tabs.chosen() + (way > 0 ? -1 : 1));
                },
            .swallows = false,
            .watches = true});
    }

    Tabs views, tabs;
    Node* shown = nullptr;
    std::array<bool, 2 * TABS.size()> isFilled{};
};
}  // namespace

static const bool opened = cls::SceneGoods.opens<SceneGoods>();
