/*
 * Leads the player through the steps of the guide and reports them to the server. finishStep marks
 * a step as done, looks up the next and hands it to setStep, which fires the notice and tells the
 * server. Until the server has confirmed the current step, the state here outranks what setData
 * brings.
 */
#include "model/guide.h"

#include "engine/timer.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/notices.h"
#include "model/stateobject.h"

template GuideProxy& stateObject<GuideProxy>();

using namespace Guide;

// Each of these steps has a bit of its own in flag. The others give 0, so isPending is true for
// them at any time.
static int bitOf(int step) {
    switch (step) {
        case EXPLORE: return 1;
        case HIRE_HERO_1: return 2;
        case REFRESH_HERO: return 4;
        case HIRE_HERO_2: return 8;
        case UPGRADEHERO: return 16;
        case SET_DEFENDER: return 32;
        default: return 0;
    }
}

// 0: the step ends without another.
static int stepAfter(int step) {
    // Stands outside the map, which is built only once, so that the setting is read on each call.
    if (step == GAIN_CAVALRY) return config::settings.remote_guide_hero ? HIRE_HERO_1 : MARCH;
    static const std::unordered_map<int, int> next = {{NEWBEE_ANIMATION, BUILD_FARM}, {MARCH, ENTER_WORLD},
        {TRAIN_INFANTRY, CHAPTER_ONE}, {ENTER_WORLD, TOUCH_CAPITAL_TIP}, {BUILD_FARM, BUILD_SAWMILL},
        {FINISH_GUIDE, CHAPTER_END}, {BUILD_SAWMILL, BIULD_BARRACKS}, {CASTLE_LEVEL_UP, BUILD_STABLE},
        {TOUCH_CAPITAL_TIP, CHAPTER_END}, {RESEARCH, CHANGE_STEP}, {USE_GOODS, CHANGE_STEP}, {UPGRADEHERO, CHANGE_STEP},
        {EXPLORE, 0}, {60, 0}, {SET_DEFENDER, MARCH}, {CHAPTER_ONE, CASTLE_LEVEL_UP}};
    auto found = next.find(step);
    return found == next.end() ? step + 1 : found->second;
}

void GuideProxy::setData(int step, int chapter) {
    // The server has not confirmed our step yet, so its own may be older: send ours again instead
    // of taking it.
    if (!isTold) return tell();
    this->step = step;
    this->chapter = chapter;
    subStep = std::max(subStep, 1);
}

void GuideProxy::finishSubStep(int finished) {
    // After finishing 3 comes 4, wherever the player was; 0 finishes the current one.
    subStep = (finished ? finished : subStep) + 1;
    fire(notice::GUIDE_STEP_CHANGED);
}

void GuideProxy::setStep(int next, int type, int newChapter) {
    if (newChapter) chapter = newChapter;
    if (next != step) {
        step = next;
        subStep = 1;
        fire(notice::GUIDE_STEP_CHANGED);
    }
    tell(type);
}

void GuideProxy::tell(int type) {
    isTold = false;
    // A reply counts only if the step is still the one that was sent, since the player may have
    // moved on meanwhile.
    Request::send("Guide_Step_Change",
        {{"guideID", CHANGE_STEP}, {"nextGuideID", step}, {"type", type}, {"guideChapter", chapter}},
        {.success = [this, told = step](const Value&) { isTold = told == step; }});
}

void GuideProxy::finishStep(int finished) {
    if (finished) step = finished;
    flag |= bitOf(step);
    // The bit is that of the finished step, taken before setStep changes it: UPGRADEHERO sends 16.
    // Without a next step nothing is sent.
    if (int next = stepAfter(step)) setStep(next, bitOf(step));
}

bool GuideProxy::isLed() const {
    return step < FINISH_GUIDE || step == BUILD_SAWMILL || step == CASTLE_LEVEL_UP || step == TOUCH_CAPITAL_TIP ||
           step == CHAPTER_ONE || (step >= HIRE_HERO_1 && step <= SET_DEFENDER);
}

void GuideProxy::setChapterStep(int newChapter, int next, double delay) {
    if (newChapter <= chapter) return;
    auto announce = [=, this] {
        if (showChapter) showChapter(newChapter);
        // setStep raises the chapter, so with `next` 0 it is only shown. A delay of 5 shows it at
        // 5 and changes the step at 6.
        if (next) after(this, 1, [=, this] { setStep(next, 0, newChapter); });
    };
    if (delay > 0) after(this, delay, announce);
    else announce();
}

bool GuideProxy::isPending(int step) const { return !(flag & bitOf(step)); }
