// How often a notice is fired meanwhile.
#pragma once
#include "engine/notice.h"

inline int heard(std::string_view notice, const std::function<void()>& act) {
    Owner ear;
    int times = 0;
    listen(&ear, notice, [&](const Value&) { ++times; });
    act();
    return times;
}
