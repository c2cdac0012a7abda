// The Black Knight's event among the others: its state, and who has stood firm against him.
#include "activity/trial.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/popups/toast.h"
#include "ui/recall.h"

using proxy::userProxy;

namespace {
// Keeps four kinds of replies and draws its pages from them: showDetails() from state, scores and
// rewards, showRanking() from best, scores and rewards. The callbacks for scores, rewards and best
// only store, so a page shows what had come by the time it was built.
class BlackKnight : public TrialPanel {
public:
    explicit BlackKnight(Activity& activity)
        : TrialPanel(activity, 109034, {text(102271), text(109037), text(109036)}) {
        recall(this, "CS_GET_BLACK_KNIGHT_SCORE", [this](const Value& reply) { scores = reply; });
        recall(this, "CS_GET_BLACK_KNIGHT_REWARDS", [this](const Value& reply) { rewards = reply; });
        for (int ranking : {1, 2})
            recall(this, HISTORIES[ranking - 1], [this, ranking](const Value& reply) {
                // Ranking 1 is stored in best[0], ranking 2 in best[1]. Without a list the slot
                // stays as it was, and the page has just the player's own row.
                if (reply["rankLists"].isList()) best[ranking - 1] = reply["rankLists"][0]["rankList"];
                else Toast::show(text(4300034));
            });
        load();
        askEachLogin(*this, [this] { load(); });
    }

private:
    void load() {
        submit({.message = "CS_GET_BLACK_KNIGHT_ACTIVE_INFO", .screen = on(this, [this](const Value& reply) {
                    state = reply;
                    // The state is stored first, because the details opened below read it.
                    showTimes(secondsDown(reply["activeStartTime"].num()), secondsDown(reply["activeEndTime"].num()),
                        secondsDown(reply["nextStatusStartTime"].num()));
                    // Opens a page only if none is chosen. Later calls, after a login or a start,
                    // renew state and times but leave the player on his page.
                    if (chosen() < 0) open();
                })});
    }

    enum { OPEN = 1, STARTED = 2 };  // his status
    static constexpr std::string_view HISTORIES[] = {
        "CS_GET_BLACK_KNIGHT_SCORE_RANKLIST_HISTORY", "CS_GET_BLACK_KNIGHT_UNION_SCORE_RANKLIST_HISTORY"};

    void showDetails() override {
        static constexpr int STATES[] = {-7104, 115052, -6001, 4300139};
        addDetails(109032, 109033, {goodsItem(200561), itemOf("allihonor"), itemOf("gold"), itemOf("more")});
        addButton("blue", text(109038), [this] {
            cls::PopupRuinTrialScoreReward.show(rewards, scores["score"].num(), scores["unionScore"].num());
        });
        // Keeps the index within the four STATES: a status of 5 is read as 3.
        const auto status = std::clamp<int64_t>(state["status"].num(), 0, 3);
        // Made without a handler, since the handler needs the button that this call returns.
        auto& start = addButton("green", text(STATES[status]), {});
        start.setBright(status == OPEN);
        start.onTap([this, &start] {
            submit({.message = "CS_START_BLACK_KNIGHT_ACTIVE", .screen = on(&start, [this, &start](const Value&) {
                        // Changed here by hand: load() doesn't rebuild a page that is already
                        // open, so the button would otherwise keep its old title.
                        start.setTitle(text(STATES[STARTED]));
                        start.setBright(false);
                        load();
                    })});
        });
    }

    void showRanking(int ranking) override {
        const bool ofAlliances = ranking == 2;
        const std::string unplaced = ofAlliances ? "99+" : "999+";
        for (Value each : best[ranking - 1])
            list.addRow<RankRow>(Rank{.place = int(each["rank"].num()),
                .name = each["name"].text(),
                .score = number_format(each["score"].num()),
                .unplaced = unplaced});
        // The alliance's name is looked up only for a member; others get a fixed text in its
        // place.
        const std::string alliance = userProxy.guildId ? userProxy.getGuildInfo()["name"].text() : text(122047);
        // His own row comes from scores and not from the list, so it is there even if he isn't
        // among the best.
        addOwn({.place = int(scores[ofAlliances ? "unionRank" : "rank"].num()),
            .name = ofAlliances ? alliance : userProxy.name,
            .score = number_format(scores[ofAlliances ? "unionScore" : "score"].num()),
            .isOwn = true,
            .unplaced = unplaced});
        addButton(
            "blue", text(105760), [this, ofAlliances] { cls::PopupRuinTrialRankReward.show(rewards, ofAlliances); });
    }

    Value state, scores, rewards, best[2];
};
const PanelFor<BlackKnight> code(40005);
}  // namespace
