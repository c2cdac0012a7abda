// The alliance's treasures: who finds one asks another member to dig it up, and both get what is in it.
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/gold.h"
#include "model/goods.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/alliances.h"
#include "tables/realm.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/cells/tabs.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/dye.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/say.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// Draws the three tabs of the treasure screen: treasures on offer, his own, and those of members
// who need or have his help. A single info request serves all tabs: its reply goes to refresh(),
// which rebuilds the list for the tab chosen at that time. Actions go out through act(), which
// loads everything again after the reply, so the cards are not patched one by one. Actions that
// may cost gold go through buy(), which ignores taps shortly after a reply. A separate popup names
// the price for ending a running dig at once.
constexpr const char* LAYOUT = "layout/Layer_union_treasure.csb";

struct Treasure {  // one's own, one that he digs for another, or one that waits for a helper
    Value id, index;
    int code = 0, image = 0;
    std::string uid, name, helperName, helperUid;
    JobTime endTime;
    bool requestHelp = false;
    FIELDS(id, index, code, image, uid, name, helperName, helperUid, endTime, requestHelp)

    const TreasureRow& row() const { return config::tempAlliTreasure[code]; }
    // Zero or less means that the dig is over; callers test this to choose between a countdown and
    // the button to collect.
    int64_t left() const { return endTime - proxy::now(); }
};

// In the order of their numbers: "10" comes after "9".
std::map<int64_t, Value> byIndex(const Value& list) {
    std::map<int64_t, Value> sorted;
    for (auto [index, each] : list.members()) sorted[toNumber(index)] = each;
    return sorted;
}

// Ends a dig for gold; the price falls as he looks on.
class LayerTreasureSpeedup : public FormPopup {
public:
    // Gets the end of the dig and a callback; the callback is given the price that was shown when
    // he tapped, and sends the request itself.
    LayerTreasureSpeedup(int64_t end, std::function<void(int64_t)> pay) : FormPopup("layout/Layer_SpeedUp.csb") {
        setTexts(layout, {{"txt_name", 104903}, {"text_info", 102283}, {"text_speedUp", 104903}});
        setTaps(layout, {{"btn_speedUp", [this, pay = std::move(pay)] {
                              close();
                              pay(price);
                          }}});
        // The write function does two jobs: it returns the text of the timer, and it works out the
        // price for the time left and shows it. At the end the popup closes, as there is nothing
        // left to shorten.
        countdown(layout.find<Text>("text_timer"), {.end = end,
                                                       .write =
                                                           [this](int64_t left) {
                                                               price = GoldProxy::calculateGold(left);
                                                               setTexts(layout, {{"text_gold", number_format(price)}});
                                                               return text(108659) + clockText(left);
                                                           },
                                                       .ended = [this] { close(); }});
    }

private:
    // Set anew by the countdown and read by the tap, so the sum paid is the sum last shown.
    int64_t price = 0;
};

// One row of the list, the same for all three tabs. The constructor fills in what the table knows
// about the treasure; the screen then adds a state, a countdown or a button, depending on how far
// the dig has come.
class TreasureCard : public FormNode {
public:
    explicit TreasureCard(const TreasureRow& row) : FormNode(LAYOUT, "treasure") {
        find<Image>("img_chest").setPicture(fmt::format("ui/allbox_{}.png", row.type));
        auto& name = find<Text>("txt_name");
        name.setText(text(row.name));
        // Colours are numbered one above the types: a treasure of type 2 has the picture of 2 but
        // the colour of quality 3.
        name.setColor(qualityColor(row.type + 1));
        showItems(find("rewards"), rewardsOf(row));
        // Before a dig the state line tells how long it takes, in hours: a needtime of 7200 gives
        // 2. A later tell() or countDown() writes over it.
        tell(text(122196, row.needtime / 3600));
    }

    // Shows the button with its label. An empty action leaves it visible but dull and disabled,
    // which is how a request already made or a used-up number of tries is shown. With gold at 0
    // the button is green and loses its price part.
    void act(const Words& label, std::function<void()> action, int64_t gold = 0) {
        auto& button = find<Button>("btn_act");
        button.setVisible(true);
        button.setEnabled(bool(action));
        button.setBright(bool(action));
        dye(button, gold ? "gold" : "green");
        setTexts(button, {{"txt_act", label}});
        if (gold) setTexts(button, {{"txt_price", number_format(gold)}});
        if (Node* price = button.seek("price"); price && !gold) price->remove();
        // The action is moved only here, at the end, because the steps above still test whether it
        // is empty.
        setTaps(*this, {{"btn_act", std::move(action)}});
    }

    void tell(const std::string& state) { setTexts(*this, {{"txt_state", state}}); }
    // Counts down in the same line that tell() writes to. The callers pass a reload as asks, so
    // that the card is rebuilt from fresh data.
    void countDown(int64_t end, int words, std::function<void()> asks) {
        countdown(find<Text>("txt_state"),
            {.end = end, .write = [words](int64_t left) { return write(words, left); }, .asks = std::move(asks)});
    }

private:
    static std::string write(int words, int64_t left) {
        constexpr int WITH_TIME = 122197;
        const std::string time = clockText(left);
        // One text takes the time as its argument; the others are labels that the time is simply
        // put behind.
        return words == WITH_TIME ? text(words, time) : text(words) + time;
    }
    static Items rewardsOf(const TreasureRow& row) {
        Items items;
        for (auto& [kind, count] : row.reward) items.push_back(itemOf(kind, count));
        return items;
    }
};

// The screen itself. Choosing a tab empties the list and calls load(); the reply reaches
// refresh(), which calls the show function of that tab. Countdowns and finished actions lead back
// to load().
class LayerUnionTreasure : public ScreenLayer {
public:
    explicit LayerUnionTreasure(bool helps) : ScreenLayer(LAYOUT, 122194) {
        for (auto* name : {"tab_list", "tab_own", "tab_help"}) tabs.add(layout.find<Button>(name));
        // Set before the first tab is chosen below, so that this choice can load its list too.
        tabs.onChoose = [this](int) {
            for (auto* label : {"txt_tries", "txt_refresh"}) tell(label, " ");  // its line stays
            list.clear();
            load();
        };
        tabs.choose(helps ? 2 : 0);
        setTaps(layout, {{"btn_refresh", [this] { buy("GUILD_TREASURE_REFRESH", {}); }}});
        keep(*this, [this] { showBadges(); });
        askEachLogin(*this, [this] { load(); });
    }

private:
    // These are the positions of the tabs, so they must keep the order in which the constructor
    // adds the buttons.
    enum { ON_OFFER, OWN, HELP };

    void load() {
        Node& offer = layout.find("offer");
        // Noted when the request is sent: the mark for new offers is cleared only if the offers
        // were the tab that asked, even if he has moved on by the time of the reply.
        const bool isOffer = tabs.chosen() == ON_OFFER;
        offer.setVisible(isOffer);
        offer.setSize({592, isOffer ? 68.f : 0.f});  // the list takes its room
        Request::send("GUILD_TREASURE_INFO", {}, {.screen = on(this, [this, isOffer](const Value& reply) {
            if (isOffer) userProxy.guildTreasureRefreshStatus = 0;  // he sees what is new
            refresh(reply);
        })});
    }

    void tell(std::string_view label, const Words& words) {
        // A countdown still running on the label would write over the new words.
        stopCountdown(layout.find<Text>(label));
        setTexts(layout, {{label, words}});
    }

    void showBadges() {
        setBadge(layout.find("tab_list"), userProxy.guildTreasureRefreshStatus);
        setBadge(layout.find("tab_own"), userProxy.guildTreasureStatus);
        setBadge(layout.find("tab_help"), userProxy.guildTreasureStatusHelp);
    }

    // Sends an action and loads the list again after its reply. The optional success handler does
    // what belongs to the one action, such as booking gold or goods.
    void act(std::string_view message, const Value& content, std::function<void(const Value&)> success = {}) {
        submit({.message = std::string(message),
            .content = content,
            .success = std::move(success),
            .screen = on(this, [this](const Value&) {
                constexpr double PAUSE = 1;
                // If the reply comes at run time 40, buy() ignores taps until 41, while the
                // reloaded prices take their place.
                mayBuyFrom = runTime() + PAUSE;
                load();
            })});
    }

    // What was free may cost gold the next time: a second tap on the same spot doesn't buy it.
    void buy(std::string_view message, const Value& content, std::function<void(const Value&)> success = {}) {
        if (runTime() >= mayBuyFrom) act(message, content, std::move(success));
    }

    void refresh(const Value& reply) {
        const Value state = reply["treasure"];
        // The rows are built anew on each reply. The same reply holds the data for every tab, so
        // the tab chosen now can be drawn whichever one asked.
        list.refill([&] {
            switch (tabs.chosen()) {
                case ON_OFFER: return showOffers(state);
                case OWN: return showOwn(state["myList"]);
                case HELP: return showOthers(state, reply["otherList"]);
            }
        });
        const int none = tabs.chosen() == OWN ? 122273 : 122274;
        setTexts(layout, {{"txt_none", none}});
        // The note for an empty list is for the other two tabs; the offers never show it.
        layout.find("txt_none").setVisible(list.rowCount() == 0 && tabs.chosen() != ON_OFFER);
    }

    // --- On offer

    void showOffers(const Value& state) {
        showTries(122189, state["excavateTimes"], state["excavateTime"]);
        const int64_t price = alliances::refreshPrice(state["refreshTimes"].num());
        Node& button = layout.find("refresh");
        // The old price goes first, or each reload would add another one. When the refresh is
        // free, none is put back.
        if (Node* before = button.seek("price")) before->remove();
        if (price) setTexts(button.add(Layout::loadPart(LAYOUT, "price")), {{"txt_price", number_format(price)}});
        dye(layout.find<Button>("btn_refresh"), price ? "gold" : "blue");
        if (Value time = state["autoRefreshTime"])
            countdown(layout.find<Text>("txt_refresh"),
                {.end = read<Seconds>(time),
                    .write = [](int64_t left) { return text(122191) + " " + clockText(left); },
                    .asks = [this] { load(); }});
        // One price holds for all the offers, since it depends on the number of digs so far and
        // not on the treasure.
        const int64_t gold = alliances::digPrice(state["excavateTempTimes"].num());
        for (auto& [index, code] : byIndex(state["list"])) {
            // A code that the table doesn't know is passed over, so the list can be shorter than
            // the reply.
            auto* row = config::tempAlliTreasure.find(int(code.num()));
            if (!row) continue;
            auto& card = list.addRow<TreasureCard>(*row);
            card.act(
                122193,
                [this, index = index] {
                    // An offer is named by its number in the list. Once the dig has begun he is
                    // taken to the tab of his own treasures.
                    buy("GUILD_TREASURE_EXCAVATE", {{"id", index}},
                        on(this, [this](const Value&) { tabs.choose(OWN); }));
                },
                gold);
        }
    }

    // How often he can still, and when he can once more.
    void showTries(int words, const Value& times, const Value& time = {}) {
        auto& label = layout.find<Text>("txt_tries");
        const std::string tries = fmt::format("{}: {}", text(words), times.num());
        // The label is reused on every reload and tab, so an earlier countdown must stop before
        // the plain text is set.
        stopCountdown(label);
        label.setText(tries);
        // Only a time still to come starts a countdown; it then puts the time in brackets behind
        // the same number. With 2 tries left the line reads "label: 2", followed by the bracket
        // while time remains.
        if (const auto end = read<Seconds>(time); end > proxy::now())
            countdown(label, {.end = end, .write = [tries](int64_t left) {
                                  return fmt::format("{} ({})", tries, text(109030, clockText(left)));
                              }});
    }

    // --- His own

    void showOwn(const Value& treasures) {
        tell("txt_tries", 122195);
        for (auto& [index, record] : byIndex(treasures)) {
            const auto treasure = read<Treasure>(record);
            // Has to come before row(), which looks up the code in the table without a check of
            // its own.
            if (!config::tempAlliTreasure.find(treasure.code)) continue;
            auto& card = list.addRow<TreasureCard>(treasure.row());
            // Without a helper the dig can't be collected: the card shows the time left and either
            // the button to ask or, once asked, the same button disabled.
            if (treasure.helperName.empty()) {
                if (treasure.left() > 0) card.countDown(treasure.endTime, 122203, [this] { load(); });
                constexpr double SOON = 10;
                // While he waits for a helper the list is loaded again after 10 seconds. The
                // reload builds a new card with a new timer, so this repeats until a helper is
                // there or he leaves the tab.
                if (treasure.requestHelp) card.act(122278, {}), after(&card, SOON, [this] { load(); });
                else card.act(122277, [this, treasure] { askForHelp(treasure); });
                continue;
            }
            setTexts(card, {{"txt_helper", text(122188) + ": " + treasure.helperName}});
            // Type 1 stands for his own treasure and goes with its id; showOthers() passes type 2
            // with the index instead. The two must not be mixed.
            showDig(card, treasure, 1, treasure.id);
        }
    }

    // Sends the request first and tells the alliance only when it has succeeded. The line in the
    // chat carries the id of the treasure's name, not the name as text.
    void askForHelp(const Treasure& treasure) {
        act("GUILD_TREASURE_REQUEST", {{"id", treasure.id}}, [name = treasure.row().name.id](const Value&) {
            // Checked when the reply comes, as he may be without an alliance by then.
            if (!userProxy.guildId) return Toast::show(text(-2231));
            constexpr int SHARE = 2;
            say(Ear::Alliance, sharedLine(SHARE, "treasureShare|" + Value::list({name}).json()),
                [] { Toast::show(text(122242)); });
        });
    }

    // Being dug, or ready to be taken.
    void showDig(TreasureCard& card, const Treasure& treasure, int type, const Value& id) {
        // A running dig ends here with a countdown; only a finished one gets the button to
        // collect.
        if (treasure.left() > 0) return card.countDown(treasure.endTime, 122197, [this] { load(); });
        card.tell(text(122202));
        // Copies the code, because the treasure is a local of the calling loop and gone by the
        // time he taps.
        card.act(133005, [this, type, id, code = treasure.code] {
            act("GUILD_TREASURE_RECEIVE", {{"type", type}, {"id", id}},
                [type, code](const Value& reply) { receive(type, code, reply); });
        });
    }

    static void receive(int type, int code, const Value& reply) {
        // A reference, so that the line below changes the counter behind the right badge: own
        // treasures for type 1, helped ones otherwise. The counter stops at 0.
        int& ready = type == 1 ? userProxy.guildTreasureStatus : userProxy.guildTreasureStatusHelp;
        ready = std::max(0, ready - 1);
        Value gained = Value::map({});
        for (auto& [kind, count] : config::tempAlliTreasure[code].reward) gained = gained.with(kind, count);
        // The goods are added here only if the reply brings no "tools" of its own. The winnings
        // are shown in both cases, taken from the table and not from the reply.
        if (!reply["tools"]) proxy::goodsProxy.addGoods(gained);
        showWinnings(itemsOf(gained));
    }

    // --- Those of others

    void showOthers(const Value& state, const Value& requests) {
        showTries(122199, state["helpTimes"]);
        for (auto& [index, record] : byIndex(state["helpList"])) {
            const auto treasure = read<Treasure>(record);
            auto* card = addOther(treasure, treasure.helperName);
            if (!card) continue;
            showDig(*card, treasure, 2, treasure.index);
            // showDig() has given a running dig a countdown but no button, so the one to hurry is
            // added here. A finished dig keeps its button to collect.
            if (treasure.left() > 0) card->act(104903, [this, treasure] { hurry(treasure); });
        }
        // After the digs that he already helps with come the open requests of other members.
        for (auto& [index, record] : byIndex(requests)) {
            const auto treasure = read<Treasure>(record);
            auto* card = addOther(treasure, treasure.name);
            if (!card) continue;
            if (treasure.left() > 0) card->countDown(treasure.endTime, 122203, [this] { load(); });
            auto help = [this, treasure] {
                act("GUILD_TREASURE_HELP", {{"id", treasure.id}, {"otherUid", treasure.uid}});
            };
            // With no helps left the action is empty and act() disables the button. The cast is
            // needed because a lambda and nullptr have no common type for the two branches.
            card->act(6544004, state["helpTimes"].num() > 0 ? std::function<void()>(help) : nullptr);
        }
    }

    // Adds a card with the head and name of a member. Returns null if the table has no such
    // treasure, and callers must then skip the record.
    TreasureCard* addOther(const Treasure& treasure, const std::string& whose) {
        if (!config::tempAlliTreasure.find(treasure.code)) return nullptr;
        auto& card = list.addRow<TreasureCard>(treasure.row());
        card.find("head").setVisible(true);
        updateHead(card.find<Image>("img_head"), treasure.image);
        setTexts(card, {{"txt_helper", whose}});
        return &card;
    }

    void hurry(const Treasure& treasure) {
        cls::LayerTreasureSpeedup.show(treasure.endTime, on(this, [this, treasure](int64_t price) {
            act("GUILD_TREASURE_SPEED", {{"index", treasure.index}, {"otherUid", treasure.helperUid}},
                [price](const Value& reply) {
                    // The price from the popup is taken off here only if the reply names no gold
                    // itself.
                    if (!reply["gold"]) userProxy.gain(resource::gold, -price);
                });
        }));
    }

    // Bound before the constructor's body runs, so the list is ready when the first tab is chosen
    // there.
    ListView& list = layout.find<ListView>("list");
    Tabs tabs;
    // Starts at 0, so the first purchase doesn't have to wait.
    double mayBuyFrom = 0;
};
const bool opened =
    cls::layeruniontreasure.opens<LayerUnionTreasure>() && cls::LayerTreasureSpeedup.opens<LayerTreasureSpeedup>();
}  // namespace
