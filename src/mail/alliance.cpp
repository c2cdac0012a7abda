// Mails of alliances: an invitation and its answer, what an application has come to, news of the leader.
#include "ui/cells/alliance.h"

#include "engine/layout.h"
#include "link/request.h"
#include "model/user.h"
#include "rules/alliances.h"
#include "ui/doors/mail.h"
#include "ui/mailscreen.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::emailProxy, proxy::userProxy;

// Shows a mail about an alliance and, if it is an open invitation, takes the answer. The screen is
// opened by id; the mail is looked up here, and an empty one stands in if it is gone, so the
// constructor has something to read. The kind of mail picks the title, the words and the rows
// below them. An answer goes to the server, and its callbacks mark the mail by id, not through the
// screen, which may be closed by then.
static Mail mailWith(int64_t id) {
    const Mail* mail = emailProxy.getMail(id);
    return mail ? *mail : Mail{};
}

namespace {
// These are the values of guildMailType, counted from 1. Their order matters too, as the
// constructor compares with NOTICE.
enum Kind { INVITATION = 1, ACCEPTED, REFUSED, NOTICE, MOVE, NEW_LEADER };

std::string titleOf(const Mail& mail) {
    switch (mail.guildMailType) {
        case INVITATION: return text(103739, "");
        case ACCEPTED: return text(103787, "");
        case REFUSED: return text(103790, "");
        case NOTICE: return text(103784, "");
        case MOVE: return text(115295);
        case NEW_LEADER: return text(115251);
        default: return text(108938);
    }
}

std::string bodyOf(const Mail& mail) {
    const std::string alliance = mail["guildName"].text(), sender = mail["name"].text();
    switch (mail.guildMailType) {
        case INVITATION: return text(103740, alliance);
        case ACCEPTED: return text(103788, alliance);
        case REFUSED: return text(103791, alliance);
        case NOTICE: return text(103785, sender);
        case MOVE: return text(115296, sender);
        case NEW_LEADER:
            return text(115253, alliance, mail["oldManagerName"].text(), mail["newManagerName"].text(),
                alliances::REPLACE_LEADER);
        // Other kinds get a general title and no words.
        default: return {};
    }
}

class SceneOutUnion : public MailScreen {
public:
    // The mail passed on lasts only until the private constructor is done, so callbacks must copy
    // what they need from it.
    explicit SceneOutUnion(int64_t id) : SceneOutUnion(mailWith(id)) {}

private:
    static constexpr const char* LAYOUT = "layout/Node_UnionInvitation.csb";

    explicit SceneOutUnion(const Mail& mail) : MailScreen(mail, titleOf(mail), titleOf(mail)) {
        const std::string sender = mail["name"].text();
        setTexts(layout, {{"txt_sender", sender}});
        // The first four kinds show the card of the alliance; a move or a new leader goes without.
        // The sender is given as its manager.
        if (mail.guildMailType <= NOTICE)
            showAlliance(list.addRow(Layout::loadPart(LAYOUT, "card")),
                {{"flag", mail["flag"]}, {"name", mail["guildName"]}, {"shortName", mail["guildShortName"]},
                    {"managerName", sender}, {"guildForce", mail["guildForce"]}, {"memberNum", mail["memberNum"]},
                    {"maxNumbers", mail["maxNumbers"]}, {"languageCode", mail["language"]}});
        Node& body = list.addRow(Layout::loadPart(LAYOUT, "body"));
        updateHead(body.find<Image>("img_head"), int(mail["image"].num()), mail["head"].text());
        setTexts(body, {{"txt_body", bodyOf(mail)}});
        // isHead is the mark that settle leaves, so an invitation answered before shows no
        // buttons.
        if (mail.guildMailType == INVITATION && !mail.isHead) addAnswers();
        if (mail.guildMailType == MOVE)
            setTaps(list.addRow(Layout::loadPart(LAYOUT, "way")),
                {{"btn_go", [x = int(mail["x"].num()), y = int(mail["y"].num()), kingdom = int(mail["sid"].num())] {
                      // A kingdom of 0 in the mail stands for the player's own.
                      openKingdom(kingdom ? kingdom : userProxy.kingdom, {.x = x, .y = y, .clouded = true});
                  }}});
    }

    void addAnswers() {
        answers = &list.addRow(Layout::loadPart(LAYOUT, "answers"));
        setTaps(*answers, {{"btn_refuse", [this] { answer(false); }}, {"btn_agree", [this] { answer(true); }}});
    }

    // Here and on the banner, an invitation is answered once.
    static void settle(int64_t id) {
        // Looked up afresh, since the mail may have been deleted while the request was under way.
        if (Mail* mail = emailProxy.getMail(id)) mail->isHead = true;
        emailProxy.showDialog = false;
    }

    // Sends a yes or a no. Success settles the mail in both cases, but only joining updates the
    // alliance data and shows the toast; the buttons are removed in the screen callback.
    void answer(bool joins) {
        Request::Callbacks callbacks{.success =
                                         [id = id, joins](const Value& reply) {
                                             settle(id);
                                             if (!joins) return;
                                             userProxy.updateUnionData(reply);
                                             Toast::show(text(103788, userProxy.getGuildInfo()["name"].text()));
                                         },
            .screen = on(this, [this](const Value&) {
                if (answers) answers->remove();
            })};
        // A join that the server refuses settles the invitation too and takes the buttons away
        // before the reason is shown. For a no that fails, no such callback is set, and the
        // invitation stays open.
        if (joins)
            callbacks.failure = [id = id, answers = answers](const Value& refusal) {
                settle(id);
                if (answers) answers->remove();
                Request::showRefusal(refusal);
            };
        Alert::showLoading();
        Request::send("Guild_Join_By_Invite", {{"isInvite", joins}, {"mailId", id}}, std::move(callbacks));
    }

    // Held weakly because callbacks may run after the row has gone, so it is checked before each
    // removal.
    Weak<Node> answers;
};
}  // namespace

static const bool opened = cls::SceneOutUnion.opens<SceneOutUnion>();
