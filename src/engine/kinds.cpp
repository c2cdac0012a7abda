/*
 * Builds, on first use, the table of node kinds that a layout may name, with the attributes that
 * each kind understands. An attribute is a reader: it parses its text once and hands back a
 * Setting that can then be made on many nodes. The set() templates turn a method or a function
 * into such a reader, and the type of its parameter chooses the read() overload. Each read()
 * returns null when it succeeds, or else the form it expected. Kinds point to their base, so a
 * lookup climbs from the special to the general.
 */
#include "engine/kinds.h"

#include "engine/bars.h"
#include "engine/button.h"
#include "engine/edit.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/listview.h"
#include "engine/mapview.h"
#include "engine/markup.h"
#include "engine/pageview.h"
#include "engine/particles.h"
#include "engine/richtext.h"
#include "engine/tableview.h"

namespace {
enum class Flip { None, X, Y, Both };
enum class Font { Plain, Title };

struct Outline {
    float width = 0;
    Color color = BLACK;
};

// Both sides are optional, so that a setter can tell what was left unsaid from what was asked for.
struct Alignment {
    std::optional<Align> across;
    std::optional<Level> upright;
};
}  // namespace

// The words stand in the order of the enumerators: "xy" is the fourth, as Flip::Both is.
template <>
constexpr const char* WORDS<Flip> = "no x y xy";
template <>
constexpr const char* WORDS<Font> = "plain title";
template <>
constexpr const char* WORDS<Align> = "left center right";
// Level::Center is written "middle", not "center", so that a word in an Alignment belongs to one
// list only.
template <>
constexpr const char* WORDS<Level> = "top middle bottom";
template <>
constexpr const char* WORDS<Text::Fit> = "free cut shrink";
template <>
constexpr const char* WORDS<Blend> = "normal add";
template <>
constexpr const char* WORDS<Bar::From> = "left right bottom top";
template <>
constexpr const char* WORDS<ScrollView::Direction> = "vertical horizontal both";

static const char* read(std::string_view text, Image::Edges& value) {
    auto& [left, right, top, bottom] = value;
    // sscanf needs the closing null that a string_view may lack, hence the copy.
    std::string all(text);
    int count = std::sscanf(all.c_str(), "%f %f %f %f", &left, &right, &top, &bottom);
    // A single number goes for all sides: "8" gives 8, 8, 8, 8. Two or three numbers are refused,
    // although the sides read so far are already overwritten.
    if (count == 1) right = top = bottom = left;
    return count == 1 || count == 4 ? nullptr : "one number, or four: left right top bottom";
}

static const char* read(std::string_view text, Outline& value) {
    // Without a space the gap is the end of the text. "2 red" is split into the width 2 and the
    // colour red; "2" alone leaves the colour as it was, black by default.
    size_t gap = std::min(text.find(' '), text.size());
    if (read(text.substr(0, gap), value.width)) return "a width, and a colour if it isn't black";
    return gap < text.size() ? read(text.substr(gap + 1), value.color) : nullptr;
}

// Takes the words in either order, and a later word for the same side wins. An empty text succeeds
// and leaves both sides unset.
static const char* read(std::string_view text, Alignment& value) {
    while (!text.empty()) {
        auto word = text.substr(0, text.find(' '));
        Align across;
        Level upright;
        if (!read(word, across)) value.across = across;
        else if (!read(word, upright)) value.upright = upright;
        else return "left, center or right, and top, middle or bottom";
        // Drops the word with the space behind it; the last word has none, so the count is held to
        // what is left. "left top" loses 5 characters, then 3.
        text.remove_prefix(std::min(word.size() + 1, text.size()));
    }
    return nullptr;
}

// An attribute that is passed to a method, or to a function with the node.
template <class T, class R, class V>
static Kind::Attribute set(R (T::*apply)(V)) {
    return [apply](std::string_view text, Kind::Setting& made) {
        // Without const and reference, the value is a copy of its own that outlives the text, even
        // where the method takes a const std::string&.
        std::remove_cvref_t<V> value{};
        const char* wrong = read(text, value);
        // The cast is unchecked: a setting may be made only on a node of type T or derived from
        // it. It is filled in even when the text was wrong, so callers must look at the result
        // first.
        made = [apply, value](Node& node) { (static_cast<T&>(node).*apply)(value); };
        return wrong;
    };
}
// For plain functions. Deduction doesn't turn a lambda into a function pointer by itself, which is
// why the lambdas in the tables below start with a plus.
template <class T, class V>
static Kind::Attribute set(void (*apply)(T&, V)) {
    return [apply](std::string_view text, Kind::Setting& made) {
        std::remove_cvref_t<V> value{};
        const char* wrong = read(text, value);
        made = [apply, value](Node& node) { apply(static_cast<T&>(node), value); };
        return wrong;
    };
}

static void setPictures(Button& button, const std::string& names) {
    // Up to three names, parted by single spaces. For "a b c" the gaps are at 1 and 3; for "a"
    // both are at the end, and the second and third name come out empty.
    auto second = std::min(names.find(' '), names.size()), third = std::min(names.find(' ', second + 1), names.size());
    auto part = [&](size_t from, size_t to) { return from < to ? names.substr(from, to - from) : std::string(); };
    button.setPictures(part(0, second), part(second + 1, third), part(third + 1, names.size()));
}

static void setBold(Text& text, bool bold) {
    // Changes one field of a copy, so that the size and the rest of the style survive.
    TextStyle style = text.style();
    style.bold = bold;
    text.setStyle(style);
}

static void setFont(Text& text, Font font) {
    TextStyle style = text.style();
    style.title = font == Font::Title;
    text.setStyle(style);
}

namespace {
// add() makes its nodes without arguments, so a type that needs some gets a wrapper with a default
// constructor.
struct Panel : Plain {
    Panel() : Plain({0, 0, 0, 0}) {}
};
struct Emitter : Particles {
    Emitter() : Particles(Style()) {}
};
}  // namespace

using Kinds = std::map<std::string_view, Kind>;
using Attributes = std::map<std::string_view, Kind::Attribute>;

template <class T>
static Kind& add(Kinds& all, std::string_view name, std::string_view base, Attributes its) {
    // The name is kept as a view, so it has to be a literal or live as long as the table.
    Kind& kind = all[name];
    // A map never moves its entries, so this pointer stays good while more kinds are added. at()
    // throws if the base isn't there yet. The base must be one in C++ too, because inherited
    // settings cast the node to it.
    kind.base = base.empty() ? nullptr : &all.at(base);
    kind.make = [] { return std::unique_ptr<Node>(std::make_unique<T>()); };
    kind.attributes = std::move(its);
    return kind;
}

static void addPictures(Kinds& all) {
    add<Node>(all, "Node", "",
        {{"tag", set(&Node::setTag)}, {"z", set(&Node::setZ)}, {"visible", set(&Node::setVisible)},
            {"opacity", set(&Node::setOpacity)}, {"tint", set(&Node::setTint)}, {"gray", set(&Node::setGray)},
            {"clips", set(&Node::setClips)}, {"rotation", set(&Node::setRotation)},
            {"scale", set(+[](Node& node, Vec2 scale) { node.setScale(scale.x, scale.y); })}});
    Kind& panel = add<Panel>(all, "Panel", "Node", {{"color", set(+[](Plain& it, Color color) { it.color = color; })}});
    panel.fills = true;
    add<Image>(all, "Image", "Node",
        {{"picture", set(+[](Image& image, const std::string& name) { image.setPicture(name); })},
            {"edges", set(&Image::setEdges)}, {"blend", set(&Image::setBlend)},
            {"flip", set(+[](Image& image, Flip flip) {
                 image.setFlip(flip == Flip::X || flip == Flip::Both, flip == Flip::Y || flip == Flip::Both);
             })}});
    // The effect is looked up when the attribute is read, not for every node; each node then gets
    // a copy of the finished style.
    Kind::Attribute effect = [](std::string_view name, Kind::Setting& made) -> const char* {
        made = [style = Particles(name).style](Node& node) { static_cast<Particles&>(node).style = style; };
        return nullptr;
    };
    add<Emitter>(all, "Particles", "Node", {{"effect", effect}});
}

static void addTexts(Kinds& all) {
    // The phrase is kept, and its text is asked for anew each time the setting is made on a node.
    Kind& text = add<Text>(all, "Text", "Node",
        {{"text", set(+[](Text& text, const Phrase& phrase) { text.setText(phrase.text()); })},
            {"fontSize", set(&Text::setFontSize)}, {"color", set(&Text::setColor)}, {"bold", set(setBold)},
            {"font", set(setFont)},
            {"outline", set(+[](Text& text, Outline line) { text.setOutline(line.width, line.color); })},
            {"shadow", set(+[](Text& text, Vec2 offset) { text.setShadow(offset); })}, {"fit", set(&Text::setFit)},
            {"align", set(+[](Text& text, Alignment align) {
                 // A side that isn't named goes to a default: "top" alone means left and top,
                 // "right" alone means right and middle.
                 text.setAlign(align.across.value_or(Align::Left), align.upright.value_or(Level::Center));
             })}});
    // This replaces the whole style, so all but the size go back to their defaults.
    Kind& rich = add<RichText>(all, "RichText", "Node",
        {{"fontSize", set(+[](RichText& text, float size) { text.setStyle({.size = size}); })},
            {"align", set(&RichText::setAlign)}});
    text.flows = rich.flows = true;
    add<Edit>(all, "Edit", "Node",
        {{"placeholder", set(+[](Edit& edit, const Phrase& phrase) { edit.setPlaceholder(phrase.text()); })},
            {"fontSize", set(+[](Edit& edit, float size) { edit.setStyle({.size = size}); })},
            {"color", set(&Edit::setColor)}, {"align", set(&Edit::setAlign)}, {"limit", set(&Edit::setLimit)},
            {"numeric", set(&Edit::setNumeric)}, {"lines", set(&Edit::setLines)}});
}

static void addControls(Kinds& all) {
    // Its own "picture" hides the one of Image, because find() looks here first; "edges", "blend"
    // and "flip" still come from Image.
    add<Button>(all, "Button", "Image",
        {{"picture", set(setPictures)},
            {"text", set(+[](Button& button, const Phrase& phrase) { button.setTitle(phrase.text()); })},
            {"fontSize", set(+[](Button& button, float size) { button.title().setFontSize(size); })},
            {"font", set(+[](Button& button, Font font) { setFont(button.title(), font); })},
            {"bold", set(+[](Button& button, bool bold) { setBold(button.title(), bold); })},
            {"color", set(+[](Button& button, Color color) { button.title().setColor(color); })},
            {"outline", set(+[](Button& it, Outline line) { it.title().setOutline(line.width, line.color); })},
            {"enabled", set(&Button::setEnabled)}, {"bright", set(&Button::setBright)}});
    add<Bar>(all, "Bar", "Image", {{"percent", set(&Bar::setPercent)}, {"from", set(&Bar::setFrom)}});
    add<RadialBar>(all, "RadialBar", "Image", {{"percent", set(&RadialBar::setPercent)}});
    add<Slider>(all, "Slider", "Image",
        {{"bar", set(+[](Slider& slider, const std::string& name) { slider.bar().setPicture(name); })},
            {"barEdges", set(+[](Slider& slider, Image::Edges edges) { slider.bar().setEdges(edges); })},
            {"knob", set(+[](Slider& slider, const std::string& name) { slider.knob().setPicture(name); })},
            {"percent", set(&Slider::setPercent)}});
    add<CheckBox>(all, "CheckBox", "Image",
        {{"mark", set(+[](CheckBox& box, const std::string& name) { box.mark().setPicture(name); })},
            {"checked", set(&CheckBox::setChecked)}});
}

static void addContainers(Kinds& all) {
    add<ScrollView>(all, "ScrollView", "Node",
        {{"direction", set(&ScrollView::setDirection)}, {"bounces", set(&ScrollView::setBounces)},
            {"scrolls", set(&ScrollView::setScrolls)}, {"inner", set(&ScrollView::setInnerSize)}});
    add<MapView>(all, "MapView", "ScrollView",
        {{"zoom", set(+[](MapView& map, Vec2 limits) { map.setZoomLimits(limits.x, limits.y); })}});
    add<ListView>(all, "ListView", "ScrollView", {{"gap", set(&ListView::setGap)}}).isList = true;
    add<TableView>(all, "TableView", "ScrollView", {{"columns", set(&TableView::setColumns)}}).isList = true;
    add<PageView>(all, "PageView", "ScrollView", {{"endless", set(&PageView::setEndless)}}).isList = true;
    // Runs after all five are added, since at() throws for a missing one. Children go into the
    // content that scrolls, not into the view itself.
    for (auto view : {"ScrollView", "MapView", "ListView", "TableView", "PageView"}) {
        all.at(view).fills = true;
        all.at(view).inside = [](Node& node) -> Node& { return static_cast<ScrollView&>(node).content(); };
    }

    // Row and Column each get a copy. Unlike in Text, a side that isn't named leaves the stack as
    // it is.
    Attributes places{{"gap", set(&Stack::setGap)}, {"spread", set(&Stack::setSpread)},
        {"padding", set(&Stack::setPadding)}, {"align", set(+[](Stack& stack, Alignment align) {
                                                   if (align.across) stack.setAlign(*align.across);
                                                   if (align.upright) stack.setLevel(*align.upright);
                                               })}};
    add<Row>(all, "Row", "Node", places).flows = true;
    add<Column>(all, "Column", "Node", places).flows = true;
}

const std::map<std::string_view, Kind>& kinds() {
    // Never destroyed, so pointers to kinds and attributes hold until the program ends.
    static Kinds& all = *new Kinds;
    // The order matters: the later functions build on "Node" and "Image" from the first.
    if (all.empty()) addPictures(all), addTexts(all), addControls(all), addContainers(all);
    return all;
}

const Kind::Attribute* Kind::find(std::string_view name) const {
    // The nearest kind wins. "tint" on a Button is looked for in Button, then Image, and found in
    // Node. The address returned is the same at each call, and layouts use it to tell attributes
    // apart.
    for (const Kind* kind = this; kind; kind = kind->base)
        if (auto found = kind->attributes.find(name); found != kind->attributes.end()) return &found->second;
    return nullptr;
}

std::vector<std::string_view> Kind::attributeNames() const {
    std::vector<std::string_view> names;
    // A name that a kind redefines comes twice, such as "picture" for Button.
    for (const Kind* kind = this; kind; kind = kind->base)
        for (auto& [name, attribute] : kind->attributes) names.push_back(name);
    return names;
}
