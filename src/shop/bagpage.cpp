/*
 * Shows one tab of the bag as a table of four-column lines, in which one item at a time can be
 * unfolded to tell what it is and offer to use or sell it. BagPage holds the list and the chosen
 * code; a tap changes the code, and refresh then reads the goods again, works out which row is
 * open and reloads the table. The table asks for row heights and has reusable lines filled, and
 * the line of the open row gets an Introduction. Its buttons lead to use and sell.
 */
#include "engine/layout.h"
#include "engine/place.h"
#include "engine/tableview.h"
#include "model/user.h"
#include "shop/bag.h"
#include "shop/compose.h"
#include "ui/captions.h"
#include "ui/cells/goodslist.h"
#include "ui/cells/items.h"
#include "ui/doors/popups.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/exchange.h"

#include <span>

using proxy::goodsProxy;

static constexpr auto FILE_NAME = "layout/Scene_Goods.csb";
static constexpr int COLUMNS = 4;
static constexpr float WIDTH = 608, CELL_WIDTH = 152, HEIGHT = 164, INTRODUCTION_HEIGHT = 168;

// Sells the whole stack. The count is read when the order is sent, not when the introduction was
// opened, so it fits what is held once the player has confirmed.
static void sell(int code) {
    submit({.message = "SELL_GOODS",
        .content = {{"code", code}, {"num", goodsProxy.getGoodsNum(code)}},
        .screen = on(director().running(), [](const Value& reply) { showPopup<PopupGoodsList>(reply["reward"]); })});
}

static int verbOf(std::string_view useType) {
    return useType == "compose" ? 4305004 : useType == "convert" ? 108982 : 102137;
}

static void use(const Goods& goods, const std::function<void()>& findMaterials) {
    const GoodsRow& row = goods.row();
    const bool composes = row.useType == "compose", converts = row.useType == "convert";
    // An item that neither composes nor converts skips the level test here. Its window is given
    // the whole stack if useall is set, else 1.
    if (!composes && !converts) cls::GoodsUseItem.show(goods.code, row.useall ? int(goods.num) : 1);
    else if (proxy::userProxy.getLevel() < row.lv) Alert::tell(text(104917, row.lv, text(row.name)));
    else if (composes) showPopup<PopupCompose>(row.compose_code, findMaterials);
    else openExchange();
}

namespace {
// What an item is and can do, below its cell.
class Introduction : public FormNode {
public:
    Introduction(const Goods& goods, int column, const std::function<void()>& findMaterials)
        : FormNode(FILE_NAME, "introduction") {
        const GoodsRow& row = goods.row();
        setTexts(
            *this, {{"txt_name", row.name.id}, {"txt_desc", row.description.id}, {"btn_use", verbOf(row.useType)}});
        // The closures hold copies: the item passed in lies in the page's list, which the next
        // refresh replaces.
        setTaps(*this, {
                           {"btn_use", [=] { use(goods, findMaterials); }},
                           {"btn_sell",
                               [code = goods.code] {
                                   Alert::ask(
                                       {.words = text(109240), .button = text(109239), .isGrave = true, .then = [code] {
                                            sell(code);
                                        }});
                               }},
                       });
        if (row.saleRewards.empty()) find("btn_sell").remove();
        if (row.saleRewards.empty() && !row.use) find("btn_use").remove();
        Node& arrow = find("arrow");
        Placement place = *arrow.placement();
        // Puts the arrow at the item's column, counted from the middle: column 0 gives (0 - 1.5) *
        // 152 = -228, column 3 gives 228.
        place.across.shift = Length{(float(column) - float(COLUMNS - 1) / 2) * CELL_WIDTH};
        arrow.setPlacement(place);
    }
};

class BagLine : public Node {
public:
    BagLine() {
        for (int i = 0; i < COLUMNS; ++i) {
            Node& place = add(Layout::loadPart(FILE_NAME, "place"));
            // Column 2 starts at 304. The places are held to one edge of the line and the
            // introduction to the opposite one, so the line can grow to make room for it.
            place.setPlacement({{.fromStart = Length{float(i) * CELL_WIDTH}}, {.fromEnd = Length{}}});
            places[size_t(i)] = &place;
            cells[size_t(i)] = &place.find("item").add<ItemCell>(Item{}, true);
        }
    }

    void show(std::span<const Goods> goods, float nameSize, const std::function<void(int code)>& tapped) {
        // Lines are used again for other rows, so an introduction left from the last one has to go
        // before the height is set back.
        if (introduction) introduction->remove();
        setSize({WIDTH, HEIGHT});
        for (size_t i = 0; i < COLUMNS; ++i) {
            Node& place = *places[i];
            place.setVisible(i < goods.size());
            // The last line may be short; its spare places are hidden and keep their old content.
            if (i >= goods.size()) continue;
            Item item = goodsItem(goods[i].code, goods[i].num);
            item.details = [tapped, code = goods[i].code] { tapped(code); };
            cells[i]->show(item);
            cells[i]->find<Text>("txt_name").setFontSize(nameSize);
            place.setName(fmt::format("goods_{}", goods[i].code));
            place.find("img_new").setVisible(goods[i].up);
            // open sets this mark again, so it has to be called after show.
            place.find("img_selected").setVisible(false);
        }
    }

    void open(int column, std::unique_ptr<Introduction> made) {
        setSize({WIDTH, HEIGHT + INTRODUCTION_HEIGHT});
        places[size_t(column)]->find("img_selected").setVisible(true);
        made->setPlacement({{}, {.fromStart = Length{8}}});
        introduction = &add(std::move(made));
    }

private:
    std::array<Node*, COLUMNS> places{};
    std::array<ItemCell*, COLUMNS> cells{};
    Weak<Node> introduction;
};

class BagPage : public Node {
public:
    BagPage(Node& page, GoodsTab tab, std::function<void()> findMaterials)
        : tab(tab), findMaterials(std::move(findMaterials)), page(page), list(page.find<TableView>("list")) {
        list.setCells(
            [] { return std::make_unique<BagLine>(); }, [this](BagLine& line, int index) { fill(line, index); });
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        goods = goodsProxy.getGoods(tab);
        page.find("txt_empty").setVisible(goods.empty());
        Items items;
        for (auto& each : goods) items.push_back(goodsItem(each.code));
        fontSize = nameSize(items);
        // The place is looked up anew, as goods may have come or gone. An item that is used up is
        // no longer found, and then nothing is open.
        auto found = std::ranges::find(goods, chosen, &Goods::code);
        open = found == goods.end() ? -1 : int(found - goods.begin());
        // Rounded up: 9 goods give (9 + 3) / 4 = 3 rows.
        list.reload((goods.size() + COLUMNS - 1) / COLUMNS,
            [this](int row) { return HEIGHT + (isOpen(row) ? INTRODUCTION_HEIGHT : 0); });
    }

    // The test for open >= 0 is needed: -1 / 4 is 0 in C++, so row 0 would count as open when
    // nothing is.
    bool isOpen(int row) const { return open >= 0 && open / COLUMNS == row; }

    void fill(BagLine& line, int row) {
        const std::span all(goods);
        const size_t first = size_t(row) * COLUMNS;
        // With 9 goods, row 2 starts at 8 and gets min(4, 1) = 1 item.
        line.show(all.subspan(first, std::min<size_t>(COLUMNS, all.size() - first)), fontSize,
            [this](int code) { choose(code); });
        if (!isOpen(row)) return;
        const int column = open % COLUMNS;
        line.open(column, std::make_unique<Introduction>(goods[size_t(open)], column, findMaterials));
    }

    void choose(int code) {
        // A second tap on the same item folds it up.
        chosen = code == chosen ? 0 : code;
        refresh();
        // Scrolling has to follow refresh, which sets open and gives the row its new height.
        if (open >= 0) showWhole(open / COLUMNS);
    }

    // Scrolls just far enough to bring the foot of the open row into view. Three rows with the
    // last one open are 164 + 164 + 332 = 660 high. In a view of 500, hidden and bottom are both
    // 160; at the top the offset is -160, so start is 0 and the list moves to offset 0. If the
    // foot is in view already, nothing moves.
    void showWhole(int row) {
        const float hidden = list.startOf(row) + HEIGHT + INTRODUCTION_HEIGHT - list.size().height;  // above the view
        const float bottom = list.innerSize().height - list.size().height;
        const float start = list.offset().y + bottom;
        if (start < hidden) list.setOffset({0, hidden - bottom}, 0.2);
    }

    const GoodsTab tab;
    const std::function<void()> findMaterials;
    Node& page;
    TableView& list;
    GoodsList goods;
    float fontSize = 0;  // of their names
    int chosen = 0;      // the item whose introduction is open
    int open = -1;       // its place
};
}  // namespace

void addBagPage(Node& in, GoodsTab tab, std::function<void()> findMaterials) {
    in.add<BagPage>(in, tab, std::move(findMaterials));
}
