/*
 * Gives the device's clock shifted by an offset, or, while a past moment is set, that moment, with
 * 0 meaning none.
 */
#include "server/clock.h"

#include "engine/timer.h"

namespace server {

static int64_t ahead = 0, past = 0;  // ahead: of the device's clock
int64_t shownTime() { return wallTime() + ahead; }
int64_t now() { return past ? past : shownTime(); }
void Past::moveTo(int64_t time) { past = time; }
bool Past::lives() { return past > 0; }
void setClock(int64_t now) { ahead = now - wallTime(); }

}  // namespace server
