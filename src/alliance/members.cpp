// The members of an alliance by rank, and those who ask to join.
#include "alliance/card.h"
#include "model/user.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_UnionMember.csb";
// Values 2 to 5 are the keys given to `getData`; the leader, key 1, has a place of his own above
// the list. REQUESTS is one past them and is filled from `getRequests` instead.
enum Group { R4 = 2, R1 = 5, REQUESTS = 6 };

// Indexed by group, hence one more than the highest. It lies outside the class, so it outlasts the
// screen.
bool isOpen[REQUESTS + 1];  // as the player left them

class SceneUnionMemberNew : public Screen {
public:
    explicit SceneUnionMemberNew(const Value& other)
        : Screen(LAYOUT, 115027, {.forMembers = !other}), roster(other), list(layout.find<ListView>("list")) {
        setTaps(layout, {{"btn_rights", [] { cls::ScenePermission.push(); }}});
        // Nothing is drawn before the first load has answered, and later only for the player's own
        // alliance while he has one.
        keep(*this, [this] {
            if (isLoaded && roster.isOwn() && userProxy.guildId) refresh();
        });
        Alert::showLoading(this);
        load();
    }

private:
    void load() {
        roster.load(this, [this] {
            isLoaded = true;
            refresh();
        });
    }

    void refresh() {
        Node& leader = layout.find("leader");
        leader.removeChildren();
        if (auto leaders = roster.members().getData(1); !leaders.empty()) addCard(leader, *leaders.front());
        list.refill([this] { fill(); });
    }

    void fill() {
        for (int group = R4; group <= R1; ++group) showGroup(group, roster.members().getData(group));
        // A lower role number is a higher rank: 1 and 2 see the requests, 3 and beyond don't.
        if (roster.isOwn() && userProxy.guildRole <= R4) {
            std::vector<const Member*> asking;
            for (auto& each : roster.members().getRequests()) asking.push_back(&each);
            showGroup(REQUESTS, asking);
        }
    }

    void showGroup(int group, const std::vector<const Member*>& lords) {
        // Group 2 gives rank 4 and group 5 gives rank 1. REQUESTS would give 0, so title and icon
        // are chosen apart for it.
        const int rank = 6 - group;
        const bool isAsking = group == REQUESTS;
        const auto online = std::ranges::count_if(lords, &Member::isOnline);
        addGroup(
            list,
            {.name = fmt::format("group_{}", group),
                .title = isAsking ? text(115304) : roster.titleOf(rank),
                .icon = fmt::format("common/alliance_{}.png", isAsking ? 1 : rank),
                .count = shareText(online, lords.size()),
                .isOpen = isOpen[group],
                .lords = lords},
            [this](Node& to, const Member& lord) { addCard(to, lord); }, [this] { refresh(); });
    }

    void addCard(Node& to, const Member& lord) {
        auto& card = to.add<MemberCard>();
        const bool isHigh = lord.guildRole == 1 || lord.guildRole == R4;
        card.show(lord, isHigh, roster.isOwn());
        // The tap holds a copy of the lord, so it doesn't depend on the roster's entry after a
        // reload. A change made to him loads the whole roster again.
        press(card, {.slack = 20}, [this, lord] { roster.open(lord, on(this, [this] { load(); })); });
    }

    Roster roster;
    ListView& list;
    bool isLoaded = false;
};
}  // namespace

static const bool opened = cls::SceneUnionMemberNew.opens<SceneUnionMemberNew>();
