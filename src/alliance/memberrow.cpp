/*
 * Builds the rows of a troop list. A member's row unfolds his army beneath his head when tapped
 * and folds it on the next tap. Rows for free and locked places follow from the same layout.
 */
#include "alliance/memberrow.h"

#include "engine/layout.h"
#include "engine/listview.h"
#include "ui/cells/armyrows.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/popups/toast.h"

constexpr const char* LAYOUT = "layout/Node_MemberTroops.csb";

MemberRow::MemberRow(const MemberTroops& member, bool* isOpen) : army(member.army) {
    setGap(8);
    auto& head = add<FormNode>(LAYOUT, "member");
    updateHead(head.find<Image>("img_head"), member.image, member.head);
    setTexts(head,
        {{"txt_name", member.name}, {"txt_troops", fmt::format("{}: {}", text(108557), number_format(countOf(army)))},
            {"txt_caption", member.caption}});
    // `toggle` goes first: afterwards `troops` is set or empty, and the arrow and the kept flag
    // follow it.
    auto turn = [this, isOpen, &arrow = head.find("img_arrow")] {
        toggle();
        arrow.setRotation(troops ? 90 : 0);
        if (isOpen) *isOpen = bool(troops);
    };
    press(head, {.slack = 20}, turn);
    // A row built again over a flag that is true opens at once, through the same path as a tap.
    if (isOpen && *isOpen) turn();
}

void MemberRow::toggle() {
    if (troops) return troops->remove();
    auto& shown = add<Column>();
    shown.setGap(8);
    addArmy(shown, army, {});
    troops = &shown;
}

void addFreePlaces(ListView& list, int count, const std::string& caption, const std::function<void()>& tapped) {
    // A count of zero or below adds nothing, so a caller may pass a plain difference.
    for (int i = 0; i < count; ++i) {
        Node& row = list.addRow(Layout::loadPart(LAYOUT, "free"));
        setTexts(row, {{"txt_free", caption}});
        press(row, {.slack = 20}, tapped);
    }
}

void addLockedPlaces(ListView& list, int count) {
    for (int i = 0; i < count; ++i)
        press(list.addRow(Layout::loadPart(LAYOUT, "locked")), {.slack = 20}, [] { Toast::show(text(115146)); });
}
