/*
 * Loads the gifts of the alliance, shows them below the box that fills up, and claims either.
 * loadGifts puts the data into unionGiftProxy and showGifts reads it there, so the load has to
 * come first. The server's answer to a claim adds the goods to goodsProxy and then calls
 * `changed`, with which SceneUnionBox loads and draws the whole again.
 */
#include "alliance/gifts.h"

#include "engine/bars.h"
#include "engine/listview.h"
#include "model/alliance.h"
#include "model/goods.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/cells/packages.h"
#include "ui/doors/alliance.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::goodsProxy, proxy::unionGiftProxy;

void loadGifts(std::function<void()> then) {
    Alert::showLoading();
    unionGiftProxy.load({.screen = [then = std::move(then)](const Value&) { then(); }});
}

static std::string contentsOf(const GoodsRow& gift) {
    std::vector<std::string> contents;
    for (auto& [code, count] : gift.para1)
        contents.push_back(fmt::format("{} × {}", text(config::tempGoods[code].name), number_format(count)));
    return listText(contents);
}

// What was in it goes to the bag at once.
static void openGift(int code) {
    // The goods are named by their code alone; the id is sent as 0.
    submitFor("openGoods", {.message = "Use_Goods", .content = {{"id", 0}, {"num", 1}, {"code", code}}});
}

static void claim(const GiftRecord& gift, const std::function<void()>& changed) {
    submit({.message = "CS_GET_GUILD_GIFT",
        .content = {{"gid", gift._id}},
        .success =
            [](const Value& reply) {
                const auto code = int(reply["code"].num());
                // The gift is put into the bag before it is opened, because Use_Goods takes it
                // from there.
                goodsProxy.addGoods({{std::to_string(code), 1}});
                openGift(code);
            },
        .screen = [changed](const Value&) { changed(); }});
}

namespace {
class GiftRow : public FormNode {
public:
    GiftRow(const GiftRecord& gift, const std::function<void()>& changed)
        : FormNode("layout/Node_AllianceGifts.csb", "gift") {
        const bool isTaken = gift.status == GiftRecord::Taken, isWaiting = gift.status == GiftRecord::Waiting;
        find("btn_claim").setVisible(isWaiting);
        find("txt_taken").setVisible(isTaken);
        auto* row = config::tempGoods.find(gift.code);
        // A code that the goods table lacks leaves a row without item, words or a working button,
        // instead of reading through a null pointer.
        if (!row) return;
        find("cell").add<ItemCell>(goodsItem(gift.code));
        // A taken gift tells what was in it. For one that is waiting, the countdown then takes
        // over the same field, and `changed` follows when the time is up.
        setTexts(*this, {{"txt_name", row->name.id}, {"txt_state", isTaken ? contentsOf(*row) : text(105461)}});
        if (isWaiting) countdown(find<Text>("txt_state"), {.end = gift.expired, .ended = changed});
        // The gift is copied into the tap, since the vector from which the row was built is gone
        // when showGifts returns.
        setTaps(*this, {{"btn_claim", [gift, changed] { claim(gift, changed); }}});
    }
};

// The more the alliance's members buy, the fuller it gets.
void showBox(const Node& in, const std::function<void()>& changed) {
    const Value& gifts = unionGiftProxy.getData();
    // Without a level in the data -1 is taken, which hides the box; level 0 still shows it.
    const int64_t level = gifts["showGuildLevelGift"].num(-1), score = gifts["score"].num(),
                  total = gifts["total"].num();
    // The test on total keeps missing data, 0 of 0, from counting as a full box.
    const bool isFull = total > 0 && score >= total;
    in.find("box").setVisible(level >= 0);
    setTexts(in, {{"txt_level", levelText(level)}, {"txt_score", number_format(score) + "/" + number_format(total)}});
    // Held to 100, as the score may pass the total: 30 of 40 gives 75, 50 of 40 gives 100. A total
    // of 0 gives 0 without dividing.
    in.find<Bar>("bar_score").setPercent(total ? std::min(100.f, 100 * float(score) / float(total)) : 0);
    Node& box = in.find("img_box");
    // This runs again on the same nodes after a claim. Without the stop, a second pulse would be
    // added to the first, and a box no longer full would go on beating at whatever size it had.
    box.stopActions();
    box.setScale(1);
    if (isFull) box.run(forever(sequence(scaleTo(0.5, 1.1f), scaleTo(0.5, 0.9f))));
    auto& button = in.find<Button>("btn_box");
    button.setEnabled(isFull);
    button.setBright(isFull);
    setTaps(in, {{"btn_box", [level, changed] {
                      submit({.message = "CS_GET_GUILD_LVGIFT",
                          .content = {{"level", level}},
                          .store = {},  // its level is the box's
                          .success =
                              [](const Value& reply) {
                                  // The rewards come as a list of records and are turned into one
                                  // map from code to number, the form that goodsProxy.addGoods
                                  // takes; the same map then feeds the display of winnings.
                                  Value gained = Value::map({});
                                  for (Value each : reply["rewards"])
                                      gained = gained.with(each["code"].text(), each["num"]);
                                  goodsProxy.addGoods(gained);
                                  showWinnings(itemsOf(gained));
                              },
                          .screen = [changed](const Value&) { changed(); }});
                  }}});
}
}  // namespace

void showGifts(const Node& in, const std::function<void()>& changed) {
    showBox(in, changed);
    auto gifts = unionGiftProxy.getGifts();
    // Sorts a copy, waiting gifts first; being stable, it keeps the order within both parts. Taken
    // A, waiting B, taken C, waiting D become B, D, A, C.
    std::ranges::stable_sort(gifts, std::greater{}, [](auto& each) { return each.status == GiftRecord::Waiting; });
    auto& list = in.find<ListView>("list_gifts");
    list.refill([&] {
        for (auto& gift : gifts) list.addRow<GiftRow>(gift, changed);
    });
    in.find("txt_none").setVisible(gifts.empty());
    constexpr int ALLIANCE = 6;
    // The packages are added once. Later calls find children there and leave them, while the box
    // and the gifts are drawn anew.
    if (Node& packages = in.find("packages"); packages.children().empty())
        showPackages(packages, packagesOf(ALLIANCE), changed);
}

namespace {
class SceneUnionBox : public Screen {
public:
    SceneUnionBox() : Screen("layout/Layer_AllianceGift.csb", 108967, {.forMembers = true}) { refresh(); }

private:
    void refresh() {
        // The claim's callback is this same refresh, so a page goes round from load to drawing to
        // claim and back to load.
        loadGifts(on(this, [this] { showGifts(layout, on(this, [this] { refresh(); })); }));
    }
};
const bool opened = cls::SceneUnionBox.opens<SceneUnionBox>();
}  // namespace
