// The frame of screens, the resource panel, cells of items and heroes, rows of tasks and rankings, boxes that list.
#include "../fakeserver.h"
#include "gallery.h"

#include "engine/listview.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/goods.h"
#include "ui/alert.h"
#include "ui/claimrow.h"
#include "ui/cls.h"
#include "ui/format.h"
#include "ui/herocard.h"
#include "ui/items.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/rankrow.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
class Cells : public Gallery {
protected:
    ~Cells() override { resetState(); }
};

class Energy : public Screen {
public:
    explicit Energy(const Frame& frame = {}) : Screen("layout/Node_goods.csb", "Energy of the lord", frame) {}
};
}  // namespace

TEST_F(Cells, AScreenHasATitleAWayBackAndWhatThePlayerOwns) {
    userProxy.updateFood(12345);
    userProxy.updateGold(1260);
    userProxy.setCastleLevel(9);
    auto& screen = client.show<Energy>(Frame{.closesAll = true, .help = "Energy comes back by itself."});
    look("screen");
    EXPECT_TRUE(client.sees("Energy of the lord") && client.sees("12.3K") && client.sees("1260"));
    EXPECT_FALSE(robot::find("panel_iron") || robot::find("panel_silver"));

    // Changes are seen at once, also when a screen above has been closed.
    client.show<Energy>();
    userProxy.updateFood(900);
    userProxy.setCastleLevel(15);
    client.tap("btn_back");
    EXPECT_EQ(director().running(), &screen);
    EXPECT_TRUE(client.sees("900"));
    EXPECT_TRUE(robot::find("panel_iron") && robot::find("panel_silver"));

    client.tap("btn_help");
    EXPECT_TRUE(client.sees("Energy comes back by itself."));
    look("help");
    director().back();
    client.wait();
    client.tap("btn_back_0");
    EXPECT_EQ(director().running(), director().rootScene());
}

TEST_F(Cells, ItemsOfAllKinds) {
    auto& row = place<Row>();
    row.setGap(8);
    showItems(row, {goodsItem(200001, 5), goodsItem(1, 99999), itemOf("food", 12345), itemOf("gold", 50),
                    itemOf("200300", 1), heroItem(70001)});
    auto& pieces = place<Row>();
    pieces.setGap(8);
    for (int quality = 0; quality <= 4; quality += 2) {
        pieces.add<ItemCell>(equipItem(500000, quality));
        pieces.add<ItemCell>(equipItem(500100, quality, 2));
    }
    auto& named = place<Row>();
    showItems(named, itemsOf(Value{{"200001", 5}, {"200300", 2}}), true);
    auto& list = place<ListView>(ScrollView::Direction::Horizontal);
    list.setSize({300, 96});
    for (int round = 0; round < 2; ++round) showItems(list, itemsOf("200001,5;food,300;gold,10;tools,200300,2"));
    EXPECT_EQ(list.rowCount(), 4);
    client.wait();
    look("items");
}

TEST_F(Cells, ATapTellsWhatAThingIs) {
    auto& row = place<Row>();
    row.setGap(8);
    showItems(row, {goodsItem(1), itemOf("food", 5), goodsItem(200001, 5), equipItem(500000, 3)});
    client.wait();
    auto tapCell = [&](size_t index) {
        robot::tap(*row.children()[index]);
        client.wait();
    };
    tapCell(0);
    tapCell(1);
    EXPECT_FALSE(robot::find("panel"));
    tapCell(2);
    look("goods_details");
    EXPECT_TRUE(client.sees(text(config::tempGoods[200001].name)));
    EXPECT_TRUE(client.sees(text(config::tempGoods[200001].description)));
    director().back();
    tapCell(3);
    look("equip_details");
    EXPECT_TRUE(client.sees(text(config::DB_tempEquips[500000].name)) && client.sees("%"));
}

TEST_F(Cells, TasksAreClaimed) {
    std::string done;
    Claim claim{.title = "Train 500 soldiers in the barracks, the stables or the archery ground",
                .progress = "Progress: 320/500",
                .rewards = itemsOf(Value{{"200001", 5}, {"food", 5000}, {"200300", 2}, {"200310", 1}, {"gold", 50}}),
                .claim = [&] { done += "claim "; },
                .go = [&] { done += "go "; }};
    auto& row = place<ClaimRow>(claim);
    client.tap("btn_go");
    claim.state = Claim::Ready;
    auto& ready = place<ClaimRow>(claim);
    row.show(claim);
    client.wait();
    client.tap("btn_claim");
    claim.state = Claim::Taken;
    row.show(claim);
    client.wait();
    robot::tap(row.find("btn_claim"));
    EXPECT_EQ(done, "go claim ");
    claim.state = Claim::Open;
    place<ClaimRow>(claim);
    client.wait();
    look("claims");
    EXPECT_TRUE(ready.visible());
}

TEST_F(Cells, RanksAndHeroes) {
    const std::pair<Rank, const char*> ranks[] = {{{1, "(KNT)Aldric", "1,204,500"}, ""},
                                                  {{3, "Berengar", "980,000"}, ""},
                                                  {{4, "A lord with a name that is far too long for it", "10"}, "4"},
                                                  {{.place = 0, .name = "Me", .score = "0", .isOwn = true}, "999+"}};
    for (auto& [rank, shown] : ranks) {
        auto& row = place<RankRow>(rank);
        EXPECT_EQ(row.find("img_medal").visible(), !*shown);
        if (*shown) EXPECT_EQ(row.find<Text>("txt_rank").text(), shown);
    }
    auto& range = place<RankRow>();
    showPlace(range, 1, 3);
    EXPECT_EQ(range.find<Text>("txt_rank").text(), "1-3");
    EXPECT_FALSE(range.find("img_medal").visible());

    auto& heroes = place<Row>();
    heroes.add<HeroCard>(70001, 24);
    heroes.add<HeroCard>(70003, 1);
    heroes.add<HeroCard>("Choose a hero for the wall");
    auto& head = heroes.add<Image>();
    head.setSize({96, 96});
    updateHead(head, 10003);
    client.wait();
    look("ranks");
}
