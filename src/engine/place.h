// Where nodes lie in their parents: rules that hold when sizes change. Layouts set them, and code may.
#pragma once
#include "engine/node.h"

#include <optional>

// Units, a part of the parent's side, or both: 40, 50%, 100%-40.
struct Length {
    float units = 0, part = 0;
    float of(float side) const { return units + part * side; }
};

// One direction; it starts at the left, or at the bottom. With a distance from both ends the node fills what lies
// between them; with none its middle lies `shift` off the middle of the parent.
struct Span {
    std::optional<Length> fromStart, fromEnd, size;
    Length shift;
    bool fills = false;  // in a row or column: takes the room that the others leave

    bool isFree() const { return !fromStart && !fromEnd && shift.units == 0 && shift.part == 0; }
    bool followsParent() const { return fills || (fromStart && fromEnd) || (size && size->part != 0); }
    std::optional<float> sizeIn(float side) const;
    // Where the point at this part of the node's length lies; the length is asked for only if it matters.
    template <class F>
    float placeIn(float side, float part, F length) const {
        float from = fromStart ? 0.f : fromEnd ? 1.f : 0.5f;
        float at = fromStart ? fromStart->of(side) : fromEnd ? side - fromEnd->of(side) : side / 2 + shift.of(side);
        return part == from ? at : at + (part - from) * length();
    }
};

// label.setPlacement({.across = {.fromEnd = Length{20}}}) keeps it 20 units from the right edge, whatever its text.
struct Placement {
    Span across, upright;
};

enum class Align : uint8_t;  // of glyphs.h
enum class Level : uint8_t;  // of label.h

// Puts its children side by side, the first one left or on top. A side that isn't given, or is 0, goes with them.
// Those that lie behind it (z below 0) aren't among them: they are its frame, placed by their own rules.
class Stack : public Node {
public:
    void setGap(float between);
    void setSpread(bool spread);  // gaps grow until the children reach from end to end
    void setPadding(float padding);
    void setAlign(Align across);
    void setLevel(Level upright);

    void setSize(Size size) override;

    ~Stack() override;

protected:
    explicit Stack(bool upright);
    void childrenChanged(size_t first) override;
    void placeChild(Node& child) override;
    Size measured() const override;

private:
    void arrange();
    void setStale(bool stale);

    const bool isUpright;
    bool isSpread = false, isStale = false, isArranging = false;
    float gap = 0, padding = 0;
    Vec2 align;  // 0 is left and bottom, 1 right and top
    Size given, fitted;
};

class Row : public Stack {
public:
    Row() : Stack(false) {}
};

class Column : public Stack {
public:
    Column() : Stack(true) {}
};
