/*
 * Puts a common frame around a page, for whole scenes and for layers over the city or the world.
 * Both constructors call addFrame(), which loads the bar, wires its buttons, drops the parts that
 * the ScreenFrame doesn't ask for and adds the page's own layout to the room. They differ in what
 * back and close do.
 */
#include "ui/screen.h"

#include "engine/action.h"
#include "engine/layout.h"
#include "engine/place.h"
#include "model/user.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"

// The page comes up a short way, faster than a finger.
static void slideIn(Node& page) {
    constexpr Vec2 WAY{0, 32};
    // Starts 32 lower and moves up by the same 32, so the page ends exactly where its layout had
    // put it.
    page.setPosition(page.position() - WAY);
    page.setOpacity(120);
    page.run(together(eased(ease::out(2), moveBy(0.14, WAY)), fadeIn(0.14)));
}

static Node& addFrame(Node& to, std::string_view file, const Words& title, const ScreenFrame& frame,
    std::function<void()> back, std::function<void()> closeAll) {
    Node& screen = to.add(Layout::loadLayer("layout/Screen.csb"));
    setTexts(screen, {{"bar/txt_title", title}});
    setTaps(screen, {{"bar/btn_back", std::move(back), "sound53"}, {"bar/btn_close", std::move(closeAll), "sound53"},
                        {"bar/btn_help", [help = frame.help.text] { Alert::showAddHelp(help); }}});
    screen.find("ground").setVisible(!frame.seesThrough);
    // Removed after setTaps(), which still has to find the button by its name.
    if (!frame.closesAll) screen.find("bar/btn_close").remove();
    screen.find("bar/btn_help").setVisible(!frame.help.text.empty());
    if (Node& resources = screen.find("resources"); frame.resources) initResPanel(resources, frame.links);
    else resources.remove();

    Node& layout = screen.find("room").add(Layout::loadScene(file));
    layout.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    slideIn(layout);
    return layout;
}

Screen::Screen(std::string_view file, const Words& title, const ScreenFrame& frame)
    : layout(addFrame(
          *this, file, title, frame, [this] { onKeyBack(); }, [] { director().popToRoot(); })) {
    if (!frame.forMembers) return;
    keep(*this, [] {
        if (!proxy::userProxy.guildId) director().pop();
    });
}

void Screen::setTitle(const Words& title) { setTexts(*this, {{"bar/txt_title", title}}); }

bool isPage(const Scene& scene) {
    return dynamic_cast<const Screen*>(&scene) || std::ranges::any_of(scene.children(), [](auto& child) {
        return dynamic_cast<const ScreenLayer*>(child.get());
    });
}

void closeAllLayers() {
    // First the scenes above the root go, then the panels on the root itself. A root that isn't a
    // SceneBase has no panels to clear.
    director().popToRoot();
    if (auto* root = dynamic_cast<SceneBase*>(director().rootScene())) root->clearAllPanel();
}

ScreenLayer::ScreenLayer(std::string_view file, const Words& title, const ScreenFrame& frame)
    : Popup({.dim = 0, .closesOnTap = false}),
      layout(addFrame(
          *this, file, title, frame, [this] { onBack(); }, closeAllLayers)) {}

void ScreenLayer::setTitle(const Words& title) { setTexts(*this, {{"bar/txt_title", title}}); }
