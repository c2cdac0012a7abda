/*
 * Collects quads as vertices while texture, blend and clip stay the same, and flushes them when
 * one of these changes. With a renderer a flush adds a batch to the frame being built; without one
 * it rasters into the pixel array at once. Canvas sets this up: begin resets the frame, drawing
 * follows, and present flushes the rest and shows the frame if it differs from the last one shown.
 * A texture takes its form from the canvas alive when it is made, as an SDL handle or as plain
 * pixels.
 */
#include "engine/painter.h"

#include "engine/atlas.h"
#include "engine/log.h"
#include "engine/raster.h"

#include <SDL.h>
#include <cairo.h>
#include <cstring>
#include <stdexcept>

// Null also while a canvas without a window lives; textures made then keep their pixels in memory.
static SDL_Renderer* activeRenderer = nullptr;
static Canvas* activeCanvas = nullptr;
// Goes up when a canvas closes. A texture remembers the number it was made under, and its
// destructor leaves the handle alone if that has passed, because destroying the renderer has freed
// it already.
static int canvasNumber = 0;
// Takes part in comparing frames: an update in place changes the picture but neither vertices nor
// batches.
static int textureChanges = 0;
static std::vector<std::function<void()>> closing;

Texture::Texture(int width, int height, bool shared, Bare)
    : width(width),
      height(height),
      shared(shared),
      handle(activeRenderer
                 ? SDL_CreateTexture(activeRenderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height)
                 : nullptr),
      canvas(canvasNumber) {
    if (activeRenderer && !handle)
        throw std::runtime_error(fmt::format("no texture of {} x {}: {}", width, height, SDL_GetError()));
}

Texture::Texture(int width, int height, bool shared) : Texture(width, height, shared, {}) {
    if (!handle) pixels.resize(size_t(width) * size_t(height));
}

Texture::Texture(int width, int height, std::vector<uint32_t> from) : Texture(width, height, false, {}) {
    if (handle) update(0, 0, width, height, from.data());
    else pixels = std::move(from);
}

Texture::~Texture() {
    if (handle && canvas == canvasNumber) SDL_DestroyTexture(handle);
}

void Texture::update(int x, int y, int w, int h, const uint32_t* from) {
    SDL_Rect area{x, y, w, h};
    ++textureChanges;
    if (handle) return void(SDL_UpdateTexture(handle, &area, from, w * 4));
    for (int row = 0; row < h; ++row) std::copy_n(from + row * w, w, pixels.begin() + (y + row) * width + x);
}

void Painter::use(const Texture& next, Blend mode) {
    if (&next == texture && mode == blend) return;
    flush();
    texture = &next;
    blend = mode;
}

Vec2 Painter::useWhite(Blend mode) {
    // Staying on a shared texture spares a flush when a fill comes between pictures of the same
    // texture and blend.
    use(texture && texture->shared ? *texture : Patch::first(), mode);
    return texture->white();
}

void Painter::flush() {
    if (vertices.empty()) return;
    ++drawCalls;
    quads += int(vertices.size() / 4);
    if (watch) watch(*texture, vertices, blend);
    // Counting and watch come first, so a frame that is only gone through still reports its draws.
    if (!fills) return vertices.clear();
    if (renderer) {
        now.vertices.insert(now.vertices.end(), vertices.begin(), vertices.end());
        // Only the end is kept; a batch begins where the one before it ended.
        now.batches.push_back({texture, blend, clip, now.vertices.size()});
    } else {
        for (size_t i = 0; i < vertices.size(); i += 4) rasterQuad(pixels, width, clip, *texture, &vertices[i], blend);
    }
    vertices.clear();
}

bool Painter::Batch::operator==(const Batch& other) const {
    return std::tie(texture, blend, end, clip.x, clip.y, clip.width, clip.height) ==
           std::tie(
               other.texture, other.blend, other.end, other.clip.x, other.clip.y, other.clip.width, other.clip.height);
}

bool Painter::Drawn::operator==(const Drawn& other) const {
    // The sizes are compared first, which keeps memcmp within both arrays.
    return textures == other.textures && batches == other.batches && vertices.size() == other.vertices.size() &&
           std::memcmp(vertices.data(), other.vertices.data(), vertices.size() * sizeof(Vertex)) == 0;
}

void Painter::draw(const Drawn& frame) {
    SDL_RenderSetClipRect(renderer, nullptr);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
    // The cast to SDL_Vertex below relies on this equal layout.
    static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) && offsetof(Vertex, u) == offsetof(SDL_Vertex, tex_coord));
    size_t begin = 0;
    for (auto& [from, mode, clip, end] : frame.batches) {
        const size_t count = (end - begin) / 4 * 6;
        // The index list is kept between frames and only grows. A batch of 8 vertices needs 8 / 4
        // * 6 = 12 indices: 0 1 2 0 2 3, then 4 5 6 4 6 7. They count from the batch's own first
        // vertex, so all batches share the list.
        for (int next = int(indices.size() / 6 * 4); indices.size() < count; next += 4)
            indices.insert(indices.end(), {next, next + 1, next + 2, next, next + 2, next + 3});
        const SDL_Rect part{
            int(std::floor(clip.x)), int(std::floor(clip.y)), int(std::ceil(clip.width)), int(std::ceil(clip.height))};
        SDL_RenderSetClipRect(renderer, &part);
        SDL_SetTextureBlendMode(from->handle, mode == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
        SDL_RenderGeometry(renderer, from->handle, reinterpret_cast<const SDL_Vertex*>(&frame.vertices[begin]),
            int(end - begin), indices.data(), int(count));
        begin = end;
    }
}

void Painter::quad(const Texture& from, const Transform& at, const Rect& box, const Rect& uv, Color color, Blend mode) {
    if (!clip.touches(at.box(box))) return;
    // Without a graphics card, SDL reads beyond the texture of a large one that is turned.
    constexpr float LARGEST_TURNED = 1 << 17;  // pixels
    // The determinant gives the area in pixels. A turned box of 1024 x 512 at scale 1 covers
    // 524288, above the limit of 131072, and is split into quarters of exactly 131072, which pass.
    if (at.b != 0 && std::abs(at.a * at.d - at.b * at.c) * box.width * box.height > LARGEST_TURNED) {
        const Size half{box.width / 2, box.height / 2}, part{uv.width / 2, uv.height / 2};
        // Box y runs up while v runs down, so down = 0 pairs the upper half of the box with the
        // first half of the uv.
        for (float right : {0.f, 1.f})
            for (float down : {0.f, 1.f})
                quad(from, at, {box.x + right * half.width, box.y + (1 - down) * half.height, half.width, half.height},
                    {uv.x + right * part.width, uv.y + down * part.height, part.width, part.height}, color, mode);
        return;
    }
    use(from, mode);
    Vec2 low = at * Vec2{box.x, box.y};
    float rightX = at.a * box.width, rightY = at.b * box.width, upX = at.c * box.height, upY = at.d * box.height;
    float u = uv.x + uv.width, v = uv.y + uv.height;
    // The corners go round from the upper left by the right side to the lower left, as the indices
    // 0 1 2 0 2 3 expect.
    vertices.insert(vertices.end(),
        {{low.x + upX, low.y + upY, color, uv.x, uv.y}, {low.x + rightX + upX, low.y + rightY + upY, color, u, uv.y},
            {low.x + rightX, low.y + rightY, color, u, v}, {low.x, low.y, color, uv.x, v}});
}

void Painter::fill(const Transform& at, const Rect& box, Color color) {
    // Tested before useWhite, which might otherwise end a batch for a fill that nobody sees.
    if (color.a == 0 || !clip.touches(at.box(box))) return;
    Vec2 white = useWhite(Blend::Normal);
    // A uv without size makes all four corners sample the same white point, so the colour alone
    // shows.
    quad(*texture, at, box, {white.x, white.y, 0, 0}, color);
}

void Painter::corners(const Texture* from, const Vec2 (&at)[4], const Vec2 (&uv)[4], Color color, Blend mode) {
    Vec2 white;
    if (from) use(*from, mode);
    else white = useWhite(mode);
    for (int i = 0; i < 4; ++i) {
        Vec2 point = from ? uv[i] : white;
        vertices.push_back({at[i].x, at[i].y, color, point.x, point.y});
    }
}

void Painter::corners(const Texture& from, const Vertex (&at)[4], Blend mode) {
    use(from, mode);
    vertices.insert(vertices.end(), std::begin(at), std::end(at));
}

void Painter::pushClip(const Rect& window) {
    // What was gathered so far belongs to the old clip, and flush stamps its batch with the clip
    // in force.
    flush();
    clips.push_back(clip);
    clip = clip.common(window);
}

void Painter::popClip() {
    flush();
    // Needs a pushClip before it, as back() of an empty vector is undefined.
    clip = clips.back();
    clips.pop_back();
}

struct Canvas::Frame {
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    int width = 0, height = 0;
};

Canvas::Canvas(int width, int height, const char* title) : frame(std::make_unique<Frame>()) {
    // The driver hint has to be set before the video subsystem starts, which picks the driver.
    if (!title) SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
    if (const std::string_view driver = SDL_GetCurrentVideoDriver();
        title && (driver == "dummy" || driver == "offscreen"))
        log("There is no display, so the game runs unseen. Start it on a desktop or set DISPLAY; a script plays it "
            "without: --headless --drive FILE");
    if (title) {
        frame->window = SDL_CreateWindow(
            title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, SDL_WINDOW_ALLOW_HIGHDPI);
        frame->renderer = SDL_CreateRenderer(frame->window, -1, SDL_RENDERER_PRESENTVSYNC);
        SDL_GetRendererOutputSize(frame->renderer, &width, &height);
        if (!frame->renderer) throw std::runtime_error(SDL_GetError());
    } else {
        painter.pixels.resize(size_t(width) * size_t(height));
        painter.width = width;
    }
    // With a window these are the renderer's real pixels, which on a dense display can be more
    // than were asked for.
    frame->width = width;
    frame->height = height;
    painter.renderer = activeRenderer = frame->renderer;
    activeCanvas = this;
    setDesign({float(width), float(height)}, true);
}

Canvas::~Canvas() {
    // Runs while the renderer still lives and the number still matches, so textures released here
    // are destroyed properly. The exchange leaves the list empty for the next canvas.
    for (auto& f : std::exchange(closing, {})) f();
    ++canvasNumber;
    if (frame->renderer) SDL_DestroyRenderer(frame->renderer);
    if (frame->window) SDL_DestroyWindow(frame->window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    activeRenderer = nullptr;
    activeCanvas = nullptr;
}

// Needs a living canvas, as the pointer is null before the first and after the last.
Canvas& Canvas::current() { return *activeCanvas; }

void Canvas::onClose(std::function<void()> f) { closing.push_back(std::move(f)); }

void Canvas::setDesign(Size design, bool fixedWidth) {
    auto width = float(frame->width), height = float(frame->height);
    float scale = width / design.width;
    // For a window of 1920 x 1080 and a design of 960 x 640, fixed width gives scale 2 and a
    // design height of 540. Otherwise the scale is min(2, 1.6875), the picture is 1620 wide and a
    // bar of 150 stands on either side.
    if (fixedWidth) design.height = height / scale;
    else scale = std::min(scale, height / design.height);
    designSize = design;
    // The negative scale turns y over: design y runs up, window y down.
    toPixels = {scale, 0, 0, -scale, (width - design.width * scale) / 2, (height + design.height * scale) / 2};
}

Painter& Canvas::begin(bool fills) {
    painter.fills = isFilled = fills;
    painter.drawCalls = painter.quads = 0;
    // The texture of the previous frame may be gone, and useWhite would look into it.
    painter.texture = nullptr;
    painter.vertices.clear();  // of a frame that was given up
    painter.clip = toPixels.box({0, 0, designSize.width, designSize.height});
    painter.now.vertices.clear();
    painter.now.batches.clear();
    if (fills && !frame->renderer) std::ranges::fill(painter.pixels, 0xFF000000u);
    return painter;
}

// Leaves isFilled as it was, so that cover can begin the frame again with the filling first asked
// for.
void Canvas::discard() { painter.fills = false; }

void Canvas::present() {
    painter.flush();
    if (!frame->renderer) return;
    // Has to be set before the comparison below, which includes it.
    painter.now.textures = textureChanges;
    if (!isSpoilt && painter.now == painter.last) return void(++stillFor);
    painter.draw(painter.now);
    SDL_RenderPresent(frame->renderer);
    // The frame just shown becomes the one to compare with, and the older buffers are reused by
    // the next begin.
    std::swap(painter.now, painter.last);
    stillFor = 0;
    isSpoilt = false;
}

bool Canvas::isHidden() const {
    return frame->window && SDL_GetWindowFlags(frame->window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED);
}

bool Canvas::save(const std::string& png) {
    cairo_surface_t* image = cairo_image_surface_create(CAIRO_FORMAT_RGB24, frame->width, frame->height);
    unsigned char* rows = cairo_image_surface_get_data(image);
    const int stride = cairo_image_surface_get_stride(image);
    if (frame->renderer) SDL_RenderReadPixels(frame->renderer, nullptr, SDL_PIXELFORMAT_ARGB8888, rows, stride);
    else std::memcpy(rows, painter.pixels.data(), painter.pixels.size() * 4);  // both have rows without gaps
    // Cairo must be told that its pixels were written from outside.
    cairo_surface_mark_dirty(image);
    bool saved = cairo_surface_write_to_png(image, png.c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(image);
    if (!saved) log("{} can't be written", png);
    return saved;
}
