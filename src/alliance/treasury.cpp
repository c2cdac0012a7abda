// The alliance's treasury: the chests that its members fill with their points, their gifts, and the chests that they
// share out.
#include "alliance/gifts.h"
#include "engine/bars.h"
#include "engine/listview.h"
#include "model/alliance.h"
#include "model/event.h"
#include "model/missions.h"
#include "model/user.h"
#include "rules/alliances.h"
#include "tables/goods.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/doors/lord.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::unionGiftProxy, proxy::userProxy;

namespace {
// Shows the alliance's points, gifts and shared chests on three tabs, and a popup with the shares
// of one chest. The records live in unionGiftProxy: load() fetches them, and refresh() then
// redraws the badges and the chosen page from there. Rows of chests and gifts get a callback that
// loads again, so a change made in a row comes back through the same path.
constexpr const char* LAYOUT = "layout/Layer_UnionTreasury.csb";

// A gift record with its shares. The lists run side by side: entry i of uids, names and golds
// belongs to the same share, but golds also holds the shares that nobody has taken yet.
struct Chest : GiftRecord {
    std::vector<std::string> uids, names;  // who has opened it
    std::vector<int64_t> golds;            // of all its shares, in the order in which they are taken
    // The first gotNum entries of golds are taken, the rest are still in the chest.
    int gotNum = 0;
    FIELDS(_id, code, status, expired, uids, names, golds, gotNum)

    bool isDone() const { return status == Taken || uids.size() >= UnionGiftProxy::shares; }
};

// Who has got how much of a chest.
class PopupUnionTreasury : public FormPopup {
public:
    explicit PopupUnionTreasury(const Value& record) : FormPopup("layout/Layer_allichests.csb") {
        const auto chest = read<Chest>(record);
        // With no names there is nothing to list, so the popup closes before it is seen and a
        // toast says so. The return keeps the rest from filling a closing layout.
        if (chest.names.empty()) {
            closeUnseen();
            Toast::show(text(4000100));
            return;
        }
        auto& list = layout.find<ListView>("list");
        int64_t own = 0, left = 0;
        // With golds of 50, 30 and 20, a gotNum of 2 and his uid in second place, own becomes 30
        // and left becomes 20. If he has no share, own stays 0.
        for (size_t i = 0; i < chest.golds.size(); ++i) {
            const bool isTaken = i < size_t(chest.gotNum);
            if (!isTaken) left += chest.golds[i];
            if (isTaken && i < chest.uids.size() && chest.uids[i] == UserProxy::uid) own = chest.golds[i];
        }
        // Bounded by both counts, since the lists can differ in length; a name without an amount
        // is shown with 0.
        for (size_t i = 0; i < std::min(chest.names.size(), size_t(chest.gotNum)); ++i)
            setTexts(list.addRow<FormNode>("layout/Layer_allichests.csb", "row"),
                {{"txt_name", chest.names[i]},
                    {"txt_gold", number_format(i < chest.golds.size() ? chest.golds[i] : 0)}});
        updateHead(layout.find<Image>("img_head"), userProxy.image, userProxy.head);
        setTexts(layout, {{"txt_own", text(122182, userProxy.name)}, {"txt_share", number_format(own)},
                             {"txt_taken", shareText(chest.gotNum, UnionGiftProxy::shares)},
                             {"txt_left", fmt::format("{}: {}", text(122183), number_format(left))}});
    }
};

// A row for one chest, with at most one of two buttons: open while it waits and has shares left,
// view once it is done.
class ChestRow : public FormNode {
public:
    ChestRow(const Value& record, const std::function<void()>& changed) : FormNode(LAYOUT, "chest") {
        const auto chest = read<Chest>(record);
        auto* row = config::tempGoods.find(chest.code);
        // A chest whose shares are all gone counts as done even if its status still says waiting,
        // so both must be asked.
        const bool canOpen = !chest.isDone() && chest.status == GiftRecord::Waiting;
        find("btn_open").setVisible(row && canOpen);
        find("btn_view").setVisible(row && chest.isDone());
        // For goods that the table doesn't know, both buttons are hidden above and the rest of the
        // row is left as it is.
        if (!row) return;
        find("cell").add<ItemCell>(goodsItem(chest.code));
        setTexts(*this, {{"txt_name", row->name.id}, {"txt_state", chest.isDone() ? "" : text(105461)},
                            {"txt_taken", shareText(chest.uids.size(), UnionGiftProxy::shares)}});
        // Only a chest that can be opened counts down. When its time is up, the callback loads the
        // records again.
        if (canOpen) countdown(find<Text>("txt_state"), {.end = chest.expired, .ended = changed});
        // The handlers hold copies of the record, the id and the callback, not the row, because
        // loading again replaces the rows while a reply may still be on its way.
        setTaps(*this, {{"btn_view", [record] { cls::PopupUnionTreasury.show(record); }},
                           {"btn_open", [id = chest._id, changed] {
                                submit({.message = "CS_GET_GUILD_OPEN_TREASURY",
                                    .content = {{"gid", id}},
                                    .screen = [changed](const Value& reply) {
                                        changed();
                                        cls::PopupUnionTreasury.show(reply["giftBox"]);
                                    }});
                            }}});
    }
};

class SceneUnionTreasury : public Screen {
public:
    SceneUnionTreasury() : Screen(LAYOUT, 122052, {.forMembers = true}) {
        // The name is captured by value: it points to a literal and outlives the loop, while a
        // reference to the loop variable would not.
        for (auto* name : {"alliance", "gifts", "treasury"})
            tabs.add(layout.find<Button>(fmt::format("tab_{}", name)), [this, name]() -> Node& {
                Node& page = layout.find(fmt::format("page_{}", name));
                page.setVisible(true);
                return page;
            });
        tabs.onChoose = [this](int) { refresh(); };
        tabs.choose(0);
        setTaps(layout, {{"btn_tasks", [] { cls::SceneTask.push(2); }}, {"btn_send", [this] { sendChests(); }}});
        askEachLogin(*this, [this] { load(); });
    }

private:
    // Fetches the records and redraws only when they are there.
    void load() {
        loadGifts(on(this, [this] { refresh(); }));
    }

    void refresh() {
        // A single unread entry is shown as a warning sign; any other count, 0 included, goes to
        // the badge.
        for (auto [tab, count] : {std::pair{"tab_gifts", unionGiftProxy.getUnreadGift()},
                 {"tab_treasury", unionGiftProxy.getUnreadTreasury()}})
            count == 1 ? setWarning(layout.find(tab), true) : setBadge(layout.find(tab), count);
        const auto changed = on(this, [this] { load(); });
        // The numbers follow the order in which the constructor adds the tabs.
        switch (tabs.chosen()) {
            case 0: return showPoints();
            case 1: return showGifts(layout.find("page_gifts"), changed);
            case 2: return showChests(changed);
        }
    }

    void showPoints() {
        using alliances::CHEST_POINTS;
        const Value& data = unionGiftProxy.getData();
        const int64_t points = data["points"].num();
        int chests = 0;
        // Each limit that is reached earns a chest, and the others are greyed. If the limits were
        // 100, 200 and 300, then 250 points would give two chests and fill the bar to about 83
        // percent.
        for (size_t i = 0; i < std::size(CHEST_POINTS); ++i) {
            const bool isEarned = points >= CHEST_POINTS[i];
            chests += isEarned;
            layout.find<Image>(fmt::format("img_chest_{}", i + 1)).setGray(!isEarned);
        }
        // Measured against the last limit, which therefore has to be the highest; points beyond it
        // are cut off at 100 percent.
        layout.find<Bar>("bar_points")
            .setPercent(std::min(100.f, 100 * float(points) / float(std::end(CHEST_POINTS)[-1])));
        setTexts(layout, {{"txt_points", number_format(points)}, {"txt_today", fmt::format("x{}", chests)},
                             {"txt_own", number_format(proxy::dailyRewardProxy.getPoints())},
                             {"txt_yesterday", fmt::format("x{}", data["yesterdayBoxNum"].num())}});
        auto& button = layout.find<Button>("btn_send");
        // Yesterday's chests can be sent out once: after the reply load() brings the new flag and
        // the button goes dull.
        const bool canSend = !data["yesterdayIsSent"].flag();
        button.setEnabled(canSend);
        button.setBright(canSend);
    }

    void sendChests() {
        submit({.message = "CS_GET_GUILD_SEND_TREASURY", .screen = on(this, [this](const Value&) {
                    Toast::show(text(122080));
                    load();
                })});
    }

    // Those that can be opened or are shared out stand first.
    void showChests(const std::function<void()>& changed) {
        auto chests = unionGiftProxy.getChests();
        // The key is true or false, and greater puts true first. Being stable, the sort keeps the
        // given order within both groups: expired, waiting, done becomes waiting, done, expired.
        std::ranges::stable_sort(chests, std::greater{}, [](auto& each) {
            const auto chest = read<Chest>(each);
            return chest.status == GiftRecord::Waiting || chest.isDone();
        });
        auto& list = layout.find<ListView>("list_chests");
        list.refill([&] {
            for (auto& chest : chests) list.addRow<ChestRow>(chest, changed);
        });
        layout.find("page_treasury/txt_none").setVisible(chests.empty());
    }

    Tabs tabs;
};
// Because of the && the screen is registered only after the popup's registration has returned
// true.
const bool opened =
    cls::PopupUnionTreasury.opens<PopupUnionTreasury>() && cls::SceneUnionTreasury.opens<SceneUnionTreasury>();
}  // namespace
