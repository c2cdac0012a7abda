// Our own drawings: the part of SVG that they use.
#pragma once
#include "engine/geometry.h"

#include <memory>
#include <string>

typedef struct _cairo cairo_t;

class Drawing {
public:
    explicit Drawing(const std::string& svg);  // throws when it holds what isn't known here
    ~Drawing();

    Size size() const;
    void draw(cairo_t* on) const;  // to its size, from the top left

private:
    struct Source;
    std::unique_ptr<Source> source;
};
