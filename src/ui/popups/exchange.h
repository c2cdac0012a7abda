// At Christmas the lord trades pieces of snow for looks of his castle.
#pragma once
#include <functional>

void openExchange();  // asks the server what there is
