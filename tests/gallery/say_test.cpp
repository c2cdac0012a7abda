/*
 * Checks what the client tells the player on top of a page: alerts, toasts, the veil of a running
 * request, the sign of a lost connection, refusals of the server and the boxes at the start. The
 * page below counts the taps that reach it, which shows whether something above has caught them.
 * Functions handed to the boxes write a word into one string, which a test takes and empties
 * before the next step. Replies come from a fake server, so a reply or status is set first, then
 * the request is sent, and after a wait the test looks at the screen.
 */
#include "../fakeserver.h"
#include "../now.h"
#include "engine/button.h"
#include "engine/label.h"
#include "engine/press.h"
#include "engine/store.h"
#include "gallery.h"
#include "link/channel.h"
#include "link/settings.h"
#include "model/global.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/doors/start.h"
#include "ui/form.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
class Say : public Gallery {
protected:
    // The notice writes into the same string as the buttons do, so a test that expects just "ok "
    // also checks that no POPUPLAYER_EXIT was sent.
    Say() {
        press(page, [this] { ++tapsBelow; });
        listen(&page, notice::POPUPLAYER_EXIT, [this](const Value&) { happened += "told "; });
    }
    // The function keeps only the pointer, so `what` has to be a literal or live as long as the
    // function.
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
    const Do ok = note("ok"), declined = note("declined"), other = note("other");
    struct Case {
        const char* name;
        Question question;
        std::map<std::string, std::string> ends;  // "" is a tap beside it, "back" the back key
    };
    const Case cases[] = {
        {"plain", {.words = "A message\nof two lines", .title = "A title", .then = ok, .declined = declined},
            {{"btn_ok", "ok "}, {"btn_close", "declined "}, {"", "declined "}, {"back", "declined "}}},
        {"grave", {.words = "Delete this for good?", .button = "Delete", .isGrave = true, .then = ok},
            {{"btn_ok", "ok "}, {"btn_other", ""}}},
        {"price", {.words = "Buy it?", .button = "Buy", .price = 12500, .then = ok}, {{"btn_ok", "ok "}, {"", ""}}},
        {"choice",
            {.words = "Wish for gold?",
                .button = "Buy",
                .price = 20,
                .then = ok,
                .declined = declined,
                .other = {"3", other, "goods/item031.png"}},
            {{"btn_ok", "ok "}, {"btn_other", "other "}}},
    };
    // The question is asked anew for each way of ending it. Where no `declined` is given, as in
    // "price", a tap beside the box closes it and nothing is heard.
    for (auto& each : cases)
        for (auto& [way, heard] : each.ends) {
            ask(each.question);
            client.wait(0.5);
            look(std::string("alert_") + each.name);
            client.tap("txt_info");
            EXPECT_TRUE(isOpen("panel")) << "it stays while it is touched";
            if (way.empty()) tapBeside();
            else if (way == "back") director().back();
            else client.tap(way);
            EXPECT_EQ(take(), heard) << each.name << " by " << way;
            EXPECT_FALSE(isOpen("panel")) << each.name << " by " << way;
        }
    EXPECT_EQ(tapsBelow, 0);
}

TEST_F(Say, ThePriceFallsWithTheTimeLeft) {
    // With 240 seconds left the price is 2, with 120 it is 1. At NOW + 240 the time is up: the box
    // closes by itself and calls neither `then` nor `declined`.
    proxy::systemProxy.setServerTime(NOW);
    ask({.words = "Finish it now?", .seconds = 240, .then = note("ok"), .declined = note("declined")});
    client.wait();
    EXPECT_EQ(read("txt_ok") + " " + read("txt_price"), "00:04:00 2");
    look("alert_seconds");
    client.show<SceneBase>();  // time goes on under another screen
    proxy::systemProxy.setServerTime(NOW + 120);
    director().pop();
    client.wait(0.5);
    EXPECT_EQ(read("txt_ok") + " " + read("txt_price"), "00:02:00 1");
    proxy::systemProxy.setServerTime(NOW + 240);
    client.wait(1);
    EXPECT_FALSE(isOpen("panel"));
    EXPECT_EQ(take(), "");
}

TEST_F(Say, TheGoldShopIsAWayOut) {
    showNoGold(note("done"));
    client.wait();
    client.tap("btn_buy");
    // While another scene covers the page, nothing is heard. Once popToRoot has brought the page
    // back, the function is called and the box is gone.
    client.show<SceneBase>();
    EXPECT_EQ(take(), "");
    director().popToRoot();
    client.wait(0.1);
    EXPECT_EQ(take(), "done ");
    EXPECT_FALSE(isOpen("panel"));
}

TEST_F(Say, AToastLeavesThePageFree) {
    client.show<Screen>("layout/TableScreen.csb", 101264);
    Toast::show("A short result");
    client.wait(0.5);
    EXPECT_GT(client.find("toast").windowBox().y, client.find("room").windowBox().height);
}

TEST_F(Say, ToastsComeAndGo) {
    // The toast is shown over a scene that goes at once, and still has to be seen on the page.
    client.show<SceneBase>();
    Toast::show("A short result");
    director().pop();
    client.wait(0.5);
    look("toast");
    Toast::showFormat("A line\nand a longer one that doesn't fit beside the first, nor on a line of its own");
    page.clearAllPanel();
    director().back();
    // The first toast is now 1.2 seconds old and still there; at 1.6 it is gone. The second came
    // half a second later and is gone when it is 1.7 old. Neither clearAllPanel nor the back key
    // takes them away.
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

TEST_F(Say, TheVeilGoesWithEveryEndOfARequest) {
    // The order counts: status 500 stays set for the ends after it, and the lost socket comes
    // last. Both are put back after the loop.
    const std::pair<const char*, std::function<void()>> ends[] = {{"answered", [] { Request::send("Building_Build"); }},
        {"failed", [&] { server.status = 500, Request::send("Building_Build"); }},
        {"of the service", [&] { Request::sendService("newgame"); }},
        {"not sent", [] { Request::socketConnectedState = false, Request::send("Building_Build"); }}};
    for (auto& [name, end] : ends) {
        // The veil is asked for twice, but one end is enough: the page has one child less and the
        // tap beside arrives.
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

    std::vector<Request::Answer> answers;  // what was asked before it doesn't take it down
    // Holds the answers back, so that the test can give them one by one. The first belongs to a
    // request sent before the veil, which therefore stays and catches the tap; the second was sent
    // under the veil and lifts it.
    Request::transport = [&](auto&, auto&, Request::Answer answer) { answers.push_back(std::move(answer)); };
    Request::send("User_Refresh_Food");
    showLoading();
    Request::send("Building_Build");
    for (int taps : {0, 1}) {
        answers.at(size_t(taps))(200, R"({"content": {"feedback": 1000}})");
        client.wait(0.1);
        tapBeside();
        EXPECT_EQ(tapsBelow, taps);
    }
}

TEST_F(Say, ALostConnectionShowsOnWhatLiesBelow) {
    Request::channelHooks.lost();
    size_t clear = page.children().size();
    global.view = RootView::City;
    // Two calls add only one child to the page. Unlike the veil, this sign lets taps through.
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
    client.tap("btn_other");
    EXPECT_FALSE(client.sees(text(4000186)));
    Request::channelHooks.gaveUp();
    client.wait();
    client.tap("btn_ok");
    EXPECT_FALSE(Request::socketConnectedState);
}

TEST_F(Say, WhatTheServerRefuses) {
    struct Case {
        Value reply;
        std::string seen, sent = "Building_Build";
    };
    // `sent` is the last message the server got: the order itself, except after -2005, where the
    // client goes on to ask for User_Refresh_Food, whose reply brings the 777 checked below. The
    // unknown code -99999 is shown as a number. The case with downUrl has to stay last, since
    // btn_ok is tapped in its box after the loop.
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
        const bool isClosed = each.reply["feedback"].num() == -1005;
        EXPECT_TRUE(!isClosed || client.sees(text(101274)));
    }
    EXPECT_EQ(proxy::userProxy.stock(resource::food), 777);
    client.tap("btn_ok");
    EXPECT_TRUE(client.logged("can't be opened"));

    server.status = 500;
    // This request fails without a message. It is tried first, because the text shown for
    // Building_Build could still be on the screen afterwards.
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
    // The first question is turned down by a tap beside it, so nothing is sent. The second is
    // accepted; its reply goes both into the stock and to `screen`.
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
    // Neither a tap beside such a box nor the back key may close it or call its function; only
    // then is the button tapped.
    auto insist = [&](const char* button) {
        tapBeside();
        director().back();
        EXPECT_TRUE(isOpen(button));
        EXPECT_EQ(take(), "");
        client.tap(button);
    };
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
    // No function was handed over here, so the word heard comes from the notice POPUPLAYER_EXIT.
    client.tap("btn_goOn");
    EXPECT_EQ(take(), "told ");
}
