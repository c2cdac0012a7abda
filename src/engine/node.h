// The tree of things on the screen.
#pragma once
#include "engine/geometry.h"
#include "engine/owner.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class Action;
class Painter;
struct Placement;
struct Press;
class Timeline;

struct Touch {
    int id = 0;
    Vec2 at, start, last;  // in window (design) space
    bool taken = false;    // on press: something in front has swallowed it
    float farthest = 0;    // from the start, so far: a finger that strayed and came back is no tap
    bool isHasty = false;  // a second tap while the first one's menu comes up: it may drag, and taps nothing
    Vec2 delta() const { return at - last; }
};

// A node that `pressed` returns true for gets the rest of that touch.
struct TouchHandler {
    std::function<bool(const Touch&)> pressed;
    std::function<void(const Touch&)> moved = {}, released = {}, cancelled = {};
    bool swallows = true;  // what lies behind doesn't see the touch
    bool watches = false;  // sees also what its own children have swallowed, as a scrolling list does
    std::function<bool(Vec2 at, float steps)> wheel = {};
    std::shared_ptr<Press> press = {};  // of press.h
};

class Node : public Owner {
public:
    Node();
    ~Node() override;

    // A node owns its children. They are drawn by z, equals in the order they came; those below 0 behind the node.
    template <class T, class... Args>
    T& add(Args&&... args) {
        return static_cast<T&>(add(std::make_unique<T>(std::forward<Args>(args)...)));
    }
    Node& add(std::unique_ptr<Node> child, int z = 0, int tag = -1);
    Node& insert(std::unique_ptr<Node> child, size_t place);  // before its equals from that place on
    void remove();  // takes effect at once; the object lives to the end of the frame, so code may go on after it
    void removeChildren();
    std::unique_ptr<Node> detach();  // to add it elsewhere; its actions and timers go on there

    Node* parent() const { return up; }
    const std::vector<std::unique_ptr<Node>>& children() const { return down; }
    Node* child(int tag) const;

    // The first descendant of that name at any depth; "Panel_1/btn_ok" is one below the other. `find` logs a missing
    // one and gives a hidden stand-in, so that a fault in a layout stops no screen.
    template <class T = Node>
    T* seek(std::string_view path) const {
        return static_cast<T*>(search(path, [](Node* node) { return dynamic_cast<T*>(node) != nullptr; }));
    }
    template <class T = Node>
    T& find(std::string_view path) const {
        if (T* found = seek<T>(path)) return *found;
        reportMissing(path);
        static T& standIn = *new T;
        standIn.setVisible(false);
        return standIn;
    }

    const std::string& name() const { return nodeName; }
    void setName(std::string name) { nodeName = std::move(name); }
    void setSource(std::string_view layout);  // the file that it was made from, for the log
    int tag() const { return tagNumber; }
    void setTag(int tag);
    int z() const { return order; }
    void setZ(int z);

    Vec2 position() const {
        if (unplaced) placeAll();
        return place;
    }
    void setPosition(Vec2 position) { place = position, changed = true; }
    void setPosition(float x, float y) { setPosition({x, y}); }
    Vec2 scale() const { return stretch; }
    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y) { stretch = {x, y}, changed = true; }
    float rotation() const { return angle; }
    void setRotation(float degrees) { angle = degrees, changed = true; }
    Vec2 anchor() const { return pivot; }
    void setAnchor(Vec2 anchor) { pivot = anchor, changed = true; }
    Size size() const {
        if (unplaced) placeAll();
        if (changed) local();
        return extent;
    }
    virtual void setSize(Size size) {
        if (size == extent) return;
        extent = size;
        resized();
    }
    // Keeps a rule for place and size, see place.h. What moves the node beside it stays in force.
    void setPlacement(const Placement& placement);
    const Placement* placement() const;
    // For parents that place their children.
    void placeIn(Size room);    // by its placement, in a parent of that size
    void fitTo(Size room);      // its size alone
    void putAt(Vec2 position);  // moves it by the way from where it was put last

    bool visible() const { return shown; }
    void setVisible(bool visible) { shown = visible; }
    // Both reach the children.
    int opacity() const { return shade.a; }
    void setOpacity(int opacity) { shade.a = uint8_t(std::clamp(opacity, 0, 255)); }
    Color tint() const { return shade; }
    void setTint(Color color) { shade = {color.r, color.g, color.b, shade.a}; }
    bool gray() const { return isGray; }
    void setGray(bool gray) { isGray = gray; }  // this node's own picture only
    bool clips() const { return isClipping; }
    void setClips(bool clips) { isClipping = clips; }  // children are seen and touched inside its upright box only

    Vec2 toWindow(Vec2 local) const;
    Vec2 toLocal(Vec2 window) const;
    Rect box() const;        // in the parent's space
    Rect windowBox() const;  // in window (design) space
    bool covers(Vec2 window) const;
    bool shownInTree() const;  // visible, as are all above it

    TouchHandler& onTouch(TouchHandler handler);
    const std::vector<std::unique_ptr<TouchHandler>>& touchHandlers() const;
    void stopTouch();  // takes the handlers off

    // Returns a number to stop it by.
    int run(Action action);
    void stopAction(int id);
    void stopActions();  // timers go on
    void pauseActions(bool pause);
    Timeline& timeline();  // plays the clips of the layout that this node was loaded from
    void setTimeline(std::unique_ptr<Timeline> timeline);

    bool awake() const override;  // part of the running scene

    // Hooks: on the screen, also on each return to it; after the transition; taken from the tree.
    virtual void entered() {}
    virtual void settled() {}
    virtual void left() {}

    virtual void draw(Painter&, const Transform& /*to pixels*/, Color /*shade*/) {}
    virtual std::string shownText() const { return {}; }  // what a reader would read here

protected:
    // A child came, went or changed its size; those from `first` on may have to make room.
    virtual void childrenChanged(size_t /*first*/) {}
    // Those that can be seen and touched now, first and end: a long list names the rows in its window.
    virtual std::pair<size_t, size_t> childrenInView() const { return {0, down.size()}; }

    // Nodes that are as large as what they hold measure it here: once it is needed, after each resized().
    virtual Size measured() const { return extent; }
    void resized();

    virtual void placeChild(Node& child);  // by its placement
    static inline int unplaced = 0;        // rows and columns that place their children once someone asks or looks

private:
    friend class Director;
    friend void advanceActions(double dt);
    struct Extras;
    struct Placed;

    Node* search(std::string_view path, bool (*isKind)(Node*)) const;
    void reportMissing(std::string_view path) const;
    Node& join(std::unique_ptr<Node> child, size_t place);
    size_t placeFor(int z) const;
    void dropTag();
    std::unique_ptr<Node> takeOut();
    void enterTree();
    void settleTree();
    void leaveTree();
    const Transform& local() const;
    void placeAll() const;  // has all above it place their children
    Transform toRoot() const;
    void visit(Painter& painter, const Transform& above, bool moved, Color aboveShade);
    Extras& extras();

    Node* up = nullptr;
    std::vector<std::unique_ptr<Node>> down;
    std::unique_ptr<Extras> more;
    std::unique_ptr<Placed> placed;
    std::string nodeName;
    Vec2 place, stretch{1, 1}, pivot;
    mutable Size extent;
    float angle = 0;
    int order = 0, tagNumber = -1;
    Color shade;
    bool shown = true, isGray = false, isClipping = false, placesChildren = false;
    mutable bool changed = true;  // the local transform is out of date
    mutable bool moved = true;    // and so is the one to pixels, the children's too
    bool isStage = false;         // root of what the player sees now
    mutable Transform localTransform;
    Transform pixelTransform;
};
