#include "../fakeserver.h"
#include "engine/button.h"
#include "engine/label.h"
#include "engine/press.h"
#include "engine/store.h"
#include "gallery.h"
#include "link/channel.h"
#include "link/settings.h"
#include "model/global.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/doors/start.h"
#include "ui/form.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

namespace {
class Say : public Gallery {
protected:
    Say() {
        Alert::connect();
        press(page, [this] { ++tapsBelow; });
        listen(&page, notice::POPUPLAYER_EXIT, [this](const Value&) { happened += "told "; });
    }
    ~Say() override {
        Request::hooks = {};
        Request::channelHooks = {};
        resetState();
    }
    Alert::Do note(const char* what) {
        return [this, what] { happened += std::string(what) + " "; };
    }
    std::string take() { return std::exchange(happened, ""); }
    void tapBeside() {
        robot::tap({20, 20});
        client.wait();
    }
    bool isOpen(std::string_view name) { return robot::find(name); }
    std::string read(std::string_view name) { return client.find(name).shownText(); }

    FakeServer server;
    std::string happened;
    int tapsBelow = 0;
};
using namespace Alert;
}  // namespace

TEST_F(Say, WhatEndsAnAlertAndWhoHears) {
    struct Case {
        const char* name;
        std::function<void()> open;
        std::map<std::string, std::string> ends;  // "" is a tap beside it, "back" the back key
    };
    Do ok = note("ok"), cancel = note("cancel");
    const Case cases[] = {{"show", [&] { show("A message", ok, cancel); },
                              {{"btn_ok", "ok "}, {"btn_close", ""}, {"", "cancel "}, {"back", "cancel "}}},
        {"title", [&] { showTitled("A title", "A message", ok, cancel); }, {{"btn_ok", "ok "}, {"", "cancel "}}},
        {"show2", [&] { show2("Buy it?", "Buy", 250, ok, cancel); },
            {{"btn_ok", "ok "}, {"btn_close", ""}, {"", "cancel "}}},
        {"noprice", [&] { show2("Use it?", "Use", {}, ok); }, {{"btn_ok", "ok "}, {"", ""}}},
        {"wishes", [&] { show2(text(102329), text(108591), 20, ok, {}, 3); }, {{"btn_ok", "ok "}, {"btn_wishes", ""}}},
        {"show3", [&] { show3("To know"); }, {{"btn_close", ""}, {"", "told "}}},
        {"show5", [&] { show5("Buy it?", "Buy", 40, "ui/kit/icon_league.png", ok, cancel); }, {{"btn_ok", "ok "}}},
        {"show6", [&] { show6("Dismiss this hero?", ok, cancel); },
            {{"btn_ok", "ok "}, {"btn_cancel", "cancel "}, {"back", "cancel "}}},
        {"show8", [&] { show8("Buy it?", "Buy", 40, true, ok, cancel); }, {{"btn_close", ""}, {"", "cancel "}}},
        {"warning",
            [&] { showWarning("The walls are down. Leave the city without a defence all the same?", ok, cancel); },
            {{"btn_confirm", "ok "}, {"btn_cancel", "cancel told "}, {"", "told "}}},
        {"nogold", [&] { showNoGold(ok); }, {{"btn_close", "ok "}, {"", ""}}}};
    for (auto& each : cases)
        for (auto& [way, heard] : each.ends) {
            each.open();
            client.wait();
            look(std::string("alert_") + each.name);
            if (way.empty()) tapBeside();
            else if (way == "back") director().back();
            else client.tap(way);
            EXPECT_EQ(take(), heard) << each.name << " by " << way;
            EXPECT_EQ(isOpen("panel"), way == "btn_wishes")
                << each.name << " by " << way;  // which goes on to the wishes
            page.clearAllPanel();
        }
    EXPECT_EQ(tapsBelow, 0);
}

TEST_F(Say, ABoxStaysWhileItIsTouched) {
    show("A message\nof two lines", {}, note("cancel"));
    client.wait();
    client.tap("txt_info");
    EXPECT_TRUE(isOpen("panel"));
    show8("Buy it?", "Buy", 40, true, note("ok"));
    client.wait();
    client.tap("btn_ok");
    EXPECT_EQ(take(), "");
    EXPECT_TRUE(isOpen("txt_price"));

    showWarning("No title", {}, {}, "");
    client.wait();
    EXPECT_FALSE(isOpen("board"));
}

TEST_F(Say, ThePriceFallsWithTheTimeLeft) {
    show4("Finish it now?", 240, 2, note("ok"), note("cancel"));
    client.wait();
    EXPECT_EQ(read("txt_ok") + " " + read("txt_price"), "00:03:59 2");
    look("alert_show4");
    client.wait(119.5);
    EXPECT_EQ(read("txt_ok") + " " + read("txt_price"), "00:02:00 1");
    client.wait(119.7);
    EXPECT_EQ(read("txt_ok") + " " + read("txt_price"), "00:00:00 0");
    client.wait(1);
    EXPECT_FALSE(isOpen("panel"));
    EXPECT_EQ(take(), "");
}

TEST_F(Say, TheGoldShopIsAWayOut) {
    showNoGold(note("done"));
    client.wait();
    client.tap("btn_buy");
    client.show<SceneBase>();
    EXPECT_EQ(take(), "");
    director().popToRoot();
    client.wait(0.1);
    EXPECT_EQ(take(), "done ");
    EXPECT_FALSE(isOpen("panel"));
}

TEST_F(Say, ToastsComeAndGo) {
    client.show<SceneBase>();
    Toast::show("A short result");
    director().pop();
    client.wait(0.5);
    look("toast");
    Toast::showFormat("A line\nand a longer one that doesn't fit beside the first, nor on a line of its own");
    page.clearAllPanel();
    director().back();
    client.wait(0.7);
    look("toast_format");
    EXPECT_TRUE(client.sees("A short result"));
    client.wait(0.4);
    EXPECT_FALSE(client.sees("A short result"));
    EXPECT_TRUE(client.sees("a longer one"));
    client.wait(0.6);
    EXPECT_FALSE(client.sees("a longer one"));

    Toast::showTipsLogin("This kingdom is full");
    client.wait(2.9);
    EXPECT_TRUE(client.sees("This kingdom is full"));
    look("toast_login");
    client.wait(0.6);
    EXPECT_FALSE(client.sees("This kingdom is full"));

    Toast::showModal("How to\ndo this");
    client.wait(9);
    look("toast_modal");
    client.tap("toast");
    EXPECT_FALSE(client.sees("How to"));
}

TEST_F(Say, RewardsAreCounted) {
    Toast::showTaskReward({{"food", 300}, {"gold", 20}});
    client.wait(0.5);
    look("toast_task");
    EXPECT_EQ(read("text_reward"), "Food +300 Gold +20");
    client.wait(1.5);
    Toast::showTaskReward({}, "Well done");
    client.wait(0.1);
    EXPECT_EQ(read("text_reward"), "Well done");
    client.wait(1.8);

    auto& ground = page.add<Plain>(Color{50, 80, 40, 255}, Size{2000, 4000});
    ground.setPosition(-522, -2900);  // its first site is in the middle
    // The lord's level rose from 1, which takes 300.
    proxy::userProxy.updateExp(40, 2);
    Toast::showReward({}, 250, 0, 0, 1, ground);
    client.wait(1.5);
    EXPECT_FALSE(isOpen("text_expNum"));
    Toast::showReward(40, 250, 1500, 1200, 1, ground);
    client.wait(1.5);
    look("toast_reward");
    EXPECT_EQ(read("text_expNum") + read("text_forceNum"), "+90+300");
    size_t before = page.children().size();
    client.wait(1.5);
    look("toast_flight");
    EXPECT_EQ(page.children().size(), before + 2);
    client.wait(0.6);
    EXPECT_EQ(page.children().size(), before);
}

TEST_F(Say, TheVeilGoesWithEveryEndOfARequest) {
    const std::pair<const char*, std::function<void()>> ends[] = {{"answered", [] { Request::send("Building_Build"); }},
        {"failed", [&] { server.status = 500, Request::send("Building_Build"); }},
        {"of the service", [&] { Request::sendService("newgame"); }},
        {"not sent", [] { Request::socketConnectedState = false, Request::send("Building_Build"); }}};
    for (auto& [name, end] : ends) {
        showLoading(&page.column);
        showLoading();
        client.wait(0.2);
        look("loading");
        size_t before = page.children().size();
        tapBeside();
        EXPECT_EQ(tapsBelow, 0) << name;
        end();
        client.wait(2);
        EXPECT_EQ(page.children().size(), before - 1) << name;
        tapBeside();
        EXPECT_EQ(std::exchange(tapsBelow, 0), 1) << name;
    }
    server.status = 200;
    Request::socketConnectedState = true;
    showLoading();
    Request::send("User_Refresh_Food");
    tapBeside();
    EXPECT_EQ(tapsBelow, 0);
}

TEST_F(Say, ALostConnectionShowsOnWhatLiesBelow) {
    Request::channelHooks.lost();
    size_t clear = page.children().size();
    global.view = RootView::City;
    Request::channelHooks.lost();
    Request::channelHooks.lost();
    client.wait(0.5);
    look("wifi");
    EXPECT_EQ(page.children().size(), clear + 1);
    tapBeside();
    EXPECT_EQ(tapsBelow, 1);
    Request::hooks.online();
    EXPECT_EQ(page.children().size(), clear);

    // A root view built anew while the connection is lost gets its own.
    Request::channelHooks.lost();
    director().replace(std::make_unique<SceneBase>());
    client.wait();
    Request::channelHooks.lost();
    EXPECT_EQ(director().running()->children().size(), 1u);

    auto& service = config::settings.WEBVIEW_EMAIL_GM_URL;
    service = "a page";
    Request::channelHooks.gaveUp();
    service.clear();
    Request::channelHooks.gaveUp();
    Request::channelHooks.lost();
    client.wait();
    EXPECT_EQ(director().running()->children().size(), 1u) << "the veil would hide the box";
    client.tap("btn_cancel");
    EXPECT_FALSE(client.sees(text(4000186)));
    Request::channelHooks.gaveUp();
    client.wait();
    client.tap("btn_confirm");
    EXPECT_FALSE(Request::socketConnectedState);
}

TEST_F(Say, WhatTheServerRefuses) {
    struct Case {
        Value reply;
        std::string seen, sent = "Building_Build";
    };
    const Case cases[] = {{{{"feedback", -1005}, {"info", "Back at noon"}}, "Back at noon"},
        {{{"feedback", -1005}}, text(109602)}, {{{"feedback", -2122}}, text(105447)},
        {{{"feedback", -2005}}, text(-2005), "User_Refresh_Food"}, {{{"feedback", -99999}}, "-99999"},
        {{{"feedback", -1004}, {"downUrl", "file:///etc/passwd"}}, text(101459)}};
    server.replies["User_Refresh_Food"] = {{"food", 777}};
    for (auto& each : cases) {
        page.clearAllPanel();
        server.replies["Building_Build"] = each.reply;
        Request::send("Building_Build");
        client.wait(0.2);
        EXPECT_TRUE(client.sees(each.seen)) << each.seen;
        EXPECT_EQ(server.sent.back().message, each.sent) << each.seen;
    }
    EXPECT_EQ(proxy::userProxy.stock(resource::food), 777);
    client.tap("btn_ok");
    EXPECT_TRUE(client.logged("can't be opened"));

    server.status = 500;
    Request::send("User_Refresh_Food");
    client.wait(0.2);
    EXPECT_FALSE(client.sees(text(101202)));
    Request::send("Building_Build");
    client.wait(0.2);
    EXPECT_TRUE(client.sees(text(101202)));
}

TEST_F(Say, AnOrderIsAskedSentAndStored) {
    server.replies["Purchase_And_Use_Goods"] = {{"gold", 90}, {"food", 5}};
    auto buy = [&] {
        submit({.question = "Buy it?",
            .button = "Buy",
            .price = 10,
            .message = "Purchase_And_Use_Goods",
            .content = {{"code", 200001}},
            .screen = on(&page, [this](const Value& reply) { happened += reply["gold"].text(); })});
        client.wait();
    };
    buy();
    tapBeside();
    EXPECT_TRUE(server.sent.empty());
    buy();
    client.tap("btn_ok");
    EXPECT_EQ(server.last("Purchase_And_Use_Goods")["code"].num(), 200001);
    EXPECT_EQ(proxy::userProxy.stock(resource::gold), 90);
    EXPECT_EQ(proxy::userProxy.stock(resource::food), 5);
    EXPECT_EQ(take(), "90");
}

TEST_F(Say, TheStartWaitsForItsButtons) {
    auto insist = [&](const char* button) {
        tapBeside();
        director().back();
        EXPECT_TRUE(isOpen(button));
        EXPECT_EQ(take(), "");
        client.tap(button);
    };
    store::erase("gdpr_local");
    cls::LyaerGdpr.show(note("next"));
    client.wait();
    look("consent");
    client.tap("btn_leave");
    EXPECT_EQ(store::text("gdpr_local"), "");
    insist("btn_agree");
    EXPECT_EQ(take(), "next ");
    EXPECT_EQ(store::text("gdpr_local"), "agree");
    EXPECT_FALSE(isOpen("btn_agree"));

    cls::LayerLoginFail.show(text(101202), note("retry"));
    client.wait();
    look("login_fail");
    insist("btn_ok");
    EXPECT_EQ(take(), "retry ");
    EXPECT_FALSE(isOpen("btn_ok"));

    cls::PopupUpdate.show();
    client.wait();
    look("update");
    client.tap("btn_goOn");
    EXPECT_EQ(take(), "told ");
}
