// A window onto something larger that the finger moves.
#pragma once
#include "engine/node.h"
#include "engine/timer.h"

#include <functional>
#include <vector>

class ScrollView : public Node {
public:
    enum class Direction : uint8_t { Vertical, Horizontal, Both };
    explicit ScrollView(Direction direction = Direction::Vertical);

    Node& content() { return *inside; }  // what is scrolled: add children here
    Size innerSize() const { return inner; }
    void setInnerSize(Size size);  // what is at the top stays there
    void setSize(Size size) override;
    Direction direction() const { return way; }
    virtual void setDirection(Direction direction);
    void setBounces(bool bounces) { isBouncing = bounces; }
    void setScrolls(bool scrolls) { isScrolling = scrolls; }  // by finger and wheel

    // The content's lower left corner, seen from the view's: 0 or less, and 0 high at the very bottom.
    Vec2 offset() const { return at; }
    void setOffset(Vec2 offset, double seconds = 0);  // kept within the content
    void scrollTo(float part, double seconds = 0);    // 0 is the top or the left end, 1 the far one
    void stop();
    // How far it is pulled past its ends, 0 at rest.
    float pastStart() const;
    float pastEnd() const;

    std::function<void()> onScroll;  // after every change of the offset, also one made by code
    std::function<void()> onDragStart, onDragEnd;

    // Lists and tables: a finger on an item, unless something in the item took the touch for itself.
    enum class Item : uint8_t { Pressed, Cancelled, Tapped };
    std::function<void(int index, Item phase)> onItem;

protected:
    struct Limits {
        Vec2 low, high;
    };
    virtual Limits limits() const;                  // of the offset
    virtual void shifted() {}                       // the offset has changed
    virtual void itemsChanged(size_t /*first*/) {}  // the content's children have
    virtual std::pair<size_t, size_t> itemsInView() const { return {0, inside->children().size()}; }
    virtual int itemAt(Vec2 /*in the content*/) const { return -1; }
    virtual void letGo(Vec2 way, Vec2 speed);  // the finger's way since its press

    virtual bool pressed(const Touch& touch);
    virtual void moved(const Touch& touch);
    virtual void ended(const Touch& touch, bool released);
    virtual bool wheeled(Vec2 at, float steps);

    Vec2 within(Vec2 offset) const;
    void put(Vec2 offset);
    void refit();  // after a change of sizes
    void glide(double seconds, std::function<void(float progress)> f);
    void beginDrag(const Touch& touch);
    void follow(int finger);  // goes on with another one

    bool hangsFromTop = false;  // the content's zero is its upper left corner: rows are added without moving others
    bool isMap = false;         // code may show what lies past the ends, and the lower left corner stays in place

private:
    struct Inside;
    struct Sample {
        double time;
        Vec2 at;
    };
    bool canDrag(Vec2 way) const;
    Vec2 along(Vec2 way) const;
    Vec2 speed() const;
    void endItem(Item phase);
    void halt();
    void run();
    void step(double dt);

    Node* inside;
    TouchHandler* handler;
    Size inner;
    Vec2 at;
    Direction way;
    bool isBouncing = true, isScrolling = true, isDragging = false, isTelling = false;

    int finger = -1, item = -1;
    std::vector<Sample> trail;  // of the last moments under the finger

    Timer motion;
    Vec2 flight;                                               // units a second
    std::shared_ptr<const std::function<void(float)>> course;  // of a glide
    double courseTime = 0, courseLength = 0;
};
