// The lords whom the player has blocked.
#include "model/block.h"

#include "engine/tableview.h"
#include "model/user.h"
#include "ui/doors/chat.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/screen.h"

namespace {
class SceneBlock : public Screen {
public:
    SceneBlock() : Screen("layout/Scene_Block.csb", 101219), list(layout.find<TableView>("list")) {
        // The first function makes an empty row, the second fills one for an index into blocked.
        list.setCells([] { return std::make_unique<FormNode>("layout/Node_UnblockItem.csb"); },
            [this](FormNode& row, int index) { show(row, blocked[size_t(index)]); });
        refresh();
    }

private:
    // Copies the blocked lords into a vector, as the list asks for them by index. The vector must
    // be complete before reload(), since show() reads from it.
    void refresh() {
        blocked.clear();
        for (auto& [uid, player] : proxy::blockProxy.getBlocked()) blocked.push_back(player);
        list.reload(blocked.size(), 112);
        layout.find("txt_none").setVisible(blocked.empty());
    }

    void show(Node& row, const BlockedPlayer& player) {
        // A lord whose picture is 0 gets picture 10001.
        updateHead(row.find<Image>("img_head"), player.image ? player.image : 10001, player.head);
        setTexts(row, {{"txt_name", lordName(player.guildShortName, player.name)},
                          {"txt_power", number_format(player.power)}, {"btn_unblock", 105315}});
        // Takes the uid by value: player refers into blocked, which refresh() empties. The list is
        // built again only when the reply has come, from what blockProxy holds then.
        setTaps(row, {{"btn_unblock", [this, uid = player.uid] {
                           submit({.message = "Block_User",
                               .content = {{"isBlock", 0}, {"blockUser", lordId(uid)}},
                               .screen = on(this, [this](const Value&) { refresh(); })});
                       }}});
    }

    TableView& list;
    std::vector<BlockedPlayer> blocked;
};
}  // namespace

static const bool opened = cls::SceneBlock.opens<SceneBlock>();
