// The snowman that an alliance builds together: what its members give for it, and what they find in it.
#include "engine/bars.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/territory.h"
#include "model/user.h"
#include "model/world.h"
#include "tables/realm.h"
#include "tables/war.h"
#include "ui/cells/items.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

namespace {
// Each donation goes to the server, its reply updates the guild's data, and the bar is drawn from
// that data again. The popup closes itself once the goal is reached.
class DonationSnowball : public FormPopup {
public:
    DonationSnowball() : FormPopup("layout/Layer_DonationSnowball.csb") {
        // The number names the button and is also sent as the `donationType`. It is captured by
        // value, since the loop goes on changing it.
        for (int kind = 1; kind <= 3; ++kind)
            setTaps(layout, {{fmt::format("btn_{}", kind), [this, kind] { donate(kind); }}});
        const std::string price = number_format(territory::DONATION);
        setTexts(layout, {{"btn_2/txt_price", price}, {"btn_3/txt_price", price}});
        refresh();
    }

private:
    void refresh() {
        const int64_t has = userProxy.getGuildInfo()["guildSnowmanValue"].num(), needs = need();
        setTexts(layout, {{"txt_progress", number_format(has) + "/" + number_format(needs)}});
        // As floats, so that no fraction is lost: 300 of 1200 gives 25.
        layout.find<Bar>("bar").setPercent(100 * float(has) / float(needs));
    }

    // The goal comes from the building's row in the config, and both the bar and the closing of
    // the popup measure against it.
    static int need() { return config::tempAllianceBuilding[AllianceBuildingRow::snowman].totalforce; }

    void donate(int kind) {
        submit({.message = "GUILD_DONATION_SNOWMAN",
            .content = {{"code", territory::SNOWMAN}, {"donationType", kind}},
            .success =
                [kind](const Value& reply) {
                    // The first kind costs a snowball. It is taken from the goods here only if the
                    // reply has no `tools`.
                    if (kind == 1 && !reply["tools"]) proxy::goodsProxy.removeGoods(goods::snowball);
                    Toast::show(text(115808, territory::SNOWBALLS, territory::SNOWBALLS));
                    for (auto* key : {"score", "guildSnowmanValue"}) userProxy.changeGuildInfo(key, reply[key]);
                },
            .screen = on(this, [this](const Value& reply) {
                // Compares the value from the reply, so the donation that completes the snowman
                // closes the popup instead of drawing a full bar.
                if (reply["guildSnowmanValue"].num() >= need()) close();
                else refresh();
            })});
    }
};

class SnowmanEarning : public FormPopup {
public:
    explicit SnowmanEarning(const MapObject& object) : FormPopup("layout/Layer_Snowman.csb") {
        setTexts(layout, {{"txt_title", 109103}, {"txt_place", placeText(object.x, object.y)}});
        setTaps(layout, {{"btn_help", [] { Alert::showAddHelp(text(109119)); }}});
        // Shows the full number until the server has told how many were used; the reply then
        // writes over it.
        showLeft(0);
        // If the table has no such row, both lists of rewards simply stay empty.
        if (auto* row = config::tempExplore.find(territory::SNOWMAN)) {
            showItems(layout.find("row_sure"), itemsOf(row->reward2));
            showItems(layout.find("list_lucky"), itemsOf(row->reward3));
        }
        Request::send("GET_SNOWMAN_EXPLORE_COUNT", {},
            {.screen = on(this, [this](const Value& reply) { showLeft(reply["exploreCount"].num()); })});
    }

private:
    void showLeft(int64_t used) {
        constexpr int64_t MOST = territory::EXPLORATIONS;
        // Counts down from the limit and stops at zero: with a limit of 5, 2 used shows 3/5, and 6
        // used shows 0/5 rather than -1/5.
        setTexts(
            layout, {{"txt_left", fmt::format("{}: {}/{}", text(109114), std::max<int64_t>(0, MOST - used), MOST)}});
    }
};
// The second door is opened only if the first call returned true, as `&&` stops at a false one.
const bool opened = cls::DonationSnowball.opens<DonationSnowball>() && cls::SnowmanEarning.opens<SnowmanEarning>();
}  // namespace
