// The earlier popup of a research: only what its next level costs, and the time without the player's bonuses.
#include "building/college.h"
#include "building/panel.h"
#include "engine/layout.h"
#include "model/gold.h"
#include "model/study.h"
#include "ui/cells/costs.h"
#include "ui/format.h"

using proxy::studyProxy;

namespace {
class LayerSkillInfo_backUp : public FormPopup {
public:
    explicit LayerSkillInfo_backUp(int code) : FormPopup("layout/Layer_SkillInfo.csb"), code(code) {
        showResearch(layout, code);
        const int next = studyProxy.getSkillLevel(code) + 1;
        // At the top level there is nothing left to pay for, so the part with costs and buttons is
        // never added. With maxLv 10, level 9 gives next 10 and goes on, level 10 gives 11 and
        // stops here.
        if (next > config::tempCollegeBuff[code].maxLv) return;
        Node& needs = layout.find("body").add(Layout::loadPart("layout/Layer_SkillInfo.csb", "needs"));
        const Costs costs = studyProxy.getCosts(code);
        auto& list = needs.find<ListView>("listView");
        addCosts(list, costs, true);
        fitRows(list, list.size().height);
        const int64_t seconds = studyProxy.getSeconds(code);
        // The price in gold covers both the time and whatever resources the player lacks.
        const int64_t gold = GoldProxy::calculateTotalGold(seconds, missingOf(costs));
        setTexts(needs, {{"needTime", clockText(seconds)}, {"needGold", number_format(gold)}});
        setTaps(needs, {{"build", [this] { study(false); }}, {"buildNow", [this] { study(true); }}});
    }

private:
    void study(bool isNow) {
        // Both buttons share this flag. The exchange sets it and returns the old value, so a
        // second tap before the answer sends nothing; finished clears it, so that a popup still
        // open can try again.
        if (std::exchange(isSending, true)) return;
        sendStudy({{"code", code}, {"isNow", int(isNow)}}, {.screen = on(this, [this](const Value&) { close(); }),
                                                               .finished = on(this, [this] { isSending = false; })});
    }

    const int code;
    bool isSending = false;
};
const bool opened = cls::LayerSkillInfo_backUp.opens<LayerSkillInfo_backUp>();
}  // namespace
