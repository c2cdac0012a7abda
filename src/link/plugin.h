// The native bridge: what the device does for the client beside the game itself.
#pragma once
#include <string>

namespace plugin {
void openStore(const std::string& address);  // of a newer version
void gotoAppGoogleStore();                   // the app's own page there
void showConversation();                     // with the customer service
void exitGame();
}  // namespace plugin
