// What the player can buy, VIP levels, and the rewards of timed events.
#pragma once
#include "tables/amount.h"

// "200200,5" are goods, "70013,1" is a hero; with the mark '$' "500000$3,1" is equipment of quality 3.
template <char Mark>
struct Gift {
    struct Thing {
        Ref<"tempGoods", "tempHeroDetail", "DB_tempEquips"> code;
        int quality = 0;
        FIELDS(code, quality)
        static constexpr char separator = Mark;
    };
    Thing thing;
    int count = 0;
    FIELDS(thing, count)
    static constexpr char separator = ',';
};
using Gifts = List<Gift<'$'>, ';'>;

struct GoldPriceRow {
    int index = 0, code = 0;
    int gold = 0, addgold = 0, sale1 = 0;  // in the pack, on top of each purchase, on top of the first
    std::string price;                     // dollars
    int cny = 0;
    std::string sku;
    KeyRef<"payMoney"> pelmora_product_id;
    std::string pelmora_sku;
    TextId name;
    FIELDS(index, code, gold, addgold, sale1, price, cny, sku, pelmora_product_id, pelmora_sku, name)
};

struct PackageRow {
    int code = 0;
    TextId name;
    int type = 0;  // 9 one-dollar offers; below 6, 11 and 32 to 35 the shop's package tab; others are offered by code
    int lv = 0;    // within its kind
    int sort = 0;  // place of its kind on the package tab
    std::string price;
    int cny = 0, coin = 0;  // coin: gold inside
    Gifts content;
    List<Gifts, '|'> choose;  // one of these comes with the content
    Gifts reward;
    int discount = 0, tovalue = 0;  // worth in percent of the price, and in dollars
    PictureName<"EquipmentPackage/{}"> chest_show, pack_show;
    PictureName<"Package/{}"> img_show;
    std::string sku;
    KeyRef<"payMoney"> pelmora_product_id;
    std::string pelmora_sku;
    FIELDS(code, name, type, lv, sort, price, cny, coin, content, choose, reward, discount, tovalue, chest_show,
        pack_show, img_show, sku, pelmora_product_id, pelmora_sku)
};

struct CardRow {  // a monthly card or a subscription
    int code = 0;
    TextId name;
    int gold = 0;
    std::string price;
    int cny = 0;
    List<Amount, ';'> reward;
    std::string sku;
    KeyRef<"payMoney"> pelmora_product_id;
    std::string pelmora_sku;
    FIELDS(code, name, gold, price, cny, reward, sku, pelmora_product_id, pelmora_sku)
};

struct StoreProductRow {  // the numbers that the store channels give a product id
    std::string cnname;
    int code = 0, codeLx = 0;  // codeLx: on channel 2
    FIELDS(cnname, code, codeLx)
};

struct VipRow {
    int lv = 0, lvexp = 0;      // lvexp: points needed
    List<BuffValue, ';'> buff;  // values below 1 are fractions, others counts
    FIELDS(lv, lvexp, buff)
};

struct VipIconRow {
    Ref<"tempBuffList"> code;
    PictureName<"icon/{}.png"> icon;
    TextId name;
    FIELDS(code, icon, name)
};

struct VipPointRow {  // points of each day of logging in without a break
    int log_in = 0, vippoint = 0;
    FIELDS(log_in, vippoint)
};

struct EventCenterRow {  // an activity that is always listed
    int code = 0;
    TextId name, des1, des2, des3, des4;
    PictureName<"ui/{}.png"> icon;
    PictureName<"activity/{}.jpg"> iconbig;
    FIELDS(code, name, des1, des2, des3, des4, icon, iconbig)
};

struct OperateTaskRow {
    int index = 0;                                                 // the task's code
    int completeType = 0, completeValue1 = 0, completeValue2 = 0;  // kind, target, level or building
    TextForm<2> name;                                              // with the target, and what else counts
    List<Gift<'|'>, ';'> reward;
    int sort = 0;
    FIELDS(index, completeType, completeValue1, completeValue2, name, reward, sort)
};

struct EventRow {  // a task of the first three days
    int index = 0, code = 0;
    int para2 = 0;     // target
    TextForm<1> name;  // with para2
    TextId description;
    std::string rewardshow;  // "gold", "food" (with wood) or "speedup" (the goods)
    int gold = 0, food = 0, wood = 0;
    List<Amount, ';'> goods;
    PictureName<"icon/{}.png"> icon1, icon2;
    FIELDS(index, code, para2, name, description, rewardshow, gold, food, wood, goods, icon1, icon2)
};

struct RechargeRelayRow {  // three days, then the final box
    int index = 0;
    int gold = 0;  // to buy on that day; none for the box
    List<Amount, ';'> content;
    FIELDS(index, gold, content)
};

struct ConsumptionRow {
    int code = 0, coin = 0;  // coin: gold to spend
    List<Ref<"tempGoods">, ','> content;
    List<int, ','> number;  // of each
    FIELDS(code, coin, content, number)
};

struct FanActivityRow {
    int index = 0;
    std::string desc, link;
    FIELDS(index, desc, link)
};

using RankPrizes = List<List<PrizeAmount, ';'>, '|'>;  // for each place or ten places

struct LimitedCompetitionRow {  // by stage
    int index = 0, code = 0;
    TextId name;
    List<Ref<"tempScore">, ','> quest;
    List<int, ','> scores;  // points that earn each of the rewards
    List<Amount, ';'> rewards;
    RankPrizes rankreward1, rankreward2;  // places 1 to 10, then 11-20 to 91-100
    int time = 0;
    FIELDS(index, code, name, quest, scores, rewards, rankreward1, rankreward2, time)
};

struct LimitCompetitionRewardRow {  // a single row: the prizes of the whole event
    int code = 0;
    TextId name;
    RankPrizes rankreward1, rankreward2;
    FIELDS(code, name, rankreward1, rankreward2)
};

struct ScoreRow {
    int code = 0;
    TextId name;
    int points = 0;
    FIELDS(code, name, points)
};

struct TimeArrayRankRow {
    struct Places {
        int first = 0, last = 0;
        FIELDS(first, last)
        static constexpr char separator = ',';
    };
    int index = 0;
    Places Lv;
    List<Amount, ';'> rewards;
    FIELDS(index, Lv, rewards)
};

namespace config {
extern const Table<GoldPriceRow> tempGoldPrice;
extern const Table<PackageRow> tempPackage;
extern const Table<CardRow> tempMonthlyCard, tempSubscriptions;
extern const Table<StoreProductRow> payMoney;
extern const Table<VipRow> tempVIP;
extern const Table<VipIconRow> tempVIPIcon;
extern const Table<VipPointRow> tempVIPPoint;
extern const Table<EventCenterRow> tempEventCenter;
extern const Table<OperateTaskRow> operateTaskConfig;
extern const Table<EventRow> tempEvent;
extern const Table<RechargeRelayRow> tempRechargeRelay;
extern const Table<ConsumptionRow> tempConsumption;
extern const Table<FanActivityRow> fan_activities;
extern const Table<LimitedCompetitionRow> tempLimitedCompetition;
extern const Table<LimitCompetitionRewardRow> tempLimitCompetitionreward;
extern const Table<ScoreRow> tempScore;
extern const Table<TimeArrayRankRow> tempTimeArrayRank;
}  // namespace config
