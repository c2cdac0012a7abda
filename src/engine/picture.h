// Pictures by name, shared by all who show them.
//
// "goods/item005.png" is the file of that name in res/, else the drawing "goods/item005.svg", else a quiet stand-in
// in a colour made from the name. A picture is read only when its size or its look is asked for.
#pragma once
#include "engine/painter.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Picture : public std::enable_shared_from_this<Picture> {
public:
    struct Look {
        const Texture& texture;
        Rect uv;
        Color color;  // to draw it in: white, but for stand-ins
    };

    explicit Picture(std::string_view name);  // others ask picture() for it
    ~Picture();

    const std::string& name() const { return called; }
    bool isStandIn() const { return file.empty(); }
    Size size();  // in design units
    // For this frame. The scale is that of its units on the screen, 1 as the window has them: a picture is read in
    // steps of size, so that it is neither jagged nor soft.
    Look look(bool gray = false, float scale = 1);
    void readAhead(bool gray, float scale);  // it will soon be looked at

private:
    struct Copy;
    friend struct Pictures;
    Copy* find(float density, bool gray) const;
    float densityAt(float scale) const;
    void fail(std::string_view why);

    std::string called, file;
    Size extent;
    std::vector<std::unique_ptr<Copy>> copies;
};

using PicturePtr = std::shared_ptr<Picture>;

PicturePtr picture(std::string_view name);
bool pictureExists(std::string_view name);
void forgetPicture(std::string_view name);  // its file has changed: who asks from now on gets the new one
void forgetPictures();                      // all of them

// Reads it in the background. The answer comes from the main loop, for a missing one too.
void loadPicture(std::string_view name, std::function<void(bool found)> done = {});

// Draws a frame. The pictures that it lacks are read on all cores, and it is drawn once more; false when they take
// longer than so many seconds: it isn't whole yet.
bool drawWhole(const std::function<void()>& draw, double patience);
bool isDrawnAgain();  // what is drawn lacked pictures a moment ago: nothing has moved since
// What comes now hides all that was drawn before it in this frame, which needn't wait for those pictures.
void hideDrawn();
