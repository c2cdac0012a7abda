// An alliance's life as its members play it, against the local server.
#include "engine/button.h"
#include "engine/edit.h"
#include "engine/listview.h"
#include "engine/notice.h"
#include "engine/store.h"
#include "model/alliance.h"
#include "model/buff.h"
#include "model/chat.h"
#include "model/mail.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/territory.h"
#include "model/user.h"
#include "server/alliance/alliance.h"
#include "server/alliance/tech.h"
#include "server/mail/mail.h"
#include "server/world/land.h"
#include "tables/bonuses.h"
#include "tests/play.h"
#include "ui/doors/alliance.h"
#include "ui/doors/lord.h"
#include "ui/doors/mail.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"

using namespace proxy;
using server::realm;

namespace {
// Keys of the server's lords and of an alliance's member map. The tests count on the ranks these
// lords start with: Rowan leads with 1, Osric stands in group 3 and Hugh in group 5, while Agnes
// waits in group 6 until do_10 makes her a member of rank 5.
constexpr const char *ME = "1000001", *ROWAN = "1000207", *OSRIC = "1000210", *HUGH = "1000209", *AGNES = "1000420";

struct Root : SceneBase {};

class Union : public Play {
protected:
    // Logs in as ME and lays an empty Root beneath whatever a test pushes, which gives popToRoot()
    // and the comparisons with rootScene() somewhere to end.
    Union() {
        store::set("has_clicked_alliance", true);
        login();
        client.show<Root>();
    }

    // A reference into the server's own state. What a test writes here doesn't reach the client by
    // itself, which is why rank() and leaveAll() log in again afterwards.
    server::Alliance& oaks() { return realm().alliances[11]; }
    // Role 1 is the leader's, so Rowan steps down to 2 before ME takes it; otherwise the alliance
    // would have two leaders. Nothing here gives Rowan his place back: a test that goes on with
    // other ranks has to do that itself.
    void rank(int role) {
        if (role == 1) oaks().members[ROWAN].role = 2;
        oaks().members[ME].role = role;
        login();
    }
    // Erases ME from alliance 11 and from no other, without asking the server to let him go. The
    // login then brings the client a lord who has no alliance.
    void leaveAll() {
        oaks().members.erase(ME);
        login();
    }

    // The field is emptied first, so that what an earlier try has left doesn't mix with the new
    // text. The cast holds only for names that belong to an Edit.
    void type(std::string_view name, std::string_view text) {
        static_cast<Edit&>(client.find(name)).setText("");
        client.type(name, text);
    }
    // Hides the version of Play and gives the scenes time to react to what they have heard before
    // a test looks at them.
    void hear() {
        Play::hear();
        client.wait(0.6);
    }
    // The order counts: the server's lords act first, for instance by answering an application,
    // then a request goes out, then the client listens. Tests that send a mail or tell the members
    // themselves leave out the first step and do the other two.
    void beat() {  // of the push channel's heart
        server::liveOn(server.player());
        server.ask("Mail_Open");
        hear();
    }
};
}  // namespace

TEST_F(Union, ALordFindsOneAndIsTakenIn) {
    leaveAll();
    // Fourteen more alliances, 20 to 33, make the list too long for one page. The drags below have
    // to bring in the rest before union_33 can be seen.
    for (int id = 20; id < 34; ++id) realm().alliances[id] = {.id = id, .name = fmt::format("Band {}", id)};
    cls::SceneJoinUnion.push();
    client.wait(0.6);
    for (int i = 0; i < 6; ++i) {
        robot::drag({320, 200}, {320, 700});
        client.wait(1);
    }
    EXPECT_TRUE(shows("union_33")) << "the second page";

    type("edit_name", "oak");
    tap("btn_search");
    tap("union_11/btn_apply");
    EXPECT_EQ(userProxy.askForGuildId, 11);
    login();
    EXPECT_EQ(userProxy.askForGuildId, 11) << "the next login knows of it";
    // The same button takes the application back: the first tap set askForGuildId to 11, this one
    // sets it to 0. He then asks again from the alliance's own page, and that application is the
    // one beat() gets answered.
    tap("union_11/btn_apply");
    EXPECT_EQ(userProxy.askForGuildId, 0);
    tap("union_11");
    tap("btn_apply");
    EXPECT_TRUE(client.sees(text(115021)));
    beat();
    EXPECT_TRUE(shows("SceneUnion"));
    EXPECT_EQ(userProxy.guildId, 11);
    EXPECT_EQ(userProxy.guildRole, 5);
    EXPECT_EQ(userProxy.askForGuildId, 0);
    EXPECT_TRUE(chatRoomProxy.guild.last()) << "he reads what they have said";
    auto& bonuses = server.player();
    // Client and server each have their own view of the bonus. That they agree shows that being
    // taken in has brought the alliance's technology to the client without another login.
    EXPECT_EQ(buffProxy.getBuff(buff::woodOutput), bonuses.buff(buff::woodOutput)) << "the alliance knows more of wood";
    director().back();
    client.wait();
    EXPECT_EQ(director().running(), director().rootScene());
}

TEST_F(Union, SomeLetEveryoneInAndSomeRefuse) {
    leaveAll();
    server.player().buildings.clear();  // a beginner
    cls::SceneJoinUnion.push();
    client.wait(0.6);
    // This one turns a lord without buildings away, but its answer takes a beat().
    tap("union_13/btn_apply");
    beat();
    EXPECT_EQ(userProxy.askForGuildId, 0);
    EXPECT_FALSE(client.sees(text(115021)));
    // No beat() follows, since this alliance lets him in with the tap itself.
    tap("union_12/btn_apply");
    EXPECT_TRUE(shows("SceneUnion"));
    EXPECT_TRUE(client.sees("(ELM)Elmwatch"));
    const int64_t joined = userProxy.joinGuildTime;
    login();
    EXPECT_TRUE(joined && userProxy.joinGuildTime == joined) << "a restart doesn't shorten his wait";
}

TEST_F(Union, AnAnswerIsSeenOnTheWayBackFromItsBoard) {
    // The first round ends in a refusal because the alliance is full, the second in a welcome.
    // Both answers arrive while the board covers the page he applied from.
    for (bool takesHim : {false, true}) {
        leaveAll();
        // He has to have left before the guests come in, as his leaving frees a place that would
        // otherwise stay open. The guests are erased at the end of the round, or the second one
        // would find no room either.
        for (int i = 0; !takesHim && server::hasRoom(oaks()); ++i) oaks().members[fmt::format("guest {}", i)] = {};
        cls::SceneJoinUnion.push();
        client.wait(0.6);
        tap("union_11");
        tap("btn_apply");
        tap("btn_board");
        beat();
        // The page beneath the board must not act on the answer while it is covered. It does so
        // once he comes back, and then either leads him into the alliance or stops showing the
        // application as open.
        EXPECT_FALSE(shows("btn_apply") || shows("SceneUnion")) << "he goes on reading";
        director().back();
        client.wait(0.6);
        EXPECT_EQ(shows("SceneUnion"), takesHim);
        EXPECT_FALSE(client.sees(text(115021)));
        director().popToRoot();
        client.wait();
        std::erase_if(oaks().members, [](auto& each) { return each.first.starts_with("guest"); });
    }
}

TEST_F(Union, SomeAreRecommended) {
    leaveAll();
    // The list is fetched and stored by hand before the tip is shown, because the test opens the
    // tip directly.
    unionLists.recommendedUnions = server.ask("Guild_Get_Recommonded")["guildList"];
    cls::TipJoinUnion.show();
    client.wait(0.5);
    look("tip");
    tap("btn_apply");
    EXPECT_TRUE(shows("SceneUnion"));
    EXPECT_TRUE(userProxy.guildId);
    // Going back from the alliance must end at the root, with no offer to join left there for a
    // lord who has just joined.
    director().running()->back();
    client.wait(0.5);
    EXPECT_EQ(director().running(), director().rootScene());
    EXPECT_FALSE(shows("btn_join"));
}

TEST_F(Union, ALordFoundsHisOwnAndDissolvesIt) {
    leaveAll();
    const int64_t gold = userProxy.stock(resource::gold);
    cls::SceneJoinUnion.push();
    client.wait(0.6);
    tap("btn_create");
    // Refused for being empty, for being too short, for the hyphen and for a letter outside ASCII.
    // "Green Men 7" passes further down, so spaces and digits are allowed.
    for (auto* name : {"", "ab", "Green-Men", "Gr\u00fcne"}) {
        type("edit_name", name);
        tap("CreateUnion/btn_ok");
        EXPECT_TRUE(client.sees(text(115010))) << name;
        EXPECT_EQ(userProxy.guildId, 0) << name;
    }
    // Nothing is wrong with the form of this name, but alliance 11 bears it already. The refusal
    // must come before the price of 200 is taken, as the unchanged gold shows.
    type("edit_name", "Oakshield");
    tap("CreateUnion/btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), gold) << "the name is taken";
    type("edit_name", "Green Men 7");
    tap("CreateUnion/btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 200);
    tap("btn_ok");
    EXPECT_TRUE(shows("SceneUnion"));
    EXPECT_EQ(userProxy.guildRole, 1);
    // A feedback of 1000 means success. The founder can donate at once, though nobody has yet
    // given anything to this technology.
    const Value donation{{"code", 250000}, {"donationType", 1}};
    EXPECT_EQ(server.ask("Guild_Donation", donation)["feedback"].num(), 1000) << "its technology begins at nothing";

    tap("btn_manage");
    EXPECT_FALSE(shows("slot_11"));  // he is alone
    tap("slot_10");
    tap("btn_ok");
    client.wait(0.5);
    EXPECT_EQ(userProxy.guildId, 0);
    EXPECT_GT(userProxy.lastQuitGuildId, 0);
    EXPECT_EQ(director().running(), director().rootScene());
}

TEST_F(Union, WhoIsThrownOutIsLedOut) {
    territoryProxy.setFortresses(Value::list({}));
    cls::SceneUnion.push();
    client.wait(0.6);
    tap("btn_manage");
    tap("slot_7");
    // The push is handed to the client directly, while two more steps lie open above the
    // alliance's scene. It has to close them all and clear what the client knew of the alliance:
    // short name, fortresses, members and chat.
    dispatchPush(14008, Value::map({}));
    client.wait(0.5);
    EXPECT_EQ(director().running(), director().rootScene());
    EXPECT_TRUE(client.sees(text(115098)));
    EXPECT_EQ(userProxy.guildShortName, "");
    EXPECT_FALSE(territoryProxy.hasFortresses());
    EXPECT_EQ(unionMemberProxy.getMemberCount(), 0);
    EXPECT_FALSE(chatRoomProxy.guild.last());
}

TEST_F(Union, ARankDecidesWhatOneMayDo) {
    // Own rank, the lord looked at, and the numbers of the do_ buttons that must show; the others
    // up to 11 must not. As the next tests use them, 5 raises, 6 lowers, 7 sends away, 8 replaces
    // an absent leader and 9 hands the lead over. So a leader may raise Hugh, who is at the
    // bottom, but not lower him, and nobody gets a button for himself.
    struct {
        int own;
        const char* other;
        std::vector<int> actions;
    } cases[] = {{1, "1000208", {1, 2, 3, 4, 9, 6, 7}}, {1, HUGH, {1, 2, 3, 4, 9, 5, 7}},
        {2, OSRIC, {1, 2, 3, 4, 6, 7}}, {3, ROWAN, {2, 3, 4, 8}}, {5, HUGH, {2, 3, 4}}, {5, ME, {}}};
    for (auto& each : cases) {
        rank(each.own);
        cls::SceneUnionMemberNew.push();
        client.wait(0.6);
        // A card can't be tapped while its group is folded, so the groups are opened in turn until
        // the card shows. Groups that aren't on the screen are passed over.
        for (int group = 2; group <= 6; ++group) {
            if (!shows("member_" + std::string(each.other)) && shows(fmt::format("group_{}", group)))
                tap(fmt::format("group_{}", group));
        }
        tap("member_" + std::string(each.other));
        for (int id = 1; id <= 11; ++id)
            EXPECT_EQ(shows(fmt::format("do_{}", id)), std::ranges::count(each.actions, id) > 0)
                << each.own << " looking at " << each.other << ": " << id;
        director().popToRoot();
        client.wait();
        // rank(1) has lowered Rowan to 2. The case of rank 3 needs him as leader again, or do_8
        // would have nobody to replace.
        oaks().members[ROWAN].role = 1;
    }
}

TEST_F(Union, TheLeaderRaisesLowersAdmitsAndHandsOver) {
    rank(1);
    cls::SceneUnionMemberNew.push();
    client.wait(0.6);
    // Does one action through the screen and returns the rank the server then holds, with 0 for a
    // lord who is no longer a member. Some actions ask for confirmation and some don't, hence the
    // check for btn_ok. The last tap folds the group again, so that the next call can open it in
    // the same way.
    auto act = [this](int group, const char* uid, int action) {
        const std::string heading = fmt::format("group_{}", group), card = "member_" + std::string(uid);
        if (!shows(card)) tap(heading);
        tap(card);
        tap(fmt::format("do_{}", action));
        if (shows("btn_ok")) tap("btn_ok");
        hear();
        EXPECT_FALSE(shows("places")) << action;
        tap(heading);
        return server::roleOf(oaks(), uid);
    };
    EXPECT_EQ(act(5, HUGH, 5), 4);
    EXPECT_EQ(act(4, HUGH, 6), 5);
    EXPECT_EQ(act(5, HUGH, 7), 0);
    EXPECT_EQ(act(6, AGNES, 10), 5);
    EXPECT_EQ(act(3, OSRIC, 9), 1);
    // Handing over has moved ME from 1 to 2, and the client has learnt it without a login.
    EXPECT_EQ(userProxy.guildRole, 2);
}

TEST_F(Union, AnAbsentLeaderIsReplacedForGold) {
    constexpr int64_t PRICE = 1000;
    // The limit lies between the two rounds. After 9 days the request fails, the gold stays and ME
    // keeps rank 4; after 11 days it costs 1000 and he leads. The time is set before the login, so
    // that the client gets it too.
    for (int64_t days : {9, 11}) {
        realm().lords[ROWAN].lastLoadTime = server::now() - days * DAY;
        login();
        const int64_t gold = userProxy.stock(resource::gold);
        cls::SceneUnionMemberNew.push();
        client.wait(0.6);
        tap("member_" + std::string(ROWAN));
        tap("do_8");
        tap("btn_ok");
        const bool isAway = days > 10;
        EXPECT_EQ(userProxy.stock(resource::gold), gold - (isAway ? PRICE : 0));
        EXPECT_EQ(oaks().members[ME].role, isAway ? 1 : 4);
        director().popToRoot();
        client.wait();
    }
    EXPECT_EQ(
        server::mailWith(server.player(), server.player().more["lastMail"].num())["oldManagerName"].text(), "Rowan");
}

TEST_F(Union, TheServerKnowsTheRanksToo) {
    const Value hugh{{"fid", HUGH}};
    // These go straight to the server, past the buttons that would have been hidden. With the rank
    // of 4 that he starts with, ME may do none of the five.
    for (auto* message : {"Guild_Up_Authority", "Guild_Kick", "Guild_Transer", "Guild_Set_RankName", "Guild_Delete"})
        EXPECT_EQ(server.ask(message, hugh)["feedback"].num(), int(server::Refusal::Rank)) << message;
    // Even rank 2 has its limits: it can lower Osric or send him away, but here it may neither
    // raise 1000208 nor throw out the leader.
    rank(2);
    EXPECT_EQ(server.ask("Guild_Up_Authority", {{"fid", "1000208"}})["feedback"].num(), int(server::Refusal::Rank));
    EXPECT_EQ(server.ask("Guild_Kick", {{"fid", ROWAN}})["feedback"].num(), int(server::Refusal::Rank));
}

TEST_F(Union, InvitedLordsCome) {
    cls::SceneInviteEntry.push();
    client.wait(0.6);
    type("edit_name", "wulf");
    tap("btn_search");
    tap("member_1000421");
    // An invited lord leaves the list at once, though he doesn't join before the next beat().
    EXPECT_FALSE(shows("member_1000421"));
    beat();
    EXPECT_TRUE(unionMemberProxy.getMemberByUid("1000421"));
    const int64_t gold = userProxy.stock(resource::gold);
    // With his first rank ME is turned down and pays nothing. The gold noted just above therefore
    // still serves further down, where rank 2 makes the same announcement for 200.
    tap("btn_announce");
    EXPECT_TRUE(client.sees(text(115272)));
    director().popToRoot();
    client.wait();
    rank(2);
    cls::SceneInviteEntry.push();
    client.wait(0.6);
    // Every lord in the realm's table without an alliance is put into number 12. What the search
    // still finds must come from the map's castles.
    for (auto& [uid, lord] : realm().lords)  // nobody is free whom the kingdom knows
        if (!server::allianceOf(uid)) realm().alliances[12].members[uid] = {};
    tap("btn_search");
    EXPECT_FALSE(client.sees(text(115204))) << "there are those whom the map shows";
    const size_t members = oaks().members.size();
    tap("btn_announce");
    tap("btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 200);
    beat();
    EXPECT_GT(oaks().members.size(), members);
}

TEST_F(Union, AFullOneTakesNobodyAndLivesOn) {
    auto invite = [this](const char* uid) {
        return server.ask("Guild_Invite_Friend", {{"fid", uid}})["feedback"].num();
    };
    // This invitation goes out while there is room. The guests then fill the alliance, so the next
    // one is refused at once, and the lord invited first finds no place when he wants to come.
    EXPECT_EQ(invite("1000421"), 1000);
    for (int i = 0; server::hasRoom(oaks()); ++i) oaks().members[fmt::format("guest {}", i)] = {};
    EXPECT_EQ(invite("1000422"), int(server::Refusal::Full));
    beat();
    EXPECT_FALSE(oaks().members.contains("1000421"));
    leaveAll();
    // ME has just freed a place. This member takes it, so that the application meets a full
    // alliance and has to be closed rather than stay open for good.
    oaks().members["the last one"] = {};
    server.ask("Guild_Ask_For", {{"guildId", 11}});
    beat();
    login();
    EXPECT_EQ(userProxy.askForGuildId, 0) << "he is told, and may ask others";
}

TEST_F(Union, AnInvitationIsAnsweredOnce) {
    leaveAll();
    emailProxy.load();
    for (bool joins : {false, true}) {
        server::sendMail(server.player(), server::AllianceMail::Invitation, oaks(), realm().lords[ROWAN]);
        server.ask("Mail_Open");
        hear();
        const int64_t id = server.player().more["lastMail"].num();
        cls::SceneOutUnion.push(id);
        client.wait(0.6);
        EXPECT_TRUE(client.sees("(OAK)Oakshield"));
        sent.clear();
        // Answers are held back until deliver(), so the second tap falls while the first request
        // is still open. It must not send another; sent was cleared just before, so the count
        // covers these two taps alone.
        isSlow = true;
        for (int time = 0; time < 2; ++time) tap(joins ? "btn_agree" : "btn_refuse");
        deliver();
        EXPECT_EQ(std::ranges::count(sent, "Guild_Join_By_Invite"), 1);
        EXPECT_FALSE(shows("answers"));
        EXPECT_EQ(userProxy.guildId, joins ? 11 : 0);
        director().back();
        client.wait();
        // The same mail is opened again: its buttons must stay away after a refusal as well as
        // after a yes. The request below then goes past the screen, and the server too says that
        // the invitation is gone.
        cls::SceneOutUnion.push(id);
        client.wait(0.6);
        EXPECT_FALSE(shows("answers"));
        EXPECT_EQ(server.ask("Guild_Join_By_Invite", {{"isInvite", true}, {"mailId", id}})["feedback"].num(),
            int(server::Refusal::Gone));
        director().popToRoot();
        client.wait();
    }
}

TEST_F(Union, ItsMailsSayWhatHasHappened) {
    emailProxy.load();
    const struct {
        server::AllianceMail kind;
        std::string says;
    } cases[] = {{server::AllianceMail::Accepted, text(103788, "Oakshield")},
        {server::AllianceMail::Refused, text(103791, "Oakshield")},
        {server::AllianceMail::Notice, text(103785, "Rowan")}, {server::AllianceMail::Move, text(115296, "Rowan")},
        {server::AllianceMail::LeaderReplaced, text(115253, "Oakshield", "Rowan", "Maud", 1000)}};
    for (auto& each : cases) {
        // Both names go along with each kind of mail, but among these texts just the one about the
        // replaced leader uses Maud, together with the price of 1000.
        server::sendMail(server.player(), each.kind, oaks(), realm().lords[ROWAN],
            {{"oldManagerName", "Rowan"}, {"newManagerName", "Maud"}});
        server.ask("Mail_Open");
        hear();
        cls::SceneOutUnion.push(server.player().more["lastMail"].num());
        client.wait(0.6);
        EXPECT_TRUE(client.sees(each.says)) << each.says;
        director().popToRoot();
        client.wait();
    }
}

TEST_F(Union, TheLeaderSetsItUp) {
    rank(1);
    const int64_t gold = userProxy.stock(resource::gold);
    cls::SceneInfoChange.push();
    client.wait(0.6);
    tap("setting_115054");
    tap("btn_edit");
    type("edit_notice", "Rest at dawn.");
    tap("btn_save");
    tap("setting_115047");
    tap("btn_switch");
    EXPECT_EQ(oaks().joinVerify, 0);
    tap("setting_115048");
    // "Elmwatch" belongs to alliance 12, "No!" has a sign that isn't allowed, and "Oak 2" is free.
    // The tap on the prompt leaves the field, after which the button must show whether the name
    // will do.
    for (auto& [name, isGood] : {std::pair{"Elmwatch", false}, {"No!", false}, {"Oak 2", true}}) {
        type("edit_name", name);
        tap("txt_prompt");
        EXPECT_EQ(static_cast<Button&>(client.find("btn_change")).enabled(), isGood) << name;
    }
    fire(notice::UPDATE_GUILDINFO);  // the name that he has found stays
    tap("btn_change");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 500);
    // The first change of the short name is free, the second costs 200.
    for (auto& [name, price] : {std::pair{"OA2", 0}, {"OA3", 200}}) {
        const int64_t before = userProxy.stock(resource::gold);
        // On the first round btn_change may still be that of the long name, so seeing it proves
        // nothing and the setting is opened in any case. On the second it is opened only if it has
        // closed, since another tap could fold it.
        if (!shows("btn_change") || price == 0) tap("setting_115058");
        type("edit_name", name);
        tap("txt_prompt");
        tap("btn_change");
        EXPECT_EQ(userProxy.stock(resource::gold), before - price);
        EXPECT_EQ(userProxy.guildShortName, name);
    }
    tap("setting_115231");
    tap("language_102919");
    EXPECT_EQ(oaks().languageCode, 102919);
    tap("titles");
    type("rank_3/edit_title", "Rider");
    tap("heading");
    director().back();
    client.wait(0.5);
    // Looked at last, after the other settings have been saved, so that one which writes old
    // values back over the notice or the name would be caught.
    EXPECT_EQ(oaks().notice, "Rest at dawn.");
    EXPECT_EQ(oaks().name, "Oak 2");
}

TEST_F(Union, TitlesThatArentGivenStay) {
    rank(1);
    cls::SceneChangeTitle.push();
    client.wait(0.6);
    type("rank_3/edit_title", "Rider");
    tap("txt_title");
    tap("btn_save");
    EXPECT_EQ(oaks().titles[3], "Rider");
    // Only the field of rank 3 was filled. The others must not be saved as empty titles.
    EXPECT_EQ(oaks().titles[1], "Warden");
    EXPECT_TRUE(client.sees("Rider"));
}

TEST_F(Union, TheBoardTakesPostsOfMembersAndGuests) {
    // His own alliance first, then one where he is a guest.
    for (int64_t id : {11, 12}) {
        cls::SceneAllianceMessage.push(id);
        client.wait(0.6);
        EXPECT_TRUE(client.sees("Here everybody may write."));
        // Makes the server's answer a failure until additions is cleared. The second tap on
        // btn_send then works without typing again, because the text was kept.
        server.additions["Send_Alliance_Message"] = {{"feedback", -1}};
        type("edit", "Hail!");
        tap("btn_send");
        EXPECT_EQ(static_cast<Edit&>(client.find("edit")).text(), "Hail!") << "what wasn't sent stays";
        server.additions.clear();
        tap("btn_send");
        client.wait(0.5);
        EXPECT_TRUE(client.sees("Hail!"));
        director().popToRoot();
        client.wait();
    }
}

TEST_F(Union, TheLogTellsWhatHappened) {
    rank(2);
    // The details travel as JSON text inside the log entry. The client has to take them apart and
    // put them into its own sentence, where the place comes between the two names.
    server::chronicle(oaks(), server::Happening::CityAttacked,
        Value{{"mname", "Maud"}, {"fname", "Ivo"}, {"x", 415}, {"y", 380}}.json());
    cls::SceneUnion.push();
    client.wait(0.6);
    tap("whine");
    EXPECT_TRUE(client.sees(text(115226, "Maud", placeText(415, 380), "Ivo")));
    EXPECT_TRUE(client.sees(text(115228, "Hugh")));
    tap("announcement");
    type("edit_whine", "To the mill!");
    tap("btn_save");
    hear();
    EXPECT_TRUE(client.sees("To the mill!"));
    const std::string written = read("announcement/txt_time");
    // Moves the announcement back in time and has the members told anew, so the time on the screen
    // must be an earlier one.
    server::announcedAt(oaks()) -= 3'600'000;
    server::tellMembers(player);
    server.ask("Mail_Open");
    hear();
    EXPECT_LT(read("announcement/txt_time"), written) << "it shows when that was, not the time of day";
    auto& list = static_cast<ListView&>(client.find("list"));
    list.scrollToRow(3);
    // Offset and height may both change when the list grows, so their sum is compared. With a
    // height of 1000 and an offset of -400 it is 600, and it stays 600 if a row of 80 makes them
    // 1080 and -480.
    const float place = list.offset().y + list.innerSize().height;
    server::chronicle(oaks(), server::Happening::Joined, "Ivo");
    server::tellMembers(server.player());
    server.ask("Mail_Open");
    hear();
    EXPECT_EQ(list.offset().y + list.innerSize().height, place) << "who reads isn't disturbed by news";
    tap("btn_home");
    EXPECT_TRUE(shows("SceneUnion"));
}

TEST_F(Union, HasAnotherHomeInTheOtherEdition) {
    // The setting is shared by the whole program: it must be set before allianceHome() chooses a
    // scene, and put back at the end so that later tests get the usual one.
    config::settings.PP = true;
    allianceHome().push();
    client.wait(0.6);
    EXPECT_TRUE(shows("SceneUnion_pp"));
    look("other_home");
    tap("btn_manage");
    EXPECT_TRUE(shows("SceneUnionManager_pp"));
    tap("btn_back");
    tap("btn_members");
    EXPECT_TRUE(shows("SceneUnionMember"));
    config::settings.PP = false;
}

TEST_F(Union, MembersAreKnownThoughTheirPageHasGone) {
    unionMemberProxy.setData({});
    ASSERT_FALSE(unionMemberProxy.getMemberByUid(ROWAN));
    // The answer is held until the page that asked has been popped. It must still reach
    // unionMemberProxy, which was emptied above so that Rowan can't be known from before.
    isSlow = true;
    cls::SceneUnionMemberNew.push();
    client.wait(0.5);
    director().pop();
    client.wait(0.5);
    deliver();
    EXPECT_TRUE(unionMemberProxy.getMemberByUid(ROWAN));
}

TEST_F(Union, MembersLiveOn) {
    const size_t posts = oaks().board.size();
    std::set<size_t> sizes;
    for (int i = 0; i < 60; ++i) {
        server::liveOn(server.player());
        // Sets the time kept for the alliance's life back to 0, so that the next round doesn't
        // have to wait for its turn. The record's with() gives a changed copy, which is why it is
        // stored again.
        server.player().more.set("allianceLife", server.player().more["allianceLife"].with("time", 0));
        sizes.insert(oaks().members.size());
    }
    EXPECT_GT(oaks().board.size(), posts + 10) << "whoever's turn it is";
    EXPECT_GT(sizes.size(), 1u) << "some join, some leave";
}

TEST_F(Union, ItsLeaderDecides) {
    rank(1);
    // Anyone may come in without being asked, so nothing but the memory of his dismissal keeps
    // Hugh out.
    oaks().joinVerify = 0;
    server.ask("Guild_Kick", {{"fid", HUGH}});
    const int64_t score = server::scoreOf(oaks()) = 1'000'000;
    std::map<std::string, int> joined;
    for (int i = 0; i < 300; ++i) {
        setWallTime(wallTime() + 900'000);
        const auto before = oaks().members;
        server::liveOn(player);
        // Adds 1 for a lord who wasn't there before this round and 0 for one who was. A lord who
        // leaves and returns more than once would reach 2.
        for (auto& [uid, member] : oaks().members) joined[uid] += !before.contains(uid);
    }
    EXPECT_EQ(joined[HUGH], 0) << "who was sent away";
    for (auto& [uid, times] : joined) EXPECT_LE(times, 1) << uid << " comes and goes";
    // As long as a player leads, the others don't spend the score. The next test has ME at rank 2
    // and expects it to fall.
    EXPECT_EQ(server::scoreOf(oaks()), score) << "which he saves";
}

TEST_F(Union, ItsShopIsFilledAlsoWhereAPlayerIsAnOfficer) {
    rank(2);
    const int64_t score = server::scoreOf(oaks()) = 1'000'000;
    for (int i = 0; i < 9; ++i) {
        setWallTime(wallTime() + 900'000);
        server::liveOn(player);
    }
    EXPECT_LT(server::scoreOf(oaks()), score);
}

TEST_F(Union, AMemberMovesCloserWhenAsked) {
    rank(3);
    auto distance = [&] {
        const server::Lord& hugh = realm().lords[HUGH];
        return std::hypot(hugh.x - player.x, hugh.y - player.y);
    };
    // He has to start far away, or being within 6 at the end would prove nothing.
    ASSERT_GT(distance(), 20);
    EXPECT_EQ(server.ask("Invite_Move_City", {{"sid", HUGH}})["feedback"].num(), 1000);
    beat();
    EXPECT_LT(distance(), 6);
    // The map must have him at his new place too, not just his record.
    const auto there = server::objectAt(player, realm().lords[HUGH].x, realm().lords[HUGH].y);
    ASSERT_TRUE(there);
    EXPECT_EQ(there->uid, HUGH);

    // A copy of a lord known from the map, moved one field at a time over 100 places. His castle
    // must not turn into a raiders' camp because of where it stands.
    server::Lord friendly = server::strangersNear(player, player.x, player.y, 20).at(0);
    for (int i = 0; i < 100; ++i, ++friendly.x)
        EXPECT_NE(server::castleOf(friendly).code, MapObject::RAIDERS) << "he stays who he is, wherever he moves";
}

TEST_F(Union, LordsAndAlliancesAreFound) {
    cls::SceneSearch.push();
    client.wait(0.6);
    type("edit_name", "Ro");
    tap("btn_search");
    EXPECT_TRUE(client.sees(text(113909, 3)));
    // Small letters find "Rowan" too. A single hit shows his alliance, which has to vanish when
    // the other tab is chosen.
    type("edit_name", "rowan");
    tap("btn_search");
    EXPECT_TRUE(client.sees(text(105602) + "Oakshield"));
    tap("tab_unions");
    EXPECT_FALSE(client.sees(text(105602) + "Oakshield"));
    const auto castles = server::lordsByPlace([](auto& name) { return name.starts_with("Dietmar 1"); });
    cls::SceneInviteEntry.push();
    client.wait(0.6);
    type("edit_name", castles.at(0).name);
    tap("btn_search");
    EXPECT_TRUE(client.sees(castles[0].name)) << "whom the map shows";
    type("edit_name", text(6403033));
    tap("btn_search");
    EXPECT_TRUE(client.sees(text(115204))) << "raiders are no lords";
    // A lord known just from the map can be invited by his uid and becomes a member like the rest.
    server.ask("Guild_Invite_Friend", {{"fid", castles[0].uid}});
    beat();
    EXPECT_TRUE(unionMemberProxy.getMemberByUid(castles[0].uid));
    // The first search scene still lies beneath, with the tab for alliances chosen, so "elm" now
    // finds Elmwatch.
    tap("btn_back");
    type("edit_name", "elm");
    tap("btn_search");
    EXPECT_TRUE(client.sees("(ELM)Elmwatch"));
}
