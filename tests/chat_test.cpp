// The chat bar, the rooms, conversations and what one does with a line.
#include "model/chat.h"

#include "chat/content.h"
#include "engine/button.h"
#include "engine/edit.h"
#include "engine/image.h"
#include "engine/notice.h"
#include "engine/tableview.h"
#include "link/channel.h"
#include "model/alliance.h"
#include "model/block.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/mail.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "server/alliance/alliance.h"
#include "server/world/land.h"
#include "tables/goods.h"
#include "tests/client.h"
#include "tests/fakeserver.h"
#include "tests/localserver.h"
#include "ui/doors/chat.h"
#include "ui/doors/mail.h"
#include "ui/doors/popups.h"

using namespace proxy;

TEST(ChatContent, NamesPlacesAndEmoji) {
    // Words as they are, places in <>, emoji in {}.
    struct Case {
        const char *written, *read;
        int kingdom, x, y;
    };
    // A number in a place has at most three digits, so 12:1300 gives 12:130 and leaves a 0. Where
    // digits run on, the match gives one back: 12:34:56 becomes 12:3 and 4:56. The last place
    // found is the one that counts, and a kingdom is taken just from digits after "#:".
    const Case cases[] = {{"at 512:300 now", "at< 512:300 >now", 0, 512, 300},
        {"#:1001 100:200 Hi", "1001< 100:200 >Hi", 1001, 100, 200}, {"12:1300", "<12:130>0", 0, 12, 130},
        {"#:1001 512:300 At 20:30", "1001< 512:300 >At< 20:30>", 1001, 512, 300},
        {"1300:1400", "1<300:140>0", 0, 300, 140}, {"1:2 and 3:4", "<1:2 >and< 3:4>", 0, 3, 4},
        {"12:34:56", "<12:3><4:56>", 0, 4, 56}, {"12:34: yes", "<12:34>: yes", 0, 12, 34},
        {"#001Hi#002", "{emoji/emoji001.png}Hi{emoji/emoji002.png}", 0, -1, -1},
        {"#0011 #999 #00", "{emoji/emoji001.png}1 #999 #00", 0, -1, -1}, {":1 a: 1:", ":1 a: 1:", 0, -1, -1},
        {"#:../x 1:2", "#:../x< 1:2>", 0, 1, 2}};
    for (auto& each : cases) {
        Content content(each.written);
        std::string read;
        for (auto& [kind, text] : content.pieces)
            read += kind == Piece::Words ? text : kind == Piece::Place ? "<" + text + ">" : "{" + text + "}";
        EXPECT_EQ(read, each.read);
        // A text without a place compares as 0 -1:-1, which is what such cases list.
        auto place = content.place.value_or(MapPlace{0, -1, -1});
        EXPECT_EQ(fmt::format("{} {}:{}", place.kingdom, place.x, place.y),
            fmt::format("{} {}:{}", each.kingdom, each.x, each.y))
            << each.written;
    }
}

TEST(ChatContent, TakesOnlyWholeShares) {
    // The doubled braces are for fmt and come out single. The name is the number of a text, which
    // words() looks up.
    const std::string hero = fmt::format(R"(newheroShare|{{"code":70007,"name":{}}})", 102161);
    EXPECT_EQ(readShare(hero)->words(), text(122697, text(102161)));
    EXPECT_EQ(readShare(R"(Look: luckyShare|[{"value":"a|Gold_5","pos":1}])"), std::nullopt) << "that is no JSON";
    EXPECT_EQ(readShare(R"(luckyShare|[{"value":"a|Gold_5","pos":1}])")->words(), text(109305));
    EXPECT_EQ(readShare(R"(scoutShare|[3,12,{"name":"Bo"},5])")->name, "Bo");
    // Prefix, JSON and the shape of the values must hold together: an empty list, a negative code
    // or a name that isn't inside an object gives no share, and the line is then shown as plain
    // words.
    for (auto* amiss : {"equipSend|", "equipSend|{}", R"(equipSend|{"code":-1})", "luckyShare|[]", "luckyShare|[7]",
             "luckyShare|[{},{},{},{},{},{},{},{},{},{}]", R"(scoutShare|[3,12,"Bo",4])", "newheroShare|[]",
             "treasureShare|[\"x\"]", "Hello"})
        EXPECT_FALSE(readShare(amiss)) << amiss;
}

namespace {
// Runs the real screens against a LocalServer. Lines come in two ways: hear() hands one straight
// to the dispatch, while those sent from a screen go over the channel and need until() or read()
// to arrive.
class Chat : public testing::Test {
protected:
    // The order matters: the push hook stands before the socket opens, so that early pushes find
    // it, and the user's data are there before the channel is opened under his uid. The wait at
    // the end keeps a test from sending before the channel is bound.
    Chat() {
        connectState();
        systemProxy.start();
        server.start();
        server.leadClient();
        Request::channelHooks.push = dispatchPush;
        userProxy.setData(server.ask("User_Login"));
        Request::socketConnect();
        until([this] { return isBound(); });
        global.followsKingdom = true;
    }
    // The body runs before the members are destroyed, so the socket closes while server and client
    // still live.
    ~Chat() override { Request::socketClose(); }

    // Pushes a probe to the player and looks whether it stayed in the queue, which it does as long
    // as no channel takes it. The exchange also empties the queue, so that failed probes don't
    // pile up.
    bool isBound() {
        server.push(UserProxy::uid, 1, {});
        return std::exchange(server.pushes, {}).empty();
    }
    // The server is polled before each look at the condition, as the answer waited for may still
    // have to be handed out.
    void until(const std::function<bool()>& holds) {
        client.waitFor([&] { return server.poll(), holds(); });
    }
    bool read(std::string_view text) {  // it comes to stand on the screen
        until([&] { return client.sees(text); });
        // Looks once more after the wait, so that the result is what stands on the screen now.
        return client.sees(text);
    }
    static Value line(std::string_view words, int type = 1, int from = 77) {
        return {{"type", type}, {"fromId", from}, {"fromName", "Bo"}, {"image", 10003}, {"content", words},
            {"time", wallTime()}};
    }
    static void hear(int command, const Value& line) { dispatchPush(command, line); }
    template <class T = Node>
    T& at(std::string_view name) {
        return director().running()->find<T>(name);
    }
    // The cast isn't checked: it holds just on screens whose "list" node has a TableView as its
    // first child.
    TableView& list() { return static_cast<TableView&>(*at("list").children().front()); }
    bool runs(const char* screen) { return director().running()->name() == screen; }

    LocalServer server;
    Client client;
};

// A scene with nothing but the footer, raised to y 100, so that taps and drags at y 120 fall on
// the bar. It has no name, which is why runs("") tells that it is still in front.
struct Bar : SceneBase {
    Bar() {
        auto bar = cls::SceneFooterNode.make();
        bar->setPosition(0, 100);
        add(std::move(bar));
    }
    void onKeyBack() override {}
};
}  // namespace

TEST_F(Chat, TheBarShowsTheNewestLineAndLeadsToItsRoom) {
    client.show<Bar>();
    hear(11004, line("Hello, kingdom!"));
    hear(11006, line("Hello, friends!", 2));
    client.wait();
    EXPECT_TRUE(client.sees("Hello, kingdom!"));

    const Vec2 from{300, 120};
    // The limit lies between the two drags: 100 is still no swipe, 101 is one.
    robot::drag(from, from + Vec2{100, 0});
    client.wait();
    EXPECT_TRUE(client.sees("Hello, kingdom!")) << "that was no swipe yet";
    robot::drag(from, from + Vec2{101, 0});
    client.wait();
    EXPECT_TRUE(client.sees("Hello, friends!"));
    EXPECT_TRUE(runs("")) << "a swipe opens nothing";

    // The swipe has changed the bar's room, so the tap opens the alliance's room and not the
    // kingdom's.
    robot::tap(from);
    client.wait(0.1);
    EXPECT_TRUE(runs("SceneChatRoomAlliance"));
    client.tap("btn_kingdom");
    client.wait(0.1);
    EXPECT_TRUE(runs("SceneChatRoomKingdom"));
    client.tap("btn_back");
    client.wait(0.1);
    EXPECT_TRUE(client.sees("Hello, kingdom!")) << "the bar follows the room that was last chosen";
}

TEST_F(Chat, TheBarTellsWhatIsShared) {
    client.show<Bar>();
    const std::string scout = R"(scoutShare|[3,12,{"name":"Otto"},3])", hero = R"(newheroShare|{"name":102161})";
    // What is shown depends on the room. The kingdom gets a general sentence for a scout report
    // and the first 20 characters of a raw hero share. The alliance reads the name in the one and
    // up to 40 characters of the sentence in the other.
    const struct {
        int command;
        std::string shared, shown;
    } cases[] = {{11004, scout, text(122270)}, {11006, scout, text(122079, "Otto")}, {11004, hero, hero.substr(0, 20)},
        {11006, hero, text(122697, text(102161)).substr(0, 40)}};
    for (auto& [command, shared, shown] : cases) {
        // The bar has to follow the room that the command speaks to, or the line would be taken in
        // but not shown.
        global.followsKingdom = command == 11004;
        hear(command, line(shared));
        client.wait();
        EXPECT_TRUE(client.sees(shown)) << shown;
    }
    global.followsKingdom = false;
    hear(11006, line(R"(scoutShare|[3,12,{"name":")" + std::string(80, 'O') + R"("},3])"));
    client.wait();
    EXPECT_LE(at("txt_chat").size().width, at("line").size().width) << "it ends before the lamps";
    userProxy.updateUnionData({{"guildId", 0}});
    stateChanged();
    client.wait();
    EXPECT_TRUE(client.sees(text(105310))) << "nothing of an alliance that he has left";
    // The group is put into the room directly, without a push, so the bar learns of it through
    // stateChanged().
    chatRoomProxy.guild.setData(1, {{.fromName = "Maud", .content = "Welcome!"}});
    stateChanged();
    client.wait();
    EXPECT_TRUE(client.sees("Welcome!")) << "the new one has spoken before he came";
    // The room is emptied first, so that a notice with an empty line leaves nothing to show and
    // the bar falls back to its standing text.
    chatRoomProxy.world.setData({}, {});
    global.followsKingdom = true;
    fire(notice::CHAT_ROOM_KINGDOM, {{"chat", line("")}});
    EXPECT_TRUE(client.sees(text(105310)));
}

TEST_F(Chat, ALineGoesOutAndComesBack) {
    cls::SceneChatRoomKingdom.push();
    client.wait(0.1);
    client.tap("btn_send");
    EXPECT_FALSE(at<Button>("btn_send").bright()) << "there is nothing to send";
    client.type("edit", "Good morning!");
    EXPECT_TRUE(at<Button>("btn_send").bright());
    client.tap("btn_send");
    EXPECT_EQ(at<Edit>("edit").text(), "");
    EXPECT_TRUE(read("Good morning!"));
    // Sends the heartbeat by hand, so that the test needn't wait for the next one: the local
    // server lets its lords answer on it.
    Request::socketSend({{"uid", UserProxy::uid}}, 10005);
    EXPECT_TRUE(read("I am with you, Aldwin.")) << "the lords answer when the channel's heart beats";

    auto& members = server::allianceOf(UserProxy::uid)->members;
    // Leaves the player and one ally in the alliance, so that the answer can come from nobody but
    // Hugh.
    std::erase_if(members, [](auto& each) { return each.first != UserProxy::uid && each.first != "1000209"; });
    client.tap("btn_alliance");
    client.wait(0.1);
    client.type("edit", "Hello, friends!");
    client.tap("btn_send");
    EXPECT_TRUE(read("Hello, friends!"));
    Request::socketSend({{"uid", UserProxy::uid}}, 10005);
    EXPECT_TRUE(read("Hugh")) << "so does any ally";

    // With the channel closed the send fails, and the field is cleared just after a send that went
    // out.
    Request::socketClose();
    client.type("edit", "Is anybody there?");
    client.tap("btn_send");
    EXPECT_EQ(at<Edit>("edit").text(), "Is anybody there?") << "what can't go out isn't lost";
}

TEST_F(Chat, OlderLinesComeAboveThoseInView) {
    cls::SceneChatRoomKingdom.push();
    client.wait(0.1);
    // A list shorter than its view couldn't be scrolled, and the pull below needs its upper end.
    EXPECT_TRUE(list().innerSize().height >= list().size().height) << "the room is full from the start";
    const int count = list().count();
    list().scrollTo(0);
    client.wait();
    // One of the texts now on the screen serves as a mark. If it is still seen after the older
    // lines are in, they were put above it and the view was moved along with them.
    const auto texts = robot::texts();
    // A pull past the upper end asks for the next older group.
    robot::drag({320, 640}, {320, 300});
    client.wait(1);
    EXPECT_GT(list().count(), count);
    EXPECT_TRUE(client.sees(texts[texts.size() / 2])) << "the view stays";

    const int before = list().count();
    ChatRoom& room = chatRoomProxy.world;
    // Adds a line to the newest group behind the screen's back, as no notice is fired for it. The
    // new login makes the screen look again, and the count rises by exactly one, so the lines it
    // had aren't doubled.
    room.getGroup(room.newestGroup, [&](int64_t group, ChatLines lines) {
        // The leading :: is needed, as the fixture's own read() hides the template.
        lines.push_back(::read<ChatLine>(line("Said while the line was lost")));
        room.setData(group, lines);
    });
    fire(notice::LOGGED_IN_AGAIN);
    client.wait();
    EXPECT_EQ(list().count(), before + 1);
    EXPECT_TRUE(client.sees(texts[texts.size() / 2])) << "also through a new login";

    // Six more pulls bring in the groups that are left. The pull after them finds no older one and
    // shows the text for the beginning instead.
    for (int i = 0; i < 6; ++i) {
        list().scrollTo(0);
        robot::drag({320, 640}, {320, 300});
        client.wait(1);
    }
    list().scrollTo(0);
    robot::drag({320, 640}, {320, 300});
    EXPECT_TRUE(client.sees(text(105322))) << "at the first line";
}

TEST_F(Chat, ManyLinesTakeAFewCells) {
    cls::SceneChatRoomKingdom.push();
    client.wait(0.1);
    for (int i = 0; i < 120; ++i) hear(11004, line(fmt::format("Line {}", i)));
    client.wait(0.5);
    EXPECT_TRUE(client.sees("Line 119")) << "it follows the newest";
    // Away from the lower end the list must not follow new lines, or it would pull the text from
    // under a reader.
    list().scrollTo(0.5f);
    client.wait();
    hear(11004, line("One more"));
    client.wait(0.5);
    EXPECT_FALSE(client.sees("One more")) << "a reader isn't torn away";
    // Over 120 lines stand in the list, yet fewer than 20 nodes: cells exist for the part near the
    // view and not for the whole room.
    EXPECT_LT(list().content().children().size(), 20u);
}

TEST_F(Chat, UnreadLinesAreMarked) {
    client.show<Bar>();
    // Nine unread lines get no button, twelve show their number, and above 99 it reads "99+".
    for (auto [count, shown] : {std::pair{9, ""}, {12, "12"}, {150, "99+"}}) {
        chatRoomProxy.world.unread = 0;
        // The lines come while the bar is in front. With the room open they would be read at once
        // and not counted.
        for (int i = 0; i < count; ++i) hear(11004, line(fmt::format("New {}", i)));
        cls::SceneChatRoomKingdom.push();
        client.wait(0.1);
        EXPECT_EQ(at("btn_unread").visible(), *shown != 0);
        EXPECT_EQ(chatRoomProxy.world.unread, 0);
        if (*shown) {
            EXPECT_TRUE(client.sees(text(108535, shown)));
            client.tap("btn_unread");
            client.wait(0.5);
            EXPECT_TRUE(client.sees(text(108534)));
            // With 12 the jump reaches the first unread line. With 150 it ends further down, and
            // "New 0" stays out of view.
            EXPECT_EQ(client.sees("New 0"), count == 12);
        }
        director().pop();
        client.wait(0.1);
    }
}

TEST_F(Chat, HornsArePaidWithAnItemOrGold) {
    cls::SceneChatRoomKingdom.push(true);
    client.wait(0.1);
    const int64_t horns = goodsProxy.getGoodsNum(goods::horn), gold = userProxy.stock(resource::gold);
    client.type("edit", "By horn!");
    client.tap("btn_send");
    EXPECT_TRUE(read("By horn!"));
    EXPECT_EQ(goodsProxy.getGoodsNum(goods::horn), horns - 1);

    // One horn went with the first line, so taking horns - 1 leaves none, and the next send has to
    // ask for gold.
    goodsProxy.removeGoods(goods::horn, horns - 1);
    client.type("edit", "For gold!");
    client.tap("btn_send");
    EXPECT_TRUE(client.sees(text(104109)));
    // The words stay in the field until the question is answered, so that a refusal doesn't lose
    // them.
    EXPECT_EQ(at<Edit>("edit").text(), "For gold!");
    client.tap("btn_ok");
    EXPECT_TRUE(read("For gold!"));
    EXPECT_EQ(userProxy.stock(resource::gold), gold - config::tempGoods[goods::horn].price);
    // Client and server each keep the gold, and both must have taken off the same price.
    EXPECT_EQ(server.player().gold, userProxy.stock(resource::gold));

    // One gold below the price: even after the consent nothing is sent, and the words stay.
    userProxy.setStock(resource::gold, config::tempGoods[goods::horn].price - 1);
    client.type("edit", "For nothing!");
    client.tap("btn_send");
    client.tap("btn_ok");
    client.wait(0.5);
    EXPECT_EQ(at<Edit>("edit").text(), "For nothing!");
}

TEST_F(Chat, TheBattleFieldHasRoomsOfItsOwn) {
    // While it lives, this server answers the requests in place of the local one.
    FakeServer field;
    field.replies["Get_BattleField_Chat"] = Value::parse(R"({"worldGroupId": 0, "guildGroupId": 0, "chat": {
        "worldChat": [{"type": 1, "content": "Hold the bridge!"}], "guildChat": [{"type": 2, "content": "Form up!"}]}})");
    // The field's own rooms need all of this before the bar is made: an open field, the player
    // standing in kingdom 9 where it lies, and the battlefield as the view in front.
    userProxy.setBattleField({{"status", 1}, {"fieldSid", 9}});
    global.toKingdomSid = 9;
    global.view = RootView::BattleField;
    client.show<Bar>();
    EXPECT_TRUE(client.sees("Hold the bridge!"));
    robot::drag({400, 120}, {200, 120});
    client.wait();
    EXPECT_TRUE(client.sees("Form up!"));
    EXPECT_EQ(field.sent.size(), 1u) << "both rooms come at once";

    robot::tap({300, 120});
    client.wait(0.1);
    EXPECT_TRUE(runs("SceneChatRoomAlliance"));
    EXPECT_TRUE(client.sees("Form up!"));
    client.type("edit", "Here I am");
    client.tap("btn_send");
    Value sent = field.last("Send_BattleField_Chat");
    // The three values are joined to compare them at once: the words, then 9 for the field's
    // kingdom, then 11005 for the protocol.
    EXPECT_EQ(sent["content"].text() + sent["toSid"].text() + sent["protocolId"].text(), "Here I am911005");
    EXPECT_EQ(at<Edit>("edit").text(), "");
    // Both lines are for an alliance room, but 11006 belongs to the one at home. The open screen
    // may take up just the field's.
    hear(11006, line("From home", 2));
    hear(18020, line("At the gate", 2));
    client.wait(0.5);
    EXPECT_TRUE(client.sees("At the gate"));
    EXPECT_FALSE(client.sees("From home"));

    client.tap("btn_back");
    cls::GoodsUseItem.show(goods::horn, 1);
    client.wait(0.3);
    client.tap("btn_use");
    client.wait(0.1);
    // The steps after this type and read on that screen, so the test ends here if another one is
    // in front.
    ASSERT_TRUE(runs("SceneChatRoomKingdom"));
    EXPECT_TRUE(client.sees("Hold the bridge!")) << "a horn from the bag sounds where he is";
    hear(18019, line("By horn!", ChatLine::horn));
    client.wait(0.5);
    EXPECT_TRUE(client.sees("By horn!"));

    client.tap("btn_back");
    client.show<Bar>();
    userProxy.guildId = 0;
    robot::tap({300, 120});
    client.wait(0.2);
    EXPECT_TRUE(client.sees(text(-2231)));
}

TEST_F(Chat, WhatOthersSendIsHarmless) {
    cls::SceneChatRoomKingdom.push();
    client.wait(0.1);
    const std::string endless(300'000, 'W');
    // Values far outside what a screen expects: 300,000 letters without a space, 5000 line breaks,
    // control characters, format marks, and numbers of pictures and types that don't exist. The
    // cell must stay within bounds and still find its pictures.
    for (const Value& hostile :
        {line(endless).with("fromName", endless).with("shortName", "\n\x07\n").with("image", -7),
            line(std::string(5000, '\n') + "!"),
            line("<b>{0}%s\u202E#:1 1:1</b>").with("userflag", "../../etc/x").with("special", 99).with("type", 42)}) {
        hear(11004, hostile);
        client.wait(0.5);
        Node* cell = list().cell(list().count() - 1);
        // The checks below go through this pointer, so a missing cell has to end the test.
        ASSERT_TRUE(cell);
        EXPECT_LT(cell->size().height, 3000);
        EXPECT_LT(cell->find("txt_name").size().width, 400);
        EXPECT_FALSE(cell->find<Image>("img_head").picture()->isStandIn());
        EXPECT_FALSE(cell->find<Image>("img_bubble").picture()->isStandIn());
    }
    // The sign that turns the writing direction stood between "%s" and "#" and is gone, while the
    // markup and the format marks are shown as written.
    EXPECT_TRUE(client.sees("<b>{0}%s#:1")) << "words are only words";
}

TEST_F(Chat, ALineIsTranslatedCopiedAndItsLordBlocked) {
    cls::SceneChatRoomKingdom.push();
    client.wait(0.1);
    const std::string foreign = "Wer kommt mit zur alten M\u00fchle?";
    hear(11004, line(foreign, 1, 1000311));
    client.wait(0.5);
    // Works on the newest line, so a test that wants another one has to let it be heard again
    // first. The tap opens the menu, which needs a moment before its button can be found.
    auto choose = [&](const char* action) {
        robot::tap(list().cell(list().count() - 1)->find("bubble"));
        client.wait(0.1);
        client.tap(action);
    };
    choose("btn_translate");
    EXPECT_TRUE(client.sees("Who's coming along to the old mill?"));
    EXPECT_TRUE(client.sees(text(4000222, "de")));
    choose("btn_origin");
    EXPECT_TRUE(client.sees(foreign));
    choose("btn_copy");
    EXPECT_EQ(clipboard(), foreign);
    // Leaves the menu open on purpose. The twelve lines then push its line out of the view, and
    // the menu has to go along.
    robot::tap(list().cell(list().count() - 1)->find("bubble"));
    for (int i = 0; i < 12; ++i) hear(11004, line(fmt::format("Cart {} is full", i), 1, 1000312));
    client.wait(0.5);
    EXPECT_FALSE(robot::find("btn_copy")) << "what can be done with a line goes out of sight with it";
    hear(11004, line(foreign, 1, 1000311));
    client.wait(0.5);
    robot::tap(list().cell(list().count() - 1)->find("bubble"));
    client.wait(0.1);
    // Going back closes the menu first and leaves the room open.
    director().back();
    client.wait(0.1);
    EXPECT_FALSE(robot::find("btn_copy"));
    EXPECT_TRUE(cls::SceneChatRoomKingdom.isRunning());

    choose("btn_block");
    client.tap("btn_ok");
    client.wait(0.1);
    EXPECT_FALSE(client.sees("Gisela"));
    EXPECT_FALSE(client.sees(foreign));
    // A blocked lord's line is dropped before it reaches the room, so neither the list grows nor
    // does the room's newest line change.
    const int count = list().count();
    hear(11004, line("Can you hear me?", 1, 1000311));
    EXPECT_EQ(list().count(), count);
    EXPECT_NE(chatRoomProxy.world.last()->fromId, "1000311") << "nor in the bar over the map";

    cls::SceneBlock.push();
    client.wait(0.1);
    EXPECT_TRUE(client.sees("(ELM)Gisela"));
    {
        // Catches the request in order to look at it. The local server doesn't hear of it, so the
        // lord stays blocked and the second tap below can do it in earnest.
        FakeServer other;
        client.tap("btn_unblock");
        EXPECT_EQ(other.last("Block_User")["blockUser"].json(), "1000311") << "a number";
    }
    client.tap("btn_unblock");
    client.wait(0.1);
    EXPECT_FALSE(client.sees("Gisela"));
    EXPECT_FALSE(blockProxy.isBlocked("1000311"));
}

TEST_F(Chat, AConversationLoadsPageByPage) {
    FakeServer peer;
    // Twelve lines with the same words, their times rising from the given one. The first is
    // therefore the oldest, and its time is what the next page is asked for with.
    auto page = [](int64_t time) {
        std::vector<Value> lines;
        for (int i = 0; i < 12; ++i) lines.push_back(line(fmt::format("Said {}", time), 2).with("time", time + i));
        return Value{{"toUid", 77}, {"chat", Value::list(lines)}};
    };
    auto pull = [this] {
        list().scrollTo(0);
        robot::drag({320, 640}, {320, 300});
        client.wait(1);
    };
    peer.replies["CS_GET_MOD_INFO"] = page(9'000'123);
    // The screen is opened with uid 0 and takes the partner from the reply: the next page is asked
    // for with toUid 77.
    cls::SceneChat.push(Value{{"uid", 0}});
    client.wait(0.1);
    EXPECT_TRUE(client.sees("Said 9000123"));

    // The failed pull must not move the mark for the next page, or its lines would be skipped.
    peer.status = 500;
    pull();
    peer.status = 200;
    peer.replies["Chat_Mail_Message"] = page(5'000'123);
    pull();
    EXPECT_EQ(peer.last("Chat_Mail_Message")["toUid"].num(), 77);
    EXPECT_EQ(peer.last("Chat_Mail_Message")["time"].num(), 9'000'123);
    EXPECT_EQ(list().count(), 26) << "a failed page is asked for again";

    // An empty page means that the beginning is reached. After it a further pull sends no request.
    peer.replies["Chat_Mail_Message"] = {{"chat", Value::list({})}};
    list().scrollTo(0);
    robot::drag({320, 640}, {320, 300});
    EXPECT_TRUE(client.sees(text(105322)));
    client.wait(1);
    const size_t sent = peer.sent.size();
    pull();
    EXPECT_EQ(peer.sent.size(), sent);

    // Both lines come over the same command. The one from 78 belongs to another conversation, so
    // the count rises from 26 by one.
    hear(11008, line("Between others", 2, 78));
    hear(11008, line("For you", 2));
    EXPECT_EQ(list().count(), 27);

    peer.replies["Chat_Mail_Message"] = page(9'500'123);
    fire(notice::LOGGED_IN_AGAIN);
    client.wait(0.1);
    EXPECT_TRUE(client.sees("Said 9500123")) << "what was said while the line was lost";
}

TEST_F(Chat, AConversationIsOneRowOfTheMailbox) {
    emailProxy.load();
    cls::SceneEmailNew.push();
    client.wait(0.1);
    // Opens the row of conversations, which is there even while it is empty.
    robot::tap(*robot::findLabelled(text(108940)));
    client.wait(0.3);
    EXPECT_TRUE(client.sees(text(109241))) << "nobody has written";
    EXPECT_FALSE(at<Button>("btn_read").enabled());
    cls::SceneChat.push(Value{{"uid", 1000207}, {"name", "Rowan"}});
    client.wait(0.3);
    client.type("edit", "Hello!");
    client.tap("btn_send");
    EXPECT_TRUE(read("Hello!"));
    for (int command : {10005, 10005}) Request::socketSend({}, command);  // the heart beats
    // The row belongs to the partner, though the player wrote first. It counts as read once the
    // answer has come, since the conversation is open.
    until([] { return emailProxy.getData({"mailMessage"})[0]->senderUid == "1000207"; });
    until([] { return emailProxy.getUnreadNum("mailMessage") == 0; });
    director().pop();
    client.wait(0.5);
    // The row shows the newest line, which is the answer that names Aldwin, and not his own
    // greeting.
    EXPECT_TRUE(client.sees("Aldwin"));
    EXPECT_FALSE(client.sees("Hello!"));

    // Also with one of whom only the castle on the map is known.
    const server::Lord stranger = server::strangersNear(server.player(), userProxy.x, userProxy.y, 40).front();
    cls::SceneChat.push(Value{{"uid", stranger.uid}, {"name", stranger.name}});
    client.wait(0.3);
    client.type("edit", "Good neighbour!");
    client.tap("btn_send");
    EXPECT_TRUE(read("Good neighbour!"));
    for (int command : {10005, 10005}) Request::socketSend({}, command);
    // The conversation spoken in last comes first, so the stranger now stands before Rowan.
    until([&] { return emailProxy.getData({"mailMessage"})[0]->senderUid == stranger.uid; });
    EXPECT_EQ(emailProxy.getData({"mailMessage"})[0]->senderUid, stranger.uid);

    std::string told;
    // Catches the message by which the refusal is told, as the line itself just doesn't appear.
    Request::hooks.toast = [&](int words) { told = text(words); };
    cls::SceneChat.push(Value{{"uid", "2000207"}, {"name", "Gerold"}});  // of another kingdom
    client.wait(0.3);
    client.type("edit", "Old friend!");
    client.tap("btn_send");
    until([&] { return !told.empty(); });
    EXPECT_FALSE(client.sees("Old friend!"));
}

TEST_F(Chat, LettersStandThereOnceTheyAreOut) {
    cls::SceneChatAlliance.push(true);
    client.wait(0.1);
    EXPECT_TRUE(client.sees(text(110142)));
    client.type("edit", std::string(300, 'x'));
    client.tap("btn_send");
    EXPECT_EQ(list().count(), 1);
    // Seeing 255 letters but not 256 proves that the letter of 300 was cut to exactly 255.
    EXPECT_TRUE(client.sees(std::string(255, 'x')));
    EXPECT_FALSE(client.sees(std::string(256, 'x')));
    director().pop();
    cls::SceneChatAlliance.push();
    client.wait(0.1);
    client.type("edit", "To all of you!");
    client.tap("btn_send");
    for (int i = 0; i < 2; ++i) Request::socketSend({}, Push::heartbeat);
    until([] {
        const auto letters = emailProxy.getData({"mailMessage"});
        // An empty list has to be ruled out before its first letter is looked at. The sender must
        // be an ally and not the player, whose own letter may stand first until the answer comes.
        return !letters.empty() && letters[0]->senderUid != UserProxy::uid &&
               unionMemberProxy.getMemberByUid(letters[0]->senderUid);
    });  // one of them answers
    Request::socketClose();
    client.type("edit", "Lost?");
    client.tap("btn_send");
    // The one line is "To all of you!". The letter that couldn't go out adds none.
    EXPECT_EQ(list().count(), 1);
}
