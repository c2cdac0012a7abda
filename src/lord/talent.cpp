// One talent: what it does, and learning more of it.
#include "lord/talent.h"

#include "engine/bars.h"
#include "engine/layout.h"
#include "ui/colors.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"

using proxy::lordSkillProxy;

static constexpr std::string_view FILE_NAME = "layout/Layer_SkillUpgrade.csb";

namespace {
class PopupSkillUpgrade : public FormPopup {
public:
    explicit PopupSkillUpgrade(int code) : FormPopup(FILE_NAME), row(config::tempLordScience[code]) {
        auto value = [&](size_t i) { return i < row.skill.size() ? row.skill[i] : ""; };
        setTexts(
            layout, {{"txt_name", row.name.id}, {"txt_desc", fillIn(text(row.description), {value(0), value(1)})}});
        layout.find<Image>("icon").setPicture("icon/" + row.icon + ".png");
        layout.find<Image>("frame").setPicture(talentFrame(code));
        const int level = lordSkillProxy.getSkillLevel(code);
        if (level >= row.max_lv) showFull();
        else if (level > 0 || lordSkillProxy.isOpen(code)) showLearning();
        else showCondition();
        showLevel();
    }

private:
    Node& addPart(std::string_view name) { return layout.find("body").add(Layout::loadPart(FILE_NAME, name)); }

    int amountAt(int level) const {
        if (row.cdTime > 0) return level;
        return level > 0 ? row.base + (level - 1) * row.add : 0;
    }
    std::string written(int amount) const {
        return row.bufftype == 1 ? decimal_format(fmt::format("{:.1f}%", amount / 100.0)) : number_format(amount);
    }

    void showLevel() {
        const int level = lordSkillProxy.getSkillLevel(row.code);
        setTexts(layout, {{"txt_level", shareText(level, row.max_lv)}});
        layout.find<Bar>("progress").setPercent(100 * float(level) / float(row.max_lv));
        layout.find<Bar>("progress_preview").setPercent(100 * float(level + 1) / float(row.max_lv));
    }

    void showFull() { setTexts(addPart("full"), {{"txt_effect", "+" + written(amountAt(row.max_lv))}}); }

    void showCondition() {
        layout.find("progress_preview").setVisible(false);
        Node& needs = addPart("condition").find("needs");
        for (auto& need : row.condition_skill) {
            Node& node = needs.add(Layout::loadPart(FILE_NAME, "need"));
            auto& talent = config::tempLordScience[need.code];
            node.find<Image>("icon").setPicture("icon/" + talent.icon + ".png");
            setTexts(node, {{"txt_name", talent.name.id}, {"txt_level", levelText(need.level)}});
        }
    }

    void showLearning() {
        Node& part = addPart("learn");
        setTaps(part, {{"btn_learnNow", [this] { learn(false); }}, {"btn_learn", [this] { learn(true); }}});
        part.find("btn_learn").setVisible(row.max_lv > 1);
        keep(part, [this, &part] {
            const int points = lordSkillProxy.getPoints(), level = lordSkillProxy.getSkillLevel(row.code);
            setTexts(part, {{"txt_effect", written(amountAt(level))},
                               {"txt_more", "+" + written(amountAt(level + 1) - amountAt(level))},
                               {"txt_points", text(105032, points)}});
            part.find<Text>("txt_points").setColor(points > 0 ? COLOR_INK : COLOR_RED);
            showLevel();
        });
    }

    void learn(bool toTheTop) {
        submit({.message = "LordSkill_LevelUp",
            .content = {{"code", row.code}, {"full", toTheTop}},
            .screen = on(this, [this](const Value&) {
                if (lordSkillProxy.getSkillLevel(row.code) >= row.max_lv) close();
            })});
    }

    const LordScienceRow& row;
};
const bool opened = cls::PopupSkillUpgrade.opens<PopupSkillUpgrade>();
}  // namespace
