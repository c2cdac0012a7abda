// The banner that offers the player a place in an alliance.
#include "engine/image.h"
#include "link/request.h"
#include "model/mail.h"
#include "model/user.h"
#include "ui/doors/alliance.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"

using proxy::emailProxy;

class NodeJoinUnionMain : public FormNode {
public:
    explicit NodeJoinUnionMain(int64_t id) : FormNode("layout/Node_JoinUnionMain.csb"), id(id) {
        // Whoever opens the banner must pass the id of a mail that the proxy holds, because its
        // texts are read right here.
        const Mail& mail = *emailProxy.getMail(id);
        const std::string alliance = mail["guildName"].text();
        updateHead(find<Image>("img_head"), int(mail["image"].num()), mail["head"].text());
        setTexts(*this, {{"txt_name", mail["name"].text()},
                            {"txt_union", fmt::format("({}){}", mail["guildShortName"].text(), alliance)},
                            {"txt_content", text(103740, alliance)}, {"btn_join", 115001}});
        setTaps(*this, {{"btn_join", [this] { join(); }}, {"btn_close", [this] { fold(); }}});
        // It starts at a tenth of its size and springs a little past full size before it settles.
        setScale(0.1f);
        run(eased(ease::backOut, scaleTo(0.2, 1)));
    }

private:
    void join() {
        Alert::showLoading();
        // The first handler holds only the id, not the banner, so the player's data is updated
        // without need of it. The second moves the banner and is therefore bound to it.
        Request::send("Guild_Join_By_Invite", {{"isInvite", true}, {"mailId", id}},
            {.success =
                    [id = id](const Value& reply) {
                        // Looked up again, since the mail may be gone by the time the reply comes.
                        if (Mail* mail = emailProxy.getMail(id)) mail->isHead = true;
                        proxy::userProxy.updateUnionData(reply);
                        emailProxy.showDialog = false;
                    },
                .screen = on(this, [this](const Value&) {
                    fold();
                    allianceHome().push();
                })});
    }

    // Shrinking and moving run side by side for a tenth of a second; only then does the node
    // remove itself.
    void fold() { run(sequence(together(scaleTo(0.1, 0), moveTo(0.1, {540, 60})), removeSelf())); }

    const int64_t id;
};

static const bool opened = cls::NodeJoinUnionMain.opens<NodeJoinUnionMain>();
