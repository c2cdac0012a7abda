// Reads the files of pictures: SVG, PNG and JPEG.
#pragma once
#include "engine/geometry.h"

#include <cstdint>
#include <string>
#include <vector>

struct Pixels {
    Size size;  // in design units
    int width = 0, height = 0;
    std::vector<uint32_t> argb;
};

// A density, in pixels a unit, of 0 reads the size alone. Throws when that can't be; runs in the background, too.
Pixels readPixels(const std::string& file, float density, bool gray = false);

Pixels readPhoto(const std::string& bytes, bool sizeOnly = false);  // PNG or JPEG

// What a stranger has sent, safe to be kept and shown: a whole PNG or JPEG, made smaller where it is larger than any
// screen needs. Empty when it is none, or one made to take forever. Runs in the background, too.
std::string tamePicture(const std::string& bytes);
std::string tameHead(const std::string& bytes);  // as a square with round corners, like the heads that the game has
inline bool isPicture(const std::string& bytes) { return !tamePicture(bytes).empty(); }
bool hasTooManyPixels(const std::string& photo);  // for some phones
