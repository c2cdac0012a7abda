// One timed event in detail: when it runs, what it drops, and a way to take part.
#include "engine/layout.h"
#include "engine/listview.h"
#include "event/activity.h"
#include "model/event.h"
#include "model/system.h"
#include "model/territory.h"
#include "model/user.h"
#include "tables/offers.h"
#include "ui/cells/items.h"
#include "ui/doors/alliance.h"
#include "ui/doors/events.h"
#include "ui/doors/shop.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/exchange.h"
#include "ui/say.h"

// An id of 0 means that there is no line.
static std::string lineOf(std::string_view id) {
    const int number = int(toNumber(id));
    return number ? text(number) : "";
}

// Either a text, or one for each type of event: "1001,105811;1002,105812".
static std::string descriptionOf(std::string_view packed, const std::string& dates) {
    constexpr int FIRST = 1001;
    if (packed.find(';') != packed.npos) {
        // Cell::cut returns what stands before the sign and leaves the rest in packed. In the
        // example first is "1001,105811" and packed becomes "1002,105812"; type 1001 takes the
        // former, every other type the latter.
        std::string_view first = Cell::cut(packed, ';');
        if (proxy::limitedActivityProxy.getActivityType() == FIRST) packed = first;
        // Called only for what it leaves behind: the type is dropped and the text id remains,
        // 105811 or 105812.
        Cell::cut(packed, ',');
    }
    const int id = int(toNumber(packed));
    return id ? text(id, dates) : "";
}

// What its button says and does.
static std::pair<int, std::function<void()>> wayOf(const EventEntry& event) {
    constexpr int SHARE = 70000, SNOW = 90018, SNOWMAN = 90020, WISHES = 90022, RECHARGE = 90023;
    if (event.btnCode) {
        if (event.code == SNOW) return {event.btnCode, openExchange};
        if (event.code == RECHARGE) return {event.btnCode, [] { cls::SceneRecharge.push(); }};
        // The button has its words but no action of its own.
        return {event.btnCode, {}};
    }
    switch (event.code) {
        case SHARE: return {2000214, shareGame};
        case SNOWMAN:
            return {115018, [] {
                        proxy::territoryProxy.guildSnowmanOpen = 0;
                        constexpr int SNOWMEN = 3;
                        // The territory is only for a lord in a guild; without one the tap leads
                        // to joining one.
                        if (proxy::userProxy.guildId) cls::SceneTerritory.push(0, 0, SNOWMEN);
                        else cls::SceneJoinUnion.push();
                    }};
        case WISHES: return {102328, [] { openWorld(); }};
        default: return {};
    }
}

namespace {
constexpr auto FILE_NAME = "layout/EventDetail.csb";

// The common card: a title with up to two lines, then the dates, a picture with the drop, a text
// and buttons. Its heirs either hand a whole entry to showEntry() or call the smaller steps
// themselves.
class EventCard : public FormPopup {
protected:
    EventCard() : FormPopup(FILE_NAME) {}

    void showEntry(const EventEntry& event) {
        std::string_view lines = event.des3;
        // Cutting takes the first id out of lines and leaves the second, so the first must be read
        // before showTitle is given the rest.
        const std::string first = lineOf(Cell::cut(lines, ';'));
        showTitle(event.name, first, lineOf(lines));
        // An entry without an end has only its title and lines; the timed part is taken away and
        // nothing more is filled in.
        if (!event.endTime) return layout.find("timed").remove();
        const std::string dates = showDates(event.beginTime, event.endTime);
        // This has to come before the drop is shown, because showPicture empties the "drop" node.
        showPicture(event.iconbig.empty() ? "common/daguaidiaoluo.png" : "activity/" + event.iconbig + ".jpg");
        // Without a des4 the id in des1 is used, written as a string so that both go the same way.
        addText(descriptionOf(event.des4.empty() ? std::to_string(event.des1) : event.des4, dates));
        if (event.drop) showItems(layout.find("drop"), {goodsItem(event.drop)});
        if (auto [title, go] = wayOf(event); title) addButton("green", title, go);
    }

    void showTitle(int title, const std::string& first = {}, const std::string& second = {}) {
        setTexts(layout, {{"txt_title", title}, {"txt_first", first}, {"txt_second", second}});
        // An empty line is removed from the layout and not just hidden, so a card can have its
        // title set only once.
        if (first.empty()) layout.find("txt_first").remove();
        if (second.empty()) layout.find("txt_second").remove();
    }
    std::string showDates(int64_t begin, int64_t end) {
        const std::string dates = SystemProxy::formatDates(begin, end);
        setTexts(layout, {{"txt_dates", dates}});
        return dates;
    }
    void showPicture(const std::string& picture) {
        updateImgFromCDN(layout.find<Image>("img_event"), picture);
        showItems(layout.find("drop"), {});
    }
    void addText(const std::string& words) {
        Node& about = layout.find<ListView>("list").addRow(Layout::loadPart(FILE_NAME, "about"));
        // The cast is not checked: the part "about" has to be a Text in the layout, just as the
        // styles given to addButton have to be Buttons.
        static_cast<Text&>(about).setText(words);
    }
    Button& addButton(const char* style, int title, std::function<void()> go) {
        auto& button = static_cast<Button&>(layout.find("buttons").add(Layout::loadPart(FILE_NAME, style)));
        button.setTitle(text(title));
        button.onTap(std::move(go));
        return button;
    }
};

class PopupLimitedActivity : public EventCard {
public:
    // A map is an event as the server lists it; anything else is taken as a number, the code of a
    // row in tempEventCenter.
    explicit PopupLimitedActivity(const Value& entry) {
        showEntry(entry.isMap() ? read<EventEntry>(entry) : lasting(int(entry.num())));
    }

private:
    static EventEntry lasting(int code) {
        auto& row = config::tempEventCenter[code];
        return {.code = row.code,
            .name = row.name,
            .des3 = fmt::format("{};{}", row.des1.id, row.des2.id),
            .des4 = std::to_string(row.des4)};
    }
};

// The Black Knight's event, or another one of those that the server has listed.
class TrialLayer : public EventCard {
public:
    // Code 0 stands for the Black Knight; any other is looked for among the listed events.
    TrialLayer(int code, const Value& all) { code ? showEntry(entryOf(code, all)) : showKnight(); }

private:
    static EventEntry entryOf(int code, const Value& all) {
        // The first entry with this code is taken. If there is none, the one made up below has no
        // end time, so the card shows just a title and one line.
        for (auto [key, entry] : all.members())
            if (entry["code"].num() == code) return read<EventEntry>(entry);
        return {.name = 133000, .des3 = "4300034"};  // it is over
    }

    // The title, picture and texts are there at once; the dates and both buttons come with the
    // reply, as they depend on it.
    void showKnight() {
        showTitle(109032);
        setTexts(layout, {{"txt_dates", ""}});
        showPicture("common/Anubis.png");
        addText(text(109033));
        addText(text(109034));
        submit({.message = "CS_GET_BLACK_KNIGHT_ACTIVE_INFO", .screen = on(this, [this](const Value& reply) {
                    constexpr int STATES[] = {-7104, 3030413, -6001, 4300139}, READY = 1;
                    // Keeps the status within STATES whatever the server sends: 7 becomes 3 and -1
                    // becomes 0.
                    const int state = int(std::clamp<int64_t>(reply["status"].num(), 0, 3));
                    // A start of 0 leaves the dates empty, as they were set above.
                    if (const int64_t begin = secondsDown(reply["activeStartTime"].num()))
                        showDates(begin, secondsDown(reply["activeEndTime"].num()));
                    addButton("blue", 109031,
                        [end = secondsDown(reply["nextStatusStartTime"].num())] { cls::BlackKnightLayer.show(end); });
                    // The button names the state in each case but can be pressed only in state 1.
                    addButton("green", STATES[state], [] {
                        submit({.message = "CS_START_BLACK_KNIGHT_ACTIVE"});
                    }).setEnabled(state == READY);
                })});
    }
};
const bool opened = cls::PopupLimitedActivity.opens<PopupLimitedActivity>() && cls::TrialLayer.opens<TrialLayer>();
}  // namespace
