// The rankings of lords and alliances: the menu, and a list with the player's own place.
#include "engine/layout.h"
#include "engine/tableview.h"
#include "link/request.h"
#include "model/rank.h"
#include "model/user.h"
#include "ui/cells/alliance.h"
#include "ui/cells/rankrow.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/doors/events.h"
#include "ui/doors/lord.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// Both the page and its rows come from this layout: PlaceRow loads the part called "row" from it.
constexpr const char* LAYOUT = "layout/Scene_RankDetail.csb";

// All that sets one ranking apart from another, so that the page itself needs no case for each.
// The function gives the player's own figure and is null for alliances, which have no own row.
struct Column {
    std::string_view message, figure;  // the field of its rows that counts
    int heading;
    int64_t (*own)();
};
// In the order of Ranking
const Column COLUMNS[] = {
    {"Rank_Lord_Power", "force", 102163, [] { return userProxy.getPower(); }},
    {"Rank_Lord_Kills", "killingNum", 108109, [] { return userProxy.kills; }},
    {"Rank_Lord_Castle_Level", "castleLevel", 102203, [] { return int64_t{userProxy.getLevel()}; }},
    {"Rank_Lord_Player_Level", "lv", 102203, [] { return int64_t{userProxy.getUserLevel()}; }},
    {"Rank_Alliance_Power", "force", 102163, nullptr},
    {"Rank_Alliance_Kills", "killingNum", 108109, nullptr},
};
// The rankings count from 1 and the array from 0: kind 1 is the first entry, kind 6 the last. A
// kind of 0 would wrap round to a huge index, so it must not get here.
const Column& columnOf(Ranking kind) { return COLUMNS[size_t(kind) - 1]; }
// Holds only as long as the alliance rankings come after those of lords in the enumeration.
bool isOfAlliances(Ranking kind) { return kind >= Ranking::AlliancePower; }

class SceneRank : public Screen {
public:
    SceneRank() : Screen("layout/Scene_Rank.csb", 108100) {
        for (int kind = 1; kind <= int(std::size(COLUMNS)); ++kind)
            setTaps(layout, {{fmt::format("btn_rank_{}", kind), [kind] { cls::SceneRankDetail.push(kind); }}});
        setTaps(layout, {{"btn_military", [] { cls::SceneMilitaryRank.push(); }}});
        userProxy.getMilitaryData();
        keep(*this, [this] { setBadge(layout.find("btn_military"), userProxy.getMilitaryRankRewardCount()); });
    }
};

// Lets the rows of the list and the player's own row go through the same PlaceRow::show, though
// one is made from a reply and the other from userProxy.
struct Place {
    int rank = 0;
    Value record;  // of a lord or an alliance
    std::string figure;
    bool isOwn = false, isAlliance = false;
};

class PlaceRow : public FormNode {
    static constexpr int LAST = 999;  // places after it are shown as "999+"

public:
    PlaceRow() : FormNode(LAYOUT, "row") {}

    // One row object shows different places in turn, as the own row does at each change of tab. So
    // both visibilities and every text are set each time, and nothing is left over from the place
    // before.
    void show(const Place& place) {
        const Value& record = place.record;
        const bool isAlliance = place.isAlliance;
        // Place 999 is passed as it is, and 1000 becomes 0.
        showPlace(*this, place.rank > LAST ? 0 : place.rank);
        // The second line names the leader of an alliance, or the alliance of a lord. If there is
        // none, it stays blank instead of showing a label with nothing after it.
        const std::string group = isAlliance ? record["boss"].text() : record["guildName"].text();
        setTexts(*this, {{"txt_name", lordName(record["guildShortName"].text(), record["name"].text())},
                            {"txt_second", group.empty() ? "" : text(isAlliance ? 115015 : 108596, group)},
                            {"txt_figure", place.figure}});
        find("img_head").setVisible(!isAlliance);
        auto& banner = find<Image>("img_banner");
        banner.setVisible(isAlliance);
        if (isAlliance) banner.setPicture(bannerPicture(record["flag"].num()));
        if (!isAlliance) updateHead(find<Image>("img_head"), int(record["image"].num()), record["head"].text());
        find<Image>("img_flag").setPicture(isAlliance ? "" : flagPicture(record["userflag"].text()));
        find<Image>("plate").setPicture(place.isOwn ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
    }
};

class SceneRankDetail : public Screen {
public:
    explicit SceneRankDetail(int chosen)
        : Screen(LAYOUT, 108100),
          list(layout.find<TableView>("list")),
          first(int(isOfAlliances(Ranking(chosen)) ? Ranking::AlliancePower : Ranking::LordPower)) {
        const bool ofAlliances = isOfAlliances(Ranking(chosen));
        // The layout carries the tabs of both groups, and the one that is not wanted is taken out.
        layout.find(ofAlliances ? "lords" : "alliances").remove();
        setTexts(layout, {{"txt_own", ""}});
        if (ofAlliances) layout.find("own").remove();
        else own = &layout.find("own").add<PlaceRow>(), own->setVisible(false);
        list.setCells(
            [] { return std::make_unique<PlaceRow>(); }, [this](PlaceRow& row, int index) { fill(row, index); });
        // The buttons are numbered like the rankings: tab_1 to tab_4 for lords, tab_5 and tab_6
        // for alliances. Adding them in this order is what makes first + index the right ranking
        // in onChoose.
        for (int i = 0; i < (ofAlliances ? 2 : 4); ++i) tabs.add(layout.find<Button>(fmt::format("tab_{}", first + i)));
        tabs.onChoose = [this](int index) { open(Ranking(first + index)); };
        // Comes last, because choosing a tab opens a ranking, and that needs the cells, the own
        // row and onChoose in place. For ranking 6 the index is 6 - 5 = 1, the second tab; a
        // number below first falls back to 0.
        tabs.choose(std::max(chosen - first, 0));
    }

private:
    void open(Ranking chosen) {
        // A ranking that rankProxy still holds is shown at once, with no request and no loading
        // notice.
        if (Value kept = proxy::rankProxy.getRank(chosen)) return show(chosen, kept);
        Alert::showLoading(this);
        Request::send(columnOf(chosen).message, {},
            {.success = [chosen](const Value& reply) { proxy::rankProxy.setRank(chosen, reply); },
                .screen = on(this, [this, chosen](const Value& reply) { show(chosen, reply); }),
                .finished = on(this, [this] {
                    // Only show changes kind, so after a refusal it still names the list on
                    // display and the tab goes back to it. If the very first request fails, there
                    // is no list to go back to.
                    if (places) tabs.choose(int(kind) - first);  // refused, the old list stays
                })});
    }

    void show(Ranking chosen, const Value& reply) {
        // The kind and the places must be set before the reload, since fill reads both for each
        // row.
        kind = chosen;
        places = reply[isOfAlliances(kind) ? "guildList" : "rankList"];
        const int rank = int(reply["myRank"].num());
        setTexts(layout, {{"heading/txt_figure", columnOf(kind).heading},
                             {"txt_own", fmt::format("{}: {}", text(105816), rank ? number_format(rank) : "-")}});
        layout.find("txt_none").setVisible(places.size() == 0);
        list.reload(places.size(), 108);
        list.scrollTo(0);
        if (!own) return;
        // Calling own() here relies on the return above: an own row exists only for lords, and all
        // four of their columns have the function.
        own->show({rank, ownRecord(), number_format(columnOf(kind).own()), true});
        own->setVisible(true);
    }

    // Uses the field names of the server's records, because PlaceRow::show looks them up by those
    // names.
    static Value ownRecord() {
        return {{"name", userProxy.name}, {"guildShortName", userProxy.guildShortName},
            {"guildName", userProxy.getGuildInfo()["name"].text()}, {"image", userProxy.image},
            {"head", userProxy.head}, {"userflag", userProxy.userflag}};
    }

    void fill(PlaceRow& row, int index) {
        const Value record = places[index];
        // Alliances are told apart by their numeric id, lords by the text of their uid.
        const bool isOwn =
            isOfAlliances(kind) ? record["id"].num() == userProxy.guildId : record["uid"].text() == UserProxy::uid;
        // The place follows from the order of the reply: index 0 is place 1.
        row.show({index + 1, record, number_format(record[columnOf(kind).figure].num()), isOwn, isOfAlliances(kind)});
        // The record is captured by value and the tap set anew at each fill, so a reused row
        // visits the one it now shows.
        press(row.find("plate"), {.slack = 20}, [this, record] { visit(record); });
    }

    // The player's own row leads to his own page, another lord's to the small panel. An alliance
    // needs a request first, as its page is built from guildInfo and not from the row.
    void visit(const Value& record) {
        if (record["uid"].text() == UserProxy::uid) return cls::SceneHead.push();
        if (!isOfAlliances(kind)) return void(cls::PopupLordPanel.show(record));
        submit({.message = "Guild_Get_Info",
            .content = {{"guildId", record["id"]}},
            .store = {},
            .screen = on(this, [](const Value& reply) { cls::SceneUnionInfo.push(reply["guildInfo"]); })});
    }

    TableView& list;
    PlaceRow* own = nullptr;
    Tabs tabs;
    const int first;  // of the kinds that the tabs show
    Ranking kind = Ranking::LordPower;
    Value places;
};
}  // namespace

static const bool opened = cls::SceneRank.opens<SceneRank>() && cls::SceneRankDetail.opens<SceneRankDetail>();
