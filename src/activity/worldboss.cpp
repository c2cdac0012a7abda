// Two bosses roam the world: the way to them, and who has hurt them most.
#include "activity/trial.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/doors/events.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"

namespace {
// Fills the three tabs of the trial panel: the details from fixed texts and goods, the two
// rankings from a request made each time their tab is chosen.
class WorldBoss : public TrialPanel {
public:
    explicit WorldBoss(Activity& activity)
        : TrialPanel(activity, 122279,
              {text(102271), text(122281) + ": " + text(108100), text(122282) + ": " + text(108100)}) {
        // Called from this body because the overrides can't be reached while the base is still
        // being built.
        open();
    }

private:
    void showDetails() override {
        addDetails(122230, text(122280) + "\n\n" + text(122236),
            {goodsItem(200002), goodsItem(200304), goodsItem(200334), goodsItem(200200)});
        // The reply is bound to the running scene rather than to this panel, and the popup gets it
        // whole.
        addButton("blue", text(102139), [] {
            submit({.message = "CS_GET_WORLD_BOSS_REWARD",
                .screen = on(director().running(), [](const Value& reply) { cls::PopupWorldBossReward.show(reply); })});
        });
        // The start of the event changes only the wording of the button; the way to the world is
        // the same before and after.
        const bool isAhead = activity.beginTime > proxy::now();
        // The second screen is pushed from the callback, once the world is there to lie beneath
        // it.
        addButton("green", text(isAhead ? -7104 : 2000214),
            [] { openWorld({.opened = [](Scene&) { cls::SceneThumb.push(); }}); });
    }

    void showRanking(int ranking) override {
        constexpr int FIRST = 100001;
        // The bosses are numbered in a row: ranking 1 asks for 100001, ranking 2 for 100002.
        submit({.message = "CS_GET_WORLD_BOSS_RANK",
            .content = {{"bossKind", FIRST + ranking - 1}},
            .screen = on(&list, [this, ranking](const Value& reply) {
                // Another tab may have been chosen while the request was under way. Its rows would
                // mix with those of this late reply, so the reply is dropped.
                if (chosen() == ranking) fill(reply, ranking == 1 ? "999+" : "99+");
            })});
    }

    void fill(const Value& reply, const std::string& unplaced) {
        // Places come from the order of the reply, not from a field in it. A place still at 0
        // after the loop means an empty list.
        int place = 0;
        for (Value each : reply["rankList"])
            list.addRow<RankRow>(
                Rank{.place = ++place, .name = each["name"].text(), .score = number_format(each["damage"].num())});
        if (!place) addNone();
        const Value own = reply["myRankInfo"];
        // A missing rank reads as -1 too, and in both cases no row of one's own is added.
        if (own["rank"].num(-1) == -1) return;
        addOwn({.place = int(own["rank"].num()),
            .name = proxy::userProxy.name,
            .score = number_format(own["damage"].num()),
            .isOwn = true,
            .unplaced = unplaced});
    }
};
const PanelFor<WorldBoss> code(90028);
}  // namespace
