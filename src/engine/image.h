// Nodes that show a picture or a plain colour.
#pragma once
#include "engine/action.h"
#include "engine/node.h"
#include "engine/picture.h"

#include <string>
#include <vector>

// Placed by its middle. As large as its picture until it is given a size, which it then keeps.
class Image : public Node {
public:
    explicit Image(std::string_view name = {});

    void setPicture(std::string_view name);  // an empty name shows nothing
    void setPicture(PicturePtr picture);
    const PicturePtr& picture() const { return shown; }
    // A picture on its way from somewhere, until another one is set.
    void await(std::string source) { coming = std::move(source); }
    const std::string& awaited() const { return coming; }

    void setSize(Size size) override;

    struct Edges {
        float left = 0, right = 0, top = 0, bottom = 0;
    };
    void setEdges(Edges edges) { sliced = edges, isWhole = false; }  // nine-slice: borders that don't stretch
    void setFlip(bool x, bool y) { flipX = x, flipY = y, isWhole = false; }
    void setPart(const Rect& part) { visiblePart = part, isWhole = false; }  // {0, 0, 0.5f, 1} is the left half
    void setBlend(Blend mode) { blend = mode; }

    void draw(Painter& painter, const Transform& at, Color shade) override;

protected:
    float scaleOf(const Transform& at);  // the picture's on the screen, for Picture::look

private:
    PicturePtr shown;
    std::string coming;
    Blend blend = Blend::Normal;
    Edges sliced;
    Rect visiblePart{0, 0, 1, 1};
    bool flipX = false, flipY = false, sizeGiven = false;
    bool isWhole = true;                // none of these is set
    float lastScale = 0, fitScale = 0;  // pixels a unit: of the last frame, and what the picture is read for
};

// A rectangle of one colour; its children don't take the colour on.
class Plain : public Node {
public:
    explicit Plain(Color color = BLACK, Size size = {}) : color(color) { setSize(size); }
    void draw(Painter& painter, const Transform& at, Color shade) override;

    Color color;
};

// Shows one picture after the other on an Image: image.run(forever(frames(0.05, {"fire1.png", "fire2.png"})))
Action frames(double secondsEach, const std::vector<std::string>& names);
