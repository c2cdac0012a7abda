/*
 * Draws a quad as two triangles that share the line from corner 0 to corner 2. For each pixel
 * centre in the clipped box around a triangle, the signed distances from its three lines tell
 * whether the point is inside, and serve again as the weights of the corners for texture place and
 * colour. `sample` then reads the texture there and `mix` lays the result over the pixel.
 */
#include "engine/raster.h"

namespace {
struct Channels {
    float a, r, g, b;
};

Channels split(uint32_t pixel) {
    return {float(pixel >> 24), float(pixel >> 16 & 255), float(pixel >> 8 & 255), float(pixel & 255)};
}

// The four texels around a point, each by its share. Colours count by their alpha, so that edges get no dark rim.
Channels sample(const Texture& from, float u, float v) {
    // Texels have their centres at halves. With a width of 4, u = 0.5 gives x = 1.5: texels 1 and
    // 2 count half each.
    const float x = u * float(from.width) - 0.5f, y = v * float(from.height) - 0.5f;
    const float left = std::floor(x), top = std::floor(y);
    Channels sum{};
    for (int i = 0; i < 4; ++i) {
        const int dx = i & 1, dy = i >> 1;
        const float share = (dx ? x - left : 1 - x + left) * (dy ? y - top : 1 - y + top);
        // Beyond the outermost centres the texel at the edge is repeated.
        const int atX = std::clamp(int(left) + dx, 0, from.width - 1);
        const int atY = std::clamp(int(top) + dy, 0, from.height - 1);
        const Channels each = split(from.pixels[size_t(atY) * size_t(from.width) + size_t(atX)]);
        const float weight = share * each.a;
        sum = {sum.a + weight, sum.r + weight * each.r, sum.g + weight * each.g, sum.b + weight * each.b};
    }
    // Takes the alpha out again. Half opaque red and half clear gives a = 127.5 and r = 0.5 * 255
    // * 255 / 127.5 = 255: still full red, only half as dense. Where all is clear there is nothing
    // to divide by.
    if (sum.a > 0) sum.r /= sum.a, sum.g /= sum.a, sum.b /= sum.a;
    return sum;
}

void mix(uint32_t& pixel, const Channels& with, Color color, Blend blend) {
    // Both alphas run to 255, so their product is brought to 0 to 1.
    const float alpha = with.a * float(color.a) / (255.f * 255.f);
    const Channels below = split(pixel);
    // Adding keeps all that lies below, so sums can pass 255 and are cut off there.
    const float left = blend == Blend::Add ? 1 : 1 - alpha;
    auto channel = [&](float above, uint8_t tint, float under) {
        return uint32_t(std::min(255.f, above * float(tint) / 255 * alpha + under * left + 0.5f));
    };
    pixel = 0xFF000000u | channel(with.r, color.r, below.r) << 16 | channel(with.g, color.g, below.g) << 8 |
            channel(with.b, color.b, below.b);
}

// On which side of a line a point lies. The same figure, but for its sign, from both sides: neighbours share no pixel
// and leave none out.
double side(const Vertex& a, const Vertex& b, double x, double y) {
    // The ends are put in a fixed order, by y and then x, so that rounding comes out the same for
    // both neighbours.
    const bool isTurned = std::tie(b.y, b.x) < std::tie(a.y, a.x);
    const Vertex &from = isTurned ? b : a, &to = isTurned ? a : b;
    const double of = (double(to.x) - from.x) * (y - from.y) - (double(to.y) - from.y) * (x - from.x);
    return isTurned ? -of : of;
}
// Decides for points exactly on a line. Neighbours run along their common line in opposite
// directions, so just one owns it: (0,0) to (4,0) is owned, (4,0) to (0,0) is not.
bool ownsLine(const Vertex& a, const Vertex& b) { return a.y == b.y ? b.x > a.x : b.y < a.y; }

Color between(const Vertex& a, const Vertex& b, const Vertex& c, double byA, double byB, double byC) {
    auto channel = [&](uint8_t Color::*of) {
        return uint8_t(a.color.*of * byA + b.color.*of * byB + c.color.*of * byC + 0.5);
    };
    return {channel(&Color::r), channel(&Color::g), channel(&Color::b), channel(&Color::a)};
}

struct Target {
    std::vector<uint32_t>& pixels;
    int width;
    const Rect& clip;
};

void triangle(const Target& to, const Texture& from, const Vertex& a, const Vertex& b, const Vertex& c, Blend blend) {
    // Twice the area, with a sign for the direction of turning: (0,0), (4,0), (0,4) gives 16.
    // Swapping two corners makes it positive, which the tests for inside below rely on.
    const double area = side(a, b, c.x, c.y);
    if (area == 0) return;
    if (area < 0) return triangle(to, from, a, c, b, blend);
    const auto [minX, maxX] = std::minmax({a.x, b.x, c.x});
    const auto [minY, maxY] = std::minmax({a.y, b.y, c.y});
    const Rect& clip = to.clip;
    // Follows from the number of pixels, so `width` must not be 0 and the rows must be whole.
    const int height = int(to.pixels.size()) / to.width;
    const bool isPlain = a.color == b.color && b.color == c.color;
    const int left = int(std::max({0.f, std::floor(minX), std::floor(clip.x)})),
              right = int(std::min({float(to.width), std::ceil(maxX), std::ceil(clip.x + clip.width)})),
              top = int(std::max({0.f, std::floor(minY), std::floor(clip.y)})),
              bottom = int(std::min({float(height), std::ceil(maxY), std::ceil(clip.y + clip.height)}));
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x) {
            const double atX = x + 0.5, atY = y + 0.5;
            // Each is named after the corner opposite its line: at c itself toC equals the area
            // and the others are 0. Together they make up the area, so divided by it they are
            // weights that add up to 1.
            const double toC = side(a, b, atX, atY), toA = side(b, c, atX, atY), toB = side(c, a, atX, atY);
            auto isOut = [](double side, const Vertex& a, const Vertex& b) {
                return side < 0 || (side == 0 && !ownsLine(a, b));
            };
            if (isOut(toC, a, b) || isOut(toA, b, c) || isOut(toB, c, a)) continue;
            const auto u = float((toA * a.u + toB * b.u + toC * c.u) / area),
                       v = float((toA * a.v + toB * b.v + toC * c.v) / area);
            const Color color = isPlain ? a.color : between(a, b, c, toA / area, toB / area, toC / area);
            mix(to.pixels[size_t(y) * size_t(to.width) + size_t(x)], sample(from, u, v), color, blend);
        }
}
}  // namespace

void rasterQuad(std::vector<uint32_t>& pixels, int width, const Rect& clip, const Texture& from, const Vertex* corners,
    Blend blend) {
    const Target to{pixels, width, clip};
    triangle(to, from, corners[0], corners[1], corners[2], blend);
    triangle(to, from, corners[0], corners[2], corners[3], blend);
}
