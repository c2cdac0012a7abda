/*
 * Shows one folder of reports as a list and gives its entries their common content. A ReportKind
 * supplies the folder, the layout of an entry and the function that fills it; that function
 * usually goes through showJourney or showPlace. The screen marks the folder as read, and its
 * delete button clears the folder as a whole.
 */
#include "report/list.h"

#include "engine/image.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::emailProxy, proxy::userProxy;

ReportList::ReportList(const ReportKind& kind) : Screen("layout/Layer_ResColReport.csb", kind.title), type(kind.type) {
    auto& table = layout.find("mails").add<MailTable>(std::vector{type}, kind.height);
    // The handlers take what they need out of `kind` as copies, since it is only a reference to
    // the caller's object.
    table.setMails([file = kind.entry] { return std::make_unique<FormNode>(file); }, kind.show);
    // With no mail left at all the screen beneath is closed as well; otherwise only this one.
    table.onEmptied = [] { director().pop(emailProxy.getData().empty() ? 2 : 1); };
    auto& button = layout.find<Button>("btn_delete");
    button.setEnabled(false);
    // The button starts disabled and follows the table from then on, so an empty list can't be
    // deleted.
    table.onChanged = [&table, &button] { button.setEnabled(!table.ids().empty()); };
    button.onTap([this] { erase(); });
    // Also one that comes while they are read.
    keep(*this, {notice::UPDATE_ALLEMAIL}, [this] {
        if (emailProxy.getUnreadNum(type) > 0) emailProxy.readFolder(type);
    });
}

// A locked mail at the front stops the deletion before the question is asked. After a yes the
// whole folder goes, not a selection.
void ReportList::erase() {
    auto& reports = emailProxy.getFolder(type)->mails;
    if (!reports.empty() && reports.front()->isLocked) return Toast::show(text(105575));
    Alert::ask({.words = text(105570), .button = text(108523), .isGrave = true, .then = on(this, [this] {
                    emailProxy.removeFolder(type);
                })});
}

void showPlace(Node& entry, const Mail& report, const char* x, const char* y) {
    setTexts(entry, {{"txt_date", SystemProxy::formatDate(report.recordTime)}});
    showTile(entry.find("place"), int(report[x].num()), int(report[y].num()), report.record);
}

void showJourney(Node& entry, const Mail& report, const Journey& journey) {
    showPlace(entry, report);
    updateHead(entry.find<Image>("img_head"), int(report["image"].num()), userProxy.head);
    // A loss is stored as a positive number and shown with a minus.
    const int64_t lost = report["lostForce"].num();
    setTexts(entry,
        {{"txt_result", journey.result}, {"txt_target", journey.target},
            {"txt_force", lost ? number_format(-lost) : "0"}, {"txt_sent", number_format(report["totalArmyNum"].num())},
            {"txt_left", number_format(report["leftArmyNum"].num())},
            {"txt_gains", journey.gains.empty() ? "" : text(105562)}, {"txt_source", journey.source},
            {"txt_words", journey.words}});
    // Only who has no beds left loses men there.
    const int64_t hurt = report["injuredNum"].num(),
                  dead = report["totalArmyNum"].num() - hurt - report["leftArmyNum"].num();
    // The dead are what remains of those sent: of 1000 with 900 left and 60 hurt, 40 are dead, and
    // both numbers are shown. Without dead the hurt stand alone.
    setTexts(entry, {{"txt_hurt", dead > 0 ? text(105545) + "/" + text(105544) : text(105545)},
                        {"txt_wounded", dead > 0 ? shareText(hurt, dead) : number_format(hurt)}});
    entry.find<Text>("txt_result").setColor(journey.isLost ? COLOR_RED : COLOR_GREEN);
    showItems(entry.find("list"), journey.gains, true);
}

Items goodsOf(const Mail& report) { return itemsOf(report["income"]); }

// Gives experience the form of an item, so that it can stand in the same list as the goods.
Item experience(int64_t amount) {
    Item cell = itemOf("exp");
    cell.count = number_format(amount);
    cell.name = text(107509);
    return cell;
}
