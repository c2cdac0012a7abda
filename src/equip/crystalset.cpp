// Sets a crystal into a socket of a piece, or takes out the one that is there.
#include "engine/tableview.h"
#include "equip/show.h"
#include "ui/doors/equip.h"
#include "ui/dye.h"
#include "ui/popups/toast.h"

using proxy::equipProxy;

namespace {
// Offers the crystals that fit one socket of a piece and sends what is decided. findCrystals()
// collects the candidates once, when the popup opens; choose() marks one, or none with id 0, and
// adapts the note and the button. act() then takes the crystal out if it is already set and puts
// it in otherwise, and the popup closes on success.
constexpr const char* LAYOUT = "layout/CrystalSet.csb";

class Layer_Crystal_Add : public FormPopup {
public:
    Layer_Crystal_Add(int64_t piece, int socket)
        : FormPopup(LAYOUT), piece(piece), socket(socket), list(layout.find<TableView>("list")) {
        findCrystals();
        list.setCells([] { return std::make_unique<FormNode>(LAYOUT, "place"); },
            [this](FormNode& place, int index) { fill(place, crystals[size_t(index)]); });
        constexpr float HEIGHT = 156;
        list.reload(crystals.size(), HEIGHT);
        layout.find("txt_empty").setVisible(crystals.empty());
        setTaps(layout, {{"btn_set", [this] { act(); }, "sound23"}});
        // Begins with nothing chosen. It refills the list, so the cells have to be set up before.
        choose(0);
    }

private:
    // The one that is there first, then those that are free.
    void findCrystals() {
        const Equip* equip = equipProxy.getEquipById(piece);
        // An unknown piece or socket leaves the list empty, which shows txt_empty.
        if (!equip || size_t(socket) >= equip->row().crystalType.size()) return;
        auto set = equip->crystals.find(socket);
        // 0 stands for an empty socket.
        const int64_t here = set == equip->crystals.end() ? 0 : set->second;
        const auto& kinds = equip->row().crystalType[size_t(socket)];
        // Of the kinds that this socket takes, only free crystals and the one already here are
        // kept; those set elsewhere can't be picked.
        for (auto* crystal : equipProxy.getCrystalData({kinds.begin(), kinds.end()}))
            if (crystal->state == 0 || crystal->id == here) crystals.push_back(*crystal);
        std::ranges::stable_sort(crystals, std::greater{}, [](auto& crystal) { return crystal.state == 1; });
    }

    void fill(FormNode& place, const Crystal& crystal) {
        Item item = crystalItem(crystal.row());
        // A second tap on the chosen crystal drops the choice.
        item.details = [this, id = crystal.id] { choose(id == chosen ? 0 : id); };
        place.find("item").removeChildren();
        place.find("item").add<ItemCell>(item, true);
        place.setName(fmt::format("crystal_{}", crystal.id));
        place.find("img_worn").setVisible(crystal.state == 1);
        place.find("img_selected").setVisible(crystal.id == chosen);
    }

    void choose(int64_t id) {
        chosen = id;
        // The cells compare their id with `chosen` while they are filled, so it has to be set
        // before.
        list.refill();
        // Looked up anew and not among the copies: 0 or a crystal that is gone counts as no
        // choice.
        const Crystal* crystal = equipProxy.getCrystalDataById(id);
        layout.find("note").setVisible(crystal);
        dye(layout.find<Button>("btn_set"), crystal ? "green" : "gray");
        setTexts(layout, {{"btn_set", crystal && crystal->state == 1 ? 109164 : 122685}});
        if (!crystal) return;
        setTexts(layout, {{"note/txt_name", crystal->row().name.id}});
        showAttributes(layout.find("effects"), effectsOf(crystal->row()));
    }

    void act() {
        const Crystal* crystal = equipProxy.getCrystalDataById(chosen);
        if (!crystal) return Toast::show(text(122710));
        const bool takesOut = crystal->state == 1;
        // Sockets count from 0 here but from 1 in the request: socket 0 is sent as pos 1.
        submit({.message = takesOut ? "CS_EQUIPMENT_CRYSTAL_REMOVE" : "CS_EQUIPMENT_CRYSTAL_INLAY",
            .content = {{"id", piece}, {"pos", socket + 1}, {"crystalId", chosen}},
            // Not every server tells the piece at once.
            .success = [piece = piece](const Value&) { EquipProxy::reload(piece); },
            .screen = on(this, [this](const Value&) { close(); })});
    }

    const int64_t piece;
    const int socket;  // from 0
    TableView& list;
    // Copies, so the cells don't depend on the crystals that the proxy holds.
    std::vector<Crystal> crystals;
    int64_t chosen = 0;
};
const bool opened = cls::Layer_Crystal_Add.opens<Layer_Crystal_Add>();
}  // namespace
