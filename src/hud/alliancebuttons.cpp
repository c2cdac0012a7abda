/*
 * Runs the two alliance buttons over the map, one to join and one to help the members who ask. A
 * tick chooses between them by the player's guildId and moves them out of the watchtower's way.
 * Tooltips come up at intervals to explain them, and their rests outlast the layout.
 */
#include "engine/image.h"
#include "engine/timer.h"
#include "hud/parts.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/user.h"
#include "model/watchtower.h"
#include "ui/doors/alliance.h"
#include "ui/effects/winnings.h"
#include "ui/form.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/tip.h"
#include "ui/popups/toast.h"

using proxy::unionHelpProxy;
using proxy::userProxy;

void helpAll() {
    static bool underWay = false;  // a second tap would be paid again
    const int count = int(unionHelpProxy.getData().size());
    // The empty list is tested first: otherwise the flag would be set without a request to clear
    // it again.
    if (!count || std::exchange(underWay, true)) return;
    constexpr int FOOD = 1000;  // for each
    Request::send("Guild_Market_Help", {{"id", -1}},
        {.success =
                [count](const Value&) {
                    unionHelpProxy.remove(-1);
                    // Three calls bring 3 * 1000 = 3000 food. The count was taken before sending,
                    // as the calls are removed here.
                    userProxy.gain(resource::food, count * FOOD);
                },
            .screen =
                [count](const Value&) {
                    Toast::show(text(4302001, count, text(105597, count)));
                    harvestProducts("food", 2 + count, {320, 100});
                },
            .finished = [] { underWay = false; }});
}

static void askToJoin() {
    Alert::showLoading();
    Request::send("Guild_Get_Recommonded", {},
        {.success = [](const Value& reply) { proxy::unionLists.recommendedUnions = reply["guildList"]; },
            .screen = [](const Value&) { cls::TipJoinUnion.show(); }});
}

// What a button is for, from time to time, however often the player comes back to it.
static void remind(Node& button, int words, double first, double pause, std::function<void()> begins = {}) {
    static std::map<int, double> rests;  // until then, by the words
    // Keeps the rest of a pause that began in an earlier layout. With first 3 and pause 120, a tip
    // shown at 100 rests until 220; coming back at 150 means waiting 70, not 3.
    first = std::max(first, rests[words] - runTime());
    auto& tip = button.add<Tooltip>(text(words), 200, Tooltip::Below);
    tip.setPosition(button.size().width / 2, button.size().height + tip.size().height / 2);
    tip.setScale(0);
    tip.run(sequence(delay(first), forever(sequence(call([=] {
        rests[words] = runTime() + pause;
        if (begins) begins();
    }),
                                       scaleTo(0.5, 1), delay(3), scaleTo(0.5, 0), delay(pause)))));
    hush(tip);
}

static void frame(const Node& icon) {
    constexpr double SECONDS = 6;
    // Added beside the icon rather than into it, so that it doesn't swell with the icon's pulse.
    icon.parent()->add(Guide::createRect(icon.box())).run(sequence(delay(SECONDS), removeSelf()));
}

void addAllianceButtons(Node& layout) {
    Node &join = layout.find("node_joinUnion"), &help = layout.find("btn_unionHelp");
    setTaps(layout, {{"node_joinUnion", askToJoin}, {"btn_unionHelp", helpAll}});
    Node& flag = join.find("icon");
    flag.run(forever(sequence(delay(1.5), scaleTo(1, 1.2f), scaleTo(1, 1))));
    remind(join, 4302004, 180, 180, [&flag] { frame(flag); });
    remind(help, 4302003, 3, 120);

    // They make room for the watchtower.
    const Vec2 home = join.position();
    keepTicking(layout, [=, &join, &help] {
        const size_t count = unionHelpProxy.getData().size();
        join.setVisible(!userProxy.guildId);
        help.setVisible(userProxy.guildId && count > 0);
        help.find("img_helpCount").setVisible(true);
        help.find<Text>("txt_count").setText(number_format(count));
        // Both take the place of the join button, as they are never visible together. Adding to
        // home and not to the present position keeps the shift from growing with every tick.
        for (Node* button : {&join, &help})
            button->setPosition(home + Vec2{0, proxy::watchtowerProxy.hasAction() ? 120.f : 0.f});
    });
}
