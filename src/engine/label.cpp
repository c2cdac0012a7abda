/*
 * Lays out, fits and draws texts, and offers functions that measure, cut or wrap a string without
 * a node. Text works lazily: setters that affect the layout mark it stale, and the next measuring
 * lays the paragraph anew and notes the font size that was really used. Setters that affect only
 * the look drop the glyphs and keep the paragraph.
 */
#include "engine/label.h"

#include "engine/image.h"
#include "engine/place.h"
#include "engine/script.h"

#include <utf8.h>

Text::Text(std::string text, float fontSize, Color color) : content(std::move(text)), look{fontSize}, ink(color) {}

void Text::change() {
    stale = true;
    resized();
}

void Text::setText(std::string text) {
    // An unchanged text costs nothing, so it may be set again and again.
    if (text == content) return;
    content = std::move(text);
    change();
}

void Text::setStyle(const TextStyle& style) {
    look = style;
    change();
}

void Text::setFontSize(float size) {
    look.size = size;
    change();
}

void Text::setColor(Color color) {
    if (color == ink) return;
    // Colour moves no letter, so the paragraph stays valid; the same goes for outline and shadow.
    ink = color;
    glyphs.clear();
}

void Text::setOutline(float width, Color color) {
    effects.outline = width, effects.outlineColor = color;
    glyphs.clear();
}

void Text::setShadow(Vec2 offset, Color color) {
    effects.shadow = offset, effects.shadowColor = color;
    glyphs.clear();
}

void Text::setSize(Size size) {
    given = size;
    change();
}

void Text::setFit(Fit how) {
    fit = how;
    change();
}

void Text::setAlign(Align a, Level u) {
    across = a, upright = u;
    change();
}

// Chinese and Thai may break anywhere, alphabets only between words, which keep the comma after them.
static bool splitsWord(const std::string& text, const Paragraph& lines) {
    // Above ASCII, letters are those below 0x900, such as accented Latin, Greek, Cyrillic and
    // Arabic. Thai and Chinese lie higher and don't count.
    auto isLetter = [](uint32_t letter) { return letter < 128 ? std::isalnum(int(letter)) : letter < 0x900; };
    for (size_t i = 1; i < lines.lineCount(); ++i) {
        auto at = text.begin() + long(lines.lineStart(i));
        // A last line may be empty and start at the end, where there is no letter to look at.
        if (at == text.end()) continue;
        // The order matters: prior() moves the iterator back, so the next letter has to be read
        // before it.
        const uint32_t next = utf8::unchecked::peek_next(at), before = utf8::unchecked::prior(at);
        if ((isLetter(next) || next == ',') && (isLetter(before) || before == '.')) return true;  // "Lv." and "16"
    }
    return false;
}

// Works on a style that the caller passes in and leaves in it the size that was settled on.
Paragraph Text::fitted(TextStyle& style) const {
    std::string shown = withWholeShares(inOrder(withWideSigns(showable(content))));
    const bool limited = fit != Fit::Free && given.width > 0, oneLine = limited && given.height == 0;
    if (oneLine) std::replace(shown.begin(), shown.end(), '\n', ' ');
    // Lays out with the style and the string as they are at the moment of the call, so it is
    // called again after either changes.
    auto lay = [&] { return Paragraph(shown, style, oneLine ? 0 : given.width, across); };
    Paragraph whole = lay();
    auto fits = [&] {
        // The 0.1 forgives rounding.
        return whole.size().width <= given.width + 0.1f && (oneLine || whole.size().height <= given.height + 0.1f);
    };
    if (!limited) {
        // Shrinks by 5% a step until no word is torn. From 20 it goes 19, 18.05 and so on down to
        // 13.97, the first size not above 70%. If a word is torn even then, the full size returns
        // and the word breaks.
        for (; splitsWord(shown, whole) && style.size > look.size * 0.7f; whole = lay()) style.size *= 0.95f;
        if (!splitsWord(shown, whole)) return whole;
        style = look;
        return lay();
    }
    if (fits() && (fit != Fit::Shrink || !splitsWord(shown, whole))) return whole;
    if (fit == Fit::Shrink) {
        // The first round refuses torn words, the second accepts them; both start at full size and
        // try sizes above half of it. From 20 the last one tried is 10.27.
        for (bool maySplit : {false, true})
            for (style.size = look.size; style.size > look.size / 2; style.size *= 0.95f) {
                whole = lay();
                if (fits() && (maySplit || !splitsWord(shown, whole))) return whole;
            }
        // The loop has made the size smaller once more, so the paragraph must catch up before its
        // lines are counted.
        whole = lay();
    }
    size_t last = 0;
    if (!oneLine) {
        // At least one line is kept. With a height of 50 and lines of 24, two fit, and the cut
        // falls in the second.
        auto room = size_t(std::max(1.f, (given.height + 0.1f) / measureText(" ", style).height));
        last = whole.lineStart(std::min(room, whole.lineCount()) - 1);
        // The rest has to become a single line for cutText to measure it.
        std::replace(shown.begin() + long(last), shown.end(), '\n', ' ');
    }
    shown.replace(last, std::string::npos, cutText(std::string_view(shown).substr(last), given.width, style, "…"));
    return lay();
}

Size Text::measured() const {
    if (stale) {
        TextStyle style = look;
        // Only the copy shrinks; look keeps the size asked for, so a shorter text can grow again.
        paragraph = fitted(style);
        fontSize = style.size;
        glyphs.clear();
        stale = false;
    }
    Size letters = paragraph.size();
    return {given.width > 0 ? given.width : letters.width, given.height > 0 ? given.height : letters.height};
}

Size Text::textSize() const {
    // Called for its effect: it refreshes a stale paragraph.
    measured();
    return paragraph.size();
}

float Text::fittedSize() const {
    measured();
    return fontSize;
}

void evenOut(const std::vector<Text*>& captions) {
    if (captions.empty()) return;
    const float size = (*std::ranges::min_element(captions, {}, &Text::fittedSize))->fittedSize();
    // This overwrites the size asked for, so the captions don't grow back by themselves when their
    // texts get shorter.
    for (Text* caption : captions) caption->setFontSize(size);
}

// What a picture in a row tells stays beside it.
static bool followsPicture(const Text& text) {
    if (!dynamic_cast<Row*>(text.parent())) return false;
    auto& row = text.parent()->children();
    const auto at = std::ranges::find(row, &text, [](auto& child) -> const Node* { return child.get(); });
    // The first child has nothing before it, so that is tested before std::prev.
    return at != row.begin() && dynamic_cast<Image*>(std::prev(at)->get());
}

void Text::draw(Painter& painter, const Transform& at, Color shade) {
    Size box = size(), letters = paragraph.size();
    // One line of Arabic begins at the right of its box, too.
    const bool isTurned = across == Align::Left && readsFromRight(content) && !followsPicture(*this);
    const Align begin = isTurned ? Align::Right : across;
    // The y is that of the upper edge, counted from below. With a box of 60 and letters of 20 it
    // is 60 for Top, 40 for Center and 20 for Bottom.
    Vec2 topLeft{(box.width - letters.width) * float(begin) / 2,
        box.height - (box.height - letters.height) * float(upright) / 2};
    glyphs.draw(painter, at, topLeft, paragraph, {{0, ink}}, shade, gray(), effects);
}

Size measureText(std::string_view text, const TextStyle& style, float width) {
    return Paragraph(showable(text), style, width).size();
}

std::string cutText(std::string_view text, float width, const TextStyle& style, std::string_view ending) {
    std::string shown = showable(text), tried;
    // Cutting only at these offsets never tears a UTF-8 sequence.
    std::vector<size_t> starts;  // of the letters, and the end
    for (auto at = shown.begin(); at != shown.end(); utf8::unchecked::next(at))
        starts.push_back(size_t(at - shown.begin()));
    starts.push_back(shown.size());
    auto fits = [&](size_t letters) {
        tried.assign(shown, 0, starts[letters]).append(ending);
        return Paragraph(tried, style).size().width <= width;
    };
    // A long text is never measured whole: what fits is short.
    size_t count = starts.size() - 1, most = 32, least = 0;
    while (most < count && fits(most)) least = most, most *= 2;
    // The steps double from 32, so a short text gets here at once and is measured whole, without
    // the ending. For a long one of which 40 letters fit, 32 passes and 64 fails, and halving
    // between them finds 40.
    if (most >= count) {
        if (Paragraph(shown, style).size().width <= width) return shown;
        most = count;
    }
    while (least + 1 < most) (fits((least + most) / 2) ? least : most) = (least + most) / 2;
    // If not even one letter fits, only the ending is left, whatever its width.
    return shown.substr(0, starts[least]).append(ending);
}

std::string wrapText(std::string_view text, float width, const TextStyle& style) {
    std::string shown = showable(text), wrapped;
    Paragraph lines(shown, style, width, Align::Left, Breaks::Letters);
    for (size_t i = 0, from = 0; i < lines.lineCount(); ++i) {
        size_t to = i + 1 < lines.lineCount() ? lines.lineStart(i + 1) : shown.size();
        wrapped.append(shown, from, to - from);
        // A line that already ends in a line feed gets no second one, and the last line gets none.
        // "abcdef" at three letters a line becomes "abc", a line feed and "def".
        if (to < shown.size() && wrapped.back() != '\n') wrapped += '\n';
        from = to;
    }
    return wrapped;
}
