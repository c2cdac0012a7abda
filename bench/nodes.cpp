#include "bench/bench.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/painter.h"

#include <SDL.h>

constexpr int COUNT = 10'000;
constexpr float SIDE = 24;

static Vec2 placeAt(int i, int step) { return {float((i * 61 + step) % 640), float((i * 97 + step * 2) % 960)}; }

// Sprites that all move each frame, as nodes and as a bare loop over SDL that draws the same quads.
static double moving() {
    Canvas canvas(640, 960);
    std::vector<Image*> sprites;
    for (int i = 0; i < COUNT; ++i) {
        sprites.push_back(&director().overlay().add<Image>("particle/star.png"));
        sprites.back()->setSize({SIDE, SIDE});
    }
    int step = 0;
    auto nodes = [&] {
        ++step;
        for (int i = 0; i < COUNT; ++i) sprites[size_t(i)]->setPosition(placeAt(i, step));
        director().draw(canvas.begin(), canvas.view());
        canvas.present();
    };

    Picture::Look look = sprites[0]->picture()->look();
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 640, 960, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    int size = look.texture.width;
    SDL_Texture* texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, size, size);
    std::vector<uint32_t> pixels(size_t(size) * size_t(size), 0x80FFCC00);
    SDL_UpdateTexture(texture, nullptr, pixels.data(), size * 4);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    std::vector<SDL_Vertex> vertices(COUNT * 4);
    std::vector<int> indices;
    for (int i = 0; i < COUNT * 4; i += 4) indices.insert(indices.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
    auto plain = [&] {
        ++step;
        SDL_RenderClear(renderer);
        float u = look.uv.x + look.uv.width, v = look.uv.y + look.uv.height;
        for (int i = 0; i < COUNT; ++i) {
            Vec2 at = placeAt(i, step) - Vec2{SIDE / 2, SIDE / 2};
            SDL_Vertex* corner = &vertices[size_t(i) * 4];
            corner[0] = {{at.x, at.y}, {255, 255, 255, 255}, {look.uv.x, look.uv.y}};
            corner[1] = {{at.x + SIDE, at.y}, {255, 255, 255, 255}, {u, look.uv.y}};
            corner[2] = {{at.x + SIDE, at.y + SIDE}, {255, 255, 255, 255}, {u, v}};
            corner[3] = {{at.x, at.y + SIDE}, {255, 255, 255, 255}, {look.uv.x, v}};
        }
        SDL_RenderGeometry(renderer, texture, vertices.data(), int(vertices.size()), indices.data(),
                           int(indices.size()));
        SDL_RenderFlush(renderer);
    };
    double result = ratio(nodes, plain);
    SDL_DestroyRenderer(renderer);
    SDL_FreeSurface(surface);
    director().clear();
    return result;
}

// The same sprites, all outside the window, to those inside.
static double outside() {
    Canvas canvas(640, 960);
    Node& near = director().overlay().add<Node>();
    Node& far = director().overlay().add<Node>();
    for (int i = 0; i < COUNT; ++i)
        for (Node* group : {&near, &far}) {
            auto& sprite = group->add<Image>("particle/star.png");
            sprite.setSize({SIDE, SIDE});
            sprite.setPosition(placeAt(i, 0) + Vec2{group == &far ? 2000.f : 0, 0});
        }
    auto draw = [&](Node& shown, Node& hidden) {
        shown.setVisible(true), hidden.setVisible(false);
        director().draw(canvas.begin(), canvas.view());
        canvas.present();
    };
    double result = ratio([&] { draw(far, near); }, [&] { draw(near, far); });
    director().clear();
    return result;
}

static Measure sprites("10,000 moving sprites as nodes / a plain SDL loop", 1.2, moving);
static Measure unseen("10,000 sprites outside the window / inside", 0.05, outside);
