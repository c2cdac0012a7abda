// A screen to read and to write in: the lines of a conversation over a box to type in.
#pragma once
#include "chat/list.h"
#include "engine/edit.h"
#include "ui/screen.h"

class Talk : public Screen {
protected:
    static constexpr int LONGEST = 255;  // letters

    Talk(std::string_view layout, const Words& title, int longest = LONGEST);

    virtual void write(const std::string& text) = 0;  // never an empty one
    void written();                                   // it is out: the box is emptied

    // Older lines, when the player pulls for them. What askOlder() sends ends in loaded(), and before that in
    // showOlder() if there was an answer; none are the end of them.
    void loadOlder();
    virtual void askOlder() {}
    void showOlder(const ChatLines& lines, bool isEnd);
    void loaded();
    void beginAnew();  // something may have been said while the line was lost

    ChatList& list;
    Edit& edit;
    bool isLoading = false, isWhole = false;

private:
    void mark();
    void send();
};

std::string decent(const std::string& text);  // without words that no one may write
