// What recruiting heroes can bring.
#include "engine/place.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/hero.h"
#include "ui/cells/items.h"
#include "ui/doors/heroes.h"
#include "ui/popups/alert.h"
#include "ui/popups/listpopup.h"

using proxy::heroProxy;

namespace {
// A reply is kept in heroProxy.recruitPrizes under its type, so a later popup of that type is
// filled in the constructor without a request.
class PopupAlert_heroJackPot : public ListPopup {
public:
    explicit PopupAlert_heroJackPot(int type) : ListPopup(122455) {
        if (auto known = heroProxy.recruitPrizes.find(type); known != heroProxy.recruitPrizes.end()) {
            show(known->second);
            return;
        }
        Alert::showLoading();
        Request::send("CS_HERO_SKILL_JACKPOL", {{"type", type}},
            {.success = [type](const Value& prizes) { heroProxy.recruitPrizes[type] = prizes; },
                .screen = on(this, [this](const Value& prizes) { show(prizes); })});
    }

private:
    static std::vector<int> codes(const Value& list) {
        std::vector<int> codes;
        for (Value code : list) codes.push_back(int(code.num()));
        return codes;
    }

    void show(const Value& prizes) {
        auto heroes = codes(prizes["rewardListHero"]);
        // The highest colour comes first. The sort is stable, so heroes of one colour keep the
        // order of the reply.
        std::stable_sort(heroes.begin(), heroes.end(),
            [](int a, int b) { return config::tempHeroDetail[a].color > config::tempHeroDetail[b].color; });
        addHeading(108633);
        addCells(heroes, heroItem);
        addHeading(122459);
        // The lambda captures nothing, because addCells() takes a plain function pointer.
        addCells(GoodsProxy::sortPrizes(codes(prizes["rewardListDebris"]), codes(prizes["rewardListGoods"])),
            [](int code) { return goodsItem(code); });
        fit();
    }

    void addCells(const std::vector<int>& codes, Item (*make)(int)) {
        constexpr size_t COLUMNS = 4;
        Row* row = nullptr;
        for (size_t i = 0; i < codes.size(); ++i) {
            // A row begins at 0, 4, 8 and so on, so row is set before its first use. Nine codes
            // give rows of 4, 4 and 1; an empty list gives none.
            if (i % COLUMNS == 0) row = &list.addRow<Row>(), row->setGap(8);
            row->add<ItemCell>(make(codes[i]), true);
        }
    }
};
const bool opened = cls::PopupAlert_heroJackPot.opens<PopupAlert_heroJackPot>();
}  // namespace
