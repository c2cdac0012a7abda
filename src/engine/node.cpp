/*
 * Keeps the tree of nodes: who owns whom, where each lies, how it is drawn and which actions run
 * on it. A parent owns its children in down, sorted by z; join() and takeOut() move them in and
 * out and keep tags and placement right. On top of these, insert() calls the callbacks of an awake
 * tree, and remove() holds the node in the graveyard until Director::bury(). Of the flags, changed
 * makes local() compute the transform anew, and moved makes visit() do so for the pixel transforms
 * from there down. advanceActions() steps the running actions.
 */
#include "engine/node.h"

#include "engine/action.h"
#include "engine/director.h"
#include "engine/log.h"
#include "engine/painter.h"
#include "engine/place.h"
#include "engine/timeline.h"

#include <numbers>

// at and size remember what the rule gave, not what the node has now, so that changes made on top
// of it by others survive.
struct Node::Placed {
    std::optional<Placement> rule;
    Vec2 at;    // put there last
    Size size;  // given last
};

struct Node::Extras {
    struct Running {
        // 0 marks a stopped action; run() counts from 1.
        int id;
        Action action;
    };
    std::unordered_map<int, Node*> byTag;
    // Held by pointer, so that the reference from onTouch() stays valid when the vector grows.
    std::vector<std::unique_ptr<TouchHandler>> touch;
    std::vector<Running> actions;
    int lastAction = 0;
    bool acts = false;  // is one of the acting nodes
    bool paused = false;
    std::unique_ptr<Timeline> timeline;
    std::string source;
};

static std::vector<std::unique_ptr<Node>>& graveyard() {
    // Never destroyed, so that no node dies among the other statics at the program's end.
    static auto& removed = *new std::vector<std::unique_ptr<Node>>;
    return removed;
}

void Director::bury() {
    // A dying node may take others along: they go with the next frame.
    auto removed = std::move(graveyard());
    graveyard().clear();
}

Node::Node() = default;
Node::~Node() = default;

Node::Extras& Node::extras() {
    if (!more) more = std::make_unique<Extras>();
    return *more;
}

Node& Node::add(std::unique_ptr<Node> child, int z, int tag) {
    child->order = z;
    if (tag != -1) child->tagNumber = tag;
    size_t place = placeFor(z);
    return insert(std::move(child), place);
}

Node& Node::insert(std::unique_ptr<Node> child, size_t place) {
    Node& added = join(std::move(child), place);
    if (awake()) {
        // The nodes already in the subtree have all entered before the first settled() is called.
        added.enterTree();
        added.settleTree();
    }
    return added;
}

size_t Node::placeFor(int z) const {
    // Behind those with the same z, so equals are drawn in the order they came: z 0 among 0, 0, 5
    // gives place 2.
    if (down.empty() || down.back()->order <= z) return down.size();
    return size_t(std::upper_bound(down.begin(), down.end(), z, [](int z, auto& other) { return z < other->order; }) -
                  down.begin());
}

Node& Node::join(std::unique_ptr<Node> child, size_t place) {
    Node& added = *child;
    added.up = this;
    added.moved = true;
    // When a tag is used twice, the child that has it already keeps it.
    if (added.tagNumber != -1) extras().byTag.try_emplace(added.tagNumber, &added);
    down.insert(down.begin() + ptrdiff_t(place), std::move(child));
    if (added.placement()) placesChildren = true, placeChild(added);
    childrenChanged(place);
    return added;
}

std::unique_ptr<Node> Node::takeOut() {
    Node* parent = up;
    auto& siblings = parent->down;
    // up must not be null here. The search finds the first child of this z, and the loop goes on
    // to this one among its equals.
    auto place = std::lower_bound(
        siblings.begin(), siblings.end(), order, [](const auto& other, int z) { return other->order < z; });
    while (place->get() != this) ++place;
    auto self = std::move(*place);
    auto next = siblings.erase(place);
    // Before up is cleared, since it looks into the parent's tags.
    dropTag();
    up = nullptr;
    parent->childrenChanged(size_t(next - siblings.begin()));
    return self;
}

void Node::dropTag() {
    if (tagNumber == -1) return;
    auto& byTag = up->extras().byTag;
    auto entry = byTag.find(tagNumber);
    if (entry == byTag.end() || entry->second != this) return;
    byTag.erase(entry);
    // A sibling with the same tag, hidden behind this one until now, takes its place.
    for (auto& other : up->down)
        if (other.get() != this && other->tagNumber == tagNumber) byTag.try_emplace(tagNumber, other.get());
}

std::unique_ptr<Node> Node::detach() {
    if (!up) return nullptr;
    // The node lives on with its new owner: its placement is given up, but neither left() nor
    // endLife() is called here.
    placed.reset();
    return takeOut();
}

void Node::remove() {
    if (!up) return;
    // Into the graveyard first: left() still has to run for this node and those below it, and
    // remove() may have been called from one of its own methods.
    graveyard().push_back(takeOut());
    leaveTree();
}

void Node::removeChildren() {
    while (!down.empty()) down.back()->remove();
}

void Node::enterTree() {
    // The callback may destroy this node or change its children, hence the weak pointer and the
    // index.
    Weak<Node> self(this);
    guarded("entered", [&] { entered(); });
    for (size_t i = 0; self && i < down.size(); ++i) down[i]->enterTree();
}

void Node::settleTree() {
    Weak<Node> self(this);
    guarded("settled", [&] { settled(); });
    for (size_t i = 0; self && i < down.size(); ++i) down[i]->settleTree();
}

void Node::leaveTree() {
    guarded("left", [&] { left(); });
    for (size_t i = 0; i < down.size(); ++i) down[i]->leaveTree();
    endLife();
}

Node* Node::child(int tag) const {
    if (!more) return nullptr;
    auto found = more->byTag.find(tag);
    return found == more->byTag.end() ? nullptr : found->second;
}

Node* Node::search(std::string_view path, bool (*isKind)(Node*)) const {
    auto name = path.substr(0, path.find('/'));
    auto rest = path.substr(std::min(name.size() + 1, path.size()));
    // The first name is looked for at every depth, and the rest anywhere below the node found. A
    // dead end doesn't stop the search: for "list/icon", a list without an icon is passed over for
    // the next one. The kind is checked only for the last name.
    for (auto& child : down) {
        if (child->nodeName == name) {
            Node* found = rest.empty() ? child.get() : child->search(rest, isKind);
            if (found && (!rest.empty() || isKind(found))) return found;
        }
        if (Node* deeper = child->search(path, isKind)) return deeper;
    }
    return nullptr;
}

void Node::reportMissing(std::string_view path) const {
    const Node* from = this;
    while ((!from->more || from->more->source.empty()) && from->up) from = from->up;
    const bool isFromLayout = from->more && !from->more->source.empty();
    log("There is no such node \"{}\" in \"{}\"", path, isFromLayout ? from->more->source : from->nodeName);
}

void Node::setSource(std::string_view layout) { extras().source = layout; }

void Node::setTag(int tag) {
    if (up) dropTag();
    tagNumber = tag;
    if (up && tag != -1) up->extras().byTag.try_emplace(tag, this);
}

void Node::setZ(int z) {
    if (z == order) return;
    Node* parent = up;
    // Out and in again without entered() or left(), as the node doesn't leave the tree for good.
    auto self = parent ? takeOut() : nullptr;
    order = z;
    if (parent) parent->join(std::move(self), parent->placeFor(z));
}

void Node::resized() {
    changed = true;
    // The children come first, as this size is their room; then this node, whose own place may
    // depend on its size; then the parent hears of it.
    if (placesChildren)
        for (auto& child : down)
            if (child->placement()) placeChild(*child);
    if (!up) return;
    if (placement()) up->placeChild(*this);
    up->childrenChanged(0);
}

void Node::setPlacement(const Placement& placement) {
    // at starts as the present position, so the first putAt() lands exactly on the rule's place.
    if (!placed) placed = std::make_unique<Placed>(Placed{{}, place, {}});
    placed->rule = placement;
    if (!up) return;
    up->placesChildren = true;
    up->placeChild(*this);
    up->childrenChanged(0);
}

const Placement* Node::placement() const { return placed && placed->rule ? &*placed->rule : nullptr; }

void Node::fitTo(Size room) {
    if (!placement()) return;
    auto width = placed->rule->across.sizeIn(room.width), height = placed->rule->upright.sizeIn(room.height);
    if (!width && !height) return;
    Size fit{width ? *width : size().width, height ? *height : size().height};
    // Compared with the size given last, not the present one: a size set otherwise holds until the
    // rule gives a new one.
    if (fit == placed->size) return;
    // Noted before setSize(), so that a call coming back from there with the same room ends at the
    // comparison above.
    placed->size = fit;
    setSize(fit);
}

void Node::putAt(Vec2 position) {
    if (!placed) placed = std::make_unique<Placed>(Placed{{}, place, {}});
    if (position == placed->at) return;
    // Only the difference is applied: put at 100, moved on to 110 by an action and now due at 150,
    // the node comes to 160.
    setPosition(place + position - placed->at);
    placed->at = position;
}

void Node::placeIn(Size room) {
    if (!placement()) return;
    fitTo(room);
    // A negative scale mirrors the node, so with a pivot of 0.2 there is 0.8 of it on the lower
    // side.
    auto part = [](float anchor, float scale) { return scale < 0 ? 1 - anchor : anchor; };
    auto [across, upright] = *placement();
    putAt({across.placeIn(room.width, part(pivot.x, stretch.x), [&] { return size().width * std::abs(stretch.x); }),
        upright.placeIn(room.height, part(pivot.y, stretch.y), [&] { return size().height * std::abs(stretch.y); })});
}

void Node::placeChild(Node& child) { child.placeIn(size()); }

const Transform& Node::local() const {
    if (!changed) return localTransform;
    changed = false;  // first, as measuring asks the children for their places
    extent = measured();
    float cosine = 1, sine = 0;
    if (angle != 0) {
        float radians = -angle * std::numbers::pi_v<float> / 180;
        cosine = std::cos(radians), sine = std::sin(radians);
    }
    Transform& t = localTransform;
    t.a = cosine * stretch.x, t.b = sine * stretch.x, t.c = -sine * stretch.y, t.d = cosine * stretch.y;
    // The shift brings the pivot to place: 100 wide with pivot 0.5, scale 2 and no turn gives tx =
    // place.x - 100.
    float x = pivot.x * extent.width, y = pivot.y * extent.height;
    t.tx = place.x - t.a * x - t.c * y, t.ty = place.y - t.b * x - t.d * y;
    changed = false;
    moved = true;
    return t;
}

void Node::placeAll() const {
    if (!up) return;
    // From the root down, since a parent may itself be placed by the one above it.
    up->placeAll();
    if (up->changed) up->local();
}

Transform Node::toRoot() const {
    if (!up) return local();
    Transform above = up->toRoot();  // first: it may place this one
    return above * local();
}
Vec2 Node::toWindow(Vec2 point) const { return toRoot() * point; }
Vec2 Node::toLocal(Vec2 window) const { return toRoot().back(window); }
Rect Node::box() const {
    if (unplaced) placeAll();
    // local() runs before its result's arguments are read, and it is what brings extent up to
    // date.
    return local().box({0, 0, extent.width, extent.height});
}
Rect Node::windowBox() const { return toRoot().box({0, 0, extent.width, extent.height}); }
bool Node::covers(Vec2 window) const { return Rect{0, 0, size().width, size().height}.contains(toLocal(window)); }
bool Node::shownInTree() const { return shown && (!up || up->shownInTree()); }

bool Node::awake() const {
    const Node* root = this;
    while (root->up) root = root->up;
    return root->isStage;
}

void Node::visit(Painter& painter, const Transform& above, bool aboveMoved, Color aboveShade) {
    // Noted even while hidden, so that this node and its children get new pixel transforms once it
    // is shown.
    moved |= aboveMoved;
    if (!shown || shade.a == 0) return;
    if (changed) local();
    if (moved) pixelTransform = above * localTransform;
    Color color = aboveShade == WHITE ? shade : shade == WHITE ? aboveShade : aboveShade * shade;
    if (down.empty()) {
        draw(painter, pixelTransform, color);
        moved = false;
        return;
    }
    if (isClipping) painter.pushClip(pixelTransform.box({0, 0, extent.width, extent.height}));
    // Children outside this range don't hear that the node has moved; ListView::shifted() makes up
    // for that with its rows.
    auto [i, end] = childrenInView();
    // Children with a z below 0 lie under the node's own drawing; down being sorted lets one index
    // serve both loops.
    for (; i < end && down[i]->order < 0; ++i) down[i]->visit(painter, pixelTransform, moved, color);
    draw(painter, pixelTransform, color);
    for (; i < end; ++i) down[i]->visit(painter, pixelTransform, moved, color);
    if (isClipping) painter.popClip();
    moved = false;
}

TouchHandler& Node::onTouch(TouchHandler handler) {
    return *extras().touch.emplace_back(std::make_unique<TouchHandler>(std::move(handler)));
}

const std::vector<std::unique_ptr<TouchHandler>>& Node::touchHandlers() const {
    static const std::vector<std::unique_ptr<TouchHandler>> none;
    return more ? more->touch : none;
}

void Node::stopTouch() {
    if (more) director().forget(std::exchange(more->touch, {}));
}

static std::vector<Weak<Node>>& actingNodes() {
    static auto& nodes = *new std::vector<Weak<Node>>;
    return nodes;
}

int Node::run(Action action) {
    if (!std::exchange(extras().acts, true)) actingNodes().emplace_back(this);
    int id = ++more->lastAction;
    action.step->start(*this);
    more->actions.push_back({id, std::move(action)});
    return id;
}

// An action that stops itself, or its node, is still running: it is only marked, and goes after the step.
void Node::stopAction(int id) {
    if (!more) return;
    for (auto& running : more->actions)
        if (running.id == id) running.id = 0;
}

void Node::stopActions() {
    if (!more) return;
    for (auto& running : more->actions) running.id = 0;
}

void Node::pauseActions(bool pause) { extras().paused = pause; }

Timeline& Node::timeline() {
    auto& timeline = extras().timeline;
    if (!timeline) timeline = std::make_unique<Timeline>(*this, nullptr);
    return *timeline;
}

void Node::setTimeline(std::unique_ptr<Timeline> timeline) { extras().timeline = std::move(timeline); }

void advanceActions(double dt) {
    auto& nodes = actingNodes();
    // Both counts are taken beforehand, so nodes and actions that start during a step wait for the
    // next call.
    for (size_t i = 0, count = nodes.size(); i < count; ++i) {
        Node* node = nodes[i].get();
        if (!node || node->more->paused || !node->awake()) continue;
        auto& actions = node->more->actions;
        for (size_t k = 0, old = actions.size(); k < old && nodes[i]; ++k) {
            if (actions[k].id == 0) continue;
            // The vector may grow during the step, the step itself stays in place.
            Action::Step* step = actions[k].action.step.get();
            // Below 0 means still running. An exception leaves this at 0, so an action that fails
            // is dropped.
            double left = 0;
            guarded("an action", [&] { left = step->advance(*node, dt); });
            if (left >= 0) actions[k].id = 0;
        }
        std::erase_if(actions, [](const auto& running) { return running.id == 0; });
    }
    // Nodes without actions leave the list and have acts cleared, so that run() can enter them
    // again; paused ones that still have actions stay.
    std::erase_if(
        nodes, [](const Weak<Node>& node) { return !node || !(node->more->acts = !node->more->actions.empty()); });
}
