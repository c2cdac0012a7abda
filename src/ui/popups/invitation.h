// The banner that offers the player a place in an alliance, over whichever map he looks at.
#pragma once
#include <cstdint>

void showInvitation(int64_t mail);  // in place of the one before
void removeInvitation();
