/*
 * Searches for lords or alliances by name, with separate results for each tab. With an action it
 * becomes a picker: lords get a button that runs it with their uid, and the members of the
 * player's alliance are listed until the first search. search checks the words and stores them,
 * load fetches a page and refills the table, and showResults decides what is visible. While the
 * node "members" exists, it takes the place of both result lists and the tip.
 */
#include "ui/cells/lordsearch.h"

#include "engine/edit.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/user.h"
#include "ui/cells/alliance.h"
#include "ui/doors/lord.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

constexpr const char* LAYOUT = "layout/Scene_Search.csb";
// The order must match that in which the tabs are added to `kinds`.
enum Kind { LORDS, ALLIANCES };

LordSearch::LordSearch(LordAction given) : Screen(LAYOUT, 108527), action(std::move(given)) {
    setTaps(layout, {{"btn_search", [this] { search(); }}});
    for (auto* name : {"tab_lords", "tab_unions"}) kinds.add(layout.find<Button>(name));
    kinds.onChoose = [this](int) { showResults(); };
    for (auto* results : {&lords, &alliances})
        results->list.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    lords.list.setColumns(action.run ? 1 : 2);
    lords.list.setCells([part = action.run ? "candidate" : "lord"] { return std::make_unique<FormNode>(LAYOUT, part); },
        [this](FormNode& cell, int index) { showLord(cell, lords.found[size_t(index)]); });
    // Only lords load further pages; load takes a list without onMore as complete after one reply.
    lords.list.onMore = [this] { load(lords, true); };
    alliances.list.setCells([] { return std::make_unique<FormNode>("layout/Node_JoinUnion_Panel.csb"); },
        [this](FormNode& row, int index) {
            showAlliance(row, alliances.found[size_t(index)]);
            // The row is shared with another use and brings a button for applying, which has no
            // place in a search.
            row.find("btn_apply").setVisible(false);
        });
    if (action.run) showMembers();
    else layout.find("members").remove();
    kinds.choose(LORDS);
}

void LordSearch::showResults() {
    Node* members = layout.seek("members");  // until the first search
    const bool isForLords = kinds.chosen() == LORDS;
    lords.list.setVisible(!members && isForLords);
    alliances.list.setVisible(!members && !isForLords);
    const Results& results = isForLords ? lords : alliances;
    layout.find("txt_tip").setVisible(!members && results.found.empty());
    // The tip has three texts: before any search in this tab, no lords found, and no alliances
    // found. It is visible only while the results are empty.
    setTexts(layout, {{"txt_tip", !results.isLoaded ? 108529 : isForLords ? 115204 : 122047}});
}

// By rank, the leader first.
void LordSearch::showMembers() {
    constexpr int LEADER = 1, NEWCOMER = 5;
    auto& list = layout.find<ListView>("members");
    for (int role = LEADER; role <= NEWCOMER; ++role) {
        const auto members = proxy::unionMemberProxy.getData(role);
        if (members.empty()) continue;
        Node& rank = list.addRow(Layout::loadPart(LAYOUT, "rank"));
        // Pictures and titles count the other way from roles: role 1, the leader, takes alliance_5
        // and R5Name, role 5 takes alliance_1 and R1Name.
        rank.find<Image>("img_rank").setPicture(fmt::format("common/alliance_{}.png", 6 - role));
        setTexts(rank, {{"txt_title", proxy::userProxy.getGuildInfo()[fmt::format("R{}Name", 6 - role)].text()}});
        for (auto* member : members)
            showLord(list.addRow<FormNode>(LAYOUT, "candidate"),
                {{"uid", member->uid}, {"name", member->name}, {"image", member->image}, {"head", member->head},
                    {"guildName", proxy::userProxy.getGuildInfo()["name"]}, {"sid", proxy::userProxy.kingdom}});
    }
    // Without any member the empty list has to go, as its mere presence hides the results and the
    // tip.
    if (!list.rowCount()) list.remove();
}

void LordSearch::showLord(Node& cell, const Value& lord) {
    const std::string alliance = lord["guildName"].text(), uid = lord["uid"].text();
    updateHead(cell.find<Image>("img_head"), int(lord["image"].num(10001)), lord["head"].text());
    setTexts(cell,
        {{"txt_name", lord["name"].text()}, {"txt_union", text(105602) + (alliance.empty() ? text(110077) : alliance)},
            {"txt_kingdom", text(105300) + ": " + lord["sid"].text()}});
    // Without an action the cell is the plain "lord" part, and no button is set up.
    if (!action.run) return;
    cell.setName("lord_" + uid);
    setTexts(cell, {{"btn_lord", action.label}});
    setTaps(cell, {{"btn_lord", [this, uid] { action.run(uid); }}});
}

void LordSearch::search() {
    constexpr size_t LEAST = 3;
    const std::string words = layout.find<Edit>("edit_name").text();
    const bool isForLords = kinds.chosen() == LORDS;
    if (words.size() < LEAST) return Toast::show(text(isForLords ? 113909 : 113997, LEAST));
    // From the first valid search on, the results take over for good; words that are too short
    // leave the members in place.
    if (Node* members = layout.seek("members")) members->remove();
    Results& results = isForLords ? lords : alliances;
    // The words are kept with the results, so later pages go on with this search even if the field
    // has been edited since.
    results.words = words;
    load(results, false);
}

void LordSearch::load(Results& results, bool nextPage) {
    Alert::showLoading();
    // The number found so far is where the next page starts: with 20 lords shown, it skips 20.
    Request::send(results.message, {{"skip", nextPage ? int64_t(results.found.size()) : 0}, {"findStr", results.words}},
        {.screen = on(this, [this, &results, nextPage](const Value& reply) {
            const Value page = reply[results.key];
            // Old results are cleared only when the reply is here, so they stay on screen during
            // the request.
            if (!nextPage) results.found.clear();
            for (Value each : page) results.found.push_back(each);
            // A page shorter than PAGE is the last. If the total is an exact multiple of PAGE, one
            // more request brings an empty page and ends it.
            const bool isWhole = !results.list.onMore || page.size() < PagedList::PAGE;
            results.list.reload(results.found.size(), results.height, !isWhole);
            // Must be set before showResults, which otherwise would still show the tip from before
            // a search.
            results.isLoaded = true;
            showResults();
        })});
}

namespace {
class SceneSearch : public LordSearch {};
// The constant exists for its initializer, which registers the screen to be opened through
// cls::SceneSearch.
const bool opened = cls::SceneSearch.opens<SceneSearch>();
}  // namespace
