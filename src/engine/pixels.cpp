/*
 * Turns PNG, JPEG and SVG files into ARGB pixels whose colours are not multiplied by alpha.
 * readPixels() goes by the ending of the file's name: a drawing is drawn at the density asked for,
 * a photo is decoded whole and then halved, and a density of 0 gives only the size. What goes
 * wrong travels as an exception with the reason in its text. The functions that take a photo's
 * bytes to shrink, cut or check it decode in the same way, but catch the exception and answer with
 * an empty text or false.
 */
#include "engine/pixels.h"

#include "engine/drawing.h"
#include "engine/files.h"

#include <gdk-pixbuf/gdk-pixbuf.h>

#include <cairo.h>
#include <future>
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
        // The library can fail without saying why, and of a longer message only the first line is
        // kept.
        std::string text = error ? error->message : "it is damaged";
        return std::runtime_error(text.substr(0, text.find('\n')));
    }
    GError* error = nullptr;
};

// A type of its own, so that hasTooManyPixels() can tell it from damage.
struct WrongSize : std::runtime_error {
    using runtime_error::runtime_error;
};

void checkSize(double width, double height) {
    // Asked as "not within" so that NaN is refused too; "below or above" would let it pass.
    if (!(width >= 1 && height >= 1 && width <= LARGEST_SIDE && height <= LARGEST_SIDE))
        throw WrongSize(fmt::format("its size is {} x {}", width, height));
}

// Our own drawings tell it in their first tag.
Size sizeTold(std::string_view drawing) {
    const std::string tag(drawing.substr(0, drawing.find('>')));
    // The name comes with its leading space and its quote, so "stroke-width" isn't taken for
    // "width". The number must end at the closing quote: "80" gives 80, but "80px" or "50%" gives
    // 0, and then readDrawing() parses the whole drawing.
    auto side = [&](std::string_view name) {
        const size_t at = tag.find(name);
        char* end = nullptr;
        const float units = at == tag.npos ? 0 : std::strtof(tag.c_str() + at + name.size(), &end);
        return end && *end == '"' ? units : 0;
    };
    return tag.starts_with("<svg") ? Size{side(" width=\""), side(" height=\"")} : Size{};
}

// Its lines from one to the other.
void drawBand(const Drawing& drawing, Pixels& to, int from, int end) {
    uint32_t* const first = to.argb.data() + from * to.width;
    const Held<cairo_surface_t, cairo_surface_destroy> surface(cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(first), CAIRO_FORMAT_ARGB32, to.width, end - from, to.width * 4));
    const Held<cairo_t, cairo_destroy> context(cairo_create(surface.get()));
    // Moves the drawing up so that line `from` becomes the first of this band. It comes before the
    // scaling, and so counts in pixels.
    cairo_translate(context.get(), 0, -from);
    // Scaled by the rounded sides rather than by the density, so that the drawing just fills the
    // pixels.
    cairo_scale(context.get(), double(to.width) / to.size.width, double(to.height) / to.size.height);
    drawing.draw(context.get());
    cairo_surface_flush(surface.get());
    for (uint32_t* at = first; at < to.argb.data() + end * to.width; ++at) {  // cairo has the alpha multiplied in
        const uint32_t pixel = *at, alpha = pixel >> 24;
        // Clear pixels would divide by 0, and full ones are right already.
        if (alpha == 0 || alpha == 255) continue;
        auto full = [=](int shift) {
            // Divides with rounding: 64 at alpha 128 becomes (16320 + 64) / 128 = 128. The limit
            // keeps a value from running over into the next channel.
            return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
        };
        *at = alpha << 24 | full(16) | full(8) | full(0);
    }
}

Pixels readDrawing(const std::string& bytes, float density) {
    if (const Size told = density == 0 ? sizeTold(bytes) : Size{}; told.width > 0 && told.height > 0) {
        checkSize(told.width, told.height);
        return {told};
    }
    const Drawing drawing(bytes);
    Pixels pixels{drawing.size()};
    checkSize(pixels.size.width, pixels.size.height);
    if (density == 0) return pixels;
    const bool isPhoto = bytes.find("<image") != std::string::npos;
    if (isPhoto) density = std::min(density, 1.f);  // it has no more to show

    // At least one pixel, so that a low density can't leave a side empty.
    auto side = [=](float units) { return std::clamp(int(std::lround(units * density)), 1, LARGEST_SIDE); };
    pixels.width = side(pixels.size.width), pixels.height = side(pixels.size.height);
    pixels.argb.resize(size_t(pixels.width) * size_t(pixels.height));
    // Who waits for a large one shouldn't wait for a single core.
    constexpr int BAND = 1 << 18;  // pixels
    // One band for each full 262144 pixels: 1024 x 1024 gives 4, and from 6 on it stays at 6.
    const int bands = isPhoto ? 1 : std::clamp(pixels.width * pixels.height / BAND, 1, 6);
    std::vector<std::future<void>> others;
    // Each band ends at the line where the next begins, so no two threads write the same pixel.
    // Futures of std::async wait when they are destroyed, so the references hold even if the band
    // drawn here throws.
    for (int i = 1; i < bands; ++i)
        others.push_back(std::async(std::launch::async,
            [&, i] { drawBand(drawing, pixels, pixels.height * i / bands, pixels.height * (i + 1) / bands); }));
    drawBand(drawing, pixels, 0, pixels.height / bands);
    for (auto& other : others) other.get();
    return pixels;
}

// The library reads of a file that was cut off as much as there is.
constexpr const char* CUT_OFF = "its end is missing";

void checkPng(std::string_view png) {
    constexpr std::string_view END = "IEND\xAE\x42\x60\x82";
    // Sought anywhere, so bytes after the end are allowed.
    if (png.find(END) == png.npos) throw std::runtime_error(CUT_OFF);
}

// A JPEG may also come in many scans, each of which goes over the whole picture: a small file could take minutes.
// Whether it has its end mark.
bool checkJpeg(std::string_view jpeg) {
    constexpr size_t MOST = size_t{LARGEST_SIDE} * LARGEST_SIDE * 16;  // pixels to go over
    auto number = [&](size_t at) {
        // Past the end it gives 0, and the loop still goes on by at least 2 bytes.
        return at + 1 < jpeg.size() ? size_t(uint8_t(jpeg[at]) << 8 | uint8_t(jpeg[at + 1])) : 0;
    };
    size_t pixels = 0, scans = 0;
    // Starts behind the two bytes that open a JPEG.
    for (size_t at = 2; at + 1 < jpeg.size();) {
        const uint8_t mark = jpeg[at] == '\xFF' ? uint8_t(jpeg[at + 1]) : 0;
        if (mark == 0xD9) return true;
        const bool isSegment = mark >= 0xC0 && mark != 0xFF && !(mark >= 0xD0 && mark <= 0xD8);
        if (!isSegment) {  // what a scan holds
            ++at;
            continue;
        }
        // The marks from C0 to CF begin a frame, except for these three, which stand for tables
        // and the like.
        const bool tellsSize = mark < 0xD0 && mark != 0xC4 && mark != 0xC8 && mark != 0xCC;
        // The mark takes two bytes, the length two and the precision one; then come height and
        // width.
        if (tellsSize) pixels = std::max(pixels, number(at + 5) * number(at + 7));
        // The limit is 16 scans at 4096 x 4096, or 256 at 1024 x 1024.
        if (mark == 0xDA && pixels * ++scans > MOST) throw std::runtime_error("it takes too long to read");
        // The length counts its own two bytes but not the mark. Jumping over the segment keeps the
        // marks of a preview stored inside it from being counted.
        at += 2 + number(at + 2);
    }
    // With a single scan readPhoto() can tell by the rows whether something is missing. With
    // several, all rows may have come from the first, so the missing end mark decides.
    if (scans != 1) throw std::runtime_error(CUT_OFF);
    return false;
}

}  // namespace

Pixels readPhoto(const std::string& bytes, bool sizeOnly) {
    const char* kind = bytes.starts_with("\x89PNG") ? "png" : bytes.starts_with("\xFF\xD8\xFF") ? "jpeg" : nullptr;
    if (!kind) throw std::runtime_error("it is neither PNG nor JPEG");
    const bool isJpeg = *kind == 'j';
    if (!sizeOnly && !isJpeg) checkPng(bytes);
    const bool hasEnd = sizeOnly || !isJpeg || checkJpeg(bytes);
    Trouble trouble;
    Held<GdkPixbufLoader, g_object_unref> loader(gdk_pixbuf_loader_new_with_type(kind, &trouble.error));
    if (!loader) throw trouble.why();

    struct Found {
        int width = 0, height = 0, rows = 0;
        bool sizeOnly;
    } found{.sizeOnly = sizeOnly};
    // The plus makes a plain function pointer of the lambda, as the signal needs one. The size is
    // noted first, so it is known even when the reading is ended here.
    auto onSize = +[](GdkPixbufLoader* loader, int width, int height, Found* found) {
        found->width = width, found->height = height;
        // No size ends the reading before it takes memory.
        if (found->sizeOnly || width > LARGEST_SIDE || height > LARGEST_SIDE) gdk_pixbuf_loader_set_size(loader, 0, 0);
    };
    auto onRows = +[](GdkPixbufLoader*, int, int y, int, int count, Found* found) { found->rows = y + count; };
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(onSize), &found);
    g_signal_connect(loader.get(), "area-updated", G_CALLBACK(onRows), &found);
    bool whole = gdk_pixbuf_loader_write(
        loader.get(), reinterpret_cast<const guchar*>(bytes.data()), bytes.size(), &trouble.error);
    // With some bytes to look ahead at, the last row comes if all of it is there; closing would make up the rest.
    constexpr guchar AHEAD[8] = {};
    if (whole && !hasEnd) whole = gdk_pixbuf_loader_write(loader.get(), AHEAD, sizeof AHEAD, &trouble.error);
    const bool isCut = !hasEnd && found.rows < found.height;
    // The loader has to be closed even after a failed write. An error that is already set must not
    // be written over, so closing gets a place for one only if all went well.
    whole = gdk_pixbuf_loader_close(loader.get(), whole ? &trouble.error : nullptr) && whole;
    // Comes before the look at `whole`: too large a size ended the reading on purpose, and the
    // library's own error would hide the real reason.
    if (found.width) checkSize(found.width, found.height);
    if (isCut) throw std::runtime_error(CUT_OFF);
    // A photo has one unit for each pixel.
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
        // Rows may be padded at their end, so each start is worked out from the stride.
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
        // Only clear pixels are changed and they stay clear, so none of them serves as a neighbour
        // later. One pass in place is enough and makes a rim one pixel wide.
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
    // The image only borrows the bytes, so they are declared before it and outlive it.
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
    // An odd last row or column is left out: 5 becomes 2.
    const int width = pixels.width / 2, height = pixels.height / 2;
    std::vector<uint32_t> half;
    half.reserve(size_t(width) * size_t(height));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const uint32_t* at = &pixels.argb[size_t(y * 2 * pixels.width + x * 2)];
            // Colours are weighted by their alpha, so clear pixels don't darken the rest. Two
            // white and two clear ones give alpha (510 + 2) / 4 = 128 and still full white.
            uint32_t sum[4]{};
            for (uint32_t each : {at[0], at[1], at[pixels.width], at[pixels.width + 1]})
                for (int i = 0; i < 4; ++i) sum[i] += i == 3 ? each >> 24 : (each >> i * 8 & 255) * (each >> 24);
            // Four clear pixels would divide by 0; they become clear black.
            const uint32_t alpha = std::max(sum[3], 1u);
            half.push_back((sum[3] + 2) / 4 << 24 | sum[2] / alpha << 16 | sum[1] / alpha << 8 | sum[0] / alpha);
        }
    pixels.width = width, pixels.height = height, pixels.argb = std::move(half);
}

// Its middle, with the corners of the game's own heads.
void cutHead(Pixels& pixels) {
    const int side = std::min(pixels.width, pixels.height), left = (pixels.width - side) / 2,
              top = (pixels.height - side) / 2;
    const float radius = float(side) * 12 / 110;
    // How far a pixel's middle lies within the zone of a corner, 0 between the zones. With a side
    // of 110 the radius is 12, and pixel 0 lies 11.5 deep.
    auto intoCorner = [=](int at) {
        const float middle = float(at) + 0.5f;
        return std::max({radius - middle, middle - (float(side) - radius), 0.f});
    };
    std::vector<uint32_t> cut;
    cut.reserve(size_t(side) * size_t(side));
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const uint32_t pixel = pixels.argb[size_t((top + y) * pixels.width + left + x)];
            // Distance to the arc, negative outside: for that side the corner pixel has 12 - 16.3
            // = -4.3 and vanishes, while halfway along an edge 0.5 is left and the pixel stays
            // whole. Between -0.5 and 0.5 alpha fades, which smooths the arc.
            const float inside = radius - std::hypot(intoCorner(x), intoCorner(y));
            const float alpha = float(pixel >> 24) * std::clamp(inside + 0.5f, 0.f, 1.f);
            cut.push_back(uint32_t(std::lround(alpha)) << 24 | (pixel & 0xFFFFFF));
        }
    pixels.width = pixels.height = side, pixels.argb = std::move(cut);
}

bool isDrawing(std::string_view file) { return file.ends_with(".svg"); }

}  // namespace

Pixels readPixels(const std::string& file, float density, bool gray) {
    auto bytes = files::read(file);
    if (!bytes) throw std::runtime_error("it can't be read");
    Pixels pixels = isDrawing(file) ? readDrawing(*bytes, density) : readPhoto(*bytes, density == 0);
    // A density of 0.25 halves twice. It stops before a side would become 0, and the size in units
    // stays that of the whole photo.
    for (float has = 1;
         !isDrawing(file) && density > 0 && density <= has / 2 && std::min(pixels.width, pixels.height) > 1; has /= 2)
        halve(pixels);
    // Only after the halving, which turns clear pixels black again. Gray comes last and so covers
    // the rims too.
    spreadEdges(pixels);
    if (gray) makeGray(pixels);
    return pixels;
}

std::string tamePicture(const std::string& bytes) {
    constexpr int NEEDED = 1280;  // pixels a side
    try {
        Pixels pixels = readPhoto(bytes, false);
        // A photo that is small enough comes back byte for byte, as JPEG if it was one; a larger
        // one becomes a PNG, 2000 pixels going down to 1000.
        if (std::max(pixels.width, pixels.height) <= NEEDED) return bytes;
        while (std::max(pixels.width, pixels.height) > NEEDED) halve(pixels);
        return writePhoto(pixels);
    } catch (const std::exception& error) {
        return {};
    }
}

std::string tameHead(const std::string& bytes) {
    constexpr int NEEDED = 512;
    try {
        Pixels pixels = readPhoto(bytes, false);
        while (std::min(pixels.width, pixels.height) > NEEDED) halve(pixels);
        cutHead(pixels);
        return writePhoto(pixels);
    } catch (const std::exception& error) {
        return {};
    }
}

bool hasTooManyPixels(const std::string& photo) {
    try {
        readPhoto(photo, true);
    } catch (const WrongSize& error) {
        return true;
    } catch (const std::exception& error) {
    }
    return false;
}
