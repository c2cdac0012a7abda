// One technology of the alliance: what it brings, and what the player can donate to it.
#include "alliance/tech.h"
#include "engine/bars.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/bonuses.h"
#include "ui/cells/countdown.h"
#include "ui/dye.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

namespace {
// Shows one technology in one of two popups and lets the player donate to it. showTechnology()
// chooses between them: TechMaxInfo only tells of the effects, while TechInfo also offers three
// slots with prices. Both build on TechPopup, which fills in the title, the picture and the
// effects, whose values effectOf() puts into the technology's own text. In TechInfo a press goes
// through the waiting time to donate(), whose reply is merged into the shared offers in userProxy
// before the popup is refreshed or closed. The offers must have been loaded before TechInfo is
// opened, as priceOf() reads them at once.
std::string effectOf(const AllianceScienceRow& science, int level) {
    return text(science.destip, returnFormat2(bonuses::toldOfTechnology(science.code, level).value));
}

class TechPopup : public FormPopup {
protected:
    TechPopup(std::string_view file, const AllianceScienceRow& science) : FormPopup(file), science(science) {
        setTexts(layout, {{"txt_title", science.name.id}, {"txt_info", science.description.id}});
        layout.find<Image>("img_icon").setPicture(fmt::format("icon/{}.png", science.icon));
    }

    // A level that isn't given hides its part of the layout, so a technology at its top shows
    // "now" alone.
    void showEffects(std::optional<int> now, std::optional<int> next) {
        for (auto [name, level] : {std::pair{"now", now}, {"next", next}}) {
            layout.find(name).setVisible(level.has_value());
            if (level) setTexts(layout.find(name), {{"txt_value", effectOf(science, *level)}});
        }
    }

    // A reference, not a copy: the row of the table has to outlive the popup.
    const AllianceScienceRow& science;
};

// At its top level, or on its way to the next one.
class TechMaxInfo : public TechPopup {
public:
    explicit TechMaxInfo(const AllianceScienceRow& science) : TechPopup("layout/Node_UnionTechMaxInfo.csb", science) {
        const Technology state = UnionTechProxy::getTechnology(science.code);
        // Passes a made-up state with all stars reached and no exp, so the row is full and nothing
        // blinks.
        showStars(layout.find("stars"), science, {.donate = science.donate});
        // A rising technology already carries the level it is rising to: with level 5 the popup
        // shows 4 as the present effect and 5 as the next.
        if (state.isRising()) showEffects(state.level - 1, state.level);
        else showEffects(science.max_lv, {});
    }
};

class TechInfo : public TechPopup {
public:
    explicit TechInfo(const AllianceScienceRow& science) : TechPopup("layout/Node_UnionTechInfo.csb", science) {
        for (int slot = 1; slot <= 3; ++slot)
            setTaps(layout, {{fmt::format("btn_{}", slot), [this, slot] { press(slot); }}});
        refresh();
    }

private:
    struct Price {
        const char* kind = "";  // empty: the slot isn't offered this time
        int64_t amount = 0;
    };

    // An amount of 0 means that the slot isn't offered, and showSlot() disables its button for it.
    // Slot 1 costs wood or food; slots 2 and 3 cost gold if their flag in the offers is set, and
    // otherwise the same as slot 1. On floor 3 that is (3 - 1) * 2000 + 3000 = 7000.
    Price priceOf(int slot) const {
        const Value offers = userProxy.guildCritDonation[science.code];
        if (offers[slot].num() <= 0) return {};
        if (slot == 2 && offers["leftResType"].num()) return {"gold", 10};
        if (slot == 3 && offers["rightResType"].num()) return {"gold", 20};
        return {state.needRes == "wood" ? "wood" : "food", (science.floor - 1) * 2000 + 3000};
    }

    void refresh() {
        // Has to come first: priceOf() reads needRes from this state, and donate() later compares
        // with its level.
        state = UnionTechProxy::getTechnology(science.code);
        const bool hasNext = state.level < science.max_lv;
        showEffects(state.level, hasNext ? std::optional(state.level + 1) : std::nullopt);
        showStars(layout.find("stars"), science, state);
        // The table is indexed by the level already reached, so at level 4 the entry dom[4] tells
        // what level 5 takes.
        const int64_t need = hasNext ? science.dom.at(size_t(state.level)) : 0;
        setTexts(layout, {{"txt_exp", number_format(state.exp) + "/" + number_format(need)}});
        layout.find<Bar>("bar_exp").setPercent(100 * float(state.exp) / float(need));
        layout.find("wait").setVisible(waitLeft() > 0);
        countdown(layout.find<Text>("txt_time"), {.end = userProxy.donationEndTime, .ended = [this] {
                                                      // Cleared here without asking the server, so that
                                                      // the next press goes straight to donate().
                                                      userProxy.isDonationCD = 0;
                                                      layout.find("wait").setVisible(false);
                                                  }});
        for (int slot = 1; slot <= 3; ++slot) showSlot(slot);
    }

    void showSlot(int slot) {
        const Price price = priceOf(slot);
        auto& button = layout.find<Button>(fmt::format("btn_{}", slot));
        // Both outcomes are written each time, because the same buttons are used again after a
        // donation and a slot may come or go.
        button.setEnabled(price.amount > 0);
        button.setBright(price.amount > 0);
        button.setTitle(price.amount ? "" : "???");
        button.find("price").setVisible(price.amount > 0);
        if (!price.amount) return;
        // The kind is a plain char pointer, so it is compared as a string_view; == on the pointers
        // would compare addresses.
        dye(button, price.kind == std::string_view("gold") ? "gold" : "green");
        button.find<Image>("img_price").setPicture(fmt::format("ui/kit/icon_{}.png", price.kind));
        setTexts(button, {{"txt_price", number_format(price.amount)}});
    }

    static int64_t waitLeft() { return userProxy.donationEndTime - proxy::now(); }

    void press(int slot) {
        const int64_t left = waitLeft();
        // The player has to wait only if the flag is set and time is left. Agreeing to the
        // question ends the waiting time and refreshes the popup, but doesn't donate: that takes
        // another press.
        if (userProxy.isDonationCD != 1 || left <= 0) return donate(slot);
        Alert::ask({.words = text(115802), .seconds = left, .then = on(this, [this] {
                        submit({.message = "Guild_Cleanup_Donation_Time",
                            .screen = on(this, [this](const Value&) { refresh(); })});
                    })});
    }

    void donate(int slot) {
        // Indexed by slot - 1, so slot 2 earns 1000; slots outside 1 to 3 would read past the
        // array.
        constexpr int EARNED[] = {200, 1000, 5000};
        submit({.message = "Guild_Donation",
            .content = {{"code", science.code}, {"donationType", slot}},
            .store =
                [](const Value& reply) {
                    constexpr auto OFFERS = "guildCritDonation";  // here those for this technology alone
                    const Value& all = userProxy.guildCritDonation;
                    // Puts the new offers under this technology's code into a copy of the whole
                    // map and hands that on in place of the partial one. With offers for A and B
                    // and a reply for A, the result holds the new A and the old B; applied as it
                    // came, the reply would stand for the whole map.
                    applyReply(reply.with(OFFERS, all.with(reply["code"].text(), reply[OFFERS])));
                },
            .success = [earned = EARNED[slot - 1]](const Value&) { Toast::show(text(115808, earned, earned)); },
            .screen = on(this, [this, before = state.level](const Value&) {
                const int level = UnionTechProxy::getTechnology(science.code).level;
                if (level == before && level != science.max_lv) refresh();
                else close();
            })});
    }

    Technology state;
};
}  // namespace

void showTechnology(const AllianceScienceRow& science) {
    const Technology state = UnionTechProxy::getTechnology(science.code);
    // Rising is asked first, although a rising technology may be below its top: nothing can be
    // donated to it until the new level is there.
    if (state.isRising() || state.level >= science.max_lv) showPopup<TechMaxInfo>(science);
    else showPopup<TechInfo>(science);
}
