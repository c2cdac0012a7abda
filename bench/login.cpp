#include "bench/bench.h"
#include "link/request.h"
#include "model/user.h"
#include "server/server.h"

// The login record of a player in mid-game with a long memory: 1 MB read and stored, to parsing it alone.
static double storing() {
    GameServer server;
    auto transport = std::exchange(Request::transport, [](auto&&...) {});
    Value reply = server.answer("User_Login", {}, "1000001")["content"], player = reply["player"];
    std::vector<Value> lines;
    for (int i = 0; i < 5000; ++i)
        lines.push_back({{"fromId", i}, {"fromName", "Lord Ada of the Long Hill"}, {"type", 0},
            {"content", "Who helps me against the wolves at 120, 455? I bring bread, ale and a story."},
            {"serverId", 1}, {"fromVipLevel", i % 10}});
    std::string json = reply.with("player", player.with("worldChat", Value::list(lines))).json();
    log("{} bytes", json.size());
    double result = ratio([&] { proxy::userProxy.setData(Value::parse(json)); }, [&] { Value::parse(json); });
    resetState();
    Request::transport = transport;
    return result;
}

static Measure login("a login record stored, to parsed", 3, storing);
