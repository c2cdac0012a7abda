#include "hud/hud.h"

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

void leaveCity() {
    if (proxy::userProxy.isInBattleField()) openBattleField();
    else openWorld();
}
