// A monster of the world map: what it may drop, and the way to fight it or one that the player is ready for.
#include "engine/timer.h"
#include "link/request.h"
#include "model/march.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/cells/items.h"
#include "ui/guide/pointer.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"
#include "world/menu.h"
#include "world/monster.h"

using proxy::userProxy;

namespace {
class PopupNpc : public FormPopup {
public:
    explicit PopupNpc(const MapObject& monster) : FormPopup("layout/Layer_Monster.csb"), monster(monster) {
        const MonsterRow& row = config::tempMonster[monster.code];
        setTexts(layout, {{"txt_name", fmt::format("{} Lv.{}", text(row.name), row.level)},
                          {"txt_dialog", row.description.id}});
        layout.find("look").add<Monster>(monster.code).playStand();
        showItems(layout.find("drops"), dropsOf(row), true);

        const bool isLocked = !row.firstkill.empty() && monster.lv > beatable();
        const std::string rule = text(103737);
        setTexts(layout, {{"txt_tip", isLocked ? text(103760, beatable()) + "\n" + rule : rule},
                          {"txt_ok", isLocked ? 108527 : 103600}});
        const bool isHome = userProxy.kingdom == global.toKingdomSid;
        auto& button = layout.find<Button>("btn_ok");
        button.setVisible(isHome || !isLocked);
        button.setBright(isHome);
        setTaps(layout, {{"btn_ok", [this, isHome, isLocked] {
                              if (isHome) isLocked ? search() : attack();
                          }}});
    }

    void entered() override {
        if (proxy::guideProxy.getStep() == Guide::ENTER_WORLD)
            after(this, 0, [this] { Guide::show(layout.find("btn_ok"), on(this, [this] { attack(); })); });
    }

private:
    static int beatable() { return userProxy.killMonsterMaxLv + 1; }

    static Items dropsOf(const MonsterRow& row) {
        constexpr int MATERIALS = 201234;
        Items drops;
        for (size_t i = 0; i < std::min<size_t>(3, row.screen.size()); ++i) drops.push_back(goodsItem(row.screen[i]));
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
        Request::send("CS_WORLD_GET_RESOURCE_POINT",
                      {{"x", userProxy.x}, {"y", userProxy.y}, {"type", MapObject::monster}, {"lv", beatable()}},
                      {.screen = on(this, [this](const Value& reply) {
                           close();
                           const Value found = reply["typeList"][0];
                           if (!found["x"]) return Toast::show(text(-7117));
                           if (global.isGuildAttackMonster == 1) global.isGuildAttackMonster = 2;
                           if (auto* menus = TileMenus::live())
                               menus->camera.scrollToPos({int(found["x"].num()), int(found["y"].num())});
                       })});
    }

    const MapObject monster;
};
const bool opened = cls::PopupNpc.opens<PopupNpc>();
}  // namespace
