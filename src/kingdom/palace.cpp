// The state of the palace or of one of its trebuchets: who holds it, for how long, and who has fought for it.
#include "model/palace.h"

#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/timeline.h"
#include "link/request.h"
#include "model/global.h"
#include "model/user.h"
#include "ui/cells/alliance.h"
#include "ui/cells/countdown.h"
#include "ui/colors.h"
#include "ui/doors/events.h"
#include "ui/doors/kingdom.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/screen.h"

namespace {
// One screen serves both kinds of place, and the type of the object decides between them. The
// state comes from what the client already holds, through refresh(); the kingdom's name and the
// records of the fights come by request.
class LayerPalanceDetail : public ScreenLayer {
public:
    explicit LayerPalanceDetail(const MapObject& object)
        : ScreenLayer("layout/Layer_PalanceDetail.csb", object.type == MapObject::trebuchet ? 110081 : 110070,
              {.help = 110140}),
          object(object) {
        const bool isPalace = object.type != MapObject::trebuchet;
        layout.find<Image>("img_place").setPicture(isPalace ? "world/palace.png" : "world/trebuchet1.png");
        setTexts(layout, {{"txt_kingdom", text(108533) + std::to_string(global.toKingdomSid)}});
        keep(*this, [this] { refresh(); });
        // Until a name comes, the title shows the kingdom by its number, and an empty name leaves
        // that standing.
        Request::send("CS_PALACE_OFFICIAL", onMap({}), {.screen = on(this, [this](const Value& reply) {
            const std::string name = reply["king"]["kingdomName"].text();
            if (!name.empty()) setTexts(layout, {{"txt_kingdom", name}});
        })});
        Request::send("CS_OFFICIAL_RECORD", onMap({{"poX", object.x}, {"poY", object.y}}),
            {.screen = on(this, [this](const Value& reply) { showRecords(reply["records"]); })});
    }

private:
    // Compared with the plain numbers in the palace and trebuchet data, so the order of these
    // names matters.
    enum State { Peace, Free, Held, Over };

    void refresh() {
        auto& palace = palaceOnMap().getData();
        const bool isPalace = object.type != MapObject::trebuchet;
        // The object given to the constructor is a copy and may be old by now. The map's present
        // one is preferred, and the copy serves when the map has none at that place.
        const auto* now = proxy::worldProxy.getObject(object.x, object.y);
        const MapObject& trebuchet = now ? *now : object;
        // While the palace data is missing, the state is -1 and the holder is empty: the status
        // has no words and nobody is shown as holder.
        const int state = isPalace ? palace ? palace->state : -1 : trebuchet.state;
        const Occupier holder =
            isPalace ? palace ? palace->occupyInfo : Occupier{} : read<Occupier>(trebuchet.occupyInfo);

        auto& status = layout.find<Text>("txt_status");
        // Peace and Over share their words and the green colour; Held alone is red.
        status.setText(state < 0 ? "" : text(state == Free ? 110090 : state == Held ? 110071 : 110072));
        status.setColor(state == Held ? COLOR_LIGHT_RED : COLOR_LIGHT_GREEN);
        status.setVisible(palaceOnMap().isOpen());
        auto& time = layout.find<Text>("txt_time");
        time.setVisible(palaceOnMap().isOpen() && state != Free);
        // A trebuchet has no clock of its own here: it too counts down to the end of the palace's
        // state.
        if (palace) countdown(time, {.end = palace->stateEndTime});

        // In the state Free nobody is shown, even if the data still names an occupier.
        const bool isHeld = state != Free && !holder.occupyId.empty();
        layout.find("holder").setVisible(isHeld);
        layout.find("txt_nobody").setVisible(!isHeld);
        if (!isHeld) return;
        // Whoever has the palace while it is Held is not king yet, so the crown appears only in
        // the other states, and never for a trebuchet.
        const bool isKing = isPalace && state != Held;
        layout.find("img_crown").setVisible(isKing);
        layout.find("txt_crown").setVisible(isKing);
        updateHead(layout.find<Image>("img_head"), holder.image, holder.head);
        auto& flag = layout.find<Image>("img_flag");
        flag.setVisible(holder.flag);
        flag.setPicture(bannerPicture(holder.flag));
        setTexts(layout, {{"txt_name", holder.occupyName}, {"txt_alliance", holder.guildShortName}});
    }

    // The type of a record is the number of its sentence, which takes attacker {0}, place {1},
    // defender {2} and level {3}.
    void showRecords(const Value& records) {
        const std::string place = text(object.type == MapObject::trebuchet ? 110081 : 110070);
        auto& list = layout.find<ListView>("list");
        // A value that the record lacks is replaced by its own placeholder, so the others keep
        // their positions in the sentence.
        auto orKept = [](const Value& value, const char* form) { return value ? value.text() : form; };
        for (Value each : records)
            list.addRow<Text>(text(int(each["type"].num()), orKept(each["attacker"], "{0}"), place,
                                  orKept(each["defender"], "{2}"), orKept(each["lv"], "{3}")),
                    20.f, COLOR_INK)
                .setSize({list.size().width, 0});
        layout.find("txt_quiet").setVisible(!list.rowCount());
    }

    const MapObject object;
};

// A war for the palace has ended. It comes over whatever the player does, so it takes no touch and goes by itself.
class LayerSettlement : public Popup {
public:
    LayerSettlement() : layout(add(Layout::loadLayer("layout/Layer_Settlement.csb"))) {
        setListenActive(false);
        layout.timeline().play("shine", {.loop = true});
        // The steps add up to 0.6 s, so the banner has come to rest long before the popup closes.
        layout.find("banner").run(
            sequence(scaleTo(0.1, 0.8f), scaleTo(0.2, 1.2f), scaleTo(0.1, 0.9f), scaleTo(0.1, 1.1f), scaleTo(0.1, 1)));
        constexpr double SHOWN = 2.5;
        run(sequence(delay(SHOWN), call([this] { close(); })));
    }

private:
    Node& layout;
};
// The second class is registered only if the first registration gives true.
const bool opened =
    cls::LayerPalanceDetail.opens<LayerPalanceDetail>() && cls::Layer_Settlement.opens<LayerSettlement>();
}  // namespace
