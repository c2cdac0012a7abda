// A picture that can be tapped, with a title.
#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "engine/press.h"

class Button : public Image {
public:
    explicit Button(std::string_view normal = {}, std::string_view pressed = {}, std::string_view disabled = {});

    void onTap(std::function<void()> f) { tapped = std::move(f); }  // in place of the one before
    void setPress(PressOptions options);                            // how a press looks and sounds

    Text& title() { return label; }
    void setTitle(std::string text) { label.setText(std::move(text)); }

    void setPicture(std::string_view normal) { setPictures(normal, whenPressed, whenDim); }
    void setPictures(std::string_view normal, std::string_view pressed, std::string_view disabled);

    // It looks as it can be used; setBright(true) afterwards for one that only waits for an answer. Disabled, it still
    // keeps a touch to itself.
    bool enabled() const { return isEnabled; }
    void setEnabled(bool enabled);
    bool bright() const { return isBright; }
    void setBright(bool bright);

private:
    void listen();
    void show(bool pressed);

    Text& label;
    std::string normal, whenPressed, whenDim;
    PressOptions options;
    std::function<void()> tapped;
    bool isEnabled = true, isBright = true;
};
