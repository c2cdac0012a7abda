/*
 * Keeps the player's marches as rows stacked from the top without gaps. addTip looks the march's
 * state up in DOINGS, which decides the text, the progress and the button, then replaces the row
 * that the march has or appends one at the bottom. The vector of rows and the child nodes must
 * change together, because a row's index in the vector also gives its height on the screen. Taps
 * act on a copy of the march taken when the row was built, so a march that changes needs addTip
 * again.
 */
#include "world/marchlist.h"

#include "engine/press.h"
#include "model/alliancewar.h"
#include "ui/cells/countdown.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/format.h"

// Both places and the total height are multiples of this: three rows lie at 0, -60 and -120 in a
// box 180 high.
constexpr float GAP = 60;

namespace {
// What its row says and does in each state of a march.
struct Doing {
    std::string_view state;
    int words;  // 0: where it goes
    bool hasEnd;
    // The value is used as an index into BUTTONS in row(), so both must keep the same order.
    enum Button { SpeedUp, Recall, Rally } button;
};
// A state that isn't listed here gets no row, and addTip then takes away the one the march had.
constexpr Doing DOINGS[] = {
    {"go", 0, true, Doing::SpeedUp},
    {"back", 108725, true, Doing::SpeedUp},
    {"work", 108735, true, Doing::Recall},
    {"explore", 108736, true, Doing::Recall},
    {"repairing", 4300041, true, Doing::Recall},
    {"guildBuild", 4300035, true, Doing::Recall},
    {"guildDestroy", 4300040, true, Doing::Recall},
    {"guildGuard", 4300063, false, Doing::Recall},
    {"camp", 108737, false, Doing::Recall},
    {"occupy", 108720, false, Doing::Recall},
    {"aid", 108728, false, Doing::Recall},
    {"mass", 115136, true, Doing::Rally},
    {"follow", 115136, true, Doing::Rally},
};
}  // namespace

std::string marchIcon(int type) {
    static const std::map<int, const char*> NAMES = {{March::gather, "collect"}, {March::scout, "scout"},
        {March::settle, "setup"}, {March::explore, "explore"}, {March::transport, "resource_help"},
        {March::reinforce, "reinforce"}, {March::joinRally, "declare"}, {March::rally, "declare"},
        {March::buildFortress, "build"}, {March::garrison, "garrison"}, {March::buildMine, "build"},
        {March::repair, "repair"}, {March::collect, "collect"}, {March::exploreSnowman, "explore"}};
    // Types that aren't listed, March::attack among them, get the attack icon.
    auto name = NAMES.find(type);
    return fmt::format("icon/world_{}.png", name == NAMES.end() ? "attack" : name->second);
}

static const Doing* doing(const March& march) {
    auto* found = std::find_if(std::begin(DOINGS), std::end(DOINGS), [&](auto& d) { return d.state == march.state; });
    return found == std::end(DOINGS) ? nullptr : found;
}

static void openRally(const March& march) {
    // Either id may match; the first war found is opened and ends the search, and without a match
    // the tap does nothing.
    for (auto& war : proxy::unionWarProxy.getData())
        if (war.id == march.id || war.id == march.massActionId) return cls::SceneUnionMass.push(war.id);
}

static void callHome(const March& march) {
    submit({.question = text(110098),
        .button = text(108556),
        .message = "World_Go_Home",
        .content = {{"actionId", march.id}, {"toPosX", march.toPosX}, {"toPosY", march.toPosY}}});
}

MarchTip::MarchTip(WorldCamera& camera, std::function<void(int64_t)> openMenu)
    : camera(camera), openMenu(std::move(openMenu)) {}

size_t MarchTip::find(int64_t march) const {
    // Gives rows.size() when the march has no row: addTip takes that as the place of a new one,
    // removeTip as nothing to do.
    return size_t(std::find_if(rows.begin(), rows.end(), [&](auto& row) { return row.first == march; }) - rows.begin());
}

std::unique_ptr<Node> MarchTip::row(const March& march) {
    const Doing* does = doing(march);
    if (!does) return nullptr;
    auto row = std::make_unique<FormNode>("layout/Node_MarchTip.csb");
    const std::string place = placeText(march.toPosX, march.toPosY);
    static constexpr std::pair<int, const char*> BUTTONS[] = {
        {104903, "speedup"}, {108572, "go_home"}, {115137, "army_info"}};
    auto& [label, icon] = BUTTONS[does->button];
    setTexts(*row, {{"txt_to", does->words ? text(does->words) : place}, {"txt_util", label}});
    row->find<Button>("btn_util").setPicture(fmt::format("icon/world_{}.png", icon));
    row->find<Image>("img_kind").setPicture(march.state == "back" ? "icon/world_go_home.png" : marchIcon(march.type));

    auto& time = row->find<Text>("txt_time");
    auto& bar = row->find<Bar>("progress");
    if (march.state == "work") bar.setTint(COLOR_LIGHT_GREEN);
    const bool lasts = march.endTime > march.startTime;
    // A state that should end but has no length, say from 100 to 100, gets a full bar here, and
    // countdown below gets no bar to move.
    bar.setPercent(does->hasEnd && !lasts ? 100 : 0);
    if (!does->hasEnd) time.setText(place);
    else
        countdown(time,
            {.end = march.endTime, .begin = march.startTime, .bar = lasts ? &bar : nullptr, .ended = [this, march] {
                 // The server tells of no end of these, unless they stay where they have won.
                 if (march.state == "follow" || march.type == March::rally)
                     after(this, 1, [this, march] {
                         // The captured march still has the state of the countdown's start. If the
                         // march has gone on to another state within this second, its row stays.
                         auto* now = proxy::marchProxy.getMarch(march.id);
                         if (!now || now->state == march.state) removeTip(march);
                     });
             }});

    // The march is copied, while does may stay a pointer because it leads into the constant table.
    press(row->find("btn_util"), [march, does] {
        if (does->button == Doing::SpeedUp) cls::SceneSpeedUp.show(march.id);
        else if (does->button == Doing::Recall) callHome(march);
        else openRally(march);
    });
    press(row->find("img_tipBg"), [this, march, does] {
        if (does->button == Doing::SpeedUp) return openMenu(march.id);
        const Tile target{march.toPosX, march.toPosY};
        camera.setLocation(target);
        // Speed-up rows have returned above. Of the rest, explorers and rallies just move the
        // view, while the other recall rows also touch the tile as if the player had tapped it.
        if (does->button == Doing::Recall && march.state != "explore") camera.onTileTouched(target);
    });
    return row;
}

void MarchTip::addTip(const March& march) {
    auto made = row(march);
    if (!made) return removeTip(march);
    const size_t place = find(march.id);
    made->setAnchor({0, 1});
    made->setPosition(0, -float(place) * GAP);
    Node& added = add(std::move(made));
    // The new node is stored before the old one is removed, so that rows doesn't keep a pointer to
    // a removed node.
    if (place == rows.size()) rows.emplace_back(march.id, &added);
    else std::exchange(rows[place].second, &added)->remove();
}

Rect MarchTip::box() const {
    constexpr float WIDTH = 272;
    const Vec2 top = toWindow({});
    const float height = float(rows.size()) * GAP;
    // The rows hang down from the node's origin, so the lower edge is the origin less the height.
    // Without rows both width and height are 0.
    return {top.x, top.y - height, rows.empty() ? 0 : WIDTH, height};
}

void MarchTip::removeTip(const March& march) {
    const size_t place = find(march.id);
    if (place == rows.size()) return;
    rows[place].second->remove();
    rows.erase(rows.begin() + long(place));
    // The rows below move up by one: when the second of three goes, the third moves from -120 to
    // -60.
    for (size_t i = place; i < rows.size(); ++i) rows[i].second->setPosition(0, -float(i) * GAP);
}
