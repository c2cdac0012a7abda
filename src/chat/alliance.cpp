// The alliance's chat room.
#include "chat/room.h"
#include "ui/doors/chat.h"
#include "ui/say.h"

namespace {
class SceneChatRoomAlliance : public Room {
public:
    explicit SceneChatRoomAlliance(bool isField) : Room("layout/Scene_ChatAlliance.csb", false, isField) {}

protected:
    void write(const std::string& words) override {
        // The words pass through decent() before they become a line, and written() is left to the
        // callback.
        say(Ear::Alliance, ownLine(ChatLine::alliance, decent(words)), on(this, [this] { written(); }));
    }
};
}  // namespace

// The variable exists so that the call runs at static initialization and ties this class to its
// door.
static const bool opened = cls::SceneChatRoomAlliance.opens<SceneChatRoomAlliance>();
