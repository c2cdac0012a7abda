/*
 * Drives the game from its start into the city or the world, by way of the resource update, the
 * server list and the login. Tests act as a player does: they wait until a button or a text is on
 * the screen and then tap. Failures are staged by a Peer that answers over HTTP or by a function
 * put in place of Request::transport, which hands on to the real one what it doesn't answer
 * itself. Such a function refers to the test's own variables, so the real one has to be put back
 * before the test ends.
 */
#include "engine/codec.h"
#include "engine/files.h"
#include "engine/store.h"
#include "link/channel.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/defense.h"
#include "model/user.h"
#include "start/game.h"
#include "start/serverlist.h"
#include "start/update.h"
#include "tests/client.h"
#include "tests/peer.h"
#include "ui/doors/lord.h"
#include "ui/doors/world.h"
#include "ui/outside.h"

#include <deque>
#include <filesystem>
#include <fstream>

class Start : public testing::Test {
protected:
    Start() {
        std::filesystem::remove_all(folder);
        files::setWritable(folder);
        config::settings.DEV_UID = "1000001";
    }
    // The client is a member and outlives this body, so it is still there while the socket closes.
    ~Start() override {
        Request::socketClose();
        std::filesystem::remove_all(folder);
    }
    // The process id keeps test processes that run side by side out of each other's files.
    const std::string folder = testing::TempDir() + "start" + std::to_string(getpid());
    Client client;
};

TEST_F(Start, LeadsIntoTheCityWithTheLocalServer) {
    const GameProcess game;
    client.waitFor([] { return robot::find("btn_enter") && robot::sees("Fernholt"); });
    client.tap("btn_enter");
    client.waitFor([] { return robot::find("btn_world"); });
    EXPECT_GT(proxy::userProxy.getLevel(), 5);
    EXPECT_EQ(store::num("last_serverId"), config::settings.ServerId);
    EXPECT_TRUE(Request::socketConnectedState);
}

// Content-Length counts the bytes of the body, so a cut text is still a whole answer to HTTP and
// has to be caught by its checksum.
static std::string ok(const std::string& body) {
    return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", body.size(), body);
}

TEST_F(Start, KeepsTheServersItKnowsWhenTheirListIsBroken) {
    // The list begins with a UTF-8 byte order mark, which must not spoil the parsing. The server
    // below refers to this variable, so assigning to it changes the next answer.
    std::string list =
        "\xEF\xBB\xBF"
        R"({"serverInfo":[{"id":6,"name":"Six","status":2},{"id":7,"name":"Seven","status":2,"ip":"127.0.0.1"}]})";
    Peer server([&](Peer& peer, const std::string&) { peer.send(ok(list)); });
    config::settings.Get_ServerList_Url = server.url();
    auto& scene = client.show<Scene>();
    scene.add<ServerListView>("a");
    client.waitFor([] { return robot::sees("Seven"); });
    list = "<html>";
    bool answered = false;
    // The second view asks anew and hears something that isn't JSON. It must still offer the
    // servers that the first one learnt.
    auto& again = scene.add<ServerListView>("b");
    again.onAnswer = [&] { answered = true; };
    client.waitFor([&] { return answered; });
    client.wait();
    client.tap("btn_server");
    EXPECT_TRUE(robot::find("btn_own"));
}

// The server's answers, one after the other, the first of them none; then the local one's own.
TEST_F(Start, ALoginThatFailsSaysWhyAndLeadsOn) {
    const GameProcess game;
    client.waitFor([] { return robot::find("btn_enter") && robot::sees("Fernholt"); });
    // The last two report success with 1000, but one has a number for a player and the other a
    // text for the buildings. Both must end like a network error instead of opening a broken city.
    std::deque<Value> answers = {{}, {{"feedback", -1005}, {"info", "Back at noon."}},
        {{"feedback", -1004}, {"downUrl", "the newer version"}}, {{"feedback", 1000}, {"player", 7}},
        {{"feedback", 1000}, {"player", {{"uid", "1"}, {"buildings", "?"}}}}};
    auto wire = Request::transport;
    Request::transport = [&](const std::string& url, const std::string& body, Request::Answer heard) {
        if (!url.ends_with("User_Login") || answers.empty()) return wire(url, body, heard);
        // The answer is taken out and leaves the queue before heard is called, so a login sent
        // from within heard finds the next one. An empty value goes out with status 0, as if
        // nobody had answered.
        Value content = std::exchange(answers.front(), {});
        answers.pop_front();
        heard(content ? 200 : 0, Value{{"content", content}}.json());
    };
    client.tap("btn_enter");
    // Five answers give five messages, and each btn_ok leads to the next attempt. The sixth finds
    // the queue empty and reaches the local server.
    for (const char* why : {"Network error, check your link", "Back at noon.", "the newer version",
             "Network error, check your link", "Network error, check your link"}) {
        client.waitFor([&] { return robot::sees(why) && robot::find("btn_ok"); });
        client.tap("btn_ok");
    }
    client.waitFor([] { return robot::find("btn_world"); });

    // A refusal can also meet a login from the open game. It leads back to the start screen, and
    // the old socket must not stay connected.
    answers = {{{"feedback", -1005}, {"info", "Back at nine."}}};
    Request::loginAgain();
    client.waitFor([] { return robot::sees("Back at nine.") && robot::find("btn_enter"); });
    EXPECT_FALSE(Request::socketConnectedState);
    Request::transport = wire;
}

// The checksums are taken from the contents given here, whatever a server sends later. The url has
// to end in a slash, as the names are simply appended.
static std::string manifest(
    const std::string& url, const std::string& version, const std::vector<std::pair<std::string, std::string>>& files) {
    std::vector<Value::Member> assets;
    for (auto& [path, content] : files) assets.emplace_back(path, Value{{"sha256", codec::sha256(content)}});
    return Value{{"version", version}, {"packageUrl", url}, {"remoteVersionUrl", url + "version"},
        {"remoteManifestUrl", url + "manifest"}, {"assets", Value::map(assets)}}
        .json();
}

TEST_F(Start, TakesOnlyWholeResourcesFromAnUpdate) {
    struct Case {
        std::string path, promised, sent, end;
    };
    // Just the first case may succeed. In the second the file breaks off at "whe" and misses its
    // checksum, the third path leads out of the folder, and the fourth has the ending of a program
    // library.
    for (auto& [path, promised, sent, end] :
        {Case{"config/new.txt", "wheat", "wheat", "done"}, Case{"config/new.txt", "wheat", "whe", "Updating Error!"},
            Case{"../new.txt", "wheat", "wheat", "Updating Error!"},
            Case{"config/new.so", "x", "x", "Updating Error!"}}) {
        std::string url;
        Peer server([&, &sent = sent, &path = path, &promised = promised](Peer& peer, const std::string& request) {
            // The longer path is tested first, since "GET /config" matches it as well. Every other
            // request gets the manifest of version 2, which is newer than the one written below.
            peer.send(ok(request.starts_with("GET /config/first") ? "first"
                         : request.starts_with("GET /config")
                             ? sent
                             : manifest(url, "2", {{"config/first.txt", "first"}, {path, promised}})));
        });
        url = server.url();
        // Without this the files of the first case, which succeeds, would still be there for the
        // later ones.
        files::remove("config");
        files::write("project.manifest", manifest(url, "1", {{"config/old.txt", "old"}}));
        std::string seen;
        ResourceUpdate update({.progress = [](const std::string&, int) {},
            .done = [&] { seen = "done"; },
            .failed = [&](const std::string& why) { seen = why; }});
        EXPECT_TRUE(update.start());
        client.waitFor([&] { return !seen.empty(); });
        EXPECT_EQ(seen, end) << path;
        EXPECT_EQ(files::read("config/new.txt").value_or(""), end == "done" ? "wheat" : "") << path;
        // The server has first.txt whole in every case. It still must not show up when the file
        // beside it fails.
        EXPECT_EQ(files::read("config/first.txt").value_or(""), end == "done" ? "first" : "") << "half an update";
    }
}

TEST_F(Start, GoesOnWithoutThePackageServerAndAfterAnUpdateThatWasCutOff) {
    // Nothing is expected to listen on port 1, so the connection fails at once.
    const std::string nowhere = "http://127.0.0.1:1/";
    files::write("project.manifest", manifest(nowhere, "1", {}));
    // The state of an update that broke off while its files were being moved: a.txt is in its
    // place, while b.txt, the flag and the new manifest still wait in the update folder.
    files::write("config/a.txt", "new");  // had already been moved
    files::write("update/config/b.txt", "new");
    files::write("update/flag/new.svg", "<svg/>");
    files::write("update/project.manifest",
        manifest(nowhere, "2", {{"config/a.txt", "new"}, {"config/b.txt", "new"}, {"flag/new.svg", "<svg/>"}}));
    // The picture is asked for as png though the file is an svg. It is found once the start has
    // moved it out of the update folder.
    EXPECT_FALSE(pictureExists("flag/new.png"));
    const GameProcess game;
    client.waitFor([] { return robot::sees("Network Error!"); });
    client.waitFor([] { return robot::find("btn_enter"); });
    EXPECT_EQ(files::read("config/a.txt"), "new");
    EXPECT_EQ(files::read("config/b.txt"), "new");
    EXPECT_TRUE(pictureExists("flag/new.png"));
    EXPECT_EQ(Value::parse(*files::read("project.manifest"))["version"].text(), "2");
}

TEST_F(Start, PlayersWithAnotherAccountChooseHowToLogIn) {
    // With this stored, the start offers the ways to log in first and holds back btn_enter and the
    // track until one is chosen.
    store::set("last_login_type", 1);
    const GameProcess game;
    client.waitFor([] { return robot::find("btn_google"); });
    EXPECT_FALSE(robot::find("btn_enter"));
    EXPECT_FALSE(robot::find("track"));
    client.tap("btn_google");
    client.waitFor([] { return robot::find("btn_enter"); });
    EXPECT_TRUE(robot::find("track"));
}

TEST_F(Start, ACityWhoseWallHasFallenIsMoved) {
    const GameProcess game;
    client.waitFor([] { return robot::find("btn_enter") && robot::sees("Fernholt"); });
    auto wire = Request::transport;
    Request::transport = [&](const std::string& url, const std::string& body, Request::Answer heard) {
        if (!url.ends_with("User_Login")) return wire(url, body, heard);
        // The real reply passes through with one value changed. It comes after the outer function
        // may have returned, so heard is captured by value.
        wire(url, body, [heard](int status, const std::string& reply) {
            const Value whole = Value::parse(reply), content = whole["content"];
            const Value player = content["player"].with("defenseValue", 0);
            // Values are rebuilt from the inside out, the player into the content and the content
            // into the whole, because with returns the changed value.
            heard(status, whole.with("content", content.with("player", player)).json());
        });
    };
    client.tap("btn_enter");
    client.waitFor([] { return robot::find("btn_ok"); });
    EXPECT_TRUE(robot::sees(text(102310)));
    EXPECT_FALSE(robot::find("btn_close")) << "which would lead nowhere";
    client.tap("btn_ok");
    client.waitFor([] { return cls::SceneWorld.isRunning(); });
    EXPECT_GT(proxy::defenseProxy.getDefenseValue(), 0);
    Request::transport = wire;
}

TEST_F(Start, APictureOfTheirOwnShowsOnceItIsUploaded) {
    const GameProcess game;
    client.waitFor([] { return robot::find("btn_enter") && robot::sees("Fernholt"); });
    client.tap("btn_enter");
    client.waitFor([] { return robot::find("btn_world"); });
    // A reference into the settings, which outlive this test; hence the clearing at its end.
    auto& chosen = config::settings.DEV_PICTURE;
    chosen = folder + "/me.png";
    // A picture of the screen serves as the file that the player picks.
    ASSERT_TRUE(takeShot(chosen));
    cls::PopupUpload.show();
    client.wait();
    client.tap("btn_pickPicture");
    client.waitFor([] { return !proxy::userProxy.head.empty(); });
    auto& head = director().running()->add<Image>();
    updateHead(head, 10001, proxy::userProxy.head);
    client.waitFor([&] { return head.picture()->name().starts_with("remote/"); });
    chosen.clear();
}
