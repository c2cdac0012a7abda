// What the player has just got, a row each. It only shows: the state has it already.
//   showPopup<PopupGoodsList>(reply["reward"]);
#pragma once
#include "ui/popups/listpopup.h"

class PopupGoodsList : public ListPopup {
public:
    // As itemOf names them: gold and its like first, then what lies in the bag; `closed` follows when it closes.
    explicit PopupGoodsList(const Value& gains, std::function<void()> closed = {});
    void onExit() override;

private:
    void addGain(std::string_view kind, int64_t count);

    const std::function<void()> closed;
};
