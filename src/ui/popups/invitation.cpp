/*
 * Keeps at most one invitation on the running scene and finds it again by its tag.
 * showInvitation() removes the old banner first, even if the mail no longer exists and no new one
 * follows. From then on the banner checks itself each frame.
 */
#include "ui/popups/invitation.h"

#include "engine/timer.h"
#include "model/mail.h"
#include "model/user.h"
#include "ui/doors/alliance.h"

constexpr int INVITATION_TAG = 2003;

void removeInvitation() {
    Scene* scene = director().running();
    if (Node* banner = scene ? scene->child(INVITATION_TAG) : nullptr) banner->remove();
}

void showInvitation(int64_t mail) {
    removeInvitation();
    Scene* scene = director().running();
    if (!scene || !proxy::emailProxy.getMail(mail)) return;
    auto banner = cls::NodeJoinUnionMain.make(mail);
    if (!banner) return;
    banner->setPosition((scene->size().width - banner->size().width) / 2, 100);
    Node& shown = scene->add(std::move(banner), POPUP_Z, INVITATION_TAG);
    // The banner is a child of the scene and the callback hangs on the banner, so both may be
    // captured without ownership.
    eachFrame(&shown, [&shown, scene](double) {
        if (proxy::userProxy.guildId > 0) return shown.remove();  // he has joined one meanwhile
        shown.setVisible(!openPopup(*scene));                     // these come first
    });
}
