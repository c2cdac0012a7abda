/*
 * Turns the touches of a node into a tap. `begin` takes one finger and shows the press, `follow`
 * and `end` judge whether that finger still counts, and `release` puts the look back before the
 * tap or the cancelling is reported. The node's touch handler owns the Press, while its callbacks
 * hold a bare pointer to it.
 */
#include "engine/press.h"

#include "engine/sound.h"

static Vec2 tappedAt;
Vec2 lastTap() { return tappedAt; }

struct Press {
    Node& node;
    PressOptions options;
    std::function<void()> tapped;

    // -1 while no finger is down; touches with another id are ignored by all but `begin`.
    int finger = -1;
    bool dark = false;
    Vec2 scale;  // the node's own
    Color tint;

    bool begin(const Touch& touch) {
        if (!node.covers(touch.at) || (options.clip && !options.clip->contains(touch.at))) return false;
        if (options.within && !options.within->covers(touch.at)) return false;
        if (finger != -1) return true;  // a second finger does nothing
        finger = touch.id;
        scale = node.scale();
        node.setScale(scale.x * options.scale, scale.y * options.scale);
        darken(true);
        if (auto f = options.pressed) f();
        return true;
    }

    void follow(const Touch& touch) {
        if (touch.id != finger) return;
        Vec2 way = touch.at - touch.start;
        // Cancelling sets the finger to -1, so the rest of this touch does nothing, even if it
        // comes back.
        if ((options.upright ? std::abs(way.y) : way.length()) > options.slack) cancel(touch);
        else darken(isOn(touch));
    }

    void end(const Touch& touch) {
        if (touch.id != finger) return;
        if (!isOn(touch)) return cancel(touch);
        release();
        tappedAt = node.toWindow({node.size().width / 2, node.size().height / 2});
        Audio::playEffect(options.sound);
        // Called through a copy, since the callback may call press() on this node again and
        // replace `tapped` while it runs.
        if (auto f = tapped) f();
    }

    void cancel(const Touch& touch) {
        if (touch.id != finger) return;
        release();
        if (auto f = options.cancelled) f();
    }

private:
    bool isOn(const Touch& touch) const { return node.shownInTree() && (options.upright || node.covers(touch.at)); }

    void darken(bool on) {
        // Repeated moves stop here; otherwise the second one would save the darkened tint as the
        // node's own.
        if (on == dark || (on && !options.darkens)) return;
        dark = on;
        if (on) tint = node.tint();
        node.setTint(on ? tint * PRESSED_TINT : tint);
    }

    void release() {
        finger = -1;
        darken(false);
        node.setScale(scale.x, scale.y);
    }
};

void press(Node& node, PressOptions options, std::function<void()> tapped) {
    for (auto& handler : node.touchHandlers())
        if (handler->press) {
            // The finger, scale and tint stay as they are, so a press that is under way can still
            // end properly.
            handler->swallows = options.swallows;
            handler->press->options = std::move(options);
            handler->press->tapped = std::move(tapped);
            return;
        }
    bool swallows = options.swallows;
    auto made = std::make_shared<Press>(Press{node, std::move(options), std::move(tapped)});
    Press* press = made.get();
    node.onTouch({.pressed = [press](const Touch& touch) { return press->begin(touch); },
        .moved = [press](const Touch& touch) { press->follow(touch); },
        .released = [press](const Touch& touch) { press->end(touch); },
        .cancelled = [press](const Touch& touch) { press->cancel(touch); },
        .swallows = swallows,
        .press = std::move(made)});
}
