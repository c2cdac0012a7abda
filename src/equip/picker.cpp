/*
 * Lists what the player holds for one slot of the forge and passes the chosen code or id to the
 * caller. pickMaterial and pickPiece turn the stock into items, each with its tap in details, and
 * Picker shows them. Such a tap has to close a popup that does not exist while the items are
 * built. Both functions therefore share an empty weak handle with the taps and fill it as soon as
 * showPopup returns. Closing the popup without a choice leaves the callback uncalled.
 */
#include "equip/picker.h"

#include "engine/tableview.h"
#include "equip/show.h"
#include "ui/doors/equip.h"
#include "ui/popups/alert.h"

using proxy::equipProxy;

namespace {
// Owns the items for as long as its cells are shown. What the button for more goods does is set
// afterwards, through setSource.
class Picker : public FormPopup {
public:
    Picker(const std::string& title, Items items) : FormPopup("layout/ForgePicker.csb"), items(std::move(items)) {
        setTexts(layout, {{"txt_title", title}});
        auto& list = layout.find<TableView>("list");
        list.setCells([] { return std::make_unique<ItemCell>(Item{}, true); },
            [this](ItemCell& cell, int index) {
                // this-> is needed: the plain name would mean the constructor's parameter, which
                // has been moved from.
                cell.show(this->items[size_t(index)]);
                cell.setName(fmt::format("choice_{}", index));
            });
        constexpr float HEIGHT = 160;
        list.reload(this->items.size(), HEIGHT);
        layout.find("txt_empty").setVisible(this->items.empty());
    }
    void setSource(std::function<void()> get) { setTaps(layout, {{"btn_get", std::move(get)}}); }

private:
    const Items items;
};

}  // namespace

// The popup closes before the choice is told: what is told may open another one.
template <class Id>
static std::function<void()> choose(const std::shared_ptr<Weak<Popup>>& popup, std::function<void(Id)> picked, Id id) {
    // Copies the shared pointer, not the weak handle in it, so the tap sees the popup that is
    // filled in later.
    return [=] {
        if (*popup) (*popup)->close();
        picked(id);
    };
}

void pickMaterial(const EquipRow::Material& need, std::function<void(int)> picked) {
    auto popup = std::make_shared<Weak<Popup>>();
    Items items;
    // Lists the stock without comparing it with need.count, so a material held in too small a
    // number can be chosen here, unlike in the forge's own filling.
    for (auto& held : EquipProxy::getMaterials(need.type)) {
        items.push_back(materialItem(held.row(), held.num));
        items.back().details = choose<int>(popup, picked, held.code);
    }
    auto& picker =
        showPopup<Picker>(text(109168) + text(config::DB_tempMaterialtype[need.type].code), std::move(items));
    *popup = picker;
    const auto source = EquipProxy::isSoulStone(need.type) ? EquipSource::SoulStones : EquipSource::Materials;
    picker.setSource([=, type = int(need.type)] { cls::Layer_Equipment_Get.show(int(source), type); });
}

void pickPiece(const EquipRow& target, std::function<void(int64_t)> picked) {
    auto popup = std::make_shared<Weak<Popup>>();
    Items items;
    for (auto* piece : equipProxy.getEquips(target.code)) {
        // A piece of the right kind still has to have one of the levels named in makeEquip.
        if (!std::ranges::count(target.makeEquip, piece->row().level)) continue;
        items.push_back(pieceItem(*piece));
        auto take = choose<int64_t>(popup, picked, piece->id);
        items.back().details = take;
        // A worn piece stays in the list with a badge, but its tap asks first and takes the piece
        // only on consent.
        if (piece->state != 1) continue;
        items.back().badge = "icon/small_correct_icon1.png";
        items.back().details = [take] { Alert::ask({.words = text(109289), .button = text(109164), .then = take}); };
    }
    // Needs a makeEquip that is not empty. The forge sees to that, as it makes this slot open only
    // then. Levels 10, 15 and 20 put 10 and 20 into the title.
    auto& picker = showPopup<Picker>(text(109167, target.makeEquip.front(), target.makeEquip.back()), std::move(items));
    *popup = picker;
    picker.setSource([] { cls::Layer_Equipment_Get.show(int(EquipSource::Equipment)); });
}
