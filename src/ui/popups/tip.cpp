/*
 * Shows explanatory texts in two forms. The functions of Tip load a layout into a TipPopup, which
 * runs the caller's callback when it is left, and showOn() hangs it on the given parent or opens
 * it as a popup of its own. Tooltip is an image that a screen keeps: updateTip() measures the text
 * and fits the box round it, and has to run for every new text.
 */
#include "ui/popups/tip.h"

#include "engine/layout.h"
#include "engine/place.h"
#include "engine/timer.h"
#include "ui/colors.h"
#include "ui/strings.h"

namespace {
class TipPopup : public Popup {
public:
    TipPopup(int dim, Tip::Do onClose) : Popup({.dim = dim}), closed(std::move(onClose)) {}
    void onExit() override {
        if (closed) closed();
    }

private:
    Tip::Do closed;
};
}  // namespace

static Popup& showOn(Node* parent, std::unique_ptr<Popup> popup) {
    return parent ? static_cast<Popup&>(parent->add(std::move(popup), POPUP_Z)) : showPopup(std::move(popup));
}

Popup& Tip::showNode(const std::string& text, Do onClose, std::optional<Vec2> at, Node* parent) {
    auto tip = std::make_unique<TipPopup>(0, std::move(onClose));
    Size window = director().window();
    Node& bubble = tip->add(Layout::loadNode("layout/Node_Tip.csb"));
    bubble.setAnchor({0.5f, 0.5f});
    bubble.setPosition(at.value_or(Vec2{window.width / 2, window.height / 2}));
    bubble.find<Text>("txt_tip").setText(text);
    return showOn(parent, std::move(tip));
}

Popup& Tip::show(const std::string& text, Do onClose, Node* parent, bool typed) {
    auto tip = std::make_unique<TipPopup>(100, std::move(onClose));
    auto& label = tip->add(Layout::loadLayer("layout/Layer_Tip.csb")).find<Text>("txt_content");
    if (typed) {
        // Twelve steps a second, one for each character, so 36 characters take three seconds.
        // Length and cut are counted in characters and not bytes, so a letter of several bytes is
        // never split.
        every(
            &label, 1.0 / 12, [&label, text, shown = 1]() mutable { label.setText(utf8sub(text, 1, ++shown)); },
            int(utfstrlen(text)));
    } else {
        label.setText(text);
    }
    return showOn(parent, std::move(tip));
}

Tooltip::Tooltip(const std::string& text, float width, Arrow arrow)
    : Image("ui/item_tip2.png"), label(add<Text>(text, 20.f, COLOR_WHITE)), width(width), arrow(arrow) {
    constexpr float EDGE = 14;
    setEdges({EDGE, EDGE, EDGE, EDGE});
    label.setAlign(Align::Center);
    label.setPlacement({});
    updateTip(text);
    if (arrow == None) return;
    auto& tip = add<Image>("ui/kit/tooltip_arrow.png");
    // The picture is drawn for Below; the sides turn it by a quarter. The negative distances put
    // it outside the box's edge.
    tip.setRotation(arrow == Below ? 0 : arrow == Left ? 90 : -90);
    if (arrow == Below) tip.setPlacement({.upright = {.fromStart = Length{-16}}});
    else if (arrow == Left) tip.setPlacement({.across = {.fromStart = Length{-21}}});
    else tip.setPlacement({.across = {.fromEnd = Length{-21}}});
}

void Tooltip::updateTip(const std::string& text) {
    // The old size must go first, or the label would measure the new text within it. At a width of
    // 300, an arrowed tip with 180 of text makes a box 210 wide; 420 of text is held to 300, takes
    // the height it needs and makes 330. Without an arrow it is 330 wide for any text.
    label.setSize({});
    label.setText(text);
    if (arrow == None || label.size().width > width) label.setSize({width, 0});
    Size room = label.size();
    setSize({room.width + 30, room.height + 40});
}
