#include "engine/robot.h"

#include "engine/app.h"
#include "engine/director.h"

#include <map>
#include <sstream>

static constexpr int FINGER = 77;
static constexpr double PATIENCE = 10;

// Front to back; stops once f says so.
static bool walk(Node& node, const std::function<bool(Node&)>& f) {
    if (!node.visible() || node.opacity() == 0) return false;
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
    const size_t cut = path.rfind('/');
    if (node.name() != path.substr(cut + 1)) return false;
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
    for (auto& shown : texts())
        if (shown.find(text) != std::string::npos) return true;
    return false;
}

void robot::tap(Vec2 at) {
    director().press(FINGER, at);
    director().release(FINGER, at);
}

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
    for (int i = 1; i <= 20; ++i)
        both([](int finger, Vec2 at) { director().move(finger, at); }, from + (to - from) * float(i) / 20);
    both([](int finger, Vec2 at) { director().release(finger, at); }, to);
}

void robot::type(const Node& edit, std::string_view text) {
    tap(edit);
    if (auto* target = director().typing()) target->typed(text);
}

static auto& addedSteps() {
    static std::map<std::string, std::function<void(const std::string&)>> all;
    return all;
}

void Drive::add(const std::string& verb, std::function<void(const std::string&)> run) {
    addedSteps()[verb] = std::move(run);
}

Drive::Drive(const std::string& script) {
    std::istringstream in(script);
    for (std::string line; std::getline(in, line);)
        if (!line.empty() && line[0] != '#') lines.push_back(line);
}

void Drive::fail(const std::string& why) { failure = fmt::format("Step {} \"{}\": {}", at + 1, lines[at], why); }

void Drive::advance(double dt) {
    if (ended()) return;
    size_t before = at;
    step(lines[at]);
    constexpr double LONGEST_FRAME = 0.05;  // a picture takes long to write: no finger jumps meanwhile
    waited = at == before ? waited + std::min(dt, LONGEST_FRAME) : 0;
}

static bool readPoint(const std::string& text, Vec2& point) {
    return std::sscanf(text.c_str(), "%f,%f", &point.x, &point.y) == 2;
}

void Drive::step(const std::string& line) {
    std::istringstream in(line);
    std::string verb, name, rest;
    in >> verb >> name;
    std::getline(in >> std::ws, rest);

    if (verb == "wait") {
        double limit = rest.empty() ? PATIENCE : toReal(rest);
        if (robot::find(name)) ++at;
        else if (waited > limit) fail(fmt::format("not seen for {} s", limit));
    } else if (verb == "tap") {
        Vec2 point;
        if (readPoint(name, point)) robot::tap(point), ++at;
        else if (Node* node = robot::find(name)) robot::tap(*node), ++at;
        else if (waited > PATIENCE) fail("there is no such node on the screen");
    } else if (verb == "choose") {
        const std::string text = line.substr(verb.size() + 1);
        if (Node* node = robot::findLabelled(text)) robot::tap(*node), ++at;
        else if (waited > PATIENCE) fail("nothing to tap is called so");
    } else if (verb == "hold") {
        if (!held) {
            Node* node = robot::find(name);
            if (!node) return fail("there is no such node on the screen");
            path = {seenBox(*node).center()};
            director().press(FINGER, path[0]);
            held = true;
        } else if (waited >= toReal(rest)) {
            director().release(FINGER, path[0]);
            held = false;
            ++at;
        }
    } else if (verb == "drag") {
        Vec2 from, to;
        if (!readPoint(name, from) || !readPoint(rest, to)) return fail("two points are needed");
        // Over a quarter of a second, as a finger would; "still" at the end, what it moved stays where it is.
        double progress = std::min(waited / 0.25, 1.0);
        if (!held) director().press(FINGER, from);
        held = waited < (rest.ends_with(" still") ? 0.5 : 0.25);
        Vec2 now = from + (to - from) * float(progress);
        if (held) return director().move(FINGER, now);
        director().release(FINGER, now);
        ++at;
    } else if (verb == "pinch") {
        Vec2 around;
        float from = 0, to = 0;
        if (!readPoint(name, around) || std::sscanf(rest.c_str(), "%f %f", &from, &to) != 2)
            return fail("a point and two distances are needed");
        robot::pinch(around, from, to);
        ++at;
    } else if (verb == "type") {
        Node* node = robot::find(name);
        if (!node) return fail("there is no such node on the screen");
        robot::type(*node, rest);
        ++at;
    } else if (verb == "back") {
        director().back();
        ++at;
    } else if (verb == "sleep") {
        if (waited >= toReal(name)) ++at;
    } else if (verb == "see") {
        std::string text = line.substr(std::min(line.size(), size_t{4}));
        if (robot::sees(text)) ++at;
        else if (waited > PATIENCE) fail("no such text on the screen");
    } else if (verb == "shot") {
        if (!takeShot(name)) return fail("the picture can't be written");
        ++at;
    } else if (auto added = addedSteps().find(verb); added != addedSteps().end()) {
        added->second(line.substr(std::min(line.size(), verb.size() + 1)));
        ++at;
    } else {
        fail("there is no such step");
    }
}
