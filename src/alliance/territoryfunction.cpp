// What a fortress does for its alliance, and what another alliance's field is.
#include "link/request.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/world.h"
#include "ui/doors/alliance.h"
#include "ui/popups/listpopup.h"

namespace {
// Holds two popups that are filled from a server reply. The first lists the four functions of a
// fortress and greys their icons until it is finished. The second tells about a field in the
// layout of a plain alert, and its button leads on to the alliance that owns the field, after
// another request for that alliance's data.
class SceneTerritoryFunction : public ListPopup {
public:
    SceneTerritoryFunction(const MapObject&, const Value& reply) : ListPopup(4300067) {
        constexpr int FUNCTIONS = 4, NAMES = 4300005, DESCRIPTIONS = 4300001;
        // States 0 and 1 come before the building is finished; from 2 on its functions count as
        // working.
        const bool isFinished = reply["info"]["state"].num() > 1;
        addHeading(4300033);
        for (int i = 0; i < FUNCTIONS; ++i) {
            auto& row = list.addRow<FormNode>("layout/Node_TerritoryFunction.csb");
            auto& icon = row.find<Image>("img_icon");
            icon.setPicture(fmt::format("territory/function_{}.png", i + 1));
            icon.setGray(!isFinished);
            // Names and descriptions are consecutive texts: for i = 2 they are 4300007 and
            // 4300003. The pictures count from 1 instead.
            setTexts(row, {{"txt_name", NAMES + i}, {"txt_info", DESCRIPTIONS + i}});
        }
        fit();
    }
};

class PopupTerritoryBuildInfo : public FormPopup {
public:
    explicit PopupTerritoryBuildInfo(const Value& reply) : FormPopup("layout/Layer_Alert.csb") {
        // Parts of the alert that have no use here.
        for (auto* part : {"btn_other", "cost"}) layout.find(part).remove();
        const Value mine = reply["mine"];
        setTexts(layout, {{"txt_title", territory::name(int(mine["code"].num()))},
                             {"txt_info", text(4300050) + " " + text(4300051)}, {"txt_ok", 115025}});
        // The owner is copied into the function, and showOwner() is static, so neither needs the
        // popup once it has closed. Without an owner's id above 0 the button just closes.
        setTaps(layout, {{"btn_ok", [this, owner = mine["guildId"]] {
                              close();
                              if (owner.num() > 0) showOwner(owner);
                          }}});
    }

private:
    static void showOwner(const Value& guildId) {
        submit({.message = "Guild_Get_Info",
            .content = {{"guildId", guildId}},
            .store = {},
            .screen = [](const Value& reply) {
                // The reply is extended by whether the player is abroad at that moment, which the
                // scene gets together with the alliance's data.
                cls::SceneUnionInfo.push(reply["guildInfo"].with("isAbroad", isAbroad()));
            }});
    }
};
// Because of the && the second popup is registered only if the first call has returned true.
const bool opened = cls::SceneTerritoryFunction.opens<SceneTerritoryFunction>() &&
                    cls::PopupTerritoryBuildInfo.opens<PopupTerritoryBuildInfo>();
}  // namespace
