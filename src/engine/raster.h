// Draws textured triangles into memory as a graphics card does: for pictures without a window.
#pragma once
#include "engine/painter.h"

void rasterQuad(std::vector<uint32_t>& pixels, int width, const Rect& clip, const Texture& from, const Vertex* corners,
    Blend blend);
