/*
 * Sends requests through a FakeServer, or through a transport held by the test, and compares what
 * went out and which callbacks ran. With FakeServer the outcome is there when the send returns, so
 * nothing waits; its status and replies are changed between sends to bring on each kind of ending.
 * Transport, hooks and channel state belong to Request itself, so the test that replaces the
 * transport puts it back.
 */
#include "engine/codec.h"
#include "link/settings.h"
#include "tests/fakeserver.h"

#include <gtest/gtest.h>

#include <deque>

TEST(Request, NumbersAndTextsAreSigned) {
    FakeServer server;
    config::settings.SIGN_SECRET = "123456";
    Request::send(
        "Building_Upgrade", {{"id", 7}, {"isNow", 0}, {"flag", true}, {"list", Value::list({1})}, {"Z", "a b"}});
    Value content = server.last("Building_Upgrade");
    std::string code = content["random_code"].text();
    // Only the numbers and texts are signed, in the byte order of their keys: Z comes before id,
    // random_code falls in among them, flag and list stay out, and the secret closes the text.
    EXPECT_EQ(codec::fromBase64(content["sign"].text()), "Z=a b&id=7&isNow=0&random_code=" + code + "&123456");
    EXPECT_TRUE(content["flag"].flag());
}

TEST(Request, EveryEndIsTold) {
    FakeServer server;
    std::string ends;
    auto send = [&](bool handled, std::string_view message = "Building_Build") {
        ends.clear();
        Request::Callbacks callbacks{.success = [&](const Value&) { ends += "success "; },
            .screen = [&](const Value&) { ends += "screen "; },
            .error = [&](int status) { ends += std::to_string(status) + " "; },
            .finished = [&] { ends += "finished"; },
            .isLogin = message == "User_Login"};
        // Without a failure callback a refusal goes to hooks.refused instead.
        if (handled) callbacks.failure = [&](const Value& reply) { ends += reply["feedback"].text() + " "; };
        Request::send(message, {}, callbacks);
        return ends;
    };
    int refused = 0;
    Request::hooks.refused = [&](int code, const Value&) { refused = code; };

    EXPECT_EQ(send(true), "success screen finished");
    server.replies["Building_Build"] = {{"feedback", -2005}};
    EXPECT_EQ(send(true), "-2005 finished");
    EXPECT_EQ(refused, 0);
    EXPECT_EQ(send(false), "finished");
    EXPECT_EQ(refused, -2005);
    // This code goes to the hook even when a failure callback is there; only a request marked
    // isLogin gets it back itself, as the next send shows.
    server.replies["Building_Build"] = {{"feedback", -1005}};
    EXPECT_EQ(send(true), "finished");
    EXPECT_EQ(refused, -1005);
    server.replies["User_Login"] = {{"feedback", -1005}};
    EXPECT_EQ(send(true, "User_Login"), "-1005 finished");
    server.status = 500;
    EXPECT_EQ(send(true), "500 finished");
    Request::socketConnectedState = false;
    EXPECT_EQ(send(true), "finished");
}

TEST(Request, WhatAScreenAsksOnALostLineIsAskedAgain) {
    FakeServer server;
    int answers = 0;
    auto ask = [&] {
        Request::Asking asking;
        Request::send("Mail_Get_List", {}, {.success = [&](const Value&) { ++answers; }});
        Request::sendService("getAllServers", {});
    };
    server.status = 0;
    ask();  // the channel hasn't noticed yet
    Request::socketConnectedState = false;
    ask();
    server.status = 200;
    Request::socketConnectedState = true;
    Request::send("User_Login", {}, {.isLogin = true});
    EXPECT_EQ(answers, 2);
    // Each of the two asks sends it once while the status is 0 and once more after the login: 2 *
    // 2 = 4.
    EXPECT_EQ(std::ranges::count(server.sent, "getAllServers", &FakeServer::Sent::message), 4) << "twice each";
}

TEST(Request, AnswersComeInTheOrderOfTheRequestsAndNotAfterARestart) {
    auto before = Request::transport;
    std::string seen;
    int ended = 0;
    std::deque<Request::Answer> underway;
    Request::transport = [&](const std::string& url, const std::string&, Request::Answer answer) {
        seen += ">" + url.substr(url.rfind("method=") + 7);
        underway.push_back(std::move(answer));
    };
    auto send = [&](const std::string& message) {
        Request::send(message, {},
            {.success = [&, message](const Value&) { seen += " " + message + " "; },
                .error = [&, message](int) { seen += " no " + message + " "; },
                .finished = [&] { ++ended; },
                .needsChannel = false});
    };
    auto answer = [&](int status) {
        // Taken off before it is called, since hearing the answer to A sends B, which joins the
        // same deque.
        auto heard = std::move(underway.front());
        underway.pop_front();
        heard(status, R"({"content": {"feedback": 1000}})");
    };
    for (const char* message : {"A", "B", "C", "D"}) send(message);
    // One request travels at a time: B leaves only when A is answered, and once B is lost C and D
    // fail without having left.
    answer(200);
    answer(0);
    EXPECT_EQ(seen, ">A A >B no B  no C  no D ") << "who waits behind a lost one is told so at once";
    seen.clear();
    send("E"), send("F");
    // E is under way and F waits. Both are told that they finished, 4 + 2 = 6, but neither a
    // success nor an error.
    Request::forgetAll();
    EXPECT_EQ(ended, 6) << "whoever waits for the end of one waits for ever";
    send("G");
    // The first is E's late answer, which is no longer heard; the second is G's.
    answer(200), answer(200);
    EXPECT_EQ(seen, ">E>G G ");
    Request::transport = before;
}
