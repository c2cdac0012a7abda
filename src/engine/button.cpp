/*
 * Chooses one of up to three pictures by state and wraps the press handling so that picture and
 * touch stay together. Setters that change what a press does call listen, which registers the
 * handlers anew, and show picks the picture. Enabled decides whether a tap counts, bright only how
 * the button looks.
 */
#include "engine/button.h"

#include "engine/place.h"

Button::Button(std::string_view normal, std::string_view pressed, std::string_view disabled) : label(add<Text>()) {
    // A title that is longer in another language gets smaller. It stands a little high, above the button's lower lip.
    label.setPlacement({{.size = Length{0, 0.9f}}, {.size = Length{0, 0.9f}, .shift = Length{3}}});
    label.setStyle({.size = 24, .title = true});
    label.setAnchor({0.5f, 0.5f});
    label.setAlign(Align::Center);
    label.setFit(Text::Fit::Shrink);
    setPictures(normal, pressed, disabled);
}

void Button::setPress(PressOptions changed) {
    options = std::move(changed);
    listen();
}

void Button::setPictures(std::string_view normalName, std::string_view pressed, std::string_view disabled) {
    // setPicture passes views of whenPressed and whenDim themselves, so neither may be changed
    // here before its view has been read.
    normal = normalName, whenPressed = pressed, whenDim = disabled;
    show(false);
    // Needed even though only pictures changed: whether a press darkens depends on there being a
    // picture for it.
    listen();
}

void Button::setEnabled(bool enabled) {
    // Returning early also keeps a brightness set since then: a second setEnabled(false) doesn't
    // undo setBright(true).
    if (enabled == isEnabled) return;
    isEnabled = isBright = enabled;
    show(false);
    listen();
}

void Button::setBright(bool bright) {
    isBright = bright;
    show(false);
}

void Button::show(bool pressed) {
    setGray(!isBright && whenDim.empty());
    // Dimness goes before the press. Without a dim picture the normal or pressed one is shown,
    // made gray above.
    Image::setPicture(!isBright && !whenDim.empty() ? whenDim : pressed && !whenPressed.empty() ? whenPressed : normal);
}

void Button::listen() {
    if (!isEnabled) return press(*this, {.darkens = false, .sound = ""}, {});
    // The wrappers go into a copy. Put into options itself, they would find themselves there and
    // call themselves without end.
    PressOptions all = options;
    all.darkens &= whenPressed.empty();
    all.pressed = [this] {
        show(true);
        if (auto f = options.pressed) f();
    };
    all.cancelled = [this] {
        show(false);
        if (auto f = options.cancelled) f();
    };
    press(*this, std::move(all), [this] {
        show(false);
        if (auto f = tapped) f();
    });
}
