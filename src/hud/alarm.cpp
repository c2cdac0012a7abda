/*
 * Watches for marches and shows the watchtower's button and a glowing frame while there is one.
 * The frame's picture tells friendly marches from others; a tick compares the wanted picture with
 * the shown one and rebuilds the frame only on a change.
 */
#include "engine/director.h"
#include "engine/image.h"
#include "hud/parts.h"
#include "model/user.h"
#include "model/watchtower.h"
#include "ui/keep.h"

using proxy::userProxy;
using proxy::watchtowerProxy;

// The order counts: a sure attack is hostile whoever sends it. A march with an alliance is
// friendly if that is the player's; one without only if it is his own and he has none either.
static bool isFriendly(const IncomingMarch& march) {
    constexpr int SURE_ATTACK = 31;
    if (march.type == SURE_ATTACK) return false;
    if (march.uid == "10006") return true;
    return march.guildId ? march.guildId == userProxy.guildId : !userProxy.guildId && march.uid == UserProxy::uid;
}

namespace {
// A frame round the screen that glows as long as a march is on its way.
class Alarm : public Node {
public:
    explicit Alarm(Node& layout) : watchtower(layout.find("btn_watchtower")) {
        keepTicking(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        auto* march = watchtowerProxy.getEffectiveAction();
        // An ignored march loses its frame but keeps the button.
        watchtower.setVisible(march);
        const char* picture = !march || watchtowerProxy.isIgnore() ? ""
                              : isFriendly(*march)                 ? "ui/helping.png"
                                                                   : "ui/warning.png";
        if (std::exchange(shown, picture) == picture) return;
        removeFrame();
        if (*picture) addFrame(picture);
    }

    void removeFrame() {
        if (frame) frame->remove();
    }
    void addFrame(const char* picture) {
        auto& glow = add<Image>(picture);
        glow.setEdges({60, 60, 60, 60});
        glow.setAnchor({0, 0});
        glow.setSize(director().window());
        glow.run(forever(sequence(fadeTo(0.6, 100), fadeTo(0.6, 255))));
        frame = &glow;
    }

    Node& watchtower;
    Weak<Node> frame;
    std::string shown;
};
}  // namespace

void addAlarm(Node& layout) { layout.add(std::make_unique<Alarm>(layout), -1); }  // behind the controls
