/*
 * Ends the tutorial's present step when a request it depends on has failed. A table pairs a
 * request's message with the steps and sub-steps at which its loss matters; a failure at another
 * moment leaves the tutorial alone.
 */
#include "ui/guide/break.h"

#include "model/guide.h"
#include "ui/popups/alert.h"

using namespace Guide;

static bool breaks(std::string_view message, int step, int subStep) {
    struct Row {
        std::string_view message;
        int step, subStep;  // 0: any
    };
    static constexpr Row rows[] = {{"Building_Build", BUILD_FARM, 3}, {"Building_Build", BUILD_SAWMILL, 2},
        {"Building_Build", BUILD_STABLE, 2}, {"Building_Build", BIULD_BARRACKS, 2},
        {"Building_Training", TRAIN_CAVALRY, 0}, {"Building_Training", TRAIN_INFANTRY, 0},
        {"Building_Upgrade", CASTLE_LEVEL_UP, 2}, {"Building_Complete", BUILD_FARM, 5},
        {"Building_Complete", BUILD_SAWMILL, 4}, {"Building_Upgrade_Complete", CASTLE_LEVEL_UP, 4},
        {"Guide_Get_Farm", ENTER_WORLD, 4}, {"Hero_Defense", SET_DEFENDER, 2}, {"Hero_Defense", SET_DEFENDER, 3},
        {"Hero_Hire", HIRE_HERO_1, 2}, {"Hero_Hire", HIRE_HERO_2, 2}, {"Hero_Refresh", REFRESH_HERO, 2},
        {"Building_Training_SpeedUp", SPEED_CAVALRY, 2}};
    return std::any_of(std::begin(rows), std::end(rows), [&](const Row& row) {
        // A row with sub-step 0 fits the whole step: a failed Building_Training breaks
        // TRAIN_CAVALRY anywhere, while a failed Building_Build breaks BUILD_FARM only at sub-step
        // 3.
        return row.message == message && row.step == step && (!row.subStep || row.subStep == subStep);
    });
}

void checkGuideBreak(std::string_view message) {
    auto& guide = proxy::guideProxy;
    if (!breaks(message, guide.getStep(), guide.getSubStep())) return;
    guide.finishStep();
    Alert::showConnectionLost(true);
}
