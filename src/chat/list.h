// The lines of a conversation, newest last. However many there are, only those in view cost anything.
#pragma once
#include "chat/bubble.h"
#include "engine/tableview.h"

#include <deque>

class ChatList : public TableView {
public:
    ChatList();  // fills its parent
    ~ChatList() override;

    std::function<void()> onPull;  // down past the top: for older lines
    void setHint(int text);        // what it says there

    void clear();
    void addOlder(const ChatLines& lines);  // under the time of the first one
    void addNew(const ChatLine& line);      // followed while the end is in view
    // What was said while the line was lost; false when these don't go on from the lines shown.
    bool addMissed(ChatLines newest);
    bool isFull() const { return innerSize().height >= size().height; }
    void showEnd(double seconds = 0) { scrollTo(1, seconds); }

    int lineCount() const;
    void markUnread(int count);  // so many of the last lines
    void showUnread();

private:
    struct Entry {
        SpokenPtr spoken;  // null for a note
        std::string note;
        float height;
    };
    class Cell;

    Entry entryOf(const ChatLine& line);
    float measure(const Entry& entry);
    void reload();
    void refresh(const SpokenPtr& spoken);

    std::deque<Entry> entries;
    std::unique_ptr<Cell> gauge;
    Text* hint = nullptr;
};
