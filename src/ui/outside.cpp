/*
 * Puts pictures on nodes and works out picture names, fetching from a server what the client
 * lacks. An address that comes with a player has to pass isServed first; a content path has to
 * pass files::isSafeName and is then appended to CDN_URL. loadCastleSkin goes through
 * castleSkinPicture and updateImgFromCDN, so a skin takes the same road as other content.
 */
#include "ui/outside.h"

#include "engine/files.h"
#include "engine/layout.h"
#include "engine/remote.h"
#include "link/settings.h"
#include "model/event.h"
#include "model/notices.h"

// Each player names his own; nobody makes others call at an address of his choice.
static bool isServed(std::string_view url) {
    const std::string_view content = config::settings.CDN_URL, uploads = config::settings.UPLOAD_URL;
    // The upload address is cut after the first slash behind its host, so every path on that host
    // passes. The slash stays in the prefix: without it, a longer host name with the same
    // beginning would match too.
    const size_t host = uploads.find("://"), path = host == uploads.npos ? host : uploads.find('/', host + 3);
    return (!content.empty() && url.starts_with(content)) ||
           (path != uploads.npos && url.starts_with(uploads.substr(0, path + 1)));
}

void updateHead(Image& picture, int image, const std::string& url) {
    picture.setPicture(fmt::format("icon/icon_head_{}.png", image));
    // The built-in head is already on, and it stays when the url is empty or not served.
    if (isServed(url)) remotePicture(url, picture, {}, tameHead);
    // While the spending event runs, its open page looks for news as often as heads are shown.
    if (proxy::reChargeProxy.getEventConsumeGoldStage() == 1) fire(notice::UPDATE_RECHARGE_STATE);
}

void updateImgFromCDN(Image& picture, const std::string& path, std::function<void(const std::string&)> shown) {
    const std::string& server = config::settings.CDN_URL;
    // A refused name leaves the picture as it was, and `shown` is not called.
    if (!files::isSafeName(path)) return;
    if (!server.empty() && !pictureExists(path)) return remotePicture(server + "res/" + path, picture, shown);
    picture.setPicture(path);
    if (shown) shown(path);
}

// It grows every five levels.
std::string castlePicture(int level) { return fmt::format("world/castle{}.png", std::clamp(level / 5 * 5, 1, 30)); }

// Everything from the first dot on is replaced: "Node_Skin_H_dress.csb" gives
// "cityskins/Node_Skin_H_dress.png".
std::string castleSkinPicture(const std::string& file) {
    return "cityskins/" + file.substr(0, file.find('.')) + ".png";
}

std::string flagPicture(const std::string& userflag) {
    const std::string name = fmt::format("flag/{}.png", userflag);
    return !userflag.empty() && files::isSafeName(name) && pictureExists(name) ? name : "";
}

std::unique_ptr<Node> loadCastleSkin(const std::string& file) {
    const std::string name = file.substr(0, file.find('.'));
    auto look = Layout::loadNode("layout/" + name + ".csb");
    if (auto* picture = look->seek<Image>(name)) updateImgFromCDN(*picture, castleSkinPicture(file));
    return look;
}
