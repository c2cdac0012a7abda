#include "engine/picture.h"

#include "engine/atlas.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/timer.h"

#include <gdk-pixbuf/gdk-pixbuf.h>
#include <librsvg/rsvg.h>

#include <chrono>
#include <deque>
#include <filesystem>
#include <future>
#include <numbers>
#include <optional>
#include <stdexcept>

namespace {

constexpr int LARGEST_SIDE = 4096;        // what every phone takes
constexpr size_t KEPT_PIXELS = 32 << 20;  // beyond these, pictures that nobody shows go
constexpr Size STAND_IN_SIZE{80, 80};

struct Pixels {
    Size size;  // in design units
    int width = 0, height = 0;
    std::vector<uint32_t> argb;
};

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

Pixels readDrawing(const std::string& bytes, float density) {
    Trouble trouble;
    Held<RsvgHandle, g_object_unref> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(bytes.data()), bytes.size(), &trouble.error));
    if (!drawing) throw trouble.why();
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &width, &height)) {
        gboolean hasBox = false;
        RsvgRectangle box{};
        rsvg_handle_get_intrinsic_dimensions(drawing.get(), nullptr, nullptr, nullptr, nullptr, &hasBox, &box);
        width = box.width, height = box.height;
    }
    checkSize(width, height);
    Pixels pixels{{float(width), float(height)}};
    if (density == 0) return pixels;
    if (bytes.find("<image") != std::string::npos) density = std::min(density, 1.f);  // a photo has no more to show

    auto side = [=](double units) { return std::clamp(int(std::lround(units * density)), 1, LARGEST_SIDE); };
    pixels.width = side(width), pixels.height = side(height);
    pixels.argb.resize(size_t(pixels.width) * size_t(pixels.height));
    Held<cairo_surface_t, cairo_surface_destroy> surface(
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.argb.data()), CAIRO_FORMAT_ARGB32,
                                            pixels.width, pixels.height, pixels.width * 4));
    Held<cairo_t, cairo_destroy> context(cairo_create(surface.get()));
    RsvgRectangle all{0, 0, double(pixels.width), double(pixels.height)};
    if (!rsvg_handle_render_document(drawing.get(), context.get(), &all, &trouble.error)) throw trouble.why();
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

Pixels readPhoto(const std::string& bytes, bool sizeOnly) {
    const char* kind = bytes.starts_with("\x89PNG") ? "png" : bytes.starts_with("\xFF\xD8\xFF") ? "jpeg" : nullptr;
    if (!kind) throw std::runtime_error("it is neither PNG nor JPEG");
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
    bool whole = gdk_pixbuf_loader_write(loader.get(), reinterpret_cast<const guchar*>(bytes.data()), bytes.size(),
                                         &trouble.error);
    whole = gdk_pixbuf_loader_close(loader.get(), whole ? &trouble.error : nullptr) && whole;
    if (found.width) checkSize(found.width, found.height);
    Pixels pixels{{float(found.width), float(found.height)}};
    if (sizeOnly && found.width) return pixels;
    GdkPixbuf* image = gdk_pixbuf_loader_get_pixbuf(loader.get());
    if (!whole || !image) throw trouble.why();

    pixels.width = found.width, pixels.height = found.height;
    pixels.argb.reserve(size_t(pixels.width) * size_t(pixels.height));
    int channels = gdk_pixbuf_get_n_channels(image), stride = gdk_pixbuf_get_rowstride(image);
    const guint8* rows = gdk_pixbuf_read_pixels(image);
    for (int y = 0; y < pixels.height; ++y)
        for (const guint8 *p = rows + size_t(y) * size_t(stride), *end = p + pixels.width * channels; p < end;
             p += channels)
            pixels.argb.push_back(uint32_t(channels == 4 ? p[3] : 255) << 24 | uint32_t(p[0] << 16 | p[1] << 8 | p[2]));
    return pixels;
}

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

void makeGray(Pixels& pixels) {
    for (uint32_t& pixel : pixels.argb) {
        Color gray = Color{uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)}.gray();
        pixel = (pixel & 0xFF000000) | uint32_t(gray.r << 16 | gray.g << 8 | gray.b);
    }
}

// A density of 0 reads the size alone. Runs in the background too.
Pixels readPicture(const std::string& file, float density) {
    auto bytes = files::read(file);
    if (!bytes) throw std::runtime_error("it can't be read");
    Pixels pixels = file.ends_with(".svg") ? readDrawing(*bytes, density) : readPhoto(*bytes, density == 0);
    spreadEdges(pixels);
    return pixels;
}

std::string findFile(std::string_view name) {
    if (!files::isSafeName(name)) {
        log("\"{}\" can't be the name of a picture", name);
        return {};
    }
    if (!files::find(name).empty()) return std::string(name);
    std::string drawing = std::filesystem::path(name).replace_extension(".svg");
    return files::find(drawing).empty() ? std::string() : drawing;
}

Color standInColor(std::string_view name) {
    auto turn = float(std::hash<std::string_view>()(name) % 360);
    auto light = [=](float shift) {
        return uint8_t(150 + 40 * std::cos((turn + shift) * std::numbers::pi_v<float> / 180));
    };
    return {light(0), light(120), light(240), 150};
}

struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template <class T>
using ByName = std::unordered_map<std::string, T, Hash, std::equal_to<>>;

}  // namespace

struct Pictures {
    struct Frame {
        std::string of;
        Rect part;
    };
    struct Loading {
        PicturePtr picture;
        std::function<void(bool)> done;
        std::future<Pixels> pixels;  // none when there is nothing to read
    };

    ByName<PicturePtr> known;
    ByName<Frame> frames;
    std::deque<Loading> loadings;
    Timer loader;
    size_t pixels = 0;  // in all copies

    PicturePtr get(std::string_view name);
    void dropUnused() {
        std::erase_if(known, [](const auto& each) { return each.second.use_count() == 1; });
    }
    void close();
    void load(std::string_view name, std::function<void(bool)> done);
    void goOn();
    static void finish(Loading& loading);
};

static Pictures& pictures() {
    static auto& all = *new Pictures;
    return all;
}

// One on a texture: small ones share it.
struct Picture::Copy {
    explicit Copy(const Pixels& from) : pixels(from.argb.size()) {
        if (from.width <= Patch::LARGEST && from.height <= Patch::LARGEST) {
            patch.emplace(from.width, from.height).update(from.argb.data());
        } else {
            own.emplace(from.width, from.height).update(0, 0, from.width, from.height, from.argb.data());
        }
        pictures().pixels += pixels;
        if (pictures().pixels > KEPT_PIXELS) pictures().dropUnused();
    }
    ~Copy() { pictures().pixels -= pixels; }
    Look look() const { return patch ? Look{patch->texture(), patch->uv(), WHITE} : Look{*own, {0, 0, 1, 1}, WHITE}; }

    size_t pixels;
    std::optional<Patch> patch;
    std::optional<Texture> own;
};

Picture::Picture(std::string_view name) : called(name) {
    auto& frames = pictures().frames;
    if (auto frame = frames.find(name); frame != frames.end()) {
        whole = picture(frame->second.of);
        part = frame->second.part;
        extent = {part.width, part.height};
    } else {
        file = findFile(name);
    }
}

Picture::~Picture() = default;

void Picture::fail(std::string_view why) {
    log("The picture {} isn't shown: {}", file, why);
    file.clear();
    extent = STAND_IN_SIZE;
}

Size Picture::size() {
    if (extent.width > 0) return extent;
    extent = STAND_IN_SIZE;
    if (file.empty()) return extent;
    try {
        extent = readPicture(file, 0).size;
    } catch (const std::exception& error) {
        fail(error.what());
    }
    return extent;
}

Picture::Look Picture::look(bool gray) {
    if (whole) {
        Look look = whole->look(gray);
        float across = look.uv.width / whole->size().width, down = look.uv.height / whole->size().height;
        look.uv = {look.uv.x + part.x * across, look.uv.y + part.y * down, part.width * across, part.height * down};
        return look;
    }
    auto& copy = gray ? grayed : plain;
    if (!copy && !file.empty()) {
        try {
            Pixels pixels = readPicture(file, Canvas::current().scale());
            if (gray) makeGray(pixels);
            extent = pixels.size;
            copy = std::make_unique<Copy>(pixels);
        } catch (const std::exception& error) {
            fail(error.what());
        }
    }
    if (copy) return copy->look();
    Vec2 white = Patch::first().white();
    Color color = standInColor(called);
    return {Patch::first(), {white.x, white.y, 0, 0}, gray ? color.gray() : color};
}

PicturePtr Pictures::get(std::string_view name) {
    if (auto found = known.find(name); found != known.end()) return found->second;
    if (known.empty()) Canvas::onClose([] { pictures().close(); });
    auto made = std::make_shared<Picture>(name);
    known.emplace(name, made);
    return made;
}

// Nodes may outlive the canvas, their pictures' textures don't.
void Pictures::close() {
    loadings.clear();
    for (auto& [name, picture] : known) picture->plain.reset(), picture->grayed.reset();
    known.clear();
}

PicturePtr picture(std::string_view name) { return pictures().get(name); }
bool pictureExists(std::string_view name) { return !picture(name)->isStandIn(); }
void forgetPicture(std::string_view name) {
    auto& known = pictures().known;
    if (auto found = known.find(name); found != known.end()) known.erase(found);
}

void addFrame(std::string_view name, std::string_view of, const Rect& part) {
    pictures().frames.insert_or_assign(std::string(name), Pictures::Frame{std::string(of), part});
    forgetPicture(name);
}

void loadPicture(std::string_view name, std::function<void(bool)> done) { pictures().load(name, std::move(done)); }

void Pictures::load(std::string_view name, std::function<void(bool)> done) {
    PicturePtr wanted = get(name);
    while (wanted->whole) wanted = wanted->whole;
    loadings.push_back({wanted, std::move(done), {}});
    if (!loader.running()) loader = eachFrame(nullptr, [this](double) { goOn(); });
}

void Pictures::goOn() {
    constexpr size_t AT_ONCE = 4;
    for (size_t i = 0; i < std::min(AT_ONCE, loadings.size()); ++i) {
        auto& each = loadings[i];
        if (each.pixels.valid() || each.picture->plain || each.picture->file.empty()) continue;
        const bool isWanted = each.done || each.picture.use_count() > 2;  // by others than this queue and the names
        if (!isWanted && pixels > KEPT_PIXELS) continue;
        each.pixels = std::async(std::launch::async, readPicture, each.picture->file, Canvas::current().scale());
    }
    // A little patience: most are there within the frame.
    auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(4);
    auto isReady = [=](Loading& each) {
        return !each.pixels.valid() || each.pixels.wait_until(end) == std::future_status::ready;
    };
    for (size_t i = 0; i < AT_ONCE && !loadings.empty() && isReady(loadings.front()); ++i) {
        Loading ready = std::move(loadings.front());
        loadings.pop_front();
        finish(ready);
    }
    if (loadings.empty()) loader.stop();
}

void Pictures::finish(Loading& loading) {
    Picture& picture = *loading.picture;
    try {
        if (loading.pixels.valid() && !picture.plain) {
            Pixels pixels = loading.pixels.get();
            picture.extent = pixels.size;
            picture.plain = std::make_unique<Picture::Copy>(pixels);
        }
    } catch (const std::exception& error) {
        picture.fail(error.what());
    }
    if (loading.done) guarded("a loaded picture", [&] { loading.done(!picture.isStandIn()); });
}

bool isPicture(const std::string& bytes) {
    try {
        readPhoto(bytes, false);
        return true;
    } catch (const std::exception&) {
        return false;
    }
}
