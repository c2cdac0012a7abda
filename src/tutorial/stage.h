// Plays the tutorial over the home city. What happens in it stands in steps.cpp: a step is a row of beats, one a
// sub-step.
#pragma once
#include "city/cityview.h"
#include "engine/timer.h"

#include <functional>
#include <vector>

// What the player has to touch next.
struct Place {
    std::function<Node*(const CityView&)> find;   // null while it isn't there
    std::function<void(CityView&)> touched = {};  // in place of what it does itself
    std::function<int()> site = {};               // the view goes there first
};

class Stage : public Node {
public:
    explicit Stage(CityView* view);

    // How a beat goes on to the next one.
    void say(int text, double delay = 0);
    void wait(double seconds);
    // When that holds, whoever has brought it about; without a condition once all places have been touched.
    void lead(std::vector<Place> places, std::function<bool()> isDone = {});

private:
    void begin();
    void goOn();
    void point(Node& control);
    void goToSite(int site, std::function<void()> then);
    void next(bool endsStep = false);
    void showNovelty();

    CityView& view;
    std::pair<int, int> played;  // step and sub-step
    bool isPlaying = false;      // the player can touch only what he is led to
    Weak<Popup> shown;           // who speaks or points now
    Timer novelty;               // until what is new is shown

    bool isLeading = false;
    std::vector<Place> places;
    size_t at = 0;
    bool isInView = false;  // its site
    bool isAgain = false;   // he did not find the way the first time
    std::function<bool()> isDone;
    int idle = 0;  // ticks without a way on
};

using Beat = std::function<void(Stage&)>;
struct Act {
    std::vector<Beat> beats;
    std::function<bool(int subStep)> isNeedless = {};  // the player has done it already
};
const Act* actOf(int number);  // null: the city has no part in it
Place houseItself(int site);   // which opens something without a ring menu
