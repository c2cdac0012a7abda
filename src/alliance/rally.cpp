// One rally of the alliance: its members with their troops, and the places still free.
#include "alliance/memberrow.h"
#include "alliance/war.h"
#include "engine/bars.h"
#include "engine/listview.h"
#include "engine/notice.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/buff.h"
#include "model/notices.h"
#include "model/user.h"
#include "model/world.h"
#include "rules/alliances.h"
#include "tables/bonuses.h"
#include "ui/cells/armyrows.h"
#include "ui/cells/countdown.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_UnionMass.csb";

// Draws a rally from two sources: the list of wars gives members, times and target, while one
// request gives the most troops it can hold. The screen goes by itself when the rally is
// dismissed, vanishes from the list or arrives.
class SceneUnionMass : public Screen {
public:
    SceneUnionMass(int64_t id, bool toWorld) : Screen(LAYOUT, 115138), id(id), toWorld(toWorld) {
        setTaps(layout, {{"btn_disband", [this] {
                              // The id is read from `rally` when tapped, not when the handler is
                              // made, since `refresh` is what fills `rally`.
                              Request::send("World_Mass_Disband", {{"actionId", rally.massActionId}});
                          }}});
        keep(*this, [this] { refresh(); });
        for (auto end : {notice::UPDATE_WAR, notice::DISMISS_MASS})
            listen(this, end, [this](const Value&) { leave(); });
        Request::send(
            "Get_Mass_Army_Information", {{"massActionId", id}}, {.screen = on(this, [this](const Value& reply) {
                // Until this reply `most` is 0, which the rest of the class takes as not known
                // yet.
                most = reply["maxMassNum"].num();
                showTroops(reply["hasMassNum"].num());
            })});
    }

private:
    // Once, whatever else happens in the same moment.
    void leave() {
        // Two notices, a missing rally and an ended countdown can each call this, and a second pop
        // would take away the screen below.
        if (!std::exchange(isLeaving, true)) director().pop();
    }

    void refresh() {
        auto& wars = proxy::unionWarProxy.getData();
        auto found = std::ranges::find(wars, id, &March::id);
        // The leaving is put off with a delay of 0, so that the screen isn't popped from inside
        // its own refresh.
        if (found == wars.end()) return void(after(this, 0, [this] { leave(); }));  // it is over
        // A copy, so the buttons and the countdown don't hold on to an entry of the list of wars.
        rally = *found;
        // Only the one who leads the rally keeps this button. Once removed it isn't found again,
        // hence `seek` and the check for null.
        if (Node* disband = layout.seek("disband"); disband && rally.uid != UserProxy::uid) disband->remove();
        showTarget(layout.find("target"), rally);
        const auto& members = rally.massArmy2;
        int64_t troops = 0;
        for (auto& member : members) troops += countOf(member.army);
        setTexts(layout, {{"txt_leader", text(115222) + " " + lordName(userProxy.guildShortName, rally.userName)},
                             {"txt_members", fmt::format("{} {}", text(115223), members.size())}});
        showTroops(troops);
        showTime();
        list.refill([this] { showMembers(); });
    }

    void showTroops(int64_t troops) {
        has = troops;
        // With 500 soldiers this shows 500 alone while `most` is 0, and 500/2000 once it is 2000.
        const std::string room = most ? "/" + number_format(most) : "";  // told a moment later
        setTexts(layout, {{"txt_troops", fmt::format("{}: {}{}", text(108557), number_format(has), room)}});
    }

    bool gathers() const { return rally.type == March::joinRally; }

    void showTime() {
        // While the rally gathers, the bar runs up to `goTime`, beginning `massLastTime` earlier;
        // that one is in milliseconds, so 300000 puts the beginning 300 seconds before. On the
        // march it runs from `goTime` to `arriveTime`.
        const int64_t end = gathers() ? rally.goTime : rally.arriveTime;
        countdown(layout.find<Text>("txt_time"),
            {.end = end,
                .begin = gathers() ? end - rally.massLastTime / 1000 : int64_t{rally.goTime},
                .bar = &layout.find<Bar>("bar_time"),
                .write = [this](int64_t left) { return countdownText(rally, left); },
                .ended =
                    [this] {
                        // The end of the gathering closes nothing, as the march is still to come.
                        if (!gathers()) leave();  // it has arrived
                    },
                .empties = true});
    }

    void showMembers() {
        constexpr int LOCKED = 3;
        const auto& members = rally.massArmy2;
        int place = 0;
        // Goes from the back, so the last entry of `massArmy2` stands on top and is named
        // member_1.
        for (auto member = members.rbegin(); member != members.rend(); ++member)
            list.addRow<MemberRow>(
                    MemberTroops{member->userName, member->head, member->image, member->army, text(115144)},
                    &isOpen[member->uid])
                .setName(fmt::format("member_{}", ++place));
        // With 5 places and 3 members, 2 free rows follow. With more members than places the
        // difference is negative and none is added.
        const int places = int(UnionTechProxy::getBuffValue(alliances::WAR_BANNER));
        addFreePlaces(list, places - int(members.size()), text(115145), [this] { join(); });
        addLockedPlaces(list, LOCKED);
    }

    void join() {
        // Refuses in turn a rally that no longer gathers and one the player already has troops in;
        // only then does it look at his shield.
        if (!gathers()) return Toast::show(text(115305));
        if (std::ranges::count(rally.massArmy2, UserProxy::uid, &RallyMember::uid)) return Toast::show(text(115212));
        auto& buffs = proxy::buffProxy;
        // Either buff is enough to ask first, and `march` then runs only from the answer.
        const bool isShielded = buffs.getBuff(buff::peaceShield) > 0 || buffs.getBuff(buff::truce) > 0;
        if (isShielded)
            Alert::ask({.words = text(101438), .button = text(101415), .isGrave = true, .then = on(this, [this] {
                            march();
                        })});
        else march();
    }

    void march() {
        // The march goes to where the rally starts from, not to its target. `massTime` is
        // multiplied by 1000 here, while `massLastTime` goes as it came.
        openNetSceneMarch(
            {{"type", March::joinRally}, {"toPosX", rally.fromPosX}, {"toPosY", rally.fromPosY}, {"uid", rally.uid},
                {"size", objectKind(MapObject::castle).size}, {"massActionId", rally.massActionId},
                {"massLastTime", rally.massLastTime}, {"massTime", rally.massTime * 1000}},
            // Of a full one the server says so.
            {.toWorld = toWorld, .room = most ? std::max<int64_t>(1, most - has) : 0});
    }

    const int64_t id;
    const bool toWorld;
    bool isLeaving = false;
    AllianceMarch rally;
    int64_t has = 0, most = 0;           // soldiers
    // Entries of a map stay where they are when others are added, so the rows can hold pointers to
    // these flags across refills.
    std::map<std::string, bool> isOpen;  // by member: his troops are shown
    ListView& list = layout.find<ListView>("list");
};
const bool opened = cls::SceneUnionMass.opens<SceneUnionMass>();
}  // namespace
