// The alliance's home, from which its members reach all that they do together.
#include "alliance/gifts.h"
#include "alliance/head.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/place.h"
#include "engine/store.h"
#include "engine/tableview.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/alliance.h"
#include "model/alliancewar.h"
#include "model/notices.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/user.h"
#include "ui/cells/packages.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/dialog.h"
#include "ui/popups/tip.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using namespace proxy;

namespace {
// The screen and its cells come from the same layout file: SceneUnion loads all of it, EntryCell
// only the part named "entry".
constexpr const char* LAYOUT = "layout/Scene_Union.csb";

// Read afresh at each call, so a request names the alliance the player is in at that moment.
Value ownAlliance() { return {{"guildId", userProxy.guildId}}; }

// Asks for what the next screen shows, then opens it.
void ask(
    const char* message, const Value& content, std::function<void(const Value&)> keep, std::function<void()> open) {
    Alert::showLoading();
    // One handler keeps the reply, the other opens the screen and ignores it. What opens reads
    // what was kept, so this relies on success running before screen.
    Request::send(message, content,
        {.success = std::move(keep), .screen = on(director().running(), [open](const Value&) { open(); })});
}

// Unlike the honor cities, the wars are asked for at each tap, even when the proxy already holds
// some.
void openWars() {
    ask(
        "GET_ALL_UNION_WARINFO", ownAlliance(), [](const Value& reply) { unionWarProxy.setData(reply["actionList"]); },
        [] { cls::SceneUnionWar.push(true); });
}

void openShop() {
    // The stock comes with the alliance's own record, so nothing is asked for. Without a stock the
    // tap does nothing.
    const Value stock = userProxy.getGuildInfo()["storeItemList"];
    if (!stock) return;
    unionGoodsProxy.setData(stock);
    cls::SceneUnionShop.push();
}

void openHonorCities() {
    // Cities received earlier are shown again without a request. As long as the proxy is empty,
    // each tap asks.
    if (!spaProxy.getData().empty()) return void(cls::LayerUnionHonorCity.show());
    ask(
        "CS_FAMOUS_CITY_GET_INFO", {}, [](const Value& reply) { spaProxy.setData(reply["cities"]); },
        [] { cls::LayerUnionHonorCity.show(); });
}

void openTreasury() {
    // The gifts are loaded first and the treasury opens from the callback, which is bound to the
    // screen that runs at the time of the tap.
    loadGifts(on(director().running(), [] { cls::SceneUnionTreasury.push(); }));
}

void openTreasure() {
    constexpr int LEVEL = UserProxy::TREASURES_OPEN_AT;
    // Below the level a toast names it and nothing opens. A player exactly at the level gets in.
    if (userProxy.getLevel() < LEVEL) return Toast::show(text(102299, LEVEL));
    cls::layeruniontreasure.show();
}

void openTerritory() {
    // Two things are needed, one after the other. When the fortresses have come, this function
    // runs again, finds them in the proxy and goes on to the mine.
    if (!territoryProxy.hasFortresses())
        return ask(
            "Get_Fortress", {}, [](const Value& reply) { territoryProxy.setFortresses(reply["info"]); }, openTerritory);
    // A mine with code 0 counts as not yet known. Its request opens the screen directly instead of
    // coming back here, so an alliance that has no mine still gets its territory.
    if (territoryProxy.getMine().code) return cls::SceneTerritory.push();
    ask(
        "Get_Mine", {}, [](const Value& reply) { territoryProxy.setMine(reply["guildMine"]); },
        [] { cls::SceneTerritory.push(); });
}

// Plain function pointers let the table below be constexpr, so the lambdas in it must not capture
// anything.
struct Entry {
    const char* name;
    int title;
    const char* icon;
    void (*open)();
    int (*count)() = nullptr;  // of what waits there
};
// A cell's index is the place in this table, so the order here is the order in the list. A new row
// needs no other change: the number of cells and the height of a row both follow from the size of
// the table.
constexpr Entry ENTRIES[] = {
    {"battle", 115190, "lm7", openWars,
        [] { return int(unionWarProxy.getData().size() + unionWarProxy.getBlackData().size()); }},
    {"tech", 115159, "lm6", [] { cls::SceneUnionTech.push(); }},
    {"help", 115903, "lm8", [] { cls::SceneUnionHelp.push(); }, [] { return int(unionHelpProxy.getData().size()); }},
    {"shop", 115206, "lm5", openShop}, {"reward", 123108, "lm16", openHonorCities},
    {"box", 122052, "lm13", openTreasury, [] { return unionGiftProxy.getUnreadSum(); }},
    {"treasure", 122194, "lm15", openTreasure, [] { return userProxy.getTreasureCount(); }},
    {"invite", 115265, "lm14", [] { cls::SceneInviteEntry.push(); }}};

// As high as its table has room for.
class EntryCell : public Node {
public:
    explicit EntryCell(Size size) : layout(add(Layout::loadPart(LAYOUT, "entry"))) {
        setSize(size);
        // The part is stretched over the cell, whose size is known only once the list has its own.
        layout.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    }

    void show(const Entry& entry) {
        setName(entry.name);
        auto& icon = layout.find<Image>("img_icon");
        icon.setPicture(fmt::format("UnionRes/{}.png", entry.icon));
        // The count is taken anew at each filling, so the badge follows the proxies whenever the
        // list is refilled. Entries without a counter get 0.
        setBadge(icon, entry.count ? entry.count() : 0);
        setTexts(layout, {{"txt_name", entry.title}});
        press(layout.find("row"), {.slack = 20}, entry.open);
    }

private:
    Node& layout;
};

class SceneUnion : public Screen {
public:
    SceneUnion()
        : Screen(LAYOUT, 102161, {.closesAll = true, .forMembers = true}), list(layout.find<TableView>("list")) {
        constexpr int GIFTS = 6;  // the packages that bring all members something
        showPackages(layout.find("packages"), packagesOf(GIFTS));
        setTaps(layout,
            {{"btn_chat", [] { cls::SceneChatAlliance.push(); }}, {"whine", [] { cls::SceneUnionEvent.replace(); }},
                {"btn_territory", openTerritory}, {"btn_manage", [] { cls::SceneUnionManager.push(); }},
                {"btn_members", [] { cls::SceneUnionMemberNew.push(); }}});
        // The setting only takes the button away; openTerritory() does not check it. The removal
        // comes after setTaps(), which names the button.
        if (!config::settings.OPEN_TERRITORY) layout.find("btn_territory").remove();
        breathe(layout.find("img_flag"));
        list.setColumns(2);
        list.setCells(
            [this] {
                // Two columns share the width. The height is the one that refresh() gives to
                // reload(), so that cell and row agree.
                return std::make_unique<EntryCell>(Size{list.size().width / 2, rowHeight()});
            },
            [](EntryCell& cell, int index) { cell.show(ENTRIES[index]); });
        // Nothing else calls refresh(), so the head and the list owe their first content to this
        // line as well as their later updates.
        keep(*this, [this] { refresh(); });
        // After a new login the alliance's record and its gifts are asked for again. Without an
        // alliance there is no id to ask with.
        keep(*this, {notice::LOGGED_IN_AGAIN}, [] {
            if (!userProxy.guildId) return;
            Request::send("Guild_Get_Info", ownAlliance(), {.success = applyReply});
            unionGiftProxy.load();
        });
    }

    void settled() override {
        // A player without an alliance leaves before the flag is set, so his tour is still to
        // come.
        if (store::flag("has_clicked_alliance") || !userProxy.guildId) return;
        // Stored before the dialog opens, so a tour that is broken off does not start again.
        store::set("has_clicked_alliance", true);
        Dialog::show(4300200, on(this, [this] { explain(0); }));
    }

private:
    float rowHeight() const {
        constexpr float LEAST = 60, MOST = 120;
        // Two entries stand side by side, so eight of them fill four rows, each a quarter of the
        // list's height. A list 400 high gets rows of 100; at 600 they stop at 120 and leave room
        // below; at 200 they keep 60 and need 240, more than is visible.
        return std::clamp(list.size().height * 2 / float(std::size(ENTRIES)), LEAST, MOST);
    }

    void refresh() {
        showHead(layout.find("head"));
        list.reload(std::size(ENTRIES), rowHeight());
        list.refill();
    }

    // Once, a new member is shown around.
    void explain(size_t step) {
        const std::pair<int, const char*> steps[] = {{4300201, "head"}, {4300202, "list"}, {4300203, "footer"}};
        // Steps 0 to 2 point at the head, the list and the footer, and each hands on to the next.
        // Step 3 equals the size of the array, so it must be caught before the lookup below; it
        // shows the closing words and ends the chain.
        if (step == std::size(steps)) return void(Dialog::show(4300204));
        const Rect place = layout.find(steps[step].second).windowBox();
        // Heights count from the bottom. In a window 1000 high, a place at 100 that is 80 high is
        // low, so the tip stands above it at 100 + 80 + 200 = 380. A place at 700 has it below, at
        // 700 - 70 = 630.
        const bool isLow = place.y < director().window().height / 2;
        constexpr float BELOW = 70, ABOVE = 200;  // where the pointer stands
        const float at = isLow ? place.y + place.height + ABOVE : place.y - BELOW;
        Popup& pointer = Guide::show(place, on(this, [this, step] { explain(step + 1); }), {.dim = 0});
        Tip::showNode(text(steps[step].first), {}, Vec2{place.x + place.width / 2, at}, &pointer)
            .setListenActive(false);
    }

    TableView& list;
};
}  // namespace

// The value itself is not read. Setting it at program start is what ties the class to its door,
// through which other screens open it.
static const bool opened = cls::SceneUnion.opens<SceneUnion>();
