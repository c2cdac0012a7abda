// The player sends a hero away, once he has agreed.
#pragma once
#include <functional>

void dismissHero(int code, std::function<void()> gone);
