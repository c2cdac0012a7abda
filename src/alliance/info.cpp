// One alliance on a page of its own: the player's, or one that he may join.
#include "alliance/apply.h"
#include "engine/listview.h"
#include "model/user.h"
#include "ui/cells/alliance.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// What both pages share. The derived class decides when show() is called, and may call it again
// with a newer record.
class AlliancePage : public Screen {
protected:
    explicit AlliancePage(const ScreenFrame& frame) : Screen("layout/Layer_UnionTemp.csb", 115025, frame) {}

    void show(const Value& record) {
        // An empty record leaves the page as it stands.
        if (!record) return;
        showAlliance(layout, record);
        constexpr float WIDTH = 544;
        auto& notice = layout.find<ListView>("notice");
        // show() can run more than once, and without this each run would add another notice below
        // the last.
        notice.clear();
        notice.addRow<Text>(record["notice"].text(), 22.f, COLOR_INK).setSize({WIDTH, 0});
        const Value leader{{"uid", record["manager"]}, {"name", record["managerName"]}};
        // For the player's own alliance the members' screen gets an empty value, just as when the
        // alliance's home opens it. For another it gets the record.
        const Value members = record["guildId"].num() == userProxy.guildId ? Value() : record;
        setTaps(layout, {{"btn_board", [id = record["guildId"].num()] { cls::SceneAllianceMessage.push(id); }},
                            {"btn_mail", [leader] { cls::SceneChat.push(leader); }},
                            {"btn_members", [members] { cls::SceneUnionMemberNew.push(members); }}});
        if (record["isAbroad"].flag()) layout.find<Button>("btn_mail").setEnabled(false);
    }
};

class SceneUnionInfo : public AlliancePage {
public:
    explicit SceneUnionInfo(const Value& record) : AlliancePage({}), record(record) {
        show(record);
        // Whoever has an alliance, or looks at one abroad, cannot apply. The refresh that works on
        // the apply button is set up only for the others.
        if (userProxy.guildId || record["isAbroad"].flag()) {
            layout.find("apply").remove();
        } else {
            awaitAnswer(*this, [this] { refresh(); });
        }
    }

private:
    // Sparks around the button, until he has asked.
    void refresh() {
        auto& button = layout.find<Button>("btn_apply");
        showApply(button, record, on(this, [this] { refresh(); }));
        // The old sparks go first, or each refresh would lay new ones over them.
        if (glow) glow->remove();
        // Only an application to this very alliance puts them out: a lord who has asked 7 sees
        // none on the page of 7, but still sees them on the page of 9.
        if (userProxy.askForGuildId != record["guildId"].num())
            glow = &button.parent()->add(Guide::createRect(button.box()));
    }

    const Value record;
    // The node belongs to the button's parent; this only points to it.
    Weak<Node> glow;
};

class SceneMyUnionInfo : public AlliancePage {
public:
    SceneMyUnionInfo() : AlliancePage({.closesAll = true, .forMembers = true}) {
        layout.find("apply").remove();
        keep(*this, [this] { show(userProxy.getGuildInfo()); });
    }
};
}  // namespace

static const bool opened =
    cls::SceneUnionInfo.opens<SceneUnionInfo>() && cls::SceneMyUnionInfo.opens<SceneMyUnionInfo>();
