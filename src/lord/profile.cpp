// The lord's own page: who he is, how he does, what he wears, and the ways to all that concerns him.
#include "engine/bars.h"
#include "engine/edit.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "hud/hud.h"
#include "link/settings.h"
#include "model/lordskill.h"
#include "model/missions.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/tabs.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"
#include "ui/format.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/dialog.h"
#include "ui/popups/tip.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// Also the reason why showEnergy can hand the energy to its bar unscaled: 40 of 100 is 40 percent.
// With another maximum the bar would need a division.
constexpr int FULL_ENERGY = 100;

// Gives the rule on the first line, then either the notice that energy is full or the time until
// the next point. It is computed afresh at each call, which lets the tooltip count down.
std::string energyTip() {
    const int64_t interval = userProxy.getEnergyInterval();
    const int64_t left = interval - (proxy::now() - userProxy.energyRefreshTime);
    const std::string rule = text(103704, 1, interval) + "\n";
    if (userProxy.getEnergy() >= FULL_ENERGY) return rule + text(103792);
    // With an interval of 300 and the last refresh 120 ago, 180 is left. After 310 the result
    // would be -10, and the clock stays at 0 until energyRefreshTime moves on.
    return rule + clockText(std::max<int64_t>(0, left));
}

class SceneHead : public Screen {
public:
    SceneHead() : Screen("layout/Scene_Head.csb", 108742) {
        // The title leads to the table of all bonuses when IS_DEBUG is set and to renaming
        // otherwise; btn_rename renames in both cases.
        setTaps(layout,
            {{"img_face", [this] { cls::PopupChangeHead.show(on(this, [this] { showFace(); })); }},
                {"text_title", [this] { config::settings.IS_DEBUG ? cls::SceneBuff.push() : rename(); }},
                {"btn_rename", [this] { rename(); }},
                {"icon_copy",
                    [] {
                        setClipboard(userProxy.name);
                        Toast::show(text(123116));
                    }},
                {"btn_info", [] { cls::SceneMyInfo.push(); }}, {"btn_addEnergy", [] { cls::SceneEnergy.show(); }}});
        addButton("btn_skill", "talent", 109352, [] { cls::SceneLordSkill.push(); });
        addButton("btn_honor", "honour", 137072, [] { cls::SceneHonor.push(); });
        addButton("btn_rank", "ranking", 108100, openRankings);
        addButton("btn_setting", "settings", 101218, [] { cls::SceneSetting.push(); });

        Node& equipment = layout.find("equipment");
        if (cls::NodeLordEquip) equipment.add(cls::NodeLordEquip.make());
        else equipment.remove();

        // The bar and its icon answer alike, and they share the one tip.
        for (auto* name : {"img_energy", "img_energyIcon"}) tellEnergy(layout.find(name));
        keep(*this, [this] { showFigures(); });
        keep(*this, [this] { showEnergy(); });
        keep(*this, [this] {
            setBadge(layout.find("btn_skill"), proxy::lordSkillProxy.getPoints());
            setBadge(layout.find("btn_honor"), proxy::honorProxy.getCompletedCount());
            setBadge(layout.find("btn_rank"), rankRewardCount());
            // A badge of 1 stays on the settings as long as no Google or Facebook account is
            // bound.
            setBadge(layout.find("btn_setting"), userProxy.isBindGoogleOrFacebook() ? 0 : 1);
        });
    }

    // The face and the name are drawn here and after their popups, not by the kept callbacks of
    // the constructor.
    void entered() override {
        showFace();
        setTexts(layout, {{"text_title", userProxy.name}});
    }

    // Until he has seen his skills once, he is led there as soon as he has points for them.
    void settled() override {
        if (store::flag("has_clicked_head") || !proxy::lordSkillProxy.getPoints()) return;
        // Two steps: the dialog comes first, and its callback then points at the skill button,
        // with the same destination as an ordinary tap on it.
        Dialog::show(
            4300205, on(this, [this] { Guide::show(layout.find("btn_skill"), [] { cls::SceneLordSkill.push(); }); }));
    }

private:
    // The icon and the title are looked up inside the button, but the tap is set through the
    // layout by the button's name.
    void addButton(std::string_view name, std::string_view icon, int title, std::function<void()> open) {
        Node& button = layout.find(name);
        button.find<Image>("icon").setPicture(fmt::format("ui/kit/icon_{}.png", icon));
        setTexts(button, {{"txt_name", title}});
        setTaps(layout, {{name, std::move(open), "sound52"}});
    }

    void rename() {
        // PopupRename writes the accepted name to userProxy, so the callback only has to read it
        // from there.
        cls::PopupRename.show(on(this, [this] { setTexts(layout, {{"text_title", userProxy.name}}); }));
    }

    void showFace() {
        layout.find<Image>("img_avatar").setPicture(fmt::format("avatar/avatar_{}.png", userProxy.image));
        updateHead(layout.find<Image>("img_head"), userProxy.image, userProxy.head);
    }

    void showFigures() {
        // A need of 0 means that there is nothing to fill up at this level. The text then shows
        // the experience alone and the bar is full, which also avoids dividing by 0. With 250 of
        // 1000 the bar stands at 25.
        const int64_t exp = userProxy.getExp(), need = config::tempLordExp[userProxy.getUserLevel()].exp;
        setTexts(layout, {{"txt_castlelv", levelText(text(109495), userProxy.getLevel())},
                             {"txt_charlv", levelText(text(105080), userProxy.getUserLevel())},
                             {"txt_force", number_format(userProxy.getPower())},
                             {"txt_exp", need ? number_format(exp) + "/" + number_format(need) : number_format(exp)}});
        layout.find<Bar>("progress_exp").setPercent(need ? 100 * float(exp) / float(need) : 100);
    }

    void showEnergy() {
        setTexts(layout, {{"txt_energy", shareText(userProxy.getEnergy(), FULL_ENERGY)}});
        layout.find<Bar>("progress_energy").setPercent(float(userProxy.getEnergy()));
    }

    // As long as a finger rests on it.
    void tellEnergy(Node& node) {
        auto hide = [this](const Touch&) {
            if (tip) tip->remove();
        };
        auto show = [this, &node](const Touch&) {
            // A tip may still be there from the other node, and only one is remembered, so the old
            // one goes before the new one is made.
            if (tip) tip->remove();
            auto& shown = add<Tooltip>(energyTip(), 360.f);
            const Rect box = node.windowBox();
            // Centred across the screen, whatever the node's own place, and 56 above its upper
            // edge.
            shown.setPosition(size().width / 2, box.y + box.height + 56);
            // Rewrites the text at each tick so that the time runs down. The timer is tied to the
            // tooltip, whose reference the callback holds.
            every(&shown, 1, [&shown] { shown.updateTip(energyTip()); });
            tip = &shown;
            return true;
        };
        // The position is tested first, so a touch elsewhere makes no tip and yields false. A
        // cancelled touch hides the tip just as a lifted finger does; otherwise it would stay on
        // the screen.
        node.onTouch({.pressed = [&node, show](const Touch& touch) { return node.covers(touch.at) && show(touch); },
            .released = hide,
            .cancelled = hide});
    }

    // Weak, because the tooltip belongs to the screen's nodes and can be gone already; hence the
    // test before each removal.
    Weak<Tooltip> tip;
};
const bool opened = cls::SceneHead.opens<SceneHead>();
}  // namespace
