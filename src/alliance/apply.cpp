/*
 * Makes a button the way into one alliance and waits for the alliance's answer. showApply draws
 * the button from the request that is pending now and hands its taps to apply, whose success step
 * stores the reply in the proxies that the screen step then reads. Answer does the waiting for a
 * screen and hears of changes by two notices. Both paths lead to enter once userProxy has a
 * guildId, and until then `changed` lets the caller draw anew.
 */
#include "alliance/apply.h"

#include "engine/notice.h"
#include "link/request.h"
#include "model/alliancewar.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/doors/alliance.h"
#include "ui/dye.h"
#include "ui/openers.h"

using proxy::userProxy;

// From his new home nobody goes back to the pages on which he has looked for it.
static void enter() {
    director().popToRoot();
    allianceHome().push();
}

static void apply(Button& button, int64_t id, std::function<void()> changed) {
    // The same tap asks or withdraws: with askForGuildId 7, a tap for 7 sends Guild_Cancel_Ask and
    // a tap for 9 sends Guild_Ask_For.
    const bool hasAsked = userProxy.askForGuildId == id;
    button.setEnabled(false);
    Request::send(hasAsked ? "Guild_Cancel_Ask" : "Guild_Ask_For", {{"guildId", id}},
        {.success =
                [](const Value& reply) {
                    if (!reply["guildInfo"]) return applyReply(reply);
                    userProxy.updateUnionData(reply);
                    proxy::unionWarProxy.setData(reply["actionList"]);
                },
            .screen = on(&button,
                [changed](const Value&) {
                    if (userProxy.guildId) enter();
                    changed();
                }),
            .finished = on(&button, [&button] { button.setEnabled(true); })});
}

void showApply(Button& button, const Value& record, std::function<void()> changed) {
    const int64_t id = record["guildId"].num();
    dye(button, userProxy.askForGuildId == id ? "blue" : "green");
    button.setTitle(text(userProxy.askForGuildId == id ? 115021 : record["joinVerify"].num() == 0 ? 103741 : 115019));
    button.onTap([&button, id, changed = std::move(changed)] { apply(button, id, changed); });
}

namespace {
// The mail that accepts him and the record of his new alliance come in any order, also while another page lies over
// this one.
class Answer : public Node {
public:
    explicit Answer(std::function<void()> changed) : changed(std::move(changed)) {
        listen(this, notice::REFUSE_JOIN_UNION, [this](const Value& data) {
            constexpr int ACCEPTED = 2;
            isAccepted = data["type"].num() == ACCEPTED;
            follow();
        });
        listen(this, notice::UPDATE_GUILDINFO, [this](const Value&) { follow(); });
    }
    void entered() override {
        // He may have got his alliance before this page came up, so the guildId counts as an
        // acceptance too.
        if (userProxy.guildId) isAccepted = true;
        follow();
    }

private:
    void follow() {
        // Accepted but still without a guildId, nothing happens here: the notice that brings the
        // record calls this again.
        if (!isAccepted) changed();
        else if (userProxy.guildId) enter();
    }

    const std::function<void()> changed;
    bool isAccepted = false;
};
}  // namespace

void awaitAnswer(Node& screen, std::function<void()> changed) { screen.add<Answer>(std::move(changed)); }
