// Shares shown and set: bars, sliders, boxes to tick.
#pragma once
#include "engine/image.h"

// A picture that is seen as far as the percentage goes, from one of its sides.
class Bar : public Image {
public:
    enum class From : uint8_t { Left, Right, Bottom, Top };
    using Image::Image;

    float percent() const { return share * 100; }
    void setPercent(float percent);  // also what comes of a division by 0
    void setFrom(From from);

private:
    void show();

    float share = 1;
    From side = From::Left;
};

// The same clockwise from the top, as the hand of a clock goes.
class RadialBar : public Image {
public:
    using Image::Image;

    float percent() const { return share * 100; }
    void setPercent(float percent);
    void draw(Painter& painter, const Transform& at, Color shade) override;

private:
    float share = 1;
};

// Its own picture is the track.
class Slider : public Image {
public:
    explicit Slider(std::string_view track = {}, std::string_view bar = {}, std::string_view knob = {});

    float percent() const { return fill.percent(); }
    void setPercent(float percent);       // without a word to onChange
    std::function<void(float)> onChange;  // the player has moved it

    Bar& bar() { return fill; }
    Image& knob() { return handle; }

private:
    void slideTo(Vec2 window);

    Bar& fill;
    Image& handle;
    int finger = -1;
    bool slides = false;
};

// Its own picture is the box.
class CheckBox : public Image {
public:
    explicit CheckBox(std::string_view box = {}, std::string_view mark = {});

    bool checked() const { return sign.visible(); }
    void setChecked(bool checked) { sign.setVisible(checked); }  // without a word to onChange
    std::function<void(bool)> onChange;                          // the player has tapped it

    Image& mark() { return sign; }

private:
    Image& sign;
};
