#include "ui/outside.h"

#include "engine/files.h"
#include "engine/remote.h"
#include "link/settings.h"
#include "model/event.h"
#include "model/notices.h"

void updateHead(Image& picture, int image, const std::string& url) {
    picture.setPicture(fmt::format("icon/icon_head_{}.png", image));
    if (!url.empty()) remotePicture(url, picture);
    // While the spending event runs, its open page looks for news as often as heads are shown.
    if (proxy::reChargeProxy.getEventConsumeGoldStage() == 1) fire(notice::UPDATE_RECHARGE_STATE);
}

void updateImgFromCDN(Image& picture, const std::string& path) {
    const std::string& server = config::settings.CDN_URL;
    if (!files::isSafeName(path)) return;
    if (server.empty() || pictureExists(path)) picture.setPicture(path);
    else remotePicture(server + "res/" + path, picture);
}
