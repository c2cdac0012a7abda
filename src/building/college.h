// What the screens of the college share.
#pragma once
#include "link/request.h"
#include "ui/cells/countdown.h"
#include "ui/doors/city.h"

void showResearch(const Node& popup, int code);                      // what it is, and what its levels bring
void sendStudy(const Value& content, Request::Callbacks callbacks);  // the state follows the answer

// Has a study end in time while the screen covers the city, whose own bar over the college sleeps.
void watchStudy(Node& screen);
Countdown studyTime();
void speedUpStudy(std::function<void()> done = {});  // for gold
