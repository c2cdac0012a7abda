// The kingdom's chat room. For the price of a horn a line runs over every lord's screen.
#include "chat/room.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/goods.h"
#include "ui/doors/chat.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/say.h"

namespace {
// Adds to Room a horn switch, which decides how the next line goes out, and a strip with the horn
// line kept in room.horn. write() settles whether a horn must be bought first, speak() does the
// sending.
class SceneChatRoomKingdom : public Room {
public:
    SceneChatRoomKingdom(bool withHorn, bool isField)
        : Room("layout/Scene_ChatKingdom.csb", true, isField), notice(layout.find("notice")) {
        // The horn button comes from another layout, so it has to be in place before setTaps() and
        // blowHorn() look it up by name.
        layout.find("box").insert(Layout::loadPart("layout/Node_Chat.csb", "btn_horn"), 0);
        setTaps(
            layout, {{"btn_horn", [this] { blowHorn(!isHorn); }}, {"btn_notice", [this] { notice.setVisible(false); }},
                        {"btn_unread", [this] {
                             layout.find("btn_unread").setVisible(false);
                             list.showUnread();
                         }}});
        listenAlways(this, notice::CHAT_HORN_TOP, [this](const Value& data) {
            if (data["isBattleField"].flag() == this->isField) showNotice();
        });
        showNotice();
        blowHorn(withHorn);
    }

    // Takes the unread count and resets it even when it is too small for the badge. With 250
    // unread the badge says "99+", older lines are loaded until 100 are there, and the mark goes
    // above the 250th last line, or above the first one if fewer are loaded.
    void entered() override {
        constexpr int MANY = 10, MOST = 100;
        const int unread = std::exchange(room.unread, 0);
        auto& badge = layout.find<Button>("btn_unread");
        badge.setVisible(unread >= MANY);
        badge.setTitle(text(108535, unread > 99 ? "99+" : std::to_string(unread)));
        if (unread < MANY) return;
        // Stops as well when a pass brought no new line, because the room is at its end or the
        // answer is still on its way; without that test it would spin forever.
        for (int had = -1; had < list.lineCount() && list.lineCount() < std::min(unread, MOST);) {
            had = list.lineCount();
            loadOlder();
        }
        list.markUnread(unread);
    }

protected:
    // Not reached by the first load: Room's constructor starts that one, when the override is not
    // yet in force. Hence the constructor's own showNotice().
    void askOlder() override {
        Room::askOlder();
        showNotice();
    }

    void write(const std::string& words) override {
        if (!isHorn || hasHorn()) return speak(words);
        edit.close();
        const int price = config::tempGoods[goods::horn].price;
        Alert::ask(
            {.words = text(104109), .button = text(104921), .price = price, .then = on(this, [this, words, price] {
                 // The gold is counted only after the answer, since it may have changed while the
                 // question stood open.
                 if (proxy::userProxy.stock(resource::gold) < price) Alert::showNoGold();
                 else speak(words);
             })});
    }

private:
    static bool hasHorn() { return proxy::goodsProxy.getGoodsNum(goods::horn) > 0; }

    void speak(const std::string& words) {
        if (proxy::userProxy.getUserLevel() < Globals::KINGDOM_CHAT_LEVEL) return Toast::show(text(-9004));
        const Value line = ownLine(isHorn ? ChatLine::horn : ChatLine::kingdom, words);
        say(Ear::Kingdom, line.with("isUseGold", hasHorn() ? 0 : 1), on(this, [this] { written(); }));
    }

    void blowHorn(bool on) {
        isHorn = on;
        auto& button = layout.find<Button>("btn_horn");
        button.setPicture(on ? "ui/chat_speaker.png" : "ui/chat_speaker1.png");
        button.setScale(on ? 1.2f : 1);
        list.showEnd();
    }

    // Closing the strip only hides it; the next horn or the next load of older lines brings it
    // back as long as room.horn is set.
    void showNotice() {
        notice.setVisible(room.horn.has_value());
        if (room.horn) notice.find<Text>("txt_notice").setText(room.horn->content);
    }

    Node& notice;
    bool isHorn = false;
};
}  // namespace

static const bool opened = cls::SceneChatRoomKingdom.opens<SceneChatRoomKingdom>();
