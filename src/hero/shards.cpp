/*
 * Lets the player turn universal shards into those of one hero. `exchangeShards()` opens a popup
 * for him, and its `refresh()` works out from the goods in hand how many are missing for the next
 * step and for the whole star. The two buttons for these only set the chooser's count; the request
 * goes out with the OK button. `universalShards()` gives other pages the same goods with the
 * player's stock.
 */
#include "hero/shards.h"

#include "model/goods.h"
#include "ui/cells/count.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

using proxy::goodsProxy;

namespace {
// The codes of universal shards follow the colour of the hero's own shard, so colour 3 gives
// 201273.
int universalOf(const HeroRow& hero) { return 201270 + config::tempGoods[hero.analysis.code].color; }

class Exchange : public FormPopup {
public:
    Exchange(const Hero& hero, bool staysOpen)
        : FormPopup("layout/Node_NewHero_wanneng.csb"),
          hero(hero.row()),
          stepsLeft(HeroProxy::STEPS_OF_A_STAR - hero.starstep),
          shard(hero.row().analysis.code),
          universal(universalOf(hero.row())),
          staysOpen(staysOpen),
          count(layout.find("count").add<CountChooser>()) {
        setTaps(layout, {{"btn_ok", [this] { exchange(); }}});
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        showItems(layout.find("from"), {universalShards(hero)}, true);
        showItems(layout.find("to"), {goodsItem(shard, goodsProxy.getGoodsNum(shard))}, true);
        count.setRange({.most = goodsProxy.getGoodsNum(universal)});
        const int64_t step = HeroProxy::getStarShards(hero);
        offer("btn_step", step, 122693, 122708);
        // `stepsLeft` is taken when the popup opens. With 3 steps left at 20 shards each, 60 are
        // needed.
        offer("btn_rest", step * stepsLeft, 122694, 122709);
    }

    // Chooses as many as are missing.
    void offer(std::string_view button, int64_t need, int missingText, int enoughText) {
        // Needing 60 with 45 in hand leaves 15 missing. At zero or below the button is disabled
        // and says that there are enough, which also covers a hero with no star left to reach,
        // whose need is 0.
        const int64_t missing = need - goodsProxy.getGoodsNum(shard);
        setTexts(layout, {{button, missing > 0 ? text(missingText, missing) : text(enoughText)}});
        layout.find<Button>(button).setEnabled(missing > 0);
        // Wired again at each refresh, because the handler holds the number missing at that time.
        setTaps(layout, {{button, [this, missing] {
                              // With too few universal shards the count stays as it was.
                              if (missing > goodsProxy.getGoodsNum(universal)) Toast::show(text(102198));
                              else count.setCount(missing);
                          }}});
    }

    void exchange() {
        if (!HeroProxy::getStarShards(hero)) return Toast::show(text(-2708));
        submit({.message = "CS_GOODS_EXCHANGE",
            .content = {{"goodsCode", std::to_string(shard)}, {"convertNum", count.count()}, {"convert", universal}},
            .screen = on(this, [this](const Value&) {
                if (staysOpen) rest(layout.find<Button>("btn_ok"));
                else close();
            })});
    }

    const HeroRow& hero;
    const int stepsLeft, shard, universal;
    const bool staysOpen;
    CountChooser& count;
};
}  // namespace

Item universalShards(const HeroRow& hero) {
    Item item = goodsItem(universalOf(hero));
    item.count = number_format(goodsProxy.getGoodsNum(universalOf(hero)));
    return item;
}

void exchangeShards(const Hero& hero, bool staysOpen) { showPopup<Exchange>(hero, staysOpen); }
