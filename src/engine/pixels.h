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

bool isPicture(const std::string& bytes);  // a whole PNG or JPEG of a sane size
