// An alliance's message board: its members write under its flag, guests in their own name.
#include "chat/talk.h"
#include "engine/notice.h"
#include "link/request.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/doors/alliance.h"
#include "ui/popups/alert.h"

namespace {
// Posts loaded from the server and the player's own new ones both pass through lineOf(), so they
// look alike in the list.
class SceneAllianceMessage : public Talk {
public:
    explicit SceneAllianceMessage(int64_t alliance) : Talk("layout/Scene_Chat.csb", 115929, 0), alliance(alliance) {
        listenAlways(this, notice::LOGGED_IN_AGAIN, [this](const Value&) { beginAnew(); });
        loadOlder();
    }

protected:
    void askOlder() override {
        Request::send("Get_Alliance_Message", {{"guildId", alliance}},
            {.screen = on(this,
                 [this](const Value& reply) {
                     ChatLines lines;
                     for (Value post : reply["guildMessageList"]) lines.push_back(lineOf(post));
                     showOlder(lines, true);
                 }),
                .finished = on(this, [this] { loaded(); })});
    }

    void write(const std::string& words) override {
        Alert::showLoading();
        // What enters the list is the post as the server returns it, not the words as typed, and
        // that happens only once the reply is there.
        Request::send("Send_Alliance_Message", {{"guildId", alliance}, {"message", decent(words)}},
            {.screen = on(this, [this](const Value& reply) {
                written();
                list.addNew(lineOf(reply["guildMessage"]));
                list.showEnd();
            })});
    }

private:
    // read() fills what a post and a ChatLine have under the same names; the rest is set by hand,
    // because a post names it differently.
    ChatLine lineOf(const Value& post) const {
        auto line = read<ChatLine>(post);
        line.type = ChatLine::alliance;
        line.fromId = post["uid"].text();
        line.fromName = post["name"].text();
        line.shortName = post["guildShortName"].text();
        line.content = post["message"].text();
        // The banner also chooses the side: above 0 the line stands on the right under the flag,
        // at 0 on the left with the writer's own head. A member whose flag is 0 therefore gets 1,
        // or he would pass for a guest.
        const bool isMember = post["guildId"].num() == alliance;
        line.banner = isMember ? std::max(1, int(post["guildFlag"].num())) : 0;
        return line;
    }

    const int64_t alliance;
};
}  // namespace

static const bool opened = cls::SceneAllianceMessage.opens<SceneAllianceMessage>();
