// What was gathered on the world map.
#include "engine/image.h"
#include "model/user.h"
#include "report/list.h"
#include "ui/doors/mail.h"
#include "ui/format.h"

static void showGathering(Node& entry, const Mail& report) {
    const Value tax = report["item"]["tax"];
    std::string field, taxed;
    Items items;
    for (auto [key, value] : report["resource"].members()) {
        const int64_t amount = value.num();
        items.push_back(itemOf(key, amount));
        if (auto* resource = findGain(&Resource::key, key)) field = text(resource->fieldName);
        if (tax) taxed += " -" + UserProxy::formatResource(amount * tax.num() / 100);
    }
    showPlace(entry, report);
    setTexts(entry, {{"txt_field", levelText(field, report["lv"].num())},
                        {"txt_tax", tax ? fmt::format("{}{}%:{}", text(111052), tax.num(), taxed) : ""}});
    showItems(entry.find("list"), items, true);
}

namespace {
struct SceneResColReport : ReportList {
    SceneResColReport() : ReportList({"mailGather", 108941, "layout/Node_ResColInfo.csb", 220, showGathering}) {}
};
}  // namespace

static const bool opened = cls::SceneResColReport.opens<SceneResColReport>();
