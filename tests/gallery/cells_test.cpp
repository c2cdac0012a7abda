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
