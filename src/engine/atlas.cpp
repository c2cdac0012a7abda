/*
 * Packs small pictures into shared square textures. A Patch asks the pages in turn for a place,
 * opens a new page if none has one, and gives the place back when it is destroyed or assigned to.
 * Each Page divides its height into shelves and remembers which stretches of them are taken. The
 * list of pages is shared by all patches, and a page lives on as long as the list or one of its
 * patches holds it.
 */
#include "engine/atlas.h"

#include <map>
#include <stdexcept>

// Places stand side by side on shelves as high as the first of them.
struct Patch::Page {
    static constexpr int SIDE = 2048;
    struct Shelf {
        int y, height;
        std::map<int, int> places = {};  // where each begins and ends

        // Walks the places from left to right, which the map keeps sorted by their beginning. With
        // 0–10 and 30–50 taken, a width of 15 gets 10 and a width of 25 gets 50.
        int gap(int width) const {  // the first that is wide enough, or -1
            int x = 0;
            for (auto [begin, end] : places) {
                if (begin - x >= width) return x;
                x = end;
            }
            return x + width <= SIDE ? x : -1;
        }
    };

    Page() : texture(SIDE, SIDE, true) {
        std::array<uint32_t, Texture::WHITE_CORNER * Texture::WHITE_CORNER> white;
        white.fill(0xFFFFFFFF);
        texture.update(0, 0, Texture::WHITE_CORNER, Texture::WHITE_CORNER, white.data());
    }
    bool reserve(int width, int height, int& x, int& y);
    void release(int x, int y);
    static std::vector<std::shared_ptr<Page>>& all();  // one at least

    Texture texture;
    std::vector<Shelf> shelves;
    // Where the next shelf begins. It starts below the white corner, so no place can cover that.
    int top = Texture::WHITE_CORNER;
};

std::vector<std::shared_ptr<Patch::Page>>& Patch::Page::all() {
    // The vector is never destroyed, so no texture is freed by the cleanup at program exit.
    // Closing the canvas empties it instead, and the next call begins again with a fresh page.
    static auto& pages = *new std::vector<std::shared_ptr<Page>>;
    if (pages.empty()) {
        pages.push_back(std::make_shared<Page>());
        Canvas::onClose([] { pages.clear(); });
    }
    return pages;
}

bool Patch::Page::reserve(int width, int height, int& x, int& y) {
    Shelf* best = nullptr;
    for (auto& shelf : shelves) {
        // Of the shelves that are high enough and have a gap, the lowest wins, which wastes the
        // least height.
        const bool isBetter = shelf.height >= height && (!best || shelf.height < best->height);
        if (isBetter && shelf.gap(width) >= 0) best = &shelf;
    }
    // For a height of 20 a shelf may be up to 29 high; from 30 on a new one is preferred. If the
    // page has no room for that, the wasteful shelf still serves.
    bool wasteful = best && best->height > height + height / 4 + 4;
    if (!best || wasteful) {
        // Rounded up to a multiple of 4, so 21 makes a shelf of 24 that slightly different heights
        // can share.
        int high = (height + 3) & ~3;
        if (top + high <= SIDE) {
            best = &shelves.emplace_back(Shelf{top, high});
            top += high;
        }
    }
    if (!best) return false;
    x = best->gap(width), y = best->y;
    best->places[x] = x + width;
    return true;
}

void Patch::Page::release(int x, int y) {
    // No two shelves begin at the same y, so it identifies the shelf. Both numbers must be those
    // that reserve gave out.
    std::ranges::find(shelves, y, &Shelf::y)->places.erase(x);
    // Only shelves at the end can return their height, because top is a single mark. An empty one
    // between others stays and is filled again at its old height.
    while (!shelves.empty() && shelves.back().places.empty()) {
        top = shelves.back().y;
        shelves.pop_back();
    }
}

// A border of one pixel keeps neighbours apart when a picture is scaled.
Patch::Patch(int width, int height) : width(width), height(height) {
    if (width < 1 || height < 1 || width > LARGEST || height > LARGEST)
        throw std::invalid_argument(fmt::format("no place of {} x {} on a shared texture", width, height));
    auto& pages = Page::all();
    for (auto& each : pages) {
        if (!each->reserve(width + 2, height + 2, x, y)) continue;
        page = each;
        break;
    }
    if (!page) {
        page = pages.emplace_back(std::make_shared<Page>());
        page->reserve(width + 2, height + 2, x, y);
    }
    constexpr float UNIT = 1.f / Page::SIDE;
    // x and y are the corner of the place with its border, so the picture itself begins one pixel
    // further in: a place at 100 starts at 101/2048.
    area = {float(x + 1) * UNIT, float(y + 1) * UNIT, float(width) * UNIT, float(height) * UNIT};
}

Patch::~Patch() { release(); }

// The place held so far has to be freed before it is overwritten. Afterwards the other's page is
// null, so its destructor frees nothing, though its numbers remain.
Patch& Patch::operator=(Patch&& other) noexcept {
    release();
    page = std::move(other.page);
    x = other.x, y = other.y, width = other.width, height = other.height, area = other.area;
    return *this;
}

void Patch::release() {
    if (page) page->release(x, y);
    page.reset();
}

void Patch::dropEmpty() {
    auto& pages = Page::all();
    // The first page stays even when empty, since first() and all() count on it. A page without
    // shelves has no patch left on it.
    pages.erase(
        std::remove_if(pages.begin() + 1, pages.end(), [](auto& each) { return each->shelves.empty(); }), pages.end());
}

const Texture& Patch::texture() const { return page->texture; }
const Texture& Patch::first() { return Page::all().front()->texture; }

void Patch::update(const uint32_t* pixels) {
    // The border repeats the edge, as at the edge of a texture.
    std::vector<uint32_t> framed;
    framed.reserve(size_t(width + 2) * size_t(height + 2));
    // Rows -1 and height are clamped to the first and last, and each row repeats its ends: a b c
    // is written as a a b c c. Corners are thereby filled too.
    for (int row = -1; row <= height; ++row) {
        const uint32_t* line = pixels + std::clamp(row, 0, height - 1) * width;
        framed.push_back(line[0]);
        framed.insert(framed.end(), line, line + width);
        framed.push_back(line[width - 1]);
    }
    page->texture.update(x, y, width + 2, height + 2, framed.data());
}
