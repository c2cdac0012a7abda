/*
 * Opens a popup for a tapped march and keeps the view on it. openMarchMenu shows it just for
 * marches that the proxy knows and that have a place on the map; TipTroops then fills in the text
 * and, for the player's own marches, the buttons. goAlong checks the march in each frame and
 * closes the menu once it has ended, changed its state or begun to fight. The track and the camera
 * are held by reference and must outlive the menu.
 */
#include "world/marchmenu.h"

#include "engine/layout.h"
#include "engine/press.h"
#include "engine/timer.h"
#include "link/settings.h"
#include "ui/cells/countdown.h"
#include "ui/colors.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/format.h"
#include "world/menu.h"

class TipTroops : public FormPopup {
public:
    TipTroops(const March& march, const MarchTrack& track, WorldCamera& camera)
        : FormPopup("layout/Node_TipTroops.csb", {.dim = 0}), march(march), camera(camera) {
        const bool goes = march.state == "go", isScout = march.type == March::scout,
                   isHelp = march.type == March::transport;
        // The order of the tests matters: a transport keeps its own text on the way back too, and
        // a scout's text shows just on the way out.
        setTexts(layout, {{"txt_name", march.userName}, {"txt_action", isHelp    ? 102280
                                                                       : !goes   ? 108572
                                                                       : isScout ? 108539
                                                                                 : 105600}});
        // For marches of others the line counts down to the end; for the player's own it names the
        // tile where the present way ends, which is the starting tile unless the state is go.
        if (!march.isMySelf) countdown(layout.find<Text>("txt_util"), {.end = march.endTime});
        else showEnd(goes ? Tile{march.toPosX, march.toPosY} : Tile{march.fromPosX, march.fromPosY});
        addButtons(goes, !isScout && !isHelp);

        Node& panel = layout.find("panel");
        panel.setScale(0);
        panel.run(eased(ease::backOut, scaleTo(0.2, 1)));
        goAlong(*this, march, track, camera);
    }

private:
    // Where it ends; a tap leads there.
    void showEnd(Tile end) {
        auto& line = layout.find<Text>("txt_util");
        line.setText(placeText(end.x, end.y));
        line.setColor(COLOR_LIGHT_GREEN);
        setTaps(layout, {{"txt_util", [this, end] {
                              // goAlong slides the view to the march frame by frame for this menu,
                              // so the menu is closed before the view goes elsewhere.
                              close();
                              camera.setLocation(end);
                          }}});
    }

    void addButtons(bool goes, bool hasArmy) {
        if (!march.isMySelf) return;
        // The order here decides the places, as placeOf works by index. There are one to three
        // buttons, since speedup is added in any case.
        std::vector<std::tuple<const char*, int, std::function<void()>>> buttons;
        if (hasArmy) buttons.emplace_back("army_info", 108724, [this] { showArmy(); });
        if (goes) buttons.emplace_back("recall", 108556, [this] { cls::SceneRecall.push(march.id); });
        buttons.emplace_back("speedup", 108558, [this] { cls::SceneSpeedUp.show(march.id); });

        for (size_t i = 0; i < buttons.size(); ++i) {
            auto& [name, label, action] = buttons[i];
            auto button = Layout::loadPart("layout/Node_TipWorld.csb", "button");
            button->find<Text>("txt_type").setText(text(label));
            auto& icon = button->find<Image>("img_icon");
            icon.setName(name);
            icon.setPicture(fmt::format("icon/world_{}.png", name));
            for (Node* part : {static_cast<Node*>(&icon), &button->find("txt_type")})
                press(*part, [this, action = action] {
                    close();
                    action();
                });
            button->setScale(0.8f);  // as over the map
            button->setPosition(placeOf(i, buttons.size()));
            layout.find("buttons").add(std::move(button));
        }
    }

    // On an arc to the right; in the other edition all around.
    static Vec2 placeOf(size_t i, size_t count) {
        constexpr float TURN = 57.29578f;
        auto at = [](float degrees, float radius) {
            return Vec2{std::cos(degrees / TURN), std::sin(degrees / TURN)} * radius;
        };
        // Steps of 20 degrees, centred on 0: three buttons stand at 20, 0 and -20, two at 10 and
        // -10.
        if (!config::settings.PP) return at((float(count) / 2 - 0.5f - float(i)) * 20, 300) - Vec2{100, 0};
        static constexpr int SLOTS[][3] = {{3}, {3, 9}, {3, 6, 9}};  // of ten, the first one below
        // Slot 1 is at -90 degrees and each further one adds 36, so three buttons stand at -18, 90
        // and 198. The table has rows for one to three buttons; a fourth kind in addButtons needs
        // another row.
        return at(float(SLOTS[count - 1][i] - 1) * 36 - 90, 170);
    }

    void showArmy() {
        // A rally on its way out shows the joint army in massArmy; in other states or types it is
        // the march's own army and hero.
        if (march.state == "go" && march.type == March::rally)
            cls::PopupReinforceInfo.show(Value::parse(march.massArmy));
        else
            cls::PopupTroopInfo.show(
                march.userName, Value::parse(march.army), int(Value::parse(march.hero)["code"].num()));
    }

    const March march;
    WorldCamera& camera;
};

void goAlong(Popup& menu, const March& march, const MarchTrack& track, WorldCamera& camera) {
    // Id and state are copied, as the march passed in may be gone by the next frame. The state is
    // the one at opening, so a march that turns back closes the menu rather than being followed
    // home.
    eachFrame(&menu, [&menu, &track, &camera, id = march.id, state = march.state](double) {
        auto* now = proxy::marchProxy.getMarch(id);
        const auto place = track.place(id);
        if (!place || !now || now->state != state) return menu.close();
        camera.slideTo(camera.world.toTile(*place), 0);
    });
}

void openMarchMenu(int64_t id, const MarchTrack& track, WorldCamera& camera) {
    // An open tile menu goes first, even if the march has ended meanwhile and no menu follows.
    if (auto* menus = TileMenus::live()) menus->removeTip(true);
    if (auto* march = proxy::marchProxy.getMarch(id); march && track.place(id))
        showPopup<TipTroops>(*march, track, camera);
}
