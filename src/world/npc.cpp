// A monster of the world map: what it may drop, and the way to fight it or one that the player is ready for.
#include "engine/timer.h"
#include "link/settings.h"
#include "model/march.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/cells/items.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "world/menu.h"
#include "world/monster.h"
#include "world/scene.h"

using proxy::userProxy;

namespace {
// Shows one monster with what it may drop, and settles from the player's record and kingdom what
// the button does. The constructor works out isFree, isLocked and isHome; the button then leads to
// attack() for a monster within reach, or to search() for one that is still too strong. Both act
// on the popup's own copy of the map object.
class PopupNpc : public FormPopup {
public:
    explicit PopupNpc(const MapObject& monster) : FormPopup("layout/Layer_Monster.csb"), monster(monster) {
        const MonsterRow& row = config::tempMonster[monster.code];
        setTexts(layout, {{"txt_name", levelText(text(row.name), row.level)}, {"txt_dialog", row.description.id}});
        layout.find("look").add<Monster>(monster.code).playStand(false);
        const bool isFree = config::settings.PP;  // in the other edition all can be fought, everywhere
        Node& drops = layout.find("drops");
        showItems(drops, dropsOf(row, isFree), true);
        for (auto& drop : drops.children()) drop->find<Text>("txt_name").setSize({122, 66});  // three lines

        // Locked means above the best level beaten plus one: with killMonsterMaxLv 6, level 7 can
        // be fought and level 8 can't. A row without firstkill never locks.
        const bool isLocked = !isFree && !row.firstkill.empty() && monster.lv > beatable();
        const std::string rule = text(103737);
        setTexts(layout, {{"txt_tip", isLocked ? text(103760, beatable()) + "\n" + rule : rule},
                             {"txt_ok", isLocked ? 108527 : 108723}});
        const bool isHome = isFree || userProxy.kingdom == global.toKingdomSid;
        auto& button = layout.find<Button>("btn_ok");
        // Away from home a locked monster has no button and an unlocked one a dim button. The tap
        // tests isHome itself, so the dim one does nothing.
        button.setVisible(isHome || !isLocked);
        button.setBright(isHome);
        setTaps(layout, {{"btn_ok", [this, isHome, isLocked] {
                              if (isHome) isLocked ? search() : attack();
                          }}});
    }

private:
    static int beatable() { return userProxy.killMonsterMaxLv + 1; }

    static Items dropsOf(const MonsterRow& row, bool all) {
        constexpr int MATERIALS = 201234;
        Items drops;
        const size_t most = all ? 4 : 3;
        // A shorter list in the table gives fewer cells. With five entries and all false, three
        // are shown and the MATERIALS cell follows as the fourth.
        for (size_t i = 0; i < std::min(most, row.screen.size()); ++i) drops.push_back(goodsItem(row.screen[i]));
        if (all) return drops;
        drops.push_back(goodsItem(MATERIALS));
        drops.back().name = text(122045);
        return drops;
    }

    void attack() {
        close();
        openNetSceneMarch(
            {{"type", March::attack}, {"toPosX", monster.x}, {"toPosY", monster.y}, {"code", monster.code}});
    }

    // For the strongest one that he can beat; the map goes there.
    void search() {
        // Without an open map the tap does nothing. Closing is left to the callback, not done at
        // once as in attack().
        if (auto* menus = TileMenus::live())
            findNearest(menus->camera, MapObject::monster, beatable(), on(this, [this] { close(); }));
    }

    const MapObject monster;
};
const bool opened = cls::PopupNpc.opens<PopupNpc>();
}  // namespace
