// A field to type in. What is behind it (frame, picture) is the screen's.
#pragma once
#include "engine/director.h"
#include "engine/glyphs.h"

#include <functional>
#include <string>
#include <string_view>

class Edit : public Node, public TypingTarget {
public:
    explicit Edit(Size size = {}, float fontSize = 20);
    ~Edit() override;

    // `changed` tells of what the player does, not of setText; `returned` comes before `ended`.
    std::function<void()> began, changed, ended, returned;

    std::string text() const;  // without the blanks around it
    void setText(std::string_view text);
    void setPlaceholder(std::string_view text, Color color = {150, 150, 150, 255});
    void setColor(Color color);
    void setStyle(const TextStyle& style);
    void setAlign(Align align);
    void setLimit(int characters) { limit = characters; }  // 0 for none
    void setNumeric(bool numeric) { isNumeric = numeric; }
    void setLines(bool several);  // Enter makes a new line

    void open();   // takes the keyboard
    void close();  // gives it back
    bool isOpen() const { return director().typing() == this; }

    void typed(std::string_view text) override;
    void composing(std::string_view text) override;
    void pressed(Key key) override;
    void keyboardGone() override;

    void left() override;
    void setSize(Size size) override;
    std::string shownText() const override { return content.empty() ? placeholder : content; }
    void draw(Painter& painter, const Transform& at, Color shade) override;

private:
    static constexpr float CARET = 2;  // its width

    void erase(size_t from, size_t to);
    void moveCaret(size_t place);
    void layOut();
    Vec2 topLeft();
    void tap(Vec2 window);

    std::string content, placeholder, composition;
    TextStyle look;
    Color ink = WHITE, placeholderInk;
    Align align = Align::Left;
    int limit = 0;
    bool isNumeric = false, several = false;
    size_t caret = 0;
    double caretMoved = 0;  // it blinks from then on
    Vec2 scrolled;

    Paragraph paragraph;
    bool stale = true, isPlaceholder = false;
    GlyphRun glyphs;
};

std::string clipboard();
void setClipboard(const std::string& text);
