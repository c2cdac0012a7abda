// All alliances: for a lord who looks for one, and for members who want to know the others.
#include "alliance/apply.h"
#include "engine/edit.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/cells/alliance.h"
#include "ui/cells/pagedlist.h"
#include "ui/doors/alliance.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

namespace {
constexpr float HEIGHT = 136;

// Both screens below are this list under different titles. Whether a row may offer to apply is
// fixed by joins and by the player having no alliance.
class AllianceList : public Screen {
public:
    AllianceList(int title, bool joins) : Screen("layout/Layer_JoinUnion.csb", title), joins(joins) {
        list.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
        list.setCells([] { return std::make_unique<FormNode>("layout/Node_JoinUnion_Panel.csb"); },
            [this](FormNode& row, int index) { show(row, found[size_t(index)]); });
        list.onMore = [this] { load(true); };
        setTaps(layout, {{"btn_search", [this] {
                              // Kept for the pages that follow, which must use the same words as
                              // the first.
                              words = layout.find<Edit>("edit_name").text();
                              load(false);
                          }}});
        // The first page is asked for at once, before he has searched for anything.
        load(false);
    }

protected:
    // Fills the rows again from the records at hand; nothing is sent.
    void refresh() { list.refill(); }

private:
    void load(bool nextPage) {
        Alert::showLoading();
        // Nothing is ever taken out of found singly, so its size is also the number received:
        // after two pages of 20 the next request skips 40.
        Request::send("Guild_Search_Union", {{"skip", nextPage ? int64_t(found.size()) : 0}, {"findStr", words}},
            {.screen = on(this, [this, nextPage](const Value& reply) {
                const Value page = reply["guildList"];
                if (!nextPage) found.clear();
                for (Value record : page) found.push_back(record);
                // A page that is not full is the last one.
                list.reload(found.size(), HEIGHT, page.size() >= PagedList::PAGE);
                // Only a new search goes back to the top. A further page must leave the player
                // where he was reading.
                if (!nextPage) list.scrollTo(0);
                layout.find("txt_none").setVisible(found.empty());
            })});
    }

    void show(FormNode& row, const Value& record) {
        row.setName(fmt::format("union_{}", record["guildId"].num()));
        showAlliance(row, record);
        press(row.find("row"), {.slack = 20, .sound = "sound52"}, [record] { cls::SceneUnionInfo.push(record); });
        auto& button = row.find<Button>("btn_apply");
        // Judged at each filling, so the buttons vanish on the next refresh once he has an
        // alliance.
        const bool mayJoin = joins && !proxy::userProxy.guildId;
        // Set both ways, because the same row can be filled again under other conditions.
        button.setVisible(mayJoin);
        if (mayJoin) showApply(button, record, on(this, [this] { refresh(); }));
    }

    const bool joins;
    std::string words;
    std::vector<Value> found;
    // Made before the constructor's body runs, which already sets up the list and loads into it.
    PagedList& list = layout.find("list").add<PagedList>();
};

class SceneJoinUnion : public AllianceList {
public:
    SceneJoinUnion() : AllianceList(115001, true) {
        setTaps(layout, {{"btn_create", [] { cls::CreateUnion.show(); }}});
        awaitAnswer(*this, [this] { refresh(); });
        // The notice tells of a closed popup but not of which, so the player's alliance is
        // checked. Closing the popup without founding one changes nothing.
        listen(this, notice::POPUPLAYER_EXIT, [](const Value&) {
            if (proxy::userProxy.guildId) allianceHome().replace();  // he has founded his own
        });
        // Recommendations are fetched only while joinGuildTime is 0. The reply is merely stored;
        // TipJoinUnion reads it from there.
        if (proxy::userProxy.joinGuildTime) return;
        Request::send("Guild_Get_Recommonded", {},
            {.success = [](const Value& reply) { proxy::unionLists.recommendedUnions = reply["guildList"]; }});
    }
};

class SceneOtherUnion : public AllianceList {
public:
    SceneOtherUnion() : AllianceList(115836, false) { layout.find("btn_create").remove(); }
};

// For a lord without an alliance: what it is good for, and some that would take him at once.
class TipJoinUnion : public FormPopup {
public:
    TipJoinUnion() : FormPopup(LAYOUT) {
        setTaps(layout, {{"btn_join", [this] {
                              close();
                              cls::SceneJoinUnion.push();
                          }}});
        refresh();
    }

private:
    void refresh() {
        constexpr size_t MOST = 2;
        // This also runs after an application. If that has brought him into an alliance, the tip
        // has served its purpose and closes.
        if (proxy::userProxy.guildId) return close();
        Node& offers = layout.find("offers");
        // The rows are built anew each time; without this they would pile up.
        offers.removeChildren();
        const Value& unions = proxy::unionLists.recommendedUnions;
        // Of five recommended alliances the first two are shown, of one just that one, and of none
        // the space stays empty.
        for (size_t i = 0; i < std::min(unions.size(), MOST); ++i) {
            auto& row = offers.add<FormNode>(LAYOUT, "offer");
            showAlliance(row, unions[i]);
            showApply(row.find<Button>("btn_apply"), unions[i], on(this, [this] { refresh(); }));
        }
    }

    static constexpr const char* LAYOUT = "layout/Node_TipJoinUnion.csb";
};
}  // namespace

// Each opens() runs only if the one before it returned true, so all three must.
static const bool opened = cls::SceneJoinUnion.opens<SceneJoinUnion>() &&
                           cls::SceneOtherUnion.opens<SceneOtherUnion>() && cls::TipJoinUnion.opens<TipJoinUnion>();
