// What was gathered on the world map.
#include "engine/image.h"
#include "model/user.h"
#include "report/list.h"
#include "tables/goods.h"
#include "ui/cls.h"

namespace {
struct Resource {
    std::string_view key;
    int name, field;
};
constexpr Resource RESOURCES[] = {{"food", 107514, 102013},
                                  {"wood", 107511, 102011},
                                  {"iron", 107513, 102012},
                                  {"silver", 107512, 102010},
                                  {"gold", 107518, 108581}};
}  // namespace

static void showGathering(Node& entry, const Mail& report) {
    const Value gathered = report["resource"], tax = report["item"]["tax"];
    std::string lines, field;
    Items items;
    for (auto [key, value] : gathered.members()) {
        const int64_t amount = value.num();
        auto resource = std::ranges::find(RESOURCES, key, &Resource::key);
        const bool isResource = resource != std::end(RESOURCES);
        items.push_back(itemOf(key));
        if (isResource) field = text(resource->field);
        if (!lines.empty()) lines += '\n';
        lines += fmt::format("{} +{}", isResource ? text(resource->name) : items.back().name,
                             isResource ? UserProxy::formatResource(amount) : std::to_string(amount));
        if (tax)
            lines += fmt::format(" ({}{}%:-{})", text(111052), tax.num(),
                                 UserProxy::formatResource(amount * tax.num() / 100));
    }
    showPlace(entry, report);
    setTexts(entry, {{"txt_field", fmt::format("{}{}  {}", text(102203), report["lv"].num(), field)},
                     {"txt_gathered", lines}});
    showItems(entry.find("cell"), items.empty() ? Items{} : Items{items.back()});
}

namespace {
struct SceneResColReport : ReportList {
    SceneResColReport() : ReportList({"mailGather", 108941, "layout/Node_ResColInfo.csb", 136, showGathering}) {}
};
}  // namespace

static const bool opened = cls::SceneResColReport.opens<SceneResColReport>();
