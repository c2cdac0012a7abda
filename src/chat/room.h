// The kingdom's chat room and the alliance's, each with its twin on the battle field.
#pragma once
#include "chat/talk.h"

class Room : public Talk {
protected:
    Room(std::string_view layout, bool isKingdom, bool isField);
    void askOlder() override;

    const bool isKingdom, isField;
    ChatRoom& room;

private:
    void hear(const Value& record);
    void catchUp();
    int64_t nextGroup, newestGroup;  // to be asked for next; when a line was heard last
    bool hasAnswer = false;          // to the last request
};

void openRoom(bool inPlace);  // the one that the player follows, over the running screen or in its place
