#include <gtest/gtest.h>

#include "engine/atlas.h"

TEST(Pictures, drawPicturesAndFillsTogether) {
    Canvas canvas(100, 100, false);
    std::vector<uint32_t> red(30 * 20, 0xFFFF0000);
    Patch patch(30, 20), other(10, 10);
    patch.update(red.data());
    other.update(red.data());
    Painter& painter = canvas.begin();
    painter.quad(patch.texture(), canvas.view(), {10, 10, 60, 40}, patch.uv(), WHITE);
    painter.fill(canvas.view(), {50, 50, 40, 40}, {0, 0, 255, 128});
    painter.quad(other.texture(), canvas.view(), {0, 90, 10, 10}, patch.uv(), WHITE);
    canvas.present();
    EXPECT_EQ(painter.drawCalls, 1);
    canvas.save("/tmp/pic1.png");
}
