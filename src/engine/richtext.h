// One text of coloured pieces, links and pictures.
#pragma once
#include "engine/glyphs.h"
#include "engine/node.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class RichText : public Node {
public:
    // Lines break at the width; with 0 only at line feeds.
    explicit RichText(float width = 0, float fontSize = 20);

    void addText(std::string_view text, Color color = WHITE);
    void addLink(std::string_view text, Color color, std::function<void()> tapped);
    Node& addPicture(std::unique_ptr<Node> picture);  // any node; takes its room in the line
    void clear();

    void setWidth(float width);
    void setSize(Size size) override { setWidth(size.width); }  // the height follows the text
    const TextStyle& style() const { return look; }
    void setStyle(const TextStyle& style);
    void setAlign(Align align);

    std::string shownText() const override { return content; }
    void draw(Painter& painter, const Transform& at, Color shade) override;

protected:
    Size measured() const override;

private:
    struct Link {
        size_t start, end;
        std::function<void()> tapped;
    };
    struct Picture {
        size_t start;
        Node* node;
    };
    const Link* linkAt(Vec2 window) const;
    void change();
    float inset() const;  // of the lines

    std::string content;
    std::vector<GlyphRun::Ink> inks;
    std::vector<Link> links;
    std::vector<Picture> pictures;
    TextStyle look;
    float width;
    Align align = Align::Left;
    mutable Paragraph paragraph;
    mutable bool stale = true;
    mutable GlyphRun glyphs;
};
