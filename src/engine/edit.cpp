/*
 * Keeps an editable text as UTF-8, with a caret that is a byte offset into it. Input comes through
 * typed, composing and pressed, which change the text and mark the layout stale; layOut rebuilds
 * the paragraph when a draw, a tap or a key next needs it. Whether the box is open isn't stored
 * here: the director's typing target decides. Text still being composed by an input method is kept
 * apart from the content and is laid out at the caret.
 */
#include "engine/edit.h"

#include "engine/log.h"
#include "engine/painter.h"
#include "engine/script.h"
#include "engine/timer.h"

#include <SDL_clipboard.h>
#include <utf8.h>

Edit::Edit(Size size, float fontSize) : look{fontSize} {
    setSize(size);
    onTouch({.pressed = [this](const Touch& touch) { return covers(touch.at); },
        .released =
            [this](const Touch& touch) {
                if (touch.farthest < 10) tap(touch.at);
            }});
}

Edit::~Edit() {
    // Emptied before closing, so that a keyboardGone during the close finds no handler to call
    // while the box is being destroyed.
    ended = nullptr;
    close();
}

// A handler may put another in its own place.
static void tell(std::function<void()> handler) {
    // The handler came in as a copy, so replacing the member doesn't destroy the function that is
    // running.
    if (handler) guarded("an edit box", handler);
}

std::string Edit::text() const {
    // For "  ab \n" the first letter is at 2 and the last at 3, so two bytes from 2 are given.
    const size_t from = content.find_first_not_of(" \n");
    return from == content.npos ? "" : content.substr(from, content.find_last_not_of(" \n") + 1 - from);
}

void Edit::setText(std::string_view text) {
    std::string next = showable(text);
    // An equal text returns here and leaves the caret where it is; a new one puts it at the end.
    if (next == content) return;
    content = std::move(next);
    caret = content.size();
    stale = true;
}

void Edit::setPlaceholder(std::string_view text, Color color) {
    placeholder = showable(text);
    placeholderInk = color;
    stale = true;
}

void Edit::setColor(Color color) {
    ink = color;
    stale = true;
}

void Edit::setStyle(const TextStyle& style) {
    look = style;
    stale = true;
}

void Edit::setAlign(Align a) {
    align = a;
    stale = true;
}

void Edit::setLines(bool s) {
    several = s;
    stale = true;
}

void Edit::setSize(Size size) {
    Node::setSize(size);
    stale = true;
}

void Edit::open() {
    // A tap on an open box thus moves the caret without telling `began` again.
    if (isOpen()) return;
    director().setTyping(this, windowBox());
    caretMoved = runTime();
    tell(began);
}

void Edit::close() {
    if (isOpen()) director().setTyping(nullptr);
}

void Edit::keyboardGone() {
    composition.clear();
    stale = true;
    tell(ended);
}

void Edit::left() { close(); }

void Edit::typed(std::string_view text) {
    composition.clear();
    stale = true;
    std::string added = showable(text);
    if (!several) std::replace(added.begin(), added.end(), '\n', ' ');
    if (isNumeric) std::erase_if(added, [](char c) { return c < '0' || c > '9'; });
    // The limit counts code points, not bytes. With a limit of 5, "abc" held and "déf" typed, room
    // is 2: `end` passes "d" and the two bytes of "é", and "f" is cut. A content already over the
    // limit makes room negative, and nothing is added.
    if (limit > 0) {
        auto room = limit - utf8::unchecked::distance(content.begin(), content.end());
        auto end = added.begin();
        for (; room > 0 && end != added.end(); --room) utf8::unchecked::next(end);
        added.erase(end, added.end());
    }
    if (added.empty()) return;
    content.insert(caret, added);
    moveCaret(caret + added.size());
    tell(changed);
}

void Edit::composing(std::string_view text) {
    composition = showable(text);
    stale = true;
}

void Edit::moveCaret(size_t place) {
    // Clamped because a place may come from the placeholder's layout, while the content is empty
    // and allows just 0.
    caret = std::min(place, content.size());
    caretMoved = runTime();
}

void Edit::erase(size_t from, size_t to) {
    // Backspace at the start and Delete at the end get here with equal places, so `changed` isn't
    // told.
    if (from == to) return;
    content.erase(from, to - from);
    stale = true;
    moveCaret(from);
    tell(changed);
}

void Edit::pressed(Key key) {
    // step, caret and nearest read the paragraph, whose offsets fit the content only after a fresh
    // layout with no composition in it.
    layOut();
    if (!composition.empty()) return;  // the keys are the input method's
    auto upright = [&](float lines) {
        Rect from = paragraph.caret(caret);
        // Aims at the middle of the line wanted: with the caret's top at 26 and a height of 26, Up
        // looks at 13 and Down at 65.
        moveCaret(paragraph.nearest({from.x, from.y + from.height * (lines + 0.5f)}));
    };
    switch (key) {
        // When the content is empty the paragraph holds the placeholder, and step would walk
        // through that.
        case Key::Backspace: return erase(content.empty() ? 0 : paragraph.step(caret, false), caret);
        case Key::Delete: return erase(caret, content.empty() ? 0 : paragraph.step(caret, true));
        case Key::Left: return moveCaret(content.empty() ? 0 : paragraph.step(caret, false));
        case Key::Right: return moveCaret(content.empty() ? 0 : paragraph.step(caret, true));
        case Key::Up: return upright(-1);
        case Key::Down: return upright(1);
        case Key::Home: return moveCaret(0);
        case Key::End: return moveCaret(content.size());
        case Key::Paste: return typed(clipboard());
        case Key::Copy: return setClipboard(content);
        case Key::Enter:
            if (several) return typed("\n");
            tell(returned);
            close();
    }
}

void Edit::layOut() {
    if (!stale) return;
    stale = false;
    std::string shown = content;
    shown.insert(caret, composition);
    isPlaceholder = shown.empty();
    // Width 0 means no wrapping: a box of one line scrolls sideways instead.
    paragraph = Paragraph(isPlaceholder ? placeholder : shown, look, several ? size().width : 0, align);
    glyphs.clear();
}

// Where the text starts: as aligned while it fits, else so that the caret stays in sight.
Vec2 Edit::topLeft() {
    Size box = size(), letters = paragraph.size();
    Rect at = paragraph.caret(isOpen() ? caret + composition.size() : 0);
    auto along = [](float room, float length, float from, float to, float before, float aligned) {
        if (length <= room) return aligned;
        // Moves the old scroll just as far as the caret needs, then keeps the text's ends from
        // leaving a gap. Room 100, length 150, caret from 120 to 122, before 0: the inner clamp
        // gives -22, which lies within -50 to 0, so the caret shows at 98 to 100.
        return std::clamp(std::clamp(before, -from, std::max(room - to, -from)), room - length, 0.f);
    };
    const bool turns = align == Align::Left && readsFromRight(isPlaceholder ? placeholder : content);
    float slack = box.width - letters.width;
    scrolled.x = along(box.width, letters.width + CARET, at.x, at.x + CARET, scrolled.x,
        turns ? slack - CARET : slack * float(align) / 2);
    scrolled.y = along(box.height, letters.height, at.y, at.y + at.height, scrolled.y,
        several ? 0 : (box.height - letters.height) / 2);
    // The paragraph counts y down from its top, the node up from its bottom.
    return {scrolled.x, box.height - scrolled.y};
}

void Edit::tap(Vec2 window) {
    open();
    // A `began` handler may have closed the box again; and while something is composed the caret
    // has to stay, as the composition sits at it.
    if (!isOpen() || !composition.empty()) return;
    layOut();
    Vec2 at = toLocal(window), from = topLeft();
    moveCaret(paragraph.nearest({at.x - from.x, from.y - at.y}));
}

void Edit::draw(Painter& painter, const Transform& at, Color shade) {
    layOut();
    Vec2 from = topLeft();
    Size box = size(), letters = paragraph.size();
    bool cut = letters.width > box.width || letters.height > box.height;
    if (cut) painter.pushClip(at.box({0, 0, box.width, box.height}));
    glyphs.draw(painter, at, from, paragraph, {{0, isPlaceholder ? placeholderInk : ink}}, shade);
    if (isOpen()) {
        for (Rect& part : paragraph.boxes(caret, caret + composition.size()))
            painter.fill(at, {from.x + part.x, from.y - part.y - part.height, part.width, 1}, ink * shade);
        Rect bar = paragraph.caret(caret + composition.size());
        // Shown for the first half of each unit of time since the last move, so the caret is
        // visible right after it moves.
        if (std::fmod(runTime() - caretMoved, 1) < 0.5)
            painter.fill(at, {from.x + bar.x, from.y - bar.y - bar.height, CARET, bar.height}, ink * shade);
    }
    if (cut) painter.popClip();
}

std::string clipboard() {
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void setClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
