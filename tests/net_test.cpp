/*
 * Plays the HTTP client, the sockets and the codecs against known input; for the first two a Peer
 * in the same process sends exactly the bytes a test hands it. Each network test starts something
 * and then polls, through poll, ask or waitWhile, until the awaited change shows. Peer handlers
 * run on the peer's own thread, so what they share with a test is written before the traffic that
 * lets the other side go on.
 */
#include "engine/codec.h"
#include "engine/http.h"
#include "engine/socket.h"
#include "tests/peer.h"

#include <gtest/gtest.h>

#include <chrono>

// After 60 seconds this records a failure but still returns, so callers must cope with a result
// that never came. The condition is asked once more after the loop and has to bear that.
static void poll(const std::function<bool()>& until, const std::function<void()>& frame = pollHttp) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!until() && std::chrono::steady_clock::now() < end) {
        frame();
        usleep(500);
    }
    EXPECT_TRUE(until()) << "waited in vain";
}

static HttpReply ask(HttpRequest request) {
    std::optional<HttpReply> reply;
    fetch(nullptr, std::move(request), [&](const HttpReply& came) { reply = came; });
    EXPECT_FALSE(reply) << "called from within fetch";
    poll([&] { return reply.has_value(); });
    return reply.value_or(HttpReply{});
}

// Extra headers must each bring their own line end, since the one after them is the blank line
// that closes the head. The length counts bytes as sent: "gone" promises 4, a zipped body its
// zipped size.
static std::string answer(const std::string& body, const std::string& headers = {}, const char* status = "200 OK") {
    return fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\n{}\r\n{}", status, body.size(), headers, body);
}

TEST(Http, WhatComesBack) {
    const std::string text = "{\"feedback\":1000}", zipped = codec::deflate(text, true);
    // These 8,388,608 equal characters pack into far less than the limit of 1,048,576 bytes used
    // below, so only a limit on unpacked bytes can stop them.
    const std::string bomb = codec::deflate(std::string(8 << 20, '0'), true);
    const std::string GZIP = "content-encoding:gzip\r\n", DEFLATE = "Content-Encoding: deflate\r\n";
    std::string broken = zipped;
    broken[12] ^= 0x55;
    struct Case {
        std::string name, wire;
        int status;
        std::string body;
    };
    // Status 0 stands for no usable answer, while a 404 is an answer like any other. The damaged
    // gzip cases carry a Content-Length that fits them, so only the unpacking can notice; cutting
    // 9 bytes takes the eight-byte trailer and the last byte of packed data.
    const std::vector<Case> cases = {
        {"plain", answer(text), 200, text},
        {"refused page", answer("gone", "", "404 Not Found"), 404, "gone"},
        {"no length", "HTTP/1.0 200 OK\r\n\r\n" + text, 200, text},
        {"gzip", answer(zipped, GZIP), 200, text},
        {"deflate", answer(codec::deflate(text, false), DEFLATE), 200, text},
        {"gzip in two parts", answer(zipped + zipped, GZIP), 200, text + text},
        {"empty gzip", answer("", GZIP), 200, ""},
        {"broken gzip", answer(broken, GZIP), 0, ""},
        {"cut gzip", answer(zipped.substr(0, zipped.size() - 9), GZIP), 0, ""},
        {"not gzip at all", answer(text, GZIP), 0, ""},
        {"gzip bomb", answer(bomb, GZIP), 0, ""},
        {"less than promised", "HTTP/1.1 200 OK\r\nContent-Length: 900\r\n\r\n" + text, 0, ""},
        {"absurd length", "HTTP/1.1 200 OK\r\nContent-Length: 9000000000000000000\r\n\r\n" + text, 0, ""},
        {"more than promised", "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\ngoodbad", 200, "good"},
        {"closed at once", "", 0, ""},
        {"closed half-way", "HTTP/1.1 200 OK\r\nCont", 0, ""},
        {"not HTTP", "SSH-2.0-x\r\n", 0, ""},
        {"to a file", answer("", "Location: file:///etc/hostname\r\n", "302 Found"), 0, ""},
        {"to FTP", answer("", "Location: ftp://127.0.0.1/x\r\n", "302 Found"), 0, ""},
        {"round in circles", answer("", "Location: /\r\n", "302 Found"), 0, ""},
    };
    // Set before each ask and read by the peer's thread once a request is in, so one peer serves
    // the cases in turn. A redirect to / meets the same case again.
    const Case* now = nullptr;
    Peer peer([&](Peer& peer, const std::string&) { peer.send(now->wire); });
    for (auto& each : cases) {
        now = &each;
        HttpReply reply = ask({.url = peer.url(), .limit = 1 << 20});
        EXPECT_EQ(reply.status, each.status) << each.name << ": " << reply.error;
        EXPECT_EQ(reply.body, each.body) << each.name;
        EXPECT_EQ(reply.error.empty(), each.status != 0) << each.name;
    }
}

TEST(Http, EndlessAndSilentServersAreGivenUp) {
    Peer endless([](Peer& peer, const std::string& request) {
        peer.send("HTTP/1.1 200 OK\r\n");
        std::string more(request.starts_with("GET /headers") ? "X: y\r\n" : "0123456789");
        // Without this blank line the "X: y" lines go on as part of the head, and no body ever
        // begins.
        if (!request.starts_with("GET /headers")) peer.send("\r\n");
        while (peer.send(more)) {
        }
    });
    EXPECT_EQ(ask({.url = endless.url(), .limit = 100'000}).error, "the answer is too long");
    EXPECT_EQ(ask({.url = endless.url("/headers")}).status, 0);

    Peer silent([](Peer& peer, const std::string&) { peer.hang(); });
    EXPECT_EQ(ask({.url = silent.url(), .seconds = 0.1}).status, 0);
}

TEST(Http, AddressesThatLeadNowhere) {
    // The temporary Peer is gone at the end of this statement, which leaves a port number where it
    // no longer listens.
    int port = Peer([](Peer&, const std::string&) {}).port;
    for (std::string url : {"http://127.0.0.1:" + std::to_string(port), std::string("file:///etc/hostname"),
             std::string("no address"), std::string()}) {
        HttpReply reply = ask({.url = url});
        EXPECT_EQ(reply.status, 0) << url;
        EXPECT_NE(reply.error, "") << url;
    }
}

TEST(Http, SendsWhatItIsGiven) {
    std::string seen;
    Peer peer([&](Peer& peer, const std::string& request) {
        // The redirect brings a second request, which replaces the first here. A 307 keeps method
        // and body, so the POST and its bytes are looked for in the request to /new.
        seen = request;
        // Redirects within http are followed, and only the last answer's headers count.
        peer.send(
            request.find(" /old ") != request.npos ? answer("moved", "Location: /new\r\n", "307 Moved") : answer("ok"));
    });
    // The length is given because the text holds a zero byte: 6 bytes before it, the zero itself,
    // 2 for é and 2 to close make 11.
    const std::string body("{\"a\":\"\0é\"}", 11);
    HttpReply reply = ask({.url = "http://localhost:" + std::to_string(peer.port) + "/old",
        .body = body,
        .headers = {"Content-Type: application/json", "Authorization: Bearer t"}});
    EXPECT_EQ(reply.body, "ok");
    EXPECT_TRUE(seen.starts_with("POST /new HTTP/1.1\r\n")) << seen;
    EXPECT_TRUE(seen.ends_with("\r\n\r\n" + body)) << seen;
    for (auto line :
        {"Content-Type: application/json\r\n", "Authorization: Bearer t\r\n", "Accept-Encoding: gzip,deflate\r\n"})
        EXPECT_NE(seen.find(line), seen.npos) << seen;
}

TEST(Http, LargeAnswersComeInTimeAtOnePollAFrame) {
    const std::string large(50 << 20, 'x'), wire = answer(large);
    Peer peer([&](Peer& peer, const std::string&) { peer.send(wire); });
    std::string error = "none came";
    fetch(nullptr, {.url = peer.url(), .limit = 64 << 20},
        [&](const HttpReply& reply) { error = reply.body == large ? "" : "damaged: " + reply.error; });
    // At 16.5 ms or more a round, 60 seconds allow some 3,600 rounds, so each pollHttp has to take
    // in about 14 KB on average to finish 52,428,800 bytes.
    poll([&] { return error != "none came"; },
        [] {
            pollHttp();
            usleep(16'000);
        });
    EXPECT_EQ(error, "");
}

TEST(Http, EndsWithItsOwner) {
    Peer peer([](Peer& peer, const std::string&) { peer.send(answer("ok")); });
    bool isHeard = false;
    auto owner = std::make_unique<Owner>();
    fetch(owner.get(), {.url = peer.url()}, [&](const HttpReply&) { isHeard = true; });
    // The owner goes before the first poll, so its callback must stay silent. That is checked only
    // after two later fetches are through, when a stray reply has had its chance.
    owner.reset();

    captureLog([](const std::string&) {});
    bool done = false;
    fetch(nullptr, {.url = peer.url()}, [&](const HttpReply&) {
        fetch(nullptr, {.url = peer.url()}, [&](const HttpReply&) { done = true; });  // in a reply, and after it threw
        // This must not get out of pollHttp, or it would end the test; the fetch begun just before
        // still has to finish.
        throw std::runtime_error("a fault of the screen");
    });
    poll([&] { return done; });
    captureLog(nullptr);
    EXPECT_FALSE(isHeard);
}

static Socket::State waitWhile(Socket& socket, Socket::State state, std::string& received) {
    poll([&] { return socket.state() != state; }, [&] { socket.poll(received); });
    return socket.state();
}

TEST(Socket, FramesSurviveBeingCutAnywhere) {
    const std::string large(3 << 20, 'm');
    const std::string frame = ByteWriter().writeInt(8).writeInt(10002).writeInt(1000).bytes;
    std::string seen;
    Peer peer(
        [&](Peer& peer, const std::string&) {
            for (char byte : frame) {
                peer.send({&byte, 1});
                usleep(1000);
            }
            usleep(50'000);  // meanwhile the client's buffer runs over
            // Takes exactly the 3,145,732 bytes the client writes. Closing with some unread would
            // send a reset, and the client would not see the orderly end that Closed stands for.
            seen = peer.read(4 + large.size());
            peer.send("bye");
        },
        false);
    Socket socket;
    std::string received;
    EXPECT_FALSE(socket.write("too early"));
    socket.connect("localhost", peer.port);  // which also has an IPv6 address, where nobody listens
    EXPECT_FALSE(socket.write("too early"));
    ASSERT_EQ(waitWhile(socket, Socket::State::Connecting, received), Socket::State::Open);
    EXPECT_TRUE(socket.write("abcd"));
    // Has to be accepted whole although the peer may not be reading yet; the polls that follow
    // send whatever is left.
    EXPECT_TRUE(socket.write(large));
    EXPECT_EQ(waitWhile(socket, Socket::State::Open, received), Socket::State::Closed);
    EXPECT_EQ(seen, "abcd" + large);
    ByteReader reader(received);
    EXPECT_EQ(reader.readInt(), 8);
    EXPECT_EQ(reader.readInt(), 10002);
    EXPECT_EQ(reader.readInt(), 1000);
    EXPECT_EQ(reader.readStringAll(), "bye");
    EXPECT_FALSE(socket.write("too late"));
}

TEST(Socket, EndsAreToldApart) {
    std::string received;
    Socket socket;
    int port = 0;
    {
        Peer peer(
            [](Peer& peer, const std::string&) {
                // Waiting for a byte keeps the connection up until the test has seen it Open. The
                // reset itself goes out when the connection is closed after this handler.
                peer.read(1);
                peer.reset();
            },
            false);
        port = peer.port;
        socket.connect("127.0.0.1", port);
        ASSERT_EQ(waitWhile(socket, Socket::State::Connecting, received), Socket::State::Open);
        socket.write("x");
        EXPECT_EQ(waitWhile(socket, Socket::State::Open, received), Socket::State::Lost);
    }
    socket.connect("127.0.0.1", port);
    EXPECT_EQ(waitWhile(socket, Socket::State::Connecting, received), Socket::State::Refused);
    socket.connect("no such host", port);
    EXPECT_EQ(waitWhile(socket, Socket::State::Connecting, received), Socket::State::UnknownHost);
    socket.close();
    EXPECT_EQ(socket.poll(received), Socket::State::Idle);
}

TEST(Codec, TextForms) {
    const std::string all = [] {
        std::string bytes;
        for (int i = 0; i < 256; ++i) bytes += char(i);
        return bytes;
    }();
    for (size_t size : {0, 1, 2, 3, 4, 255, 256}) {
        std::string bytes = all.substr(0, size);
        EXPECT_EQ(codec::fromBase64(codec::base64(bytes)), bytes) << size;
        EXPECT_EQ(codec::urlDecode(codec::urlEncode(bytes)), bytes) << size;
    }
    EXPECT_EQ(codec::base64("uid=7") + codec::base64("\xff\xfe") + codec::base64("a"), "dWlkPTc=//4=YQ==");
    // Line breaks are skipped and missing padding is accepted. Refused below are a lone fifth
    // character, which holds only 6 bits, data after padding, a space, and a byte outside ASCII.
    EXPECT_EQ(codec::fromBase64("dWlk\r\nPTc"), "uid=7");
    for (auto broken : {"dWlkP", "dW=lk", "dW k", "dW\xC3"}) EXPECT_FALSE(codec::fromBase64(broken)) << broken;
    EXPECT_EQ(codec::urlEncode("{\"a\": \"é+\"}"), "%7B%22a%22%3A%20%22%C3%A9%2B%22%7D");
    EXPECT_EQ(codec::urlDecode("a+b%2Bc%4"), "a b+c%4");
    EXPECT_EQ(codec::urlDecode("%zz%"), "%zz%");
    EXPECT_EQ(codec::sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Codec, ReadingPastTheEndGivesNothing) {
    std::string bytes = ByteWriter().writeInt(-2).writeStringInt("hé").writeInt(1000).bytes;
    ByteReader reader(bytes);
    EXPECT_EQ(reader.readInt(), -2);
    EXPECT_EQ(reader.readStringInt(), "hé");
    EXPECT_FALSE(reader.broken);
    EXPECT_EQ(reader.readStringInt(), "");  // promises 1000 bytes
    EXPECT_TRUE(reader.broken);
    EXPECT_EQ(reader.readInt(), 0);
    // The two-byte length has its high byte first, so 0 and 2 take "ab" and leave the "c".
    EXPECT_EQ(ByteReader(std::string_view("\0\2abc", 5)).readStringUShort(), "ab");
    EXPECT_EQ(ByteReader("\xff\xff\xff\xff").readStringInt(), "");
}
