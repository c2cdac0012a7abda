// Sparks, rain, glows: many small pictures that an emitter sends out.
#pragma once
#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/picture.h"

class Particles : public Node {
public:
    // What the files in res/particle/ set, as <particles number="50" life="1" …/>. A pair is the middle and how far
    // single particles may lie off it.
    struct Range {
        float middle = 0, spread = 0;
    };
    struct Style {
        std::string picture = "particle/glow.png";
        int number = 50;            // at one time
        float duration = -1;        // seconds of sending; -1 for ever
        Range life{1, 0.3f};        // seconds
        Range x, y;                 // where they start
        Range angle{90, 180}, speed{40, 20};  // degrees from the right, counter-clockwise as drawn
        float pullX = 0, pullY = 0;           // how speed changes each second
        float outward = 0;                    // the same, away from the emitter
        Range size{16, 4}, endSize{4, 0};
        Range turn, spin;                     // degrees, degrees a second
        Color color, endColor{255, 255, 255, 0};
        bool glows = true;                    // adds its light to what lies behind
    };

    // "particle/rain.plist" is res/particle/rain.xml
    explicit Particles(std::string_view name);
    explicit Particles(Style style) : style(std::move(style)) {}
    Style style;  // may be changed at any time

    void restart();                     // from nothing
    void stop() { sending = false; }    // those on the way go on
    bool finished() const;              // has stopped, and none is left
    void setFree(bool free);            // those on the way stay in place when the emitter moves
    void removeWhenFinished() { isPassing = true; }
};
