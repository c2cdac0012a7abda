// Plays as a person would: finds things by their names and texts on the screen, taps, drags and types.
#pragma once
#include "engine/node.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace robot {
Node* find(std::string_view name);          // a visible one, at least partly in the window, topmost first
Node* findLabelled(std::string_view text);  // what can be tapped and bears exactly this text
bool sees(std::string_view text);           // is part of some text in the window
std::vector<std::string> texts();           // all that can be read now, topmost first
void tap(Vec2 at);                          // whoever takes it
void tap(const Node& node);
void drag(Vec2 from, Vec2 to);                  // at once, in twenty moves
void pinch(Vec2 around, float from, float to);  // two fingers, that far apart
void type(const Node& edit, std::string_view text);
}  // namespace robot

// A script of such steps, one a line; played while the client runs. As a player does, each step waits until the server
// has answered and what it touches stands still, and it touches nothing that is covered: no script needs to sleep for
// that.
//   wait NAME [seconds] · tap NAME|X,Y · choose TEXT · hold NAME SECONDS · drag X,Y X,Y [still] · pinch X,Y FROM TO
//   type NAME TEXT · back · sleep SECONDS · see TEXT · shot FILE.png · and those of server/steps.h
//   film FILE COUNT [N]   at once, as many pictures FILE000.png …, one every N frames: to look at a moment
// A picture lies in the folder of --files, unless its name begins with "/".
class Drive {
public:
    explicit Drive(const std::string& script);
    // A step of the floors above; `run` gets what follows the verb.
    static void add(const std::string& verb, std::function<void(const std::string& rest)> run);
    static void addSteps(const std::string& verb, const std::string& steps);  // one word for several, a line each

    void advance(double dt);  // once a frame
    bool ended() const { return !failure.empty() || at >= lines.size(); }
    const std::string& error() const { return failure; }

private:
    void step(const std::string& line);
    void act(const std::string& verb, const std::string& name, const std::string& rest, const std::string& all);
    bool isCalm(std::optional<Vec2> at, const Node* meant);
    void retry(const std::string& why);
    void fail(const std::string& why);

    std::vector<std::string> lines;
    size_t at = 0;
    double waited = 0, busyAt = 0, movedAt = 0;
    std::vector<float> lay;  // where what can be touched was in the last frame
    Vec2 heldAt;
    bool held = false;
    std::string failure;
};
