// Other lords: their pages, their deeds, and what one can do with them.
#include "engine/edit.h"
#include "link/request.h"
#include "lord/lordrecord.h"
#include "model/block.h"
#include "model/global.h"
#include "model/user.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/doors/lord.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

// Fetches the alliance from the server first, as its page is built from the guildInfo in the
// reply.
static void openAlliance(const LordRecord& lord) {
    submit({.message = "Guild_Get_Info",
        .content = {{"guildId", lord.guildId}},
        .store = {},
        .screen = [isAbroad = lord.sid != userProxy.kingdom](const Value& reply) {
            cls::SceneUnionInfo.push(reply["guildInfo"].with("isAbroad", isAbroad));
        }});
}

static void invite(const LordRecord& lord) {
    // A lord who already has an alliance gets no invitation: the player is told so and nothing is
    // sent. showWays keeps the button working for exactly this case.
    if (lord.guildId > 0) return Toast::show(text(115306));
    submit({.message = "Guild_Invite_Friend", .content = {{"fid", lordId(lord.uid)}}, .screen = [](const Value&) {
                Toast::show(text(115259));
            }});
}

// Fills a layout's <Include layout="Node_LordWays"/>.
static void showWays(const Node& ways, const LordRecord& lord) {
    // Each handler holds its own copy of the lord. The callers pass a local of their constructor,
    // which is gone long before anyone taps.
    setTaps(ways, {{"btn_invite", [lord] { invite(lord); }}, {"btn_comment", [lord] { openAlliance(lord); }},
                      {"btn_mail", [lord] {
                           cls::SceneChat.push(Value{{"uid", lord.uid}, {"name", lord.name}});
                       }}});
    // This compares the player's own kingdom with toKingdomSid and does not look at lord.sid,
    // unlike the test in openAlliance.
    const bool isHome = userProxy.kingdom == global.toKingdomSid, hasAlliance = lord.guildId > 0;
    // Three things must hold: the player is at home, the lord has no alliance, and the player has
    // one to invite him to.
    const bool canInvite = isHome && !hasAlliance && userProxy.guildId > 0;
    // Working and looking bright are set apart, so that a button can look dim and still answer a
    // tap.
    auto enable = [&](std::string_view name, bool works, bool isBright) {
        auto& button = ways.find<Button>(name);
        button.setEnabled(works);
        button.setBright(isBright);
    };
    // For a lord with guildId 7, canInvite is false but the button works, dimly, and its tap leads
    // to the message in invite. If neither he nor the player has an alliance, it is dim and dead.
    enable("btn_invite", canInvite || hasAlliance, canInvite);  // with an alliance it says so
    enable("btn_comment", hasAlliance, hasAlliance);
    enable("btn_mail", isHome, isHome);
}

namespace {
class SceneUserInfo : public Screen {
public:
    explicit SceneUserInfo(const Value& record) : Screen("layout/Scene_UserInfo.csb", 108552, {.closesAll = true}) {
        const auto lord = read<LordRecord>(record);
        showLord(layout.find("node"), lord);
        // Renaming belongs to the player's own card; on another lord's page the icon would have
        // nothing to do.
        layout.find("node/img_rename").remove();
        showWays(layout.find("ways"), lord);
        addStatistics(layout.find<ListView>("list"), lord);
    }
};

class SceneOtherUserInfo : public Screen {
public:
    // The raw record is kept beside the lord read from it, since SceneUserInfo wants the record
    // itself and the equipment is taken from it too.
    explicit SceneOtherUserInfo(const Value& record) : Screen("layout/Layer_Head_Others.csb", 108552) {
        const auto lord = read<LordRecord>(record);
        layout.find<Image>("img_avatar").setPicture(fmt::format("avatar/avatar_{}.png", lord.image));
        updateHead(layout.find<Image>("img_head"), lord.image, lord.head);
        setTexts(
            layout, {{"txt_name", lordName(lord.guildShortName, lord.name)},
                        {"txt_charlv", levelText(text(105080), lord.lv)}, {"txt_force", number_format(lord.force)}});
        setTaps(layout, {
                            {"btn_info", [record] { cls::SceneUserInfo.push(record); }},
                            {"icon_copy",
                                [name = lord.name] {
                                    setClipboard(name);
                                    Toast::show(text(123116));
                                }},
                        });
        showWays(layout.find("ways"), lord);
        const Value pieces = lord.isShowEquip ? record["equips"] : Value();
        // Hidden equipment and a record without any both end as an empty list, so the node is
        // still made, with no pieces in it. The second argument tells the two cases apart.
        showEquipment(pieces ? pieces : Value::list({}), lord.isShowEquip);
    }

private:
    void showEquipment(const Value& pieces, bool isShown) {
        Node& place = layout.find("equipment");
        // Without a registered equipment node the whole place goes, and with it the need for a
        // cover.
        if (!cls::NodeLordEquip) return place.remove();
        place.add(cls::NodeLordEquip.make(pieces));
        if (isShown) return;
        // Lies in the same place and takes its full size, so that a tap anywhere on the hidden
        // equipment brings up the explanation.
        Node& cover = place.add<Node>();
        cover.setSize(place.size());
        press(cover, [] { Toast::show(text(109244)); });
    }
};

class PopupLordPanel : public FormPopup {
public:
    explicit PopupLordPanel(const Value& lord)
        : FormPopup("layout/Layer_LordPanel.csb"), uid(lord["uid"].text()), name(lord["name"].text()) {
        // Read once at opening. The wording of the button and the request in block both follow
        // from this value, so they cannot disagree while the panel is open.
        isBlocked = proxy::blockProxy.isBlocked(uid);
        setTexts(layout, {{"txt_name", name}, {"txt_block", isBlocked ? 105315 : 105312}});
        setTaps(layout, {{"txt_mail",
                             [this, lord] {
                                 close();
                                 cls::SceneChat.push(lord);
                             }},
                            {"txt_info", [this] { openNetLord(uid, on(this, [this] { close(); })); }},
                            {"txt_block", [this] { block(); }}});
    }

private:
    // Serves both directions. If the lord is not blocked, the question names him and isBlock is
    // sent as 1; if he is, there is no question text and isBlock is 0. The panel closes on the
    // reply, so the label never has to be turned round.
    void block() {
        submit({.question = isBlocked ? "" : text(115925, name),
            .button = text(105312),
            .isGrave = true,
            .message = "Block_User",
            .content = {{"isBlock", int(!isBlocked)}, {"blockUser", lordId(uid)}},
            .screen = on(this, [this](const Value&) { close(); })});
    }

    // Copied out of the record, since block and the info button need them after the constructor
    // has ended.
    const std::string uid, name;
    bool isBlocked;
};
// Setting this constant at start-up is what registers the three classes. The && goes on to the
// next one only if the one before returned true.
const bool opened = cls::SceneUserInfo.opens<SceneUserInfo>() && cls::SceneOtherUserInfo.opens<SceneOtherUserInfo>() &&
                    cls::PopupLordPanel.opens<PopupLordPanel>();
}  // namespace
