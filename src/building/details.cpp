// What a building is and does, and how to get rid of it.
#include "building/panel.h"
#include "city/city.h"
#include "model/army.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/hospital.h"
#include "model/resource.h"
#include "model/user.h"
#include "tables/bonuses.h"
#include "tables/resources.h"
#include "tables/war.h"
#include "ui/doors/city.h"
#include "ui/format.h"
#include "ui/keep.h"

#include <climits>
#include <cmath>

using namespace building;
using proxy::buildingProxy;

// What the player's bonuses add to a value; those of a building count from 1.
static double bonus(const Building& of, int place, int value) {
    // The local name doesn't get in the way of the namespace: before a double colon the language
    // looks only for namespaces and types. So buff(buff::marchTroops) calls the function with the
    // constant.
    const Buff buff = buffOf;
    switch (of.code) {
        case farm:
        case sawmill:
        case ironMine:
        case mithrilMine: {
            // The result is only what comes on top. A value of 100 with a buff of 0.25 brings 125,
            // so the bonus is 25; with the speed-up it is 250 - 100 = 150.
            const double brings = value * (1 + proxy::resourceProxy.getIncomeBuff(of.code));
            return brings * (buildingProxy.isSpeedState(of.location) ? 2 : 1) - value;
        }
        case tent: return place == 2 ? buff(buff::trainingPlaces) : 0;
        // Fits shownValue, which writes the maximum capacity for this line, so both numbers
        // together make the beds.
        case hospital: return place == 2 ? double(proxy::healProxy.getBeds() - proxy::healProxy.getMaxCapacity()) : 0;
        // A fixed amount plus a share of the value: 500 and 0.1 on a value of 1000 add 600.
        case storehouse: return buff(buff::protectedGoods) + value * buff(buff::protectedShare);
        // The tax is lowered, hence the minus; addValues drops the sign and writes it itself.
        case market: return place == 1 ? buff(buff::marketLoad) : -buff(buff::marketTax);
        case embassy: return place == 2 ? buff(buff::helpTime) : place == 3 ? buff(buff::alliedPlaces) : 0;
        case wall: return buff(place == 1 ? buff::trapCapacity : buff::wallDefence);
        case square: return buff(buff::marchTroops);
        case warHall: return buff(buff::rallyTroops);
    }
    return 0;
}

static int64_t shownValue(const Building& of, int place, int value) {
    // The bonus is written beside the value, so it is taken out of the tent's total here: 250
    // places with a bonus of 50 are shown as 200 + 50.
    if (place == 2 && of.code == tent)
        return proxy::trainProxy.getMaxCapacity() - int(proxy::buffProxy.getBuff(buff::trainingPlaces));
    if (place == 2 && of.code == hospital) return proxy::healProxy.getMaxCapacity();
    return value;
}

namespace {
class LayerMoreInfo : public FormPopup {
public:
    explicit LayerMoreInfo(const Building& of) : FormPopup("layout/MoreInfo.csb") {
        auto& row = config::tempBuilding[of.code];
        setTexts(layout, {{"text_title", levelText(text(row.name), of.level)}, {"text_desc", text(row.description)},
                             {"text_name", text(102191, text(row.name))}});
        setTaps(layout, {{"btn_close", [this] { close(); }}});
        auto& list = layout.find<ListView>("list");
        for (int level = 0; level < int(row.information.size()); ++level) {
            auto line = makeLevelRow(row, level, level == of.level);
            if (level > 0) list.addRow(std::move(line));
            else layout.find("levels").insert(std::move(line), 0);  // the heads stay in view
        }
        // At level 5, index 5 is the line of level 6 and index 4 its own. The own line is asked
        // for last, so it has the final say on the position.
        for (int shown : {of.level, of.level - 1}) list.showRow(shown);  // with what the next level brings
    }
};

class NodeDetails : public CityPanel {
public:
    explicit NodeDetails(int site) : CityPanel("layout/Details.csb", ""), site(site) {
        auto* record = buildingProxy.getBuilding(site);
        if (!record) return;
        setTaps(layout, {{"bgr_full", [this] { close(); }},
                            {"btn_moreInfo",
                                [site] {
                                    // Looked up at the tap, so the popup shows the level the
                                    // building has by then, and nothing opens if it is gone.
                                    if (auto* of = buildingProxy.getBuilding(site)) showPopup<LayerMoreInfo>(*of);
                                }},
                            {"btn_another", [this] { removeBuilding(); }, "sound46"}});
        // Buildings that aren't outer ones can't be torn down. refresh therefore has to seek the
        // button.
        if (!BuildingProxy::isOuterBuilding(record->code)) layout.find("btn_another").remove();
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        auto* record = buildingProxy.getBuilding(site);
        if (!record) return;
        describe(*record);
        if (auto* demolish = layout.seek<Button>("btn_another")) {
            // Tearing down is offered only while the building is idle.
            demolish->setEnabled(record->status == building::idle);
            demolish->setBright(record->status == building::idle);
        }
        auto& list = layout.find<ListView>("list_info");
        list.refill([&] {
            // For a building that opens arms the list is left empty.
            if (config::tempBuilding[record->code].openArms.empty()) addValues(list, *record);
        });
        fitSheet(list);
    }

    static void addValues(ListView& list, const Building& of) {
        auto& levels = config::tempBuilding[of.code].currentInfo;
        // Levels count from 1 and the table from 0. This keeps level 0, and a level beyond the
        // table, from reading outside it.
        if (of.level < 1 || of.level > int(levels.size())) return;
        // The storehouse shows no more lines than there are resources opened at the player's
        // level: with two opened, the third line ends the loop. Other buildings have no such
        // limit.
        const int opened = of.code == storehouse ? int(resourcesAt(proxy::userProxy.getLevel()).size()) : INT_MAX;
        int place = 0;
        for (auto& detail : levels[size_t(of.level) - 1]) {
            if (++place > opened) break;
            Node& row = list.addRow<FormNode>("layout/Details.csb", "panel_item");
            row.find<Image>("img_icon").setPicture("icon/" + detail.icon + ".png");
            // Rounded up without its sign, so that a small bonus still shows: 12.1 becomes 13, and
            // -2.4 becomes 3 with the minus put in by the next line.
            const auto extra = int64_t(std::ceil(std::abs(bonus(of, place, detail.value))));
            const char* sign = of.code == market && place > 1 ? " - " : " + ";
            setTexts(row,
                {{"text_info", text(detail.label)}, {"text_num", number_format(shownValue(of, place, detail.value))},
                    {"text_bonus", extra ? sign + number_format(extra) : ""}});
        }
    }

    void removeBuilding() {
        auto* record = buildingProxy.getBuilding(site);
        // The record is fetched before the panel closes, and the rest runs without the panel's
        // nodes.
        close();
        if (!record) return;
        // The callback takes a copy of site, because the panel is already closed when the answer
        // comes.
        submit({.message = "Building_Destroy",
            .content = {{"isNow", 0}, {"id", record->id}},
            .screen = [site = site](const Value&) {
                // The player may have left the city by then, and in that case there is nothing to
                // redraw.
                if (City* city = City::live()) city->refreshBuilding(site);
            }});
    }

    const int site;
};
const bool opened = cls::NodeDetails.opens<NodeDetails>();
}  // namespace
