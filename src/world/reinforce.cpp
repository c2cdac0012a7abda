// The allies' troops that help to defend the city. The player can send them home.
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/buff.h"
#include "model/building.h"
#include "rules/marching.h"
#include "ui/cells/armyrows.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/screen.h"

namespace {
struct Aid {
    int64_t actionId = 0, force = 0;
    int image = 0;
    std::string name, head;
    // Maps a troop's code to its number. countOf() adds these up for the row's total and for the
    // screen's.
    Value army;  // counts by code
    Leader hero;
    FIELDS(actionId, force, image, name, head, army, hero)
};

// The embassy's level and the player's buffs decide this. count() asks anew each time, so a change
// in either shows at the next count.
int64_t capacity() { return marching::alliedRoom(proxy::buildingProxy.getLevel(building::embassy), buffOf); }

// A tap on who they are shows his troops below.
class AidRow : public Column {
public:
    AidRow(const Aid& aid, std::function<void(AidRow&)> sendHome) : aid(aid) {
        setGap(8);
        auto& head = add<FormNode>("layout/Node_ReinforceUserItem.csb");
        updateHead(head.find<Image>("img_head"), aid.image, aid.head);
        setTexts(head, {{"txt_name", aid.name}, {"txt_force", text(108602, number_format(aid.force))},
                           {"txt_troops", text(115156, number_format(countOf(aid.army)))}});
        // The button's handler keeps its own copy of sendHome, since the constructor's parameter
        // is gone when the tap comes.
        setTaps(head, {{"btn_home", [this, sendHome] { sendHome(*this); }}});
        press(head, {.slack = 20}, [this] { toggle(); });
    }

    const Aid aid;

private:
    // Nothing resets troops after the removal: the weak pointer empties when the column goes, and
    // so the next tap builds a new one.
    void toggle() {
        if (troops) return troops->remove();
        auto& shown = add<Column>();
        shown.setGap(8);
        addArmy(shown, aid.army, aid.hero);
        troops = &shown;
    }

    Weak<Node> troops;
};

class SceneReinforce : public Screen {
public:
    SceneReinforce() : Screen("layout/Scene_Reinforce.csb", 102306), list(layout.find<ListView>("list")) {
        setTaps(layout, {{"btn_repatrate", [this] {
                              // Each row sends its own order. Counting down keeps the indexes
                              // still to come valid if a row should leave the list during the
                              // loop.
                              for (int i = list.rowCount() - 1; i >= 0; --i) sendHome(row(i));
                          }}});
        setTexts(layout, {{"btn_repatrate", fmt::format("{} ({})", text(115157), text(108522))}});
        count();
        // count() has just shown this because the list is empty. Until a reply has come nobody
        // knows whether that is true, so it is hidden again.
        layout.find("txt_none").setVisible(false);
        keep(*this, {}, [this] {  // others may have come meanwhile
            Request::send("Building_Get_Aid_Info", {},
                {.screen = on(this, [this](const Value& reply) { show(read<std::vector<Aid>>(reply["aidInfo"])); })});
        });
    }

private:
    void show(const std::vector<Aid>& aids) {
        list.refill([&] {
            for (auto& aid : aids) list.addRow<AidRow>(aid, [this](AidRow& row) { sendHome(row); });
        });
        count();
    }

    // To be called after each change of the rows, as all it shows is derived from them: two rows
    // with 300 and 200 soldiers give 500 beside capacity().
    void count() {
        int64_t troops = 0;
        for (int i = 0; i < list.rowCount(); ++i) troops += countOf(row(i).aid.army);
        setTexts(layout, {{"txt_count", shareText(troops, capacity())}});
        layout.find("btn_repatrate").setVisible(list.rowCount() > 0);
        layout.find("txt_none").setVisible(list.rowCount() == 0);
    }

    // The cast holds because show() puts nothing but AidRow into this list.
    AidRow& row(int index) { return static_cast<AidRow&>(*list.row(index)); }

    void sendHome(AidRow& row) {
        // The answer is bound to the row and not to the screen, because it works on that row,
        // which a refill may have replaced by then.
        submit({.message = "World_Go_Home",
            .content = {{"actionId", row.aid.actionId}},
            .screen = on(&row, [this, &row](const Value&) {
                // The row must go first, or count() would still include its troops and keep the
                // button for an empty list.
                row.remove();
                count();
            })});
    }

    ListView& list;
};
const bool opened = cls::SceneReinforce.opens<SceneReinforce>();
}  // namespace
