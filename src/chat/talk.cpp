/*
 * Carries what all conversations share: the box, its send button and the loading of older lines.
 * Typed text goes through send() to the subclass's write(), which calls written() once it is out.
 * A pull at the list goes through loadOlder() to askOlder(), which must end in loaded(), or no
 * further load can start.
 */
#include "chat/talk.h"

#include "link/settings.h"
#include "model/notices.h"
#include "ui/popups/alert.h"
#include "ui/warning.h"

Talk::Talk(std::string_view file, const Words& title, int longest)
    : Screen(file, title), list(layout.find("list").add<ChatList>()), edit(layout.find<Edit>("edit")) {
    edit.setLimit(longest);
    edit.changed = [this] { mark(); };
    edit.returned = [this] { send(); };
    setTaps(layout, {{"btn_send", [this] { send(); }}});
    list.onPull = [this] { loadOlder(); };
    mark();
}

void Talk::mark() { layout.find<Button>("btn_send").setBright(!edit.text().empty()); }

void Talk::send() {
    if (!edit.text().empty()) write(edit.text());
}

void Talk::written() {
    edit.setText("");
    mark();
}

void Talk::loadOlder() {
    if (isLoading || isWhole) return;
    isLoading = true;
    Alert::showLoading(this);
    askOlder();
}

void Talk::showOlder(const ChatLines& lines, bool isEnd) {
    list.addOlder(lines);
    isWhole = isEnd;
    if (isEnd) list.setHint(105322);
}

void Talk::loaded() {
    isLoading = false;
    Alert::hideLoading();
}

void Talk::beginAnew() {
    list.clear();
    // Otherwise loadOlder() would return at once and leave the list empty.
    isWhole = false;
    loadOlder();
}

std::string decent(const std::string& text) {
    return config::settings.PLATFORM == "3906" ? warningStrGsub(text) : text;
}
