// The alliance's management: what the player's rank lets him look after.
#include "alliance/head.h"
#include "engine/image.h"
#include "engine/tableview.h"
#include "link/request.h"
#include "model/user.h"
#include "tables/realm.h"
#include "ui/cells/alliance.h"
#include "ui/doors/alliance.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_UnionManager.csb";
// Ranks run downwards from here: the larger the number, the less a member may do.
constexpr int LEADER = 1;

// These numbers must match the slots in the configuration's rows. Counting on from the given
// values, Flag is 2, Own 7, Donations 8, Blocked 9, Dissolve 10 and Leave 11.
enum Slot { Settings = 1, Flag, Board = 4, Others = 6, Own, Donations, Blocked, Dissolve, Leave };

int memberCount() { return int(userProxy.getGuildInfo()["memberNum"].num()); }

// Sent once the player has agreed. The alliance's screens close by themselves when he is out.
void leave(const char* message, int question, int button) {
    // The message is kept as a bare pointer until the player agrees, so it must be a literal, as
    // at both calls. The alliance's id is read only when he has agreed.
    Alert::ask({.words = text(question), .button = text(button), .isGrave = true, .then = [message] {
                    Request::send(message, {{"guildId", userProxy.guildId}}, {.success = [](const Value& reply) {
                        applyReply(reply);
                        userProxy.updateUnionData(reply);
                    }});
                }});
}

void quit() {
    // A leader cannot walk out on the others: with two or more members he gets a toast, and
    // nothing is asked or sent.
    if (userProxy.guildRole == LEADER && memberCount() > 1) return Toast::show(text(115249));
    leave("Guild_Quit", 115042, 115039);
}

void openSlot(int slot) {
    switch (slot) {
        case Settings:
            return userProxy.guildRole == LEADER ? cls::SceneInfoChange.push() : cls::SceneInfoChange2.push();
        case Flag: return void(cls::UnionFlag.show());
        case Board: return cls::SceneAllianceMessage.push(userProxy.guildId);
        case Others: return cls::SceneOtherUnion.push();
        case Own: return cls::SceneMyUnionInfo.push();
        case Donations: return cls::SceneDonationList.push();
        case Blocked: return cls::SceneRemoveShield.push();
        case Dissolve: return leave("Guild_Delete", 115040, 115037);
        // Leave ends here, and so does any number without a case. A new slot in the configuration
        // therefore needs its own case above, or its button would ask the player to quit.
        default: return quit();
    }
}

// A leader who is alone dissolves his alliance, all others leave it. The other edition has the board at home.
std::vector<const ManagerButtonRow*> slots(bool hasBoard) {
    // A leader with other members is not alone, so he sees the button to leave and learns from
    // quit() why he cannot.
    const bool isAlone = userProxy.guildRole == LEADER && memberCount() == 1;
    // These point into the configuration's table instead of copying it, so the table must stay
    // unchanged while the screen is open.
    std::vector<const ManagerButtonRow*> rows;
    // A row's role is the lowest rank that may use it: role 3 admits ranks 1 to 3 and hides the
    // row from 4 and 5. Of Dissolve and Leave one is always left out.
    for (auto& row : config::unionManagerConfig)
        if (userProxy.guildRole <= row.role && row.slot != (isAlone ? Leave : Dissolve) &&
            (hasBoard || row.slot != Board))
            rows.push_back(&row);
    return rows;
}

class SceneUnionManager : public Screen {
public:
    // The flag decides about the board's slot and also whether the screen shows resources.
    explicit SceneUnionManager(bool hasBoard = true)
        : Screen(LAYOUT, 115105, {.resources = hasBoard, .closesAll = true, .forMembers = true}),
          rows(slots(hasBoard)) {
        constexpr float HEIGHT = 190;
        auto& flag = layout.find<Image>("img_flag");
        breathe(flag);
        // The banner follows the alliance's record, so a flag chosen in the popup shows here
        // without reopening the screen.
        keep(*this, [&flag] { flag.setPicture(bannerPicture(userProxy.getGuildInfo()["flag"].num())); });
        auto& list = layout.find<TableView>("list");
        list.setColumns(3);
        list.setCells([] { return std::make_unique<FormNode>(LAYOUT, "entry"); },
            [this](FormNode& cell, int index) { show(cell, *rows[size_t(index)]); });
        list.reload(rows.size(), HEIGHT);
    }

private:
    static void show(FormNode& cell, const ManagerButtonRow& row) {
        cell.setName(fmt::format("slot_{}", row.slot));
        cell.find<Image>("img_icon").setPicture("icon/" + row.pic);
        setTexts(cell, {{"txt_name", int(row.type)}});
        press(cell, {.scale = 1.05f, .slack = 20}, [slot = row.slot] { openSlot(slot); });
    }

    // Chosen once, when the screen is made. A change of rank or of the number of members shows
    // only when it is opened again.
    const std::vector<const ManagerButtonRow*> rows;
};

struct SceneUnionManager_pp : SceneUnionManager {
    SceneUnionManager_pp() : SceneUnionManager(false) {}
};
}  // namespace

static const bool opened =
    cls::SceneUnionManager.opens<SceneUnionManager>() && cls::SceneUnionManager_pp.opens<SceneUnionManager_pp>();
