/*
 * Puts the controls over a map together from their parts, hides tips while a menu is open, and
 * picks the way out of the city.
 */
#include "hud/hud.h"

#include "engine/timer.h"
#include "hud/parts.h"
#include "model/user.h"
#include "ui/openers.h"

void addHud(Node& layout) {
    addHeader(layout);
    addFooter(layout);
    addSideButtons(layout);
    addBadges(layout);
    addAlarm(layout);
    addAllianceButtons(layout);
    addNews(layout);
}

void hush(Node& tip) {
    eachFrame(&tip, [&tip](double) { tip.setVisible(!openMenu); });
}

void leaveCity() {
    if (proxy::userProxy.isInBattleField()) openBattleField();
    else openWorld();
}
