/*
 * Runs a chat room over one of four shared ChatRoom records, chosen by kingdom or alliance and by
 * battle field or not. Older lines come in numbered groups, asked for from the newest downwards,
 * while new ones arrive by notice through hear(). After a new login catchUp() either joins the
 * missed lines to those shown or starts over. openRoom() is the way in, and the tabs use it too,
 * to swap one room for the other.
 */
#include "chat/room.h"

#include "engine/notice.h"
#include "model/global.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/effects/horn.h"
#include "ui/popups/toast.h"

using proxy::chatRoomProxy, proxy::userProxy;

static ChatRoom& roomOf(bool isKingdom, bool isField) {
    if (isField) return isKingdom ? chatRoomProxy.battleField : chatRoomProxy.battleFieldGuild;
    return isKingdom ? chatRoomProxy.world : chatRoomProxy.guild;
}

Room::Room(std::string_view file, bool isKingdom, bool isField)
    : Talk(file, 105316),
      isKingdom(isKingdom),
      isField(isField),
      room(roomOf(isKingdom, isField)),
      nextGroup(room.newestGroup),
      newestGroup(room.newestGroup) {
    for (auto [name, label, ofKingdom] :
        {std::tuple{"btn_kingdom", 108533, true}, std::tuple{"btn_alliance", 108555, false}}) {
        auto& tab = layout.find<Button>(name);
        tab.setTitle(text(label));
        if (ofKingdom == isKingdom) {
            tab.setEnabled(false);
            tab.setBright(false);
            tab.title().setColor(COLOR_INK);
            tab.title().setOutline(0);
        }
        tab.onTap([ofKingdom = ofKingdom] {
            global.followsKingdom = ofKingdom;
            openRoom(true);
        });
    }
    // Also what comes while another screen lies over this one.
    listenAlways(this, isKingdom ? notice::CHAT_ROOM_KINGDOM : notice::CHAT_ROOM_ALLIANCE, [this](const Value& data) {
        if (data["isBattleField"].flag() == this->isField) hear(data["chat"]);
    });
    listenAlways(this, notice::LOGGED_IN_AGAIN, [this](const Value&) {
        // On the battle field the room's record is loaded first, since catchUp() relies on its
        // newest group number.
        auto then = on(this, [this] { catchUp(); });
        this->isField ? chatRoomProxy.loadBattleField(then) : then();
    });
    loadOlder();
}

// In the kingdom's room an announcement only runs as a horn and is not listed, while a horn or a
// joinUs line does both. The unread count is cleared only while the screen is awake, so lines
// heard beneath another screen stay counted.
void Room::hear(const Value& record) {
    const auto line = read<ChatLine>(record);
    const bool isNews = isKingdom && line.type == ChatLine::announcement;
    if (isNews || (isKingdom && (line.type == ChatLine::horn || line.type == ChatLine::joinUs)))
        PopupHorn::push(record);
    if (awake()) room.unread = 0;
    if (!isNews) list.addNew(line);
    newestGroup = room.newestGroup;
}

// Who reads older lines goes on reading, unless the server has forgotten some and counts its groups anew.
void Room::catchUp() {
    // The exchange hands back the number held before. From 40 to 42 the count went on, from 40 to
    // 3 it began anew, and then no overlap is looked for.
    const bool isCountedAnew = room.newestGroup < std::exchange(newestGroup, room.newestGroup);
    room.getGroup(newestGroup, on(this, [this, isCountedAnew](int64_t, const ChatLines& newest) {
        if (!isCountedAnew && list.addMissed(newest)) return;
        nextGroup = newestGroup;
        beginAnew();
    }));
}

// Fetches one group and moves nextGroup below it: asked for 12 and given 9, the next is 8. A
// negative group is the end, and so is an empty one other than the newest.
void Room::askOlder() {
    auto show = [this](int64_t group, ChatLines lines) {
        nextGroup = std::min(group, nextGroup) - 1;
        // The newest group may have just begun.
        const bool isEnd = group < 0 || (lines.empty() && group != room.newestGroup);
        // Comes after isEnd is settled, or a group of nothing but empty lines would pass for the
        // end.
        if (isKingdom) std::erase_if(lines, [](const ChatLine& line) { return line.content.empty(); });
        showOlder(lines, isEnd);
        hasAnswer = true;
    };
    hasAnswer = false;
    room.getGroup(nextGroup, on(this, show), on(this, [this] {
        // loaded() goes first, as loadOlder() does nothing while a load is running. Short groups
        // are then followed by more until the view is full; without an answer it stops, so a
        // failing request is not repeated endlessly.
        loaded();
        if (hasAnswer && !list.isFull()) loadOlder();
    }));
}

void openRoom(bool inPlace) {
    const bool isField = userProxy.isNowInBattleField();
    auto open = [inPlace](auto& door, auto... arguments) {
        if (inPlace) door.replace(arguments...);
        else door.push(arguments...);
    };
    // The alliance's room needs an alliance: without one the player gets a message on the battle
    // field and the screen for joining elsewhere.
    if (!global.followsKingdom && !userProxy.guildId) {
        if (isField) Toast::show(text(-2231));
        else open(cls::SceneJoinUnion);
        return;
    }
    auto enter = [open, isField] {
        if (global.followsKingdom) open(cls::SceneChatRoomKingdom, false, isField);
        else open(cls::SceneChatRoomAlliance, isField);
    };
    if (isField) chatRoomProxy.loadBattleField(enter);
    else enter();
}
