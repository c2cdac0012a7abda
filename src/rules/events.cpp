/*
 * Turns the reward list of a task into a map of counts by item code.
 */
#include "rules/events.h"

#include "tables/offers.h"

Value rewardOf(const OperateTaskRow& task) {
    Value reward = Value::map({});
    for (auto& [thing, count] : task.reward) {
        const std::string code = std::to_string(thing.code);
        // Quality 0 adds no suffix, so such things go by their bare code.
        reward = reward.with(thing.quality ? fmt::format("{}|{}", code, thing.quality) : code, count);
    }
    return reward;
}
