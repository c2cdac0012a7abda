// A popup with a title and a list.
#pragma once
#include "engine/listview.h"
#include "ui/cells/tabs.h"
#include "ui/form.h"

class ListPopup : public FormPopup {
public:
    explicit ListPopup(const Words& title);

protected:
    static constexpr float WIDTH = 544;  // of a row
    ListView& list;
    void addHeading(const Words& words);
    Node& addHead(std::unique_ptr<Node> node);  // over the list, which makes room
    Node& addFoot(std::unique_ptr<Node> node);  // under it
    void addNote(const std::string& words);     // over it
    Button& addButton(const Words& title, std::function<void()> tapped);
    // Each tab, from 1, fills the list anew.
    void addTabs(const std::vector<Words>& titles, int chosen, std::function<void(int tab)> fill);
    void fillTab();   // the chosen one, where it stood
    void tellNone();  // if nothing has come into the list
    void fit();       // once it is filled: as high as its rows, as far as the window allows

private:
    Node& addAt(bool atFoot, std::unique_ptr<Node> node);
    Tabs tabs;
    std::function<void(int tab)> fill;
};
