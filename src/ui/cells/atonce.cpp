/*
 * Lets a tap ask first, pay directly or do nothing.
 */
#include "ui/cells/atonce.h"

#include "engine/timer.h"
#include "tables/text.h"
#include "ui/popups/alert.h"

void AtOnce::tapped(const std::string& what, int button, int64_t price, std::function<void()> pay) {
    if (runTime() < restsUntil) return;
    // A tap without a price leaves hasAsked alone, so the first priced one still asks.
    if (price <= 0 || hasAsked) return pay();
    hasAsked = true;
    rest();
    Alert::ask({.words = text(102498, what), .button = text(button), .price = price, .then = std::move(pay)});
}

void AtOnce::rest() { restsUntil = runTime() + 1; }
