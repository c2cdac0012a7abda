// The other edition's list of the player's soldiers and traps, to look at.
#include "army/soldiers.h"
#include "engine/image.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "model/army.h"
#include "model/building.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/captions.h"
#include "ui/doors/army.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/screen.h"

using proxy::armsProxy, proxy::healProxy, proxy::userProxy;

namespace {
class SceneTroopDetails_pp : public Screen {
public:
    SceneTroopDetails_pp() : Screen("layout/Scene_TroopDetails.csb", 108585), list(layout.find<ListView>("listview")) {
        updateHead(layout.find<Image>("img_head"), userProxy.image, userProxy.head);
        // After a new login the army is asked for again through load(), whereas the keep below
        // only redraws from what the proxies already hold.
        keep(*this, {notice::LOGGED_IN_AGAIN}, [this] { load(); });
        keep(*this, [this] {
            // Changes that come before the first answer draw nothing; load() does the first
            // drawing itself once it has set the flag.
            if (isKnown) refresh();
        });
    }

private:
    void load() {
        loadArmy(on(this, [this] {
            isKnown = true;
            refresh();
        }));
    }

    void refresh() {
        // show() only adds rows and never clears any, so it has to be called through refill(), or
        // the list would grow with each change.
        list.refill([this] { show(); });
    }

    void show() {
        auto of = [](int64_t part, int64_t all) { return number_format(part) + "/" + number_format(all); };
        const auto traps = armsProxy.getAvailableTraps();
        // Worked out once because it is shown twice, in the summary on top and in the header over
        // the traps.
        const std::string trapCount = of(armsProxy.getAvailableTrapsTotalNum(), proxy::buildingProxy.getTrapCapacity());
        setTexts(layout, {{"txt_total", number_format(armsProxy.getTotalArmyNum())},
                             {"txt_city", number_format(armsProxy.getAvailableArmsTotalNum())},
                             {"txt_marches", of(armsProxy.getTotalNumOfActions(), userProxy.getMaxAction())},
                             {"txt_upkeep", text(105594, armsProxy.getTotalConsumeRate())}, {"txt_traps", trapCount},
                             {"txt_wounded", of(healProxy.getTotalWoundedNum(), healProxy.getBeds())}});

        // Grouped by the building that trains them. A std::map is walked by ascending key, so the
        // groups stand in the order of their building codes, however the troops come in.
        std::map<int, std::vector<Troops>> families;  // the strongest of each first
        for (auto& troops : armsProxy.getAvailableArms()) {
            auto& family = families[config::tempArms[troops.armsCode].buildingCode];
            // Putting each at the front reverses the order of getAvailableArms(): kinds A, B, C of
            // one building end up as C, B, A.
            family.insert(family.begin(), troops);
        }
        for (auto& [hall, troops] : families) {
            addHeader(text(config::tempBuilding[hall].name));
            addTiles(troops);
        }
        // Without traps neither their header nor an empty row is added; the summary above still
        // tells their count and capacity.
        if (traps.empty()) return;
        addHeader(text(102185) + "  " + trapCount);
        addTiles(traps);
    }

    void addHeader(const std::string& title) {
        setTexts(list.addRow<FormNode>("layout/Scene_TroopDetails.csb", "header"), {{"txt_title", title}});
    }

    // Lays the tiles out three to a row, so seven kinds fill rows of 3, 3 and 1. The first pass
    // always makes a row, since 0 % 3 is 0, and an empty list never enters the loop, so row is not
    // used while null.
    void addTiles(const std::vector<Troops>& troops) {
        constexpr size_t ACROSS = 3;
        Row* row = nullptr;
        for (size_t i = 0; i < troops.size(); ++i) {
            if (i % ACROSS == 0) {
                row = &list.addRow<Row>();
                row->setGap(16);
            }
            // The binding goes by position: Troops must keep the code first and the number second,
            // or the two would be swapped without an error wherever their types allow it.
            auto [code, num] = troops[i];
            auto& tile = row->add<FormNode>("layout/Troops.csb", "tile");
            tile.find<Image>("img_troops").setPicture(TrainProxy::getArmsImage(code).img);
            tile.find<Image>("img_level").setPicture(fmt::format("ui/num_{}.png", config::tempArms[code].level));
            tile.find("canUp").remove();
            setTexts(tile, {{"txt_name", config::tempArms[code].name.id}, {"txt_num", number_format(num)}});
            // Done again after each tile, so that the last call has the names of the full row
            // before it.
            evenOut(*row, "txt_name");
        }
    }

    ListView& list;
    bool isKnown = false;  // the total, which the server tells
};
const bool opened = cls::SceneTroopDetails_pp.opens<SceneTroopDetails_pp>();
}  // namespace
