/*
 * Builds the box that asks a question and the one that says gold is short. ask() fills in the
 * default button, hands the question to a Box and starts its countdown if there is a wait; the Box
 * takes one layout that has everything and removes what the question doesn't use. tell() is an
 * ask() whose buttons are taken away afterwards. Both boxes remove themselves first and call back
 * then, so the callback may open something new.
 */
#include "ui/popups/alert.h"

#include "engine/timer.h"
#include "tables/resources.h"
#include "ui/cells/countdown.h"
#include "ui/doors/shop.h"
#include "ui/dye.h"
#include "ui/form.h"
#include "ui/format.h"

namespace Alert {

namespace {
class Box : public FormPopup {
public:
    explicit Box(Question asked)
        : FormPopup("layout/Layer_Alert.csb", {.tellsCity = false}), question(std::move(asked)) {
        // Must come before the texts are set, since it decides the words of the second button. A
        // caller's own second choice is kept; otherwise "Cancel" runs `declined`, just as closing
        // does.
        if (question.isGrave && question.other.words.empty()) question.other = {text(108532), question.declined};
        setTexts(layout, {{"txt_title", question.title}, {"txt_info", question.words}, {"txt_ok", question.button},
                             {"txt_other", question.other.words}});
        if (question.title.empty()) layout.find("board").remove();
        if (question.isGrave) layout.find("btn_close").remove();

        // A price counts as soon as it is given, even an amount of 0. For the colour, a grave
        // question comes before a costly one.
        const bool costs = question.price || question.seconds;
        dye(layout.find<Button>("btn_ok"), question.isGrave ? "crimson" : costs ? "gold" : "green");
        if (!costs) layout.find("cost").remove();
        if (const auto& price = question.price) {
            setTexts(layout, {{"txt_price", number_format(price->amount)}});
            layout.find<Image>("img_price").setPicture(question.paidIn.empty() ? price->of->picture : question.paidIn);
        }
        closesOn("btn_ok", question.then, costs ? "" : "sound40");

        if (question.other.words.empty()) {
            layout.find("btn_other").remove();
            return;
        }
        if (question.other.picture.empty()) layout.find("img_other").remove();
        else layout.find<Image>("img_other").setPicture(question.other.picture);
        closesOn("btn_other", question.other.then, "sound40");
    }

    // For ways of closing other than the two buttons, which take the box down with remove().
    void onExit() override {
        if (question.declined) question.declined();
    }

    // While the button shows the clock, the price follows the seconds left, rounded up to whole
    // gold: 121 seconds cost (121 + 119) / 120 = 2, 120 cost 1, and the last second still costs 1.
    // At the end the box goes without running `then`.
    void countDown() {
        constexpr int64_t SECONDS_A_GOLD = 120;
        auto write = [this](int64_t left) {
            setTexts(layout, {{"txt_price", number_format((left + SECONDS_A_GOLD - 1) / SECONDS_A_GOLD)}});
            return clockText(left);
        };
        countdown(layout.find<Text>("txt_ok"),
            {.end = proxy::now() + question.seconds, .write = write, .ended = [this] { remove(); }});
    }

private:
    void closesOn(std::string_view button, Do then, const std::string& sound) {
        setTaps(layout, {{button,
                            [this, then = std::move(then)] {
                                remove();
                                if (then) then();
                            },
                            sound}});
    }

    Question question;
};
}  // namespace

Popup& ask(Question question) {
    if (question.button.empty()) question.button = text(101274);
    // Read now, because the question is moved into the box on the next line.
    const bool runsOut = question.seconds > 0;
    auto& box = showPopup<Box>(std::move(question));
    if (runsOut) box.countDown();
    return box;
}

void tell(const std::string& message) { ask({.words = message}).find("buttons").remove(); }

namespace {
// Stays beneath the gold shop while the player is there and finishes when he comes back.
class NoGoldAlert : public FormPopup {
public:
    explicit NoGoldAlert(Do onDone)
        : FormPopup("layout/Layer_Alert_Nogold.csb", {.tellsCity = false}), onDone(std::move(onDone)) {
        setTexts(layout, {{"txt_info", 105447}, {"txt_buy", 105448}});
        setTaps(layout, {{"btn_buy",
                             [this] {
                                 wasInShop = true;
                                 cls::SceneShop.push();
                             },
                             ""},
                            {"btn_close", [this] { finish(); }, ""}});
    }
    void entered() override {
        // entered() also runs when the box first appears, and wasInShop tells the two apart. The
        // zero delay lets the entering end before the box removes itself.
        if (wasInShop) after(this, 0, [this] { finish(); });
    }

private:
    void finish() {
        remove();
        if (onDone) onDone();
    }

    Do onDone;
    bool wasInShop = false;
};
}  // namespace

void showNoGold(Do onDone) { showPopup<NoGoldAlert>(std::move(onDone)); }

}  // namespace Alert
