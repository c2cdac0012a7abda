/*
 * Walks a node tree, sorts the names of its visible pictures by whether they touch the window, and
 * loads both groups while counting down on the first alone.
 */
#include "engine/preload.h"

#include "engine/image.h"

#include <set>

using Names = std::set<std::string>;

static void collect(const Node& node, Names& inWindow, Names& outside) {
    if (!node.visible() || node.opacity() == 0) return;
    if (auto* image = dynamic_cast<const Image*>(&node); image && image->picture()) {
        Size window = director().window();
        bool isSeen = node.windowBox().touches({0, 0, window.width, window.height});
        (isSeen ? inWindow : outside).insert(image->picture()->name());
    }
    for (auto& child : node.children()) collect(*child, inWindow, outside);
}

void whenLoaded(const Node& node, std::function<void()> then) {
    Names inWindow, outside;
    collect(node, inWindow, outside);
    // One more than the pictures, so the count can't reach 0 before all are asked for; the last
    // line takes it off. Without pictures it goes from 1 to 0 and `then` runs at once.
    auto missing = std::make_shared<size_t>(inWindow.size() + 1);
    auto loaded = [missing, then = std::move(then)](bool) {
        if (--*missing == 0) then();
    };
    for (auto& name : inWindow) loadPicture(name, loaded);
    for (auto& name : outside)
        if (!inWindow.contains(name)) loadPicture(name);
    loaded(true);
}

void replaceWhenLoaded(std::unique_ptr<Scene> scene) {
    if (!scene) return;
    const Node& shown = *scene;
    auto waiting = std::make_shared<std::unique_ptr<Scene>>(std::move(scene));
    whenLoaded(shown, [waiting] { director().replace(std::move(*waiting)); });
}
