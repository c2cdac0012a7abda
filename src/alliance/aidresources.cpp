// Sends resources to a member of the alliance. The market's level says how much they may weigh and what it keeps.
#include "engine/listview.h"
#include "model/alliance.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/user.h"
#include "rules/stores.h"
#include "ui/cells/count.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_ResHelp.csb";

// Each row has a chooser, and the rows share one load. A change of any count goes through limit(),
// which either cuts that count back or has recount() renew the sums and the button.
class SceneResHelp : public Screen {
public:
    SceneResHelp(const std::string& uid, bool toWorld) : Screen(LAYOUT, 115070), uid(uid), toWorld(toWorld) {
        // The member may be unknown. The name is then blank and all rows are locked at 0, so the
        // button stays off.
        auto* member = proxy::unionMemberProxy.getMemberByUid(uid);
        setTexts(layout, {{"txt_name", member ? member->name : ""}, {"txt_tax", percentText(market.tax)}});
        keep(*this, [this] { showStocks(); });
        // One's own castle decides whether a resource gets a row, the receiver's castle whether
        // that row is locked.
        for (auto& resource : COSTS)
            if (userProxy.getLevel() >= resource.castleLevel)
                addRow(resource, member && member->level >= resource.castleLevel);
        // Needs all rows in place, since it sums over shares. It also switches the button off, as
        // all counts start at 0.
        recount();
        setTaps(layout, {{"btn_send", [this] { send(); }}});
    }

private:
    // Ties a row's chooser to its resource. It holds just a reference and a pointer, so copies
    // speak of the same row.
    struct Share {
        const Resource& resource;
        CountChooser* count;
        int64_t weight() const { return count->count() * resource.weight; }
    };

    void showStocks() {
        int number = 0;
        for (auto& resource : COSTS) {
            ++number;
            // What the stores protect is taken off first, and nothing below 0 is shown: 500 held
            // with 800 protected leaves 0 free. The labels are numbered by the place in COSTS,
            // whether or not the resource has a row.
            const int64_t held = userProxy.stock(resource), kept = userProxy.safeStock.*resource.amount;
            setTexts(
                layout, {{fmt::format("free_{}", number), UserProxy::formatResource(std::max<int64_t>(0, held - kept))},
                            {fmt::format("safe_{}", number), UserProxy::formatResource(kept)}});
        }
    }

    void addRow(const Resource& resource, bool canBeReceived) {
        auto& row = list.addRow<FormNode>(LAYOUT, "row");
        row.find<Image>("img_icon").setPicture(resource.picture);
        setTexts(row, {{"txt_name", resource.name}});
        auto& count = row.find("count").add<CountChooser>();
        shares.push_back({resource, &count});
        // The most a row can hold is the whole load filled with this resource alone, rounded down:
        // a load of 1000 at weight 4 allows 250. limit() takes care of the rows together.
        count.setRange({.least = 0, .most = canBeReceived ? market.load / resource.weight : 0});
        count.setCount(0);
        // The share is copied into the callback, because a reference into shares would dangle when
        // the vector grows with the next row. It is set after the first setCount(), so limit()
        // can't run for a row still being built.
        count.onChange = [this, share = shares.back()](int64_t) { limit(share); };
        row.find("lock").setVisible(!canBeReceived);
        row.find("count").setVisible(canBeReceived);
        if (!canBeReceived) press(row.find("lock"), {.darkens = false, .sound = ""}, {});
    }

    int64_t weight() const {
        int64_t sum = 0;
        for (auto& share : shares) sum += share.weight();
        return sum;
    }

    // What the others leave of the load.
    void limit(const Share& share) {
        // Only the row just changed gives way. With a load of 1000, 700 taken by the others and
        // 150 pieces of weight 4 here, the sum is 1300 and 300 too much, so (600 - 300) / 4 leaves
        // 75. Rounding down keeps the result within the load.
        const int64_t over = weight() - market.load;
        if (over > 0) share.count->setCount((share.weight() - over) / share.resource.weight);
        else recount();
    }

    void recount() {
        setTexts(layout, {{"txt_load", number_format(weight()) + "/" + number_format(market.load)}});
        for (size_t i = 0; i < shares.size(); ++i) {
            // The division is done as a double to keep the fraction: 7 pieces at a tax of 10
            // arrive as 6.3. These labels are numbered by row.
            const double received = double(shares[i].count->count() * (100 - market.tax)) / 100;
            setTexts(layout, {{fmt::format("receives_{}", i + 1), returnFormat2(received)}});
        }
        layout.find<Button>("btn_send").setEnabled(weight() > 0);
    }

    void send() {
        Value content{{"fid", uid}};
        // All resources get a 0 first, so that those without a row are in the message as well; the
        // rows then put their counts under the same keys.
        for (auto& resource : COSTS) content = content.with(std::string(resource.key), 0);
        for (auto& share : shares) content = content.with(std::string(share.resource.key), share.count->count());
        submit({.message = "Guild_Res_Help", .content = content, .screen = on(this, [toWorld = toWorld](const Value&) {
                    if (toWorld) openWorld();
                    else director().popToRoot();
                })});
    }

    const std::string uid;
    const bool toWorld;
    // Read once, when the screen is built, so the limits of the rows and the tax shown stay in
    // step with each other.
    const stores::Market market = stores::market(proxy::buildingProxy.getLevel(building::market), buffOf);
    ListView& list = layout.find<ListView>("list");
    std::vector<Share> shares;
};
const bool opened = cls::SceneResHelp.opens<SceneResHelp>();
}  // namespace
