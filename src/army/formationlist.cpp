/*
 * Reads the saved formations by slot and offers them in a box, whose rows are made afresh each
 * time it opens.
 */
#include "army/formation.h"
#include "model/army.h"
#include "ui/form.h"

bool isSaved(int slot) { return bool(proxy::armsProxy.getArmyMarshalling(slot)); }

Formation readFormation(int slot) {
    auto formation = read<Formation>(proxy::armsProxy.getArmyMarshalling(slot));
    // A slot without a name is called by text 109301 and its number.
    if (formation.name.empty()) formation.name = text(109301) + std::to_string(slot);
    return formation;
}

void toggleFormations(Node& box, std::function<void(int slot)> chosen) {
    box.setVisible(!box.visible());
    if (!box.visible()) return;
    Node& rows = box.find("formation_rows");
    rows.removeChildren();
    for (int slot = 1; slot <= FORMATIONS; ++slot) {
        const Formation formation = readFormation(slot);
        auto& row = rows.add<FormNode>("layout/FormationRow.csb");
        row.find<Image>("img_mode")
            .setPicture(formation.assignType == Formation::byCount ? "ui/c1.png" : "ui/c2-1.png");
        setTexts(row, {{"txt_name", formation.name}});
        // `slot` and `chosen` are copied because the press comes after this function has returned;
        // `box` is a reference and has to outlive its rows.
        press(row, [&box, slot, chosen] {
            box.setVisible(false);
            chosen(slot);
        });
    }
}
