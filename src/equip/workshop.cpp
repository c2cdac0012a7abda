// The material workshop: the player drags a material onto the anvil; it is made once those before it are done.
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "equip/show.h"
#include "model/building.h"
#include "model/gold.h"
#include "model/notices.h"
#include "rules/forging.h"
#include "tables/city.h"
#include "ui/cells/countdown.h"
#include "ui/cells/tabs.h"
#include "ui/doors/equip.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

#include <numbers>

using proxy::buildingProxy;

namespace {
constexpr const char* LAYOUT = "layout/Workshop.csb";

// All requests of the workshop go this way. The reply does not touch the screen: its "workshop"
// part is fired as a notice under the name buildingInfo, and the page is drawn from the building's
// record.
void send(std::string_view message, const Value& content = {}) {
    submit({.message = std::string(message), .content = content, .success = [](const Value& reply) {
                fire(notice::REFRESH_WORKSHOP, {{"buildingInfo", reply["workshop"]}});
            }});
}

// Its price falls with the time left.
class Hurry : public FormPopup {
public:
    // Here end is the moment when the material is done, and left is the number shown after text
    // 109219.
    Hurry(int64_t end, int left) : FormPopup("layout/Layer_SpeedUp.csb") {
        setTexts(layout, {{"text_info", fmt::format("{}\n{}: {}", text(102283), text(109219), left)}});
        setTaps(layout, {{"btn_speedUp", [this] {
                              close();
                              send("CS_WORKSHOP_COMPLETE_MATERIAL");
                          }}});
        // The write function returns the text of the timer and sets the price on the side, so both
        // follow the same number of seconds. At the end the popup closes, as there is nothing left
        // to hurry.
        countdown(layout.find<Text>("text_timer"), {.end = end,
                                                       .write =
                                                           [this](int64_t seconds) {
                                                               const int64_t gold = GoldProxy::calculateGold(seconds);
                                                               setTexts(layout, {{"text_gold", number_format(gold)}});
                                                               return text(108659) + clockText(seconds);
                                                           },
                                                       .ended = [this] { close(); }});
    }
};

// Materials lie on an arc around the wheel, one cell for each line, and the tab decides in which
// quality they are shown and ordered. Dropping one on the anvil sends a request; refresh() then
// draws the queue from the record. In that queue entry 0 is the material being made and the others
// wait in the list.
class Layer_Workshop : public ScreenLayer {
public:
    Layer_Workshop()
        : ScreenLayer(LAYOUT, config::tempBuilding[building::materialWorkshop].name.id, {.closesAll = true}),
          wheel(layout.find("wheel")),
          tag(layout.find("tag")) {
        // Tab 0 is the common quality and tab 1 the fine one, each with the hours it takes. Their
        // order matters, because the chosen number is used as the quality.
        for (int quality = 0; quality < 2; ++quality) {
            auto& tab = layout.find<Button>(quality ? "tab_fine" : "tab_common");
            tab.setTitle(fmt::format("{} ({})", qualityName(quality), text(105591, workshop::HOURS[quality])));
            qualities.add(tab);
        }
        // The cells must exist before a tab is chosen, since the handler below writes into
        // materials for each line.
        for (int line = 0; line < workshop::LINES; ++line) addMaterial(line);
        qualities.onChoose = [this](int quality) {
            for (int line = 0; line < workshop::LINES; ++line)
                materials[size_t(line)]->show(materialItem(rowOf(line, quality), 0));
        };
        qualities.choose(0);
        setTaps(layout, {{"btn_storage",
                             [this] {
                                 close();
                                 cls::Layer_Equipment_Box.show();
                             }},
                            {"btn_hurry", [this] { hurry(); }}});
        keep(*this, [this] { refresh(); });
    }

private:
    static const GoodsRow& rowOf(int line, int quality) { return config::tempGoods[workshop::material(line, quality)]; }
    // Gives an empty building when there is no workshop, so that callers find an empty queue and
    // need no null check. It is asked for anew each time, because a tap can come after the record
    // has changed.
    static const Building& record() {
        static const Building none{};
        const Building* workshop = buildingProxy.getBuilding(workshop::SITE);
        return workshop ? *workshop : none;
    }

    void addMaterial(int line) {
        constexpr float ACROSS = 256, HALF_CELL = 42;
        const double angle = line * std::numbers::pi / 6;
        const Vec2 middle{wheel.size().width / 2, wheel.size().height / 2};
        // Keeps the cells inside a low wheel by flattening the circle. At a height of 500 the
        // middle is at 250 and the upright reach is 208; from a height of 596 on it is the full
        // 256.
        const float upright = std::min(ACROSS, middle.y - HALF_CELL);
        const Vec2 home = middle + Vec2{ACROSS * float(std::cos(angle)), upright * float(std::sin(angle))};
        auto& cell = wheel.add<ItemCell>();
        cell.setName(fmt::format("material_{}", line));
        cell.setAnchor({0.5f, 0.5f});
        cell.setPosition(home);
        cell.setScale(0.85f);
        // Added in the order of the lines, so materials[line] is the cell of that line.
        materials.push_back(&cell);
        cell.onTouch({.pressed =
                          [this, &cell, line](const Touch& touch) {
                              // Returning false leaves the touch to others; a drag begins only
                              // inside the cell.
                              if (!cell.covers(touch.at)) return false;
                              // Lifts the cell above its neighbours while it is dragged; putBack()
                              // sets it to 0 again.
                              cell.setZ(1);
                              tell(cell, line);
                              return true;
                          },
            .moved =
                [this, &cell, line, home](const Touch& touch) {
                    // The cell moves by as much as the finger has moved since the start, so it
                    // does not jump to the finger when it is gripped near an edge.
                    cell.setPosition(home + touch.at - touch.start);
                    tell(cell, line);
                },
            .released =
                [this, &cell, line, home](const Touch& touch) {
                    // What counts is where the finger is, not the middle of the cell. The quality
                    // is read at this moment, from the tab then chosen.
                    if (layout.find("anvil").covers(touch.at))
                        send("CS_WORKSHOP_ADD_MATERIAL", {{"code", rowOf(line, qualities.chosen()).code}});
                    // The cell goes home whether or not anything was sent; the material shows up
                    // in the queue only through the refreshed record.
                    putBack(cell, home);
                },
            .cancelled = [this, &cell, home](const Touch&) { putBack(cell, home); }});
    }

    // Puts the tag with the name and the time over the cell. It is called on every move, so the
    // tag follows the finger.
    void tell(const Node& cell, int line) {
        constexpr float ABOVE = 84;
        const int quality = qualities.chosen();
        setTexts(tag,
            {{"txt_tag", rowOf(line, quality).name.id}, {"txt_tag_time", clockText(workshop::HOURS[quality] * 3600)}});
        tag.setVisible(true);
        // The tag is centred over the cell but kept within the wheel. With a wheel 600 wide and a
        // tag of 200, room is 400: a cell at 50 would give -50 and gets 0, one at 580 would give
        // 480 and gets 400. The tag must not be wider than the wheel, as std::clamp needs its
        // bounds in order.
        const float room = wheel.size().width - tag.size().width;
        const Vec2 corner{std::clamp(cell.position().x - tag.size().width / 2, 0.f, room), cell.position().y + ABOVE};
        tag.setPlacement({{.fromStart = Length{corner.x}}, {.fromStart = Length{corner.y - tag.size().height / 2}}});
    }

    void putBack(Node& cell, Vec2 home) {
        cell.setPosition(home);
        cell.setZ(0);
        tag.setVisible(false);
    }

    // A finger draws a material onto the anvil, again and again.
    void showHow(bool isIdle) {
        Node& finger = layout.find("finger");
        // The old round is stopped first, so that repeated refreshes do not pile up animations,
        // and the finger stays hidden unless the workshop is idle.
        finger.stopActions();
        finger.setOpacity(0);
        const Vec2 from = materials.front()->position(), to = layout.find("anvil").position();
        // One round takes 3 seconds: 0.3 to appear, 0.9 to move, 0.3 to fade and 1.5 of rest.
        if (isIdle)
            finger.run(forever(sequence(placeAt(from), fadeIn(0.3), moveTo(0.9, to), fadeOut(0.3), delay(1.5))));
    }

    // The queue must not be empty, which both callers check. A start at 1000 with 3600 seconds
    // needed ends at 4600.
    static int64_t endOf(const Building& workshop) {
        return workshop.startProduceTime + workshop.materialIds.front().needTime;
    }

    void refresh() {
        const Building& workshop = record();
        const bool works = !workshop.materialIds.empty();
        showHow(!works);
        layout.find("made").removeChildren();
        layout.find("btn_hurry").setVisible(works);
        setTexts(layout, {{"txt_made", works ? "" : text(109241)}, {"txt_time", ""}});
        // The countdown of an earlier refresh would otherwise go on writing into the text after
        // the queue has run empty.
        stopCountdown(layout.find<Text>("txt_time"));
        if (works) {
            auto& row = config::tempGoods[workshop.materialIds.front().code];
            layout.find("made").add<ItemCell>(materialItem(row, 0));
            setTexts(layout, {{"txt_made", row.name.id}});
            countdown(layout.find<Text>("txt_time"), {.end = endOf(workshop)});
        } else {
            layout.find("made").add<ItemCell>();
        }
        auto& list = layout.find<ListView>("list");
        list.refill([&] {
            // Place 0 is the material in the making, shown above, so the list starts with 1.
            for (int place = 1; place < workshop::PLACES; ++place)
                fill(list.addRow(Layout::loadPart(LAYOUT, "place")), place);
        });
    }

    void fill(Node& row, int place) {
        const Building& workshop = record();
        // Both counts include place 0. With two materials and a usedSize of 3, place 1 is taken,
        // place 2 is open but empty, and place 3 is locked.
        const bool isTaken = size_t(place) < workshop.materialIds.size(), isOpen = place < workshop.usedSize;
        row.setName(fmt::format("place_{}", place));
        row.find("item").add<ItemCell>(
            isTaken ? materialItem(config::tempGoods[workshop.materialIds[size_t(place)].code], 0) : Item{});
        row.find("img_lock").setVisible(!isOpen);
        row.find("btn_remove").setVisible(isTaken);
        // The index sent is the place in the whole queue, where 0 is the one being made.
        setTaps(row, {{"btn_remove", [place] { send("CS_WORKSHOP_REMOVE_MATERIAL", {{"index", place}}); }}});
        // Places open one after the other: whichever lock is tapped, the price is that of the next one.
        if (!isOpen)
            press(row, {.slack = 20}, [] {
                // Read when tapped and not when the row was drawn, so that it fits the number of
                // places open by then. A price of 0 is passed as no price at all and has a
                // different button text.
                const int64_t price = workshop::placePrice(record().usedSize);  // the first costs nothing
                Alert::ask({.words = text(109260),
                    .button = text(price ? 108591 : 122044),
                    .price = price ? std::optional<Price>(price) : std::nullopt,
                    .then = [] { send("CS_WORKSHOP_BUY_POS_MATERIAL"); }});
            });
    }

    void hurry() {
        const Building& workshop = record();
        // The queue can have run empty since the button was drawn, and endOf() needs a first
        // material.
        if (!workshop.materialIds.empty()) showPopup<Hurry>(endOf(workshop), workshop.buyRemainTimes);
    }

    Node &wheel, &tag;
    std::vector<ItemCell*> materials;  // by line
    Tabs qualities;
};
const bool opened = cls::Layer_Workshop.opens<Layer_Workshop>();
}  // namespace
