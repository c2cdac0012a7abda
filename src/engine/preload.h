// Scenes whose pictures are read in the background before they open.
#pragma once
#include "engine/director.h"

// Calls back once all that it shows first is there. What lies outside the window follows.
void whenLoaded(const Node& node, std::function<void()> then);

// In place of the running one, as soon as that is so.
void replaceWhenLoaded(std::unique_ptr<Scene> scene);
