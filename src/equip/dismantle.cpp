// Takes a piece apart: its materials and crystals come back in part and whole.
#include "equip/show.h"
#include "ui/cells/goodslist.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"

using proxy::equipProxy;

namespace {
// Shows one piece with the number its row gives as yield, and sends the order to take it apart.
// The constructor fills the popup once. After the reply, the success part updates the stores and
// the screen part closes the popup.
class Layer_Equipment_Analysis : public FormPopup {
public:
    explicit Layer_Equipment_Analysis(int64_t id) : FormPopup("layout/EquipDismantle.csb"), id(id) {
        const Equip* piece = equipProxy.getEquipById(id);
        // With no such piece the popup stays as the layout draws it, and btn_dismantle gets no
        // tap.
        if (!piece) return;
        layout.find("item").add<ItemCell>(pieceItem(*piece));
        // Qualities count from 0, pictures and colours from 1: quality 5 takes common_itembg6.png.
        layout.find<Image>("img_yield").setPicture(fmt::format("common/common_itembg{}.png", piece->quality + 1));
        setTexts(layout, {{"txt_name", nameOf(piece->row())}, {"txt_yield", text(109255, piece->row().fusenum)}});
        layout.find<Text>("txt_name").setColor(qualityColor(piece->quality + 1));
        setTaps(layout, {{"btn_dismantle", [this] { dismantle(); }, "sound23"}});
    }

private:
    void dismantle() {
        submit({.message = "CS_EQUIPMENT_DECOMPOSING",
            .content = {{"id", id}},
            .success =
                [](const Value& reply) {
                    // Works from the reply alone and touches nothing of the popup, whose closing
                    // is left to the screen part.
                    equipProxy.deleteEquipById(reply["id"].num());
                    proxy::goodsProxy.addGoods(reply["fuseMaterials"]);
                    showPopup<PopupGoodsList>(reply["fuseMaterials"]);
                },
            .screen = on(this, [this](const Value&) { close(); })});
    }

    const int64_t id;
};
const bool opened = cls::Layer_Equipment_Analysis.opens<Layer_Equipment_Analysis>();
}  // namespace
