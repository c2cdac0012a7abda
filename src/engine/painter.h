// Draws textured quads in as few calls as their order allows.
#pragma once
#include "engine/geometry.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct SDL_Texture;
struct SDL_Renderer;

// Pixels as 0xAARRGGBB, alpha not multiplied in.
class Texture {
public:
    // A shared one has a white corner: fills use it and so go along with the pictures on it.
    Texture(int width, int height, bool shared = false);
    Texture(int width, int height, std::vector<uint32_t> pixels);
    ~Texture();
    Texture(const Texture&) = delete;

    void update(int x, int y, int width, int height, const uint32_t* pixels);

    static constexpr int WHITE_CORNER = 4;  // pixels a side
    Vec2 white() const { return {WHITE_CORNER / 2.f / float(width), WHITE_CORNER / 2.f / float(height)}; }

    const int width, height;
    const bool shared;
    SDL_Texture* const handle;     // none without a window:
    std::vector<uint32_t> pixels;  // then it is drawn from here

private:
    struct Bare {};
    Texture(int width, int height, bool shared, Bare);  // has no pixels yet
    const int canvas;                                   // a texture ends with its canvas
};

enum class Blend : uint8_t { Normal, Add };

struct Vertex {  // as SDL has it
    float x, y;
    Color color;
    float u, v;
};

class Painter {
public:
    // box in the local space of `at`; uv from 0 to 1, top left first.
    void quad(const Texture& texture, const Transform& at, const Rect& box, const Rect& uv, Color color,
        Blend blend = Blend::Normal);
    void fill(const Transform& at, const Rect& box, Color color);
    // Any four corners, of a plain colour without a texture: for bands cut at their ends and the like.
    void corners(
        const Texture* texture, const Vec2 (&at)[4], const Vec2 (&uv)[4], Color color, Blend blend = Blend::Normal);
    // The same with a colour for each corner; between them it changes softly.
    void corners(const Texture& texture, const Vertex (&at)[4], Blend blend = Blend::Normal);

    void pushClip(const Rect& window);  // in window pixels, cut with the clip in force
    void popClip();
    bool sees(const Rect& window) const { return clip.touches(window); }
    bool isNear(const Rect& window) const {  // half a screen away
        return Rect{clip.x - clip.width / 2, clip.y - clip.height / 2, clip.width * 2, clip.height * 2}.touches(window);
    }

    int drawCalls = 0, quads = 0;  // of this frame
    // Sees what is drawn, four corners a quad: measures draw the same again.
    std::function<void(const Texture& texture, const std::vector<Vertex>& corners, Blend blend)> watch;

private:
    friend class Canvas;
    struct Batch {
        const Texture* texture;
        Blend blend;
        Rect clip;
        size_t end;  // of its vertices
        bool operator==(const Batch& other) const;
    };
    struct Drawn {  // what a window shows
        std::vector<Vertex> vertices;
        std::vector<Batch> batches;
        int textures = 0;  // as often had they changed
        bool operator==(const Drawn& other) const;
    };
    void draw(const Drawn& frame);
    void use(const Texture& texture, Blend blend);
    Vec2 useWhite(Blend blend);  // gives the uv of a white texel
    void flush();

    SDL_Renderer* renderer = nullptr;
    const Texture* texture = nullptr;
    Blend blend = Blend::Normal;
    bool fills = true;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> pixels;  // of the canvas, without a window
    int width = 0;
    std::vector<int> indices;
    Drawn now, last;
    Rect clip;
    std::vector<Rect> clips;
};

// What is drawn on: a window, or memory alone. One lives at a time, before any texture.
class Canvas {
public:
    Canvas(int width, int height, const char* title = nullptr);  // of its window; null: it has none
    ~Canvas();

    // Window pixels of the design space: one scale, centred, bars where the sides don't fit.
    void setDesign(Size design, bool fixedWidth);
    Size design() const { return designSize; }
    const Transform& view() const { return toPixels; }  // design space to window pixels
    float scale() const { return toPixels.a; }

    Painter& begin(bool fills = true);  // without filling, a frame is only gone through
    void discard();                     // what is left of this frame needs no filling: it will be drawn anew
    void cover() { begin(isFilled); }   // what was drawn of it so far can't be seen
    void present();                     // a window that shows the same already is left alone
    void spoil() { stillFor = 0, isSpoilt = true; }  // it has lost its picture
    bool isHidden() const;
    int still() const { return stillFor; }  // frames that were the same
    bool save(const std::string& png);      // the frame drawn last

    static Canvas& current();
    static void onClose(std::function<void()> f);  // for what keeps textures: the next canvas has none of them

private:
    struct Frame;
    std::unique_ptr<Frame> frame;
    Painter painter;
    Size designSize;
    Transform toPixels;
    int stillFor = 0;
    bool isSpoilt = true, isFilled = true;
};
