// Orders a piece at the smithy: its materials fill in by themselves, the player may choose better ones.
#include "engine/layout.h"
#include "equip/picker.h"
#include "equip/show.h"
#include "link/request.h"
#include "model/building.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/forging.h"
#include "ui/cells/tabs.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/screen.h"

using proxy::equipProxy, proxy::goodsProxy, proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Forge.csb";

// Holds the choices for one order. A change of choice goes through refresh, which fills gaps,
// redraws the slots and asks for new chances. The index of a slot is also the index into materials
// and into target.makematerials, so these two must keep the same length and order.
class Layer_Equipment_Forge : public ScreenLayer {
public:
    explicit Layer_Equipment_Forge(int code)
        : ScreenLayer(LAYOUT, 102349, {.closesAll = true}),
          target(config::DB_tempEquips[code]),
          materials(target.makematerials.size()) {
        // Read once: the steel needed and the time shown both rest on this level for as long as
        // the screen stands.
        const int level = proxy::buildingProxy.getLevel(building::blacksmith);
        steel = forge::steel(target, level);
        layout.find("item").add<ItemCell>(pieceItem(target, 0));
        setTexts(layout, {{"txt_name", nameOf(target)}, {"txt_time", clockText(forge::seconds(target, level))}});
        setTaps(layout, {{"btn_storage",
                             [this] {
                                 close();
                                 cls::Layer_Equipment_Box.show();
                             }},
                            {"btn_packages",
                                [this] {
                                    close();
                                    openNetSceneShop(4, 7);
                                }},
                            {"btn_steel", [] { cls::Layer_Equipment_Steel.show(); }, "sound23"},
                            {"btn_forge", [this] { order(); }, "sound23"}});
        // Buttons are named from 1 and qualities from 0, so quality_1 stands for quality 0 and
        // quality_6 for quality 5.
        for (int quality = 0; quality <= 5; ++quality) {
            auto& button = layout.find<Button>(fmt::format("quality_{}", quality + 1));
            button.setTitle(qualityName(quality));
            qualities.add(button);
        }
        // Set before choose(0) below, so that the handler is in place for the first choice. A tab
        // changes just the attributes on view; the chosen quality is not part of the order.
        qualities.onChoose = [this](int quality) {
            showAttributes(layout.find("attributes"), attributesOf(target, quality));
        };
        qualities.choose(0);
        keep(*this, [this] { refresh(); });
    }

private:
    // Can run again at any time: it rebuilds what it shows from the stock and the choices. Gaps
    // are filled and a lost piece is dropped before showSlots and askChances, since both read the
    // result.
    void refresh() {
        Text& held = layout.find<Text>("txt_steel");
        held.setText(shareText(userProxy.stock(resource::steel), steel));
        // Having exactly what is needed is enough: of 500 needed, 500 shows white and 499 light
        // red.
        held.setColor(userProxy.stock(resource::steel) < steel ? COLOR_LIGHT_RED : COLOR_WHITE);
        // Touches empty slots alone, so a choice of the player is not replaced. A slot that bestOf
        // cannot fill stays 0 and is tried again at the next refresh.
        for (size_t i = 0; i < materials.size(); ++i)
            if (!materials[i]) materials[i] = bestOf(target.makematerials[i]);
        // A piece that is gone falls back to 0, which the rest of the screen reads as none chosen.
        if (!equipProxy.getEquipById(earlier)) earlier = 0;
        showSlots();
        askChances();
    }

    // Gives the last item held in sufficient number, or 0 if there is none. This leans on the list
    // rising in quality: with 4 needed and 9, 5 and 3 held from low to high, the second is taken.
    static int bestOf(const EquipRow::Material& need) {
        int best = 0;
        for (auto& held : EquipProxy::getMaterials(need.type))
            if (held.num >= need.count) best = held.code;  // the qualities rise
        return best;
    }

    // Builds five slots anew: the first four for materials, the fifth for an earlier piece. A
    // target with two materials and an empty makeEquip opens slots 1 and 2 and locks the other
    // three.
    void showSlots() {
        constexpr size_t SLOTS = 5;
        Node& slots = layout.find("slots");
        slots.removeChildren();
        for (size_t i = 0; i < SLOTS; ++i) {
            Node& slot = slots.add(Layout::loadPart(LAYOUT, "slot"));
            slot.setName(fmt::format("slot_{}", i + 1));
            // Emptied first, because a locked slot gets no text later and would show the words of
            // the layout.
            for (auto name : {"txt_slot", "txt_count"}) slot.find<Text>(name).setText("");
            const bool isForPiece = i == SLOTS - 1,
                       isOpen = isForPiece ? !target.makeEquip.empty() : i < materials.size();
            slot.find("img_lock").setVisible(!isOpen);
            if (!isOpen) slot.find("img_add").setVisible(false);
            else if (isForPiece) showEarlier(slot);
            else showMaterial(slot, i);
        }
    }

    // Draws the material chosen for this index and what is held against what is needed. Code 0
    // leaves the slot without an item and shows the plus sign.
    void showMaterial(Node& slot, size_t index) {
        auto& need = target.makematerials[index];
        const int code = materials[index];
        const int64_t held = goodsProxy.getGoodsNum(code);
        setTexts(slot,
            {{"txt_slot", config::DB_tempMaterialtype[need.type].code.id}, {"txt_count", shareText(held, need.count)}});
        slot.find<Text>("txt_count").setColor(held < need.count ? COLOR_RED : COLOR_GREEN);
        if (code) slot.find("item").add<ItemCell>(materialItem(config::tempGoods[code], 0));
        slot.find("img_add").setVisible(!code);
        // The handler keeps the index and not the slot, because refresh throws the slot nodes away
        // and makes new ones.
        press(slot, [this, index] {
            pickMaterial(target.makematerials[index], on(this, [this, index](int code) {
                materials[index] = code;
                refresh();
            }));
        });
    }

    // Shows the chosen piece by name, or a general text while there is none, with the levels that
    // target.makeEquip accepts beneath it.
    void showEarlier(Node& slot) {
        const Equip* piece = equipProxy.getEquipById(earlier);
        if (piece) slot.find("item").add<ItemCell>(pieceItem(*piece));
        slot.find("img_add").setVisible(!piece);
        std::vector<std::string> levels;
        for (int level : target.makeEquip) levels.push_back(std::to_string(level));
        setTexts(slot, {{"txt_slot", piece ? text(piece->row().name) : text(109248)},
                           {"txt_count", text(102272, listText(levels))}});
        press(slot, [this] {
            pickPiece(target, on(this, [this](int64_t id) {
                earlier = id;
                refresh();
            }));
        });
    }

    // The codes in the order of target.makematerials, with 0 for an empty slot. Both the question
    // about chances and the order use it, so they send the same list for the same choice.
    Value chosenMaterials() const {
        std::vector<Value> codes(materials.begin(), materials.end());
        return Value::list(codes);
    }

    // Shows the forge button when the slots are filled and asks for the chances of that choice.
    // The request goes out again only when its content has changed, so refresh may call this
    // freely.
    void askChances() {
        // A missing piece counts as a gap only if the target asks for one; without makeEquip the
        // materials decide alone.
        const bool isFull = !std::ranges::count(materials, 0) && (target.makeEquip.empty() || earlier);
        layout.find("btn_forge").setVisible(isFull);
        setTexts(layout, {{"txt_chances", isFull ? 109250 : 109251}});
        const Equip* piece = equipProxy.getEquipById(earlier);
        // Without a piece the quality is -1, since 0 is a real quality. The type is 1 when the
        // piece has the level of the target, else 0: a level 20 piece for a level 25 target gives
        // 0.
        const Value content{{"materialCodes", chosenMaterials()}, {"equipQuality", piece ? piece->quality : -1},
            {"type", int(piece && piece->row().level == target.level)}};
        // The content as text serves as the key of the question; an incomplete choice has the
        // empty key.
        const std::string now = isFull ? content.json() : "";
        if (now == asked) return;
        asked = now;
        // The old numbers go before the new ones arrive, so they never stand beside another
        // choice.
        showChances({});
        if (!isFull) return;
        Request::send(
            "CS_EQUIPMENT_GET_MANUFACTURE_RATE", content, {.screen = on(this, [this, now](const Value& reply) {
                // A reply may come after the choice has changed. It is shown only if its own key
                // is still the current one.
                if (now == asked) showChances(reply["rates"]);
            })});
    }

    // Entries that are absent become a dash, which is how askChances clears all six with an empty
    // value.
    void showChances(const Value& rates) {
        for (int i = 0; i < 6; ++i) setTexts(layout, {{fmt::format("txt_chance_{}", i + 1), rates[i].text("-")}});
    }

    // Sends the order. The success part corrects the stores from the reply, and the screen part
    // leads back to the smithy.
    void order() {
        submit({.message = "CS_EQUIPMENT_MANUFACTURE",
            .content = {{"materialCodes", chosenMaterials()}, {"code", target.code}, {"needEquipId", earlier}},
            .success =
                [used = earlier](const Value& reply) {
                    // The id was copied when the order went out, so a later choice cannot change
                    // which piece is removed. It is 0 if no piece went in.
                    equipProxy.deleteEquipById(used);
                    goodsProxy.removeGoodsList(reply["changeGoods"]);
                },
            .screen = on(this, [](const Value& reply) {
                closeAllLayers();
                const bool seesCity = isInCity() && director().running() == director().rootScene();
                // When the city is not what the player sees, the place of the smithy is left in
                // global for later. The notice below is fired in both cases.
                if (!seesCity) global.forgeToShow = int(reply["smithy"]["location"].num());
                fire(notice::REFRESH_EQUIPMENT_FORGE, {{"buildingInfo", reply["smithy"]}, {"notShowFinger", true}});
            })});
    }

    // Must stay declared before materials: members are built in this order, and materials takes
    // its size from target.
    const EquipRow& target;
    std::vector<int> materials;  // the items chosen, 0 for none yet
    int64_t earlier = 0;         // the piece that goes into it
    // The amount needed, not the amount held; set in the constructor and compared with the stock
    // in refresh.
    int64_t steel = 0;
    Tabs qualities;
    // The start value equals neither the empty key nor any JSON object, so the first askChances
    // gets past its comparison and clears the chances.
    std::string asked = "-";  // what the chances shown are for
};
const bool opened = cls::Layer_Equipment_Forge.opens<Layer_Equipment_Forge>();
}  // namespace
