// What has happened at the honor cities while they are fought for, the newest first.
#include "engine/layout.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/palace.h"
#include "model/system.h"
#include "ui/doors/kingdom.h"
#include "ui/popups/alert.h"
#include "ui/popups/listpopup.h"

namespace {
// Opens an empty popup, requests the records of the honor cities and fills the list when the reply
// comes. The records arrive grouped by city; show() flattens them into one run, sorts it by time
// and has tell() put each into words. The help button is taken from the row's layout file and
// added to the popup's panel.
constexpr const char* ROW = "layout/Node_HonorCityDetail.csb";

class LayerHonorCityRole : public ListPopup {
public:
    LayerHonorCityRole() : ListPopup(110033) {
        Node& help = layout.find("panel").add(Layout::loadPart(ROW, "btn_help"));
        help.setPlacement({{.fromStart = Length{0}}, {.fromEnd = Length{-16}}});
        setTaps(layout, {{"btn_help", [] { Alert::showAddHelp(text(123055)); }}});
        Request::send("CS_FAMOUS_CITY_RECORD_INFO", {},
            {.screen = on(this, [this](const Value& reply) { show(reply["records"]); })});
    }

private:
    void show(const Value& cities) {
        std::vector<Value> fights;
        // Records without an attacker are left out.
        for (Value records : cities)
            for (Value each : records)
                if (each["attacker"]) fights.push_back(each);
        // Sorting by time mixes the fights of different cities; those of the same time keep the
        // order of the reply.
        std::ranges::stable_sort(fights, std::greater{}, [](const Value& each) { return each["time"].num(); });
        for (auto& fight : fights) {
            Node& row = list.addRow(Layout::loadNode(ROW));
            setTexts(
                row, {{"txt_date", SystemProxy::formatDate(fight["time"].num() / 1000)}, {"txt_words", tell(fight)}});
        }
        if (!list.rowCount()) addHeading(115129);
        fit();
    }

    static std::string tell(const Value& fight) {
        const int x = int(fight["x"].num()), y = int(fight["y"].num());
        const auto* city = SpaProxy::getHonorCity(x, y);
        // A missing defender or unknown city is passed as its own placeholder, so the sentence
        // shows {2} or {1} in that place instead of a gap.
        const std::string defender = fight["defender"] ? fight["defender"].text() : "{2}";
        const std::string words =
            text(int(fight["type"].num()), fight["attacker"].text(), city ? text(city->name) : "{1}", defender);
        // The place follows only if the record has both coordinates: 3 and 7 add "(3:7)".
        return fight["x"] && fight["y"] ? fmt::format("{} ({}:{})", words, x, y) : words;
    }
};
const bool opened = cls::LayerHonorCityRole.opens<LayerHonorCityRole>();
}  // namespace
