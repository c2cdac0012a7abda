// Build settings: where the servers are, who we are to them, what is switched on. ./play --set KEY=VALUE overrides.
#pragma once
#include "engine/fields.h"

#include <string>

struct Settings {
    std::string SERVER_URL;  // of the game server, ending in "/hr?"; made anew when a server is chosen
    std::string SERVICE_SERVER_URL, CENTER_SERVER_URL;
    std::string SOCKET_HOST = "127.0.0.1";  // of the push channel, the gold balance and the gift codes
    int SOCKET_PORT = 3456;
    int http_port = 8080;
    int GOLD_PORT = 12011;  // on SOCKET_HOST: the gold balance and the gift codes
    int ServerId = 1;       // the kingdom chosen
    std::string ServerName = "1";
    std::string Get_ServerList_Url;  // empty: the local game server starts and is used
    std::string UPLOAD_URL;
    std::string CDN_URL;  // of pictures that the client lacks, ending in "/"
    int APP_ID = 1;
    std::string CHANNEL = "tvl", PLATFORM = "3906";
    int K_Third_SDK = 1;  // which store's products are sold
    std::string ANDROID_PACKAGE_NAME = "com/vantorq/fernholt";
    std::string GOOGLEPLAY_URL, FAN_PAGE_URL, WEBVIEW_EMAIL_GM_URL, WEBVIEW_INSTRATION_URL;
    std::string SIGN_SECRET;  // signs every request; never logged
    int64_t RAN_KEY = 0;      // seconds, set before every request
    int RESVISION = 100;      // of the resources; 121 from the first game request on
    bool IS_DEBUG = false, IS_HIDE_GOOGLE = false;
    bool OPEN_TERRITORY = true;
    bool remote_guide_hero = false;  // the tutorial has new lords recruit a hero, too
    bool PP = false;                 // the other edition: balloons carry its marches, its menus have another order
    std::string DEV_UID, DEV_TOKEN;  // the account that the desktop build logs in with
    std::string DEV_SUB_STATUS;      // of all subscriptions in the desktop build: "|1" or "|1|1700000000000"
    std::string DEV_GOOGLE, DEV_FACEBOOK;  // the logins that its player can bind: "id|e-mail", "id"
    std::string SUPPORT_EMAIL;
    std::string LANGUAGE;  // "temp_ru": the table of the texts, whatever language was chosen

    std::string DEV_PICTURE;  // the file that the player chooses there for a picture of his own

    // Of builds for phones; the desktop build has no use for them.
    std::string CENTER_SERVER_URL_TC = "#", PACKAGE_URL_TC = "#", UPLOAD_URL_TC = "#", PACKAGE_URL, CONFIG_REMOTE;
    std::string PAY_CHANNEL = "tvl", Third_Sdk = "quick", SENDER_ID, APPSTORE_URL;
    bool USE_CENTER_SERVER = false, Is_NoSdk = false, NATIVE_UPDATE = false, SHOW_INPUTS = true;

    FIELDS(SERVER_URL, SERVICE_SERVER_URL, CENTER_SERVER_URL, SOCKET_HOST, SOCKET_PORT, http_port, GOLD_PORT, ServerId,
        ServerName, Get_ServerList_Url, UPLOAD_URL, CDN_URL, APP_ID, CHANNEL, PLATFORM, K_Third_SDK,
        ANDROID_PACKAGE_NAME, GOOGLEPLAY_URL, FAN_PAGE_URL, WEBVIEW_EMAIL_GM_URL, WEBVIEW_INSTRATION_URL, SIGN_SECRET,
        RAN_KEY, RESVISION, IS_DEBUG, IS_HIDE_GOOGLE, OPEN_TERRITORY, remote_guide_hero, PP, DEV_UID, DEV_TOKEN,
        DEV_SUB_STATUS, DEV_GOOGLE, DEV_FACEBOOK, SUPPORT_EMAIL, LANGUAGE, DEV_PICTURE, CENTER_SERVER_URL_TC,
        PACKAGE_URL_TC, UPLOAD_URL_TC, PACKAGE_URL, CONFIG_REMOTE, PAY_CHANNEL, Third_Sdk, SENDER_ID, APPSTORE_URL,
        USE_CENTER_SERVER, Is_NoSdk, NATIVE_UPDATE, SHOW_INPUTS)
};

namespace config {
inline Settings settings;
}

// "KEY=VALUE"; false when there is no such key.
inline bool setSetting(std::string_view pair) {
    size_t cut = pair.find('=');
    bool known = false;
    if (cut == pair.npos) return false;
    eachField(config::settings, [&](std::string_view name, auto& field) {
        if (name != pair.substr(0, cut)) return;
        fill(field, Value(pair.substr(cut + 1)));
        known = true;
    });
    return known;
}
