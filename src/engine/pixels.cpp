#include "engine/pixels.h"

#include "engine/drawing.h"
#include "engine/files.h"

#include <gdk-pixbuf/gdk-pixbuf.h>

#include <cairo.h>
#include <stdexcept>

namespace {

constexpr int LARGEST_SIDE = 4096;  // what every phone takes

template <auto release>
struct Release {
    void operator()(auto* object) const { release(object); }
};
template <class T, auto release>
using Held = std::unique_ptr<T, Release<release>>;

struct Trouble {
    ~Trouble() { g_clear_error(&error); }
    std::runtime_error why() const {
        std::string text = error ? error->message : "it is damaged";
        return std::runtime_error(text.substr(0, text.find('\n')));
    }
    GError* error = nullptr;
};

void checkSize(double width, double height) {
    if (!(width >= 1 && height >= 1 && width <= LARGEST_SIDE && height <= LARGEST_SIDE))
        throw std::runtime_error(fmt::format("its size is {} x {}", width, height));
}

// Our own drawings tell it in their first tag.
Size sizeTold(std::string_view drawing) {
    const std::string tag(drawing.substr(0, drawing.find('>')));
    auto side = [&](std::string_view name) {
        const size_t at = tag.find(name);
        char* end = nullptr;
        const float units = at == tag.npos ? 0 : std::strtof(tag.c_str() + at + name.size(), &end);
        return end && *end == '"' ? units : 0;
    };
    return tag.starts_with("<svg") ? Size{side(" width=\""), side(" height=\"")} : Size{};
}

Pixels readDrawing(const std::string& bytes, float density) {
    if (const Size told = density == 0 ? sizeTold(bytes) : Size{}; told.width > 0 && told.height > 0) {
        checkSize(told.width, told.height);
        return {told};
    }
    const Drawing drawing(bytes);
    const Size size = drawing.size();
    checkSize(size.width, size.height);
    Pixels pixels{size};
    if (density == 0) return pixels;
    if (bytes.find("<image") != std::string::npos) density = std::min(density, 1.f);  // a photo has no more to show

    auto side = [=](float units) { return std::clamp(int(std::lround(units * density)), 1, LARGEST_SIDE); };
    pixels.width = side(size.width), pixels.height = side(size.height);
    pixels.argb.resize(size_t(pixels.width) * size_t(pixels.height));
    const Held<cairo_surface_t, cairo_surface_destroy> surface(
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.argb.data()), CAIRO_FORMAT_ARGB32,
            pixels.width, pixels.height, pixels.width * 4));
    const Held<cairo_t, cairo_destroy> context(cairo_create(surface.get()));
    cairo_scale(context.get(), double(pixels.width) / size.width, double(pixels.height) / size.height);
    drawing.draw(context.get());
    cairo_surface_flush(surface.get());
    for (uint32_t& pixel : pixels.argb) {  // cairo has the alpha multiplied in
        uint32_t alpha = pixel >> 24;
        if (alpha == 0 || alpha == 255) continue;
        auto full = [=, pixel = pixel](int shift) {
            return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
        };
        pixel = alpha << 24 | full(16) | full(8) | full(0);
    }
    return pixels;
}

// A JPEG may come in many scans, each of which goes over the whole picture: a small file could take minutes.
void checkWork(std::string_view jpeg) {
    constexpr size_t MOST = size_t{LARGEST_SIDE} * LARGEST_SIDE * 16;  // pixels to go over
    auto number = [&](size_t at) {
        return at + 1 < jpeg.size() ? size_t(uint8_t(jpeg[at]) << 8 | uint8_t(jpeg[at + 1])) : 0;
    };
    size_t pixels = 0, scans = 0;
    for (size_t at = 2; at + 1 < jpeg.size();) {
        const uint8_t mark = uint8_t(jpeg[at + 1]);
        const bool isSegment = jpeg[at] == '\xFF' && mark >= 0xC0 && mark != 0xFF && !(mark >= 0xD0 && mark <= 0xD9);
        if (!isSegment) {  // what a scan holds
            ++at;
            continue;
        }
        const bool tellsSize = mark < 0xD0 && mark != 0xC4 && mark != 0xC8 && mark != 0xCC;
        if (tellsSize) pixels = std::max(pixels, number(at + 5) * number(at + 7));
        if (mark == 0xDA && pixels * ++scans > MOST) throw std::runtime_error("it takes too long to read");
        at += 2 + number(at + 2);
    }
}

}  // namespace

Pixels readPhoto(const std::string& bytes, bool sizeOnly) {
    const char* kind = bytes.starts_with("\x89PNG") ? "png" : bytes.starts_with("\xFF\xD8\xFF") ? "jpeg" : nullptr;
    if (!kind) throw std::runtime_error("it is neither PNG nor JPEG");
    if (!sizeOnly && bytes[0] == '\xFF') checkWork(bytes);
    Trouble trouble;
    Held<GdkPixbufLoader, g_object_unref> loader(gdk_pixbuf_loader_new_with_type(kind, &trouble.error));
    if (!loader) throw trouble.why();

    struct Found {
        int width = 0, height = 0;
        bool sizeOnly;
    } found{.sizeOnly = sizeOnly};
    auto onSize = +[](GdkPixbufLoader* loader, int width, int height, Found* found) {
        found->width = width, found->height = height;
        // No size ends the reading before it takes memory.
        if (found->sizeOnly || width > LARGEST_SIDE || height > LARGEST_SIDE) gdk_pixbuf_loader_set_size(loader, 0, 0);
    };
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(onSize), &found);
    bool whole = gdk_pixbuf_loader_write(
        loader.get(), reinterpret_cast<const guchar*>(bytes.data()), bytes.size(), &trouble.error);
    whole = gdk_pixbuf_loader_close(loader.get(), whole ? &trouble.error : nullptr) && whole;
    if (found.width) checkSize(found.width, found.height);
    Pixels pixels{{float(found.width), float(found.height)}};
    if (sizeOnly && found.width) return pixels;
    GdkPixbuf* image = gdk_pixbuf_loader_get_pixbuf(loader.get());
    if (!whole || !image) throw trouble.why();

    pixels.width = found.width, pixels.height = found.height;
    pixels.argb.resize(size_t(pixels.width) * size_t(pixels.height));
    const int channels = gdk_pixbuf_get_n_channels(image), stride = gdk_pixbuf_get_rowstride(image);
    const guint8* rows = gdk_pixbuf_read_pixels(image);
    uint32_t* to = pixels.argb.data();
    for (int y = 0; y < pixels.height; ++y) {
        const guint8* from = rows + size_t(y) * size_t(stride);
        for (int x = 0; x < pixels.width; ++x, from += channels)
            *to++ = uint32_t(channels == 4 ? from[3] : 255) << 24 | uint32_t(from[0] << 16 | from[1] << 8 | from[2]);
    }
    return pixels;
}

namespace {

// Clear pixels at an edge take their neighbour's colour: else a dark seam shows when the picture is scaled.
void spreadEdges(Pixels& pixels) {
    auto& argb = pixels.argb;
    size_t width = size_t(pixels.width);
    for (size_t i = 0; i < argb.size(); ++i) {
        if (argb[i] >> 24) continue;
        uint32_t next = 0;
        if (i > 0 && argb[i - 1] >> 24) next = argb[i - 1];
        if (i + 1 < argb.size() && argb[i + 1] >> 24) next = argb[i + 1];
        if (i >= width && argb[i - width] >> 24) next = argb[i - width];
        if (i + width < argb.size() && argb[i + width] >> 24) next = argb[i + width];
        argb[i] = next & 0xFFFFFF;
    }
}

std::string writePhoto(const Pixels& pixels) {
    std::vector<guint8> bytes;
    bytes.reserve(pixels.argb.size() * 4);
    for (uint32_t pixel : pixels.argb)
        for (int shift : {16, 8, 0, 24}) bytes.push_back(guint8(pixel >> shift));
    Held<GdkPixbuf, g_object_unref> image(gdk_pixbuf_new_from_data(
        bytes.data(), GDK_COLORSPACE_RGB, true, 8, pixels.width, pixels.height, pixels.width * 4, nullptr, nullptr));
    Trouble trouble;
    gchar* written = nullptr;
    gsize size = 0;
    if (!gdk_pixbuf_save_to_buffer(image.get(), &written, &size, "png", &trouble.error, nullptr)) throw trouble.why();
    const Held<gchar, g_free> owner(written);
    return {written, size};
}

void makeGray(Pixels& pixels) {
    for (uint32_t& pixel : pixels.argb) {
        Color gray = Color{uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)}.gray();
        pixel = (pixel & 0xFF000000) | uint32_t(gray.r << 16 | gray.g << 8 | gray.b);
    }
}

// To half its width and height.
void halve(Pixels& pixels) {
    const int width = pixels.width / 2, height = pixels.height / 2;
    std::vector<uint32_t> half;
    half.reserve(size_t(width) * size_t(height));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const uint32_t* at = &pixels.argb[size_t(y * 2 * pixels.width + x * 2)];
            uint32_t sum[4]{};
            for (uint32_t each : {at[0], at[1], at[pixels.width], at[pixels.width + 1]})
                for (int i = 0; i < 4; ++i) sum[i] += i == 3 ? each >> 24 : (each >> i * 8 & 255) * (each >> 24);
            const uint32_t alpha = std::max(sum[3], 1u);
            half.push_back((sum[3] + 2) / 4 << 24 | sum[2] / alpha << 16 | sum[1] / alpha << 8 | sum[0] / alpha);
        }
    pixels.width = width, pixels.height = height, pixels.argb = std::move(half);
}

bool isDrawing(std::string_view file) { return file.ends_with(".svg"); }

}  // namespace

Pixels readPixels(const std::string& file, float density, bool gray) {
    auto bytes = files::read(file);
    if (!bytes) throw std::runtime_error("it can't be read");
    Pixels pixels = isDrawing(file) ? readDrawing(*bytes, density) : readPhoto(*bytes, density == 0);
    for (float has = 1;
         !isDrawing(file) && density > 0 && density <= has / 2 && std::min(pixels.width, pixels.height) > 1; has /= 2)
        halve(pixels);
    spreadEdges(pixels);
    if (gray) makeGray(pixels);
    return pixels;
}

std::string tamePicture(const std::string& bytes) {
    constexpr int NEEDED = 1280;  // pixels a side
    try {
        Pixels pixels = readPhoto(bytes, false);
        if (std::max(pixels.width, pixels.height) <= NEEDED) return bytes;
        while (std::max(pixels.width, pixels.height) > NEEDED) halve(pixels);
        return writePhoto(pixels);
    } catch (const std::exception& error) {
        return {};
    }
}
