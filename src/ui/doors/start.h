// The doors of the start.
#pragma once
#include "ui/door.h"

namespace cls {

inline ScreenDoor<std::string> SceneLoading{"SceneLoading"};
inline PopupDoor<std::function<void()>> LyaerGdpr{"LyaerGdpr"};                         // what follows consent
inline PopupDoor<std::string, std::function<void()>> LayerLoginFail{"LayerLoginFail"};  // what it says, the retry
inline PopupDoor<> PopupUpdate{"PopupUpdate"};
inline PopupDoor<> LayerVerChange{"LayerVerChange"};

}  // namespace cls
