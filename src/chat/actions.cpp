// What one can do with a line of chat: a bar beside its bubble, until the next touch or the back key.
#include "chat/bubble.h"
#include "engine/edit.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/place.h"
#include "engine/timer.h"
#include "link/plugin.h"
#include "link/request.h"
#include "link/services.h"
#include "model/language.h"
#include "model/mail.h"
#include "model/user.h"
#include "ui/doors/alliance.h"
#include "ui/doors/equip.h"
#include "ui/doors/heroes.h"
#include "ui/doors/mail.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

namespace {
// One button of the bar: the name its cell gets, the id of its label's text, and what a tap on it
// runs.
struct Choice {
    const char* name;
    int label;
    std::function<void()> run;
};

// Keeps the line itself but only a weak hold on the bubble, since the list may destroy the bubble
// or give it another line while the bar is open.
class ChatContentTip : public Popup {
public:
    ChatContentTip(const Bubble& bubble, const SpokenPtr& line, const std::vector<Choice>& choices)
        : Popup({.dim = 0, .tellsCity = false}) {
        setListenActive(false);
        onTouch({.pressed = [this](const Touch&) {
            remove();
            return false;  // it goes on to what lies below
        }});
        Node& bar = add(Layout::loadPart("layout/Node_Chat.csb", "actions"));
        for (auto& choice : choices) {
            // A dividing line goes in before each cell but the first, so three choices get two of
            // them. Comparing addresses works because choice refers into the vector itself.
            if (&choice != &choices.front()) bar.add(Layout::loadPart("layout/Node_Chat.csb", "line"));
            Node& cell = bar.add(Layout::loadPart("layout/Node_Chat.csb", "action"));
            cell.setName(choice.name);
            cell.find<Text>("txt_action").setText(text(choice.label));
            // The closure has its own copy of run, because choices belongs to showActions and is
            // gone by the time of a tap. The bar is removed first, so it isn't in the way of what
            // run opens.
            press(cell, [this, run = choice.run] {
                remove();
                run();
            });
        }
        place(bar, bubble.box());
        // Checked anew in each frame: the bar goes when the bubble is gone, hidden or showing
        // another line, and otherwise follows it.
        eachFrame(this, [this, &bar, bubble = Weak<const Bubble>(&bubble), line](double) {
            if (bubble && bubble->shows(line)) place(bar, bubble->box());  // new lines move it
            else remove();
        });
    }

private:
    // Above the bubble, or below one that stands high.
    static void place(Node& bar, const Rect& beside) {
        // A bubble at y 500 and 80 high ends at 580, under HIGH, so the bar stands above it at
        // 594. One at 550 ends at 630, and the bar hangs 14 below its lower edge.
        constexpr float HIGH = 600, ARROW = 14, EDGE = 8;
        const Size size = bar.size();
        const bool isAbove = beside.y + beside.height < HIGH;
        // In a window 640 wide a bar of 300 may start at 332 at most. If the bar is too wide for
        // the window, most falls below EDGE; the max() below then keeps the bounds of clamp in
        // order, and the bar starts at EDGE.
        const float most = director().window().width - size.width - EDGE;
        const float x = std::clamp(beside.center().x - size.width / 2, EDGE, std::max(EDGE, most));
        bar.setPosition(x, isAbove ? beside.y + beside.height + ARROW : beside.y - size.height - ARROW);
        for (auto* name : {"arrowUp", "arrowDown"}) {
            Node& arrow = bar.find(name);
            // A bar above the bubble shows the arrow that points down, one below it the arrow that
            // points up.
            arrow.setVisible((arrow.name() == "arrowDown") == isAbove);
            // The arrow's position counts from the bar's left edge, so it still points at the
            // middle of the bubble when the bar was pushed aside, but stays 24 away from the bar's
            // ends.
            arrow.setPosition(std::clamp(beside.center().x - x, 24.f, size.width - 24), arrow.position().y);
        }
    }
};
}  // namespace

static void view(const Share& share) {
    const Value& data = share.data;
    switch (share.kind) {
        case Share::Equipment: cls::Layer_Equipment_Detail.show(data, true); break;
        case Share::LuckyRoll: cls::LayerLuckyRecord.show(data, true); break;
        case Share::Scout: {
            // The data of a scout share is a list: the report is at 2, the number at 3 chooses the
            // scene, and those at 0 and 1 go along to it.
            const auto& door = data[3].num() == 3 ? cls::SceneBattleSpy3 : cls::SceneBattleSpy4;
            Mail report = readMail(data[2]);
            report.id = 0;  // it is another player's
            door.push(report, int(data[0].num()), int(data[1].num()));
            break;
        }
        case Share::NewHero: cls::SceneNewPub.push(); break;
        case Share::Treasure:
            if (constexpr int LEVEL = 6; userProxy.getLevel() < LEVEL) Toast::show(text(102299, LEVEL));
            else cls::layeruniontreasure.show(true);
    }
}

static void report(const Spoken& spoken) {
    const ChatLine& line = spoken.line;
    // Seconds become milliseconds. 1717180200 turns into 1717180200000, which doesn't fit in 32
    // bits, so the time is widened before it is multiplied.
    Value record{{"type", line.type}, {"fromId", line.fromId}, {"fromName", line.fromName}, {"serverId", line.serverId},
        {"time", int64_t{line.time} * 1000}, {"content", line.content}};
    if (!spoken.translation.empty())
        record = record.with("content2", spoken.translation).with("fromTarget", spoken.language);
    // Nothing is sent until the player confirms. The record is captured by value, so it reports
    // the line as it was when he was asked.
    Alert::ask({.words = text(105299), .button = text(105301), .then = [record] {
                    plugin::reportChat(record.json());
                    Toast::show(text(105298));
                }});
}

// The same message with isBlock 0 lifts the block again, in the list of blocked lords.
static void block(const ChatLine& line, std::function<void()> changed) {
    submit({.question = text(115925, line.fromName),
        .button = text(105312),
        .isGrave = true,
        .message = "Block_User",
        .content = {{"isBlock", 1}, {"blockUser", lordId(line.fromId)}},
        .screen = [changed = std::move(changed)](const Value&) { changed(); }});
}

void showActions(
    const Bubble& bubble, const SpokenPtr& spoken, const std::optional<Share>& share, std::function<void()> changed) {
    // The translation is stored in the shared line, not in the bubble, so it stays when the bubble
    // is used for another line. changed() then has it drawn.
    auto translate = [spoken, changed] {
        Alert::showLoading();
        Request::translate(spoken->line.content, chosenLanguage().language_code,
            [spoken, changed](const std::string& translation, const std::string& from) {
                spoken->translation = translation;
                spoken->language = from;
                changed();
            });
    };
    // With the translation empty, words() falls back to the text as it was sent.
    auto restore = [spoken, changed] {
        spoken->translation.clear();
        changed();
    };
    std::vector<Choice> choices;
    if (share) {
        // The share is copied into the closure, as the bubble replaces its own when it shows
        // another line.
        choices = {{"btn_view", 115018, [share] { view(*share); }}};
    } else {
        // One's own line can only be copied. Another player's offers translating or the original,
        // then copying, reporting and blocking; a system line lacks the blocking.
        const bool isOther = !spoken->isOwn();
        if (isOther && spoken->translation.empty()) choices.push_back({"btn_translate", 105306, translate});
        else if (isOther) choices.push_back({"btn_origin", 105303, restore});
        choices.push_back({"btn_copy", 105304, [spoken] { setClipboard(spoken->line.content); }});
        if (isOther) choices.push_back({"btn_report", 105301, [spoken] { report(*spoken); }});
        if (isOther && !spoken->line.isSystem())
            choices.push_back({"btn_block", 105312, [spoken, changed] { block(spoken->line, changed); }});
    }
    showPopup<ChatContentTip>(bubble, spoken, choices);
}
