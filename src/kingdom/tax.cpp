// The king's taxes: what has come in, what lords will pay tomorrow, and who gets how much of it.
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/sound.h"
#include "kingdom/court.h"
#include "link/request.h"
#include "model/user.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
constexpr const char* LAYOUT = "layout/Layer_Palace_Tax.csb";

class LayerPalaceTax : public ScreenLayer {
public:
    LayerPalaceTax() : ScreenLayer(LAYOUT, 110137, {.help = 110143}), slider(layout.find<Slider>("slider")) {
        // The rates stay hidden until show() knows the highest one, without which the slider has
        // no scale.
        layout.find("rates").setVisible(false);
        Alert::showLoading();
        Request::send("CS_KING_GET_TAX", {}, {.screen = on(this, [this](const Value& reply) { show(reply); })});
    }

private:
    // The keys of COSTS name both the sums in the reply and the texts on the screen. A sum that
    // comes as text is shown as it is, a number is formatted first.
    void showRevenue(const Value& revenue) {
        for (auto& each : COSTS) {
            const Value sum = revenue[each.key];
            const bool isWritten = sum.kind() == Value::Kind::Text;
            setTexts(layout,
                {{fmt::format("txt_{}", each.key), isWritten ? sum.text() : UserProxy::formatResource(sum.num())}});
        }
    }

    void award() {
        submit({.message = "CS_KING_REWARD_REVENUE",
            .success = [](const Value&) { Toast::show(text(110131)); },
            .screen = on(this, [this](const Value&) {
                // Only the sums are drawn again. Calling show() here would add the headings and
                // seats to the list a second time.
                Request::send("CS_KING_GET_TAX", {},
                    {.screen = on(this, [this](const Value& reply) { showRevenue(reply["revenue"]); })});
            })});
    }

    void show(const Value& reply) {
        const Value revenue = reply["revenue"];
        // At least 1, because setRate() divides by it and clamps between 1 and it.
        most = std::max<int64_t>(1, revenue["tax_max"].num());
        showRevenue(revenue);
        setTexts(layout, {{"txt_today", text(108936) + ": " + percentText(revenue["rate"].num())},
                             {"txt_middle", percentText(most / 2)}, {"txt_most", percentText(most)}});
        layout.find("rates").setVisible(true);
        setTaps(layout, {{"btn_minus", [this] { setRate(rate - 1); }}, {"btn_plus", [this] { setRate(rate + 1); }},
                            {"btn_share", [this] { award(); }}});
        // With most = 30, a slider at 51 percent gives 15.3, cut to a rate of 15, and setRate()
        // puts the slider back to 50. The sound is heard only when the whole rate changes, not at
        // each small move.
        slider.onChange = [this](float percent) {
            const int64_t before = rate;
            setRate(int64_t(percent * float(most) / 100));
            if (rate != before) Audio::playEffect("sound43");
        };
        setRate(revenue["tomorrow_rate"].num());

        addHeading(110037);
        addSeat(read<Seat>(reply["king"]), 0);
        addHeading(110021);
        // The king has been added as number 0, so the other seats count from 1 in the order of
        // readSeats().
        int number = 0;
        for (auto& seat : readSeats(reply["roles"])) addSeat(seat, ++number);
    }

    // Each rate that he comes to is sent once.
    void setRate(int64_t wanted) {
        rate = std::clamp<int64_t>(wanted, 1, most);
        setTexts(layout, {{"txt_tomorrow", fmt::format("({}: {})", text(108937), percentText(rate))}});
        slider.setPercent(float(rate) * 100 / float(most));
        // The exchange stores the new rate and compares the one sent before. Pressing plus at the
        // highest rate therefore sends nothing, while going from 5 to 6 and back sends both steps.
        if (std::exchange(sent, rate) != rate) Request::send("CS_KING_MODIFY_REVENUE_RATE", {{"rate", rate}});
    }

    void addHeading(int words) {
        Node& heading = list.addRow(Layout::loadPart(LAYOUT, "heading"));
        setTexts(heading, {{"txt_heading", words}});
    }

    void addSeat(const Seat& seat, int number) {
        Node& row = list.addRow<FormNode>(LAYOUT, "seat");
        showHolder(row.find<Image>("img_head"), seat, number);
        setTexts(row, {{"txt_post", seat.code},
                          {"txt_name", seat.uid.empty() ? text(110077) : lordName(seat.guildName, seat.name)},
                          {"txt_tax", percentText(seat.tax)}});
        row.find<Bar>("bar_tax").setPercent(float(seat.tax));
    }

    Slider& slider;
    ListView& list = layout.find<ListView>("list");
    // Zero in sent lies below the range of rates, so it stands for none sent yet.
    int64_t rate = 0, most = 1, sent = 0;
};
}  // namespace

void openTax() { showPopup<LayerPalaceTax>(); }
