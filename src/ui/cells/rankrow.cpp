/*
 * Shows a place in a ranking as a medal, a number or a range, and fills whole ranking rows with
 * it. A row can be shown again with another rank, since each call sets all that depends on it.
 */
#include "ui/cells/rankrow.h"

void showPlace(Node& row, int place, int last, const std::string& unplaced) {
    // A range gets no medal even if it starts at the top: 1 to 3 is written out as "1-3".
    const bool isRange = last > place, hasMedal = !isRange && place >= 1 && place <= 3;
    row.find("img_medal").setVisible(hasMedal);
    row.find("txt_rank").setVisible(!hasMedal);
    if (hasMedal) row.find<Image>("img_medal").setPicture(fmt::format("common/p1{}.png", place));
    row.find<Text>("txt_rank")
        .setText(isRange     ? number_format(place) + "-" + number_format(last)
                 : place > 0 ? number_format(place)
                             : unplaced);
}

RankRow::RankRow(const Rank& rank, float width) : FormNode("layout/Node_Rank.csb") {
    setSize({width, size().height});
    find("row").setSize(size());
    show(rank);
}

void RankRow::show(const Rank& rank) {
    showPlace(*this, rank.place, 0, rank.unplaced);
    find<Text>("txt_name").setText(rank.name);
    find<Text>("txt_score").setText(rank.score);
    find<Image>("row").setPicture(rank.isOwn ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
}
