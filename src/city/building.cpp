/*
 * Shows a building of the city: lookOf() picks its picture or layout by code, and show() brings
 * that in line with a record, first the level, then the pose. The level decides the stage on view
 * and, for the wall, the pictures of its pieces. The pose is a looping clip on the layout's
 * timeline. Parts that a layout may lack, such as the tag or the level label, are looked up with
 * seek() and skipped when absent.
 */
#include "city/building.h"

#include "engine/image.h"
#include "engine/layout.h"
#include "engine/sound.h"
#include "engine/timeline.h"
#include "ui/figures/ranks.h"

static std::unique_ptr<Node> openStore() {
    auto store = std::make_unique<Image>("city/blackstore.png");
    Node& keeper = store->add(Layout::loadNode("layout/Node_black_woman.csb"));
    keeper.setPosition(110, 36);
    keeper.timeline().play("0", {.loop = true});
    store->add(makePatrol({.guards = 1, .angle = -27, .way = 46, .seconds = 4})).setPosition(214, 36);
    return store;
}

static std::unique_ptr<Node> lookOf(int code) {
    using namespace building;
    if (code == blackStore) return openStore();
    if (code == materialWorkshop) return std::make_unique<Image>("city/workshop.png");
    if (code == statue) return std::make_unique<Image>("city/diaox.png");
    return Layout::loadNode(fmt::format("city/building_{}.csb", code));
}

// Bubbles and the like stand up to 200 over it.
BuildingNode::BuildingNode(int code)
    : MapNode(code == building::castle || code == building::wall ? Rect{-900, -500, 1800, 1500}
                                                                 : Rect{-250, -200, 500, 700}),
      code(code),
      look(&add(lookOf(code))),
      tapArea(look->seek("panel")),
      levelLabel(tapArea ? tapArea->seek<Text>("txt_level") : nullptr) {}

void BuildingNode::show(const Building& record) {
    using namespace building;
    setLevel(record.level);
    // These don't take the working pose. They are sent back to idle only if a clip is running, so
    // one that stands still is left alone.
    const bool keepsPose = code == blacksmith || code == 430000 || code == tavern || code == 435000;
    if (record.status == upgrading) setPose(Pose::Building);
    else if (record.status == working && !keepsPose) setPose(Pose::Working);
    else if (!keepsPose || look->timeline().isPlaying()) setPose(Pose::Idle);  // the scaffold goes in any case
}

// Level 5 gives 2, level 10 gives 3 and level 30 gives 5.
static int getWallPicLevel(int level) { return stageOf(level) + 1; }

// The pieces of the wall are the nodes "1_1", "1_2", … of its layout.
static void setWallLevel(const Node& wall, int picLevel) {
    // How many pieces each of the five groups has. All pieces of a group share one picture, and a
    // piece that the layout lacks is passed over.
    const int pieces[] = {2, 4, 4, 20, 1};
    for (int group = 1; group <= 5; ++group)
        for (int i = 1; i <= pieces[group - 1]; ++i)
            if (auto* piece = wall.seek<Image>(fmt::format("{}_{}", group, i)))
                piece->setPicture(fmt::format("city/building/wall_{}/{}.png", picLevel, group));
}

void BuildingNode::keepReadable(float zoom) {
    constexpr float LEAST = 0.75f;  // of its size on the screen
    // At a zoom of 0.5 the tag is scaled to 1.5 and so appears at 0.75 of its size; from 0.75
    // upwards it keeps its own scale. The zoom must be above 0.
    if (Node* tag = tapArea ? tapArea->seek("tag") : nullptr) tag->setScale(std::max(1.f, LEAST / zoom));
}

void BuildingNode::setLevel(int to) {
    if (to == level) return;
    level = to;
    if (levelLabel) levelLabel->setText(std::to_string(level));
    if (code == building::wall && level >= 5) setWallLevel(*look, getWallPicLevel(level));

    // Falls back to the highest stage the layout has: level 25 asks for stage 3, but with only
    // "stage_1" and "stage_2" there, the second is shown.
    int stage = stageOf(level);
    while (stage > 1 && !look->seek("stage_" + std::to_string(stage))) --stage;
    // Ends at the first number missing, so stages must be numbered from 1 without a gap.
    for (int i = 1; auto* node = look->seek("stage_" + std::to_string(i)); ++i) node->setVisible(i == stage);
}

int stageOf(int level) { return level >= 30 ? 4 : level >= 20 ? 3 : level >= 10 ? 2 : 1; }

void BuildingNode::setPose(Pose pose) {
    // Indexed by Pose, so the order must match its enumerators, and a new pose needs a clip here.
    const char* clips[] = {"0", "1", "2"};
    auto* clip = clips[int(pose)];
    // A clip already running is not started over, and one the layout lacks leaves the present one
    // running.
    if (look->timeline().has(clip) && !(look->timeline().isPlaying() && look->timeline().clip() == clip))
        look->timeline().play(clip, {.loop = true});
}

// The map is built at the first call; a code that is not in it makes no sound.
void buildingSound(int code) {
    using namespace building;
    static const std::map<int, const char*> sounds = {{castle, "sound1"}, {market, "sound2"}, {embassy, "sound3"},
        {college, "sound4"}, {storehouse, "sound5"}, {warHall, "sound6"}, {tent, "sound7"}, {hospital, "sound8"},
        {mithrilMine, "sound9"}, {sawmill, "sound10"}, {ironMine, "sound11"}, {farm, "sound12"},
        {trapWorkshop, "sound13"}, {watchtower, "sound14"}, {418000, "sound15"}, {wall, "sound15"},
        {barracks, "sound16"}, {stable, "sound17"}, {archeryRange, "sound18"}, {chariotWorkshop, "sound19"},
        {square, "sound20"}, {wishingWell, "sound21"}, {430000, "sound25"}, {tavern, "sound57"}, {ship, "sound24"}};
    if (auto found = sounds.find(code); found != sounds.end()) Audio::playEffect(found->second);
}
