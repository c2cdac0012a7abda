/*
 * Gathers text, links and pictures in one string and notes by byte offset where each piece begins.
 * A change marks the layout as stale; measured() breaks the lines afresh when it is next asked,
 * then puts the picture nodes into their gaps. Touches go the other way: linkAt() takes a point of
 * the window into the paragraph, whose y runs downward while the node's runs upward.
 */
#include "engine/richtext.h"

#include "engine/script.h"

static constexpr float REACH = 20;  // a finger finds a link from this far

RichText::RichText(float width, float fontSize) : look{fontSize}, width(width) {}

void RichText::change() {
    stale = true;
    resized();
}

void RichText::addText(std::string_view text, Color color) {
    inks.push_back({content.size(), color});
    content += inOrder(withWideSigns(showable(text)));
    change();
}

void RichText::addLink(std::string_view text, Color color, std::function<void()> tapped) {
    // One handler serves the links together, so it is set with the first. clear() stops it, and
    // the next first link sets it anew.
    if (links.empty()) {
        auto pressed = std::make_shared<const Link*>();
        onTouch({.pressed = [this, pressed](const Touch& touch) { return (*pressed = linkAt(touch.at)) != nullptr; },
            .released =
                [this, pressed](const Touch& touch) {
                    const Link* link = linkAt(touch.at);
                    if (!link || link != *pressed || touch.farthest > REACH) return;
                    auto follow = link->tapped;  // it may clear the text
                    follow();
                }});
    }
    size_t start = content.size();
    addText(text, color);
    // The end is read from content, not reckoned from the given text: addText() may have widened
    // signs or added direction marks.
    links.push_back({start, content.size(), std::move(tapped)});
}

Node& RichText::addPicture(std::unique_ptr<Node> picture) {
    picture->setAnchor({0.5f, 0.5f});
    pictures.push_back({content.size(), picture.get()});
    if (inks.empty()) inks.push_back({0, WHITE});
    content += Paragraph::OBJECT;
    change();
    return add(std::move(picture));
}

void RichText::clear() {
    for (auto& picture : pictures) picture.node->remove();
    if (!links.empty()) stopTouch();
    content.clear();
    inks.clear();
    links.clear();
    pictures.clear();
    change();
}

void RichText::setWidth(float w) {
    width = w;
    change();
}

void RichText::setStyle(const TextStyle& style) {
    look = style;
    change();
}

void RichText::setAlign(Align a) {
    align = a;
    change();
}

float RichText::inset() const {
    return (std::max(width, paragraph.size().width) - paragraph.size().width) * float(align) / 2;
}

Size RichText::measured() const {
    if (stale) {
        std::vector<Paragraph::Gap> gaps;
        for (auto& picture : pictures) {
            Rect box = picture.node->box();
            gaps.push_back({picture.start, {box.width, box.height}});
        }
        paragraph = Paragraph(content, look, width, align, Breaks::Words, gaps);
        glyphs.clear();
        stale = false;
        // Needs the finished paragraph: the gaps have their places only once the lines are broken.
        for (auto& picture : pictures) {
            Vec2 middle = paragraph.boxes(picture.start, picture.start + Paragraph::OBJECT.size())[0].center();
            picture.node->setPosition(inset() + middle.x, paragraph.size().height - middle.y);
        }
    }
    return {std::max(width, paragraph.size().width), paragraph.size().height};
}

const RichText::Link* RichText::linkAt(Vec2 window) const {
    Size box = size();
    Vec2 at = toLocal(window);
    at = {at.x - inset(), box.height - at.y};
    const Link* nearest = nullptr;
    float reach = REACH;
    for (auto& link : links) {
        for (Rect& part : paragraph.boxes(link.start, link.end)) {
            // The nearest point of the box, so a finger within it is 0 away. Of two links 12 and 5
            // away the second wins.
            Vec2 inside{std::clamp(at.x, part.x, part.x + part.width), std::clamp(at.y, part.y, part.y + part.height)};
            float away = (at - inside).length();
            if (away < reach) nearest = &link, reach = away;
        }
    }
    return nearest;
}

void RichText::draw(Painter& painter, const Transform& at, Color shade) {
    if (!inks.empty()) glyphs.draw(painter, at, {inset(), size().height}, paragraph, inks, shade, gray());
}
