/*
 * Compares the power of a piece with the one worn in its slot, shows the difference, and sends the
 * request to put it on or take it off. A piece whose state is 1 is the worn one, which decides
 * both the request and the sign of the change. showPower only reads and writes texts, while
 * changeWorn changes the lord through the server's reply.
 */
#include "equip/wear.h"

#include "link/request.h"
#include "tables/text.h"
#include "ui/colors.h"
#include "ui/effects/effects.h"
#include "ui/form.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::equipProxy;

// With 1200 against 900 worn the gain is 300; for an empty slot it is the whole 1200.
static int64_t gainOf(const Equip& piece) {
    const Equip* before = equipProxy.getWorn(piece.row().equiptype);
    return equipProxy.getPower(piece) - (before ? equipProxy.getPower(*before) : 0);
}

void showPower(const Node& in, const Equip& piece) {
    const int64_t gain = piece.state == 1 ? 0 : gainOf(piece);
    // A gain of 0 leaves the text empty, so its colour does not matter then.
    setTexts(in, {{"txt_power", number_format(equipProxy.getPower(piece))},
                     {"txt_change", gain ? "(" + signedText(gain) + ")" : ""}});
    in.find<Text>("txt_change").setColor(gain > 0 ? COLOR_GREEN : COLOR_RED);
}

void changeWorn(int64_t id, std::function<void()> then) {
    const Equip* piece = equipProxy.getEquipById(id);
    if (!piece) return;
    const bool isWorn = piece->state == 1;
    // Worked out before the request goes, while the old piece is still the worn one; once the
    // reply is applied the comparison would be a different one.
    const int64_t change = isWorn ? -equipProxy.getPower(*piece) : gainOf(*piece);
    Alert::showLoading();
    Request::send(isWorn ? "CS_EQUIPMENT_TAKE_OFF" : "CS_EQUIPMENT_PUT_ON", {{"id", id}},
        {.success = applyReply, .screen = [=](const Value&) {
             Toast::show(text(isWorn ? -7502 : 109198));
             if (change) addPowerAnimal(change);
             if (then) then();
         }});
}
