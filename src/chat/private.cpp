// A conversation with one other lord.
#include "chat/talk.h"
#include "engine/notice.h"
#include "link/request.h"
#include "model/mail.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/doors/chat.h"
#include "ui/keep.h"
#include "ui/say.h"

namespace {
// Lines the player writes are not added on sending; they enter the list when CHAT_MAIL reports
// them, which is why lines to the peer are accepted as well as lines from him.
class SceneChat : public Talk {
public:
    explicit SceneChat(const Value& peer)
        : Talk("layout/Scene_Chat.csb", peer["name"].text(text(105316)), 0),
          peer(peer["uid"].text(MODERATOR)),
          name(peer["name"].text()) {
        listenAlways(this, notice::CHAT_MAIL, [this](const Value& data) {
            Value line = data["chat"];
            if (line["fromId"].text() == this->peer || line["toId"].text() == this->peer)
                list.addNew(read<ChatLine>(line));
        });
        listenAlways(this, notice::LOGGED_IN_AGAIN, [this](const Value&) { catchUp(); });
        keep(*this, {notice::UPDATE_ALLEMAIL}, [this] { readLetter(); });
        loadOlder();
    }

protected:
    // Pages backwards by time: without `oldest` no time is sent, afterwards the time of the first
    // line of the last page. An empty page is the end. For a moderator not yet known another
    // request is sent, and its reply also names him, so later requests go to his real id.
    void askOlder() override {
        // Fixed at sending, because the reply overwrites `peer`.
        const bool asksModerator = peer == MODERATOR;
        Value content{{"toUid", lordId(peer)}};
        if (oldest) content = content.with("time", oldest);
        auto show = [this, asksModerator](const Value& reply) {
            if (asksModerator) peer = reply["toUid"].text();
            Value page = reply["chat"];
            if (page.size() > 0) oldest = page[0]["time"].num();
            showOlder(read<ChatLines>(page), page.size() == 0);
        };
        Request::send(asksModerator ? "CS_GET_MOD_INFO" : "Chat_Mail_Message", asksModerator ? Value::map({}) : content,
            {.screen = on(this, show), .finished = on(this, [this] { loaded(); })});
    }

    void write(const std::string& words) override {
        const Value line = ownLine(ChatLine::alliance, decent(words)).with("toId", lordId(peer)).with("toName", name);
        say(Ear::Lord, line, on(this, [this] { written(); }));
    }

private:
    void catchUp() {
        Request::send("Chat_Mail_Message", {{"toUid", lordId(peer)}}, {.screen = on(this, [this](const Value& reply) {
            if (list.addMissed(read<ChatLines>(reply["chat"]))) return;
            // Must be cleared before beginAnew(), or the emptied list would start again from the
            // old time and lack everything newer.
            oldest = 0;
            beginAnew();
        })});
    }

    // What is read here needs no mark in the mailbox.
    void readLetter() {
        // A mail may still count as unread when the next update comes, so the id last sent is
        // remembered and not sent twice in a row. The exchange stands last: `letter` changes only
        // for an unread mail of this peer.
        for (const Mail* mail : proxy::emailProxy.getData({"mailMessage"}))
            if (mail->uid == peer && !mail->isRead && mail->id != std::exchange(letter, mail->id))
                proxy::emailProxy.read(mail->id);
    }

    static constexpr const char* MODERATOR = "0";  // until the server has told who that is
    std::string peer;                              // his id
    const std::string name;
    int64_t oldest = 0;  // the time of the first line shown, in milliseconds
    int64_t letter = 0;  // the last one that was read here
};
}  // namespace

static const bool opened = cls::SceneChat.opens<SceneChat>();
