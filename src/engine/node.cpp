#include "engine/node.h"

#include <numbers>

#include "engine/action.h"
#include "engine/director.h"
#include "engine/log.h"
#include "engine/painter.h"

struct Node::Extras {
    struct Running {
        int id;
        Action action;
    };
    std::unordered_map<int, Node*> byTag;
    std::vector<std::unique_ptr<TouchHandler>> touch;
    std::vector<Running> actions;
    int lastAction = 0;
    bool paused = false;
};

static std::vector<std::unique_ptr<Node>>& graveyard() {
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
    Node& added = *child;
    added.order = z;
    if (tag != -1) added.tagNumber = tag;
    insert(std::move(child));
    if (awake()) {
        added.enterTree();
        added.settleTree();
    }
    return added;
}

void Node::insert(std::unique_ptr<Node> child) {
    child->up = this;
    child->moved = true;
    if (child->tagNumber != -1) extras().byTag.try_emplace(child->tagNumber, child.get());
    auto place = down.end();
    if (!down.empty() && down.back()->order > child->order)
        place = std::upper_bound(down.begin(), down.end(), child->order,
                                 [](int z, const auto& other) { return z < other->order; });
    down.insert(place, std::move(child));
}

std::unique_ptr<Node> Node::takeOut() {
    auto& siblings = up->down;
    auto place = std::lower_bound(siblings.begin(), siblings.end(), order,
                                  [](const auto& other, int z) { return other->order < z; });
    while (place->get() != this) ++place;
    auto self = std::move(*place);
    siblings.erase(place);
    if (tagNumber != -1) {
        auto& byTag = up->extras().byTag;
        if (auto entry = byTag.find(tagNumber); entry != byTag.end() && entry->second == this) {
            byTag.erase(entry);
            for (auto& other : siblings)
                if (other->tagNumber == tagNumber) byTag.try_emplace(tagNumber, other.get());
        }
    }
    up = nullptr;
    return self;
}

std::unique_ptr<Node> Node::detach() { return up ? takeOut() : nullptr; }

void Node::remove() {
    if (!up) return;
    graveyard().push_back(takeOut());
    leaveTree();
}

void Node::removeChildren() {
    while (!down.empty()) down.back()->remove();
}

void Node::enterTree() {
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
    while (from->nodeName.empty() && from->up) from = from->up;
    log("There is no such node \"{}\" in \"{}\"", path, from->nodeName);
}

void Node::setTag(int tag) {
    if (!up) {
        tagNumber = tag;
        return;
    }
    Node* parent = up;
    auto self = takeOut();
    tagNumber = tag;
    parent->insert(std::move(self));
}

void Node::setZ(int z) {
    if (z == order) return;
    Node* parent = up;
    auto self = parent ? takeOut() : nullptr;
    order = z;
    if (parent) parent->insert(std::move(self));
}

const Transform& Node::local() const {
    if (!changed) return localTransform;
    float cosine = 1, sine = 0;
    if (angle != 0) {
        float radians = -angle * std::numbers::pi_v<float> / 180;
        cosine = std::cos(radians), sine = std::sin(radians);
    }
    Transform& t = localTransform;
    t.a = cosine * stretch.x, t.b = sine * stretch.x, t.c = -sine * stretch.y, t.d = cosine * stretch.y;
    float x = pivot.x * extent.width, y = pivot.y * extent.height;
    t.tx = place.x - t.a * x - t.c * y, t.ty = place.y - t.b * x - t.d * y;
    changed = false;
    moved = true;
    return t;
}

Transform Node::toRoot() const { return up ? up->toRoot() * local() : local(); }
Vec2 Node::toWindow(Vec2 point) const { return toRoot() * point; }
Vec2 Node::toLocal(Vec2 window) const { return toRoot().back(window); }
Rect Node::box() const { return local().box({0, 0, extent.width, extent.height}); }
Rect Node::windowBox() const { return toRoot().box({0, 0, extent.width, extent.height}); }
bool Node::covers(Vec2 window) const { return Rect{0, 0, extent.width, extent.height}.contains(toLocal(window)); }
bool Node::shownInTree() const { return shown && (!up || up->shownInTree()); }

bool Node::awake() const {
    const Node* root = this;
    while (root->up) root = root->up;
    return root->isStage;
}

void Node::visit(Painter& painter, const Transform& above, bool aboveMoved, Color aboveShade) {
    if (changed) local();
    moved |= aboveMoved;
    if (!shown || shade.a == 0) return;
    if (moved) pixelTransform = above * localTransform;
    Color color = aboveShade == WHITE ? shade : shade == WHITE ? aboveShade : aboveShade * shade;
    if (down.empty()) {
        draw(painter, pixelTransform, color);
        moved = false;
        return;
    }
    if (isClipping) painter.pushClip(pixelTransform.box({0, 0, extent.width, extent.height}));
    size_t i = 0;
    for (; i < down.size() && down[i]->order < 0; ++i) down[i]->visit(painter, pixelTransform, moved, color);
    draw(painter, pixelTransform, color);
    for (; i < down.size(); ++i) down[i]->visit(painter, pixelTransform, moved, color);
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
    auto& actions = extras().actions;
    if (actions.empty()) actingNodes().emplace_back(this);
    int id = ++more->lastAction;
    action.step->start(*this);
    actions.push_back({id, std::move(action)});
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

void advanceActions(double dt) {
    auto& nodes = actingNodes();
    for (size_t i = 0, count = nodes.size(); i < count; ++i) {
        Node* node = nodes[i].get();
        if (!node || node->more->paused || !node->awake()) continue;
        auto& actions = node->more->actions;
        for (size_t k = 0, old = actions.size(); k < old && nodes[i]; ++k) {
            if (actions[k].id == 0) continue;
            // The vector may grow during the step, the step itself stays in place.
            Action::Step* step = actions[k].action.step.get();
            double left = 0;
            guarded("an action", [&] { left = step->advance(*node, dt); });
            if (left >= 0) actions[k].id = 0;
        }
        std::erase_if(actions, [](const auto& running) { return running.id == 0; });
    }
    std::erase_if(nodes, [](const Weak<Node>& node) { return !node || node->more->actions.empty(); });
}
