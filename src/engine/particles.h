// Sparks, rain, glows: many small pictures sent out by one node.
#pragma once
#include "engine/node.h"
#include "engine/picture.h"

#include <string>
#include <string_view>
#include <vector>

class Particles : public Node {
public:
    struct Range {  // around the middle, up to `spread` off it
        float middle = 0, spread = 0;
    };
    // A file in res/particle/ sets these by their names: <particles number="30" life="1 0.5" color="#ffcc00"/>
    struct Style {
        std::string picture = "particle/glow.png";
        int number = 30;       // on the way at one time
        float duration = -1;   // seconds of sending, -1 for ever; a short one sends them all in this time
        Range life{1, 0.3f};   // seconds
        Range x, y;            // where they start
        Range angle{90, 180};  // where to: 0 right, 90 up
        Range speed{40, 20};
        float pullX = 0, pullY = 0;  // what a second adds to their speed
        Range size{16, 6}, endSize{4, 0};
        Range spin;  // degrees a second
        Color color, endColor{255, 255, 255, 0};
        bool glows = true;  // its light adds to what lies behind
    };

    // "particle/rain.plist" is the file res/particle/rain.xml
    explicit Particles(std::string_view name);
    explicit Particles(Style style);
    Style style;  // may change at any time

    void stop() { sending = false; }  // those on the way go on
    bool finished() const { return !sending && particles.empty(); }
    void setFree(Node& ground);  // those on the way stay where they are on this node when the emitter moves

    void draw(Painter& painter, const Transform& at, Color shade) override;

private:
    struct Particle {
        Vec2 at, speed;
        float age, life, size, endSize, angle, spin;
    };
    void advance(double dt);
    void send();

    std::vector<Particle> particles;
    PicturePtr shown;
    bool sending = true;
    float time = 0, due = 0;  // since the start; particles to send
    Weak<Node> ground;
    Vec2 groundPlace;
};
