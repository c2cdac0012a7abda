// Benefits for a growing castle and for days of coming: lists of rewards that wait until the lord is that far.
#include "activity/panel.h"
#include "activity/tasks.h"
#include "engine/listview.h"
#include "model/notices.h"
#include "model/user.h"
#include "model/welfare.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/purchase.h"
#include "ui/popups/toast.h"

using proxy::userProxy, proxy::welfareProxy;

namespace {
// A kind is one row of data for the shared panel: the code of the activity and what differs in
// reading, showing and claiming its rewards. The member pointers say which getter of welfareProxy
// gives the list and which counter of the player holds the number waiting, so a new kind needs a
// row here and no branch in refresh() or count().
struct Kind {
    int code, title;           // the entry; "Castle level "
    const char *at, *message;  // the key of the level or day in an entry of the list; what claims it
    std::vector<WelfareProxy::Entry> (WelfareProxy::*list)() const;
    int (*reached)();
    int Player::*waiting;
};
int castleLevel() { return userProxy.getLevel(); }
int days() { return welfareProxy.getEightDayNum(); }
constexpr int FUND = 3, DAYS = 4;
constexpr Kind KINDS[] = {{FUND, 109422, "lv", "CS_GIFT_GROWTH_FUNK_GET", &WelfareProxy::getGrowthFundList, castleLevel,
                              &Player::growthFundCount},
    {DAYS, 109427, "id", "CS_EIGHT_DAY_LOGIN_RE", &WelfareProxy::getEightDayList, days, &Player::eightLoginCount},
    {5, 109422, "rank", "CS_CASTLE_UPGRADE_REWARD_GET", &WelfareProxy::getKingHonorList, castleLevel,
        &Player::kingHonorCount}};
// The result of the search is dereferenced unchecked, so a code for which this panel is opened or
// counted must have a row in KINDS.
const Kind& kindOf(const Activity& activity) { return *std::ranges::find(KINDS, activity.code, &Kind::code); }

class Rewards : public ActivityPanel {
public:
    // The fund has a layout of its own because it has an offer beside the list. The list is first
    // filled from what welfareProxy holds already, and reload() then brings it up to date.
    explicit Rewards(Activity& activity)
        : ActivityPanel(activity, activity.code == FUND ? "layout/GrowthFund.csb" : LIST) {
        refresh();
        askEachLogin(*this, [this] { reload(); });
        // Only the fund is bought with money, so the other kinds need neither the offer nor the
        // wait for a payment.
        if (activity.code != FUND) return;
        keep(*this, [this] { offerFund(); });
        listen(this, notice::PELMORA_PAY, [this](const Value& pay) {
            if (pay["success"].flag()) reload();
        });
    }

    // Reads the same counter that a successful claim in addReward() lowers.
    static void count(const Activity& activity, const ShowCount& show) { show(userProxy.*kindOf(activity).waiting); }

private:
    void refresh() {
        // kind refers to an element of KINDS, which lasts as long as the program, so the stored
        // function may keep the reference after refresh() has returned.
        layout.find<ListView>("list").refill([this, &kind = kindOf(activity)] {
            for (auto& entry : (welfareProxy.*kind.list)()) addReward(kind, entry.value);
        });
    }

    void addReward(const Kind& kind, const Value& entry) {
        const int64_t target = entry[kind.at].num();
        // Capped at the target, so that equality below means far enough. With level 12 and target
        // 10 this gives 10 and no way to the castle; with level 7 it stays 7 and the row offers
        // that way.
        const int64_t gold = entry["gold"].num(), reached = std::min<int64_t>(kind.reached(), target);
        // Spelled out as a std::function, since the choice between nullptr and a bare lambda below
        // would have no common type.
        std::function<void()> toCastle = [] { openCity({.site = 1}); };
        // The state comes from "receive" in the entry, not from the comparison of levels: 0 is
        // taken, 1 is ready, anything else is open. A positive "gold" takes the place of "reward".
        // The count of waiting rewards stops at 0, even if it was 0 before the claim.
        addClaim(
            {.title = fmt::format("{}{}{}", text(kind.title), kind.code == DAYS ? ": " : "", number_format(target)),
                .progress = progressOf(reached, target),
                .state = entry["receive"].num() == 0   ? Claim::Taken
                         : entry["receive"].num() == 1 ? Claim::Ready
                                                       : Claim::Open,
                .go = kind.code == DAYS || reached == target ? nullptr : toCastle,
                .goTitle = kind.code == DAYS || reached == target ? text(-2103) : ""},
            {.message = kind.message,
                .content = {{"item", target}},
                .reward = gold > 0 ? Value{{"gold", gold}} : entry["reward"],
                .success = [&kind] { userProxy.*kind.waiting = std::max(0, userProxy.*kind.waiting - 1); }});
    }

    // Once the fund is bought the offer is removed for good. A later call may find it gone
    // already, hence seek() and the test for null.
    void offerFund() {
        if (!welfareProxy.isBuyGrowthFund()) {
            if (Node* offer = layout.seek("offer")) offer->remove();
            return;
        }
        const Value product = welfareProxy.getGrowthFundProductId();
        const int price = int(product["cny"].num());
        const bool isClosed = isOrdered(product["pelmora_product_id"].view());
        layout.find<Button>("btn_buy").setEnabled(!isClosed);
        setTexts(layout, {{"btn_buy", isClosed ? text(ON_ITS_WAY) : text(101289, "￥" + number_format(price))}});
        // The tap keeps copies of product and price, so what is paid is what the button showed. An
        // empty product ends in a toast, before any payment starts.
        setTaps(layout, {{"btn_buy", [=, this] {
                              if (!product) return Toast::show(text(-2709));
                              payMoney(
                                  {.id = product["pelmora_product_id"].text(), .cny = price, .name = text(109102)});
                          }}});
    }

    // List and count both come from the proxies, so they are renewed in the callback, after load()
    // has its answer.
    void reload() {
        welfareProxy.load(on(this, [this] {
            refresh();
            countAnew();
        }));
    }
};
const PanelFor<Rewards> codes(FUND, 5);
}  // namespace
