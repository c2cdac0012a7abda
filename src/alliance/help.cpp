// Who of the alliance needs help with a job: the player himself, then the others, whom he can help.
#include "engine/bars.h"
#include "engine/tableview.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/state.h"
#include "tables/city.h"
#include "tables/goods.h"
#include "ui/doors/alliance.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/screen.h"

using proxy::unionHelpProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_UnionHelp.csb";

std::string jobOf(const HelpRequest& request) {
    // Each type reads its own field of the request: 1 the building, 3 the taskId, 4 the equipCode,
    // while 2 needs none. An unknown type gives empty words.
    switch (request.type) {
        case 1: return text(115082, request.buildingLevel, text(config::tempBuilding[request.buildingCode].name));
        case 2: return text(115081);
        case 3: return text(115080, text(config::tempCollegeBuff[request.taskId].name));
        case 4: return text(109290, text(config::DB_tempEquips[request.equipCode].name));
    }
    return {};
}

class HelpRow : public FormNode {
public:
    HelpRow() : FormNode(LAYOUT, "row") {}

    void show(const HelpRequest& request, std::function<void()> help) {
        // Null if the proxy has no such member; the name then stays blank and the rest of the row
        // is still shown.
        auto* member = proxy::unionMemberProxy.getMemberByUid(request.uid);
        updateHead(find<Image>("img_head"), request.image, request.head);
        find<Bar>("bar_helps").setPercent(100 * float(request.count) / float(request.totalCount));
        setTexts(*this, {{"txt_name", member ? member->name : ""}, {"txt_job", jobOf(request)},
                            {"txt_helps", fmt::format("{}: {}/{}", text(108541), request.count, request.totalCount)}});
        // An empty `help` marks the player's own request and hides the button. It has to be tested
        // before the next statement moves it away.
        find("btn_help").setVisible(bool(help));
        setTaps(*this, {{"btn_help", std::move(help)}});
    }
};

class SceneUnionHelp : public Screen {
public:
    SceneUnionHelp() : Screen(LAYOUT, 115903) {
        list.setCells(
            [] { return std::make_unique<HelpRow>(); }, [this](HelpRow& row, int index) { show(row, index); });
        // -1 stands in the place of an id for the requests of everyone.
        setTaps(layout, {{"btn_all", [this] { help(-1); }}});
        keep(*this, [this] { refresh(); });
        Request::send("Guild_Get_Help_List", {}, {.success = [](const Value& reply) { applyReply(reply); }});
    }

private:
    void refresh() {
        // Both lists are copied and set before the reload, since the cells find their request by
        // index in them. A change in the proxy thus cannot shift the rows until the next refresh.
        own = unionHelpProxy.getOwn();
        others = unionHelpProxy.getData();
        list.reload(own.size() + others.size(), 136);
        layout.find("txt_none").setVisible(own.empty() && others.empty());
        auto& all = layout.find<Button>("btn_all");
        // His own requests do not count here, as he cannot help himself.
        all.setEnabled(!others.empty());
        all.setBright(!others.empty());
    }

    void show(HelpRow& row, int index) {
        const auto place = size_t(index);
        // The own requests come first, then the others. With two own and three others, index 1 is
        // own[1] and index 4 is others[2].
        if (place < own.size()) return row.show(own[place], {});
        const HelpRequest& request = others[place - own.size()];
        // Just the id is kept for the tap, because a refresh replaces `others` and the reference
        // with it.
        row.show(request, [this, id = request.id] { help(id); });
    }

    void help(int64_t id) {
        submit({.message = "Guild_Market_Help", .content = {{"id", id}}, .success = [id](const Value&) {
                    // The request leaves the proxy only when the server has accepted the help, so
                    // after a failure it is still in the list.
                    unionHelpProxy.remove(id);
                }});
    }

    // Found while the members are set up, after the base has built the layout and before the
    // constructor's body uses it.
    TableView& list = layout.find<TableView>("list");
    std::vector<HelpRequest> own, others;
};
const bool opened = cls::SceneUnionHelp.opens<SceneUnionHelp>();
}  // namespace
