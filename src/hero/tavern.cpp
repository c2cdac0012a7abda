// The tavern: guests come for a token each, some for nothing, and become the player's heroes or leave him presents.
#include "engine/place.h"
#include "hero/recruit.h"
#include "model/goods.h"
#include "model/hero.h"
#include "model/user.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/doors/heroes.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
constexpr int FREE_A_DAY = 5;

// The constructor sets what stays the same in the panels of the guests; refresh() sets tokens,
// draws and the free draw. It runs through keep, after a recruitment and when the countdown ends.
class SceneNewPub : public Screen {
public:
    SceneNewPub() : Screen("layout/Scene_NewHero_Findout.csb", 172007, {.help = 122458}) {
        for (auto& guests : GUESTS) {
            Node& panel = panelOf(guests);
            setTexts(panel, {{"txt_title", guests.title}});
            panel.find<Image>("img_token").setPicture(goodsItem(guests.token).picture);
            for (int count : {1, 10}) {
                const std::string button = fmt::format("btn_{}", count);
                setTexts(panel, {{button, text(122454, count)}});
                // The handler refers to the entry of GUESTS itself, not to a loop variable, but
                // needs its own copy of the count.
                setTaps(panel,
                    {{button, [this, &guests, count] { recruit(guests, count, on(this, [this] { refresh(); })); }}});
            }
            setTaps(panel, {{"btn_prizes", [&guests] { cls::PopupAlert_heroJackPot.show(guests.type + 1); }}});
        }
        keep(*this, [this] { refresh(); });
    }

private:
    Node& panelOf(const Guests& guests) const { return layout.find(fmt::format("guests_{}", guests.type)); }

    void refresh() {
        const HeroRecruits& recruits = userProxy.heroRecruitInfo;
        for (auto& guests : GUESTS) {
            // Guests of type 0 have a counter of their own; the other types share goodsTimes.
            const int draws = guests.type == 0 ? recruits.countTimes : recruits.goodsTimes;
            setTexts(panelOf(guests), {{"txt_tokens", number_format(goodsProxy.getGoodsNum(guests.token))},
                                          {"txt_draws", fmt::format("{}: {}", text(122452), draws)}});
        }
        Node& panel = panelOf(GUESTS[0]);
        auto& line = panel.find<Text>("txt_free");
        // Ends the countdown of an earlier refresh, which could otherwise write over the line set
        // below.
        stopCountdown(line);
        const bool free = isFree(GUESTS[0], 1);
        setTexts(panel, {{"btn_1", free ? text(115062) : text(122454, 1)}});
        // The count is shown while a draw is free or when none is left, as in 0/5. With 3 left but
        // the next not yet due, the line counts down to freeTime instead, and refresh() then
        // decides anew.
        if (free || recruits.freeTimes == 0)
            line.setText(fmt::format("{}: {}/{}", text(122453), recruits.freeTimes, FREE_A_DAY));
        else
            countdown(line, {.end = recruits.freeTime,
                                .write = [](int64_t left) { return text(122260) + ": " + clockText(left); },
                                .ended = [this] { refresh(); }});
    }
};
const bool opened = cls::SceneNewPub.opens<SceneNewPub>();
}  // namespace
