// The lord's talents that he casts: when each is ready, and casting one.
#include "engine/action.h"
#include "link/request.h"
#include "model/lordskill.h"
#include "model/march.h"
#include "tables/lord.h"
#include "ui/cells/countdown.h"
#include "ui/doors/lord.h"
#include "ui/effects/effects.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/popups/toast.h"

using proxy::lordSkillProxy;

namespace {
constexpr int CALL_HOME = 620700;

// cdTime is the moment at which the wait ends, not its length.
bool isReady(int code) { return lordSkillProxy.getActiveSkill(code).cdTime <= proxy::now(); }

bool isLearnt(int code) { return lordSkillProxy.getSkillLevel(code) > 0; }

// One talent in one of three states. Not learnt: the button leads to the talent scene. Learnt but
// waiting: the button is disabled and the time runs. Ready: the button casts it.
class PopupActiveSkillDialog : public FormPopup {
public:
    PopupActiveSkillDialog(Popup& list, int code)
        : FormPopup("layout/Layer_ActiveSkillDialog.csb"), list(list), code(code) {
        const LordScienceRow& row = config::tempLordScience[code];
        // A row may have fewer than three values; the missing ones become empty texts, so fillIn
        // gets three in any case.
        auto value = [&](size_t i) { return i < row.skill.size() ? row.skill[i] : ""; };
        setTexts(layout,
            {{"txt_title", row.name.id}, {"txt_content", fillIn(text(row.description), {value(0), value(1), value(2)})},
                {"txt_ok", isLearnt(code) ? 102137 : 118006}, {"txt_time", 118005}});
        auto& icon = layout.find<Image>("img_icon");
        icon.setPicture("icon/" + row.icon + ".png");
        grayOut(icon, !isLearnt(code));
        setTaps(layout, {{"btn_ok", [this] { go(); }}});
        show();
    }

private:
    // Runs again when the countdown ends: cdTime has then passed, `waits` turns false, the button
    // is enabled and the time disappears. For a talent not learnt the time stays visible and keeps
    // the fixed text 118005 from the constructor.
    void show() {
        const bool waits = isLearnt(code) && !isReady(code);
        layout.find<Button>("btn_ok").setEnabled(!waits);
        auto& time = layout.find<Text>("txt_time");
        time.setVisible(waits || !isLearnt(code));
        if (waits)
            countdown(time, {.end = lordSkillProxy.getActiveSkill(code).cdTime,
                                .write = [](int64_t left) { return text(105459, clockText(left)); },
                                .ended = [this] { show(); }});
    }

    void go() {
        // The list is held weakly because it may have gone before the dialog; if it is still
        // there, both close before anything else happens.
        if (list) list->close();
        close();
        if (!isLearnt(code)) return cls::SceneLordSkill.push(int(talentTree(code)) + 1);
        // The dialog is closed by the time the reply comes, so the handler carries its own copy of
        // the code and touches nothing of the dialog.
        Request::send("Use_Active_Skill", {{"skillCode", code}}, {.success = [code = code](const Value& reply) {
            applyReply(reply);
            if (code == CALL_HOME) proxy::marchProxy.allHome();
            Toast::show(text(118001));
        }});
    }

    const Weak<Popup> list;
    const int code;
};

// Lists the configured talents, one cell each, whether learnt or not; those not learnt are grayed
// out.
class PopupActiveSkill : public FormPopup {
public:
    PopupActiveSkill() : FormPopup("layout/Layer_ActiveSkill.csb") {
        setTexts(layout, {{"txt_title", 118000}});
        for (auto& skill : config::activeSkills) {
            const LordScienceRow& row = config::tempLordScience[skill.code];
            // The cell is the part "skill" of the same layout file that the popup itself is loaded
            // from.
            auto& cell = layout.find("lv_skill").add<FormNode>("layout/Layer_ActiveSkill.csb", "skill");
            auto& icon = cell.find<Image>("img_icon");
            icon.setPicture("icon/" + row.icon + ".png");
            grayOut(icon, !isLearnt(skill.code));
            setTexts(cell, {{"txt_name", row.name.id}});
            Node& time = cell.find("img_time");
            time.setVisible(isLearnt(skill.code) && !isReady(skill.code));
            // A countdown is started only for a talent that waits; its end hides the time again
            // without rebuilding the cell.
            if (time.visible())
                countdown(cell.find<Text>("txt_time"), {.end = lordSkillProxy.getActiveSkill(skill.code).cdTime,
                                                           .ended = [&time] { time.setVisible(false); }});
            // The popup hands itself over, so that the dialog can close it when the button is
            // tapped.
            press(cell, [this, code = skill.code] { showPopup<PopupActiveSkillDialog>(*this, code); });
        }
        // Starts 300 below its place; the relative move of 300 brings it back to exactly 0, after
        // backOut has carried it a little too far.
        layout.setPosition(0, -300);
        layout.run(eased(ease::backOut, moveBy(0.4, {0, 300})));
    }
};
const bool opened = cls::PopupActiveSkill.opens<PopupActiveSkill>();
}  // namespace
