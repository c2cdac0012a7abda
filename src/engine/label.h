// Texts on the screen, and their measures.
#pragma once
#include "engine/glyphs.h"
#include "engine/node.h"

#include <string>
#include <string_view>

enum class Level : uint8_t { Top, Center, Bottom };

class Text : public Node {
public:
    // What a text does that is too long for its box: runs over, ends in "…", gets smaller. So that no word is torn, all
    // get a little smaller.
    enum class Fit : uint8_t { Free, Cut, Shrink };

    explicit Text(std::string text = {}, float fontSize = 20, Color color = WHITE);

    const std::string& text() const { return content; }
    void setText(std::string text);
    const TextStyle& style() const { return look; }
    void setStyle(const TextStyle& style);
    void setFontSize(float size);
    Color color() const { return ink; }
    void setColor(Color color);
    void setOutline(float width, Color color = BLACK);
    void setShadow(Vec2 offset, Color color = BLACK);

    // Lines break at the width given. A side of 0 follows the text; with no height given, Cut and Shrink keep to one
    // line.
    void setSize(Size size) override;
    void setFit(Fit fit);
    void setAlign(Align across, Level upright = Level::Center);
    Size textSize() const;     // of the letters alone
    float fittedSize() const;  // of the font

    std::string shownText() const override { return content; }
    void draw(Painter& painter, const Transform& at, Color shade) override;

protected:
    Size measured() const override;

private:
    void change();
    Paragraph fitted(TextStyle& style) const;

    std::string content;
    TextStyle look;
    Color ink;
    Size given;
    Fit fit = Fit::Free;
    Align across = Align::Left;
    Level upright = Level::Center;
    TextEffects effects;
    mutable Paragraph paragraph;
    mutable float fontSize = 0;
    mutable bool stale = true;
    mutable GlyphRun glyphs;
};

void evenOut(const std::vector<Text*>& captions);  // those side by side are as small as the smallest has to be

Size measureText(std::string_view text, const TextStyle& style = {}, float width = 0);  // broken at the width
// The text if it fits the width, else as much of its start as fits with the ending.
std::string cutText(std::string_view text, float width, const TextStyle& style = {}, std::string_view ending = "...");
// With a line feed wherever it grows wider, be it inside a word.
std::string wrapText(std::string_view text, float width, const TextStyle& style = {});
