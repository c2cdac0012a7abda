#include "ui/popups/dialog.h"

#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "model/notices.h"
#include "ui/form.h"

namespace {
class PopupDialog : public Popup {
public:
    PopupDialog(int textId, std::function<void()> closed, int avatar)
        : Popup({.closesOnTap = false, .tellsCity = false}), closed(std::move(closed)) {
        setTexts(layout, {{"txt_content", textId}, {"txt_skip", 101208}});
        layout.find<Image>("img_avatar").setPicture(fmt::format("avatar/avatar_{}.png", portrait(avatar)));
        const bool isOpening = textId >= 3000001 && textId <= 3000003;
        layout.find("btn_skip").setVisible(isOpening);
        setTaps(layout, {{"btn_skip", [this] {
                              close();
                              fire(notice::SKIP_GUIDE_ONE);
                          }}});
        // Also a tap on the text, which may be long enough to scroll.
        constexpr float SLACK = 8;
        onTouch({.pressed = [](const Touch&) { return true; },
                 .released =
                     [this](const Touch& touch) {
                         if (touch.farthest <= SLACK) onBack();
                     },
                 .swallows = false,
                 .watches = true});
    }

    void speak() {
        setVisible(true);
        layout.timeline().play("animation");
        after(this, 0.3, [this] { isReady = true; });
    }

    void onBack() override {
        if (isReady) close();
    }

    void onExit() override {
        if (closed) closed();
    }

private:
    static int portrait(int avatar) {
        switch (avatar) {
            case 10002: return 10007;
            case 10003: return 10006;
            default: return avatar;
        }
    }

    const std::function<void()> closed;
    Node& layout = add(Layout::loadLayer("layout/Layer_Dialog.csb"));
    bool isReady = false;  // not before it has come in: the tap may have been meant for what was there
};
}  // namespace

Popup& Dialog::show(int textId, std::function<void()> closed, const Style& style) {
    constexpr int ABOVE_ALL = 999999;
    auto made = std::make_unique<PopupDialog>(textId, std::move(closed), style.avatar);
    made->setName("PopupDialog");
    auto& dialog = *made;
    if (style.parent) style.parent->add(std::move(made), ABOVE_ALL);
    else showPopup(std::move(made), ABOVE_ALL);
    dialog.setVisible(false);
    if (style.delay > 0) after(&dialog, style.delay, [&dialog] { dialog.speak(); });
    else dialog.speak();
    return dialog;
}
