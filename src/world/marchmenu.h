// The menu of a march that was tapped: whose it is, where it goes, what the player can do with his own. The view goes
// along with the march while it is open.
#pragma once
#include "ui/bases.h"
#include "world/marchtrack.h"
#include "world/worldcamera.h"

void openMarchMenu(int64_t march, const MarchTrack& track, WorldCamera& camera);
void goAlong(Popup& menu, const March& march, const MarchTrack& track, WorldCamera& camera);  // until it arrives
