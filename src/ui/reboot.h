#pragma once
#include <string>

// A new session in the same process: back to the loading scene, which makes the state fresh.
void reboot();
void leaveGame(const std::string& why);  // the same, and the player is told why
