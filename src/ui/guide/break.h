// A tutorial step that waits for a request can't go on once that has failed: it ends, and the player may start anew.
#pragma once
#include <string_view>

void checkGuideBreak(std::string_view failedMessage);
