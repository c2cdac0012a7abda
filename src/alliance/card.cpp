/*
 * Fills the cards of lords, fetches the members of one alliance and lays them out in groups that
 * fold. A Roster made from a null record works on the shared unionMemberProxy; with another record
 * it keeps the members in itself, so a look at strangers leaves the player's own list as it was.
 * Strangers are there only after load has called `then`.
 */
#include "alliance/card.h"

#include "alliance/member.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/outside.h"

using proxy::userProxy;

void MemberCard::show(const Member& lord, bool isFigure, bool tellsState) {
    setName("member_" + lord.uid);
    find("frame").setVisible(!isFigure);
    auto& figure = find<Image>("img_figure");
    figure.setVisible(isFigure);
    if (isFigure) figure.setPicture(fmt::format("avatar/avatar_{}.png", lord.image));
    else updateHead(find<Image>("img_head"), lord.image, lord.head);
    // For a lord who is offline the time is held to at least one before now, so a stamp from a
    // clock that runs ahead gives no negative span: with now at 1000, 1003 becomes 999.
    setTexts(*this,
        {{"txt_name", lord.name}, {"txt_force", number_format(lord.force)},
            {"txt_state", lord.isOnline ? text(115242)
                                        : SystemProxy::ago(std::min<int64_t>(lord.lastLoadTime, proxy::now() - 1))}});
    auto& state = find<Text>("txt_state");
    state.setColor(lord.isOnline ? COLOR_GREEN : COLOR_SOFT);
    state.setVisible(tellsState);
}

std::string Roster::titleOf(int rank) const {
    const Value& record = isOwn() ? userProxy.getGuildInfo() : other;
    return record[fmt::format("R{}Name", rank)].text();
}

void Roster::load(Node* screen, std::function<void()> then) {
    const int64_t id = isOwn() ? userProxy.guildId : other["guildId"].num();
    Request::send("Guild_Get_Members", {{"guildId", id}},
        {.success =
                [isOwn = isOwn()](const Value& reply) {
                    if (isOwn) proxy::unionMemberProxy.setData(reply["guildMember"]);
                },
            .screen = on(screen, [this, then = std::move(then)](const Value& reply) {
                if (!isOwn()) strangers.setData(reply["guildMember"]);
                then();
            })});
}

void Roster::open(const Member& lord, std::function<void()> changed) const {
    if (other["isAbroad"].flag()) openNetLord(lord.uid);  // there is nothing else to do with him
    else showMember(lord, isOwn(), std::move(changed));
}

void addGroup(ListView& list, const MemberGroup& group, const AddCard& addCard, std::function<void()> changed) {
    Node& header = list.addRow<FormNode>("layout/Layer_UnionMember.csb", "group");
    header.setName(group.name);
    header.find<Image>("img_rank").setPicture(group.icon);
    header.find("img_arrow").setRotation(group.isOpen ? 90 : 0);
    setTexts(header, {{"txt_title", group.title}, {"txt_count", group.count}});
    // Holds the caller's flag itself and not the group, which may be gone by the time of the tap.
    // The flag must therefore outlive the row.
    press(header.find("row"), {.slack = 20}, [&isOpen = group.isOpen, changed = std::move(changed)] {
        isOpen = !isOpen;
        changed();
    });
    if (!group.isOpen) return;
    constexpr size_t COLUMNS = 2;
    Row* row = nullptr;
    for (size_t i = 0; i < group.lords.size(); ++i) {
        // A new row starts at each even index, so five lords fill three rows and the last holds
        // one card.
        if (i % COLUMNS == 0) row = &list.addRow<Row>();
        addCard(*row, *group.lords[i]);
    }
}
