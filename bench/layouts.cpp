#include "bench/bench.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"

#include <filesystem>
#include <fstream>

// A screen of forty rows, five nodes each, from its file and by hand.
static double makingAScreen() {
    std::string folder = std::filesystem::temp_directory_path() / ("layouts" + std::to_string(getpid()));
    std::filesystem::create_directories(folder + "/layout");
    std::ofstream(folder + "/layout/Bench.xml") << R"(
<Panel><Panel repeat="40" name="row_{n}" size="600 80" left="20" top="{n}">
  <Image name="icon" picture="goods/item005.png" size="60 60" left="10"/>
  <Text name="txt_name" text="Wood" left="90" top="10"/>
  <Text name="txt_count" text="12,000" right="20" color="#ffd060"/>
  <Image name="img_new" picture="ui/new.png" size="30 30" right="0" top="0"/>
</Panel></Panel>)";
    files::setSearchPath({folder});
    auto byHand = [] {
        Node screen;
        for (int i = 0; i < 40; ++i) {
            auto& row = screen.add<Plain>(Color{0, 0, 0, 0}, Size{600, 80});
            row.setPosition(20, float(i));
            for (Vec2 at : {Vec2{40, 40}, {585, 65}}) {
                auto& image = row.add<Image>();
                image.setSize({60, 60});
                image.setPicture("goods/item005.png");
                image.setPosition(at);
            }
            row.add<Text>("Wood").setPosition(90, 70);
            row.add<Text>("12,000", 20.f, Color{255, 208, 96, 255}).setPosition(580, 40);
        }
    };
    auto fromFile = [] { Layout::loadLayer("layout/Bench.csb"); };
    fromFile();
    double times = ratio(fromFile, byHand);
    files::setSearchPath({"res"});
    std::filesystem::remove_all(folder);
    return times;
}

static Measure screens("a screen of 200 nodes from its layout, to one made by hand", 4, makingAScreen);
