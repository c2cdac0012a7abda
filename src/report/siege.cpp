// Sieges by the Black Knight.
#include "engine/image.h"
#include "model/user.h"
#include "report/list.h"
#include "ui/colors.h"
#include "ui/doors/mail.h"
#include "ui/format.h"
#include "ui/outside.h"

using proxy::userProxy;

// The node passed in needs children img_head, txt_name and home. The own lord and the ally both go
// through here, so their nodes in the layout have to keep the same child names.
static void showLord(
    Node& in, const std::string& name, int image, const std::string& head, int x, int y, const Value& report = {}) {
    updateHead(in.find<Image>("img_head"), image, head);
    setTexts(in, {{"txt_name", name}});
    showTile(in.find("home"), x, y, report);
}

// Fills one entry of the list; SceneBlackReport hands this function to ReportList. All nodes are
// looked up by name in the layout.
static void showSiege(Node& entry, const Mail& report) {
    const bool isWon = report["isWin"].flag();
    // The helper is read only for subType 1. Everything below asks ally.isMap() instead of the
    // subtype, so a report of that subtype whose helper is no map is shown as that of a lone lord.
    const Value ally = report["subType"].num() == 1 ? report["helpPlayerInfo"] : Value();
    showLord(entry.find("own"), userProxy.name, userProxy.image, userProxy.head, userProxy.x, userProxy.y);
    for (auto* part : {"helps", "friend"}) entry.find(part).setVisible(ally.isMap());
    // Alone he stands in the middle.
    entry.find("lords").setPosition(
        entry.size().width / 2 + (ally.isMap() ? 0.f : 172.f), entry.find("lords").position().y);
    // The friend's node is filled only with a real helper; otherwise it was hidden above and keeps
    // whatever the layout has.
    if (ally.isMap())
        showLord(entry.find("friend"), ally["name"].text(), int(ally["image"].num()), ally["head"].text(),
            int(ally["x"].num()), int(ally["y"].num()), report.record);

    const int64_t soldiers = report["soldierCount"].num(), killed = report["beKilled"].num();
    // Without soldiers the share is 0, which avoids a division by zero. With 50 of 400 killed it
    // is 12.5.
    const double share = soldiers > 0 ? 100 * double(killed) / double(soldiers) : 0;
    showPlace(entry, report, "locationX", "locationY");
    setTexts(entry,
        {{"txt_result", isWon ? 105117 : 105118},
            {"txt_wave", levelText(text(109057), report["blackKNightLevel"].num())},
            {"txt_soldiers", number_format(soldiers)}, {"txt_killed", number_format(killed)},
            {"txt_share", percentText(share, 2)}, {"txt_failures", text(109061, report["continuityFailTimes"].num())},
            {"txt_force", number_format(report["lostForce"].num())},
            {"txt_wounded", number_format(report["wounded"].num())}, {"txt_lost", number_format(report["lost"].num())},
            {"txt_score", number_format(report["score"].num())}});
    entry.find<Text>("txt_result").setColor(isWon ? COLOR_GREEN : COLOR_RED);
}

namespace {
struct SceneBlackReport : ReportList {
    SceneBlackReport() : ReportList({"mailSiege", 109032, "layout/Node_black_Email.csb", 440, showSiege}) {}
};
}  // namespace

// Initialising this constant is what runs the opens call at start-up, so the screen needs no call
// from elsewhere.
static const bool opened = cls::SceneBlackReport.opens<SceneBlackReport>();
