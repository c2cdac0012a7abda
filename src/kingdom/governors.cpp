// Who has held an honor city, the newest first.
#include "engine/image.h"
#include "model/system.h"
#include "ui/doors/kingdom.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/popups/listpopup.h"

namespace {
// Lists the governors it is given, from the last entry to the first, and asks the server for
// nothing. The caller passes the whole history of one city, oldest first, so an entry's position
// can stand in for a missing number. The two frames after it have only a title and no rows.
class LayerHnorCityBefore : public ListPopup {
public:
    explicit LayerHnorCityBefore(const Value& governors) : ListPopup(122993) {
        // Counting from the size down to 1 keeps the unsigned number from wrapping and ends at
        // once for an empty history.
        for (size_t number = governors.size(); number > 0; --number) {
            const Value each = governors[number - 1];
            const std::string name = each["name"].text();
            Node& row = list.addRow<FormNode>("layout/Node_HonorCityPost.csb");
            if (name.empty()) row.find<Image>("img_head").setPicture("hero/1.png");
            else if (each["image"])
                updateHead(row.find<Image>("img_head"), int(each["image"].num()), each["head"].text());
            // Milliseconds become seconds; a time of 0 or a missing one leaves the date blank.
            const int64_t time = each["time"].num() / 1000;
            setTexts(row, {{"txt_number", text(123062, each["number"].num(int(number)))},
                              {"txt_name", name.empty() ? text(123109) : lordName(each["guildShortName"].text(), name)},
                              {"txt_date", time ? SystemProxy::formatDate(time).substr(0, 10) : ""}});
        }
        if (!list.rowCount()) addHeading(109241);
        fit();
    }
};

// Two frames that announce themselves alone.
struct LayerHonorCityArmy : ListPopup {
    LayerHonorCityArmy() : ListPopup(123110) { fit(); }
};
struct LayerOfficialManager : ListPopup {
    LayerOfficialManager() : ListPopup(110021) { fit(); }
};
const bool opened = cls::LayerHnorCityBefore.opens<LayerHnorCityBefore>() &&
                    cls::LayerHonorCityArmy.opens<LayerHonorCityArmy>() &&
                    cls::LayerOfficialManager.opens<LayerOfficialManager>();
}  // namespace
