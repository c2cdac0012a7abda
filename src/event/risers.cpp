// Lords and alliances race for the power that they gain: a ranking, and what its places bring.
#include "engine/layout.h"
#include "ui/cells/prizes.h"
#include "ui/cells/rankrow.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/popups/listpopup.h"
#include "ui/recall.h"

namespace {
// What sets the two races apart: the message that is asked, the key of the ranking in its reply,
// the title, and the text that stands for the own place until a reply is there.
struct Race {
    std::string_view message, ranking;
    int title, unranked;
};
constexpr Race LORDS{"CS_RANK_LEADER_UP", "rankList", 105743, 105757};
constexpr Race ALLIANCES{"CS_RANK_GUILD_UP", "guildList", 105744, 108105};

class PowerRace : public ListPopup {
public:
    PowerRace(const Race& race, int tip)
        : ListPopup(race.title), race(race), own(addFoot(Layout::loadPart("layout/Layer_New_archon.csb", "own"))) {
        if (tip) addNote(text(tip));
        setTexts(own, {{"txt_rank", race.unranked}, {"txt_gain", ""}});
        addTabs({105825, 102139}, 1, [this](int tab) { fill(tab); });
        // The reply is stored before fillTab, as fill draws both tabs from it and asks for nothing
        // itself.
        recall(this, race.message, [this, &race](const Value& told) {
            reply = told;
            const std::string rank = reply["myRank"] ? reply["myRank"].text() : text(105757);
            const std::string gain = number_format(reply["myPreForce"].num());
            // Addresses are compared here, not contents: a copy of ALLIANCES would get the wording
            // of the lords.
            if (&race == &ALLIANCES)
                setTexts(own, {{"txt_rank", text(105756) + ": " + rank}, {"txt_gain", text(105758) + ": " + gain}});
            else setTexts(own, {{"txt_rank", text(108104, rank)}, {"txt_gain", text(101236) + gain}});
            fillTab();
        });
    }

private:
    // Both tabs can be drawn before the reply has come. They then leave out tellNone, since an
    // empty list does not yet mean that there is nothing to show.
    void fill(int tab) {
        if (tab == 2) {
            for (Value tier : reply["rewardList"])
                addPrizes(list, {{text(105828, tier["range"].text()), itemsOf(tier["reward"])}});
            if (reply) tellNone();
            return;
        }
        if (reply && !reply[race.ranking].size()) return tellNone();
        list.addRow(Layout::loadPart("layout/Layer_New_archon.csb", "heads"));
        int place = 0;
        // The place is counted from the order of the list, 1 for the first entry, so the entries
        // must arrive sorted.
        for (Value entry : reply[race.ranking])
            list.addRow<RankRow>(
                Rank{.place = ++place, .name = entry["name"].text(), .score = number_format(entry["addForce"].num())},
                WIDTH);
    }

    // A reference, so the race must outlive the popup; the two constants above do.
    const Race& race;
    Node& own;
    Value reply;
};

struct Layer_New_archon : PowerRace {
    explicit Layer_New_archon(int tip) : PowerRace(LORDS, tip) {}
};
struct LayerNewAlliance : PowerRace {
    explicit LayerNewAlliance(int tip) : PowerRace(ALLIANCES, tip) {}
};
const bool opened = cls::Layer_New_archon.opens<Layer_New_archon>() && cls::LayerNewAlliance.opens<LayerNewAlliance>();
}  // namespace
