/*
 * Turns layout files into trees of nodes in two steps. First Compiler makes each tag an Element,
 * with its attributes already read and its style or included layout copied in; then build() makes
 * nodes from the elements, as often as asked. Compiled files and styles stay on one shelf until
 * Layout::forgetFiles empties it. Compiling and looking up files call each other, because an
 * include may need another file first.
 */
#include "engine/layout.h"

#include "engine/director.h"
#include "engine/files.h"
#include "engine/kinds.h"
#include "engine/markup.h"
#include "engine/timeline.h"

#include <filesystem>
#include <unordered_map>

namespace {

// A tag made ready to build nodes from. Includes and styles are elements too: others start from a copy.
struct Element {
    const Kind* kind = nullptr;
    std::string name;
    // Held apart from the settings, because it is worked out against the room that the parent
    // offers.
    Placement placement;
    std::optional<Vec2> anchor;
    // In the order in which they are made. The pointer tells which attribute it is, so that a tag
    // can replace what it took from a style.
    std::vector<std::pair<const Kind::Attribute*, Kind::Setting>> settings;
    // Shared and const: a copy of an included layout uses the same children, so they mustn't
    // change once compiled.
    std::vector<std::shared_ptr<const Element>> children;
    Clips clips;
};
using ElementPtr = std::shared_ptr<const Element>;

struct File {
    ElementPtr root;  // null when it can't be read, and while it is being read
    // The keys are views into the names of the elements, which the pointers beside them keep
    // alive.
    std::unordered_map<std::string_view, ElementPtr> parts;
};

const File& fileOf(std::string_view name);

class Compiler {
public:
    explicit Compiler(File& file) : file(file) {}
    ElementPtr compile(const Tag& tag);

private:
    bool begin(const Tag& tag, Element& element) const;
    void setAttribute(const Tag& tag, std::string_view name, std::string_view value, Element& element) const;

    File& file;
};

using Styles = std::map<std::pair<const Kind*, std::string>, ElementPtr>;

// Every file is read once.
struct Shelf {
    // Compiling adds files while references to others are in use; this map keeps those valid as it
    // grows.
    std::unordered_map<std::string, File> files;
    Styles styles;
    bool hasStyles = false;
};

Shelf& shelf() {
    static auto& only = *new Shelf;
    return only;
}

// The one without a name is what every element of its kind starts from.
const Styles& styles() {
    Styles& all = shelf().styles;
    // The flag is set before reading, because compiling a style asks for the styles again. That
    // inner call gets those gathered so far, so a style can start only from one above it.
    if (std::exchange(shelf().hasStyles, true) || files::find("layout/styles.xml").empty()) return all;
    auto tags = readTags("layout/styles.xml");
    // Needed only while compiling; the styles themselves live on through their shared pointers.
    File file;
    for (auto& tag : tags ? tags->children : std::vector<Tag>()) {
        Color color;
        if (tag.kind != "Color") {
            // A tag that can't be compiled is left out, and a later style of the same kind and
            // name replaces the earlier one.
            if (auto style = Compiler(file).compile(tag)) all[{style->kind, style->name}] = style;
        } else if (const char* form = read(tag["value"], color)) {
            fault(tag, "value=\"{}\" should be {}", tag["value"], form);
        } else {
            nameColor(std::string(tag["name"]), color);
        }
    }
    return all;
}

// What the element is before its own attributes: a bare node, a style, or another layout.
bool Compiler::begin(const Tag& tag, Element& element) const {
    if (tag.kind == "Include") {
        // A layout that includes itself, even by way of another, finds its own entry here with the
        // root still null, so the circle ends in a fault and not in endless recursion.
        auto& root = fileOf(tag["layout"]).root;
        if (root) element = *root;
        if (!root) fault(tag, "layout=\"{}\" can't be read, or includes this one", tag["layout"]);
        return root != nullptr;
    }
    auto kind = kinds().find(tag.kind);
    if (kind == kinds().end()) {
        // These three are handled outside the table of kinds, but belong among the guesses.
        std::vector<std::string_view> names{"Include", "Clip", "Models"};
        for (auto& [name, known] : kinds()) names.push_back(name);
        fault(tag, "there is no element {}{}", tag.kind, guess(tag.kind, names));
        return false;
    }
    std::string name(tag["style"]);
    // The nameless style is optional, so only a missing style that was named is a fault.
    if (auto style = styles().find({&kind->second, name}); style != styles().end()) element = *style->second;
    else if (!name.empty()) fault(tag, "{} has no style \"{}\" in styles.xml", tag.kind, name);
    element.kind = &kind->second;
    return true;
}

void Compiler::setAttribute(const Tag& tag, std::string_view name, std::string_view value, Element& element) const {
    auto& [across, upright] = element.placement;
    // emplace() starts from a fresh Length and so drops what came from a style or an include.
    // Upright is counted from below, which makes "top" the end.
    Length* length = name == "left"     ? &across.fromStart.emplace()
                     : name == "right"  ? &across.fromEnd.emplace()
                     : name == "bottom" ? &upright.fromStart.emplace()
                     : name == "top"    ? &upright.fromEnd.emplace()
                     : name == "x"      ? &across.shift
                     : name == "y"      ? &upright.shift
                                        : nullptr;
    auto readSize = [](std::string_view text, Span& span) {
        span.fills = text == "rest";
        // "rest" clears a size set earlier, and a size clears an earlier "rest".
        span.size = span.fills ? std::nullopt : std::optional(Length());
        return span.fills ? nullptr : read(text, *span.size);
    };
    const char* form = nullptr;
    Kind::Setting made;
    if (length) {
        form = read(value, *length);
    } else if (name == "width") {
        form = readSize(value, across);
    } else if (name == "height") {
        form = readSize(value, upright);
    } else if (name == "size") {
        // "580 90" has its gap at 3: "580" is the width, "90" the height. With one word the height
        // gets an empty text.
        size_t gap = std::min(value.find(' '), value.size());
        if (readSize(value.substr(0, gap), across) || readSize(value.substr(std::min(gap + 1, value.size())), upright))
            form = "width and height as 580 90 or 100% 50%-20";
    } else if (name == "anchor") {
        form = read(value, element.anchor.emplace());
    } else if (auto* attribute = element.kind->find(name)) {
        form = (*attribute)(value, made);
        // Removes the value from a style or an include before adding the new one at the end. If
        // the new text is wrong, nothing takes its place and the node keeps its own default.
        std::erase_if(element.settings, [&](auto& other) { return other.first == attribute; });
        if (!form) element.settings.emplace_back(attribute, std::move(made));
    } else {
        auto names = element.kind->attributeNames();
        names.insert(names.end(),
            {"name", "style", "left", "right", "top", "bottom", "x", "y", "width", "height", "size", "anchor"});
        fault(tag, "{} has no {}{}", tag.kind, name, guess(name, names));
    }
    if (form) fault(tag, "{}=\"{}\" should be {}", name, value, form);
}

// Each step of the path may lie at any depth below the one before: "a/b" is found where b is a
// grandchild of a, and a itself is deep in the tree.
bool hasNode(const Element& element, std::string_view path) {
    auto name = path.substr(0, path.find('/'));
    auto rest = path.substr(std::min(name.size() + 1, path.size()));
    return std::any_of(element.children.begin(), element.children.end(), [&](auto& child) {
        return (child->name == name && (rest.empty() || hasNode(*child, rest))) || hasNode(*child, path);
    });
}

ElementPtr Compiler::compile(const Tag& tag) {
    auto element = std::make_shared<Element>();
    // The tag is left out together with all that it holds.
    if (!begin(tag, *element)) return nullptr;
    for (auto& [name, value] : tag.attributes)
        if (name != "name" && name != "style" && name != "layout") setAttribute(tag, name, value, *element);
    // Set after begin(), which may have copied a name from a style or an include.
    element->name = tag["name"];
    // The first element with a name keeps it. It is entered before its children, so a parent wins
    // over a child of the same name. The key points into the name, which therefore mustn't change
    // any more.
    if (!element->name.empty()) file.parts.try_emplace(element->name, element);

    for (auto& child : tag.children) {
        // Models are compiled only to be found by name through loadPart; they don't become
        // children.
        if (child.kind == "Models")
            for (auto& model : child.children) compile(model);
        else if (child.kind != "Clip")
            if (auto made = compile(child)) element->children.push_back(std::move(made));
    }
    // Has to follow the children, as the paths of the clips are checked against them. Without
    // clips of its own, the element keeps those that it was copied with.
    if (auto clips = readClips(tag.children, [&](auto path) { return hasNode(*element, path); }))
        element->clips = clips;

    auto& [across, upright] = element->placement;
    // The room of 0 doesn't matter here: the question is only whether there is a size at all. A
    // Text with only a width of 300 gets the height 0, which lets it follow its lines; a kind that
    // fills takes the whole of its parent on a missing side.
    const bool hasWidth = across.sizeIn(0).has_value(), hasHeight = upright.sizeIn(0).has_value();
    if (element->kind->fills) {
        if (!hasWidth) across.size = Length{0, 1};
        if (!hasHeight) upright.size = Length{0, 1};
    } else if (element->kind->flows && hasWidth != hasHeight) {
        (hasWidth ? upright : across).size.emplace();  // this side goes with what the node holds
    }
    return element;
}

const File& fileOf(std::string_view name) {
    // "shop", "shop.xml" and "layout/shop" all lead to the entry "layout/shop".
    std::string path = std::filesystem::path(name).replace_extension();
    if (path.find('/') == path.npos) path = "layout/" + path;
    // Entered before it is read, so that an include in a circle finds it. A file that can't be
    // read stays as an empty entry and isn't tried again until the files are forgotten.
    auto [entry, isNew] = shelf().files.try_emplace(path);
    File& file = entry->second;  // stays where it is
    if (!isNew) return file;
    if (auto tag = readTags(path + ".xml")) file.root = Compiler(file).compile(*tag);
    return file;
}

// What changes its size by itself grows away from the side that it is placed by.
Vec2 growthOf(const Placement& placement) {
    // A node placed by its left side gets 0 and grows to the right, one placed by its right side
    // gets 1, and one placed by neither grows both ways from 0.5. With both given, the start wins.
    auto from = [](const Span& span) { return span.fromStart ? 0.f : span.fromEnd ? 1.f : 0.5f; };
    return {from(placement.across), from(placement.upright)};
}

std::unique_ptr<Node> build(const Element& element, const Placement& placement, Size room) {
    const Kind& kind = *element.kind;
    auto node = kind.make();
    node->setName(element.name);
    if (element.anchor) node->setAnchor(*element.anchor);
    // The size comes first: a picture that is given one needn't be read for its own.
    auto width = placement.across.sizeIn(room.width), height = placement.upright.sizeIn(room.height);
    // A side without a size is fixed at what the node has now, before its settings are made.
    if (width || height) node->setSize({width ? *width : node->size().width, height ? *height : node->size().height});
    for (auto& [attribute, set] : element.settings) set(*node);

    Node& inside = kind.inside ? kind.inside(*node) : *node;
    for (auto& child : element.children) {
        // The size of a node that flows comes from its children, so they can't take a share of it
        // and get no room. Children of a list measure by the view, not by its content.
        Size space = kind.flows ? Size() : kind.isList ? node->size() : inside.size();
        auto made = build(*child, child->placement, space);
        if (!kind.isList) made->setPlacement(child->placement);
        if (child->kind->flows && !child->anchor) made->setAnchor(growthOf(child->placement));
        // Read before the move: as an argument of the same call, it might be evaluated when the
        // pointer is already empty.
        int z = made->z();
        inside.add(std::move(made), z);
    }
    // Comes last, so that the timeline is given a node with all its children.
    if (element.clips) node->setTimeline(std::make_unique<Timeline>(*node, element.clips));
    return node;
}

std::unique_ptr<Node> buildFrom(std::string_view file, const Element* element, const Placement& placement) {
    // Without an element there is still a bare node, so callers needn't test for null.
    auto node = element ? build(*element, placement, director().window()) : std::make_unique<Node>();
    node->setSource(file);
    return node;
}

std::unique_ptr<Node> loadSized(std::string_view file) {
    // Takes the place of the root's own placement: all of the window on both sides, whatever the
    // file says.
    Placement whole{{.size = Length{0, 1}}, {.size = Length{0, 1}}};
    auto node = buildFrom(file, fileOf(file).root.get(), whole);
    node->setAnchor({0, 0});
    return node;
}

}  // namespace

std::unique_ptr<Node> Layout::loadScene(std::string_view file) {
    log("loader form enter:{} !!!", file);
    return loadSized(file);
}

std::unique_ptr<Node> Layout::loadLayer(std::string_view file) { return loadSized(file); }

std::unique_ptr<Node> Layout::loadNode(std::string_view file) {
    auto* root = fileOf(file).root.get();
    // Unlike a scene or a layer, the root keeps its own size, with shares of it taken from the
    // window.
    return buildFrom(file, root, root ? root->placement : Placement());
}

// The styles and their flag go too, so styles.xml is read again at the next need. No reference to
// a File or an Element may be held across this call.
void Layout::forgetFiles() { shelf() = {}; }

std::unique_ptr<Node> Layout::loadPart(std::string_view file, std::string_view name) {
    auto& parts = fileOf(file).parts;
    auto part = parts.find(name);
    // The part is sized against the window, not against the parent that it has in its file.
    if (part != parts.end()) return buildFrom(file, part->second.get(), part->second->placement);
    log("There is no part \"{}\" in {}", name, file);
    return std::make_unique<Node>();
}
