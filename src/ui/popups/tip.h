// Texts that explain: bubbles, the speech of a counsellor, boxes that a screen keeps up to date.
#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "ui/bases.h"

#include <optional>

namespace Tip {
using Do = std::function<void()>;

// A bubble with its middle at `at` (of the screen if not given). A tap or the back key closes it and runs onClose;
// remove() doesn't.
Popup& showNode(const std::string& text, Do onClose = {}, std::optional<Vec2> at = {}, Node* parent = nullptr);
// Spoken at the foot of the screen, `typed` letter by letter.
Popup& show(const std::string& text, Do onClose = {}, Node* parent = nullptr, bool typed = false);
}  // namespace Tip

// Placed by its middle and as high as its text. With an arrow it is no wider than it needs to be.
class Tooltip : public Image {
public:
    enum Arrow { None, Below, Left, Right };  // at the edge that it points from
    explicit Tooltip(const std::string& text = {}, float width = 300, Arrow arrow = None);
    void updateTip(const std::string& text);

private:
    Text& label;
    const float width;
    const Arrow arrow;
};
