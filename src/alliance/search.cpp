// Looks for lords or alliances by their names.
#include "engine/edit.h"
#include "engine/place.h"
#include "link/request.h"
#include "ui/alert.h"
#include "ui/alliance.h"
#include "ui/cls.h"
#include "ui/outside.h"
#include "ui/pagedlist.h"
#include "ui/screen.h"
#include "ui/tabs.h"
#include "ui/toast.h"

namespace {
constexpr const char* LAYOUT = "layout/Scene_Search.csb";
enum Kind { LORDS, ALLIANCES };

// Keeps a separate result for each tab, so changing tabs only changes what is visible and sends
// nothing. A search fills the result of the tab chosen at that moment.
class SceneSearch : public Screen {
public:
    SceneSearch() : Screen(LAYOUT, 108527) {
        setTaps(layout, {{"btn_search", [this] { search(); }}});
        // The order must be that of `Kind`, since the chosen index is compared with LORDS and
        // ALLIANCES.
        for (auto* name : {"tab_lords", "tab_unions"}) kinds.add(layout.find<Button>(name));
        kinds.onChoose = [this](int) { showResults(); };
        // Both lists fill the same parent and lie on each other; `showResults` leaves one of them
        // visible.
        for (auto* results : {&lords, &alliances})
            results->list.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
        lords.list.setColumns(2);
        lords.list.setCells([] { return std::make_unique<FormNode>(LAYOUT, "lord"); },
                            [this](FormNode& cell, int index) { showLord(cell, lords.found[size_t(index)]); });
        // Only lords are loaded page by page. `load` takes a list without `onMore` as whole after
        // its first reply.
        lords.list.onMore = [this] { load(lords, true); };
        alliances.list.setCells([] { return std::make_unique<FormNode>("layout/Node_JoinUnion_Panel.csb"); },
                                [this](FormNode& row, int index) {
                                    showAlliance(row, alliances.found[size_t(index)]);
                                    row.find("btn_apply").setVisible(false);
                                });
        kinds.choose(LORDS);
    }

private:
    // `words` keeps what was searched for, so a further page asks for the same even if the field
    // has been edited since. `message` and `key` name the request and the list in its reply.
    struct Results {
        PagedList& list;
        const char *message, *key;
        float height;
        std::string words = {};
        std::vector<Value> found = {};
        bool isLoaded = false;
    };

    void showResults() {
        lords.list.setVisible(kinds.chosen() == LORDS);
        alliances.list.setVisible(kinds.chosen() == ALLIANCES);
        // The tip goes with the first reply for this tab, even one that found nothing.
        layout.find("txt_tip").setVisible(!(kinds.chosen() == LORDS ? lords : alliances).isLoaded);
    }

    static void showLord(Node& cell, const Value& lord) {
        const std::string alliance = lord["guildName"].text();
        updateHead(cell.find<Image>("img_head"), int(lord["image"].num(10001)), lord["head"].text());
        setTexts(cell, {{"txt_name", lord["name"].text()},
                        {"txt_union", text(105602) + (alliance.empty() ? text(110077) : alliance)},
                        {"txt_kingdom", text(105300) + ": " + lord["sid"].text()}});
    }

    void search() {
        constexpr size_t LEAST = 3;
        const std::string words = layout.find<Edit>("edit_name").text();
        const bool isForLords = kinds.chosen() == LORDS;
        // Too short a name is refused here, before the earlier words and results are touched.
        if (words.size() < LEAST) return Toast::show(text(isForLords ? 113909 : 113997, LEAST));
        Results& results = isForLords ? lords : alliances;
        results.words = words;
        load(results, false);
    }

    // A further page skips as many as are already here: with 40 found it asks from the 41st on. A
    // new search skips none.
    void load(Results& results, bool nextPage) {
        Alert::showLoading();
        Request::send(results.message,
                      {{"skip", nextPage ? int64_t(results.found.size()) : 0}, {"findStr", results.words}},
                      {.screen = on(this, [this, &results, nextPage](const Value& reply) {
                           const Value page = reply[results.key];
                           // The old results are dropped only when the new ones have come, so they
                           // stay in view while loading.
                           if (!nextPage) results.found.clear();
                           for (Value each : page) results.found.push_back(each);
                           // A page that isn't full is the last one. If the matches end exactly
                           // with a full page, one more request is made and brings an empty page,
                           // which ends it.
                           const bool isWhole = !results.list.onMore || page.size() < PagedList::PAGE;
                           results.list.reload(results.found.size(), results.height, !isWhole);
                           results.isLoaded = true;
                           showResults();
                       })});
    }

    Tabs kinds;
    // These initialisers add the lists to the layout, so they need the base `Screen` to have
    // loaded it; the constructor's body then finds both lists ready.
    Results lords{layout.find("results").add<PagedList>(), "Search_For_Lord", "users", 128};
    Results alliances{layout.find("results").add<PagedList>(), "Guild_Search_Union", "guildList", 136};
};
}  // namespace

static const bool opened = cls::SceneSearch.opens<SceneSearch>();
