// Who of the alliance has donated most to its technology: today, this week, and since it was founded.
#include "engine/tableview.h"
#include "link/request.h"
#include "model/alliance.h"
#include "ui/cells/countdown.h"
#include "ui/cells/rankrow.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

namespace {
// Shows the donors of the alliance as a ranking, with a tab for each of three periods. Choosing a
// tab runs load(), which asks for that period's list, keeps it in proxy::unionLists and draws it,
// provided that the tab is still the chosen one. The table takes its rows from users, so that
// field must be filled before the table is reloaded. Below stands the time until the ranking is
// reset, counted down on a label shared by the three tabs.
constexpr const char* LAYOUT = "layout/Layer_DonationList.csb";

class DonorRow : public FormNode {
public:
    DonorRow() : FormNode(LAYOUT, "row") {}

    void show(const Value& donor, int place) {
        const Value donation = donor["donation"];  // that of all time is a plain number
        const int64_t points = donation.isMap() ? donation["point"].num() : donation.num();
        // The honor lies next to the points if donation is a map, and otherwise with the donor
        // himself: {point: 500, honor: 20} gives 500 and 20, while a plain 9000 gives 9000 and the
        // donor's guildHonor.
        const int64_t honor = (donation.isMap() ? donation["honor"] : donor["guildHonor"]).num();
        showPlace(*this, place);
        updateHead(find<Image>("img_head"), int(donor["image"].num()), donor["head"].text());
        setTexts(*this, {{"txt_name", donor["name"].text()}, {"txt_donated", number_format(points)},
                            {"txt_honor", number_format(honor)}});
    }
};

class SceneDonationList : public Screen {
public:
    SceneDonationList() : Screen(LAYOUT, 115823) {
        // Cells read users by index, and index 0 is shown as place 1.
        list.setCells([] { return std::make_unique<DonorRow>(); },
            [this](DonorRow& row, int index) { row.show(users[index], index + 1); });
        for (auto* tab : {"tab_day", "tab_week", "tab_total"}) tabs.add(layout.find<Button>(tab));
        tabs.onChoose = [this](int) { load(); };
        // Comes last, since choosing a tab is what starts the first load(), and that needs
        // onChoose and the cells to be set.
        tabs.choose(0);
    }

private:
    void load() {
        // In the order in which the tabs were added, as the chosen tab is the index.
        static constexpr const char* KINDS[] = {"dailyDonation", "weekDonation", "totalDonation"};
        const int chosen = tabs.chosen();
        // Hides the time of the previous tab until the reply brings the new one.
        showReset({});
        Alert::showLoading();
        Request::send("Guild_Donation_List", {{"donationType", KINDS[chosen]}},
            {.success =
                    [kind = KINDS[chosen]](const Value& reply) {
                        proxy::unionLists.guildDonationList = {kind, reply["users"]};
                    },
                .screen = on(this, [this, chosen](const Value& reply) {
                    // The tab was captured when the request was sent. If tab 0 was asked for and
                    // tab 1 is chosen by now, the reply isn't drawn, though it has been stored
                    // with its kind.
                    if (chosen != tabs.chosen()) return;  // he has gone on to another one
                    users = reply["users"];
                    list.reload(users.size(), 104);
                    layout.find("txt_none").setVisible(users.size() == 0);
                    // The time is read from the first donor's entry and stands for the whole list.
                    showReset(users[0]["donation"]["nextRefreshTime"]);
                })});
    }

    // Then the ranking begins anew.
    void showReset(const Value& time) {
        auto& label = layout.find<Text>("txt_reset");
        // The label may still be counting for another tab, even if there is no new time to show.
        stopCountdown(label);
        const auto end = read<JobTime>(time);
        // A time that is missing or past hides the label, and then no countdown is started.
        label.setVisible(end > proxy::now());
        if (label.visible())
            countdown(label, {.end = end,
                                 .write = [](int64_t left) { return text(115824, clockText(left)); },
                                 .asks = [this] { load(); }});
    }

    TableView& list = layout.find<TableView>("list");
    Tabs tabs;
    Value users;
};
const bool opened = cls::SceneDonationList.opens<SceneDonationList>();
}  // namespace
