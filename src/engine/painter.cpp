#include "engine/painter.h"

#include "engine/atlas.h"
#include "engine/log.h"

#include <SDL.h>
#include <cairo.h>
#include <stdexcept>

static SDL_Renderer* activeRenderer = nullptr;
static Canvas* activeCanvas = nullptr;
static int canvasNumber = 0;
static std::vector<std::function<void()>> closing;

Texture::Texture(int width, int height, bool shared)
    : width(width),
      height(height),
      shared(shared),
      handle(SDL_CreateTexture(activeRenderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height)),
      canvas(canvasNumber) {
    if (!handle) throw std::runtime_error(fmt::format("no texture of {} x {}: {}", width, height, SDL_GetError()));
    SDL_SetTextureBlendMode(handle, SDL_BLENDMODE_BLEND);
}

Texture::~Texture() {
    if (canvas == canvasNumber) SDL_DestroyTexture(handle);
}

void Texture::update(int x, int y, int w, int h, const uint32_t* pixels) {
    SDL_Rect area{x, y, w, h};
    SDL_UpdateTexture(handle, &area, pixels, w * 4);
}

void Painter::use(const Texture& next, Blend mode) {
    if (&next == texture && mode == blend) return;
    flush();
    texture = &next;
    blend = mode;
}

Vec2 Painter::useWhite(Blend mode) {
    use(texture && texture->shared ? *texture : Patch::first(), mode);
    return texture->white();
}

void Painter::flush() {
    if (vertices.empty()) return;
    static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) && offsetof(Vertex, u) == offsetof(SDL_Vertex, tex_coord));
    size_t count = vertices.size() / 4 * 6;
    for (int next = int(indices.size() / 6 * 4); indices.size() < count; next += 4)
        indices.insert(indices.end(), {next, next + 1, next + 2, next, next + 2, next + 3});
    SDL_SetTextureBlendMode(texture->handle, blend == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
    SDL_RenderGeometry(renderer, texture->handle, reinterpret_cast<const SDL_Vertex*>(vertices.data()),
                       int(vertices.size()), indices.data(), int(count));
    ++drawCalls;
    quads += int(vertices.size() / 4);
    vertices.clear();
}

void Painter::quad(const Texture& from, const Transform& at, const Rect& box, const Rect& uv, Color color, Blend mode) {
    if (!clip.touches(at.box(box))) return;
    use(from, mode);
    Vec2 low = at * Vec2{box.x, box.y};
    float rightX = at.a * box.width, rightY = at.b * box.width, upX = at.c * box.height, upY = at.d * box.height;
    float u = uv.x + uv.width, v = uv.y + uv.height;
    vertices.insert(vertices.end(), {{low.x + upX, low.y + upY, color, uv.x, uv.y},
                                     {low.x + rightX + upX, low.y + rightY + upY, color, u, uv.y},
                                     {low.x + rightX, low.y + rightY, color, u, v},
                                     {low.x, low.y, color, uv.x, v}});
}

void Painter::fill(const Transform& at, const Rect& box, Color color) {
    if (color.a == 0 || !clip.touches(at.box(box))) return;
    Vec2 white = useWhite(Blend::Normal);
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

static void setClip(SDL_Renderer* renderer, const Rect& clip) {
    SDL_Rect pixels{int(std::floor(clip.x)), int(std::floor(clip.y)), int(std::ceil(clip.width)),
                    int(std::ceil(clip.height))};
    SDL_RenderSetClipRect(renderer, &pixels);
}

void Painter::pushClip(const Rect& window) {
    flush();
    clips.push_back(clip);
    clip = clip.common(window);
    setClip(renderer, clip);
}

void Painter::popClip() {
    flush();
    clip = clips.back();
    clips.pop_back();
    setClip(renderer, clip);
}

struct Canvas::Frame {
    SDL_Window* window = nullptr;
    SDL_Surface* surface = nullptr;  // without a window
    SDL_Renderer* renderer = nullptr;
    int width = 0, height = 0;
};

Canvas::Canvas(int width, int height, bool window) : frame(std::make_unique<Frame>()) {
    if (!window) SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
    if (const std::string_view driver = SDL_GetCurrentVideoDriver();
        window && (driver == "dummy" || driver == "offscreen"))
        log("There is no display, so the game runs unseen. Start it on a desktop or set DISPLAY; a script plays it "
            "without: --headless --drive FILE");
    if (window) {
        frame->window = SDL_CreateWindow("", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                         SDL_WINDOW_ALLOW_HIGHDPI);
        frame->renderer = SDL_CreateRenderer(frame->window, -1, SDL_RENDERER_PRESENTVSYNC);
        SDL_GetRendererOutputSize(frame->renderer, &width, &height);
    } else {
        frame->surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
        frame->renderer = SDL_CreateSoftwareRenderer(frame->surface);
    }
    if (!frame->renderer) throw std::runtime_error(SDL_GetError());
    frame->width = width;
    frame->height = height;
    painter.renderer = activeRenderer = frame->renderer;
    activeCanvas = this;
    setDesign({float(width), float(height)}, true);
}

Canvas::~Canvas() {
    for (auto& f : std::exchange(closing, {})) f();
    ++canvasNumber;
    SDL_DestroyRenderer(frame->renderer);
    if (frame->window) SDL_DestroyWindow(frame->window);
    if (frame->surface) SDL_FreeSurface(frame->surface);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    activeRenderer = nullptr;
    activeCanvas = nullptr;
}

Canvas& Canvas::current() { return *activeCanvas; }

void Canvas::onClose(std::function<void()> f) { closing.push_back(std::move(f)); }

void Canvas::setDesign(Size design, bool fixedWidth) {
    auto width = float(frame->width), height = float(frame->height);
    float scale = width / design.width;
    if (fixedWidth) design.height = height / scale;
    else scale = std::min(scale, height / design.height);
    designSize = design;
    toPixels = {scale, 0, 0, -scale, (width - design.width * scale) / 2, (height + design.height * scale) / 2};
}

Painter& Canvas::begin() {
    painter.drawCalls = painter.quads = 0;
    painter.texture = nullptr;
    painter.clip = toPixels.box({0, 0, designSize.width, designSize.height});
    SDL_RenderSetClipRect(frame->renderer, nullptr);
    SDL_SetRenderDrawColor(frame->renderer, 0, 0, 0, 255);
    SDL_RenderClear(frame->renderer);
    setClip(frame->renderer, painter.clip);
    return painter;
}

void Canvas::present() {
    painter.flush();
    SDL_RenderFlush(frame->renderer);
    if (frame->window) SDL_RenderPresent(frame->renderer);
}

bool Canvas::save(const std::string& png) {
    cairo_surface_t* image = cairo_image_surface_create(CAIRO_FORMAT_RGB24, frame->width, frame->height);
    SDL_RenderReadPixels(frame->renderer, nullptr, SDL_PIXELFORMAT_ARGB8888, cairo_image_surface_get_data(image),
                         cairo_image_surface_get_stride(image));
    cairo_surface_mark_dirty(image);
    bool saved = cairo_surface_write_to_png(image, png.c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(image);
    if (!saved) log("{} can't be written", png);
    return saved;
}
