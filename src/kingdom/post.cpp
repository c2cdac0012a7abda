// One seat of the court: who holds it, what it brings, and what the viewer may do about it.
#include "kingdom/court.h"
#include "link/request.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/doors/chat.h"
#include "ui/doors/kingdom.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"

namespace {
// The number tells what kind of seat it is: 0 is the king's, and from 9 on the seats are
// punishments. Together with the viewer's rank and whether the seat is held, it decides which
// buttons stay.
class LayerPostDetail : public FormPopup {
public:
    LayerPostDetail(const Seat& post, int number, const Seat& king, std::function<void()> dismissed)
        : FormPopup("layout/Layer_PostDetail.csb"), post(post), dismissed(std::move(dismissed)) {
        showHolder(layout.find<Image>("img_head"), post, number);
        setTexts(layout, {{"txt_title", post.code}, {"txt_name", post.uid.empty() ? text(110077) : post.name}});
        showBuffs(number);

        const bool isHeld = !post.uid.empty(), isKing = king.uid == UserProxy::uid, isOwnSeat = isKing && !number;
        // The handlers read this->post, the popup's own copy, because the constructor's parameter
        // is only a reference and may be gone by the time of the tap.
        offer("btn_info", isHeld && !isOwnSeat,
            [this] { openNetLord(this->post.uid, on(this, [this] { close(); }), true); });
        // The lord is copied into a local before close(), and nothing of the popup is touched
        // afterwards. The same holds for the code in btn_appoint.
        offer("btn_mail", isHeld && !isOwnSeat && post.uid != UserProxy::uid, [this] {
            const Value lord{{"uid", this->post.uid}, {"name", this->post.name}};
            close();
            cls::SceneChat.push(lord);
        });
        // Only the king sees this button or the next, and never both: a held seat can be cleared,
        // an empty one filled. His own seat, number 0, offers neither.
        offer("btn_dismiss", isKing && number && isHeld, [this] { dismiss(); });
        offer("btn_appoint", isKing && number && !isHeld, [this] {
            const int code = this->post.code;
            close();
            cls::SceneAppointSearch.replace(code);
        });
    }

private:
    void offer(std::string_view name, bool isOffered, std::function<void()> action) {
        if (isOffered) setTaps(layout, {{name, std::move(action)}});
        else layout.find(name).remove();
    }

    void showBuffs(int number) {
        constexpr int FIRST_PUNISHMENT = 9, MOST = 3;
        int line = 0;
        for (auto [key, value] : post.buff.members()) {
            if (++line > MOST) break;
            auto& words = layout.find<Text>(fmt::format("txt_buff_{}", line));
            words.setText(text(int(toNumber(key)), value.text()));
            if (number >= FIRST_PUNISHMENT) words.setColor(COLOR_RED);
        }
        while (++line <= MOST) layout.find(fmt::format("txt_buff_{}", line)).remove();
    }

    void dismiss() {
        Alert::ask({.words = text(110147), .button = text(110068), .isGrave = true, .then = on(this, [this] {
                        submit({.message = "CS_OFFICIAL_REMOVE",
                            .content = {{"roleId", post.code}},
                            .screen = on(this, [this](const Value&) {
                                // Called before close(), while the popup that owns the function is
                                // still there.
                                if (dismissed) dismissed();
                                close();
                            })});
                    })});
    }

    const Seat post;
    const std::function<void()> dismissed;
};
}  // namespace

void openPost(const Seat& post, int number, const Seat& king, std::function<void()> dismissed) {
    showPopup<LayerPostDetail>(post, number, king, std::move(dismissed));
}
