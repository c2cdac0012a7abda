// Boxes that tell or ask something, and the two veils that say that the network is busy or lost.
//
// OK closes the box and runs onOk. A tap beside it and the back key run onCancel, the close button runs neither.
#pragma once
#include "ui/bases.h"

#include <functional>
#include <optional>
#include <string>

namespace Alert {
using Do = std::function<void()>;
using Price = std::optional<int64_t>;

void show(const std::string& message, Do onOk = {}, Do onCancel = {}, const std::string& ok = {}, bool onTop = false);
void showTitled(
    const std::string& title, const std::string& message, Do onOk = {}, Do onCancel = {}, bool onTop = false);
void show3(const std::string& message);        // nothing to decide
void showAddHelp(const std::string& rules);    // a long text, behind a button with "?"
void showContent(const std::string& message);  // without a title or a button

// A question whose button says what it does: Alert::show2(text(102371), text(104906), 250, on(this, [this] { buy(); }))
// With `wishes` it also offers to use that many wish items in place of gold.
void show2(
    const std::string& message, const std::string& ok, Price gold = {}, Do onOk = {}, Do onCancel = {}, int wishes = 0);
// The price falls with the time left, and the box goes when it is up.
void show4(const std::string& message, int64_t seconds, int64_t gold, Do onOk = {}, Do onCancel = {});
// Paid in something else than gold.
void show5(const std::string& message, const std::string& ok, int64_t price, const std::string& icon, Do onOk = {},
    Do onCancel = {});
void show8(
    const std::string& message, const std::string& ok, int64_t gold, bool disabled, Do onOk = {}, Do onCancel = {});

// Two buttons, each of which closes the box and runs its own. What isn't given says "Notice", "Confirm", "Cancel".
using Label = std::optional<std::string>;
Popup& showWarning(const std::string& message, Do onConfirm = {}, Do onCancel = {}, const Label& title = {},
    const Label& confirm = {}, const Label& cancel = {});
void show6(const std::string& message, Do onOk = {}, Do onCancel = {});  // the same without a title

void showNoGold(Do onDone = {});  // leads to the gold shop; then, or when closed, onDone

// Covers the screen until the next reply. Raise it before sending: it is taken down by itself.
void showLoading(Node* over = nullptr);
void hideLoading();
void showWifi();  // the push channel is lost; lets touches through
void hideWifi();

// The game can't go on as it is: restart, or write to the customer service, with `restarts` followed by a restart.
void showConnectionLost(bool restarts = false);

void connect();  // the request layer and the push channel speak through these
}  // namespace Alert
