// What members of the alliance do for the player.
#pragma once
#include "model/state.h"

class HelpProxy : public Owner {
public:
    void toastMessage(const Value& help);  // a job of his ends sooner
};

namespace proxy {
inline HelpProxy& helpProxy = stateObject<HelpProxy>();
}
