// What the player's state tells is what open screens show, however it has come.
#include "model/hospital.h"
#include "model/notices.h"
#include "tests/heard.h"
#include "tests/play.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/equip.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"

using proxy::userProxy;

class State : public Play {
protected:
    State() {
        userProxy.hasReward = true;  // so that no offer greets him
        cls::SceneMain.push();
        client.wait(0.5);
    }
};

TEST_F(State, OpenScreensFollowEachPush) {
    const Value soldiers{{"wounded", {{"42300001", 1807}}}, {"army", {{"42300001", 4321}}}, {"force", 87'654}};
    const struct {
        std::function<void()> open;
        int command;
        Value push;
        const char* seen;
    } cases[] = {
        {{}, 18012, soldiers, "87,654"},
        {{}, 18004, {{"resource", {{"gold", 7531}, {"food", 3'300'000}}}}, "3.3M"},
        {{}, 18002, {{"exp", 5}, {"level", 27}}, "27"},
        {[] { cls::SceneHospital.push(); }, 18012, soldiers, "1,807"},
        {[] { cls::SceneTroopDetailsNew.push(); }, 18012, soldiers, "4,321"},
        {[] { cls::SceneHead.push(); }, 12004, {{"manual", 37}}, "37/100"},
        {[] { cls::SceneHead.push(); }, 18002, {{"exp", 5}, {"level", 23}}, "lv.23"},
        {[] { cls::Layer_Equipment_Steel.show(); }, 18004, {{"resource", {{"steel", 45'678}}}}, "45,678"},
        {[] { cls::SceneGoods.push(0, 0); }, 20013, {{"tools", Value::list({1, 200300, 8642})}}, "8642"},
        {[] { cls::SceneVIP.push(); }, 18004, {{"resource", {{"vipLevel", 7}}}}, "VIP7"},
    };
    for (auto& each : cases) {
        login();
        if (each.open) each.open();
        client.wait(0.5);
        EXPECT_FALSE(client.sees(each.seen)) << each.seen;
        dispatchPush(each.command, each.push);
        client.wait();
        client.wait(each.open ? 0 : 3);  // in the city figures roll
        EXPECT_TRUE(client.sees(each.seen)) << each.seen << " isn't among " << testing::PrintToString(robot::texts());
        while (director().scenes().size() > 1) director().pop(), client.wait(0.5);
        if (Popup* popup = openPopup(*director().running())) popup->remove();
    }
}

TEST_F(State, NothingMovesUnderAFinger) {
    client.wait();
    EXPECT_EQ(heard(notice::STATE_CHANGED,
                  [&] {
                      director().press(0, {5, 5});
                      for (int i = 0; i < 3; ++i) dispatchPush(18004, {{"resource", {{"gold", i}}}}), client.wait();
                  }),
        0);
    EXPECT_EQ(heard(notice::STATE_CHANGED, [&] { director().release(0, {5, 5}), client.wait(0.1); }), 1);
}
