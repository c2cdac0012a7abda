// Codes: of gifts, and those by which friends invite each other.
#include "engine/edit.h"
#include "link/services.h"
#include "model/user.h"
#include "ui/cells/tabs.h"
#include "ui/doors/lord.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

// False when there is none to send. How it went comes later, as a toast.
static bool sendCode(const Node& form) {
    constexpr int WRONG_CODE = -9003;
    const std::string code = form.find<Edit>("edit").text();
    if (code.empty()) Toast::show(text(WRONG_CODE));
    else Request::sendCdKey(code);
    return !code.empty();
}

static void copyCode() {
    setClipboard(userProxy.inviteCode);
    Toast::show(text(105078));
}

namespace {
class PopupActivationCode : public FormPopup {
public:
    PopupActivationCode() : FormPopup("layout/Layer_GiftCode.csb") {
        setTaps(layout, {{"btn_ok", [this] {
                              // An empty code keeps the popup open, so that he can still type one;
                              // SceneInvite ignores the answer.
                              if (sendCode(layout)) close();
                          }}});
    }
};

// To paste it wherever they talk.
class PopupInvite : public FormPopup {
public:
    PopupInvite() : FormPopup("layout/Layer_Invite.csb") {
        // Both buttons do the same: they copy the code and open no other app.
        for (auto* button : {"btn_facebook", "btn_twitter"})
            setTaps(layout, {{button, [this] {
                                  // copyCode uses nothing of the popup, so it can follow close.
                                  close();
                                  copyCode();
                              }}});
    }
};

class SceneInvite : public Screen {
public:
    SceneInvite() : Screen("layout/Scene_Invite.csb", 105075) {
        // The first pair has to name its type: from it the compiler deduces that of the second,
        // whose braces alone tell nothing.
        for (auto [button, page] : {std::pair{"btn_reward", "collect"}, {"btn_invite", "friends"}})
            tabs.add(layout.find<Button>(button), [&shown = layout.find(page)]() -> Node& {
                // The page was looked up once, when the tab was added; the reference needs it to
                // live as long as the tabs.
                shown.setVisible(true);
                return shown;
            });
        // Comes after both tabs are added; 0 is the first pair above, the rewards.
        tabs.choose(0);
        setTexts(layout, {{"txt_code", userProxy.inviteCode}, {"txt_invited", text(105051, userProxy.invitedNum)}});
        setTaps(layout, {{"btn_enter", [this] { sendCode(layout); }}, {"btn_copy", copyCode},
                            {"btn_friends", [] { showPopup<PopupInvite>(); }}});
    }

private:
    Tabs tabs;
};
}  // namespace

static const bool opened =
    cls::PopupActivationCode.opens<PopupActivationCode>() && cls::SceneInvite.opens<SceneInvite>();
