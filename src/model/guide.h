// How far the player is in the tutorial: a line of steps, each cut into sub-steps, and a few optional ones beside it.
#pragma once
#include "model/state.h"

namespace Guide {
enum Step {
    NEWBEE_ANIMATION = 1,
    BATTLE_REPORT = 2,
    BUILD_STABLE = 3,
    TRAIN_CAVALRY = 4,
    SPEED_CAVALRY = 5,
    GAIN_CAVALRY = 6,
    MARCH = 7,
    BIULD_BARRACKS = 8,
    TRAIN_INFANTRY = 9,
    ENTER_WORLD = 10,
    BUILD_FARM = 11,
    CLAIM_REWARD = 12,
    FINISH_GUIDE = 13,  // below it the main tutorial is running
    BUILD_SAWMILL = 14,
    CASTLE_LEVEL_UP = 17,
    TOUCH_CAPITAL_TIP = 18,
    RESEARCH = 21,
    USE_GOODS = 31,
    UPGRADEHERO = 41,
    EXPLORE = 51,
    HIRE_HERO_1 = 61,
    REFRESH_HERO = 62,
    HIRE_HERO_2 = 63,
    SET_DEFENDER = 64,
    CHANGE_STEP = 999,  // from here on it is over,
    CHAPTER_END = 1000,
    CHAPTER_ONE = 1001  // but for the chapters
};
}  // namespace Guide

class GuideProxy : public Owner {
public:
    void setData(int step, int chapter);  // of the login; a repeated one keeps what the server hasn't heard of yet
    void setFlag(int done) {
        if (isTold) flag = done;
    }

    int getStep() const { return step; }
    int getSubStep() const { return subStep; }
    void setSubStep(int subStep) { this->subStep = subStep; }
    void finishSubStep(int subStep = 0);  // the present one unless given
    void setStep(int step, int type = 0, int chapter = 0);
    void finishStep(int step = 0);
    bool isPending(int step) const;  // an optional one that the player hasn't done
    bool isLed() const;              // step by step, as every new lord: he needs no other signs

    // Announces a chapter that the player hasn't had yet, after so many seconds; then the next step, if any.
    void setChapterStep(int newChapter, int next = 0, double delay = 0);
    inline static std::function<void(int chapter)> showChapter;

private:
    void tell(int type = 0);

    int step = 0, subStep = 0, chapter = 0;
    int flag = 0;        // optional steps done, a bit each
    bool isTold = true;  // the server knows the step
};

namespace proxy {
inline GuideProxy& guideProxy = stateObject<GuideProxy>();
}
