// Textures shared by small pictures and glyphs, so that they are drawn together.
#pragma once
#include "engine/painter.h"

#include <cstdint>
#include <memory>

// A place on a shared texture, free again with its owner.
class Patch {
public:
    static constexpr int LARGEST = 512;  // pixels a side; what is larger wants a texture of its own

    Patch(int width, int height);
    ~Patch();
    Patch(Patch&& other) noexcept = default;
    Patch& operator=(Patch&& other) noexcept;

    void update(const uint32_t* pixels);  // the whole place, as Texture::update
    const Texture& texture() const;
    const Rect& uv() const { return area; }
    static const Texture& first();  // of the shared textures
    static void dropEmpty();        // between two frames: those that nothing stands on any more

private:
    struct Page;
    void release();

    std::shared_ptr<Page> page;
    int x = 0, y = 0, width, height;
    Rect area;
};
