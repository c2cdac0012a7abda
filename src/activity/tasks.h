// What the tasks of events have in common.
#pragma once
#include "ui/cells/claimrow.h"

void goToTask(int type, int value);  // where a task of that completeType and completeValue2 is done

std::string progressOf(int64_t done, int64_t target);
constexpr Claim::State claimState(int step) {  // -1 to claim, -2 claimed, else how far it is
    return step == -1 ? Claim::Ready : step == -2 ? Claim::Taken : Claim::Open;
}

// Brings a claimed reward to the player, as far as the reply doesn't tell what he has now.
void collectReward(const Value& reward, const Value& reply);
