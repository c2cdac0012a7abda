/*
 * Draws pictures and plain rectangles as nodes, and plays pictures in turn. An Image first works
 * out how large its picture appears on the screen, asks the picture for a texture fit for that,
 * and draws it as one quad or, once edges, a flip or a part are set, as up to nine. The scale is
 * remembered from frame to frame, so that a picture in motion isn't read anew at each size.
 */
#include "engine/image.h"

#include "engine/painter.h"

Image::Image(std::string_view name) {
    setAnchor({0.5f, 0.5f});
    setPicture(name);
}

void Image::setPicture(std::string_view name) { setPicture(name.empty() ? nullptr : ::picture(name)); }

void Image::setPicture(PicturePtr picture) {
    coming.clear();
    if (picture == shown) return;
    shown = std::move(picture);
    // Calls the base class so that `sizeGiven` stays false and the next picture can set the size
    // again. Without a picture the old size remains.
    if (!sizeGiven && shown) Node::setSize(shown->size());
}

void Image::setSize(Size size) {
    sizeGiven = true;
    Node::setSize(size);
}

// While it grows or shrinks the picture is stretched; once it rests it is read for its size.
float Image::scaleOf(const Transform& at) {
    // Needs a picture in `shown`. At rest `fitScale` follows the scale; in motion it changes only
    // on growth past 30 percent. Settled at 1 in a window of scale 1, a picture growing to 1.2
    // keeps 1, while 1.4 raises it to 1.4. Shrinking changes nothing until it rests.
    const float now = at.b == 0 ? std::abs(at.a) : std::hypot(at.a, at.b), window = Canvas::current().scale();
    const bool rests = lastScale == 0 || (!isDrawnAgain() && std::abs(now - lastScale) <= now / 1000);
    lastScale = now;
    if (rests) fitScale = now;
    else if (now > fitScale * 1.3f) fitScale = std::max(now, window);
    const bool isSliced = sliced.left + sliced.right + sliced.top + sliced.bottom > 0;
    const Size size = this->size(), whole = shown->size();
    const float stretch = isSliced ? 1 : std::max(size.width / whole.width, size.height / whole.height);
    return stretch * fitScale / window;
}

void Image::draw(Painter& painter, const Transform& at, Color shade) {
    if (!shown) return;
    auto [width, height] = size();
    if (const Rect box = at.box({0, 0, width, height}); !painter.sees(box)) {
        if (painter.isNear(box)) shown->readAhead(gray(), scaleOf(at));
        return;
    }
    auto look = shown->look(gray(), scaleOf(at));
    if (look.color != WHITE) shade = shade * look.color;
    if (isWhole) {
        painter.quad(look.texture, at, {0, 0, width, height}, look.uv, shade, blend);
        return;
    }

    // Where the picture is cut, on the node and on the texture: once a side, twice more with edges that don't stretch.
    auto cuts = [](float length, float texture, float first, float last, float onTexture) {
        // Edges too wide for the node shrink together. Edges of 10 and 10 on a texture of 50 cut a
        // length of 100 at 10 and 90, but a length of 10 at 5 and 5, which leaves the middle
        // empty; on the texture both cut at 0.2 and 0.8 of its extent.
        float fit = std::min(1.f, length / std::max(first + last, 1.f));
        return std::array<Vec2, 4>{{{0, 0}, {first * fit, first / texture * onTexture},
            {length - last * fit, onTexture - last / texture * onTexture}, {length, onTexture}}};
    };
    Size whole = shown->size();
    auto columns = cuts(width, whole.width, sliced.left, sliced.right, look.uv.width);
    auto rows = cuts(height, whole.height, sliced.top, sliced.bottom, look.uv.height);
    // On whole pixels the pieces meet without a seam.
    const bool isUpright = at.b == 0 && at.c == 0;
    const Transform pixels{std::copysign(1.f, at.a), 0, 0, std::copysign(1.f, at.d), 0, 0};
    // Neighbours round the same shared edge, so both get the same pixel. `pixels` carries only the
    // signs of the scale, and multiplying by them here cancels out when the quad is drawn, which
    // keeps a mirrored box's width positive.
    auto onPixels = [&](const Rect& box) {
        float left = std::round(at.a * box.x + at.tx), right = std::round(at.a * (box.x + box.width) + at.tx);
        float low = std::round(at.d * box.y + at.ty), high = std::round(at.d * (box.y + box.height) + at.ty);
        return Rect{left * pixels.a, low * pixels.d, (right - left) * pixels.a, (high - low) * pixels.d};
    };
    Rect seen{visiblePart.x * width, visiblePart.y * height, visiblePart.width * width, visiblePart.height * height};
    for (size_t i = 0; i < 3; ++i)
        for (size_t k = 0; k < 3; ++k) {
            Vec2 left = columns[i], right = columns[i + 1], top = rows[k], bottom = rows[k + 1];
            // Rows count down from the top, while the node's y grows upwards: in a height of 100,
            // a top row of 10 starts at y 90.
            Rect box{left.x, height - bottom.x, right.x - left.x, bottom.x - top.x};
            Rect uv{look.uv.x + left.y, look.uv.y + top.y, right.y - left.y, bottom.y - top.y};
            if (flipX) box.x = width - box.x - box.width, uv.x += uv.width, uv.width = -uv.width;
            if (flipY) box.y = height - box.y - box.height, uv.y += uv.height, uv.height = -uv.height;
            Rect cut = box.common(seen);
            if (cut.width <= 0 || cut.height <= 0) continue;
            float across = uv.width / box.width, down = uv.height / box.height;
            // What is cut off above moves the start on the texture: if only the lower half of a
            // box is seen, uv.y advances by half its height.
            uv.x += (cut.x - box.x) * across, uv.y += (box.y + box.height - cut.y - cut.height) * down;
            uv.width = cut.width * across, uv.height = cut.height * down;
            if (isUpright) painter.quad(look.texture, pixels, onPixels(cut), uv, shade, blend);
            else painter.quad(look.texture, at, cut, uv, shade, blend);
        }
}

void Plain::draw(Painter& painter, const Transform& at, Color shade) {
    if (color.a > 0) painter.fill(at, {0, 0, size().width, size().height}, color * shade);
}

// The action may only run on an Image, as the cast is unchecked. With three pictures a progress of
// 0.5 shows the second; a progress of 1 would give index 3 and is held at 2.
Action frames(double secondsEach, const std::vector<std::string>& names) {
    std::vector<PicturePtr> pictures;
    for (auto& name : names) pictures.push_back(picture(name));
    auto count = float(pictures.size());
    return overTime(secondsEach * count, [=](Node& node, float progress) {
        if (pictures.empty()) return;
        auto at = std::min(size_t(progress * count), pictures.size() - 1);
        static_cast<Image&>(node).setPicture(pictures[at]);
    });
}
