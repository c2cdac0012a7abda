// The main loop: input, network, timers, scenes, drawing.
#pragma once
#include "engine/geometry.h"

#include <functional>
#include <string>

void advanceFrame(double dt);  // all but input and drawing; tests call it by hand
// False when pictures are still being read for it: the last frame stays meanwhile. Measures leave the filling of pixels
// to the graphics card.
bool drawFrame(bool fills = true);
bool takeShot(const std::string& png);  // of what is on the screen now

// Until the window is closed or goesOn says no. Without a window it runs in real time and draws nothing.
void runMainLoop(bool window, const std::function<bool(double dt)>& goesOn);
void quit();                                 // ends it
void tellOutside(const std::string& words);  // in a box of the system, where the game has no window yet
void openPage(const std::string& address);   // in the browser; only http and https
std::string deviceLanguage();                // "de"
