// The stack of scenes, the touches, and the course of a frame.
#pragma once
#include "engine/node.h"

#include <memory>
#include <string_view>
#include <vector>

// A screen. While another covers it, it sleeps: its timers, actions, touches and notices wait.
class Scene : public Node {
public:
    Scene();
    virtual void back();  // the back key; pops the scene unless it has something better to do
    virtual const Node* front() const { return this; }    // itself, or the popup that has opened over it
    virtual const Node* menu() const { return nullptr; }  // that is open beside what it is about, with nothing over it
};

enum class Key { Backspace, Delete, Left, Right, Up, Down, Home, End, Enter, Paste, Copy };

// Who gets what is typed, as long as it has the keyboard.
class TypingTarget {
public:
    virtual ~TypingTarget() = default;
    virtual void typed(std::string_view text) = 0;
    virtual void composing(std::string_view) {}
    virtual void pressed(Key key) = 0;
    virtual void keyboardGone() {}
};

class Director {
public:
    Size window() const { return windowSize; }  // in design units
    void setWindow(Size size) { windowSize = size; }

    // Scene changes are carried out between frames, in order; those on the way to the last one are never shown.
    void push(std::unique_ptr<Scene> scene);
    // The one before stays in view for the seconds given, asleep: it fades into the dark and the next one out of it,
    // or something on the overlay covers it.
    enum class Passage { Fade, Covered };
    void replace(std::unique_ptr<Scene> scene, double seconds = 0, Passage passage = Passage::Fade);
    void pop(int count = 1);
    void popToRoot();
    void clear();  // every scene goes, at once

    Scene* running() const { return stack.empty() ? nullptr : stack.back().get(); }
    Scene* rootScene() const { return stack.empty() ? nullptr : stack.front().get(); }
    const std::vector<std::unique_ptr<Scene>>& scenes() const { return stack; }
    Node& overlay() { return *above; }  // stays above all scenes

    void press(int finger, Vec2 at);
    void move(int finger, Vec2 at);
    void release(int finger, Vec2 at);
    void cancel(int finger);
    bool isTouched() const { return !fingers.empty(); }
    bool isAnswering() const { return answering; }  // a finger that has just been lifted
    void wheel(Vec2 at, float steps);
    void back();
    bool isHeldBy(int finger, const std::function<bool(const Node&)>& by) const;  // by a node that has taken its touch
    bool isChanging() const { return !changes.empty() || fadeLength > 0; }  // from scene to scene: no touch is taken
    // The touch becomes this handler's alone; whoever else had it is told that it was cancelled.
    void takeOver(int finger, const TouchHandler& handler);

    void setTyping(TypingTarget* target, Rect at = {});  // a touch outside takes the keyboard away
    TypingTarget* typing() const { return typist; }

    void advance(double dt);                             // one frame: timers, actions, scene changes
    void holdActions(bool hold) { actionsWait = hold; }  // until what they move can be seen
    void draw(class Painter& painter, const Transform& toPixels);

private:
    friend Director& director();
    friend class Node;
    Director();

    struct Claim {
        Weak<Node> node;
        TouchHandler* handler;
    };
    struct Finger {
        Touch touch;
        std::vector<Claim> claims;
    };
    struct Change {
        std::unique_ptr<Scene> add;
        int remove = 0;  // scenes to take off the stack first; -1 all but the root
        double fade = 0;
        Passage passage = Passage::Fade;
    };
    static void bury();
    void collect(Node& node, Vec2 at, std::vector<Claim>& found) const;
    void eachClaim(Finger& finger, std::function<void(const Touch&)> TouchHandler::*phase);
    void forget(std::vector<std::unique_ptr<TouchHandler>> handlers);
    Finger* find(int finger);
    void change();
    void leave(std::unique_ptr<Scene> scene);

    Size windowSize{640, 960};
    std::vector<std::unique_ptr<Scene>> stack;
    std::unique_ptr<Node> above;
    std::vector<Change> changes;
    std::vector<Finger> fingers;
    std::vector<std::unique_ptr<TouchHandler>> forgotten;
    TypingTarget* typist = nullptr;
    Rect typingAt;

    std::unique_ptr<Scene> fadingOut;
    double fadeTime = 0, fadeLength = 0;
    Passage passage = Passage::Fade;
    bool actionsWait = false, answering = false;
};

Director& director();
