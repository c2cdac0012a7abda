// The college: what is being studied, and the fields of study.
#include "building/college.h"

#include "city/jobs.h"
#include "engine/press.h"
#include "model/study.h"
#include "ui/cells/packages.h"
#include "ui/doors/city.h"
#include "ui/doors/popups.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::buildingProxy;
using proxy::studyProxy;

// Shows the research under way and the five fields of study, and gives the college's screens their
// common helpers. What is studied comes from studyProxy, but its begin and end stand in the record
// of the college building, which the helpers look up anew on each call; without a college they do
// nothing or return an empty Countdown. The check set up here is tied to the screen passed in and
// hands the college's location to jobs::finishInTime once a second.
void watchStudy(Node& screen) {
    every(&screen, 1, [] {
        if (auto* college = buildingProxy.getBuildingByCode(building::college)) jobs::finishInTime(college->location);
    });
}

Countdown studyTime() {
    auto* college = buildingProxy.getBuildingByCode(building::college);
    if (!college) return {};
    return {.end = college->studyEndTime, .begin = college->studyBeginTime};
}

void sendStudy(const Value& content, Request::Callbacks callbacks) {
    // Replaces a success callback that the caller may have set, so callers use the other
    // callbacks. The reply is applied in general first, and then to the study.
    callbacks.success = [](const Value& reply) {
        applyReply(reply);
        studyProxy.setAfterStudy(reply);
    };
    Request::send("Building_College_Study", content, std::move(callbacks));
}

void speedUpStudy(std::function<void()> done) {
    if (auto* college = buildingProxy.getBuildingByCode(building::college)) cls::PopupSpeedUp.show(college->id, done);
}

namespace {
struct Field {
    int key, name;  // the first two digits of its researches
    const char* icon;
};
constexpr Field FIELDS_OF_STUDY[] = {{70, 121997, "common/tech_icon_ziyuan.png"},
    {71, 121998, "common/tech_icon_chengshifazhan.png"}, {72, 121999, "common/tech_icon_chengfang.png"},
    {73, 121991, "common/tech_icon_junshi.png"}, {74, 109248, "common/tech_icon_equ.png"}};

class SceneCollege : public Screen {
public:
    SceneCollege() : Screen("layout/Scene_College.csb", 102003) {
        for (auto& field : FIELDS_OF_STUDY) {
            Node& tile = tileOf(field);
            tile.find<Image>("icon").setPicture(field.icon);
            setTexts(tile, {{"text", field.name}});
            press(tile, [key = field.key] { cls::SceneCollegeResource.push(key); });
        }
        setTaps(layout, {{"btn_detail", [] { speedUpStudy(); }}});
        showPackages(layout.find("packages"), packagesOf(11));
        watchStudy(*this);
        keep(*this, [this] { refresh(); });
    }

private:
    // The number comes from the field's address, so it must be a reference into FIELDS_OF_STUDY
    // and not a copy. The third entry, key 72, leads to img_bgr3.
    Node& tileOf(const Field& field) { return layout.find(fmt::format("img_bgr{}", &field - FIELDS_OF_STUDY + 1)); }

    void refresh() {
        const int code = studyProxy.getSkillOnUpgrade().code;
        layout.find("text_noStudy").setVisible(!code);
        layout.find("studying").setVisible(code);
        for (auto& field : FIELDS_OF_STUDY) {
            // Dropping four digits leaves the field: 700200 gives 70. With no study the code is 0,
            // which fits no field, so the sparks go out everywhere.
            const bool isStudied = code / 10000 == field.key;
            tileOf(field).find("sparks").setVisible(isStudied);
            if (isStudied) layout.find<Image>("icon_tech").setPicture(field.icon);
        }
        // Stands after the loop so that an idle college still has its old marks cleared, and
        // before the table is asked for a code.
        if (!code) return;
        auto& row = config::tempCollegeBuff[code];
        setTexts(layout, {{"text_skillName", row.name.id}, {"text_skillTip", row.description.id}});
        Countdown time = studyTime();
        time.bar = &layout.find<Bar>("loadingBar");
        countdown(layout.find<Text>("text_timer"), time);
    }
};
const bool opened = cls::SceneCollege.opens<SceneCollege>();
}  // namespace
