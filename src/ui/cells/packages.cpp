/*
 * Gathers packages from the table, works out what they contain, and shows them as strips, whole
 * pages or a shelf sorted by kind. The lists hold pointers to the table's rows, and the pages and
 * callbacks refer to these rows too, so the table must outlive them. The player's choice between
 * alternatives is kept in shopProxy: contentOf() reads it for display and buyPackage() for the
 * order, so both follow the same choice. Strips lead to the package popup, pages to the payment.
 */
#include "ui/cells/packages.h"

#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "engine/press.h"
#include "link/plugin.h"
#include "model/hero.h"
#include "model/shop.h"
#include "tables/war.h"
#include "ui/captions.h"
#include "ui/cells/carousel.h"
#include "ui/colors.h"
#include "ui/doors/shop.h"
#include "ui/keep.h"
#include "ui/popups/purchase.h"

using proxy::shopProxy;

Packages packagesOf(int type) {
    Packages packages;
    for (auto& row : config::tempPackage)
        if (row.type == type) packages.push_back(&row);
    std::ranges::sort(packages, {}, &PackageRow::code);
    return packages;
}

// Codes that the table lacks are skipped, so the result may be shorter than `count`: from 100 with
// a count of 5 it looks at 100 to 104.
Packages packagesFrom(int code, int count) {
    Packages packages;
    for (int i = 0; i < count; ++i)
        if (auto* row = config::tempPackage.find(code + i)) packages.push_back(row);
    return packages;
}

// One who serves already brings shards.
static Item heroOrShards(const HeroRow& hero) {
    return proxy::heroProxy.ownsHero(hero.code) ? goodsItem(hero.analysis.code, HeroProxy::SHARDS_OF_A_HERO)
                                                : heroItem(hero.code);
}

Items itemsOf(const Gifts& gifts) {
    Items items;
    for (auto& [thing, count] : gifts) {
        const HeroRow* hero = config::tempHeroDetail.find(thing.code);
        // A thing with a quality is equipment, even if a hero has the same code. The quality here
        // is two higher than the one equipItem() takes: 3 is passed as 1. Without a quality the
        // hero table decides between hero and goods.
        items.push_back(thing.quality ? equipItem(thing.code, thing.quality - 2, count)
                        : hero        ? heroOrShards(*hero)
                                      : goodsItem(thing.code, count));
    }
    return items;
}

Items contentOf(const PackageRow& row) {
    Items items = itemsOf(row.content);
    // Choices count from 1, and 0 adds nothing. With three alternatives, choice 2 adds choose[1]
    // and choice 4 is ignored. A negative one becomes a huge size_t and fails the same upper
    // bound.
    if (const size_t choice = size_t(shopProxy.getChoice(row.code)); choice <= row.choose.size() && choice > 0)
        for (auto& item : itemsOf(row.choose[choice - 1])) items.push_back(item);
    return items;
}

// Both conditions are needed: a package of another type can be bought again while an order for it
// is still on its way.
bool isAwaited(const PackageRow& row) {
    constexpr int SOLD_ONCE[] = {9, 10, 13, 14};  // types: one-dollar packs a day, the first purchase, those of VIPs
    return std::ranges::count(SOLD_ONCE, row.type) && isOrdered(row.pelmora_product_id);
}

void buyPackage(const PackageRow& row, std::function<void()> bought) {
    // The stored choice counts from 1, the one for the product from 0, so 2 becomes 1. A package
    // without alternatives gets 0.
    const int choice = row.choose.empty() ? 0 : shopProxy.getChoice(row.code) - 1;
    payMoney(productOf(row, choice), std::move(bought));
}

// What it brings for the money, and how much more that is than usual.
static void showGain(Node& in, const PackageRow& row) {
    setTexts(in, {{"txt_coin", number_format(row.coin)}, {"txt_worth", percentText(row.discount)}});
    if (!row.discount) in.find("worth").remove();
}

static std::unique_ptr<Node> strip(const PackageRow& row, const std::function<void()>& bought) {
    constexpr float SLACK = 14;  // more of it turns the page
    auto made = std::make_unique<FormNode>("layout/Scene_Goods_Item.csb");
    made->find<Image>("img_show").setPicture("Package/" + row.img_show);
    showGain(*made, row);
    setTexts(*made, {{"txt_name", int(row.name)}, {"txt_price", priceOf(row)}});
    // The code and the callback are copied, as the strip may be tapped long after this function
    // has returned.
    press(*made, {.swallows = false, .slack = SLACK},
        [code = row.code, bought] { cls::LayerPackage.show(code, false, bought); });
    return made;
}

void showPackages(Node& in, const Packages& packages, const std::function<void()>& bought) {
    constexpr double PAUSE = 7;
    if (packages.empty()) return;
    // The Carousel makes its pages by index through this function, so the list of pointers is
    // copied into it and needn't outlive the call.
    auto& pages = in.add<Carousel>(
        packages.size(), [packages, bought](int index) { return strip(*packages[size_t(index)], bought); });
    // A single package has no other page to turn to.
    if (packages.size() > 1) pages.turnEvery(PAUSE);
}

static constexpr auto FILE_NAME = "layout/Package.csb";

static void addCells(ListView& list, const Items& items) {
    constexpr size_t COLUMNS = 4;
    // Ten items make rows of 4, 4 and 2; the min() keeps the last row from reading past the end.
    for (size_t at = 0; at < items.size(); at += COLUMNS) {
        auto from = items.begin() + std::ptrdiff_t(at);
        Node& row = list.addRow(Layout::loadPart(FILE_NAME, "cells"));
        showItems(row, Items(from, from + std::ptrdiff_t(std::min(COLUMNS, items.size() - at))), true);
    }
}

std::unique_ptr<Node> packagePage(const PackageRow& row, const PackagePage& options) {
    auto page = Layout::loadPart(FILE_NAME, "offer");
    page->setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    auto& list = page->find<ListView>("list");
    // Builds the list from scratch, since another choice may change the number of rows. It is
    // called once below and again after each choice, and is bound to the list whose contents it
    // replaces.
    const std::function<void()> fill = on(&list, [&list, &row] {
        list.clear();
        addCells(list, contentOf(row));
        if (!row.reward.empty()) {
            list.addRow(Layout::loadPart(FILE_NAME, "extra"));
            addCells(list, itemsOf(row.reward));
        }
        evenOut(list, "txt_name");
    });
    fill();
    page->find<Image>("img_show").setPicture("Package/" + row.img_show);
    page->find("img_double").setVisible(shopProxy.getRatio(row.code) == 2);
    showGain(*page, row);
    setTexts(*page, {{"txt_value", "￥" + plugin::shownPrice(row.tovalue)}});
    setTaps(*page, {{"btn_buy", [&row, bought = options.bought] { buyPackage(row, bought); }},
                       {"btn_choose", [&row, fill] {
                            cls::PopupSelectPackage.show(
                                row.code, shopProxy.getChoice(row.code), [&row, fill](int choice) {
                                    // The choice must be stored before fill(), which reads it back
                                    // from the proxy through contentOf().
                                    shopProxy.setChoice(row.code, choice);
                                    fill();
                                });
                        }}});
    if (!row.discount) page->find("value").remove();
    if (row.choose.empty()) page->find("btn_choose").remove();
    // This has to return before keep() below, whose callback holds a reference to the button
    // removed here.
    if (!options.isForSale) {
        page->find("btn_buy").remove();
        return page;
    }
    // Keeps the button in step with the order: while the package is awaited it can't be pressed,
    // and a text takes the place of the price.
    keep(*page, [&row, &button = page->find<Button>("btn_buy")] {
        const bool isClosed = isAwaited(row);
        button.setEnabled(!isClosed);
        setTexts(button,
            {{"txt_buy", isClosed ? "" : text(108591)}, {"txt_price", isClosed ? text(ON_ITS_WAY) : priceOf(row)}});
    });
    return page;
}

PackageShelf::PackageShelf(ListView& strip, Node& pages, std::vector<Packages> given)
    : strip(strip), pages(pages), kinds(std::move(given)), shelves(kinds.size()) {
    // Each kind needs at least one package, as its first one provides the name, the picture and
    // the ratio for the head. Heads are added in the order of the kinds, so one index serves
    // `kinds`, `heads` and `shelves`; only the node names count from 1. No page is made until
    // choose() is called.
    for (size_t kind = 0; kind < kinds.size(); ++kind) {
        const PackageRow& first = *kinds[kind].front();
        auto& head = strip.addRow<FormNode>(FILE_NAME, "kind");
        head.find<Image>("img_chest").setPicture("EquipmentPackage/" + first.chest_show);
        head.find("img_double").setVisible(shopProxy.getRatio(first.code) == 2);
        setTexts(head, {{"txt_name", first.name.id}});
        press(head, {.slack = 20}, [this, kind] { choose(int(kind)); });
        head.setName(fmt::format("kind_{}", kind + 1));
        heads.push_back(&head);
    }
}

void PackageShelf::choose(int kind) {
    // A second tap on the chosen kind changes nothing, and a number outside the list is ignored,
    // so callers may pass one unchecked.
    if (kind == chosen || kind < 0 || kind >= int(kinds.size())) return;
    chosen = kind;
    for (size_t i = 0; i < kinds.size(); ++i) {
        heads[i]->find("img_selected").setVisible(int(i) == kind);
        auto& name = heads[i]->find<Text>("txt_name");
        name.setColor(int(i) == kind ? COLOR_INK : COLOR_WHITE);
        name.setOutline(int(i) == kind ? 0 : 1.5f);
        // Shelves already made are only hidden, not removed, and so keep the page that the player
        // left them on.
        if (shelves[i]) shelves[i]->setVisible(int(i) == kind);
    }
    // A reference to the slot, so that the Carousel made below is remembered and the next visit
    // finds it instead of making a second one.
    Node*& shelf = shelves[size_t(kind)];
    if (!shelf)
        shelf = &pages.add<Carousel>(kinds[size_t(kind)].size(),
            [packages = kinds[size_t(kind)]](int level) { return packagePage(*packages[size_t(level)]); });
    strip.showRow(kind, 0.2);
}
