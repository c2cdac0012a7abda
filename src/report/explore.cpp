// Explorations of ruins.
#include "model/territory.h"
#include "report/list.h"
#include "tables/war.h"
#include "ui/doors/mail.h"

// Without a level above 0 neither goods nor experience are listed, even if the report has some.
// The result text still depends on "isFirstWin" alone.
static void showExploration(Node& entry, const Mail& report) {
    const int64_t level = report["exploreId"].num(), exp = report["exp"].num();
    Journey journey{.result = report["isFirstWin"].num() == 1 ? 108900 : 108655, .target = exploredPlace(report)};
    if (level > 0) {
        journey.gains = goodsOf(report);
        if (exp > 0) journey.gains.push_back(experience(exp));
        // The line on where the gains come from needs gains to speak of, and is left out for the
        // snowman.
        if (!journey.gains.empty() && level != territory::SNOWMAN) journey.source = text(108894);
    }
    showJourney(entry, report, journey);
}

namespace {
struct SceneExploreReport : ReportList {
    SceneExploreReport() : ReportList({"mailExplore", 108944, "layout/Node_BattleVictory.csb", 424, showExploration}) {}
};
}  // namespace

static const bool opened = cls::SceneExploreReport.opens<SceneExploreReport>();
