/*
 * Keeps one Track for each march on the map and turns it into footprints and troops. In each frame
 * moveAll refreshes the clock and the visible area, then move builds troops that have come near
 * the window and removes those that have left it; draw paints the bands from the same two values.
 * When a march changes or ends, endTrack compares the state stored in its Track with the new one
 * to tell whether a fight begins. Tracks hold troops weakly, as the nodes are children of this
 * node and can outlive their track to finish a fight.
 */
#include "world/marchtrack.h"

#include "engine/director.h"
#include "engine/notice.h"
#include "engine/press.h"
#include "engine/timer.h"
#include "link/settings.h"
#include "model/exacttime.h"
#include "model/notices.h"
#include "model/territory.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/popups/toast.h"
#include "world/mapkind.h"
#include "world/world.h"

// The pattern of footprints repeats at this distance, which drawBand relies on when it shifts the
// band.
constexpr float STEP = 64;                // from footprint to footprint
static constexpr char REACH[] = "reach";  // what of the troops can be tapped

static Color colorOf(const March& march, const MarchStaging& staging) {
    constexpr const char* RUINS = "10006";  // they send what was found there
    constexpr Color GREEN{60, 255, 60}, RED{255, 70, 50};
    const Relation owner = relationTo(march.uid), target = relationTo(march.targetUid);
    auto isHome = [](int x, int y) { return proxy::worldProxy.isMyLocation(x, y); };
    const bool isFriend = staging.isMyAction || owner != Relation::Other || march.uid == RUINS;
    // Green is decided before red, so a friend's march to the player's own city stays green.
    if (isFriend || isHome(march.fromPosX, march.fromPosY)) return GREEN;
    const bool isThreat =
        staging.isEnemyAction || target != Relation::Other || isHome(march.toPosX, march.toPosY) ||
        proxy::marchProxy.getActionId(march.toPosX, march.toPosY) ||  // the player's troops stay there
        proxy::territoryProxy.isAllianceFortress(march.toPosX, march.toPosY);
    return isThreat ? RED : WHITE;
}

// In the other edition balloons carry them, but on the battle field all go on foot.
static MarchLook lookOn(const World& world) {
    if (!config::settings.PP || world.kind.view != RootView::World) return {};
    return {.size = 0.75f, .slowest = 60, .fastest = 60, .staging = {.fight = 8, .flies = true}};
}

MarchTrack::MarchTrack(World& world) : world(world) {
    setLook(lookOn(world));
    eachFrame(this, [this](double) { moveAll(); });
}

// Troops that aren't fighting are removed, and the next move builds them again with the new
// staging if they are in view. Those in a fight stay until it is over. Staging that addTrack was
// given for a single march is replaced as well.
void MarchTrack::setLook(const MarchLook& newLook) {
    look = newLook;
    footprints = picture(look.footprints);
    for (auto& [id, track] : tracks) {
        track.staging = look.staging;
        if (track.troops && !track.isFighting()) track.troops->remove();
    }
}

MarchWay MarchTrack::wayOf(const March& march) const {
    // The target is measured from its corner tile to the middle of what it covers: size 1 adds 0,
    // size 3 adds 1 tile. The way is always given from home to target; MarchWay turns it round for
    // states other than go.
    const float middle = float(march.size - 1) / 2;
    return {march, world.tileToWorld({float(march.fromPosX) + 0.5f, float(march.fromPosY) + 0.5f}),
        world.tileToWorld({float(march.toPosX) + middle, float(march.toPosY) + middle})};
}

void MarchTrack::addTrack(const March& march, const MarchStaging& staging) {
    if (!MarchTroops::isReadable(march)) fire(notice::TOAST, {{"text", text(-2185)}});
    // addTrack runs between frames, and endTrack, tipArrive and move below all read now.
    now = exactTime();
    MarchWay way = wayOf(march);
    // A sped-up march must go on from where it is instead of jumping. With a way from 0 to 100
    // seconds and the speed-up at 40, it has done 0.4 of the way, and the rest is spread from 40
    // to the new end. If the march wasn't seen in this state before, its old way is rebuilt from
    // the former end time.
    if (march.preSpeedUpTime) {
        auto before = tracks.find(march.id);
        March slow = march;
        slow.endTime = march.preSpeedUpTime;
        const bool isSeen = before != tracks.end() && before->second.march.state == march.state;
        way.goOnFrom((isSeen ? before->second.way : wayOf(slow)).share(now), now);
    }
    Track& track = tracks[march.id];
    // The old track is ended before it is overwritten, since it holds the state and the way that
    // tell where the troops are and whether they have met an enemy.
    endTrack(track, march);
    // endTrack may just have begun the fight, so this is asked after it. Those who die need no way
    // back; their node plays the fight to its end without a track.
    if (track.isFighting() && MarchTroops::dies(march.resultState)) return void(tracks.erase(march.id));
    // Those who fly home set out from where they have fought.
    constexpr double WORTH_SEEING = 3.5;
    const double free = now + staging.fight;
    // With a fight of 8 seconds begun at 100, the way home starts at 108. If it ends at 112, four
    // seconds remain and the flight is shown from its beginning; if it ends at 111, the way keeps
    // its own times.
    if (look.staging.flies && track.isFighting() && double(march.endTime) - free > WORTH_SEEING) way.goOnFrom(0, free);
    // Fighting troops are carried over so that the same node can set out again. Others have been
    // removed by endTrack, and move builds new ones if they are in view.
    track = {march, staging, std::move(way), colorOf(march, staging), track.isFighting() ? track.troops : nullptr};
    track.staging.flies = look.staging.flies;
    move(track);
}

void MarchTrack::removeTrack(const March& march) {
    auto track = tracks.find(march.id);
    if (track == tracks.end()) return;
    now = exactTime();
    endTrack(track->second, march);
    tracks.erase(track);
}

// What became of them once they had arrived.
void MarchTrack::endTrack(Track& track, const March& march) {
    if (track.isFighting()) {
        if (march.state == "returned" && !awake()) track.troops->endFight();  // nobody has seen it
        return;
    }
    tipArrive(track);
    const bool isAttack = march.type == March::attack || march.type == March::rally || march.type == March::blackKnight;
    // Just a way out can end in a fight: either the march comes back with a result above 0, or it
    // is deleted and its type is one of the three attacks.
    const bool hasFought =
        track.march.state == "go" && (march.state == "back" ? march.resultState > 0 : march.state == "del" && isAttack);
    if (hasFought) {
        // Troops that were out of sight are built for the fight, so it goes on properly if the
        // view moves there.
        auto& troops = track.troops ? *track.troops : build(track);
        troops.setPosition(track.way.at(now));
        troops.fight(world, march, track.way.to);
        if (Node* reach = troops.seek(REACH)) reach->remove();  // a tap means the place where they fight
    } else if (track.troops) {
        track.troops->remove();
    }
}

void MarchTrack::tipArrive(const Track& track) const {
    const March& march = track.march;
    // This looks at the march as it was before the change. Up to a second before its end counts as
    // arrived, as the change may come a little early.
    const bool hasArrived = march.state == "go" && double(march.endTime) - now < 1;
    if (look.staging.flies && march.isMySelf && hasArrived && awake())
        Toast::showFormat(text(105673) + "\n" + text(105674, proxy::userProxy.name));
}

MarchTroops* MarchTrack::getTroops(int64_t march) const {
    auto track = tracks.find(march);
    return track == tracks.end() ? nullptr : track->second.troops.get();
}

std::optional<Vec2> MarchTrack::place(int64_t march) const {
    auto track = tracks.find(march);
    if (track == tracks.end() || track->second.isFighting()) return {};
    return track->second.way.at(exactTime());
}

MarchTroops& MarchTrack::build(Track& track) {
    auto& troops = add<MarchTroops>(track.march, track.way.degrees(), track.staging);
    track.troops = troops;
    track.staging.fadesIn = 0;  // the next time they are on their way
    // Guides and troops without any figures get no area to tap.
    if (track.staging.isGuide || troops.children().empty()) return troops;
    auto& area = troops.add<Node>();
    area.setName(REACH);
    area.setSize({125, 125});  // for a finger, however few they are
    area.setAnchor({0.5f, 0.5f});
    press(area, {.darkens = false}, [this, id = track.march.id] {
        if (onTapped) onTapped(id);
    });
    return troops;
}

void MarchTrack::moveAll() {
    now = exactTime();
    const Size window = director().window();
    // The window's corners are taken into this node's own coordinates, in which the ways are given
    // too. Both now and view must be set before the tracks move.
    const Vec2 low = toLocal({0, 0}), high = toLocal({window.width, window.height});
    view = {low.x, low.y, high.x - low.x, high.y - low.y};
    for (auto& [id, track] : tracks) move(track);
}

void MarchTrack::move(Track& track) {
    constexpr float MARGIN = 250;  // a long column is seen before its middle
    // Held troops keep their place, even out of sight.
    if (track.troops && track.troops->isHeld()) return;
    const Vec2 place = track.way.at(now);
    const Rect near{view.x - MARGIN, view.y - MARGIN, view.width + 2 * MARGIN, view.height + 2 * MARGIN};
    // Only the nodes go; the track stays, and build makes them again when the place comes back
    // within the margin.
    if (!near.contains(place)) {
        if (track.troops) track.troops->remove();
        return;
    }
    auto& troops = track.troops ? *track.troops : build(track);
    troops.setPosition(place);
    // Who stands at his goal, or still fights there, leaves the tap to it.
    if (Node* reach = troops.seek(REACH)) reach->setVisible(track.way.isUnderWay(now));
}

void MarchTrack::draw(Painter& painter, const Transform& at, Color shade) {
    for (auto& [id, track] : tracks)
        if (!track.isFighting() && !(track.troops && track.troops->isStanding())) drawBand(painter, at, shade, track);
}

// The part of a line from `from` along `ahead` that lies between two bounds on one axis.
static void cut(float from, float ahead, float least, float most, float& begin, float& end) {
    // The line runs alongside these bounds, so it lies between them as a whole or not at all; an
    // empty range tells the caller to draw nothing.
    if (std::abs(ahead) < 1e-6f) {
        if (from < least || from > most) end = begin;
        return;
    }
    // Distances along the line at which it meets the bounds. From 100 with ahead 0.5 and bounds 0
    // and 200 they are -200 and 200, so a range of 0 to 500 becomes 0 to 200. With a negative
    // ahead they come in the other order, hence min and max.
    const float a = (least - from) / ahead, b = (most - from) / ahead;
    begin = std::max(begin, std::min(a, b));
    end = std::min(end, std::max(a, b));
}

// The footprints go along at about the troops' pace; the first and the last are cut where the way ends.
void MarchTrack::drawBand(Painter& painter, const Transform& at, Color shade, const Track& track) const {
    const auto& way = track.way;
    const float length = way.length();
    if (length <= 0) return;
    const Vec2 ahead = (way.to - way.from) * (1 / length);
    const float wide = footprints->size().width * look.size, high = footprints->size().height * look.size;
    float begin = 0, end = length;
    // The bounds are wider by a footprint's height, so that prints still show when their middle
    // line is just outside the window.
    cut(way.from.x, ahead.x, view.x - high, view.x + view.width + high, begin, end);
    cut(way.from.y, ahead.y, view.y - high, view.y + view.height + high, begin, end);
    if (begin >= end) return;

    // From here on x runs along the way from its start and y across it.
    const Transform along = at * Transform{ahead.x, ahead.y, -ahead.y, ahead.x, way.from.x, way.from.y};
    // Twice the average pace of the way, within the look's bounds: 3000 in 100 seconds gives 60. A
    // way shorter than a second counts as one second, which also avoids a division by 0.
    const double pace = std::clamp(2 * length / std::max(way.seconds(), 1.0), look.slowest, look.fastest);
    // Whole steps look the same, so the remainder is enough: 200 gone along gives a shift of 8.
    const float shift = float(std::fmod(now * pace, STEP));
    const auto print = footprints->look();
    // Starts with the last print at or before begin: with begin 100 and shift 8 that is 72. Prints
    // before the visible part are skipped without a loop over them.
    for (float x = std::floor((begin - shift) / STEP) * STEP + shift; x < end; x += STEP) {
        // A print 40 wide at -20 is drawn from 0 to 20, and the texture is cut by the same share
        // below, so it is clipped and not squeezed.
        const float left = std::max(x, 0.f), right = std::min(x + wide, length);
        if (left >= right) continue;
        const float part = print.uv.width / wide;
        painter.quad(print.texture, along, {left, -high / 2, right - left, high},
            {print.uv.x + (left - x) * part, print.uv.y, (right - left) * part, print.uv.height},
            shade * print.color * track.color);
    }
}
