// Scenes whose pictures are read in the background before they open.
#pragma once
#include "engine/director.h"

// In place of the running one, once all that it shows first is there. What lies outside the window follows.
void replaceWhenLoaded(std::unique_ptr<Scene> scene);
