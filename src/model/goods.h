// The items that the player holds, and those that he can buy.
#pragma once
#include "model/state.h"
#include "tables/goods.h"

namespace goods {  // items with a role of their own
enum Code {
    migration = 200002,  // to any place of the kingdom
    kingdomMigration = 200005,
    horn = 200033,  // a line of chat for the whole kingdom
    snowball = 200703,
};
}

struct Goods {
    int code = 0;
    int64_t num = 0;  // 0: offered for gold
    bool up = false;  // gained since the player last left his bag
    const GoodsRow& row() const { return config::tempGoods[code]; }
};
using GoodsList = std::vector<Goods>;

enum class GoodsTab { Resources = 1, War, Buff, Others };  // of the bag and of the shop

// Codes that no table knows never enter the bag.
class GoodsProxy : public Owner {
public:
    void setData(const Value& tools);      // the whole bag, of a login; only what was new before is new
    void updateGoods(const Value& tools);  // the whole bag; what has grown is new
    void addGoods(const Value& counts);    // {"200300": 2}
    void removeGoodsList(const Value& counts);
    void refreshGoods(const Value& removed, const Value& added);
    void removeGoods(int code, int64_t count = 1);
    void setCounts(const std::map<int, int64_t>& counts);  // what is left of some, or has come of them
    void clearGoodsUpTip();

    int64_t getGoodsNum(int code) const;
    GoodsList getGoods() const;  // as the bag shows them
    GoodsList getGoods(GoodsTab tab) const;
    int getUpCount() const;
    int getUpCount(GoodsTab tab) const;

    // What is held, and what is missing but can be bought, in the order of the bag.
    GoodsList getCityBuff(const std::vector<int>& codes) const;
    GoodsList getResource(const struct Resource& of) const;
    GoodsList getResourceCollect() const { return family(200427, 200428, Missing::Buyable); }
    GoodsList getVipIncrease() const { return family(200350, 200353, Missing::Buyable); }
    GoodsList getVipActivate() const { return family(200370, 200374, Missing::Buyable); }
    GoodsList getIncreaseEnergy() const { return family(200380, 200382, Missing::Buyable); }
    GoodsList getTroopRecall() const { return family(200004, 200004, Missing::Buyable); }
    GoodsList getRallyTroopRecall() const { return family(200006, 200006, Missing::Buyable); }
    GoodsList getMarchSpeedUp() const { return family(200220, 200221, Missing::Buyable); }
    GoodsList getMarchSize() const { return family(200450, 200451, Missing::Buyable); }
    // What is held.
    GoodsList getResourceExp() const { return family(200061, 200065, Missing::LeftOut); }  // for heroes
    GoodsList getResourceSteel() const { return family(201208, 201217, Missing::LeftOut); }
    // All, held or not.
    GoodsList getAstrostone() const { return family(200825, 200833, Missing::Shown); }
    GoodsList getBall() const { return family(200834, 200844, Missing::Shown); }

    // Held items that shorten a job, the longest first; the job by the message that speeds it up.
    GoodsList getSpeedUps(std::string_view message) const;
    bool hasSpeedUps(int site) const;  // for the job of the building there

    std::vector<const GoodsRow*> getStore(GoodsTab tab) const;  // what the shop sells at the castle level
    // Prizes by rarity, the best first: all pieces before all items.
    static std::vector<int> sortPrizes(const std::vector<int>& pieces, const std::vector<int>& items);

private:
    enum class Missing { LeftOut, Buyable, Shown };
    GoodsList family(int first, int last, Missing missing) const;
    GoodsList pick(const std::vector<int>& codes, Missing missing) const;
    void add(const Value& counts);
    void remove(const Value& counts);

    std::unordered_map<int, Goods> bag;
    bool tellsMaterials = false;  // the server has named some of the forge among the items
};

// Most replies bring the whole bag as "tools", which applyReply takes. The others tell what went, as "useGoods" or as
// "useCode" and "useNum", and what came, under a key of their own: this takes both.
void applyGoods(const Value& reply, std::string_view gained = "toolMap");

namespace proxy {
inline GoodsProxy& goodsProxy = stateObject<GoodsProxy>();
}
