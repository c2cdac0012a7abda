// What the player has just got, a row each. It only shows: the state has it already.
//   showPopup<PopupGoodsList>(reply["reward"]);
#pragma once
#include "ui/popups/listpopup.h"

class PopupGoodsList : public ListPopup {
public:
    // Counts by the code of the item; what follows when it closes; "eventPackageGold" and the other gains by their
    // names.
    explicit PopupGoodsList(const Value& goods, std::function<void()> closed = {}, const Value& extras = {});
    void onExit() override;

private:
    void addGain(std::string_view kind, int64_t count);

    const std::function<void()> closed;
};
