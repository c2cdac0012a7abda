#include "equip/wear.h"

#include "link/request.h"
#include "tables/text.h"
#include "ui/effects/effects.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::equipProxy;

void changeWorn(int64_t id, std::function<void()> then) {
    const Equip* piece = equipProxy.getEquipById(id);
    if (!piece) return;
    const bool isWorn = piece->state == 1;
    const Equip* before = equipProxy.getWorn(piece->row().equiptype);
    const int64_t change = (isWorn ? 0 : equipProxy.getPower(*piece)) - (before ? equipProxy.getPower(*before) : 0);
    Alert::showLoading();
    Request::send(isWorn ? "CS_EQUIPMENT_TAKE_OFF" : "CS_EQUIPMENT_PUT_ON", {{"id", id}},
                  {.success =
                       [](const Value& reply) {
                           applyReply(reply, {"totalBuff", "equip", "oldEquip", "force"});
                       },
                   .screen =
                       [=](const Value&) {
                           Toast::show(text(isWorn ? -7502 : 109198));
                           if (change) addPowerAnimal(change);
                           if (then) then();
                       }});
}
