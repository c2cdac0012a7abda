/*
 * Keeps one number in step with a slider, a text field and two step buttons. Whatever the source,
 * it passes through change, which clamps it, updates the other controls and tells onChange. The
 * source matters because the control in the player's hand must not be rewritten under it.
 */
#include "ui/cells/count.h"

#include "engine/bars.h"
#include "engine/edit.h"
#include "ui/format.h"

CountChooser::CountChooser()
    : FormNode("layout/Count.csb"), slider(find<Slider>("slider")), edit(find<Edit>("edit_count")) {
    // Stepping down stops at `least`, but never raises a number already below it: with least 5, 6
    // goes to 5, 5 stays and 0 stays 0.
    setTaps(*this, {{"btn_sub", [this] { setCount(std::max(number - 1, std::min(number, range.least))); }},
                       {"btn_add", [this] { setCount(number + 1); }}});
    slider.onChange = [this](float percent) {
        const double share = double(percent) * double(range.most) / 100;
        // The slider's percentage is a little off: 7 of 14 must not become 8.
        change(int64_t(range.roundsUp ? std::ceil(share - 0.001) : std::floor(share + 0.001)), By::Slider);
    };
    edit.began = [this] { edit.setText(""); };  // what he types replaces the number
    edit.changed = [this] { change(toNumber(edit.text()) * (range.isPercent ? 100 : 1), By::Typing); };
    edit.ended = [this] { setCount(number); };
}

void CountChooser::setRange(Range to) {
    range = to;
    setCount(number);
}

void CountChooser::setCount(int64_t count) { change(count, By::Code); }

void CountChooser::change(int64_t count, By by) {
    const int64_t wanted = count, before = number;
    // The lower bound gives way to `most`: with least 1 and most 0 the number is 0.
    number = std::max(std::min(count, range.most), range.canBeNone ? 0 : std::min(range.least, range.most));
    if (by != By::Slider) slider.setPercent(range.most > 0 ? 100 * float(number) / float(range.most) : 0);
    // While he types, an empty field may stay empty.
    const bool isTyped = by == By::Typing || (edit.isOpen() && number == before);
    // Typing 80 with a most of 50 is corrected to 50 at once.
    if (!isTyped || wanted > range.most) edit.setText(written());
    if (onChange) onChange(number);
}

std::string CountChooser::written() const {
    if (edit.isOpen()) return std::to_string(range.isPercent ? number / 100 : number);  // he types on
    return range.isPercent ? percentText(double(number) / 100, 2) : number_format(number);
}
