// Letters to all members of the alliance, or from the king to the whole kingdom. Shows those written this time.
#include "chat/talk.h"
#include "ui/doors/chat.h"
#include "ui/say.h"

namespace {
class SceneChatAlliance : public Talk {
public:
    explicit SceneChatAlliance(bool isKing) : Talk("layout/Scene_Chat.csb", isKing ? 110142 : 115031), isKing(isKing) {
        isWhole = true;  // nothing older is to be had
        list.setHint(105322);
    }

protected:
    void write(const std::string& words) override {
        const Value line =
            ownLine(isKing ? ChatLine::toKingdom : ChatLine::toMembers, words).with("time", wallTime() / 1000 * 1000);
        say(isKing ? Ear::Subjects : Ear::Members, line, on(this, [this, line] {
            list.addNew(read<ChatLine>(line));
            list.showEnd();
            written();
        }));
    }

private:
    const bool isKing;
};
}  // namespace

static const bool opened = cls::SceneChatAlliance.opens<SceneChatAlliance>();
