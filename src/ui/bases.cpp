/*
 * Popups are children of a scene, and what is topmost is found by searching those children from
 * the end. A tap or close() goes through onExit() before removal, whereas clearAllPanel() removes
 * directly. The back key goes to the topmost popup with keyBack set, and to the scene's own
 * onKeyBack() if there is none.
 */
#include "ui/bases.h"

#include "engine/action.h"
#include "engine/notice.h"
#include "engine/painter.h"
#include "engine/timer.h"
#include "model/notices.h"

Popup::Popup() : Popup(Style{}) {}

Popup::Popup(Style style) : style(style), openedAt(runTime()) {
    setSize(director().window());
    // The press is claimed even if closesOnTap is off, so such a popup still shields the screen
    // below.
    onTouch({.pressed = [this](const Touch&) { return listens; },
        .released =
            [this](const Touch& touch) {
                constexpr float SLACK = 8;
                constexpr double UNSEEN = 0.5;  // a tap until then was meant for what lay there before
                // A finger that strayed 9 units, or a tap 0.3 seconds after opening, closes
                // nothing.
                const bool isMeant = touch.farthest <= SLACK && runTime() - openedAt >= UNSEEN;
                if (listens && this->style.closesOnTap && isMeant) close();
            },
        .wheel = [this](Vec2, float) { return listens; }});  // a list at its end moves no map behind it
}

void Popup::close() {
    // onExit() can be overridden and fires a notice, and either may already have destroyed this
    // popup, so the weak pointer is checked before remove().
    Weak<Popup> self(this);
    onExit();
    if (self) remove();
}

void Popup::closeUnseen() {
    // A constructor can't remove its own node, so it hides now and closes from a timer, with
    // onExit() still run.
    setVisible(false);
    after(this, 0, [this] { close(); });
}

void Popup::setListenActive(bool active) { listens = active; }

void Popup::bounceIn() {
    setAnchor({0.5f, 0.5f});
    setPosition(size().width / 2, size().height / 2);
    run(sequence(scaleTo(0.2, 1.1f), scaleTo(0.1, 0.9f), scaleTo(0.1, 1)));
}

void Popup::onExit() {
    if (style.tellsCity) fire(notice::POPUPLAYER_EXIT);
}

void Popup::draw(Painter& painter, const Transform& toPixels, Color shade) {
    painter.fill(toPixels, {0, 0, size().width, size().height}, Color{0, 0, 0, uint8_t(style.dim)} * shade);
}

static Popup* topPopup(const Node& scene, bool (*counts)(const Popup&)) {
    auto& children = scene.children();
    for (size_t i = children.size(); i > 0; --i)
        if (auto* popup = dynamic_cast<Popup*>(children[i - 1].get()); popup && counts(*popup)) return popup;
    return nullptr;
}

Popup* openPopup(const Node& scene) {
    return topPopup(scene, [](const Popup& popup) { return popup.visible(); });
}

const Node* SceneBase::front() const {
    const Node* popup = topPopup(*this, [](const Popup& popup) { return popup.visible() && !popup.isVeil(); });
    return popup ? popup : this;
}

const Node* SceneBase::menu() const {
    return front() == this && openMenu && openMenu->awake() ? openMenu.get() : nullptr;
}

void SceneBase::back() {
    if (Popup* popup = topPopup(*this, [](const Popup& popup) { return popup.keyBack; })) popup->onBack();
    else onKeyBack();
}

void SceneBase::onKeyBack() { director().pop(); }

void SceneBase::clearAllPanel() {
    while (Popup* popup = topPopup(*this, [](const Popup& popup) { return popup.keyBack; })) popup->remove();
}

Popup& showPopup(std::unique_ptr<Popup> popup, int z) {
    // Without a running scene the popup goes onto the director's overlay.
    Node& ground = director().running() ? *director().running() : director().overlay();
    return static_cast<Popup&>(ground.add(std::move(popup), z));
}
