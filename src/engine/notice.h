// App-wide notices: fired by name, delivered at once to all who listen.
#pragma once
#include "engine/owner.h"
#include "engine/value.h"

#include <functional>
#include <string_view>

using NoticeHandler = std::function<void(const Value& data)>;

// The handler ends with its owner and is passed over while the owner sleeps.
void listen(Owner* owner, std::string_view notice, NoticeHandler handler);
// The same, but heard also while the owner sleeps.
void listenAlways(Owner* owner, std::string_view notice, NoticeHandler handler);

void fire(std::string_view notice, const Value& data = {});
