/*
 * Draws the player's alliance with its announcement and leaves the head untouched while there is
 * no record. The gaps are filled on the way: words that are empty or just line breaks become text
 * 115087, and a time of 0 becomes the present.
 */
#include "alliance/head.h"

#include "engine/action.h"
#include "engine/label.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/alliance.h"
#include "ui/form.h"

using proxy::userProxy;

std::string announcementOf(const Value& record) {
    std::string words = record["whine"].text();
    std::erase(words, '\n');
    return words.empty() ? text(115087) : words;
}

std::string announcementTime(const Value& record) {
    const int64_t time = secondsDown(record["whineTime"].num());
    return SystemProxy::formatDate(time ? time : proxy::now());
}

void breathe(Node& flag) { flag.run(forever(sequence(scaleTo(0.95, 1), scaleTo(1, 0.95f), delay(0.1)))); }

void showHead(Node& head) {
    // The widest that the announcement may be here; what goes beyond is cut.
    constexpr float ROOM = 400;
    const Value& record = userProxy.getGuildInfo();
    if (!record) return;
    showAlliance(head, record);
    setTexts(head,
        {{"txt_whine", cutText(announcementOf(record), ROOM, {.size = 18})}, {"txt_time", announcementTime(record)}});
}
