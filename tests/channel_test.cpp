/*
 * Checks the framing of the game's socket messages and the life of the channel that carries them.
 * push builds what a server would send; FrameReader is fed with it directly, while the Channel
 * tests let a Peer on this machine talk to the client and watch through the hooks what comes of
 * it. socketConnect starts the traffic, and client.waitFor keeps the client going until the
 * expected calls have come.
 */
#include "link/channel.h"

#include "engine/codec.h"
#include "engine/timer.h"
#include "link/frames.h"
#include "link/request.h"
#include "link/settings.h"
#include "tests/client.h"
#include "tests/peer.h"

#include <gtest/gtest.h>

// A pushed frame is a length, then command, feedback and the url-encoded body with a length of its
// own.
static std::string push(int command, int feedback, std::string_view json) {
    ByteWriter rest, frame;
    rest.writeInt(command).writeInt(feedback).writeStringInt(codec::urlEncode(json));
    return frame.writeStringInt(rest.bytes).bytes;
}

TEST(Frames, AreWrittenByteByByte) {
    // 33 bytes follow the first length (0x21): 4 for command 10001 (0x2711), 4 for the body's
    // length and its 25 characters (0x19). The 12 is given because the text holds zero bytes.
    EXPECT_EQ(writeFrame(10001, {{"uid", "7"}}),
        std::string("\0\0\0\x21\0\0\x27\x11\0\0\0\x19", 12) + "%7B%22uid%22%3A%227%22%7D");
}

TEST(Frames, ComeInPiecesOrSeveralAtOnce) {
    std::string bytes =
        push(1, 1000, R"({"a":1})") + push(2, -5, "") + push(3, 1000, "{broken") + push(4, 1000, R"({"a":"ü 4"})");
    for (size_t piece : {size_t{1}, size_t{7}, bytes.size()}) {
        FrameReader reader;
        std::string seen;
        for (size_t i = 0; i < bytes.size(); i += piece)
            EXPECT_TRUE(reader.read(bytes.substr(i, piece), [&](const Frame& frame) {
                seen += fmt::format("{}:{}:{} ", frame.command, frame.feedback, frame.body["a"].text());
            }));
        // The third frame's broken JSON is dropped without stopping the reader, so the fourth
        // still arrives.
        EXPECT_EQ(seen, "1:1000:1 2:-5: 4:1000:ü 4 ");
    }
    FrameReader reader;
    int taken = 0;  // each once, whatever becomes of it
    for (int i = 1; i <= 2; ++i)
        reader.read(push(i, 1000, ""), [&](const Frame& frame) {
            taken += frame.command;
            throw std::runtime_error("a push that fails");
        });
    // Both frames were taken, 1 + 2, though the callback threw each time.
    EXPECT_EQ(taken, 3);
    EXPECT_FALSE(reader.read(std::string("\x7f\xff\xff\xff\0", 5), [](const Frame&) {}));
    EXPECT_FALSE(reader.read(std::string("\xff\xff\xff\xff\0", 5), [](const Frame&) {}));
}

TEST(Channel, BindsTakesPushesAndComesBack) {
    Client client;
    std::atomic<int> connections = 0;
    std::string seen;
    Request::hooks.playerId = [] { return "7"; };
    Request::channelHooks.push = [&](int command, const Value& body) {
        seen += fmt::format("{}{} ", command, body["x"].text());
    };
    Request::channelHooks.lost = [&] { seen += "lost "; };
    Request::channelHooks.relogin = [&] { seen += "relogin "; };
    {
        const std::string bind = writeFrame(10001, {{"uid", "7"}});
        Peer server(
            [&](Peer& peer, const std::string&) {
                EXPECT_EQ(peer.read(bind.size()), bind);
                ++connections;
                peer.send(push(10002, 1000, connections == 2 ? R"({"relogin":1})" : "{}"));
                peer.send(push(18004, 1000, R"({"x":"!"})") + "\0\0");  // and half a frame before the end
                if (connections == 2) peer.hang();
            },
            false);
        config::settings.SOCKET_HOST = "127.0.0.1";
        config::settings.SOCKET_PORT = server.port;
        Request::socketConnect();
        client.waitFor([&] { return seen.find("relogin 18004") != seen.npos; });
        // The first connection ends after its push, the second binds with relogin set and stays
        // open, so there is no further loss.
        EXPECT_EQ(seen, "18004! lost relogin 18004! ");
        EXPECT_TRUE(Request::socketSend({{"content", "hi"}}, 11003));
    }
    Request::socketClose();
    EXPECT_FALSE(Request::socketSend({{"content", "hi"}}, 11003));
}

TEST(Channel, AsksAServerThatTurnsItAwayOnceASecond) {
    Client client;
    std::atomic<int> connections = 0;
    {
        Peer server([&](Peer&, const std::string&) { ++connections; }, false);
        config::settings.SOCKET_HOST = "127.0.0.1";
        config::settings.SOCKET_PORT = server.port;
        Request::socketConnect();
        const double begin = runTime();
        client.waitFor([&] { return connections >= 4; });
        // Four connections have three pauses of a second between them; 2.9 leaves some slack.
        EXPECT_GT(runTime() - begin, 2.9);
    }
    Request::socketClose();
}
