// The marches that come for the player.
#include "world/watchtower.h"

#include "engine/layout.h"
#include "engine/listview.h"
#include "link/request.h"
#include "model/alliancewar.h"
#include "model/building.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/cells/countdown.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/doors/army.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/screen.h"
#include "world/marchlist.h"

using proxy::watchtowerProxy;

// The values of Sight are tower levels: level 7 shows Time and Total, but not LordLevel, which
// takes 9. Marches from ruins tell their time and troops at any level and their buffs at none;
// what the switch doesn't list, such as Origin, falls through to the level test.
bool sees(const IncomingMarch& march, Sight sight) {
    if (isFromRuins(march)) switch (sight) {
            case Sight::Time:
            case Sight::Total:
            case Sight::Troops:
            case Sight::Counts: return true;
            case Sight::Buffs:
            case Sight::MoreBuffs: return false;
            default: break;
        }
    return proxy::buildingProxy.getLevel(building::watchtower) >= int(sight);
}

// A type that isn't in the table shows as its bare number, so a new one is still told apart from
// the others.
static std::string kindOf(const IncomingMarch& march) {
    static const std::map<int, int> KINDS = {{March::attack, 103600}, {March::palace, 103600}, {March::scout, 108539},
        {March::transport, 6544003}, {March::reinforce, 105531}, {March::joinRally, 118008},
        {March::blackKnight, 109032}};
    auto kind = KINDS.find(march.type);
    return kind == KINDS.end() ? std::to_string(march.type) : text(kind->second);
}

static std::string levelOfKnight(const IncomingMarch& march) { return text(109080, senderOf(march)["lv"].num()); }

// Transports and reinforcements count as help whoever sends them, other marches only from the
// player's own alliance. The guildId must be set before it is compared, or a player and a sender
// who both have no alliance would match as allies.
static bool isHelp(const IncomingMarch& march) {
    const bool isGift = march.type == March::transport || march.type == March::reinforce;
    return isGift || (march.guildId && march.guildId == proxy::userProxy.guildId);
}

// Black knights and ruins have a fixed name and picture; lords bring theirs in the sender's data.
// The knight test comes first, and would win if both held.
static void showSender(const Node& in, const IncomingMarch& march) {
    const Value sender = senderOf(march);
    const bool isKnight = march.type == March::blackKnight;
    auto& head = in.find<Image>("img_head");
    if (isKnight) head.setPicture("ui/anbs.png");
    else if (isFromRuins(march)) head.setPicture("world/ruins.png");
    else updateHead(head, int(sender["image"].num()), sender["head"].text());

    const std::string name = isKnight             ? text(109032)
                             : isFromRuins(march) ? text(109016)
                                                  : lordName(march.guildShortName, sender["userName"].text());
    // A knight's level takes the place where other marches tell their kind.
    setTexts(in, {{"txt_name", name}, {"txt_kind", isKnight ? levelOfKnight(march) : kindOf(march)}});
    in.find<Text>("txt_kind").setColor(isHelp(march) ? COLOR_GREEN : COLOR_RED);
    in.find<Image>("img_kind").setPicture(marchIcon(march.type));
    in.find<Image>("img_frame").setPicture(isHelp(march) ? "ui/kit/quality_1.png" : "ui/kit/quality_5.png");
    // Only help changes the bar; the layout's own picture serves for the rest.
    if (isHelp(march)) in.find<Bar>("way/progress").setPicture("ui/kit/bar_green.png");
}

IncomingRow::IncomingRow(const IncomingMarch& march, std::function<void()> arrived)
    : FormNode("layout/Scene_MilitaryInfo.csb", "march") {
    showSender(*this, march);
    const bool isRally = march.type == March::joinRally, isSeen = sees(march, Sight::Time);
    Node &gathering = find("gathering"), &way = find("way");
    if (!isRally) gathering.remove();
    for (Node* part : {&gathering, &way}) {
        const bool isWay = part == &way;
        auto& time = part->find<Text>("txt_time");
        auto& bar = part->find<Bar>("progress");
        bar.setPercent(0);
        // A tower too low for the time shows a fixed text and starts no countdown. In that case
        // arrived is dropped, so the row brings about no refresh of its own.
        if (!isSeen) time.setText(text(108611));
        else if (isWay) countdown(time, {march.arriveTime, march.goTime, &bar, clockText, std::move(arrived)});
        else countdown(time, {march.goTime, march.massTime, &bar});
    }
}

namespace {
// Shows what watchtowerProxy holds and keeps no marches itself. Whatever changes them must end in
// refresh(), which rebuilds the whole list and sets the calm and footer parts to match.
class SceneMilitaryInfo : public Screen {
public:
    SceneMilitaryInfo()
        : Screen("layout/Scene_MilitaryInfo.csb", config::tempBuilding[building::watchtower].name.id),
          list(layout.find<ListView>("list")) {
        setTaps(layout, {{"btn_ignore", [this] {
                              watchtowerProxy.ignore();
                              refresh();
                          }}});
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        const auto marches = watchtowerProxy.getData();
        list.refill([&] { fill(marches); });
        layout.find("calm").setVisible(marches.empty());
        // The footer goes when there is nothing to ignore or the player already ignores it.
        layout.find("footer").setVisible(!marches.empty() && !watchtowerProxy.isIgnore());
    }

    void fill(const std::vector<const IncomingMarch*>& marches) {
        auto isKnight = [](auto* march) { return march->type == March::blackKnight; };
        // Searched from the end, so with several knights the last in the list gets the one banner
        // on top. Without a knight, the outlook row appears if at least one march isn't help. An
        // empty list gets neither, since all_of is true for it.
        if (auto last = std::find_if(marches.rbegin(), marches.rend(), isKnight); last != marches.rend())
            addKnight(**last);
        else if (!std::ranges::all_of(marches, [](auto* march) { return isHelp(*march); }))
            list.addRow(Layout::loadPart("layout/Scene_MilitaryInfo.csb", "outlook"));
        for (auto* march : marches) addMarch(*march);
    }

    void addMarch(const IncomingMarch& march) {
        auto& row = list.addRow<IncomingRow>(march, [this] { refresh(); });
        // The capture copies the whole march, not the reference, so a tap doesn't depend on the
        // proxy still holding that entry.
        press(row, {.slack = 20}, [march] { director().push(incomingDetail(march)); });
    }

    void addKnight(const IncomingMarch& march) {
        auto& banner = list.addRow<FormNode>("layout/Scene_MilitaryInfo.csb", "knight");
        setTexts(banner, {{"txt_level", levelOfKnight(march)}});
        // A next time of 0 means that no further knight is announced; the part is hidden and no
        // countdown starts.
        const bool comesAgain = march.blackKnightNextTime > 0;
        banner.find("next").setVisible(comesAgain);
        if (comesAgain) countdown(banner.find<Text>("txt_next"), {.end = march.blackKnightNextTime});
        setTaps(
            banner, {{"btn_help", [] {
                          // The alliance's wars are stored from the reply, and the screen is
                          // pushed from a callback of the same request, so a tap alone doesn't
                          // open it.
                          submit({.message = "GET_ALL_UNION_WARINFO",
                              .content = {{"guildId", proxy::userProxy.guildId}},
                              .success = [](const Value& reply) { proxy::unionWarProxy.setData(reply["actionList"]); },
                              .screen = [](const Value&) { cls::SceneUnionWar.push(true, true); }});
                      }}});
    }

    ListView& list;
};
// Ties the screen to its door while this constant is initialised; nothing else here names the
// class.
const bool opened = cls::SceneMilitaryInfo.opens<SceneMilitaryInfo>();
}  // namespace
