// One timed event in detail: when it runs, what it drops, and a way to take part.
#include "engine/layout.h"
#include "engine/listview.h"
#include "event/activity.h"
#include "link/plugin.h"
#include "model/event.h"
#include "model/system.h"
#include "tables/table.h"
#include "ui/cls.h"
#include "ui/exchange.h"
#include "ui/form.h"
#include "ui/items.h"
#include "ui/outside.h"

static std::string lineOf(std::string_view id) {
    const int number = int(toNumber(id));
    return number ? text(number) : "";
}

// Either a text, or one for each type of event: "1001,105811;1002,105812".
static std::string descriptionOf(std::string_view packed, const std::string& dates) {
    constexpr int FIRST = 1001;
    if (packed.find(';') != packed.npos) {
        std::string_view first = Cell::cut(packed, ';');
        if (proxy::limitedActivityProxy.getActivityType() == FIRST) packed = first;
        Cell::cut(packed, ',');
    }
    const int id = int(toNumber(packed));
    return id ? text(id, dates) : "";
}

namespace {
class PopupLimitedActivity : public FormPopup {
public:
    explicit PopupLimitedActivity(const Value& entry)
        : FormPopup("layout/Layer_Creeps drop.csb"), event(read<EventEntry>(entry)) {
        std::string_view lines = event.des3;
        const std::string first = lineOf(Cell::cut(lines, ';'));
        setTexts(layout, {{"txt_title", event.name}, {"txt_first", first}, {"txt_second", lineOf(lines)}});
        if (event.endTime) showTimes();
        else layout.find("timed").remove();
    }

private:
    void showTimes() {
        const std::string dates =
            SystemProxy::formatDate2(event.beginTime) + " - " + SystemProxy::formatDate2(event.endTime);
        setTexts(layout, {{"txt_dates", dates}});
        updateImgFromCDN(layout.find<Image>("img_event"),
                         event.iconbig.empty() ? "common/daguaidiaoluo.png" : "activity/" + event.iconbig + ".jpg");
        showItems(layout.find("drop"), event.drop ? Items{goodsItem(event.drop)} : Items{});
        Node& about = layout.find<ListView>("list").addRow(Layout::loadPart("layout/Layer_Creeps drop.csb", "about"));
        static_cast<Text&>(about).setText(descriptionOf(event.des4, dates));
        showButton();
    }

    void showButton() {
        constexpr int SHARE = 70000, SNOW = 90018, RECHARGE = 90023;
        auto& button = layout.find<Button>("btn_go");
        if (event.code == SHARE) {
            button.setTitle(text(2000214));
            button.onTap(plugin::share);
        } else if (event.btnCode) {
            button.setTitle(text(event.btnCode));
            if (event.code == SNOW) button.onTap(openExchange);
            if (event.code == RECHARGE) button.onTap([] { cls::SceneRecharge.push(); });
        } else {
            button.remove();
        }
    }

    const EventEntry event;
};
const bool opened = cls::PopupLimitedActivity.opens<PopupLimitedActivity>();
}  // namespace
