// Screens and popups from small tables: what stands in a layout, what its buttons do, what they ask of the server.
#pragma once
#include "engine/button.h"
#include "model/state.h"
#include "tables/text.h"
#include "ui/bases.h"

#include <initializer_list>
#include <optional>
#include <string>
#include <vector>

// A text by its number, or as it is.
struct Words {
    Words(int id);
    Words(std::string text) : text(std::move(text)) {}
    Words(const char* text) : text(text) {}
    std::string text;
};

// setTexts(layout, {{"txt_title", 102104}, {"txt_name", row.name}, {"btn_ok", 101274}});
void setTexts(const Node& in, std::initializer_list<std::pair<std::string_view, Words>> texts);

struct Tap {
    std::string_view name;  // of a button, or of any other node
    std::function<void()> action;
    std::string sound = "sound40";
};
// setTaps(layout, {{"btn_ok", [this] { build(); }}, {"btn_close", [this] { close(); }}});
// A comma after the last one puts each on a line of its own.
void setTaps(const Node& in, std::initializer_list<Tap> taps);

// A row, a cell or a card: as large as the layout that it shows, or as one part of it.
class FormNode : public Node {
public:
    explicit FormNode(std::string_view file, std::string_view part = {});
};

// A popup that shows a layout. Its button "btn_close" closes it, unless it is given another tap; touches on its "panel"
// don't.
class FormPopup : public Popup {
public:
    explicit FormPopup(std::string_view layout, Style style = {});

protected:
    Node& layout;
};

// 250 is a price in gold, {5, resource::steel} one in steel.
struct Price {
    Price(int64_t gold);
    Price(int64_t amount, const struct Resource& of) : amount(amount), of(&of) {}
    int64_t amount;
    const Resource* of;
};

// Who taps it again in a hurry has meant it once, not what it does next.
void rest(Button& button);

// What a button asks of the server: the player agrees, it is sent, the reply goes to the state and then to the screen.
//   submit({.question = text(102371), .button = text(104906), .price = row.price,
//           .message = "Purchase_And_Use_Goods", .content = {{"code", code}},
//           .screen = on(this, [this](const Value&) { close(); })});
struct Order {
    std::string question, button;  // without a question it is sent at once
    bool isGrave = false;          // as Alert::Question has it
    std::optional<Price> price;
    std::string message;
    Value content;
    std::function<void(const Value&)> store = applyReply;  // none: the reply tells of others
    std::function<void(const Value&)> success;             // what else the state needs
    std::function<void(const Value&)> screen;              // write it as on(this, …)
};
void submit(Order order);
