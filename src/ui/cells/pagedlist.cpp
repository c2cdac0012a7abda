/*
 * Adds a hint below a table's last row while more can be loaded, and calls onMore when a drag ends
 * far enough past it.
 */
#include "ui/cells/pagedlist.h"

#include "tables/text.h"
#include "ui/colors.h"

static constexpr float HINT = 56;
static constexpr float PULL = 60;  // past the end

PagedList::PagedList() {
    onDragEnd = [this] {
        // Without more pages roomBelow is 0, so pulling asks for nothing.
        if (auto f = onMore; f && roomBelow > 0 && pastEnd() > PULL) f();
    };
}

void PagedList::reload(size_t count, float height, bool more) {
    roomBelow = more ? HINT : 0;
    TableView::reload(count, height);
    if (!hint) {
        hint = content().add<Text>(text(115189), 20.f, COLOR_SOFT);
        hint->setAnchor({0.5f, 0.5f});
    }
    hint->setVisible(more);
    hint->setPosition(size().width / 2, HINT / 2 - innerSize().height);
}
