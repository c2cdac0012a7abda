// The newest line of the room that the player follows, in a bar over the map. A swipe goes to the other room, a tap
// into it.
#include "chat/room.h"
#include "engine/notice.h"
#include "engine/richtext.h"
#include "model/global.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/doors/chat.h"
#include "ui/effects/horn.h"

using proxy::chatRoomProxy;

// What the kingdom reads of some shares.
static int wordsForKingdom(Share::Kind kind) {
    // 0 means that the share has no fixed words here.
    return kind == Share::Scout ? 122270 : kind == Share::Treasure ? 122272 : 0;
}

namespace {
// Notices, swipes and entering the map all lead to refresh(), which picks the room by
// global.followsKingdom and hands it to show(). The flag lies outside the node, so the choice
// outlasts it.
class SceneFooterNode : public FormNode {
public:
    SceneFooterNode() : FormNode("layout/Node_ChatBar.csb") {
        listen(this, notice::CHAT_ROOM_KINGDOM, [this](const Value& data) {
            // While the player follows his alliance, lines from the kingdom change nothing here,
            // and their horns aren't shown either.
            if (!global.followsKingdom) return;
            const int64_t type = data["chat"]["type"].num();
            if (type == ChatLine::horn || type == ChatLine::joinUs) PopupHorn::push(data["chat"]);
            refresh();
        });
        listen(this, notice::CHAT_ROOM_ALLIANCE, [this](const Value&) {
            if (!global.followsKingdom) refresh();
        });
        // He may have left his alliance or joined one. The battle field's rooms would be asked for each time.
        listen(this, notice::STATE_CHANGED, [this](const Value&) {
            if (!proxy::userProxy.isNowInBattleField()) refresh();
        });
        onTouch({.pressed =
                     [this](const Touch& touch) {
                         // Begins each touch anew. Only one that starts on the bar is taken.
                         hasFlipped = false;
                         return covers(touch.at);
                     },
            .moved = [this](const Touch& touch) { swipe(touch); },
            .released =
                [this](const Touch& touch) {
                    constexpr float SLACK = 5;
                    // A tap moves less than 5 sideways. A touch that ends 60 away neither opens
                    // the room nor changes it.
                    if (!hasFlipped && std::abs(touch.at.x - touch.start.x) < SLACK) openRoom(false);
                }});
    }

    void entered() override { refresh(); }

private:
    void swipe(const Touch& touch) {
        constexpr float WAY = 100;
        // Needs more than 100 either way. hasFlipped holds it to one change in a touch, or each
        // further move of the finger would flip the room back and forth.
        if (hasFlipped || std::abs(touch.at.x - touch.start.x) <= WAY) return;
        hasFlipped = true;
        global.followsKingdom = !global.followsKingdom;
        refresh();
    }

    // The battle field's rooms have to be loaded first. The flag is read in the callback, not
    // before it, so a swipe made in the meantime still counts.
    void refresh() {
        if (!proxy::userProxy.isNowInBattleField())
            return show(global.followsKingdom ? chatRoomProxy.world : chatRoomProxy.guild);
        chatRoomProxy.loadBattleField(on(this,
            [this] { show(global.followsKingdom ? chatRoomProxy.battleField : chatRoomProxy.battleFieldGuild); }));
    }

    void show(const ChatRoom& room) {
        setTexts(*this, {{"txt_room", global.followsKingdom ? 108533 : 102161}});
        find<Image>("img_kingdom").setPicture(lamp(global.followsKingdom));
        find<Image>("img_alliance").setPicture(lamp(!global.followsKingdom));
        auto& head = find<Image>("img_head");
        const ChatLine* last = room.last();
        // last is null in a room without lines: the head is hidden, and the room's own message
        // stands in place of a line.
        head.setVisible(last);
        auto& line = find<RichText>("txt_chat");
        // Text is added to what is there, so the former line has to go first.
        line.clear();
        if (!last) return line.addText(room.getMessage(), COLOR_WHITE);
        showHead(head, *last);
        write(line, *last);
    }

    static const char* lamp(bool isOn) { return isOn ? "common/common_talkbar2.png" : "common/common_talkbar1.png"; }

    void write(RichText& to, const ChatLine& line) {
        if (line.fromVipLevel > 0) to.addText(fmt::format("VIP {} ", line.fromVipLevel), COLOR_LIGHT_RED);
        to.addText(nameOf(line) + " \u200E ", COLOR_GOLDEN);  // an Arabic name doesn't join the words after it
        auto share = readShare(line.content);
        // In the kingdom's room scouting and treasure shares give way to a fixed text. Equipment
        // and rolls have none and are written as they are in the alliance's.
        if (share && global.followsKingdom) {
            if (share->kind == Share::NewHero) share.reset();
            else if (int words = wordsForKingdom(share->kind)) return to.addText(text(words), COLOR_WHITE);
        }
        // The width of the whole bar line; the VIP level and name already written count towards
        // it, so the words get what is left.
        const float width = find("line").size().width;
        if (share) return share->write(to, COLOR_WHITE, width);
        Content(line.content).write(to, COLOR_WHITE, COLOR_LIGHT_GREEN, width);
    }

    bool hasFlipped = false;  // in this touch
};
}  // namespace

static const bool opened = cls::SceneFooterNode.opens<SceneFooterNode>();
