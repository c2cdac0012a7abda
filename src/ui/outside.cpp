#include "ui/outside.h"

#include "engine/files.h"
#include "engine/remote.h"
#include "link/settings.h"

void updateHead(Image& picture, int image, const std::string& url) {
    picture.setPicture(fmt::format("icon/icon_head_{}.png", image));
    if (!url.empty()) remotePicture(url, picture);
}

void updateImgFromCDN(Image& picture, const std::string& path) {
    const std::string& server = config::settings.CDN_URL;
    if (!files::isSafeName(path)) return;
    if (server.empty() || pictureExists(path))
        picture.setPicture(path);
    else
        remotePicture(server + "res/" + path, picture);
}
