// An honor city of the player's alliance: its boxes, its special prize, and who has governed each of the four.
#include "engine/layout.h"
#include "engine/listview.h"
#include "kingdom/honorcity.h"
#include "model/user.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/doors/kingdom.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/screen.h"

using proxy::spaProxy;

namespace {
// Fills one list from the shared honor city data, with prizes on the first tab and past governors
// on the second. Both refresh() and a tap on a prize button go through own(), which picks the
// alliance's city to draw from at that moment. No city is stored here: the layer holds just the
// coordinates it was opened with, as a preference among the alliance's cities. The hand-out itself
// happens in another layer, opened through openHandOut() once mayHandOut() agrees.
constexpr const char* LAYOUT = "layout/Layer_UnionHonorCity.csb";
// The special prize is listed only while the chosen city's state equals INCOME; the boxes don't
// depend on the state.
constexpr int BOX = 201268, INCOME = 2;

class LayerUnionHonorCity : public ScreenLayer {
public:
    LayerUnionHonorCity(int x, int y) : ScreenLayer(LAYOUT, 123108, {.help = 123055}), x(x), y(y) {
        // The order of adding gives the tab numbers: prizes are 0 and governors 1, which refresh()
        // reads as false and true.
        tabs.add(layout.find<Button>("tab_prizes"));
        tabs.add(layout.find<Button>("tab_governors"));
        tabs.onChoose = [this](int) { refresh(); };
        tabs.choose(0);
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        list.clear();
        tabs.chosen() ? showGovernors() : showPrizes();
    }

    // The one asked for, else the first, that has some left; none when the alliance holds no city.
    const HonorCity* own(Prize prize) const {
        // A guildId of 0 means no alliance. It is tested in the loop so that cities with a guildId
        // of 0 don't count as the player's own.
        const int64_t alliance = proxy::userProxy.guildId;
        std::vector<const HonorCity*> cities;
        for (auto& city : spaProxy.getData())
            if (alliance && city.guildId == alliance) cities.push_back(&city);
        // Pairs compare by stock first, then by place. If the asked city has 0 left it gives
        // (false, true), and another with 3 left gives (true, false), so the other wins. Among
        // equals max_element keeps the first.
        const auto best = std::ranges::max_element(cities, {},
            [&](auto* city) { return std::pair(prizesLeft(*city, prize) > 0, city->posX == x && city->posY == y); });
        return best == cities.end() ? nullptr : *best;
    }

    void addHeading(int words) {
        Node& heading = list.addRow(Layout::loadPart(LAYOUT, "heading"));
        setTexts(heading, {{"txt_heading", words}});
    }

    void showPrizes() {
        addHeading(122404);
        Node& box = list.addRow(Layout::loadPart(LAYOUT, "box"));
        showItems(box.find("items"), itemsIn(BOX));
        // own() also returns a city whose stock is 0, so the button goes only when the alliance
        // holds no city.
        if (own(Prize::Box)) setTaps(box, {{"btn_boxes", [this] { handOut(Prize::Box); }}});
        else box.find("btn_boxes").remove();

        addHeading(123059);
        const HonorCity* city = own(Prize::Special);
        if (!city || city->state != INCOME) return void(list.addRow(Layout::loadPart(LAYOUT, "nothing")));
        Node& special = list.addRow<FormNode>(LAYOUT, "special");
        showCity(special, *city);
        setTexts(special, {{"txt_place", placeText(city->posX, city->posY)},
                              {"txt_left", fmt::format("{}: {}/{}", text(109325), prizesLeft(*city, Prize::Special),
                                               city->specialRewardsNum.num())}});
        setTaps(special, {{"btn_special", [this] { handOut(Prize::Special); }, "sound23"}});
    }

    static void showCity(Node& card, const HonorCity& city) {
        // Without a table row for these coordinates the card keeps the picture and text of its
        // layout.
        const auto* row = SpaProxy::getHonorCity(city.posX, city.posY);
        if (!row) return;
        card.find<Image>("img_city").setPicture(fmt::format("world/HonorCity_{}.png", row->index));
        setTexts(card, {{"txt_city", row->name.id}});
    }

    void handOut(Prize prize) const {
        // The city is looked up again at the tap, as stock may have changed since the row was
        // drawn. It is tested before mayHandOut(), so no refusal is shown when there is no city.
        const HonorCity* city = own(prize);
        if (city && mayHandOut()) openHandOut(*city, prize);
    }

    void showGovernors() {
        for (auto& city : spaProxy.getData()) {
            // Skipping cities without governors also keeps count - 1 below from wrapping around.
            const size_t count = city.satraps.size();
            if (!count) continue;
            Node& card = list.addRow<FormNode>(LAYOUT, "governors");
            showCity(card, city);
            const Value last = city.satraps[count - 1];
            const std::string name = last["name"].text();
            if (name.empty()) card.find<Image>("img_head").setPicture("hero/1.png");
            else updateHead(card.find<Image>("img_head"), int(last["image"].num(10001)), last["head"].text());
            // An entry without its own number takes the count: the last of 3 is then number 3. One
            // without a name gets the stock portrait and text 123109.
            setTexts(
                card, {{"txt_count", text(123062, last["number"].num(int(count)))},
                          {"txt_name", name.empty() ? text(123109) : lordName(last["guildShortName"].text(), name)}});
            setTaps(card,
                {{"btn_governors", [satraps = city.satraps] { cls::LayerHnorCityBefore.show(satraps); }, "sound23"}});
        }
    }

    const int x, y;
    ListView& list = layout.find<ListView>("list");
    Tabs tabs;
};
const bool opened = cls::LayerUnionHonorCity.opens<LayerUnionHonorCity>();
}  // namespace
