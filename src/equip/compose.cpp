// Raises quality: four materials of a kind become a better one, or back; four pieces of equipment become one.
#include "engine/layout.h"
#include "engine/place.h"
#include "equip/show.h"
#include "rules/forging.h"
#include "ui/cells/tabs.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::equipProxy, proxy::goodsProxy;

namespace {
// Two boards with four input slots and a result slot. Board draws the slots and plays the flash;
// one board moves a material up or down its line of qualities, the other merges four pieces of
// equipment. Each fills its slots from what the proxies hold, sends a single request from btn_act
// and celebrates when the reply is there. The material board then stays open for the next round,
// while the equipment board closes.
constexpr const char* LAYOUT = "layout/Compose.csb";
// INPUTS is the last input slot and also the divisor that spreads a material's need over the
// slots.
constexpr int INPUTS = 4, RESULT = 5;  // slots, from 1

class Board : public ScreenLayer {
protected:
    Board() : ScreenLayer(LAYOUT, 4305004, {.closesAll = true}) {
        layout.find("rays").run(forever(rotateBy(24, 360)));
        setTaps(*this, {{"bar/btn_back", [this] { close(); }, "sound53"}});
    }
    void onBack() override {}  // the back key doesn't sweep the board

    // Without a picture the slot asks for what is missing.
    void showSlot(int number, const Item& item, const std::string& words, int quality, std::function<void()> add = {}) {
        Node& place = layout.find(fmt::format("slot_{}", number));
        // Slots are drawn again after each change, so the old content has to go or the parts would
        // pile up.
        place.removeChildren();
        Node& slot = place.add(Layout::loadPart(LAYOUT, "slot"));
        slot.setPlacement({});
        slot.find("img_add").setVisible(item.picture.empty());
        setTexts(slot, {{"txt_slot", words}});
        // Only an empty slot takes the tap; for a filled one `add` is ignored.
        if (item.picture.empty()) return press(slot, std::move(add));
        slot.find("item").add<ItemCell>(item);
        Color ink = qualityColor(quality + 1);  // lighter: it stands on a picture
        // Squeezes each channel from 0–255 into 150–255: 0 becomes 150, 100 becomes 191 and 255
        // stays.
        for (auto* part : {&ink.r, &ink.g, &ink.b}) *part = uint8_t(150 + *part * 105 / 255);
        slot.find<Text>("txt_slot").setColor(ink);
    }

    // What has come of it swells in a flash of light.
    void celebrate(const std::vector<int>& slots, std::function<void()> then = {}) {
        Node& rays = layout.find("rays");
        rays.run(sequence(fadeTo(0.2, 255), delay(0.5), fadeTo(0.3, 150)));
        for (int slot : slots) {
            Node& item = layout.find(fmt::format("slot_{}/item", slot));
            item.run(
                sequence(eased(ease::backIn, scaleTo(0.3, 1.3f)), delay(0.2), eased(ease::backOut, scaleTo(0.3, 1))));
        }
        // The flash takes 0.2 + 0.5 + 0.3 = 1 second, so `then` follows just as it ends.
        if (then) rays.run(sequence(delay(1), call(std::move(then))));
    }
};

class Layer_Equipment_Compose : public Board {
public:
    explicit Layer_Equipment_Compose(int code) : current(&config::tempGoods[code]) {
        tabs.add(layout.find<Button>("tab_combine"));
        tabs.add(layout.find<Button>("tab_dismantle"));
        // Dismantle is taken here without a check; entered() closes the board if that isn't
        // possible either.
        tabs.choose(canBe(*current, Combine) ? Combine : Dismantle);
        tabs.onChoose = [this](int mode) {
            // A mode that the material doesn't allow is refused and the other tab chosen again.
            // With the modes 0 and 1, 1 - mode is the other one.
            if (canBe(*current, mode)) return refresh();
            refuse(mode);
            tabs.choose(1 - mode);
        };
        setTaps(layout, {{"btn_act", [this] { act(); }, "sound23"}});
        refresh();
    }

    void entered() override {
        if (!canBe(*current, tabs.chosen())) close();  // neither is possible
    }

private:
    enum { Combine, Dismantle };

    // next and lower are codes of goods, and 0 means that the line ends there.
    static bool canBe(const GoodsRow& material, int mode) {
        return (mode == Combine ? material.para.next : material.para.lower) != 0;
    }
    static void refuse(int mode) { Toast::show(text(mode == Combine ? -7523 : -7524)); }

    void refresh() {
        setTexts(layout, {{"btn_act", tabs.chosen() == Combine ? 4305004 : 109190}});
        if (tabs.chosen() == Combine) showCombining();
        else showDismantling();
        showLine();
    }

    // The count is told in the words and only when above one; the item itself is made with 0.
    void showPart(int slot, const GoodsRow& row, int count) {
        const std::string words =
            count > 1 ? fmt::format("{} × {}", text(row.name), number_format(count)) : text(row.name);
        showSlot(slot, materialItem(row, 0), words, row.para.quality);
    }

    // Each slot stands for a quarter of the need and is filled if the stock reaches that far. With
    // a need of 8 a slot takes 2; holding 5 fills slots 1 and 2, while slot 3 would need 6 and
    // asks for more.
    void showCombining() {
        const int part = current->para.need / INPUTS;
        const int64_t held = goodsProxy.getGoodsNum(current->code);
        for (int slot = 1; slot <= INPUTS; ++slot) {
            if (held >= part * slot) showPart(slot, *current, part);
            else showSlot(slot, {}, text(109169), 0, [kind = current->para.amount] { getMore(kind); });
        }
        showPart(RESULT, config::tempGoods[current->para.next], 1);
    }

    // Combining read backwards: one piece of the current material gives as many of the lower one
    // as that one needs to rise. A need of 12 shows 3 in each slot.
    void showDismantling() {
        const GoodsRow& lower = config::tempGoods[current->para.lower];
        for (int slot = 1; slot <= INPUTS; ++slot) showPart(slot, lower, lower.para.need / INPUTS);
        showPart(RESULT, *current, 1);
    }

    static void getMore(int kind) {
        // `kind` is para.amount of a material. Kinds below that of the first workshop material
        // plus LINES count as made there; the others, and all of them outside the city, lead to
        // the list of sources.
        const bool isMade = kind < config::tempGoods[workshop::FIRST].para.amount + workshop::LINES;
        if (!isMade || !isInCity()) {
            const auto source = EquipProxy::isSoulStone(kind) ? EquipSource::SoulStones : EquipSource::Materials;
            cls::Layer_Equipment_Get.show(int(source), kind);
            return;
        }
        // The layers are closed first, or the workshop opened below would be closed with them.
        closeAllLayers();
        openCity({.site = workshop::SITE});
        cls::Layer_Workshop.show();
    }

    // The same material in all its qualities.
    void showLine() {
        Node& line = layout.find("line");
        line.removeChildren();
        for (auto* row : EquipProxy::getMaterialLine(*current)) {
            Node& cell = line.add(Layout::loadPart(LAYOUT, "quality"));
            cell.setName(fmt::format("material_{}", row->code));
            Item item = materialItem(*row, 0);
            item.count = number_format(goodsProxy.getGoodsNum(row->code));
            item.details = [this, row] { choose(*row); };
            cell.find("item").add<ItemCell>(item);
            // This compares addresses, so getMaterialLine() has to give the very rows of
            // config::tempGoods, where `current` points from the start.
            cell.find("img_selected").setVisible(row == current);
        }
    }

    void choose(const GoodsRow& row) {
        // The check comes before `current` changes, so the board never moves to a material that
        // the chosen mode can't handle, such as the best one while combining.
        if (!canBe(row, tabs.chosen())) return refuse(tabs.chosen());
        current = &row;
        refresh();
    }

    // As many as there are, all at once.
    void act() {
        const bool combines = tabs.chosen() == Combine;
        // When combining, num counts the results, when dismantling the pieces given up. Holding 11
        // with a need of 4 sends 2 and leaves 3 over; dismantling sends all 11.
        const int64_t held = goodsProxy.getGoodsNum(current->code), num = combines ? held / current->para.need : held;
        if (num < 1) return Toast::show(text(-7506));
        submit({.message = combines ? "CS_EQUIPMENT_MATERIAL_INTEGRATE" : "CS_EQUIPMENT_MATERIAL_DECOMPOSING",
            .content = {{"code", current->code}, {"num", num}},
            .success =
                [combines](const Value& reply) {
                    const char *code = combines ? "materialUpCode" : "materialDownCode",
                               *count = combines ? "materialUpNum" : "materialDownNum";
                    // Both counts are set as the reply gives them instead of being worked out from
                    // num, so the stock follows the server.
                    goodsProxy.setCounts(
                        {{int(reply["code"].num()), reply["num"].num()}, {int(reply[code].num()), reply[count].num()}});
                    Toast::show(text(combines ? 109216 : 109217));
                },
            .screen = on(this, [this, combines](const Value&) {
                // refresh() replaces the nodes in the slots, so it has to come before celebrate(),
                // which would otherwise animate nodes about to be removed.
                refresh();
                celebrate(combines ? std::vector{RESULT} : std::vector{1, 2, 3, 4});
            })});
    }

    // Points into config::tempGoods and is never null.
    const GoodsRow* current;
    Tabs tabs;
};

class Layer_Equipment_Integrate : public Board {
public:
    explicit Layer_Equipment_Integrate(int64_t id) {
        // The layout is shared with the material board; this one has no modes and no line of
        // qualities.
        for (auto name : {"tabs", "line"}) layout.find(name).remove();
        layout.find("table").setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
        setTaps(layout, {{"btn_act", [this] { act(); }, "sound23"}});
        const Equip* first = equipProxy.getEquipById(id);
        // An unknown id leaves `ids` empty, and act() then only shows its message.
        if (!first) return;
        // The piece that was asked for takes slot 1 even if it is worn; the loop below skips only
        // other worn pieces. The place in `ids` plus one is the slot.
        ids.push_back(id);
        showPiece(1, *first);
        // Any part goes, as long as level and quality are the same; what he wears stays on.
        for (auto* piece : equipProxy.getEquips(first->code)) {
            const bool fits = piece->row().level == first->row().level && piece->quality == first->quality;
            // Once four are found the rest are passed over, so the first three that fit fill slots
            // 2 to 4.
            if (!fits || piece->id == id || piece->state == 1 || ids.size() == INPUTS) continue;
            ids.push_back(piece->id);
            showPiece(int(ids.size()), *piece);
        }
        for (int slot = int(ids.size()) + 1; slot <= INPUTS; ++slot)
            showSlot(slot, {}, text(109169), 0, [level = first->row().level, quality = first->quality] {
                Alert::ask({.words = text(109206, level, qualityName(quality)), .button = text(102349), .then = [] {
                                cls::Layer_Equipment_Select.show();
                            }});
            });
        // A forecast made from the first piece, one quality higher. The piece that is really made
        // comes with the reply and replaces it.
        showSlot(RESULT, pieceItem(first->row(), first->quality + 1), text(first->row().name), first->quality + 1);
    }

private:
    void showPiece(int slot, const Equip& piece) {
        showSlot(slot, pieceItem(piece), text(piece.row().name), piece.quality);
    }

    void act() {
        if (ids.size() < INPUTS) return Toast::show(text(-7506));
        submit({.message = "CS_EQUIPMENT_INTEGRATE",
            .content = {{"equipIds", Value::list({ids.begin(), ids.end()})}},
            .store =
                [used = ids](const Value& reply) {
                    // The used pieces go before the reply is applied, so that nothing it brings is
                    // deleted again. Their ids were copied, so this doesn't need the board.
                    for (int64_t id : used) equipProxy.deleteEquipById(id);
                    applyReply(reply);
                },
            .screen = on(this, [this](const Value& reply) {
                // Looked up among the stored pieces, so the reply has to be applied by then. If
                // the piece isn't found, the forecast stays.
                const Equip* made = equipProxy.getEquipById(reply["equip"]["id"].num());
                if (made) showPiece(RESULT, *made);
                // The board stays for another second during the flash; without the button the used
                // pieces can't be sent again.
                layout.find("btn_act").setVisible(false);
                celebrate({RESULT}, [this] { close(); });
            })});
    }

    std::vector<int64_t> ids;  // of the pieces that go into it
};
const bool opened = cls::Layer_Equipment_Compose.opens<Layer_Equipment_Compose>() &&
                    cls::Layer_Equipment_Integrate.opens<Layer_Equipment_Integrate>();
}  // namespace
