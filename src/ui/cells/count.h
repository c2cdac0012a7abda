// A number that the player chooses: by steps, with a slider, or typed.
//   auto& count = layout.find("count").add<CountChooser>();
//   count.onChange = [this](int64_t count) { showCosts(count); };
//   count.setRange({.most = owned});
#pragma once
#include "ui/form.h"

class Edit;
class Slider;

class CountChooser : public FormNode {  // 480 by 56
public:
    struct Range {
        int64_t least = 1, most = 1;
        bool canBeNone = false;  // 0 by the slider or typed, though the steps end at `least`
        bool roundsUp = false;   // what lies between two numbers of the slider
        bool isPercent = false;  // it counts hundredths of a percent: 1250 is shown as 12.50%
    };
    CountChooser();

    void setRange(Range range);  // the count is kept, as far as it can be
    void setCount(int64_t count);
    int64_t count() const { return number; }
    std::function<void(int64_t count)> onChange;  // by the player or by code

private:
    enum class By { Code, Slider, Typing };
    void change(int64_t count, By by);
    std::string written() const;

    Slider& slider;
    Edit& edit;
    Range range;
    int64_t number = 1;
};
