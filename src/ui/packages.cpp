/*
 * Picks the packages of one type from the config table and shows them as pages of a carousel. The
 * list holds pointers into config::tempPackage, and the carousel's page maker keeps a copy of that
 * list, so the rows must stay where they are as long as the carousel can make pages.
 */
#include "ui/packages.h"

#include "engine/press.h"
#include "ui/carousel.h"
#include "ui/cls.h"
#include "ui/form.h"

Packages packagesOf(int type) {
    Packages packages;
    for (auto& row : config::tempPackage)
        if (row.type == type) packages.push_back(&row);
    std::ranges::sort(packages, {}, &PackageRow::code);
    return packages;
}

static std::unique_ptr<Node> page(const PackageRow& row) {
    constexpr float SLACK = 14;  // more of it turns the page
    auto made = std::make_unique<FormNode>("layout/Scene_Goods_Item.csb");
    made->find<Image>("img_show").setPicture("Package/" + row.img_show);
    setTexts(*made, {{"txt_name", int(row.name)},
                     {"txt_coin", std::to_string(row.coin)},
                     {"txt_price", "￥" + std::to_string(row.cny)}});
    // The touch isn't swallowed, so that a drag begun on a page can still reach the carousel.
    press(*made, {.swallows = false, .slack = SLACK}, [code = row.code] { cls::LayerPackage.show(code); });
    return made;
}

void showPackages(Node& in, const Packages& packages) {
    constexpr double PAUSE = 7;
    if (packages.empty()) return;
    auto& pages = in.add<Carousel>(packages.size(), [packages](int index) { return page(*packages[size_t(index)]); });
    if (packages.size() > 1) pages.turnEvery(PAUSE);
}
