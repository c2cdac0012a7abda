// Presents a hero whom the player has just won, or the shards that came in his place.
#pragma once

void welcome(int code, bool asShards = false);
