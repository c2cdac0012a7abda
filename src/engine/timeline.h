// Plays the clips of a layout: how its nodes move, turn, fade and change their pictures, 60 frames a second.
//   layout.timeline().play("walk3", {.loop = true});
#pragma once
#include "engine/node.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

struct Clip;
struct Tag;
using Clips = std::shared_ptr<const std::vector<Clip>>;

struct PlayOptions {
    bool loop = false;
    std::function<void(std::string_view name)> event = {};  // a frame that the clip gives a name to
    std::function<void()> ended = {};                       // not when another clip takes its place
};

class Timeline {
public:
    Timeline(Node& root, Clips clips);
    Timeline(const Timeline& other);  // plays the same clips, independently of the other
    Timeline& operator=(const Timeline&) = delete;

    // What the clip before has changed goes back to where it was.
    void play(std::string_view clip, PlayOptions options = {});
    void play(int fromFrame, int toFrame, PlayOptions options = {});  // of the first clip; a single frame is held
    void stop();                                                      // everything stays as it is now
    void pause();
    void resume();

    bool has(std::string_view clip) const;
    std::string_view clip() const;  // the one that plays, or has played last
    bool isPlaying() const;
    int frame() const;

private:
    struct State;
    class Step;
    void start(const Clip& clip, float from, float to, PlayOptions options);

    std::shared_ptr<State> state;
};

// The <Clip> tags among these, or null; `known` tells whether the layout has a node of that name.
Clips readClips(const std::vector<Tag>& tags, const std::function<bool(std::string_view)>& known);
