// What every screen and every popup is made from: the back key, the dim veil, and which taps close what.
#pragma once
#include "engine/director.h"

inline constexpr int POPUP_Z = 9999, TOAST_Z = 10000;

// A child of a screen that the back key may close.
class Popup : public Node {
public:
    struct Style {
        int dim = 100;            // how dark the screen behind it gets, of 255; 0 not at all
        bool closesOnTap = true;  // a tap that no control takes closes it
        bool tellsCity = true;    // closing fires POPUPLAYER_EXIT
    };
    Popup();
    explicit Popup(Style style);

    void close();                                       // the hook, then removal
    void setListenActive(bool active);                  // while off, touches pass through to the screen below
    void setKeyBack(bool closes) { keyBack = closes; }  // a veil that stays when the back key is pressed
    bool isVeil() const { return !keyBack; }
    void bounceIn();
    void closeUnseen();  // from its constructor: it has found nothing to show

    virtual void onExit();              // before it closes by a tap, the back key or close()
    virtual void onBack() { close(); }  // one that must not close on the back key does nothing here

    void draw(Painter& painter, const Transform& toPixels, Color shade) override;

private:
    friend class SceneBase;
    Style style;
    const double openedAt;
    bool listens = true, keyBack = true;
};

class SceneBase : public Scene {
public:
    void back() final;  // closes the topmost popup, else asks the screen
    const Node* front() const override;
    const Node* menu() const override;
    virtual void onKeyBack();  // pops the screen
    void clearAllPanel();      // all popups go, without their hooks
};

inline Weak<Node> openMenu;  // round a building, at a tile, or beside the map

Popup* openPopup(const Node& scene);  // the topmost one that shows, or null

// On the running scene, above what it shows.
Popup& showPopup(std::unique_ptr<Popup> popup, int z = POPUP_Z);
template <class T, class... Args>
T& showPopup(Args&&... args) {
    return static_cast<T&>(showPopup(std::make_unique<T>(std::forward<Args>(args)...)));
}
