// The tavern: guests come for a token each, some for nothing, and become the player's heroes or leave him presents.
#include "engine/notice.h"
#include "engine/place.h"
#include "hero/welcome.h"
#include "model/goods.h"
#include "model/hero.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/alert.h"
#include "ui/cls.h"
#include "ui/countdown.h"
#include "ui/items.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
constexpr int FREE_A_DAY = 5;

struct Guests {
    int type, title, token, book;  // each brings a book beside
};
constexpr Guests GUESTS[] = {{0, 122423, 201270, 200061}, {1, 122424, 201271, 200063}};

bool isFree(const Guests& guests, int count) {
    const HeroRecruits& recruits = userProxy.heroRecruitInfo;
    return guests.type == 0 && count == 1 && recruits.freeTimes > 0 &&
           recruits.freeTime <= proxy::systemProxy.getServerTime();
}

void store(const Value& reply, const Guests& guests, int count, bool wasFree) {
    applyReply(reply, {"heros"});
    fill(userProxy.heroRecruitInfo, reply["heroRecruitInfo"]);
    if (!wasFree) goodsProxy.removeGoods(guests.token, count);
    goodsProxy.addGoods({{std::to_string(guests.book), count}});
    for (Value each : reply["addTools"])
        if (each["code"]) goodsProxy.addGoods({{each["code"].text(), each["num"]}});
    fire(notice::UPDATE_HERO_BOXTIP);
}

// `came` gets what the guests have brought.
void recruit(const Guests& guests, int count, std::function<void(const Value& came)> came) {
    constexpr int TOKENS = 30667;  // the package that brings some
    const bool free = isFree(guests, count);
    if (!free && goodsProxy.getGoodsNum(guests.token) < count) cls::LayerPackage.show(TOKENS);
    Alert::showLoading();
    Request::send("CS_HERO_RECRUIT",
                  guests.type == 0 && count == 1 ? Value::map({}) : Value{{"index", count}, {"type", guests.type}},
                  {.success = [=, &guests](const Value& reply) { store(reply, guests, count, free); },
                   .screen = [came = std::move(came)](const Value& reply) { came(reply["addTools"]); }});
}

// One after another they turn up; who is new, or would be, is then presented.
class Result : public FormPopup {
public:
    Result(const Guests& guests, int count, const Value& came) : FormPopup("layout/Scene_NewHero_Findout_Result.csb") {
        constexpr int ACROSS = 4;
        constexpr double PAUSE = 0.15;
        Row* row = nullptr;
        int shown = 0;
        for (Value each : came) {
            if (shown % ACROSS == 0) row = &layout.find("cards").add<Row>(), row->setGap(8);
            const int hero = int(each["hero"].num()), asShards = int(each["analysis"].num());
            auto& cell =
                row->add<ItemCell>(hero ? heroItem(hero) : goodsItem(int(each["code"].num()), each["num"].num()), true);
            cell.setOpacity(0);
            cell.run(sequence(delay(PAUSE * ++shown), fadeIn(0.2), call([hero, asShards] {
                                  if (hero || asShards) welcome(hero ? hero : asShards, asShards);
                              })));
        }
        setTexts(layout, {{"btn_again", text(122722, count)},
                          {"txt_tokens", fmt::format("{}: {}", text(122701), goodsProxy.getGoodsNum(guests.token))}});
        setTaps(layout, {{"btn_ok", [this] { close(); }},
                         {"btn_again", [this, &guests, count] {
                              recruit(guests, count, on(this, [this, &guests, count](const Value& next) {
                                          showPopup<Result>(guests, count, next);
                                          close();
                                      }));
                          }}});
    }
};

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
                setTaps(panel, {{button, [this, &guests, count] {
                                     recruit(guests, count, on(this, [&guests, count](const Value& came) {
                                                 showPopup<Result>(guests, count, came);
                                             }));
                                 }}});
            }
            setTaps(panel, {{"btn_prizes", [&guests] { cls::PopupAlert_heroJackPot.show(guests.type + 1); }}});
        }
        keep(*this, {notice::UPDATE_HERO_BOXTIP}, [this] { refresh(); });
    }

private:
    Node& panelOf(const Guests& guests) const { return layout.find(fmt::format("guests_{}", guests.type)); }

    void refresh() {
        const HeroRecruits& recruits = userProxy.heroRecruitInfo;
        for (auto& guests : GUESTS) {
            const int draws = guests.type == 0 ? recruits.countTimes : recruits.goodsTimes;
            setTexts(panelOf(guests), {{"txt_tokens", std::to_string(goodsProxy.getGoodsNum(guests.token))},
                                       {"txt_draws", fmt::format("{}: {}", text(122452), draws)}});
        }
        Node& panel = panelOf(GUESTS[0]);
        auto& line = panel.find<Text>("txt_free");
        stopCountdown(line);
        const bool free = isFree(GUESTS[0], 1);
        setTexts(panel, {{"btn_1", free ? text(115062) : text(122454, 1)}});
        if (free || recruits.freeTimes == 0)
            line.setText(fmt::format("{}: {}/{}", text(122453), recruits.freeTimes, FREE_A_DAY));
        else
            countdown(line, {.end = recruits.freeTime,
                             .write = [](int64_t left) { return text(122260) + ": " + SystemProxy::format(left); },
                             .ended = [this] { refresh(); }});
    }
};
const bool opened = cls::SceneNewPub.opens<SceneNewPub>();
}  // namespace
