// The earlier list of all battles, notices or events.
#include "mail/list.h"
#include "ui/doors/mail.h"

namespace {
MailKinds kindsOf(const std::string& type) {
    if (type == "mailWar") return {{"mailWar"}, 105519, false, false};
    if (type == "mailActivity") return {{"mailActivity"}, 103732, false, false};
    return {{"mailNotice"}, 103733, false, false};
}

class SceneNotice : public MailList {
public:
    explicit SceneNotice(const std::string& type) : MailList(kindsOf(type)) {}

private:
    void open(const Mail& mail) override {
        if (mail.type != "mailWarTip") MailList::open(mail);  // its row says it all
    }
};
const bool opened = cls::SceneNotice.opens<SceneNotice>() && cls::SceneEmailWar.opens<SceneNotice>();
}  // namespace
