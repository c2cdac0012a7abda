// Points, sizes, colours. Origin bottom left, y up, in design units; angles in degrees, clockwise.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator*(float f) const { return {x * f, y * f}; }
    bool operator==(const Vec2&) const = default;
    float length() const { return std::hypot(x, y); }
};

struct Size {
    float width = 0, height = 0;
    bool operator==(const Size&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    // Points on the edges count as inside, unlike in touches, where rectangles that merely share
    // an edge don't meet.
    bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x <= x + width && p.y <= y + height; }
    bool touches(const Rect& o) const {
        return x < o.x + o.width && o.x < x + width && y < o.y + o.height && o.y < y + height;
    }
    Rect common(const Rect& o) const {
        float left = std::max(x, o.x), low = std::max(y, o.y);
        // Rectangles apart give a size of 0 instead of a negative one: for x from 0 to 10 and from
        // 20 to 30, left is 20 and the width max(0, 10 - 20).
        return {left, low, std::max(0.f, std::min(x + width, o.x + o.width) - left),
            std::max(0.f, std::min(y + height, o.y + o.height) - low)};
    }
    Vec2 center() const { return {x + width / 2, y + height / 2}; }
};

struct Color {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    bool operator==(const Color&) const = default;
    Color operator*(Color o) const {
        // Adding 127 rounds to the nearest, and a factor of 255 leaves the other value as it is,
        // so WHITE changes nothing.
        auto by = [](int p, int q) { return uint8_t((p * q + 127) / 255); };
        return {by(r, o.r), by(g, o.g), by(b, o.b), by(a, o.a)};
    }
    Color gray() const {
        // The weights add up to 256, so white stays 255 after the shift.
        auto light = uint8_t((r * 77 + g * 151 + b * 28) >> 8);
        return {light, light, light, a};
    }
};

inline constexpr Color WHITE{}, BLACK{0, 0, 0, 255};

// x' = a x + c y + tx,  y' = b x + d y + ty
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // Applies `o` first, then this one: (s * o) * p is s * (o * p).
    Transform operator*(const Transform& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b, a * o.c + c * o.d, b * o.c + d * o.d, a * o.tx + c * o.ty + tx,
            b * o.tx + d * o.ty + ty};
    }
    Vec2 back(Vec2 p) const {  // the point that this maps to p
        float det = a * d - b * c;
        // Flattened to a line or a point there is no way back; the far point falls outside boxes
        // of ordinary size.
        if (det == 0) return {1e9f, 1e9f};
        p = p - Vec2{tx, ty};
        return {(d * p.x - c * p.y) / det, (a * p.y - b * p.x) / det};
    }
    Rect box(const Rect& r) const {  // the upright box round a mapped rectangle
        Vec2 p = *this * Vec2{r.x, r.y};
        float w1 = a * r.width, w2 = c * r.height, h1 = b * r.width, h2 = d * r.height;
        // Sides that map to negative lengths pull the corner left or down. With a = 0, b = -1, c =
        // 1, d = 0 a 4 by 2 rectangle at the origin gets its corner at (0, -4) and the size 2 by
        // 4.
        float left = p.x + std::min(w1, 0.f) + std::min(w2, 0.f), low = p.y + std::min(h1, 0.f) + std::min(h2, 0.f);
        return {left, low, std::abs(w1) + std::abs(w2), std::abs(h1) + std::abs(h2)};
    }
};
