// The phone's own side of the client: accounts, the store, pages. This is its desktop build.
#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace plugin {
// Hears "login|account|token||||installation" and "logout".
void setCallback(std::function<void(const std::string& message)> callback);
void login();  // with the account of the settings DEV_UID and DEV_TOKEN
void logout();

std::string getUid();                     // of this device, made once
std::string get_tovalue(double dollars);  // a price as screens show it behind "￥"
// Of a subscription, as the store tells it. The desktop says what the setting DEV_SUB_STATUS holds.
void getSubStatus(const std::string& product, const std::string& sku,
                  const std::function<void(const std::string& status)>& heard);
// A picture that the player takes or chooses: its file. The desktop offers that of the setting DEV_PICTURE.
void takePhoto(const std::function<void(const std::string& file)>& chosen);
void pickPicture(const std::function<void(const std::string& file)>& chosen);
void openStore(const std::string& address);  // of a newer version
void gotoAppGoogleStore();                   // the app's own page there
void share();                                // the game, with the player's friends
void showConversation();                     // with the customer service
void reportChat(const std::string& line);    // to those who look after the players
void exitGame();
void errorLog(std::string_view text);
}  // namespace plugin
