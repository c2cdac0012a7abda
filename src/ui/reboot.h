#pragma once

// A new session in the same process: back to the loading scene, which makes the state fresh.
void reboot();
