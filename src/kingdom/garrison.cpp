// Who guards the palace, a trebuchet or an honor city. Each lord's row opens to his troops; others can join them.
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/march.h"
#include "model/palace.h"
#include "ui/cells/armyrows.h"
#include "ui/doors/kingdom.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/screen.h"

namespace {
// Shows the lords who guard a place, with two rows below them for joining. Garrison holds what the
// kinds of place share: title, picture, request and rows. Its subclasses choose the march type and
// either ask the server, each with its own message, or hand over armies they were given. Each
// lord's GarrisonRow keeps his army and builds the troop rows only when pressed.
constexpr const char* LAYOUT = "layout/Layer_palance_solid_detail.csb";

class GarrisonRow : public Column {
public:
    explicit GarrisonRow(const Value& lord) : army(lord["army"]) {
        setGap(8);
        auto& head = add<FormNode>(LAYOUT, "lord");
        // A missing image reads as -1 and leaves the portrait of the layout; 0 is a valid image.
        if (const int image = int(lord["image"].num(-1)); image >= 0)
            updateHead(head.find<Image>("img_head"), image, lord["head"].text());
        setTexts(
            head, {{"txt_name", lord["name"].text()}, {"txt_troops", text(4300077) + number_format(countOf(army))}});
        // The weak pointer troops is the only record of whether the row is open. The arrow is
        // turned after the change, to 90 degrees if troops are shown and back to 0 if not.
        press(head, {.slack = 20}, [this, &arrow = head.find("img_arrow")] {
            if (troops) troops->remove();
            else addArmy(open(), army, {});
            arrow.setRotation(troops ? 90 : 0);
        });
    }

private:
    // The column is added to the row and remembered before addArmy() fills it, so that the next
    // press finds it.
    Node& open() {
        auto& shown = add<Column>();
        shown.setGap(8);
        troops = &shown;
        return shown;
    }

    const Value army;
    Weak<Node> troops;
};

class Garrison : public ScreenLayer {
protected:
    // The title passed to the base is only a start: describe() sets the one that fits the place.
    Garrison(const MapObject& place, int marchType)
        : ScreenLayer(LAYOUT, 110138, {.links = {.gold = false}}), place(place), marchType(marchType) {
        describe();
    }

    // Called from the constructors of the subclasses; the layer stands without rows until the
    // reply comes.
    void ask(std::string_view message) {
        Request::send(message, {{"poX", place.x}, {"poY", place.y}}, {.screen = on(this, [this](const Value& reply) {
            show(reply["armys"]);
            setTexts(layout, {{"txt_count", count(reply)}});
        })});
    }

    // Rows are added without clearing the list, so a second call would show the lords and the join
    // rows twice.
    void show(const Value& armys) {
        constexpr int JOIN_ROWS = 2;
        for (Value lord : armys) list.addRow<GarrisonRow>(lord);
        for (int i = 0; i < JOIN_ROWS; ++i)
            press(list.addRow(Layout::loadPart(LAYOUT, "join")), {.slack = 20}, [this] {
                // The order is put together from the fields before close(), so that opening the
                // march no longer needs this layer.
                const Value order{{"type", marchType}, {"toPosX", place.x}, {"toPosY", place.y}, {"size", place.size}};
                close();
                openNetSceneMarch(order);
            });
    }

private:
    void describe(int title, int words, const std::string& picture) {
        setTitle(title);
        setTexts(layout, {{"txt_info", words}});
        layout.find<Image>("img_place").setPicture(picture);
    }

    void describe() {
        // The coordinates are tried first, so an honor city is known whatever its type says. What
        // is neither that nor a trebuchet is shown as the palace.
        if (auto* city = SpaProxy::getHonorCity(place.x, place.y))
            describe(123110, 110150, fmt::format("world/HonorCity_{}.png", city->index));
        else if (place.type == MapObject::trebuchet) describe(110139, 110149, "world/trebuchet1.png");
        else describe(110138, 110148, "world/palace.png");
    }

    static std::string count(const Value& reply) {
        return number_format(reply["armyNum"].num()) + "/" + number_format(reply["armyLimit"].num());
    }

    const MapObject place;
    const int marchType;
    ListView& list = layout.find<ListView>("list");
};

class LayerPalanceSolidDetail : public Garrison {
public:
    explicit LayerPalanceSolidDetail(const MapObject& place) : Garrison(place, March::palace) {
        ask("CS_OFFICIAL_OCCUPY_ARMYS");
    }
};

class LayerHonorCitySolidDetail : public Garrison {
public:
    explicit LayerHonorCitySolidDetail(const MapObject& place) : Garrison(place, March::honorCity) {
        ask("CS_FAMOUS_CITY_OCCUPY_INFO");
    }
};

// Those whom the caller knows already.
class LayerHonorCitynpcInfo : public Garrison {
public:
    // Nothing is requested here, so there are no figures for the count and its text is hidden.
    LayerHonorCitynpcInfo(const MapObject& place, const Value& armys) : Garrison(place, March::honorCity) {
        layout.find("txt_count").setVisible(false);
        show(armys);
    }
};
// Each opens() is reached only if the one before it returned true, as && stops at the first false.
const bool opened = cls::LayerPalanceSolidDetail.opens<LayerPalanceSolidDetail>() &&
                    cls::LayerHonorCitySolidDetail.opens<LayerHonorCitySolidDetail>() &&
                    cls::LayerHonorCitynpcInfo.opens<LayerHonorCitynpcInfo>();
}  // namespace
