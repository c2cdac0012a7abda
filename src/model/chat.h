// The chat rooms: the kingdom's, the alliance's, and the two of the battle field.
#pragma once
#include "model/state.h"

#include <map>
#include <optional>

struct ChatLine {
    enum Type {
        announcement = 0,
        kingdom = 1,
        alliance = 2,
        horn = 4,        // paid for by its sender
        joinUs = 5,      // of an alliance that looks for members
        toKingdom = 6,   // a letter of the king
        toMembers = 10,  // one to the whole alliance
        newMember = 11,  // 11 and 12 come from the alliance itself
        allianceNews = 12,
    };

    std::string userflag;
    int protocolId = 0;
    Unread model, feedback;
    int type = 0, serverId = 0;
    std::string fromId, fromName;
    int fromVipLevel = 0;
    std::string toId, toName;
    Unread toVipLevel;
    std::string content;
    Seconds time;
    Unread date, authId;
    int64_t guildId = 0;
    std::string head;
    int image = 0;
    std::string shortName;
    int isUseGold = 0;  // of a horn line; 0: an item pays for it
    double longitude = 0, latitude = 0;
    int castleLevel = 0;
    int special = 0;  // the sender's post
    Unread state;
    // In the order of the login's lists.
    FIELDS(userflag, protocolId, model, feedback, type, serverId, fromId, fromName, fromVipLevel, toId, toName,
        toVipLevel, content, time, date, authId, guildId, head, image, shortName, isUseGold, longitude, latitude,
        castleLevel, special, state)

    // On an alliance's board: the flag of its members, 0 for guests.
    std::optional<int> banner;

    bool isSystem() const { return type == announcement || type == newMember || type == allianceNews; }
    std::string headIcon() const;  // a built-in picture
};
using ChatLines = std::vector<ChatLine>;

// The lines of a room come in groups with consecutive ids.
class ChatRoom {
public:
    struct Kind {
        bool isKingdom, isBattleField;
        std::string_view message, type;  // asks for a group
        size_t groupSize;
    };
    explicit ChatRoom(Kind kind) : kind(kind) {}

    int64_t newestGroup = 0;
    int unread = 0;                // its screen sets this back to 0, also with each line that it shows
    std::optional<ChatLine> horn;  // the newest announcement

    const ChatLine* last() const;    // the newest line that the player wants to read; null for none
    std::string getMessage() const;  // the same for the ticker

    // `then` gets the lines; none for a group before the first. It isn't called when the server can't be asked;
    // `finished` always is.
    using Then = std::function<void(int64_t group, const ChatLines& lines)>;
    void getGroup(int64_t group, Then then, std::function<void()> finished = {});

    void setData(const Value& newestGroup, ChatLines lines);
    void add(const Value& line);  // a new one

private:
    const ChatLines& keep(int64_t group, ChatLines lines);
    void setHorn(const ChatLine& line);

    Kind kind;
    std::map<int64_t, ChatLines> groups;
};

class ChatRoomProxy : public Owner {
public:
    ChatRoomProxy();  // whoever changes his alliance hears another room

    ChatRoom world{{true, false, "Chat_Room_Kingdom_Group", "", 20}};
    ChatRoom guild{{false, false, "Chat_Room_Alliance_Group", "", 20}};
    ChatRoom battleField{{true, true, "Get_BattleField_Chat", "world", 10}};
    ChatRoom battleFieldGuild{{false, true, "Get_BattleField_Chat", "alliance", 10}};

    void setData(const Value& player);                 // of the login
    void loadBattleField(std::function<void()> then);  // at once when its rooms are here

private:
    int64_t guildId = 0;  // whose room it is
    bool battleFieldLoaded = false;
};

namespace proxy {
inline ChatRoomProxy& chatRoomProxy = stateObject<ChatRoomProxy>();
}
