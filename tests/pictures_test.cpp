#include <filesystem>
#include <fstream>
#include <thread>

#include <gtest/gtest.h>

#include "engine/atlas.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/image.h"

namespace {

// A quarter red, green, blue and white each, from the top left on.
constexpr char QUARTERS[] = R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20">
<rect width="20" height="10" fill="#f00"/><rect x="20" width="20" height="10" fill="#0f0"/>
<rect y="10" width="20" height="10" fill="#00f"/><rect x="20" y="10" width="20" height="10" fill="#fff"/></svg>)";

class Pictures : public testing::Test {
protected:
    Pictures() {
        std::filesystem::create_directories(folder + "/t");
        files::setSearchPath({folder});
        captureLog([this](const std::string& line) { lines.push_back(line); });
        write("quarters.svg", QUARTERS);
    }
    ~Pictures() override {
        director().clear();
        captureLog({});
        files::setSearchPath({"res"});
        std::filesystem::remove_all(folder);
    }
    void write(const std::string& name, std::string_view bytes) {
        std::ofstream(folder + "/t/" + name, std::ios::binary) << bytes;
    }

    std::string folder = testing::TempDir() + "pictures";
    std::vector<std::string> lines;
    Canvas canvas{200, 200, false};
};

}  // namespace

TEST_F(Pictures, look) {
    Node& stage = director().overlay();
    auto put = [&](std::string_view name, float x, float y) -> Image& {
        auto& image = stage.add<Image>(name);
        image.setPosition(x, y);
        return image;
    };
    put("t/quarters.png", 30, 180);
    put("t/quarters.png", 80, 180).setFlip(true, false);
    put("t/quarters.png", 130, 180).setGray(true);
    put("t/quarters.png", 180, 180).setPart({0.25f, 0, 0.75f, 0.75f});
    auto& sliced = put("t/quarters.png", 60, 100);
    sliced.setSize({100, 80});
    sliced.setEdges({10, 10, 5, 5});
    put("t/none.png", 160, 100);
    put("t/quarters.png", 60, 30).setScale(2);
    stage.add<Plain>(Color{200, 100, 0, 255}, Size{20, 20}).setPosition(150, 10);
    director().draw(canvas.begin(), canvas.view());
    canvas.present();
    canvas.save("/tmp/pic2.png");
    for (auto& line : lines) puts(line.c_str());
}
