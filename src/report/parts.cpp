/*
 * Shows a tile as text and, when it is pressed, leads to the map on which the report took place.
 */
#include "report/parts.h"

#include "engine/label.h"
#include "engine/press.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

static void visit(const Value& report, const WorldVisit& visit) {
    constexpr int WAR_IS_OVER = 6403040;
    // With neither key the report concerns the world he is in. A kingdom without a number means
    // his own, and a battle field opens only while he is in one.
    const Value map = report["toSid"], kingdom = report["sid"];
    if (!map && !kingdom) openWorld(visit);
    else if (!map.num()) openKingdom(int(kingdom.num(userProxy.kingdom)), visit);
    else if (userProxy.isInBattleField()) openBattleField(visit);
    else Toast::show(text(WAR_IS_OVER));
}

void showTile(Node& place, int x, int y, const Value& report) {
    place.find<Text>("txt_place").setText(placeText(x, y));
    press(place, [x, y, report] { visit(report, {.x = x, .y = y, .clouded = true}); });
}
