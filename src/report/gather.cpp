// What was gathered on the world map.
#include "engine/image.h"
#include "model/territory.h"
#include "model/user.h"
#include "report/list.h"
#include "ui/doors/mail.h"
#include "ui/format.h"

// Level 0 means a field built by an alliance. Its name is found by the distance from food: food
// itself gives FARM, the next field the name after it, so both numberings must run in the same
// order.
static std::string fieldOf(const Resource& resource, int64_t level) {
    if (level) return levelText(text(resource.fieldName), level);
    return text(territory::name(territory::FARM + resource.field - resource::food.field));  // his alliance has built it
}

static void showGathering(Node& entry, const Mail& report) {
    const int64_t tax = report["item"]["tax"].num();
    std::string field, taxed;
    Items items;
    for (auto [key, value] : report["resource"].members()) {
        const int64_t amount = value.num();
        items.push_back(itemOf(key, amount));
        // With several resources the last one that findGain knows names the field.
        if (auto* resource = findGain(&Resource::key, key)) field = fieldOf(*resource, report["lv"].num());
        // The tax is a percentage, cut to whole numbers: 250 at 10 gives 25, while 9 at 10 gives 0
        // and isn't mentioned.
        if (const int64_t taken = amount * tax / 100) taxed += " -" + UserProxy::formatResource(taken);
    }
    showPlace(entry, report);
    setTexts(
        entry, {{"txt_field", field}, {"txt_tax", taxed.empty() ? "" : text(111052) + percentText(tax) + ":" + taxed}});
    showItems(entry.find("list"), items, true);
}

namespace {
struct SceneResColReport : ReportList {
    SceneResColReport() : ReportList({"mailGather", 108941, "layout/Node_ResColInfo.csb", 220, showGathering}) {}
};
}  // namespace

static const bool opened = cls::SceneResColReport.opens<SceneResColReport>();
