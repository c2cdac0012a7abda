// What a fortress or the snowman takes, and how far the alliance is.
#include "engine/bars.h"
#include "engine/press.h"
#include "model/territory.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/listpopup.h"

using proxy::territoryProxy;

namespace {
// Shows each condition for a building as a row with a bar, with the numbers taken from the
// BuildCheck of territoryProxy. The same popup serves the numbered fortresses and the snowman; the
// latter differs in its texts, in its second condition and in a last row for donating snowballs.
// The function given to keep() runs the check again and rebuilds the whole list from it.
constexpr const char* ICONS[] = {
    "icon/allance_iconchengyuan.png", "icon/allance_iconzhandouli.png", "icon/allance_iconkeji.png"};

class PopupFortressCondition : public ListPopup {
public:
    // The title of a fortress follows from its number: 2 gives text 4300010. The test is made
    // twice because the base is built before isSnowman is set.
    explicit PopupFortressCondition(int which)
        : ListPopup(which == territory::SNOWMAN ? 109103 : 4300008 + which), isSnowman(which == territory::SNOWMAN) {
        keep(*this, [this, which] {
            show((isSnowman ? territoryProxy.canBuildSnowMan() : territoryProxy.canBuildFortress(which)).conditions);
        });
    }

private:
    void show(const std::vector<BuildCheck::Condition>& conditions) {
        constexpr int NEEDS[] = {4300046, 4300047, 4300048}, SNOWBALLS = 109111;
        list.clear();
        addHeading(isSnowman ? 109110 : 4300045);
        // Stops at the shorter of the two, so that a longer list of conditions can't read past the
        // texts and icons.
        for (size_t i = 0; i < std::min(conditions.size(), std::size(NEEDS)); ++i) {
            const auto [has, needs] = conditions[i];
            auto& row = list.addRow<FormNode>("layout/Node_FortressCondition.csb");
            const bool isSnow = isSnowman && i == 1;
            row.find<Image>("img_icon").setPicture(isSnow ? "goods/item703.png" : ICONS[i]);
            setTexts(row, {{"txt_need", text(isSnow ? SNOWBALLS : NEEDS[i], number_format(needs))},
                              {"txt_progress", number_format(has) + "/" + number_format(needs)}});
            // A need of 0 counts as met and avoids dividing by it; 3 of 12 gives 25.
            row.find<Bar>("bar").setPercent(needs ? 100 * float(has) / float(needs) : 100);
        }
        // The snowballs are the second condition, as in the loop above. at() throws if the check
        // brings fewer than two.
        if (isSnowman) offerDonation(conditions.at(1));
        fit();
    }

    void offerDonation(const BuildCheck::Condition& snowballs) {
        auto& row = list.addRow<FormNode>("layout/Node_FortressCondition.csb", "donate");
        const bool isEnough = snowballs.currentValue >= snowballs.totalValue;
        auto& button = row.find<Button>("btn_donate");
        // Once there are enough snowballs the row stays, but its button can't be pressed.
        button.setEnabled(!isEnough);
        button.setBright(!isEnough);
        setTexts(row, {{"btn_donate", 111565}});
        setTaps(row, {{"btn_donate", [] { cls::DonationSnowball.show(); }}});
    }

    const bool isSnowman;
};
const bool opened = cls::PopupFortressCondition.opens<PopupFortressCondition>();
}  // namespace
