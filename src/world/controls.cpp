/*
 * Fills the controls over the world map: the HUD, the opening tasks, the kingdom's number and the
 * buttons. Buttons without a use at the moment are removed rather than given a tap.
 */
#include "hud/hud.h"
#include "model/palace.h"
#include "model/user.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "world/scene.h"

using proxy::userProxy;

void addWorldControls(Node& layout, WorldCamera& camera) {
    addHud(layout);
    addOpeningTasks(layout);
    layout.find<Text>("txt_kingdom").setText(text(108533) + std::to_string(global.toKingdomSid));
    constexpr int LAST_YOUNG_LEVEL = 6;
    // Help stays only at home and up to level 6; at 7 it goes.
    if (isAbroad() || openingLevel() > LAST_YOUNG_LEVEL) layout.find("btn_help").remove();
    else setTaps(layout, {{"btn_help", [] { cls::PopupWorldHelp.show(1); }}});
    if (global.toKingdomSid == userProxy.kingdom) layout.find("btn_own_kingdom").remove();
    else setTaps(layout, {{"btn_own_kingdom", [] { openKingdom(userProxy.kingdom, {}); }}});
    setTaps(layout, {
                        {"btn_search", [] { cls::layer_world_search.show(); }},
                        {"btn_locations", [] { cls::SceneLocations.push(); }},
                        {"btn_thumb", [] { cls::SceneThumb.push(); }},
                        {"btn_location",
                            [&camera] {
                                // Asked at the tap, so it is where the camera stands then; the
                                // camera must outlive the layout.
                                const Tile tile = camera.location();
                                cls::PopupLocation.show(tile.x, tile.y);
                            }},
                    });
}
