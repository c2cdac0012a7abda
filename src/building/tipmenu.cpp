// The ring menu: what a player can do with the building that he has tapped.
#include "city/tipmenu.h"

#include "building/ringactions.h"
#include "city/city.h"
#include "city/production.h"
#include "engine/button.h"
#include "engine/layout.h"
#include "engine/timer.h"
#include "link/settings.h"
#include "model/goods.h"
#include "tables/city.h"
#include "tables/text.h"
#include "ui/captions.h"
#include "ui/cells/countdown.h"
#include "ui/colors.h"
#include "ui/form.h"
#include "ui/format.h"

#include <numbers>

using proxy::buildingProxy;

namespace {
class TipMenu : public RingMenu {
public:
    // Without a record at the site the menu stays empty and starts no timer. The building's node
    // is a separate matter: it may be missing, and then just the pulsing is left out.
    explicit TipMenu(int site) : site(site) {
        auto* record = buildingProxy.getBuilding(site);
        if (!record) return;
        if (City* city = City::live()) building = city->building(site);
        if (building) pulse = building->run(forever(sequence(tintTo(1, {150, 150, 150}), tintTo(1, WHITE))));
        panel.setSize({540, 178});
        panel.setAnchor({0.5f, 1});
        panel.setTag(PANEL);
        panel.setOpacity(0);
        panel.run(sequence(delay(0.1), fadeIn(0.2)));

        // Which buttons come into question depends on the building's code and on its status, which
        // is why a change of status calls for a new menu.
        auto& ids = config::tempBuilding[record->code].buttons(record->status);
        if (isOther) addPlate();
        // The other edition walks the list from its end. The last argument is the place in this
        // walk, not among the buttons shown, so skipped ids leave gaps in the timing of the
        // entrance.
        for (size_t i = 0; i < ids.size() && !isFull(); ++i)
            if (int id = ids[isOther ? ids.size() - 1 - i : i]; isOffered(id, *record))
                addButton(id, *record, int(i) + 1);
        // Has to wait until all buttons are in, since each angle depends on how many there are.
        placeButtons();
        evenOut(panel, "caption");
        // Compares once a second with the status at opening and, on a change, has the city put up
        // a menu for the same site again. A menu that is closing must not do this, or it would
        // bring itself back.
        every(this, 1, [this, status = record->status] {
            City* city = City::live();
            if (city && !isClosing && buildingProxy.statusAt(this->site) != status) city->tipMenu.add(this->site);
        });
    }

    // The flag comes first, as it stops both further taps and the status check. The buttons shrink
    // in 0.15 seconds and the parts are faded after 0.14, so the removal at 0.3 cuts nothing
    // short.
    void disappear() override {
        isClosing = true;
        if (building) {
            // The pulse runs forever on the building's own node, so it would outlast the menu and
            // go on changing the tint that is reset here.
            building->stopAction(pulse);
            building->setTint(WHITE);
        }
        for (auto& button : panel.children()) button->run(scaleTo(0.15, 0));
        for (auto& part : children()) part->run(sequence(delay(0.04), fadeOut(0.1)));
        run(sequence(delay(0.3), removeSelf()));
    }

private:
    // The other edition has an order of its own, less to choose from, and a plate below it all.
    const bool isOther = config::settings.PP;

    // Counts buttons that were really added, so an id that is not offered takes up none of the
    // five places.
    bool isFull() const { return isOther && panel.children().size() >= 5; }

    void addPlate() {
        constexpr float SCALE = 1.25f;
        // Added to the menu and not to the panel, whose children are counted by isFull() and set
        // in a ring by placeButtons().
        Node& plate = add(std::make_unique<Image>("common/building_selected_bg.png"), -1);
        plate.setPosition(0, 19);
        plate.setScale(SCALE);
        plate.setVisible(false);
        // Shown after 0.2 seconds, when the panel has finished growing in 0.15.
        plate.run(sequence(delay(0.2), show()));
        panel.setScale(0.5f);
        panel.run(scaleTo(0.15, SCALE));
    }

    bool isOffered(int id, const Building& record) const {
        enum { upgrade = 2, forge = 4, forged = 5, speedUpForGold = 8, speedUpWithItems = 9, subscription = 40 };
        enum { trialRanks = 43, trial = 44 };  // all that the Proving Ground has
        const bool isOfTrial = id == trialRanks || id == trial;
        // In the other edition this drops 4, 5 and whatever lies from 40 upward, except 43 and 44:
        // 41 goes, 43 stays.
        if (isOther && (id == forge || id == forged || (id >= subscription && !isOfTrial))) return false;
        if (id == upgrade) return record.level < topLevel;
        if (id != speedUpForGold && id != speedUpWithItems) return true;
        const bool canSpeedUp = buildingProxy.getTimeLeft(record).seconds > 0;  // not what is torn down
        // Both ways of speeding up need time that is still running; the one with items also needs
        // fitting items in the player's hands.
        return canSpeedUp && (id == speedUpForGold || proxy::goodsProxy.hasSpeedUps(record.location));
    }

    void addButton(int id, const Building& record, int entry) {
        auto& row = config::buttonListConfig[id];
        auto& button = panel.add<Image>("icon/" + row.pic);
        button.setTag(id);
        button.setName("ring_" + std::to_string(id));
        constexpr float WIDTH = 92;
        button.setSize({WIDTH, WIDTH});
        auto& caption = button.add<Text>(text(row.code), 20.f, COLOR_WHITE);
        caption.setName("caption");
        caption.setStyle({.size = isOther ? 18.f : 20.f, .bold = true});
        caption.setOutline(2);
        caption.setSize({isOther ? 100.f : 110.f, 50});  // no wider than from one button to the next
        caption.setFit(Text::Fit::Shrink);
        caption.setAlign(Align::Center, Level::Top);
        caption.setAnchor({0.5f, 1});
        caption.setPosition(WIDTH / 2, 14);

        const bool brings = BuildingProxy::isProductBuildingByCode(record.code);
        press(button, {.sound = brings ? "" : "sound40"}, [this, id] { tapped(id); });
        if (isCollectButton(id)) {
            showReady(button, row);
            // The timer belongs to the button whose picture it changes. The row is held by
            // reference, so the table's entry has to outlive the button.
            every(&button, 1, [this, &button, &row] { showReady(button, row); });
        }
        if (isBoostButton(id)) showBoost(button, row);

        // Later entries start larger but take longer, which makes the ring unfold in turn: the
        // first starts at 0.1 and is full after 0.05 seconds, the fifth starts at 0.5 and is full
        // after 0.25.
        button.setScale(0.1f * float(entry));
        button.run(sequence(delay(0.01 * entry), scaleTo(0.04 * entry, 1)));
    }

    // Around the building, the middle one below it.
    void placeButtons() {
        // Angles are counted from straight down. Three buttons 40 degrees apart stand at -40, 0
        // and 40, the middle one at 270, 96; four stand at -60, -20, 20 and 60, with none in the
        // middle.
        const float radius = isOther ? 190 : 172, step = (isOther ? 360 / 11.f : 40) * std::numbers::pi_v<float> / 180;
        const Vec2 center{270, isOther ? 308.f : 268.f};
        auto& buttons = panel.children();
        for (size_t i = 0; i < buttons.size(); ++i) {
            const float angle = (float(i) - float(buttons.size() - 1) / 2) * step;
            buttons[i]->setPosition(center + Vec2{std::sin(angle), -std::cos(angle)} * radius);
        }
    }

    // The record is looked up at the tap, because it may have changed since the menu opened. The
    // menu goes away even if there is no record any more.
    void tapped(int id) {
        if (isClosing) return;
        if (auto* record = buildingProxy.getBuilding(site)) pressRingButton(id, *record);
        if (City* city = City::live()) city->tipMenu.remove();
    }

    void showReady(Image& button, const RingButtonRow& row) const {
        auto* record = buildingProxy.getBuilding(site);
        // A missing record counts as nothing to collect and gives the second picture, as does a
        // capacity below 1.
        button.setPicture("icon/" + (record && productionOf(*record).curCapacity >= 1 ? row.pic : row.pic2));
    }

    // Its price, or how long it still runs.
    void showBoost(Image& button, const RingButtonRow& row) {
        auto* record = buildingProxy.getBuilding(site);
        if (!record) return;
        const bool runs = buildingProxy.isSpeedState(site);
        button.setPicture("icon/" + (runs ? row.pic2 : row.pic));
        // The plate is built anew at each call, so the earlier one, found by its name, has to go
        // first or they would pile up.
        if (Node* before = button.seek("boost")) before->remove();
        Node& plate = button.add(Layout::loadNode("layout/Node_SpeedProduct.csb"));
        plate.setName("boost");
        plate.setPosition(button.size().width / 2, button.size().height * 0.9f);
        const Boost boost = boostOf(*record);
        // The three parts exclude each other: the time while the boost runs, else the number held,
        // else the price in gold.
        plate.find("time").setVisible(runs);
        plate.find("have").setVisible(!runs && boost.held > 0);
        plate.find("gold").setVisible(!runs && boost.held == 0);
        setTexts(plate, {{"text_have", text(104907, boost.held)}, {"text_gold", number_format(boost.gold)}});
        // When the countdown ends the method calls itself, and the plate turns back from the time
        // to the offer.
        if (runs)
            countdown(plate.find<Text>("text_time"),
                {.end = record->speedUpEndTime, .ended = [this, &button, &row] { showBoost(button, row); }});
    }

    const int site;
    Node& panel = add<Node>();
    // Weak, since the city's node may be gone before the menu is; it is tested before each use.
    Weak<BuildingNode> building;
    int pulse = 0;
    bool isClosing = false;
};
const bool opened = cls::TipMenu.opens<TipMenu>();
}  // namespace
