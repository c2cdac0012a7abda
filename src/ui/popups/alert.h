// Boxes that ask or tell something, and the two veils that say that the network is busy or lost.
#pragma once
#include "ui/form.h"

#include <functional>
#include <optional>
#include <string>

namespace Alert {
using Do = std::function<void()>;

struct Choice {
    std::string words;
    Do then = {};
    std::string picture = {};
};

// ask({.words = text(102371), .button = text(104906), .price = 250, .then = on(this, [this] { buy(); })});
struct Question {
    std::string words, title = {};    // the title stands on a board above them
    std::string button = {};          // says what it does; without one "OK"
    bool isGrave = false;             // something is lost for good: the button is crimson, "Cancel" beside it
    std::optional<Price> price = {};  // stands on the button
    std::string paidIn = {};          // the picture of the item that it takes in place of a resource
    int64_t seconds = 0;              // of a wait that gold ends: the price falls with them, the box goes with the last
    Do then = {};
    Do declined = {};   // closed in another way
    Choice other = {};  // on a second button
};
Popup& ask(Question question);  // "btn_ok" is its button, "btn_other" the second one

void tell(const std::string& message);         // nothing to decide
void showAddHelp(const std::string& rules);    // a long text, behind a button with "?"
void showContent(const std::string& message);  // the same without a title

void showNoGold(Do onDone = {});  // leads to the gold shop; then, or when closed, onDone

// Covers the screen until the next request has ended. Raise it before sending: it is taken down by itself.
void showLoading(Node* over = nullptr);
void hideLoading();
void showWifi();  // the push channel is lost; lets touches through
void hideWifi();

// The game can't go on as it is: restart, or write to the customer service, with `restarts` followed by a restart.
void showConnectionLost(bool restarts = false);

void connect();  // the request layer and the push channel speak through these
}  // namespace Alert
