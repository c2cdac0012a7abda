// What an honor city brings: the prizes of its first victory, and what all four give their holders.
#include "engine/layout.h"
#include "engine/listview.h"
#include "kingdom/honorcity.h"
#include "model/buff.h"
#include "model/user.h"
#include "ui/cells/items.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/doors/kingdom.h"
#include "ui/popups/toast.h"

namespace {
constexpr const char* LAYOUT = "layout/Layer_HonorCity.csb";

// Both tabs fill the same list, which is cleared at each change. The first shows the city at x, y
// with its prizes, the second every city with what it hands out.
class LayerHonorCityReward : public FormPopup {
public:
    LayerHonorCityReward(int x, int y) : FormPopup(LAYOUT), x(x), y(y) {
        setTaps(layout, {{"btn_hand_out",
                            [x, y] {
                                if (!proxy::userProxy.guildId) Toast::show(text(108105));
                                else cls::LayerUnionHonorCity.show(x, y);
                            },
                            "sound23"}});
        // The order of adding gives the tabs their numbers: 0 leads to showFirst(), any other to
        // showAll().
        tabs.add(layout.find<Button>("tab_first"));
        tabs.add(layout.find<Button>("tab_all"));
        tabs.onChoose = [this](int tab) {
            list.clear();
            tab ? showAll() : showFirst();
        };
        // Comes after onChoose is set, because this first choice is what fills the list.
        tabs.choose(0);
    }

private:
    void showFirst() {
        const HonorCity* city = citiesOnMap().getCity(x, y);
        // Without a city at this place the list stays empty.
        if (!city) return;
        // One heading for each entry of firstRewards, paired by index, so both must have the same
        // length and order.
        static constexpr int TIERS[] = {123047, 123049, 123065};
        Node& prizes = list.addRow(Layout::loadPart(LAYOUT, "prizes"));
        for (size_t i = 0; i < std::size(TIERS); ++i) {
            Node& prize = prizes.add<FormNode>(LAYOUT, "prize");
            setTexts(prize, {{"txt_prize", TIERS[i]}});
            showItems(prize.find("items"), itemsOf(city->firstRewards[i]), true);
        }
        // No items on the card here, as the prizes already stand above it.
        addCity(*city, false);
    }

    void showAll() {
        for (auto& city : citiesOnMap().getData()) addCity(city, true);
    }

    void addCity(const HonorCity& city, bool hasReward) {
        constexpr int MOST = 2;
        const auto* row = SpaProxy::getHonorCity(city.posX, city.posY);
        // A city that the table doesn't know gets no card.
        if (!row) return;
        Node& card = list.addRow<FormNode>(LAYOUT, "city");
        card.find<Image>("img_city").setPicture(fmt::format("world/HonorCity_{}.png", row->index));
        setTexts(card, {{"txt_city", row->name.id}});
        int line = 0;
        for (auto [code, value] : city.buffList.members()) {
            if (++line > MOST) break;
            const BuffText buff = BuffProxy::getBuffName(int(toNumber(code)), value.real());
            setTexts(card, {{fmt::format("txt_buff_{}", line), text(buff.name) + " " + buff.value}});
        }
        // Hides the lines left over: after one buff line goes from 1 to 2 and txt_buff_2 is
        // hidden; after a break at 3 it goes to 4 and nothing is.
        for (++line; line <= MOST; ++line) card.find(fmt::format("txt_buff_{}", line)).setVisible(false);
        if (hasReward) showItems(card.find("items"), specialOf(city));
    }

    const int x, y;
    // Set before the constructor's body runs, which tabs.choose(0) relies on.
    ListView& list = layout.find<ListView>("list");
    Tabs tabs;
};
const bool opened = cls::LayerHonorCityReward.opens<LayerHonorCityReward>();
}  // namespace
