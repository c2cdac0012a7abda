#include "hud/hud.h"
#include "model/global.h"
#include "ui/cls.h"
#include "ui/form.h"
#include "world/scene.h"

void addWorldControls(Node& layout, WorldCamera& camera) {
    addHud(layout);
    addOpeningTasks(layout);
    layout.find<Text>("txt_kingdom").setText(text(108533) + std::to_string(global.toKingdomSid));
    setTaps(layout, {{"btn_search", [] { cls::layer_world_search.show(); }},
                     {"btn_locations", [] { cls::SceneLocations.push(); }},
                     {"btn_thumb", [] { cls::SceneThumb.push(); }},
                     {"btn_location", [&camera] {
                          const Tile tile = camera.location();
                          cls::PopupLocation.show(tile.x, tile.y);
                      }}});
}
