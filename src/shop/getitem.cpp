// Something has arrived for the player; below it a package that is on offer today.
#include "engine/image.h"
#include "model/shop.h"
#include "tables/goods.h"
#include "ui/cells/packages.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/popups/purchase.h"

namespace {
// Shows one item and, if there is one to draw, a package. The caller's receive is copied into the
// button's closure and runs after close has been called.
class PopupGetItem : public FormPopup {
public:
    PopupGetItem(int code, int64_t count, std::function<void()> receive) : FormPopup("layout/Layer_GetItem.csb") {
        const Item item = goodsItem(code);
        // The cell gets no count, as the name line carries it.
        layout.find("item").add<ItemCell>(Item{.picture = item.picture, .color = item.color});
        // A count of 0 leaves the bare name.
        setTexts(layout, {{"txt_name", count ? item.name + " × " + number_format(count) : item.name},
                             {"txt_desc", config::tempGoods[code].description.id}});
        setTaps(layout, {{"btn_get", [this, receive] {
                              close();
                              receive();
                          }}});
        // find gives null for a code without a row, and showOffer then shows txt_none in place of
        // the buy panel.
        showOffer(config::tempPackage.find(proxy::shopProxy.drawOffer(0)));
    }

private:
    void showOffer(const PackageRow* offer) {
        layout.find("BtnBuyPanel").setVisible(offer);
        layout.find("txt_none").setVisible(!offer);
        if (!offer) return;
        const std::string& chest = offer->chest_show;
        // A package without a picture of its own takes ArmorPack.png, as the folder alone would
        // name no file.
        layout.find<Image>("img_chest").setPicture("EquipmentPackage/" + (chest.empty() ? "ArmorPack.png" : chest));
        setTexts(layout, {{"txt_package", offer->name.id}, {"txt_price", priceOf(*offer)}});
        setTaps(layout, {{"img_chest", [offer] { cls::LayerPackage.show(offer->code); }},
                            {"btn_buy", [offer] { buyPackage(*offer); }}});
    }
};

const bool opened = cls::PopupGetItem.opens<PopupGetItem>();
}  // namespace
