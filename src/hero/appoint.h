// Who is to hold a post of a building.
#pragma once
#include <functional>

// `holder` is there now, 0 for nobody. Others can take his place; `chosen` gets the hero's code.
void chooseForPost(int building, int holder, std::function<void(int code)> chosen);
