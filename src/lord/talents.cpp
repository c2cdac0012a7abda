// The lord's talents, as three trees that grow down.
#include "engine/layout.h"
#include "engine/press.h"
#include "engine/scroll.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "lord/talent.h"
#include "model/goods.h"
#include "ui/cells/tabs.h"
#include "ui/doors/lord.h"
#include "ui/dye.h"
#include "ui/effects/effects.h"
#include "ui/format.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/dialog.h"
#include "ui/screen.h"

#include <cmath>
#include <numbers>

using proxy::lordSkillProxy;

// Lays out the talents of each tree in rows, joins them with roads and keeps both in step with the
// levels learnt. rowsOf sorts the configured talents by depth; plant turns the rows into nodes and
// then draws the roads, which need the final positions of both ends. A node redraws itself from
// lordSkillProxy and opens PopupSkillUpgrade when pressed. The screen plants a tree when its tab
// is built, writes counts, points and the price of a reset in refresh, and sends the reset from
// askReset.
static constexpr std::string_view FILE_NAME = "layout/Scene_Skill.csb";
static constexpr int RESET_ITEM = 200040, RESET_GOLD = 1000;

const char* talentFrame(int code) {
    switch (talentTree(code)) {
        case TalentTree::Combat: return "common/common_skillzhandou.png";
        case TalentTree::Develop: return "common/common_skillfazhan.png";
        default: return "common/common_skillfuzhu.png";
    }
}

namespace {
using TreeRow = std::vector<const LordScienceRow*>;

// What a talent leads to stands a row below it. A few that no other leads to have no place on a tree.
std::vector<TreeRow> rowsOf(TalentTree tree) {
    // One pass is enough only while the table lists a talent before those it leads to, for a depth
    // is passed on from the talent above.
    std::vector<TreeRow> rows;
    std::map<int, size_t> depths;
    for (auto& talent : config::tempLordScience) {
        if (talentTree(talent.code) != tree) continue;
        // A talent without conditions starts a tree in row 0, where depths gives it a zero. One
        // with conditions needs an entry that an earlier talent has made for it.
        if (!talent.condition_skill.empty() && !depths.contains(talent.code)) continue;
        const size_t depth = depths[talent.code];
        if (rows.size() <= depth) rows.resize(depth + 1);
        rows[depth].push_back(&talent);
        // The longest way counts. A talent led to from rows 0 and 2 gets 1 first and then 3, so it
        // stands below both.
        for (int next : talent.nextskill) depths[next] = std::max(depths[next], depth + 1);
    }
    return rows;
}

// A talent on its tree. It also owns the look of the roads that go down from it, though they are
// children of the same parent as the node itself.
class TalentNode : public FormNode {
public:
    explicit TalentNode(const LordScienceRow& row) : FormNode(FILE_NAME, "talent"), row(row) {
        // The screen's guide seeks a node by this name, so it has to stay the bare code.
        setName(std::to_string(row.code));
        setAnchor({0.5f, 0.5f});
        setTexts(*this, {{"txt_name", row.name.id}});
        find<Image>("icon").setPicture("icon/" + row.icon + ".png");
        find<Image>("frame").setPicture(talentFrame(row.code));
        keep(*this, [this] { refresh(); });
    }

    // Stretches one picture from this node to the next. Both must have their positions, and this
    // one its parent, before the call.
    void leadTo(const TalentNode& next) {
        const Vec2 way = next.position() - position();
        auto& road = static_cast<Image&>(parent()->add(Layout::loadPart(FILE_NAME, "line"), -1));
        road.setSize({way.length(), road.size().height});
        road.setPosition(position());
        // The angle is in degrees and runs clockwise while y grows upwards, hence the minus. A
        // talent straight below, at (0, -200), gives atan2(200, 0), which is 90.
        road.setRotation(std::atan2(-way.y, way.x) * 180 / std::numbers::pi_v<float>);
        roads.push_back(&road);
    }

private:
    void refresh() {
        const int level = lordSkillProxy.getSkillLevel(row.code);
        setTexts(*this, {{"txt_level", shareText(level, row.max_lv)}});
        // What has just been learnt shows its number first, then the ways that it opens.
        constexpr double PAUSE = 0.4;
        // exchange gives back the old value, so the first run draws everything at once and later
        // ones wait 0.4 seconds. showWays asks for the level again after the pause.
        if (std::exchange(isShown, true)) after(this, PAUSE, [this] { showWays(); });
        else showWays();
    }

    void showWays() {
        const bool isOpen = lordSkillProxy.isOpen(row.code);
        grayOut(find("face"), !isOpen);
        find("ready").setVisible(isOpen && row.cdTime > 0);
        const bool isDone = lordSkillProxy.getSkillLevel(row.code) >= row.max_lv;
        // The roads below change only when this talent has reached its highest level, not with the
        // first point.
        for (Image* road : roads) road->setPicture(isDone ? "college/road_known.png" : "college/road.png");
    }

    const LordScienceRow& row;
    std::vector<Image*> roads;
    bool isShown = false;
};

// Fills the view with a tree, in two passes: nodes first, roads after.
void plant(TalentTree tree, ScrollView& view) {
    constexpr float COLUMN = 204, ROW = 200;
    const auto rows = rowsOf(tree);
    const float width = view.size().width, height = float(rows.size()) * ROW;
    view.setInnerSize({width, height});
    std::map<int, TalentNode*> nodes;
    for (size_t i = 0; i < rows.size(); ++i)
        for (size_t k = 0; k < rows[i].size(); ++k) {
            auto& row = *rows[i][k];
            auto& node = view.content().add<TalentNode>(row);
            // A row is centred by its own size: three talents stand at -204, 0 and 204 from the
            // middle, two at -102 and 102. Heights count from the bottom, so of four rows, 800
            // high, the first stands at 700.
            node.setPosition(
                width / 2 + (float(k) - float(rows[i].size() - 1) / 2) * COLUMN, height - (float(i) + 0.5f) * ROW);
            press(node, {.slack = 20, .within = view}, [code = row.code] { cls::PopupSkillUpgrade.show(code); });
            nodes[row.code] = &node;
        }
    // at() throws for a code without a node, so whatever a planted talent leads to must have been
    // planted on the same tree.
    for (auto& [code, node] : nodes)
        for (int next : config::tempLordScience[code].nextskill) node->leadTo(*nodes.at(next));
}

class SceneLordSkill : public Screen {
public:
    explicit SceneLordSkill(int tab) : Screen(FILE_NAME, 109352, {.closesAll = true}) {
        setTaps(layout, {{"btn_resetByGold", [this] { askReset(); }}});
        for (auto tree : {TalentTree::Combat, TalentTree::Develop, TalentTree::Support})
            tabs.add(tabOf(tree), [this, tree]() -> Node& {
                auto& view = layout.find<ScrollView>(fmt::format("tree_{}", int(tree) + 1));
                plant(tree, view);
                view.setVisible(true);
                return view;
            });
        // The caller counts tabs from 1 and the tabs from 0. Both 0 and 1 open the first one, 3
        // opens the third.
        tabs.choose(std::max(0, tab - 1));
        keep(*this, [this] { refresh(); });
    }

    void settled() override {
        if (store::flag("has_clicked_head")) return;
        // Set before the guide starts, so that a guide left half-way does not come again. The
        // second hint waits for the end of the first, and is left out if the tree has no such
        // talent.
        store::set("has_clicked_head", true);
        explain(4300207, layout.find("tabs"), {}, on(this, [this] {
            if (Node* talent = layout.seek("600000")) explain(4300206, *talent, {.passesOn = true}, [] {});
        }));
    }

private:
    // The counsellor speaks while the pointer shows what he speaks of.
    static void explain(int words, Node& what, const Guide::Pointing& pointing, std::function<void()> then) {
        Popup& pointer = Guide::show(what, std::move(then), pointing);
        Dialog::show(words, {}, {.parent = &pointer}).setListenActive(false);
    }

    Button& tabOf(TalentTree tree) { return layout.find<Button>(fmt::format("Panel_btn{}", int(tree) + 1)); }

    // Adds up the three trees while it writes their tabs, as the sum decides whether a reset can
    // be asked for.
    void refresh() {
        int learnt = 0;
        for (auto tree : {TalentTree::Combat, TalentTree::Develop, TalentTree::Support}) {
            const int count = lordSkillProxy.getCount(tree);
            tabOf(tree).setTitle(fmt::format("{}  {}", text(128000 + int(tree)), count));
            learnt += count;
        }
        const bool hasItem = proxy::goodsProxy.getGoodsNum(RESET_ITEM) > 0;
        setTexts(layout, {{"txt_title", text(105032, lordSkillProxy.getPoints())},
                             {"txt_gold", number_format(hasItem ? 1 : RESET_GOLD)}});
        layout.find<Image>("img_price").setPicture(hasItem ? "goods/item010.png" : "ui/kit/icon_gold.png");
        auto& reset = layout.find<Button>("btn_resetByGold");
        dye(reset, hasItem ? "green" : "gold");
        reset.setEnabled(learnt > 0);  // who has learnt nothing would pay for nothing
        reset.setBright(learnt > 0);
    }

    // Looks again at what the player holds when he taps. With the item, Alert asks and one piece
    // goes out as Use_Goods; without it, the order carries its own question and the price in gold.
    // Either way the reply is booked and the first tab is chosen.
    void askReset() {
        Order order{.success = [](const Value& reply) { applyGoods(reply); },
            .screen = on(this, [this](const Value&) { tabs.choose(0); })};
        if (proxy::goodsProxy.getGoodsNum(RESET_ITEM) > 0) {
            order.message = "Use_Goods";
            order.content = {{"id", 0}, {"num", 1}, {"code", RESET_ITEM}};
            // The order is copied into the callback, since the answer comes after this method has
            // returned.
            return void(Alert::ask({.words = text(105453),
                .button = text(104103),
                .price = 1,
                .paidIn = "goods/item010.png",
                .then = [order] { submit(order); }}));
        }
        order.question = text(105453), order.button = text(104103), order.price = RESET_GOLD;
        order.message = "LordSkill_Reset";
        order.content = {{"isUsingGoods", 0}};
        submit(order);
    }

    Tabs tabs;
};
const bool opened = cls::SceneLordSkill.opens<SceneLordSkill>();
}  // namespace
