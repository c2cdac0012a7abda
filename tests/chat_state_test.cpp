/*
 * Drives the chat model without a screen: a pushed line goes through dispatchPush into the shared
 * chatRoomProxy, and the tests read back what the rooms then hold, such as their newest line,
 * group number or unread count. Command 11004 reaches the world room, 11006 the guild's, 18019 and
 * 18020 the two of the battlefield. Requests for older groups are answered by the fixture's
 * FakeServer, so a status or reply has to be set before the call that needs it.
 */
#include "model/chat.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/text.h"
#include "tests/fakeserver.h"
#include "ui/say.h"

#include <gtest/gtest.h>

using namespace proxy;

struct ChatState : testing::Test {
    ChatState() { UserProxy::uid = "1007"; }
    static void say(int command, const Value& line) { dispatchPush(command, line); }
    // Takes seconds and sends milliseconds, so 20 becomes a time of 20000.
    static Value line(int type, const char* content, int64_t seconds = 0) {
        return {{"type", type}, {"fromId", "77"}, {"fromName", "Bo"}, {"image", 3}, {"content", content},
            {"time", seconds * 1000}};
    }

    FakeServer server;
};

TEST_F(ChatState, TheLoginBringsTheNewestLines) {
    // 26 values a line, and one that was cut off.
    auto login = Value::parse(R"({"worldChatGroupId": 8, "worldChat": [
        "de", 11004, 0, 1000, 1, 3, "77", "Bo", 2, "", "", 0, "Hello", 5000, "", 0, 11, "", 4, "OAK", 0, 200, 200, 9, 1, 0,
        "de", 11004]})");
    EXPECT_EQ(chatRoomProxy.world.getMessage(), text(105310));
    chatRoomProxy.setData(login);
    EXPECT_EQ(chatRoomProxy.world.newestGroup, 8);
    // The list is cut into runs of 26 values. The second run ends after two, so it is dropped and
    // Bo's line stays the last.
    EXPECT_EQ(chatRoomProxy.world.getMessage(), "Bo:Hello");
    EXPECT_EQ(chatRoomProxy.world.last()->headIcon(), "icon/icon_head_4.png");
    EXPECT_EQ(chatRoomProxy.world.last()->castleLevel, 9);
    EXPECT_EQ(chatRoomProxy.guild.newestGroup, 0);
}

TEST_F(ChatState, GroupsCloseWhenTheyAreFull) {
    chatRoomProxy.setData({{"worldChatGroupId", 8}});
    for (int i = 0; i < 21; ++i) say(11004, line(1, "Hi"));
    EXPECT_EQ(chatRoomProxy.world.newestGroup, 9);
    // The unread count runs on over the change of group, from 8 to 9.
    EXPECT_EQ(chatRoomProxy.world.unread, 21);
    for (int i = 0; i < 10; ++i) say(18020, line(2, "Hi"));
    EXPECT_EQ(chatRoomProxy.battleFieldGuild.newestGroup, 1);
}

TEST_F(ChatState, SomeWordsAreTheClients) {
    Owner ear;
    Value heard;
    listen(&ear, notice::CHAT_ROOM_KINGDOM, [&](const Value& data) { heard = data["chat"]; });
    // The line comes without content. The listener hears the filled-in words too, so they are put
    // in before the notice goes out.
    say(11004, line(ChatLine::joinUs, ""));
    EXPECT_EQ(chatRoomProxy.world.getMessage(), "Bo:" + text(115261, "Bo"));
    EXPECT_EQ(heard["content"].text(), text(115261, "Bo"));
    say(11006, line(ChatLine::newMember, "Welcome"));
    EXPECT_EQ(chatRoomProxy.guild.getMessage(), text(103734) + ":Welcome");
    EXPECT_EQ(chatRoomProxy.guild.last()->headIcon(), "icon/advisor.png");
}

TEST_F(ChatState, TheNewestAnnouncementStaysOnTop) {
    Owner ear;
    std::string heard;
    listen(&ear, notice::CHAT_HORN_TOP, [&](const Value& data) { heard += data ? "field " : "kingdom "; });
    say(11004, line(ChatLine::announcement, "First", 20));
    // Neither an earlier time, empty content, a paid horn nor the alliance's room displaces
    // "First". The field's line counts despite its time of 5 seconds, as that room keeps its own
    // newest.
    say(11004, line(ChatLine::announcement, "Older", 10));
    say(11004, line(ChatLine::announcement, "", 30));
    say(11004, line(ChatLine::horn, "Paid", 40));
    say(11006, line(ChatLine::announcement, "Alliance", 50));
    say(18019, line(ChatLine::announcement, "Field", 5));
    EXPECT_EQ(chatRoomProxy.world.horn->content, "First");
    EXPECT_EQ(heard, "kingdom field ");
}

TEST_F(ChatState, HornsArePaidByTheirSender) {
    goodsProxy.addGoods({{std::to_string(goods::horn), 1}});
    userProxy.setStock(resource::gold, 5000);
    say(11004, line(ChatLine::horn, "Bo pays"));
    EXPECT_EQ(goodsProxy.getGoodsNum(goods::horn), 1);
    // The sender is a number here and the uid a string, yet they have to match.
    Value own = line(ChatLine::horn, "I pay").with("fromId", 1007);
    say(11004, own);
    EXPECT_EQ(goodsProxy.getGoodsNum(goods::horn), 0);
    EXPECT_EQ(userProxy.stock(resource::gold), 5000);
    say(11004, own.with("isUseGold", 1));
    EXPECT_EQ(userProxy.stock(resource::gold), 5000 - config::tempGoods[goods::horn].price);
}

TEST_F(ChatState, OlderGroupsAreAskedForOnce) {
    std::string got;
    auto take = [&](int64_t group, const ChatLines& lines) { got += fmt::format("{}:{} ", group, lines.size()); };
    auto& room = chatRoomProxy.battleField;
    // A negative group is answered at once with no lines.
    room.getGroup(-1, take);
    EXPECT_TRUE(server.sent.empty());
    server.status = 500;
    // A failure doesn't call back and isn't remembered, so the next call asks again. The third is
    // served from what was kept, which makes two requests for three calls.
    room.getGroup(4, take);
    server.status = 200;
    server.replies["Get_BattleField_Chat"] =
        Value::parse(R"({"groupId": 4, "chat": {"worldChat": [{"content": "a"}, {"content": "b"}]}})");
    room.getGroup(4, take);
    room.getGroup(4, take);
    EXPECT_EQ(got, "-1:0 4:2 4:2 ");
    EXPECT_EQ(server.sent.size(), 2u);
    EXPECT_EQ(server.last("Get_BattleField_Chat")["type"].text(), "world");

    int ready = 0;
    server.replies["Get_BattleField_Chat"] =
        Value::parse(R"({"worldGroupId": 5, "guildGroupId": 2, "chat": {"guildChat": [{"content": "c"}]}})");
    // The second load calls back without another request.
    for (int i = 0; i < 2; ++i) chatRoomProxy.loadBattleField([&] { ++ready; });
    EXPECT_EQ(ready, 2);
    EXPECT_EQ(server.sent.size(), 3u);
    EXPECT_EQ(room.newestGroup, 5);
    EXPECT_EQ(chatRoomProxy.battleFieldGuild.last()->content, "c");
}

TEST_F(ChatState, OnesOwnLinesCarryOnesOwnName) {
    // A uid needn't be a number, so it has to go into the line as text.
    for (const char* uid : {"1007", "7new"}) {
        UserProxy::uid = uid;
        EXPECT_EQ(ownLine(1, "Hello")["fromId"].text(), uid);
    }
    EXPECT_TRUE(ownLine(1, "luckyShare|")["userflag"]);
    EXPECT_FALSE(sharedLine(2, "luckyShare|")["userflag"]) << "in the alliance all know him";
}
