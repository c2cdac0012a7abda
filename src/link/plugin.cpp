#include "link/plugin.h"

#include "engine/app.h"
#include "link/settings.h"

namespace plugin {

void openStore(const std::string& address) { openPage(address); }
void gotoAppGoogleStore() { openPage(config::settings.GOOGLEPLAY_URL); }
void showConversation() { openPage(config::settings.WEBVIEW_EMAIL_GM_URL); }
void exitGame() { quit(); }

}  // namespace plugin
