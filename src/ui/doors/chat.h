// The doors of the chat.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

namespace cls {

inline DoorTo<Node> SceneFooterNode{"SceneFooterNode"};       // the newest lines, in a bar over the map
inline DoorTo<Node, std::string> SpokenWords{"SpokenWords"};  // what a lord has said, for a bubble over the map
inline ScreenDoor<Value> SceneChat{"SceneChat"};              // with a lord {uid, name}; uid 0 is the moderator
inline ScreenDoor<bool, bool> SceneChatRoomKingdom{"SceneChatRoomKingdom"};  // with a horn; of the battle field
inline ScreenDoor<bool> SceneChatRoomAlliance{"SceneChatRoomAlliance"};      // of the battle field
inline ScreenDoor<bool> SceneChatAlliance{"SceneChatAlliance"};  // letters to all its members, or to the whole kingdom
inline ScreenDoor<> SceneBlock{"SceneBlock"};

}  // namespace cls
