/*
 * Puts a base on the map for every building site, and woods on the places that aren't cleared yet.
 * Woods that the castle's level allows to clear get a mark and a bubble, which leads to openWoods.
 * Each change of state looks for more of them, as the level may have risen.
 */
#include "city/bubble.h"
#include "city/parts.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "model/notices.h"
#include "model/unlock.h"
#include "model/user.h"
#include "tables/city.h"

static void addWoods(City& city) {
    for (auto& [code, cleared] : proxy::unlockPositionProxy.unlockPositions) {
        if (cleared) continue;
        auto& row = config::tempUnlockPosition[code];
        // The code is the picture's tag, by which markWoods finds it again.
        auto& woods = static_cast<Image&>(city.buildBgr.add(
            std::make_unique<Image>(code == 9992 || code == 9994 ? "common/shu_1.png" : "common/shu_2.png"), 0, code));
        woods.setPosition(float(row.coordinate.x), float(row.coordinate.y) + City::MARGIN);
    }
}

static void markWoods(City& city) {  // those that the castle's level allows to clear
    for (auto& row : config::tempUnlockPosition) {
        Node* woods = city.buildBgr.child(row.code);
        // The mark carries the same code as its tag within the woods, so woods that have one are
        // passed over and don't get a second at the next change.
        if (!woods || woods->child(row.code) || row.lv > proxy::userProxy.getLevel()) continue;
        Node& mark = woods->add(Layout::loadNode("layout/Node_Jiesuo.csb"), 0, row.code);
        const auto [width, height] = woods->size();
        mark.setPosition(width / 2, height / 2);
        addBubble(*woods, {width / 2, height * 0.6f}, "ui/mark_remove_icon1.png",
            [&city, code = row.code] { openWoods(city, code); });
    }
}

void addSites(City& city) {
    for (auto& row : config::pitConfig) {
        auto* picture = row.location <= BuildingProxy::locationMaxInner ? "ui/Base1.png" : "ui/Base2.png";
        // A smaller y is drawn later: a base at 200 gets -200 and covers one at 300, which gets
        // -300.
        Node& base = city.buildBgr.add(std::make_unique<Image>(picture), -row.coordinate.y, row.code);
        base.setPosition(City::spot(row.location));
        // These stay in the tree as visible nodes that can't be seen, whereas site 11 is switched
        // off altogether.
        for (int hidden : {2, 4, 19, 56})
            if (row.location == hidden) base.setOpacity(0);
        base.setVisible(row.location != 11);
    }
    addWoods(city);
    // Needs the pictures that addWoods has just made.
    markWoods(city);
    listen(&city, notice::STATE_CHANGED, [&city](const Value&) { markWoods(city); });
}
