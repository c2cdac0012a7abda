// The panel that lists what the whole city is doing. Each row asks for its state anew, once a second while it is open.
#include "city/scene.h"
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/notice.h"
#include "engine/place.h"
#include "hud/hud.h"
#include "link/request.h"
#include "model/building.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "model/welfare.h"
#include "model/wish.h"
#include "model/worker.h"
#include "ui/doors/alliance.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"

using proxy::userProxy;

namespace {
// What a row shows. An end in the future gives a clock and a bar; otherwise text shows, and info
// only if there is no text. A begin of 0 means the start isn't known, so the bar stays empty. A
// button of 0 means none.
struct State {
    int text = 0;                // what it does
    int64_t begin = 0, end = 0;  // while that takes time
    int button = 0;              // with this text
    std::function<void()> go = {};
    std::string info = {};  // in place of the time
};

struct Line {
    std::string name;
    const char* icon;
    std::function<State()> state;
};
struct Section {
    int title;
    const char* icon;
    std::vector<Line> lines;
};
}  // namespace

constexpr int BUILDER = 4300106, MARCH = 4300107, GO = 101270, BUSY = 133230, TO_HIRE = 102174, UPGRADING = 109349,
              AT_WORK = 109341, NOT_BUILT = 109350, STATIONED = 4300072, MARCHING = 4300073, GATHERING = 108735,
              LOCKED = 109381;

using proxy::now;

static void goToSite(int site) { openCity({.site = site}); }

static State builder(int number) {
    auto* worker = number == 1 ? proxy::workerProxy.getNormalWorker() : proxy::workerProxy.getGoldWorker();
    // A second builder who was never hired or whose hire is over offers hiring, even with work
    // still running, because this comes before the busy check.
    if (number == 2 && (!worker || worker->exceedTime <= now())) return {.button = TO_HIRE, .go = hireBuilder};
    if (worker && worker->workEndTime > now()) return {BUSY, worker->startTime(), worker->workEndTime};
    return {.button = GO, .go = [number] { goToWork(number); }};
}

static State training(int code) {
    auto* building = proxy::buildingProxy.getBuildingByCode(code);
    if (!building) return {.text = NOT_BUILT};
    // The first span that still runs wins: an upgrade before training, training before production.
    if (building->endUpgradeTime > now()) return {UPGRADING, building->beginUpgradeTime, building->endUpgradeTime};
    if (building->trainningEndTime > now()) return {AT_WORK, building->trainningBeginTime, building->trainningEndTime};
    if (building->productEndTime > now()) return {AT_WORK, building->productBeginTime, building->productEndTime};
    return {.button = GO, .go = [site = building->location] { goToSite(site); }};
}

static State march(const Value& marches, int slot) {
    auto record = marches[slot];
    if (!record) {
        // With getMaxAction() at 3, empty slots 0 to 2 offer to leave the city, and empty slots 3
        // and 4 are locked.
        if (slot >= userProxy.getMaxAction()) return {.text = LOCKED};
        return {.button = GO, .go = leaveCity};
    }
    auto time = [&](const char* name) { return secondsUp(record[name].num()); };
    const int64_t arrives = time("arriveTime"), done = time("workEndTime"), home = time("backTime");
    const int type = int(record["type"].num());
    if (!done && (type == March::settle || type == March::palace)) return {.text = STATIONED};
    // Without an end of work the row counts down to the arrival.
    if (!done) return {MARCHING, time("goTime"), arrives};
    // Say work runs from 200 to 500 and the army is home at 600. At 300 this is passed over and
    // the row is gathering, a third done; at 550 the army marches, halfway home.
    if (done <= now() && home) return {MARCHING, done, home};
    return {GATHERING, arrives, done};
}

static State ship() {
    int64_t next = proxy::timeRewardProxy.getNextTime();
    // No begin and no text, so the row shows a clock over an empty bar, and no button until then.
    if (next > now()) return {.end = next};
    return {.button = GO, .go = [] { fire(notice::GO_TO_XIEHUO); }};
}

static State wishes() {
    constexpr int FOUNTAIN = 8, CASTLE = 6;
    if (userProxy.getLevel() < CASTLE) return {.info = text(102299, CASTLE)};
    return {.button = GO, .go = [] { goToSite(FOUNTAIN); }, .info = std::to_string(proxy::wishProxy.getFreeWishes())};
}

static State donations() {
    if (!userProxy.guildId) return {.text = 108105};
    // The button stays while the clock runs. A pause before the next donation comes first, then
    // the number left; with none left the row counts down to the end time.
    State state{.button = GO, .go = [] { cls::SceneUnionTech.push(); }};
    const int left = int(userProxy.getRemainDonationCount());
    if (userProxy.mayDonateAt() > proxy::now()) state.end = userProxy.mayDonateAt();
    else if (left > 0) state.info = std::to_string(left);
    else state.end = userProxy.donationEndTime;
    return state;
}

namespace {
// Builds its rows once and keeps each with a function that gives its state; refresh() asks them
// while the panel is open.
class Overview : public Node {
public:
    explicit Overview(Node& layout)
        : panel(layout.add(Layout::loadNode("layout/Node_Pandect_List.csb"), 50)),
          button(layout.find("btn_pandect")),
          list(panel.find<ListView>("list")) {
        constexpr Length FOOT{158}, HEAD{190};
        // Starts a full panel width to the left, so that slide() can bring it in by exactly that
        // width.
        panel.setPlacement({{.fromStart = Length{-panel.size().width}}, {.fromStart = FOOT, .fromEnd = HEAD}});
        panel.setVisible(false);
        // Read after setPlacement(), since slide() counts from the position that it gives.
        panelHome = panel.position();
        button.setZ(51);
        setTaps(layout, {{"btn_pandect", [this] { isOpen ? close() : open(); }, "sound52"}});
        press(panel.find("bg"), {.darkens = false, .sound = "sound52"}, [this] { close(); });
        for (auto& section : sections()) addSection(section);
        keepTicking(*this, [this] { refresh(); });
        // open() asks for the marches by this notice too, so a request goes out at each opening.
        listen(this, notice::REFRESH_PANDECT_MARCH, [this](const Value&) { askForMarches(); });
    }

    void entered() override {  // what he has been to may have led him to a place in the city
        if (isOpen) close();
    }

private:
    std::vector<Section> sections() {
        std::vector<Section> all{{109339, "build",
                                     {{text(BUILDER, 1), "worker1", [] { return builder(1); }},
                                         {text(BUILDER, 2), "worker2", [] { return builder(2); }}}},
            {109340, "buildings",
                {{text(102020), "bingying", [] { return training(423000); }},
                    {text(102021), "majiu", [] { return training(424000); }},
                    {text(102022), "shejian", [] { return training(425000); }},
                    {text(102023), "zhanche", [] { return training(426000); }},
                    {text(102014), "xianjin", [] { return training(416000); }}}},
            {109351, "xingjun", {}}, {185004, "matou", {{text(133136), "xiehuo", ship}}},
            {102319, "xuyuanchi", {{text(133163), "mianfeixuyuan", wishes}}},
            {102161, "lianmengshiwu", {{text(115801), "lianmengjuanxian", donations}}}};
        // The marches are section 2 by position, so keep the index in step when sections are
        // added. Each row reads marches when it is asked, hence the captured this.
        for (int slot = 0; slot < 5; ++slot)
            all[2].lines.push_back(
                {text(MARCH, slot + 1), "xingjunliedui", [this, slot] { return march(marches, slot); }});
        return all;
    }

    void addSection(const Section& section) {
        auto picture = [](const char* icon) { return fmt::format("pandect/{}.png", icon); };
        Node& title = list.addRow(Layout::loadPart("layout/Node_Pandect_List.csb", "title"));
        title.find<Image>("icon").setPicture(picture(section.icon));
        title.find<Text>("text").setText(text(section.title));
        for (auto& line : section.lines) {
            Node& row = list.addRow(Layout::loadPart("layout/Node_Pandect_List.csb", "row"));
            row.find<Image>("icon").setPicture(picture(line.icon));
            row.find<Text>("text_content").setText(line.name);
            // The node is kept by pointer, so the row must stay in the list as long as the panel.
            rows.push_back({&row, line.state});
        }
    }

    void refresh() {
        if (!isOpen) return;
        for (auto& [row, ask] : rows) show(*row, ask());
    }

    void show(Node& row, const State& state) {
        // Zero or less means nothing runs, which also holds for a state without an end.
        const int64_t left = state.end - now();
        row.find("bar_bg").setVisible(left > 0);
        row.find<Text>("txt_doing").setText(left > 0 && state.text ? text(state.text) : "");
        if (left > 0) {
            row.find<Text>("time").setText(clockText(left));
            // From 100 to 300 at 250, 50 of 200 are left, so the bar stands at 75.
            row.find<Bar>("LoadingBar")
                .setPercent(state.begin ? 100 - 100 * float(left) / float(state.end - state.begin) : 0);
        }
        // While the clock runs the text already stands in txt_doing, so it isn't repeated here.
        const std::string words = left > 0 ? "" : state.text ? text(state.text) : state.info;
        row.find<Text>("txt_state").setText(words);
        placeName(row.find("text_content"), left <= 0 && words.empty());
        row.find("Button").setVisible(state.button != 0);
        if (!state.button) return;
        row.find<Text>("go_to").setText(text(state.button));
        // Set at each refresh, as the way to go changes with the state. The function is copied
        // because the state is gone by the time of the tap.
        row.find<Button>("Button").onTap([this, go = state.go] {
            close();
            go();
        });
    }

    // In the middle, unless something stands below it.
    static void placeName(Node& name, bool isAlone) {
        Placement place = *name.placement();
        place.upright.fromEnd = isAlone ? std::optional<Length>() : Length{8};
        name.setPlacement(place);
    }

    void open() {
        // Set first, because slide() and refresh() both read it.
        isOpen = true;
        openMenu = panel;
        panel.setVisible(true);
        slide();
        fire(notice::REFRESH_PANDECT_MARCH);
        // Shows the marches of the last answer until the new one comes.
        refresh();
    }
    void close() {
        isOpen = false;
        openMenu = {};
        slide();
        // Hides the panel once its slide of 0.3 s is over. It has to follow slide(), which stops
        // the panel's actions; for the same reason, reopening in time cancels the hiding.
        panel.run(sequence(delay(0.3), hide()));
    }
    void slide() {
        const Vec2 way{isOpen ? panel.size().width : 0, 0};
        panel.stopActions();
        panel.run(moveTo(0.3, panelHome + way));
        button.run(moveTo(0.3, buttonHome + way));
        button.find("in").setVisible(!isOpen);
        button.find("out").setVisible(isOpen);
    }

    void askForMarches() {
        Request::send("CS_ARMY_GO_OUT", {}, {.screen = on(this, [this](const Value& reply) {
            marches = reply["actionList"];
            refresh();
        })});
    }

    Node &panel, &button;
    // buttonHome is read from button, which therefore has to be declared above.
    Vec2 panelHome, buttonHome = button.position();
    ListView& list;
    std::vector<std::pair<Node*, std::function<State()>>> rows;
    Value marches;
    bool isOpen = false;
};
}  // namespace

void addOverview(Node& layout) { layout.add<Overview>(layout); }
