/*
 * Shows one lord in a panel, with what the player may do to him, and carries it out. The ranks of
 * both select a list of action ids from the configuration; each id gets a place with a button, and
 * a tap brings it to act(). Orders about membership go through one path that asks if needed,
 * sends, tells the caller through its callback and closes the panel. Other actions open a screen
 * or popup or send a request of their own. The panel keeps its own copy of the member and does not
 * update it.
 */
#include "alliance/member.h"

#include "engine/place.h"
#include "model/building.h"
#include "model/user.h"
#include "model/world.h"
#include "rules/alliances.h"
#include "tables/realm.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/doors/lord.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/listpopup.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

namespace {
// The same numbers are used as ids in both configuration tables, so neither the order nor the
// start at 1 may change. 0 stays free for an empty place.
enum Action { MOVE = 1, MAIL, TRADE, TROOPS, PROMOTE, DEMOTE, REMOVE, REPLACE, HAND_OVER, ACCEPT, REFUSE };

bool hasMarket() { return proxy::buildingProxy.getBuildingByCode(building::market) != nullptr; }

class MemberPanel : public FormPopup {
public:
    MemberPanel(const Member& member, bool isAlly, std::function<void()> changed)
        : FormPopup("layout/Node_Member.csb"), member(member), isAlly(isAlly), changed(std::move(changed)) {
        layout.find<Image>("img_figure").setPicture(fmt::format("avatar/avatar_{}.png", member.image));
        updateHead(layout.find<Image>("img_head"), member.image, member.head);
        setTexts(layout, {{"txt_name", member.name}});
        auto& rank = layout.find<Image>("img_rank");
        // The leader has a picture of his own. For the others the number runs against the role:
        // role 2 gives dengji04 and role 5 gives dengji01. Role 0, someone who is still asking to
        // join, has no rank and no picture.
        rank.setPicture(member.guildRole == 1 ? "icon/allance_mengzhu.png"
                        : member.guildRole    ? fmt::format("icon/dengji{:02}.png", 6 - member.guildRole)
                                              : "");
        setTaps(layout, {{"btn_info", [this] { openPage(); }}});
        showActions(actions());
    }

private:
    // What may be done, by its place; 0 leaves one empty.
    std::vector<int> actions() const {
        // With a lord from outside, only mail is possible, whatever the player's rank.
        if (!isAlly) return {MAIL};
        // On his own panel the player finds no actions at all.
        if (member.uid == UserProxy::uid) return {};
        constexpr int ASKING = 6;
        std::vector<int> ids;
        // The key is made of two digits, the player's role and then the other's. Role 2 looking at
        // role 4 reads row 24; looking at an applicant, whose 0 counts as 6, it reads row 26.
        for (int id :
            config::memberButtonConfig[userProxy.guildRole * 10 + (member.guildRole ? member.guildRole : ASKING)]
                .buttons)
            ids.push_back(id);
        return ids;
    }

    void showActions(const std::vector<int>& ids) {
        constexpr size_t PLACES = 8, ACROSS = 4;
        // The layout has eight fixed places. Those beyond the end of the list are treated like a
        // 0, and ids beyond the eighth are not shown.
        for (size_t i = 0; i < PLACES; ++i) {
            Node& place = layout.find(fmt::format("place_{}", i + 1));
            const int id = i < ids.size() ? ids[i] : 0;
            if (!id) {
                // Only this place goes, and the later ones keep their numbers: for 3, 0, 4 the
                // second place is taken out and the 4 still lands in the third.
                place.remove();
                continue;
            }
            const auto& row = config::memberBtnTypeConfig[id];
            place.setName(fmt::format("do_{}", id));
            // Without a market, trade keeps its button but wears the other picture; a tap then
            // tells him by toast.
            place.find<Image>("img_icon").setPicture("icon/" + (id == TRADE && !hasMarket() ? row.pic2 : row.pic));
            setTexts(place, {{"txt_name", int(row.code)}});
            press(place, [this, id] { act(id); });
        }
        // Both ends are held within the list, so a short one is no problem. With three ids, the
        // second row runs from 3 to 3, and all_of over nothing is true: the row counts as empty.
        auto isEmpty = [&](size_t from) {
            return std::all_of(ids.begin() + long(std::min(from, ids.size())),
                ids.begin() + long(std::min(from + ACROSS, ids.size())), [](int id) { return !id; });
        };
        // The rows go only now, because the loop above looks up all eight places by name.
        if (isEmpty(0)) layout.find("row_1").remove();
        if (isEmpty(ACROSS)) layout.find("row_2").remove();
        if (isEmpty(0) && isEmpty(ACROSS)) layout.find("places").remove();
    }

    // The page is filled from the reply, not from the member at hand. Allies and outsiders have
    // different screens for it.
    void openPage() {
        submit({.message = "Lord_Info",
            .content = {{"otherUid", member.uid}},
            .store = {},
            .screen = on(this,
                [this](const Value& reply) { (isAlly ? cls::SceneUserInfo : cls::SceneOtherUserInfo).push(reply); })});
    }

    // Once he has agreed it is sent, and the panel closes.
    void order(const char* message, Alert::Question question = {}) {
        auto send = on(this, [this, message] {
            submit({.message = message,
                .content = {{"guildId", userProxy.guildId}, {"fid", member.uid}},
                .screen = on(this, [this](const Value&) {
                    // Called while the panel still stands, since the function belongs to it. The
                    // caller must pass one that can be called: an empty std::function would throw
                    // here.
                    changed();
                    close();
                })});
        });
        question.then = send;
        // A question without words means that none is needed, as when an applicant is accepted or
        // refused.
        if (question.words.empty()) send();
        else Alert::ask(std::move(question));
    }

    void inviteToMove() {
        Alert::ask({.words = text(115287), .button = text(107034), .then = on(this, [this] {
                        // Here sid carries the lord's uid. The reply only brings a toast, and the
                        // panel is not closed by it.
                        submit({.message = "Invite_Move_City",
                            .content = {{"sid", member.uid}},
                            .success = [](const Value&) { Toast::show(text(115288)); }});
                    })});
    }

    void replaceLeader() {
        auto send = on(this, [this] {
            submit({.message = "Guild_Replace_Manager",
                .success =
                    [](const Value& reply) {
                        // The server's figure counts; if it is missing, the price is taken off the
                        // stock known here.
                        userProxy.setStock(resource::gold,
                            reply["gold"].num(userProxy.stock(resource::gold) - alliances::REPLACE_LEADER));
                        Toast::show(text(115255));
                    },
                .screen = on(this, [this](const Value&) { close(); })});
        });
        // The question is shown in any case, so he can read the price and the terms. If the leader
        // cannot be replaced, only its button is disabled.
        Alert::ask({.words = text(115252, alliances::REPLACE_LEADER),
                       .button = text(115251),
                       .price = alliances::REPLACE_LEADER,
                       .then = send})
            .find<Button>("btn_ok")
            .setEnabled(proxy::unionMemberProxy.canLeaderBeReplaced());
    }

    void act(int id) {
        // Shown ranks rise with power while roles fall: role 1 is rank 5 and role 4 is rank 2.
        // Promoting role 4 therefore speaks of 2 and 3, demoting it of 2 and 1.
        const int rank = 6 - member.guildRole;
        const std::string name = text(int(config::memberBtnTypeConfig[id].code));  // of what he has tapped
        switch (id) {
            case MOVE: return inviteToMove();
            case MAIL: return cls::SceneChat.push(Value{{"uid", member.uid}, {"name", member.name}});
            // The panel closes first in both cases, whether the trade opens or the toast explains
            // that a market is needed.
            case TRADE: close(); return hasMarket() ? openNetSceneResHelp(member.uid, true) : Toast::show(text(115075));
            case TROOPS:
                close();
                return void(cls::SoldierAid.show(MapObject{.x = member.x, .y = member.y, .uid = member.uid}, true));
            case PROMOTE:
                return order(
                    "Guild_Up_Authority", {.words = text(115114, member.name, rank, rank + 1), .button = name});
            case DEMOTE:
                return order(
                    "Guild_Down_Authority", {.words = text(115114, member.name, rank, rank - 1), .button = name});
            case REMOVE:
                return order("Guild_Kick", {.words = text(115041, member.name), .button = name, .isGrave = true});
            case REPLACE: return replaceLeader();
            case HAND_OVER:
                return order("Guild_Transer", {.words = text(115112, member.name), .button = name, .isGrave = true});
            case ACCEPT: return order("Guild_Answer_Agree");
            case REFUSE: return order("Guild_Answer_Refuse");
        }
    }

    // A copy, so the panel does not depend on the caller's list, which may be loaded anew while it
    // is open.
    const Member member;
    const bool isAlly;
    const std::function<void()> changed;
};

// Four frames that announce themselves alone.
struct MemberFrame : ListPopup {
    MemberFrame() : ListPopup(115027) { fit(); }
};
// One class serves four doors, as the frames do not differ in anything but the door they are
// opened by.
const bool opened = cls::MemberLeader.opens<MemberFrame>() && cls::MemberLeader2.opens<MemberFrame>() &&
                    cls::MemberOther.opens<MemberFrame>() && cls::MemberOwn.opens<MemberFrame>();
}  // namespace

void showMember(const Member& member, bool isAlly, std::function<void()> changed) {
    // The callback is moved on into the panel, which calls it only after an order has succeeded,
    // not when the player simply closes it.
    showPopup<MemberPanel>(member, isAlly, std::move(changed));
}
