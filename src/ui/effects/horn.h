// News that run through a banner at the top, one after the other.
#pragma once
#include "engine/value.h"

#include <string>

namespace PopupHorn {
enum Type { ANNOUNCEMENT = 0, NOTICE = 1 };  // an announcement runs five times; chat lines have types of their own

// {type, content, fromName}
void push(const Value& message);
void checkQueue();  // the city, the world and the battle field call it when they are entered
}  // namespace PopupHorn
