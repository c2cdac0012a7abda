// Shapes texts of any script and draws their glyphs out of the atlas.
#pragma once
#include "engine/geometry.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Painter;
struct Glyph;

struct TextStyle {
    float size = 20;
    bool bold = false, title = false;  // titles have a font of their own
};

enum class Align : uint8_t { Left, Center, Right };
enum class Breaks : uint8_t { Words, Letters };

// What players and servers send, made fit to be shown: repaired, without control characters and without marks that
// would turn the words around it, no longer than a screen can bear.
std::string showable(std::string_view text);

// A showable text broken into lines. Places in it are counted in bytes; x and y from its top left, y down.
class Paragraph {
public:
    // Room left free where the text has an OBJECT.
    struct Gap {
        size_t start;
        Size size;
    };
    static constexpr std::string_view OBJECT = "\uFFFC";

    Paragraph() = default;
    Paragraph(std::string_view text, const TextStyle& style, float width = 0, Align align = Align::Left,
        Breaks breaks = Breaks::Words, const std::vector<Gap>& gaps = {});

    Size size() const { return extent; }
    size_t lineCount() const { return lines.size(); }
    size_t lineStart(size_t line) const { return lines[line].start; }

    std::vector<Rect> boxes(size_t start, size_t end) const;  // one a line
    Rect caret(size_t place) const;                           // without width
    size_t nearest(Vec2 point) const;                         // the place of the caret there
    size_t step(size_t place, bool forwards) const;           // over one letter with all its marks

private:
    friend class GlyphRun;
    struct Line {
        size_t start;
        float left, top, height, width;
    };
    size_t lineOf(size_t place) const;

    std::shared_ptr<struct _PangoLayout> layout;
    std::vector<Line> lines;
    Size extent;
    float scale = 1;
};

struct TextEffects {
    float outline = 0;
    Color outlineColor = BLACK;
    Vec2 shadow;  // how far it falls
    Color shadowColor = BLACK;
};

// The glyphs of a paragraph where they are drawn; kept until the text changes.
class GlyphRun {
public:
    struct Ink {  // of the text from there on
        size_t start;
        Color color;
    };
    void clear() { pieces.clear(); }
    void draw(Painter& painter, const Transform& at, Vec2 topLeft, const Paragraph& paragraph,
        const std::vector<Ink>& inks, Color shade, bool gray = false, const TextEffects& effects = {});

private:
    struct Piece {
        std::shared_ptr<const Glyph> glyph;
        Rect box;
        Color color;
    };
    void place(const Paragraph& paragraph, const std::vector<Ink>& inks, const TextEffects& effects);

    std::vector<Piece> pieces;
    float scale = 0, lastScale = 0;  // pixels a unit: of the pieces, of the last frame
};
