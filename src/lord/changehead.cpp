// The lord's picture: one of those that the game has, or one of his own.
#include "engine/pageview.h"
#include "engine/remote.h"
#include "link/plugin.h"
#include "link/services.h"
#include "model/goods.h"
#include "model/user.h"
#include "ui/doors/lord.h"
#include "ui/form.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

namespace {
// The page index is the whole state of the choice: shown() turns it into an image number, and
// refresh() sets dots, arrows and buttons from it. Turning pages changes nothing outside the
// popup; userProxy.image is written only in the success callback of change().
class PopupChangeHead : public FormPopup {
    // The order here is the order of the pages, not of the numbers: page index 4 holds 9, which is
    // image 10009.
    static constexpr int AVATARS[] = {1, 2, 3, 4, 9, 5, 8}, FIRST = 10000;
    static constexpr int ITEM = 200026;

public:
    explicit PopupChangeHead(std::function<void()> changed)
        : FormPopup("layout/Layer_ChangeHead.csb"),
          changed(std::move(changed)),
          items(proxy::goodsProxy.getGoodsNum(ITEM)) {
        for (int avatar : AVATARS)
            pages.addPage<FormNode>("layout/Layer_ChangeHead.csb", "page")
                .find<Image>("img_container")
                .setPicture(fmt::format("avatar/avatar_{}.png", FIRST + avatar));
        pages.setEndless(false);
        // refresh() works everything out anew from the current page, so it does no harm that
        // turn() calls it as well.
        pages.onTurn = [this](int) { refresh(); };
        setTexts(layout, {{"txt_price", number_format(config::tempGoods[ITEM].price)}});
        setTaps(layout, {{"left", [this] { turn(-1); }}, {"right", [this] { turn(1); }},
                            {"btn_change", [this] { change(); }}, {"btn_changeByGold", [this] { change(); }}});
        // The distance from the start of the array is the page index: image 10009 gives 9, found
        // at index 4. An image that is not in the list leaves the pages where they start.
        const auto* own = std::ranges::find(AVATARS, userProxy.image - FIRST);
        if (own != std::end(AVATARS)) pages.show(int(own - AVATARS));
        refresh();
    }

private:
    int shown() const { return FIRST + AVATARS[pages.current()]; }

    void turn(int way) {
        pages.turn(way);
        refresh();
    }

    void refresh() {
        const int page = pages.current();
        for (int i = 0; i < pages.pageCount(); ++i)
            layout.find<Image>(fmt::format("dot_{}", i + 1))
                .setPicture(i == page ? "ui/vip_interface_btn.png" : "ui/huadongdiandi.png");
        layout.find("left").setVisible(page > 0);
        layout.find("right").setVisible(page < pages.pageCount() - 1);
        // At most one of the two buttons is visible, and neither for the picture that the lord
        // already has.
        const bool isNew = shown() != userProxy.image;
        layout.find("btn_change").setVisible(isNew && items > 0);
        layout.find("btn_changeByGold").setVisible(isNew && items <= 0);
    }

    void change() {
        // Both buttons end here; the item count, not the button, decides whether gold is used.
        submit({.message = "User_Change_Head",
            .content = {{"newImage", shown()}, {"isUseGold", items <= 0}},
            .success =
                [image = shown()](const Value& reply) {
                    userProxy.image = image;
                    applyGoods(reply);
                },
            .screen = on(this, [this](const Value&) {
                close();
                if (changed) changed();
                Toast::show(text(105151));
            })});
    }

    const std::function<void()> changed;
    // Counted once when the popup is built, so the visible button and isUseGold agree for as long
    // as it is open.
    const int64_t items;
    PageView& pages = layout.find<PageView>("pages");
};

// A picture of his own takes two requests: the plugin hands over a file, the upload turns it into
// an address, and store() then tells the server that address.
class PopupUpload : public FormPopup {
public:
    explicit PopupUpload(std::function<void()> changed)
        : FormPopup("layout/Layer_Upload.csb"), changed(std::move(changed)) {
        auto send = on(this, [this](const std::string& file) {
            Alert::showLoading();
            Request::upload(file, userProxy.kingdom, on(this, [this](const std::string& address) { store(address); }));
        });
        setTaps(layout, {{"btn_takePhoto", [send] { plugin::takePhoto(send); }},
                            {"btn_pickPicture", [send] { plugin::pickPicture(send); }}});
    }

private:
    void store(const std::string& address) {
        submit({.message = "SET_UPLOAD_HEAD_PICTURE_URL",
            .content = {{"head", address}},
            .success =
                [address](const Value&) {
                    // The address is written only on success, so a refused request leaves the
                    // former picture in place.
                    userProxy.head = address;
                    forgetRemotePicture(address);
                },
            .screen = on(this, [this](const Value&) {
                if (changed) changed();
                close();
            })});
    }

    const std::function<void()> changed;
};
const bool opened = cls::PopupChangeHead.opens<PopupChangeHead>() && cls::PopupUpload.opens<PopupUpload>();
}  // namespace
