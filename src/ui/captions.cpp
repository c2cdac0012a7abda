/*
 * Finds the smallest size captions need, among same-named texts at any depth or among item names
 * tried one by one in a scratch cell.
 */
#include "ui/captions.h"

#include "engine/label.h"
#include "ui/cells/items.h"

static void collect(const Node& in, std::string_view name, std::vector<Text*>& captions) {
    for (auto& child : in.children()) {
        // The cast is unchecked, so whatever bears this name must be a Text.
        if (child->name() == name) captions.push_back(static_cast<Text*>(child.get()));
        collect(*child, name, captions);
    }
}

void evenOut(const Node& in, std::string_view name) {
    std::vector<Text*> captions;
    collect(in, name, captions);
    evenOut(captions);
}

float nameSize(const Items& items) {
    ItemCell cell({}, true);
    const auto& name = cell.find<Text>("txt_name");
    float size = name.style().size;
    for (auto& item : items) {
        cell.show(item);
        size = std::min(size, name.fittedSize());
    }
    // Fitted sizes of 20 and 13 give 16.
    constexpr float READABLE = 16;  // a name that is longer still gets smaller by itself
    return std::max(size, READABLE);
}
