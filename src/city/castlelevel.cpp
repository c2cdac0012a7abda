// The event of the castles' levels: a badge in turning light beside the builders, as long as it runs.
#include "city/scene.h"
#include "engine/label.h"
#include "engine/timer.h"
#include "hud/hud.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/doors/events.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"

using proxy::userProxy;

void addCastleLevel(Node& layout) {
    Node& button = layout.find("btn_castleLevel");
    button.find("img_light").run(forever(rotateBy(18, 360)));
    setTaps(layout, {{"btn_castleLevel", [] {
                          submit({.message = "GET_OPEN_CASTLE_LEL_INFO", .screen = [](const Value& reply) {
                                      cls::SceneOpenCastleLevel.show(reply["openCastleInfo"], reply["receiveFlag"]);
                                  }});
                      }}});
    // On a low window it would lie over the ring of the castle's buttons.
    eachFrame(&layout, [&button](double) { button.setVisible(userProxy.kingLevelCode != 0 && !openMenu); });
    keepTicking(layout, [&button] {
        const int64_t left = userProxy.openNextRefreshTime - proxy::now();
        button.find("img_mark").setVisible(userProxy.kingLevelState == 1);
        button.find("img_time").setVisible(left > 0);
        button.find<Text>("txt_time").setText(clockText(left));
    });
}
