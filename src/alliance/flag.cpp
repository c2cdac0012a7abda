// The alliance's flag, chosen among fifteen.
#include "engine/image.h"
#include "engine/tableview.h"
#include "model/user.h"
#include "rules/alliances.h"
#include "ui/cells/alliance.h"
#include "ui/doors/alliance.h"
#include "ui/form.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Node_FlagButton.csb";
constexpr float WIDTH = 135;

class UnionFlag : public FormPopup {
public:
    UnionFlag() : FormPopup(LAYOUT, {.closesOnTap = false}), list(layout.find<TableView>("list")) {
        const Value& record = userProxy.getGuildInfo();
        // The present flag is shown large but not chosen, so no cell has a frame at first.
        show(int(record["flag"].num()));
        // Cells count from 0 and flags from 1: cell 0 shows flag 1 and is named flag_1.
        list.setCells([] { return std::make_unique<FormNode>(LAYOUT, "cell"); },
            [this](FormNode& cell, int index) {
                cell.setName(fmt::format("flag_{}", index + 1));
                cell.find<Image>("img_flag").setPicture(bannerPicture(index + 1));
                cell.find("img_frame").setVisible(index + 1 == chosen);
                press(cell, {.slack = 20}, [this, index] { choose(index); });
            });
        list.reload(alliances::FLAGS, WIDTH);
        // Stays off until choose has run, so confirm cannot send the 0 that stands for no choice.
        layout.find<Button>("btn_ok").setEnabled(false);
        setTexts(layout, {{"txt_price", number_format(alliances::FLY_FLAG)}});
        setTaps(layout, {{"btn_cancel", [this] { fold(); }}, {"btn_ok", [this] { confirm(); }}});
        Node& panel = layout.find("panel");
        panel.setScale(0);
        panel.run(scaleTo(0.1, 1));
    }

private:
    void show(int flag) { layout.find<Image>("img_flag").setPicture(bannerPicture(flag)); }

    void choose(int index) {
        constexpr double SECONDS = 0.5;
        chosen = index + 1;
        show(chosen);
        layout.find<Button>("btn_ok").setEnabled(true);
        // The offset is negative as the list moves on, hence the sign. A cell cut off at the left
        // is brought to the left edge, one cut off at the right to the right edge, and one in full
        // view moves nothing. In a list 600 wide at offset 0, a cell starting at 540 ends at 675,
        // so the offset becomes 600 - 540 - 135 = -75.
        const float from = list.startOf(index), shown = -list.offset().x, room = list.size().width;
        if (from < shown) list.setOffset({-from, 0}, SECONDS);
        else if (from + WIDTH > shown + room) list.setOffset({room - from - WIDTH, 0}, SECONDS);
        // Draws the cells again, so that the frame leaves the old choice and goes to the new one.
        list.refill();
    }

    void confirm() {
        submit({.message = "Guild_Update_Flag",
            .content = {{"guildId", userProxy.guildId}, {"flag", chosen}},
            .success = [](const Value&) { Toast::show(text(105151)); },
            .screen = on(this, [this](const Value&) { fold(); })});
    }

    void fold() {
        // The button goes off first, or a tap while the panel shrinks could send the flag again.
        // The popup closes after those 0.2 seconds, as the last step of the sequence.
        layout.find<Button>("btn_ok").setEnabled(false);
        layout.find("panel").run(sequence(scaleTo(0.2, 0), call([this] { close(); })));
    }

    TableView& list;
    int chosen = 0;
};
}  // namespace

static const bool opened = cls::UnionFlag.opens<UnionFlag>();
