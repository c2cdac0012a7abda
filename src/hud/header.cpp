#include "engine/bars.h"
#include "engine/notice.h"
#include "hud/parts.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/lord.h"
#include "ui/cells/resources.h"
#include "ui/colors.h"
#include "ui/effects/effects.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

// What has just come rises from the resource, what has gone sinks.
static void showChange(Node& panel, int64_t change) {
    if (!change) return;
    const bool isGain = change > 0;
    auto& label = panel.add<Text>((isGain ? "+" : "") + number_format(change), 20.f,
                                  isGain ? COLOR_LIGHT_GREEN : COLOR_LIGHT_RED);
    label.setOutline(2);
    label.setAnchor({0, 0.5f});
    label.setPosition(30, isGain ? -42 : -12);
    label.run(together(isGain ? moveBy(1, {0, 30}) : moveBy(1.5, {0, -30}), sequence(fadeOut(1.5), removeSelf())));
}

static void addResources(Node& header) {
    Node& panel = header.find("resources");
    initResPanel(panel);
    for (auto [name, notice] : {std::pair{"food", notice::RESOURCE_FOOD_CHANGED},
                                {"wood", notice::RESOURCE_WOOD_CHANGED},
                                {"iron", notice::RESOURCE_IRON_CHANGED},
                                {"silver", notice::RESOURCE_SILVER_CHANGED}}) {
        Node& part = panel.find(std::string("panel_") + name);
        listen(&part, notice, [&part, name](const Value& data) { showChange(part, data[name].num()); });
    }
    auto& gold = panel.find<Text>("txt_gold");
    listen(&gold, notice::USER_GOLD_CHANGED, [&gold](const Value& data) {
        int64_t now = userProxy.getGold(), before = now - data["gold"].num();
        gold.setText(number_format(before));
        rollLabel(gold, before, now);
    });
}

static void addLord(Node& header) {
    auto& head = header.find<Image>("img_head");
    keep(head, {}, [&head] { updateHead(head, userProxy.image, userProxy.head); });
    setTaps(header, {{"img_head", [] { cls::SceneHead.push(); }, "sound52"}});

    auto& level = header.find<Text>("txt_level");
    auto& exp = header.find<Bar>("progress_exp");
    keep(exp, {notice::USER_EXP_CHANGED}, [&level, &exp] {
        level.setText(std::to_string(userProxy.getUserLevel()));
        exp.setPercent(100 * float(userProxy.getExp()) / float(config::tempLordExp[userProxy.getUserLevel()].exp));
    });
    auto& energy = header.find<Bar>("progress_energy");
    keep(energy, {notice::USER_ENERGY_CHANGED}, [&energy] { energy.setPercent(float(userProxy.getEnergy())); });

    auto& power = header.find<Text>("txt_power");
    keep(power, {}, [&power] { power.setText(number_format(userProxy.getPower())); });
    listen(&power, notice::USER_POWER_CHANGED, [&power, before = userProxy.getPower()](const Value&) mutable {
        const int64_t now = userProxy.getPower();
        if (now > before) rollLabel(power, before, now);
        else power.setText(number_format(now));
        before = now;
    });
}

static void addVip(Node& header) {
    constexpr int GIFT_PAGE = 3;
    auto& level = header.find<Text>("txt_vip");
    keep(level, {notice::USER_VIP_LEVEL_CHANGED}, [&level] { level.setText(std::to_string(userProxy.getVipLevel())); });
    keep(header, {notice::ON_BUFF_CHANGED}, [&header] {
        header.find("light").setVisible(userProxy.vipIsActive());
        header.find("dark").setVisible(!userProxy.vipIsActive());
    });
    keep(header, {notice::VIP_FREE_REFRESH},
         [&header] { header.find("img_free").setVisible(userProxy.isHaveFreePay()); });
    keep(header, {}, [&header] { header.find("img_gift").setVisible(userProxy.shopEveryDayGift == 1); });
    setTaps(header, {{"img_vipBg", [] { cls::SceneVIP.push(); }}, {"img_gift", [] { openNetSceneShop(GIFT_PAGE); }}});
}

void addHeader(Node& layout) {
    Node& header = layout.find("node_header");
    addResources(header);
    addLord(header);
    addVip(header);
}
