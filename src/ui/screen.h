// The frame of full screens: a bar with the way back and the title, what the player owns, and in the room below them
// the screen's own layout.
//   class SceneEnergy : public Screen {
//       SceneEnergy() : Screen("layout/Scene_Energy.csb", 104918) {
//           setTaps(layout, {{"btn_use", [this] { use(); }}});
//       }
//   };
#pragma once
#include "ui/cells/resources.h"
#include "ui/form.h"

struct ScreenFrame {
    bool resources = true;
    ResourceLinks links = {};
    bool seesThrough = false;  // what lies behind stays in view
    bool closesAll = false;    // a second button closes this screen and all others, down to the city or the world
    Words help = "";           // the rules, behind a button
    bool forMembers = false;   // closes once the player is in no alliance
};

bool isPage(const Scene& scene);  // it is one, or one lies over it
void closeAllLayers();            // back to the city or the world, with nothing over it

class Screen : public SceneBase {
public:
    Screen(std::string_view file, const Words& title, const ScreenFrame& frame = {});
    void setTitle(const Words& title);

    // The back button does what the back key does: it pops the screen.
    //   void onKeyBack() override { save(); Screen::onKeyBack(); }

protected:
    Node& layout;
};

// The same as a layer over the city or the world, which stays as it is below. The back button does what onBack() does.
class ScreenLayer : public Popup {
public:
    ScreenLayer(std::string_view file, const Words& title, const ScreenFrame& frame = {});
    void setTitle(const Words& title);

protected:
    Node& layout;
};
