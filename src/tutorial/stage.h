// Plays the tutorial over the city, the world and the screens that open there. What happens in it stands in steps.cpp:
// a step is a row of beats, one a sub-step.
#pragma once
#include "engine/timer.h"
#include "ui/bases.h"
#include "ui/door.h"

#include <functional>
#include <vector>

// What the player touches on his way.
struct Place {
    std::function<Node*()> find;         // null while it isn't there
    std::function<void()> touched = {};  // in place of what it does itself
    std::function<int()> site = {};      // of the city: the view goes there first
};

// The player is told something, then the way is shown: at any time to the last of the places that is there. The beat
// ends once that holds which it is about, whoever has brought it about. One without it ends once he has gone the way.
struct Beat {
    int words = 0;
    double delay = 0;                       // before them
    std::vector<const Door*> screens = {};  // where he is told; none: the city or the world
    std::vector<Place> places = {};
    std::function<bool()> isDone = {};
    std::function<void()> begins = {};
};

struct Act {
    std::vector<Beat> beats;
    std::function<bool(int beat)> isNeedless = {};  // the player has done all that already
    bool isAtWill = false;                          // he isn't led there, but where he comes by himself
};
const Act* actOf(int step);  // null: the city and the world have no part in it
const Act* noveltyOf();      // what the castle's new level has brought and he hasn't seen yet

class Stage : public Node {
public:
    Stage();

private:
    struct Cue {
        const Act* act = nullptr;
        int beat = 0;
        bool operator==(const Cue&) const = default;
    };
    Cue present() const;
    void tick();
    void begin(const Cue& now);
    void play(const Beat& beat);
    void speak(const Beat& beat);
    void shield();
    void point(const Place& place);
    void leadAgain(const Beat& beat);
    void next(bool endsStep = false);
    void clear();

    Owner clockwork;  // goes on while another screen lies over this one
    Cue cue;
    Weak<Popup> speech, pointer;
    Weak<Node> veil;
    bool isSaid = false;
    int found = -1, touched = -1;  // of the places
    int viewed = -1;               // whose site is in view
    int idle = 0, tries = 0;       // ticks without a way on; how often he was led once more
    const Act* left = nullptr;     // a novelty that he has been led to
};
