#pragma once

// A new session in the same process: back to the loading scene, with every state object fresh.
void reboot();
