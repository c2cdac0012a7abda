/*
 * Fills the top of the map with the resources, the lord's portrait, levels and bars, and his VIP
 * state. Most values have a small refresh of their own that reads userProxy again. Power goes
 * another way, through a listener that remembers the last number so that a gain can be seen to
 * roll up.
 */
#include "engine/bars.h"
#include "engine/notice.h"
#include "hud/parts.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/lord.h"
#include "ui/cells/resources.h"
#include "ui/colors.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"
#include "ui/effects/effects.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/outside.h"

using proxy::userProxy;

static void addLord(Node& header) {
    auto& head = header.find<Image>("img_head");
    keep(head, [&head] { updateHead(head, userProxy.image, userProxy.head); });
    setTaps(header, {{"img_head", [] { cls::SceneHead.push(); }, "sound52"}});

    auto& level = header.find<Text>("txt_level");
    auto& exp = header.find<Bar>("progress_exp");
    keep(exp, [&level, &exp] {
        level.setText(std::to_string(userProxy.getUserLevel()));
        // The share of what the current level needs: 250 of 1000 fills 25 percent. The casts keep
        // it from being a division of whole numbers.
        exp.setPercent(100 * float(userProxy.getExp()) / float(config::tempLordExp[userProxy.getUserLevel()].exp));
    });
    auto& energy = header.find<Bar>("progress_energy");
    // Energy is taken as a percentage as it stands, so 100 fills the bar.
    keep(energy, [&energy] { energy.setPercent(float(userProxy.getEnergy())); });

    auto& power = header.find<Text>("txt_power");
    // Named no notices, this leaves the changes to the listener below, which rolls the number.
    keep(power, {}, [&power] { power.setText(number_format(userProxy.getPower())); });
    listen(&power, notice::USER_POWER_CHANGED, [&power, before = userProxy.getPower()](const Value&) mutable {
        const int64_t now = userProxy.getPower();
        if (now > before) rollLabel(power, before, now);
        else power.setText(number_format(now));
        // The listener keeps this between calls. It must follow losses as well, or the next gain
        // would roll from a number that is out of date.
        before = now;
    });
}

static void addVip(Node& header) {
    constexpr int GIFT_PAGE = 3;
    auto& level = header.find<Text>("txt_vip");
    keep(level, [&level] { level.setText(std::to_string(userProxy.getVipLevel())); });
    keep(header, [&header] {
        header.find("light").setVisible(userProxy.vipIsActive());
        header.find("dark").setVisible(!userProxy.vipIsActive());
    });
    keep(header, [&header] { header.find("img_free").setVisible(userProxy.hasFreeVipPackage()); });
    keep(header, [&header] { header.find("img_gift").setVisible(userProxy.shopEveryDayGift == 1); });
    setTaps(header, {{"img_vipBg", [] { cls::SceneVIP.push(); }}, {"img_gift", [] { openNetSceneShop(GIFT_PAGE); }}});
}

void addHeader(Node& layout) {
    Node& header = layout.find("node_header");
    Node& resources = header.find("resources");
    initResPanel(resources);
    showResourceChanges(resources);
    addLord(header);
    addVip(header);
}
