/*
 * Finds nodes on the screen, touches them through the director, and plays scripts of such steps.
 * Searches go through eachShown(), the overlay before the running scene, front to back.
 * Drive::advance() tries the line at `at` once a frame; a step that is done moves `at` on, one
 * that isn't is tried again in the next frame, until it fails and so ends the script. The times
 * waited, busyAt and movedAt count from the start of the step and go back to 0 with the next.
 */
#include "engine/robot.h"

#include "engine/app.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"

#include <filesystem>
#include <map>
#include <sstream>

static constexpr int FINGER = 77;
static constexpr double PATIENCE = 10;

// Front to back; stops once f says so.
static bool walk(Node& node, const std::function<bool(Node&)>& f) {
    // A hidden node hides what is below it too, so the whole branch is left out.
    if (!node.visible() || node.opacity() == 0) return false;
    // The last child lies in front, and the children lie before their parent, so the node itself
    // comes last.
    for (size_t i = node.children().size(); i > 0; --i)
        if (walk(*node.children()[i - 1], f)) return true;
    return f(node);
}

// The part of the node that can be seen: within the window and within every list around it.
static Rect seenBox(const Node& node) {
    Size window = director().window();
    Rect box = node.windowBox().common({0, 0, window.width, window.height});
    for (Node* above = node.parent(); above; above = above->parent())
        if (above->clips()) box = box.common(above->windowBox());
    return box;
}

static bool isSeen(const Node& node) {
    Rect box = seenBox(node);
    return box.width > 0 && box.height > 0;
}

static void eachShown(const std::function<bool(Node&)>& f) {
    if (walk(director().overlay(), f)) return;
    if (Scene* scene = director().running()) walk(*scene, f);
}

// "site_1/panel" is one below the other.
static bool isCalled(const Node& node, std::string_view path) {
    // Without a slash `cut` is npos, and cut + 1 wraps to 0: the whole path is the name. With
    // several, the last one splits, and what stands before it must be the name of one node.
    const size_t cut = path.rfind('/');
    if (node.name() != path.substr(cut + 1)) return false;
    // "site_1/panel" climbs from the parent of "panel" until "site_1", with any number of nodes
    // between. Without a slash the node stands in for it and the loop below doesn't run.
    const Node* above = cut == path.npos ? &node : node.parent();
    while (above && cut != path.npos && above->name() != path.substr(0, cut)) above = above->parent();
    return above;
}

Node* robot::find(std::string_view name) {
    Node* found = nullptr;
    eachShown([&](Node& node) {
        if (!isCalled(node, name) || !isSeen(node)) return false;
        found = &node;
        return true;
    });
    return found;
}

Node* robot::findLabelled(std::string_view text) {
    Node* found = nullptr;
    eachShown([&](Node& node) {
        if (node.shownText() != text || !isSeen(node)) return false;
        // The text is often on a label within a button: climb to the first node that feels
        // touches. If there is none, found ends as null and the search goes on behind.
        for (found = &node; found && found->touchHandlers().empty();) found = found->parent();
        return found != nullptr;
    });
    return found;
}

std::vector<std::string> robot::texts() {
    std::vector<std::string> all;
    eachShown([&](Node& node) {
        if (auto text = node.shownText(); !text.empty() && isSeen(node)) all.push_back(text);
        return false;
    });
    return all;
}

bool robot::sees(std::string_view text) {
    // The text must lie within one node; a phrase spread over two labels isn't found.
    for (auto& shown : texts())
        if (shown.find(text) != std::string::npos) return true;
    return false;
}

static bool isInside(const Node* node, const Node& whole) {
    while (node && node != &whole) node = node->parent();
    return node;
}

// By what it holds, else by the first around it that feels touches: a cell of a list, a map.
static bool isPressed(const Node& node) {
    const Node* feels = &node;
    while (feels->parent() && feels->touchHandlers().empty()) feels = feels->parent();
    return director().isHeldBy(FINGER, [&](const Node& by) { return &by == feels || isInside(&by, node); });
}

// False, and nothing has happened, when nobody takes the touch, or another than the node meant: it may be covered.
static bool press(Vec2 at, const Node* node) {
    director().press(FINGER, at);
    // The director has to be pressed first, as only then can it be asked who holds the finger.
    // Without a node, whoever holds it will do.
    if (node ? isPressed(*node) : director().isHeldBy(FINGER, [](auto&) { return true; })) return true;
    director().cancel(FINGER);
    return false;
}

void robot::tap(Vec2 at) {
    director().press(FINGER, at);
    director().release(FINGER, at);
}

// The centre of the seen part, not of the node: a cell half cut off by its list is touched where
// it shows.
void robot::tap(const Node& node) { tap(seenBox(node).center()); }

void robot::drag(Vec2 from, Vec2 to) {
    director().press(FINGER, from);
    for (int i = 1; i <= 20; ++i) director().move(FINGER, from + (to - from) * (float(i) / 20));
    director().release(FINGER, to);
}

void robot::pinch(Vec2 around, float from, float to) {
    const auto both = [=](auto touch, float apart) {
        touch(FINGER, around - Vec2{apart / 2, 0});
        touch(FINGER + 1, around + Vec2{apart / 2, 0});
    };
    both([](int finger, Vec2 at) { director().press(finger, at); }, from);
    // From 100 to 200 apart, the tenth move has them 150 apart, 75 to each side of the middle.
    for (int i = 1; i <= 20; ++i)
        both([](int finger, Vec2 at) { director().move(finger, at); }, from + (to - from) * float(i) / 20);
    both([](int finger, Vec2 at) { director().release(finger, at); }, to);
}

void robot::type(const Node& edit, std::string_view text) {
    tap(edit);
    if (auto* target = director().typing()) target->typed(text);
}

// Made at the first call, so steps can be added even while other statics are still being set up.
static auto& addedSteps() {
    static std::map<std::string, std::function<void(const std::string&)>> all;
    return all;
}
static auto& words() {
    static std::map<std::string, std::vector<std::string>> all;
    return all;
}

// A second step of the same verb replaces the first. The verbs of step() and act() are looked at
// earlier, so they can't be replaced here.
void Drive::add(const std::string& verb, std::function<void(const std::string&)> run) {
    addedSteps()[verb] = std::move(run);
}

static std::vector<std::string> linesOf(const std::string& script) {
    std::vector<std::string> lines;
    std::istringstream in(script);
    // Empty lines and those with "#" in front are dropped here, so the step numbers in a failure
    // don't count them.
    for (std::string line; std::getline(in, line);)
        if (!line.empty() && line[0] != '#') lines.push_back(line);
    return lines;
}

// advance() compares the whole line with the word, so it must stand alone there, without
// arguments.
void Drive::addSteps(const std::string& verb, const std::string& steps) { words()[verb] = linesOf(steps); }

Drive::Drive(const std::string& script) : lines(linesOf(script)) {}

void Drive::fail(const std::string& why) { failure = fmt::format("Step {} \"{}\": {}", at + 1, lines[at], why); }

void Drive::retry(const std::string& why) {
    // Starts the calm anew, so the next try comes after a tenth of a second at the earliest and
    // not in each frame.
    busyAt = waited;
    if (waited > PATIENCE) fail(why);
}

void Drive::advance(double dt) {
    if (ended()) return;
    // The word gives way to its lines, and the first of them is played in this same frame. The
    // step numbers after it shift accordingly.
    if (auto word = words().find(lines[at]); word != words().end()) {
        lines.erase(lines.begin() + ptrdiff_t(at));
        lines.insert(lines.begin() + ptrdiff_t(at), word->second.begin(), word->second.end());
    }
    size_t before = at;
    step(lines[at]);
    constexpr double LONGEST_FRAME = 0.05;  // a picture takes long to write: no finger jumps meanwhile
    waited += std::min(dt, LONGEST_FRAME);
    if (at != before) waited = busyAt = movedAt = 0;
}

// Nothing is on its way from the server, and what can be touched there, or anywhere, stands still.
bool Drive::isCalm(std::optional<Vec2> at, const Node* meant) {
    constexpr double CALM = 0.1;
    std::vector<float> lies;
    // The corner of the node meant counts in any case, even if it feels no touches itself.
    if (meant) lies = {meant->windowBox().x, meant->windowBox().y};
    eachShown([&](Node& node) {
        // What lies right in a clipping node moves as a list scrolls, so it counts even when it
        // feels no touches.
        const bool scrolls = node.parent() && node.parent()->clips();
        if (node.touchHandlers().empty() && !scrolls) return false;
        const Rect box = node.windowBox();
        // With a point, what lies elsewhere may move as it likes. For the content of a list the
        // list's own box decides, as a cell may have left the point while the list still runs
        // beneath it.
        if (at ? (scrolls ? node.parent()->windowBox() : box).contains(*at) : isSeen(node))
            lies.insert(lies.end(), {box.x, box.y, box.width, box.height});
        return false;
    });
    // A node that came or went changes the length of the list, and so counts as movement too.
    if (std::exchange(lay, lies) != lies) movedAt = waited;
    if (director().isChanging() || isFetching()) busyAt = waited;
    return (waited - busyAt >= CALM && waited - movedAt >= CALM) || waited > PATIENCE;
}

static bool readPoint(const std::string& text, Vec2& point) {
    // On false, x may have been written already, so the point is of use only on true.
    return std::sscanf(text.c_str(), "%f,%f", &point.x, &point.y) == 2;
}

static bool shoot(const std::string& name) { return takeShot(std::filesystem::path(files::writable()) / name); }

// Time stands still while a picture is written: what takes a moment is seen in full.
static bool film(const std::string& name, int count, int each) {
    constexpr double FRAME = 1 / 60.0;
    for (int i = 0; i < count; ++i) {
        // With a count of 3 and each 2, six frames pass and leave 000, 001 and 002, each taken
        // after its two frames.
        for (int k = 0; k < each; ++k) advanceFrame(FRAME);
        if (!shoot(fmt::format("{}{:03}.png", name, i))) return false;
    }
    return true;
}

void Drive::step(const std::string& line) {
    std::istringstream in(line);
    std::string verb, name, rest;
    in >> verb >> name;
    std::getline(in >> std::ws, rest);
    // Keeps the spaces within a text to see or choose. The min is for a verb alone: "back" has 4
    // letters, and substr from 5 would throw.
    const std::string all = line.substr(std::min(line.size(), verb.size() + 1));

    if (verb == "wait") {
        double limit = rest.empty() ? PATIENCE : toReal(rest);
        if (robot::find(name)) ++at;
        else if (waited > limit) fail(fmt::format("not seen for {} s", limit));
    } else if (verb == "see") {
        if (robot::sees(all)) ++at;
        else if (waited > PATIENCE) fail("no such text on the screen");
    } else if (verb == "sleep") {
        // A change of scene puts the start off: the seconds count from its end.
        if (director().isChanging()) busyAt = waited;
        if (waited - busyAt >= toReal(name)) ++at;
    } else if (verb == "film") {
        int count = 0, each = 1;
        std::sscanf(rest.c_str(), "%d %d", &count, &each);
        if (!film(name, count, each)) return fail("the pictures can't be written");
        ++at;
    } else {
        act(verb, name, rest, all);
    }
}

// To a node, at a point, or to the whole.
void Drive::act(const std::string& verb, const std::string& name, const std::string& rest, const std::string& all) {
    Vec2 point;
    Node* node = nullptr;
    std::optional<Vec2> aim;
    if (readPoint(name, point)) {
        aim = point;
    } else if (verb == "tap" || verb == "choose" || verb == "hold" || verb == "type") {
        node = verb == "choose" ? robot::findLabelled(all) : robot::find(name);
        // Once held, the node may vanish: the release goes to heldAt and needs it no more.
        if (!node && !held) return retry("it isn't on the screen");
        if (node) aim = seenBox(*node).center();
    }
    // Some things never rest and are touched all the same; but what passes over a point on the map isn't meant.
    const double patience = aim && !node ? 8 : 1;
    // Patience helps against movement, not against the server or a change of scene: these set
    // busyAt to waited in each frame, so the difference stays 0 until isCalm() gives in after
    // PATIENCE. A finger already down skips all this.
    if (!held && !isCalm(aim, node) && waited - busyAt < patience) return;

    const bool isTouch = verb == "tap" || verb == "choose" || verb == "type" || verb == "hold";
    // The finger is down after this line, so the branches below have only to release it.
    if (isTouch && !held && !press(*aim, node)) return retry("something else takes the touch, or nothing");

    if (verb == "tap" || verb == "choose") {
        director().release(FINGER, *aim);
        ++at;
    } else if (verb == "type") {
        director().release(FINGER, *aim);
        if (!director().typing()) return retry("it doesn't take the keyboard");
        director().typing()->typed(rest);
        ++at;
    } else if (verb == "hold") {
        if (!held) {
            heldAt = *aim;
            held = true;
            // From here waited measures the hold itself, no longer the wait for calm.
            waited = 0;
        } else if (waited >= toReal(rest)) {
            director().release(FINGER, heldAt);
            held = false;
            ++at;
        }
    } else if (verb == "drag") {
        Vec2 to;
        if (!aim || !readPoint(rest, to)) return fail("two points are needed");
        // Over a quarter of a second, as a finger would; "still" at the end, what it moved stays where it is.
        if (!held) director().press(FINGER, point), waited = 0;
        double progress = std::min(waited / 0.25, 1.0);
        // With " still", at 0.3 s progress is already 1 and the finger rests on the target until
        // 0.5. A scroll view then finds no speed in its last tenth of a second and doesn't fly on.
        held = waited < (rest.ends_with(" still") ? 0.5 : 0.25);
        Vec2 now = point + (to - point) * float(progress);
        if (held) return director().move(FINGER, now);
        director().release(FINGER, now);
        ++at;
    } else if (verb == "pinch") {
        float from = 0, to = 0;
        if (!aim || std::sscanf(rest.c_str(), "%f %f", &from, &to) != 2)
            return fail("a point and two distances are needed");
        robot::pinch(point, from, to);
        ++at;
    } else if (verb == "back") {
        director().back();
        ++at;
    } else if (verb == "shot") {
        if (!shoot(all)) return fail("the picture can't be written");
        ++at;
    } else if (auto added = addedSteps().find(verb); added != addedSteps().end()) {
        added->second(all);
        ++at;
    } else {
        fail("there is no such step");
    }
}
