/*
 * Shows a countdown over a busy building and a button once the job can be finished by hand. The
 * constructor fixes the site and the kind of job, wires the taps and starts a refresh each second.
 * A refresh reads the record anew, lets jobs::finishInTime() end what ends by itself, then decides
 * whether clock, finish button or help button shows. Finishing goes through jobs::finish(),
 * whether it comes from the button or from the hammer's notice.
 */
#include "city/cityview.h"
#include "city/jobs.h"
#include "city/parts.h"
#include "engine/bars.h"
#include "engine/button.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "model/buff.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/goods.h"
#include "tables/text.h"
#include "ui/form.h"
#include "ui/format.h"

using jobs::Kind;
using proxy::buildingProxy;

// The countdown over a busy building, with what the player can do about it.
class NodeAfterBuild : public MapNode {
public:
    NodeAfterBuild(const Building& record, const BuildingNode& building)
        : MapNode({-100, -80, 200, 700}),
          site(record.location),
          kind(jobs::kindOf(record)),
          layout(add(Layout::loadNode("layout/Node_AfterBuild.csb"))) {
        const Node* area = building.panel();
        // Without a panel the bar stands at the building's own position and its buttons 200 above.
        const Rect box = area ? area->box() : Rect{0, 0, 0, 200};
        setPosition(building.position() + Vec2{box.x + box.width / 2, box.y});
        for (Node* button : {&done, &help}) button->setPosition(0, box.height);

        layout.find<Image>("icon").setPicture(icon(record));
        layout.find<Text>("text_free").setText(jobs::isCollected(kind) ? "" : text(115062));
        layout.find("free_icon").setVisible(jobs::isCollected(kind));
        if (kind == Kind::Forge) layout.find<Image>("free_icon").setPicture("icon/zb_suc.png");
        // A workshop can be busy with nothing finished yet, and back() needs a list that isn't
        // empty.
        if (kind == Kind::Materials && !record.finishIds.empty())
            layout.find<Image>("free_icon")
                .setPicture("goods/" + config::tempGoods[record.finishIds.back()].icon + ".png");
        setTaps(layout, {{"btn_free", [this] { finish(); }, ""}, {"btn_help", [this] { jobs::askForHelp(site); }}});
        auto swing = sequence(rotateTo(0.1, -10), rotateTo(0.2, 10), rotateTo(0.1, 0));
        auto bob = sequence(moveBy(0.2, {0, 10}), moveBy(0.4, {0, -20}), moveBy(0.2, {0, 10}));
        if (kind == Kind::Materials) done.run(forever(sequence(repeat(4, std::move(bob)), delay(1))));
        else done.run(forever(sequence(repeat(4, std::move(swing)), delay(4))));

        listen(this, notice::ON_HAMMER_FREE_CLICK, [this](const Value& data) {
            // The notice reaches the bar of each busy building, so the id picks the one that is
            // meant.
            auto* mine = buildingProxy.getBuilding(site);
            if (mine && mine->id == data["buildingId"].num()) finish();
        });
        refresh();
        every(this, 1, [this] { refresh(); });
    }

private:
    std::string icon(const Building& record) const {
        switch (kind) {
            case Kind::Destroy: return "ui/mark_remove_icon1.png";
            case Kind::Heal: return "ui/mark_heal_icon1.png";
            case Kind::Forge: return "ui/kit/icon_forge.png";
            case Kind::Study:
            case Kind::Train: return fmt::format("ui/mark_{}_icon1.png", record.code);
            case Kind::Materials: return "ui/workshop_pro.png";
            default: return "ui/kit/icon_build.png";
        }
    }

    void finish() {
        if (City* city = City::live()) {
            city->tipMenu.remove();
            city->view.hideFinger();
        }
        jobs::finish(site);
    }

    void refresh() {
        auto* record = buildingProxy.getBuilding(site);
        if (!record) return;
        auto [begin, end] = jobs::spanOf(*record);
        const int64_t left = end - proxy::now();
        const bool over = left <= 0, canFinish = jobs::canFinish(*record);
        jobs::finishInTime(site);

        counting.setVisible(!over);
        if (!over) {
            time.setText(clockText(left));
            // The share that has passed: begin 100, end 300 and now 150 leave 150, so 50 of 200
            // gives 25. The minimum of 1 keeps an empty span from dividing by zero.
            bar.setPercent(100 * float(end - begin - left) / float(std::max<int64_t>(1, end - begin)));
        }
        // Study and healing never show this button: they have no free time and end through
        // finishInTime().
        done.setVisible(canFinish && (jobs::isBuilding(kind) || jobs::isCollected(kind)));
        if (done.visible() && !sparkles) addSparkles();
        bool asks = record->canAskForHelp && proxy::userProxy.guildId != 0;
        // Help gives way to the finish button, so the two never show together.
        help.setVisible(asks && !over && !done.visible() && kind != Kind::Train && kind != Kind::Materials);
    }

    void addSparkles() {
        const bool isCollected = jobs::isCollected(kind);
        sparkles = add(Layout::loadNode(isCollected ? "layout/Node_Jiesuo.csb" : "city/mianfei.csb"), -1);
        // The effect for collected goods keeps the place from its layout; only the other one is
        // moved to the button and looped.
        if (isCollected) return;
        sparkles->setPosition(done.position());
        sparkles->timeline().play("0", {.loop = true});
    }

    const int site;
    const Kind kind;
    // Declared before the references below, which are initialised in this order and search it.
    Node& layout;
    Node &counting = layout.find("panel"), &done = layout.find("btn_free"), &help = layout.find("btn_help");
    Text& time = layout.find<Text>("text_time");
    Bar& bar = layout.find<Bar>("loadingBar");
    Weak<Node> sparkles;
};

void addJobBar(City& city, const Building& record) {
    // The city must already have a node at this location.
    city.tipBgr.add(std::make_unique<NodeAfterBuild>(record, *city.building(record.location)), 0, record.location);
}
