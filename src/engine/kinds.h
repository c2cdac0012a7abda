// What stands in a layout: the kinds of nodes, each with the attributes that it understands.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string_view>

#include "engine/node.h"

struct Kind {
    using Setting = std::function<void(Node&)>;
    // Reads the text of an attribute once; the setting is then made on every node. Null, or what it should have been.
    using Attribute = std::function<const char*(std::string_view text, Setting& made)>;

    const Kind* base = nullptr;  // has the attributes of that one too
    std::unique_ptr<Node> (*make)() = nullptr;
    bool fills = false;                  // the parent, where it is given no size
    bool flows = false;                  // as large as what it holds: grows away from the side that it is placed by
    Node& (*inside)(Node&) = nullptr;    // who gets the children, if not the node itself
    bool isList = false;                 // and places them in its own way
    std::map<std::string_view, Attribute> attributes = {};

    const Attribute* find(std::string_view name) const;
    std::vector<std::string_view> attributeNames() const;
};

const std::map<std::string_view, Kind>& kinds();
