/*
 * Shows a spoken line that a tap takes away. Both functions of Dialog build a dialog and give it
 * to the free speak(), which adds it to a parent or shows it as a popup, hides it, and lets it
 * begin at once or after the delay. The dialog's own speak() then plays the entrance and, a moment
 * later, admits taps. `closed` is called from onExit, so a tap and the skip button both lead to
 * it.
 */
#include "ui/popups/dialog.h"

#include "engine/action.h"
#include "engine/layout.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "ui/form.h"

namespace {
class PopupDialog : public Popup {
public:
    PopupDialog(int textId, std::function<void()> closed, int avatar)
        : Popup({.closesOnTap = false, .tellsCity = false}), closed(std::move(closed)) {
        setTexts(layout, {{"txt_content", textId}, {"txt_skip", 101208}});
        layout.find<Image>("img_avatar").setPicture(fmt::format("avatar/avatar_{}.png", portrait(avatar)));
        // Only these three texts can be skipped. The skip button closes directly and doesn't wait
        // for isReady.
        const bool isOpening = textId >= 3000001 && textId <= 3000003;
        layout.find("btn_skip").setVisible(isOpening);
        setTaps(layout, {{"btn_skip", [this] { close(); }}});
        // A tap anywhere goes on; a drag does not.
        constexpr float SLACK = 8;
        // Every press is accepted so that its release is heard here, and nothing is swallowed. The
        // popup's own closing by tap is switched off above, as it would not go through this check
        // for drags.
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

    // Taps come through here too, so the back key is held off by the same isReady.
    void onBack() override {
        if (isReady) close();
    }

    void onExit() override {
        if (closed) closed();
    }

protected:
    // Initialised before the constructor's body, which already fills it; protected because the
    // derived dialog changes it.
    Node& layout = add(Layout::loadLayer("layout/Layer_Dialog.csb"));

private:
    // Some speakers have a picture under another number: the default avatar 10003 loads
    // avatar_10006.png.
    static int portrait(int avatar) {
        switch (avatar) {
            case 10002: return 10007;
            case 10003: return 10006;
            default: return avatar;
        }
    }

    const std::function<void()> closed;
    bool isReady = false;  // not before it has come in: the tap may have been meant for what was there
};

// Replaces the portrait with an animated figure that slides from x = -200 to 140 at an unchanged
// height of 300. The avatar passed to the base only fills the picture that is hidden right after.
class PopupDialogLongnv : public PopupDialog {
public:
    PopupDialogLongnv(int textId, std::function<void()> closed)
        : PopupDialog(textId, std::move(closed), Dialog::Style{}.avatar) {
        constexpr Vec2 OUTSIDE{-200, 300};
        constexpr float INSIDE = 140;
        layout.find("img_avatar").setVisible(false);
        Node& figure = add(Layout::loadNode("layout/Node_Longnv.csb"));
        figure.timeline().play("animation", {.loop = true});
        figure.setPosition(OUTSIDE);
        figure.run(eased(ease::out(2), moveTo(0.5, {INSIDE, OUTSIDE.y})));
    }
};
}  // namespace

static Popup& speak(std::unique_ptr<PopupDialog> made, Node* parent, double delay) {
    constexpr int ABOVE_ALL = 999999;
    // Both kinds get the same name, so a search by name finds either.
    made->setName("PopupDialog");
    // Taken before `made` is moved away: the dialog itself stays where it is, only its owner
    // changes.
    auto& dialog = *made;
    if (parent) parent->add(std::move(made), ABOVE_ALL);
    else showPopup(std::move(made), ABOVE_ALL);
    dialog.setVisible(false);
    // The timer hangs on the dialog, whose reference it uses.
    if (delay > 0) after(&dialog, delay, [&dialog] { dialog.speak(); });
    else dialog.speak();
    return dialog;
}

Popup& Dialog::show(int textId, std::function<void()> closed, const Style& style) {
    return speak(std::make_unique<PopupDialog>(textId, std::move(closed), style.avatar), style.parent, style.delay);
}

Popup& Dialog::showLongnv(int textId, std::function<void()> closed, Node* parent) {
    return speak(std::make_unique<PopupDialogLongnv>(textId, std::move(closed)), parent, 0);
}
