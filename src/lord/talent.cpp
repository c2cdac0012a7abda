// One talent: what it does, and learning more of it.
#include "lord/talent.h"

#include "engine/bars.h"
#include "engine/layout.h"
#include "rules/bonuses.h"
#include "tables/war.h"
#include "ui/colors.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"

using proxy::lordSkillProxy;

// The popup's frame and the parts put into its body all come from this one layout.
static constexpr std::string_view FILE_NAME = "layout/Layer_SkillUpgrade.csb";

namespace {
// At opening one of three parts is put into the body: the full effect, the learning, or the
// talents still needed. The choice is not made again while the popup is open; only the figures in
// the learning part and the bars are renewed.
class PopupSkillUpgrade : public FormPopup {
public:
    explicit PopupSkillUpgrade(int code) : FormPopup(FILE_NAME), row(config::tempLordScience[code]) {
        auto value = [&](size_t i) {  // "30%" or "5"
            // An entry that the row lacks counts as empty. "30%" loses its sign, becomes the
            // number 30 and goes through percentText, while "5" is used as it stands.
            const std::string written = i < row.skill.size() ? row.skill[i] : "";
            return written.ends_with('%') ? percentText(double(toNumber(written.substr(0, written.size() - 1))))
                                          : written;
        };
        setTexts(
            layout, {{"txt_name", row.name.id}, {"txt_desc", fillIn(text(row.description), {value(0), value(1)})}});
        layout.find<Image>("icon").setPicture("icon/" + row.icon + ".png");
        layout.find<Image>("frame").setPicture(talentFrame(code));
        const int level = lordSkillProxy.getSkillLevel(code);
        // The order matters: a full talent is also one above level 0, so it must be caught first.
        // A talent that has been begun can be learned further even if isOpen says no.
        if (level >= row.max_lv) showFull();
        else if (level > 0 || lordSkillProxy.isOpen(code)) showLearning();
        else showCondition();
        showLevel();
    }

private:
    Node& addPart(std::string_view name) { return layout.find("body").add(Layout::loadPart(FILE_NAME, name)); }

    // What it gives at a level; without "from" in all.
    std::string written(int level, int from = 0) const {
        // The gain is a difference of two levels: if level 2 is worth 4 and level 3 is worth 6,
        // written(3, 2) gives 2. A talent with a cdTime has no such worth, and the difference of
        // the levels themselves is written.
        auto worth = [this](int level) { return bonuses::ofTalent(row.code, level).value; };
        return row.cdTime > 0 ? number_format(level - from)
                              : config::tempBuffList[row.buff].written(worth(level) - worth(from), 1);
    }

    void showLevel() {
        const int level = lordSkillProxy.getSkillLevel(row.code);
        setTexts(layout, {{"txt_level", shareText(level, row.max_lv)}});
        layout.find<Bar>("progress").setPercent(100 * float(level) / float(row.max_lv));
        // Runs one level ahead of the real bar: at level 2 of 5 the bars stand at 40 and 60.
        layout.find<Bar>("progress_preview").setPercent(100 * float(level + 1) / float(row.max_lv));
    }

    void showFull() { setTexts(addPart("full"), {{"txt_effect", "+" + written(row.max_lv)}}); }

    void showCondition() {
        // What cannot be learned yet has no next level to preview.
        layout.find("progress_preview").setVisible(false);
        Node& needs = addPart("condition").find("needs");
        // Each line shows the level that is required of the other talent, not the one the player
        // has reached.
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
        // This button sends full as true and goes for the top at once. With a single level that
        // would be the same as btn_learnNow, so it is hidden.
        part.find("btn_learn").setVisible(row.max_lv > 1);
        // Renews all that a learned level changes: the effect now, the gain of the next level, the
        // points left and the bars.
        keep(part, [this, &part] {
            const int points = lordSkillProxy.getPoints(), level = lordSkillProxy.getSkillLevel(row.code);
            setTexts(part, {{"txt_effect", written(level)}, {"txt_more", "+" + written(level + 1, level)},
                               {"txt_points", text(105032, points)}});
            part.find<Text>("txt_points").setColor(points > 0 ? COLOR_INK : COLOR_RED);
            showLevel();
        });
    }

    // The popup closes only when the top is reached, as the learning part has no further level to
    // offer then. Below that it stays open for the next one.
    void learn(bool toTheTop) {
        submit({.message = "LordSkill_LevelUp",
            .content = {{"code", row.code}, {"full", toTheTop}},
            .screen = on(this, [this](const Value&) {
                if (lordSkillProxy.getSkillLevel(row.code) >= row.max_lv) close();
            })});
    }

    // Refers to the entry in the table and does not copy it, so the table must outlive the popup.
    const LordScienceRow& row;
};
const bool opened = cls::PopupSkillUpgrade.opens<PopupSkillUpgrade>();
}  // namespace
