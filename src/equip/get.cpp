// Where soul stones, materials, steel and equipment come from, with packages that hold them.
#include "engine/layout.h"
#include "model/equip.h"
#include "rules/forging.h"
#include "ui/cells/packages.h"
#include "ui/doors/equip.h"
#include "ui/doors/events.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/screen.h"

namespace {
// One row of the popup: words is the id of its text, icon completes the name of a picture, and go
// runs when its button is tapped.
struct Source {
    int words;
    const char* icon;  // of the kit
    std::function<void()> go;
};

Source world(int words) {
    return {words, "world", [] { openWorld(); }};
}
// Open layers are closed before the city is opened at the site, so that they do not cover it.
Source site(int words, const char* icon, int site) {
    return {words, icon, [site] {
                closeAllLayers();
                openCity({.site = site});
            }};
}
const Source shop{104900, "shop", [] { openNetSceneShop(4, 7); }};

// Gives the id of the words for a material found in the world. Types 39 and 40 share one; a type
// without its own case, such as 34, gets the general 109204.
int huntFor(int material) {
    switch (material) {
        case 35: return 122944;
        case 36: return 122945;
        case 37: return 122946;
        case 38: return 122947;
        case 39:
        case 40: return 122948;
        default: return 109204;
    }
}

// Lists the sources in the order of the rows. The material matters for Materials alone: type 33
// gets four sources, type 34 and above just the world.
std::vector<Source> sourcesOf(EquipSource what, int material) {
    constexpr int FOUNTAIN = 8, FIRST_SPECIAL = 34;
    switch (what) {
        case EquipSource::SoulStones: return {world(109205), shop};
        case EquipSource::Materials:
            if (material >= FIRST_SPECIAL) return {world(huntFor(material))};
            return {site(109170, "build", workshop::SITE), world(109204), world(105810), shop};
        case EquipSource::Steel:
            return {site(102319, "wish", FOUNTAIN), {101306, "mission", [] { cls::SceneTask.push(2); }},
                {185005, "gift", openBlackStore}, shop};
        case EquipSource::Equipment: return {{122252, "army", [] { cls::SceneTimeArray.push(); }}, world(108655)};
    }
    // Reached when the number cast to EquipSource matches no case; the popup then has no source
    // rows.
    return {};
}

// Chooses the first package to show. Soul stones and materials from type 34 have their own start;
// plain materials, steel and equipment share 30148. The 34 here has to agree with FIRST_SPECIAL in
// sourcesOf.
Packages packagesFor(EquipSource what, int material) {
    const int first = what == EquipSource::SoulStones                    ? 30686
                      : what == EquipSource::Materials && material >= 34 ? 30619
                                                                         : 30148;
    return packagesFrom(first);
}

// Filled once, in the constructor: the kind of goods and the material decide both the source rows
// and the packages below them.
class Layer_Equipment_Get : public FormPopup {
public:
    Layer_Equipment_Get(int what, int material) : FormPopup("layout/EquipGet.csb") {
        for (auto& source : sourcesOf(EquipSource(what), material)) {
            Node& row = layout.find("sources").add(Layout::loadPart("layout/EquipGet.csb", "source"));
            row.find<Image>("img_source").setPicture(fmt::format("ui/kit/icon_{}.png", source.icon));
            setTexts(row, {{"txt_source", source.words}});
            setTaps(row, {{"btn_go", source.go}});
        }
        showPackages(layout.find("packages"), packagesFor(EquipSource(what), material));
    }
};
const bool opened = cls::Layer_Equipment_Get.opens<Layer_Equipment_Get>();
}  // namespace
