// A popup with a title and a list.
#pragma once
#include "engine/listview.h"
#include "ui/form.h"

class ListPopup : public FormPopup {
public:
    explicit ListPopup(const Words& title);

protected:
    static constexpr float WIDTH = 544;  // of a row
    ListView& list;
    void addHeading(const Words& words);
    void fit();  // once it is filled: as high as its rows, as far as the window allows
};
