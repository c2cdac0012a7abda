// The phone's own side of the client: accounts, the store, pages. This is its desktop build.
#pragma once
#include "engine/fields.h"

#include <functional>
#include <string>
#include <string_view>

namespace plugin {
// Hears "login|account|token||||installation" and "logout".
void setCallback(std::function<void(const std::string& message)> callback);
void login();  // with the account of the settings DEV_UID and DEV_TOKEN
void logout();

// Logins outside the game that keep a castle safe. Each asks the player for one and hears its id, Google's with the
// e-mail: "id|e-mail".
using Heard = std::function<void(const std::string& login)>;
void bindGoogle(Heard heard);
void bindFacebook(Heard heard);
void removeBindGoogle(Heard heard);
void removeBindFacebook(Heard heard);
void switchGoogleAccount(Heard heard);
void switchFacebookAccount(Heard heard);

// The castle with which this device logs in, and what it is bound to. It stays until the next change.
struct Account {
    std::string uid, googleId, facebookId, googleEmail;
    FIELDS(uid, googleId, facebookId, googleEmail)
};
void saveAccount(const Account& account);
Account savedAccount();

std::string getUid();                    // of this device, made once
std::string shownPrice(double dollars);  // a price as screens show it behind "￥"
// Of a subscription, as the store tells it. The desktop says what the setting DEV_SUB_STATUS holds.
void getSubStatus(
    const std::string& product, const std::string& sku, const std::function<void(const std::string& status)>& heard);
// A picture that the player takes or chooses: its file. The desktop offers that of the setting DEV_PICTURE.
void takePhoto(const std::function<void(const std::string& file)>& chosen);
void pickPicture(const std::function<void(const std::string& file)>& chosen);
void openStore(const std::string& address);  // of a newer version
void gotoAppGoogleStore();                   // the app's own page there
void share();             // the game, with the player's friends: the desktop copies the words that invite them
void showConversation();  // with the customer service
void openWebView(const std::string& address);
void openFacebookPage();                   // of the game
void reportChat(const std::string& line);  // to those who look after the players
void exitGame();
void errorLog(std::string_view text);
}  // namespace plugin
