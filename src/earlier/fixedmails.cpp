// Mails that say the same to everyone: what stands in their layouts.
#include "ui/doors/mail.h"
#include "ui/screen.h"

namespace {
struct SceneNoticeUpdate : Screen {
    SceneNoticeUpdate() : Screen("layout/Layer_NoticeUpdate.csb", 105261) {
        // The amounts are constants and the screen takes no arguments, so another gift means
        // another number in this line.
        setTexts(layout, {{"txt_food", number_format(10'000)}, {"txt_wood", number_format(10'000)},
                             {"txt_iron", number_format(2'000)}});
    }
};
struct SceneInvitation : Screen {
    SceneInvitation() : Screen("layout/Layer_NoticeInvitation.csb", 103735) {}
};
struct SceneLoginReward : Screen {
    SceneLoginReward() : Screen("layout/Layer_NoticeLogin.csb", 105305) {
        setTexts(layout, {{"txt_food", number_format(10'000)}});
    }
};
// Only its own button leads back.
struct SceneMoveCity : Screen {
    SceneMoveCity() : Screen("layout/Layer_NoticeMove.csb", 103734) {
        setTaps(*this, {{"bar/btn_back", [] { director().pop(); }, "sound53"}});
    }
    // Overridden with nothing, so that the key does not fall through to what Screen would do with
    // it.
    void onKeyBack() override {}
};
// The chain stops at the first false: if one opens() gave false, those after it would not be
// called.
const bool opened = cls::SceneNoticeUpdate.opens<SceneNoticeUpdate>() &&
                    cls::SceneInvitation.opens<SceneInvitation>() && cls::SceneLoginReward.opens<SceneLoginReward>() &&
                    cls::SceneMoveCity.opens<SceneMoveCity>();
}  // namespace
