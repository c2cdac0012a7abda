/*
 * Lays cards out in a row around the one at index, which is larger and in front. A drag,
 * leftMove() or rightMove() goes through turnTo(), which changes index, and place() then moves
 * every card to fit it. Taps read the same index.
 */
#include "ui/cells/touchslider.h"

#include "engine/action.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/place.h"
#include "engine/press.h"

static constexpr float FAR_ENOUGH = 100;  // for the next card

TouchSlider::TouchSlider(const std::vector<Card>& all, std::function<void(int)> onTap) {
    setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    Node& middle = add<Node>();
    middle.setPlacement({});
    for (int i = 0; i < int(all.size()); ++i) {
        Node& card = middle.add(Layout::loadNode("layout/Node_EquipmentSelect.csb"));
        card.setAnchor({0.5f, 0.5f});
        card.find<Text>("txt_title").setText(all[size_t(i)].title);
        card.find<Image>("img_bg/Boots1_1").setPicture(all[size_t(i)].picture);
        press(card, {.swallows = false, .slack = 20}, [this, i, onTap] {
            // Cards at the side ignore taps; the first card reports 1.
            if (i == index) onTap(i + 1);
        });
        cards.push_back(&card);
    }
    onTouch({.pressed = [this](const Touch& touch) { return hasTurned = false, covers(touch.at); },
        .moved =
            [this](const Touch& touch) {
                float way = touch.at.x - touch.start.x;
                // At most one turn per touch: pressed clears hasTurned. A drag of exactly 100
                // doesn't turn yet, 101 to the right brings the previous card.
                if (hasTurned || std::abs(way) <= FAR_ENOUGH) return;
                hasTurned = true;
                turnTo(way > 0 ? index - 1 : index + 1);
            }});
    place(0);
}

void TouchSlider::turnTo(int next) {
    if (next < 0 || next >= int(cards.size())) return;
    index = next;
    place(0.4);
}

void TouchSlider::place(double seconds) {
    for (int i = 0; i < int(cards.size()); ++i) {
        Node& card = *cards[size_t(i)];
        int away = i - index;
        card.setZ(-std::abs(away));
        // A turn may come within the 0.4 seconds of the last one, whose movement would otherwise
        // go on beside the new.
        card.stopActions();
        card.run(together(
            moveTo(seconds, {float(away) * card.size().width / 2, 0}), scaleTo(seconds, away == 0 ? 1 : 0.7f)));
    }
}
