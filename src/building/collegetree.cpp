// The researches of one field, as a tree that grows down.
#include "building/college.h"
#include "engine/layout.h"
#include "engine/press.h"
#include "engine/scroll.h"
#include "model/building.h"
#include "model/notices.h"
#include "model/study.h"
#include "model/user.h"
#include "rules/study.h"
#include "ui/cells/costs.h"
#include "ui/cells/packages.h"
#include "ui/colors.h"
#include "ui/doors/city.h"
#include "ui/format.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/screen.h"

#include <cmath>
#include <numbers>

using proxy::studyProxy;

// Draws the researches of one field on a grid, joined by lines, and opens the popup of the one
// tapped. The screen picks the rows of tempCollegeBuff by the leading digits of their code and
// makes a node for each. A node draws its lines once and then renews its own colours, marks and
// sparks through keep, so the screen needs no refresh of its own. Nodes bear their code as name,
// by which settled finds the one that a mission points to.
static constexpr float COLUMN = 80, ROW = 200;

namespace {
class NodeSkillItem : public FormNode {
public:
    NodeSkillItem(const ResearchRow& row, Node& list) : FormNode("layout/Node_SkillItem.csb"), row(row) {
        setName(std::to_string(row.code));
        // The screen places nodes by their middle, which the half row in its formula counts on.
        setAnchor({0.5f, 0.5f});
        setTexts(*this, {{"name", row.name.id}});
        find<Image>("shang").setPicture("icon/" + row.icon + ".png");
        for (auto& place : row.relation) addLine(place);
        press(*this, {.slack = 20, .within = list}, [code = row.code] { cls::LayerSkillInfo.show(code); });
        keep(*this, [this] { refresh(); });
    }

private:
    void addLine(const ResearchRow::Place& to) {
        // Rows count downward, so a lower place has a positive y here. One column and one row
        // further give (80, 200), a line about 215 long at about 68 degrees.
        const Vec2 way{float(to.column - row.position.column) * COLUMN, float(to.row - row.position.row) * ROW};
        auto& line = static_cast<Image&>(add(Layout::loadPart("layout/Node_SkillItem.csb", "line"), -1));
        line.setSize({way.length(), line.size().height});
        line.setPosition(size().width / 2, size().height / 2);
        line.setRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
        lines.push_back(&line);
    }

    void refresh() {
        const int level = studyProxy.getSkillLevel(row.code), next = level + 1;
        // A finished research counts as open whatever isOpen says, so it is never grey.
        const bool isDone = level >= row.maxLv, isOpen = isDone || studyProxy.isOpen(row.code);
        const bool isPayable = missingOf(studyProxy.getCosts(row.code)).empty();
        const int college = proxy::buildingProxy.getLevel(building::college);

        setTexts(*this, {{"level", shareText(level, row.maxLv)}});
        // Red is kept for a research that is open but lacks resources; one still closed stays
        // white even if it couldn't be paid.
        find<Text>("name").setColor(isDone ? COLOR_LIGHT_GREEN : isPayable || !isOpen ? COLOR_WHITE : COLOR_LIGHT_RED);
        find("mutex").setVisible(isOpen && college < study::collegeLevel(row.code, next));
        for (auto* part : {"di", "ditu", "shang"}) find(part).setGray(!isOpen);
        // The lines follow the level of this research, not of the one they lead to: the first
        // level lights them.
        for (Image* line : lines) line->setPicture(level > 0 ? "college/road_known.png" : "college/road.png");
        turn(studyProxy.getSkillOnUpgrade().code == row.code);
    }

    void turn(bool isStudied) {
        constexpr double ROUND = 18;  // seconds
        find("sparks").setVisible(isStudied);
        // Remembers the new state and leaves if it is the old one, so that a refresh during a
        // study doesn't stack or restart the turning.
        if (isStudied == std::exchange(isTurning, isStudied)) return;
        // The two turn in opposite directions, one full round in 18 seconds.
        for (auto [ring, degrees] : {std::pair{"di", 360.f}, {"sparks", -360.f}}) {
            find(ring).stopActions();
            if (isStudied) find(ring).run(forever(rotateBy(ROUND, degrees)));
        }
    }

    const ResearchRow& row;
    std::vector<Image*> lines;
    bool isTurning = false;
};

class SceneCollegeResource : public Screen {
public:
    explicit SceneCollegeResource(int field) : Screen("layout/Scene_CollegeResource.csb", "") {
        auto& list = layout.find<ScrollView>("list");
        int rows = 0;
        // The depth has to be known before a node is placed, because heights are measured from the
        // bottom.
        for (auto& row : config::tempCollegeBuff)
            if (row.code / 10000 == field) rows = std::max(rows, row.position.row);
        const float height = float(rows + 1) * ROW;  // the last one stays free
        list.setInnerSize({list.size().width, height});
        for (auto& row : config::tempCollegeBuff) {
            if (row.code / 10000 != field) continue;
            setTitle(row.type.id);
            Node& item = list.content().add(std::make_unique<NodeSkillItem>(row, list), row.position.row);
            // With five rows the height is 1200: row 1 has its middle at 1100 and row 5 at 300,
            // which leaves the lowest 200 free.
            item.setPosition(float(row.position.column) * COLUMN, height - (float(row.position.row) - 0.5f) * ROW);
        }
        showPackages(layout.find("packages"), packagesOf(11));
        watchStudy(*this);
    }

    // A mission leads to the second research.
    void settled() override {
        static constexpr int SECOND = 700200, MISSION = 2402502;
        // A study already under way counts as begun, so the advice doesn't come back while the
        // first level is being worked on.
        const bool isBegun = studyProxy.getSkillLevel(SECOND) > 0 || studyProxy.getSkillOnUpgrade().code == SECOND;
        if (isBegun || proxy::userProxy.getRecommendedMission().code != MISSION) return;
        // Only the tree of field 70 has this node; in the others the search finds nothing and no
        // pointer is shown.
        if (Node* item = layout.seek(std::to_string(SECOND)))
            Guide::show(item->find("di"), [] { cls::LayerSkillInfo.show(SECOND); }, {.isAdvice = true});
    }
};
const bool opened = cls::SceneCollegeResource.opens<SceneCollegeResource>();
}  // namespace
