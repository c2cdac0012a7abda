// Packages of equipment, a kind for each piece of it.
#include "engine/listview.h"
#include "ui/cells/packages.h"
#include "ui/doors/shop.h"
#include "ui/screen.h"

namespace {
class LayerEquipmentPackage : public ScreenLayer {
public:
    LayerEquipmentPackage() : ScreenLayer("layout/Layer_Equipment_package.csb", 109299, {.help = 109303}) {
        constexpr int FIRST = 30113, LAST = 30142, LEVELS = 5;
        std::vector<Packages> kinds;
        // Each kind takes five codes in a row. They start at 30113, 30118 and so on up to 30138,
        // which makes six kinds, the last ending at 30142. A further kind moves LAST on by five.
        for (int code = FIRST; code <= LAST; code += LEVELS) kinds.push_back(packagesFrom(code));
        layout.add<PackageShelf>(layout.find<ListView>("strip"), layout.find("pages"), kinds).choose(0);
    }
};
const bool opened = cls::LayerEquipmentPackage.opens<LayerEquipmentPackage>();
}  // namespace
