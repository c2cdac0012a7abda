/*
 * Fills layouts by the names of their nodes and sends what a button asks for. setTexts and setTaps
 * look at the type of the node to decide how a text or a tap is set; FormNode and FormPopup load
 * the layout they work on. submit asks the player first if the order has a question, then sends
 * it, and hands the reply to store before success.
 */
#include "ui/form.h"

#include "engine/button.h"
#include "engine/edit.h"
#include "engine/layout.h"
#include "engine/place.h"
#include "engine/timer.h"
#include "link/request.h"
#include "tables/resources.h"
#include "tables/text.h"
#include "ui/popups/alert.h"

Words::Words(int id) : text(::text(id)) {}

void setTexts(const Node& in, std::initializer_list<std::pair<std::string_view, Words>> texts) {
    for (auto& [name, words] : texts) {
        Node& node = in.find(name);
        // A node of another type is only logged, and the rest of the table is still set.
        if (auto* label = dynamic_cast<Text*>(&node)) label->setText(words.text);
        else if (auto* button = dynamic_cast<Button*>(&node)) button->setTitle(words.text);
        else if (auto* edit = dynamic_cast<Edit*>(&node)) edit->setPlaceholder(words.text);
        else log("\"{}\" can't show a text", name);
    }
}

void setTaps(const Node& in, std::initializer_list<Tap> taps) {
    for (auto& [name, action, sound] : taps) {
        Node& node = in.find(name);
        if (auto* button = dynamic_cast<Button*>(&node)) {
            button->onTap(action);
            button->setPress({.sound = sound});
        } else {
            press(node, {.sound = sound}, action);
        }
    }
}

Price::Price(int64_t gold) : Price(gold, resource::gold) {}

FormNode::FormNode(std::string_view file, std::string_view part) {
    Node& shown = add(part.empty() ? Layout::loadNode(file) : Layout::loadPart(file, part));
    // Takes the size of what it shows, so that whoever lines up rows or cells can measure it.
    setSize(shown.size());
    shown.setPlacement({});
}

FormPopup::FormPopup(std::string_view file, Style style) : Popup(style), layout(add(Layout::loadLayer(file))) {
    // Both names are optional: a layout without them is left as it is.
    if (layout.seek("btn_close")) setTaps(layout, {{"btn_close", [this] { close(); }}});
    if (Node* panel = layout.seek("panel"))
        panel->onTouch({.pressed = [panel](const Touch& touch) { return panel->covers(touch.at); }});
}

void rest(Button& button) {
    constexpr double HURRY = 1;
    // Disabled, yet kept bright, so that it doesn't look switched off for that second.
    button.setEnabled(false);
    button.setBright(true);
    after(&button, HURRY, [&button] { button.setEnabled(true); });
}

void submit(Order order) {
    // Holds a copy of the order, as the player may answer after submit has returned.
    auto send = [order] {
        Alert::showLoading();
        Request::send(order.message, order.content,
            {.success =
                    [order](const Value& reply) {
                        if (order.store) order.store(reply);
                        if (order.success) order.success(reply);
                    },
                .screen = order.screen});
    };
    // The price goes along with the question; without one it isn't used here.
    if (order.question.empty()) return send();
    Alert::ask({.words = order.question,
        .button = order.button,
        .isGrave = order.isGrave,
        .price = order.price,
        .then = send});
}
