/*
 * Turns Clip tags into keyframed clips and plays them on a layout's nodes. Each playback is one
 * State, owned by the Timeline and watched weakly by the Step that runs as an action of the root.
 * The Step passes elapsed time on as frames; the State interpolates the poses, writes them to the
 * nodes and then tells the events passed. A counter goes up with each start and stop, and code
 * that runs after a callback compares it to learn that its playback is over.
 */
#include "engine/timeline.h"

#include "engine/action.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/markup.h"

static constexpr float FRAMES = 60;  // a second

namespace {

// The order must match the words in PROPERTIES, because readTrack casts a word's index straight to
// this enum.
enum class Property { Move, Scale, Rotation, Opacity, Tint, Visible, Picture };
constexpr std::string_view PROPERTIES = "move scale rotation opacity tint visible picture";

// One shape for each kind of value: up to three numbers, or a picture. Comparing whole poses lets
// State::set skip writes that change nothing.
struct Pose {
    std::array<float, 3> numbers{};
    PicturePtr picture = {};
    bool operator==(const Pose&) const = default;
};

struct KeyFrame {
    float frame;
    Pose value;
};

}  // namespace

// Playback keeps plain pointers to clips and their tracks, so the list mustn't change or go away
// while a State uses it.
struct Clip {
    struct Track {
        std::string node;  // empty for the layout itself
        Property property;
        std::vector<KeyFrame> keys;
        // Null means linear, as poseAt then uses the progress unchanged.
        Easing ease;
    };
    struct Event {
        float frame;
        std::string name;
    };

    std::string name;
    // In frames: the latest end of the tracks and events, unless the tag gives its own.
    float length = 0;
    std::vector<Track> tracks;
    std::vector<Event> events;
};

// Move starts at zero since its keys are offsets from wherever the node stands. The unchecked cast
// for Picture relies on start leaving out nodes that aren't images.
static Pose poseOf(const Node& node, Property property) {
    Color tint = node.tint();
    switch (property) {
        case Property::Move: return {};
        case Property::Scale: return {{node.scale().x, node.scale().y}};
        case Property::Rotation: return {{node.rotation()}};
        case Property::Opacity: return {{float(node.opacity())}};
        case Property::Tint: return {{float(tint.r), float(tint.g), float(tint.b)}};
        case Property::Visible: return {{float(node.visible())}};
        case Property::Picture: return {{}, static_cast<const Image&>(node).picture()};
    }
    return {};
}

// Only Move needs `before`: going from offset 10 to 15 shifts the node by 5. The other properties
// are overwritten.
static void set(Node& node, Property property, const Pose& now, const Pose& before) {
    auto [a, b, c] = now.numbers;
    // Rounds to nearest and clamps first, since an ease may overshoot: 127.5 gives 128, -3 gives
    // 0, and 260 gives 255 instead of wrapping round.
    auto byte = [](float f) { return uint8_t(std::clamp(f + 0.5f, 0.f, 255.f)); };
    switch (property) {
        // What others move meanwhile stays moved.
        case Property::Move:
            return node.setPosition(node.position() + Vec2{a - before.numbers[0], b - before.numbers[1]});
        case Property::Scale: return node.setScale(a, b);
        case Property::Rotation: return node.setRotation(a);
        case Property::Opacity: return node.setOpacity(byte(a));
        case Property::Tint: return node.setTint({byte(a), byte(b), byte(c)});
        case Property::Visible: return node.setVisible(a != 0);
        case Property::Picture: return static_cast<Image&>(node).setPicture(now.picture);
    }
}

// Needs at least one key, sorted by frame. Before the first key its value holds, after the last
// key that one's. With keys 0:10 and 30:40, frame 12 is 0.4 of the way and gives 22.
static Pose poseAt(const Clip::Track& track, float frame) {
    auto& keys = track.keys;
    // Finds the first key strictly later than the frame. Of several keys on one frame the last
    // therefore counts, and the division below can't be by zero.
    auto next =
        std::upper_bound(keys.begin(), keys.end(), frame, [](float at, const KeyFrame& key) { return at < key.frame; });
    if (next == keys.begin()) return next->value;
    auto& last = *(next - 1);
    // Pictures can't be blended, so one holds until the next key.
    if (next == keys.end() || last.value.picture) return last.value;
    float progress = (frame - last.frame) / (next->frame - last.frame);
    if (track.ease) progress = track.ease(progress);
    Pose value;
    for (size_t i = 0; i < 3; ++i)
        value.numbers[i] = last.value.numbers[i] + (next->value.numbers[i] - last.value.numbers[i]) * progress;
    return value;
}

struct Timeline::State {
    struct Moving {
        Weak<Node> node;
        const Clip::Track* track;
        // `rest` is the pose before the clip began, `now` the one written last. For Move they are
        // offsets, so going back to rest takes away only what the clip added.
        Pose rest, now;
    };

    Weak<Node> root;
    Clips clips;
    const Clip* clip = nullptr;
    std::vector<Moving> moving;
    PlayOptions options;
    float from = 0, to = 0, frame = 0, heard = 0;  // events up to there are told
    int plays = 0;                                 // counts them, to know when another has begun
    bool isPlaying = false, isPaused = false;

    void set(Moving& each, const Pose& value) {
        // Compares with what the clip wrote last, not with the node: a value set by other code
        // stays until the clip's own value changes.
        if (value == each.now || !each.node) return;
        ::set(*each.node, each.track->property, value, each.now);
        each.now = value;
    }
    void show() {
        for (auto& each : moving) set(each, poseAt(*each.track, frame));
    }
    // Tells events after `heard` up to and including `until`, so successive calls don't repeat
    // one. They come in the order of the clip's list, not sorted by frame.
    bool tell(float until) {  // false once another clip plays
        const int play = plays;
        // The handler is copied because it may call play, which replaces the options while it
        // runs. A stop from the handler also ends the loop here.
        for (auto& event : clip->events)
            if (auto f = options.event; f && event.frame > heard && event.frame <= until) {
                f(event.name);
                if (play != plays) return false;
            }
        heard = until;
        return true;
    }
    // Takes frames, not seconds. Looping over 0 to 20 from frame 18, a step of 5 tells events up
    // to 20, wraps to 3, shows that pose and tells events up to 3.
    void advance(float passed) {
        const float length = to - from;
        // Whole rounds are dropped, so one subtraction below is enough to wrap: with length 20, 45
        // frames count as 5.
        frame += options.loop && length > 0 ? std::fmod(passed, length) : passed;
        if (frame >= to && options.loop) {
            // A looped single frame has nothing to wrap; it is held and keeps counting as playing.
            if (length <= 0) return void(frame = to);
            if (!tell(to)) return;
            frame -= length;
            heard = from - 0.5f;
        }
        frame = std::min(frame, to);
        show();
        if (!tell(frame) || options.loop || frame < to) return;
        // Cleared before the handler runs, as that may start another clip, whose own flag must
        // survive.
        isPlaying = false;
        if (auto f = options.ended) f();
    }
};

// Runs as an action of the layout: it waits, stops and ends with those.
class Timeline::Step : public Action::Step {
public:
    // Remembers the count of its own playback, so start must raise the counter before it makes the
    // step.
    explicit Step(const std::shared_ptr<State>& state) : playing(state), play(state->plays) {}
    // When the layout drops the action, the clip no longer counts as playing, unless a newer
    // playback has taken over.
    ~Step() override {
        if (auto state = mine()) state->isPlaying = false;
    }
    double advance(Node&, double dt) override {
        // This shared pointer keeps the State alive through the callbacks, even if one of them
        // destroys the Timeline.
        auto state = mine();
        if (!state) return dt;
        if (!state->isPaused) state->advance(float(dt) * FRAMES);
        // Checked again because a callback may have started or stopped a clip. A paused clip still
        // gives -1 and so stays in place.
        return state->plays == play && state->isPlaying ? -1 : 0;
    }

private:
    std::shared_ptr<State> mine() const {
        auto state = playing.lock();
        return state && state->plays == play ? state : nullptr;
    }
    std::weak_ptr<State> playing;
    int play;
};

// Null clips become an empty list, so the other methods can use the pointer unchecked.
Timeline::Timeline(Node& root, Clips clips) : state(std::make_shared<State>()) {
    state->root = root;
    state->clips = clips ? std::move(clips) : std::make_shared<std::vector<Clip>>();
}

// The root is shared too, but not position, options or moved nodes: the copy begins idle.
Timeline::Timeline(const Timeline& other) : state(std::make_shared<State>()) {
    state->root = other.state->root;
    state->clips = other.state->clips;
}

// The first of equal names wins. The pointer lasts as long as the list.
static const Clip* findClip(const std::vector<Clip>& clips, std::string_view name) {
    auto found = std::find_if(clips.begin(), clips.end(), [&](const Clip& clip) { return clip.name == name; });
    return found == clips.end() ? nullptr : &*found;
}

bool Timeline::has(std::string_view clip) const { return findClip(*state->clips, clip); }

// An unknown name is logged, and whatever plays now goes on undisturbed.
void Timeline::play(std::string_view name, PlayOptions options) {
    if (const Clip* clip = findClip(*state->clips, name)) return start(*clip, 0, clip->length, std::move(options));
    log("There is no clip \"{}\" in \"{}\"", name, state->root ? state->root->name() : "");
}

void Timeline::play(int from, int to, PlayOptions options) {
    if (!state->clips->empty()) start(state->clips->front(), float(from), float(to), std::move(options));
}

void Timeline::start(const Clip& clip, float from, float to, PlayOptions options) {
    if (!state->root) return;
    // The old clip must be undone before the new poses are read below, or its halfway state would
    // be taken for the new rest.
    for (auto& each : state->moving) state->set(each, each.rest);
    state->moving.clear();
    for (auto& track : clip.tracks) {
        Node* node = track.node.empty() ? state->root.get() : state->root->seek(track.node);
        // Tracks without a matching node are left out. The dynamic cast is what makes the static
        // casts in poseOf and set valid.
        if (!node || (track.property == Property::Picture && !dynamic_cast<Image*>(node))) continue;
        Pose now = poseOf(*node, track.property);
        state->moving.push_back({node, &track, now, now});
    }
    state->clip = &clip;
    state->options = std::move(options);
    state->from = state->frame = from;
    state->to = to;
    // Half a frame early, so that an event exactly on the first frame is still told: from 10,
    // `heard` is 9.5.
    state->heard = from - 0.5f;
    state->isPaused = false;
    ++state->plays;
    state->isPlaying = true;
    // Shows the first pose at once; events on that frame wait for the first advance.
    state->show();
    state->root->run({std::make_unique<Step>(state)});
}

// The higher count makes the running step give up, and `ended` isn't called. The moved nodes stay
// listed, so the next start can still put them back.
void Timeline::stop() {
    ++state->plays;
    state->isPlaying = false;
}

void Timeline::pause() { state->isPaused = true; }
void Timeline::resume() { state->isPaused = false; }
std::string_view Timeline::clip() const { return state->clip ? state->clip->name : std::string_view(); }
bool Timeline::isPlaying() const { return state->isPlaying && !state->isPaused; }
// Adding up float steps can end just short of a whole frame; the margin makes 11.9999 read as 12.
int Timeline::frame() const { return int(state->frame + 0.01f); }

static const std::map<std::string_view, Easing>& easings() {
    // Never freed, so it stays usable while the program shuts down. "jump" keeps progress at 0,
    // which holds each value until the next key.
    static const auto& all =
        *new std::map<std::string_view, Easing>{{"even", nullptr}, {"sine", ease::sineInOut}, {"in", ease::in(2)},
            {"out", ease::out(2)}, {"inOut", ease::inOut(2)}, {"backIn", ease::backIn}, {"backOut", ease::backOut},
            {"bounceIn", ease::bounceIn}, {"bounceOut", ease::bounceOut}, {"jump", [](float) { return 0.f; }}};
    return all;
}

// Returns null on success, else the form the text should have had. The value may be half filled on
// failure, so callers must discard it then.
static const char* read(std::string_view text, Property property, Pose& value) {
    auto& [a, b, c] = value.numbers;
    const char* form = nullptr;
    if (property == Property::Move || property == Property::Scale) {
        Vec2 both;
        form = read(text, both);
        a = both.x, b = both.y;
    } else if (property == Property::Tint) {
        Color color;
        form = read(text, color);
        a = color.r, b = color.g, c = color.b;
    } else if (property == Property::Visible) {
        bool visible = false;
        form = read(text, visible);
        a = visible;
    } else if (property == Property::Picture) {
        value.picture = picture(text);
    } else {
        form = read(text, a);
    }
    return form;
}

// "soldier/walk{00-08}.png" stands for nine pictures, each for as many frames. Gives the frame after the last.
static float readSeries(std::string_view text, float each, std::vector<KeyFrame>& keys) {
    std::string form(text);
    size_t open = form.find('{');
    int first = 0, last = 0;
    if (open == form.npos || std::sscanf(form.c_str() + open, "{%d-%d}", &first, &last) != 2) return -1;
    // The width of the first number sets the zero padding: "{00-08}" gives 2, so names run from 00
    // to 08. Searching from the brace skips any dash before it.
    size_t digits = form.find('-', open) - open - 1, end = form.find('}', open) + 1;
    // With nine pictures of 6 frames each, keys fall on 0, 6 and so on to 48, and the result is
    // 54.
    for (int i = first; i <= last; ++i)
        keys.push_back({float(i - first) * each,
            {{}, picture(fmt::format("{}{:0{}}{}", form.substr(0, open), i, digits, form.substr(end)))}});
    return float(last - first + 1) * each;
}

// Each attribute besides node, ease and each becomes a track of its own. An unknown ease or a bad
// `each` rejects the whole tag, a bad word only itself.
static void readTrack(const Tag& tag, Clip& clip) {
    auto ease = easings().find(tag["ease"].empty() ? "even" : tag["ease"]);
    if (ease == easings().end()) {
        std::vector<std::string_view> names;
        for (auto& [name, easing] : easings()) names.push_back(name);
        return fault(tag, "there is no ease \"{}\"{}", tag["ease"], guess(tag["ease"], names));
    }
    // Six frames a picture make ten pictures a second.
    float each = 6;
    if (!tag["each"].empty() && read(tag["each"], each))
        return fault(tag, "each=\"{}\" should be a number", tag["each"]);

    for (auto& [name, course] : tag.attributes) {
        if (name == "node" || name == "ease" || name == "each") continue;
        int index = wordIndex(name, PROPERTIES);
        if (index < 0) {
            fault(tag, "a Track has no {}; it has {}", name, PROPERTIES);
            continue;
        }
        Clip::Track track{std::string(tag["node"]), Property(index), {}, ease->second};
        for (std::string_view rest = course; !rest.empty();) {
            auto word = rest.substr(0, rest.find(' '));
            // Also takes the space after the word; the minimum covers the last word, which has
            // none. Double spaces yield empty words, skipped below.
            rest.remove_prefix(std::min(word.size() + 1, rest.size()));
            if (word.empty()) continue;
            if (float end = track.property == Property::Picture ? readSeries(word, each, track.keys) : -1; end >= 0) {
                // The end counts, not the last key, so the last picture shows as long as the
                // others.
                clip.length = std::max(clip.length, end);
                continue;
            }
            // Splits at the first colon only, so a value may contain more of them.
            size_t colon = word.find(':');
            KeyFrame key{};
            const char* form = colon == word.npos || read(word.substr(0, colon), key.frame)
                                   ? "frame:value"
                                   : read(word.substr(colon + 1), track.property, key.value);
            if (form) fault(tag, "{}: \"{}\" should be {}", name, word, form);
            if (!form) track.keys.push_back(std::move(key));
        }
        // poseAt reads the first key unasked, so an empty track mustn't get into the clip.
        if (track.keys.empty()) continue;
        // Stable, so keys on the same frame keep their written order and the later one wins in
        // poseAt.
        std::stable_sort(track.keys.begin(), track.keys.end(), [](auto& a, auto& b) { return a.frame < b.frame; });
        clip.length = std::max(clip.length, track.keys.back().frame);
        clip.tracks.push_back(std::move(track));
    }
}

Clips readClips(const std::vector<Tag>& tags, const std::function<bool(std::string_view)>& known) {
    std::vector<Clip> clips;
    for (auto& tag : tags) {
        if (tag.kind != "Clip") continue;
        Clip clip{std::string(tag["name"])};
        for (auto& child : tag.children) {
            if (child.kind == "Event") {
                float frame = 0;
                if (read(child["frame"], frame)) fault(child, "frame=\"{}\" should be a number", child["frame"]);
                clip.events.push_back({frame, std::string(child["name"])});
                // Playback stops at the length, so it must reach the last event for that to be
                // told.
                clip.length = std::max(clip.length, frame);
            } else if (child.kind != "Track") {
                fault(child, "a Clip has no {}; it has Track and Event", child.kind);
            } else if (!child["node"].empty() && !known(child["node"])) {
                fault(child, "there is no node \"{}\"", child["node"]);
            } else {
                readTrack(child, clip);
            }
        }
        // Read after the children, so it overrides the length found from them: keys up to 30 with
        // frames="60" hold their last pose for another 30 frames.
        if (!tag["frames"].empty() && read(tag["frames"], clip.length))
            fault(tag, "frames=\"{}\" should be a number", tag["frames"]);
        clips.push_back(std::move(clip));
    }
    return clips.empty() ? nullptr : std::make_shared<const std::vector<Clip>>(std::move(clips));
}
