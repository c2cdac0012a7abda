#pragma once
#include "engine/director.h"

// What a new lord sees before anything else: the siege of the palace, the battle before a great city, that city. It
// ends in his own.
std::unique_ptr<Scene> opening();
