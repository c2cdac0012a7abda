// What stands in a layout: the kinds of nodes, each with the attributes that it understands.
#pragma once
#include "engine/node.h"

#include <functional>
#include <map>
#include <memory>
#include <string_view>

struct Kind {
    using Setting = std::function<void(Node&)>;
    // Reads the text of an attribute once; the setting is then made on every node. Null, or what it should have been.
    using Attribute = std::function<const char*(std::string_view text, Setting& made)>;

    const Kind* base = nullptr;  // has the attributes of that one too
    std::map<std::string_view, Attribute> attributes;
    std::unique_ptr<Node> (*make)() = nullptr;
    Node& (*inside)(Node&) = nullptr;  // who gets the children, if not the node itself
    bool isList = false;               // places them in its own way
    bool fills = false;                // the parent, where it is given no size
    bool flows = false;                // is as large as what it holds

    const Attribute* find(std::string_view name) const;
    std::vector<std::string_view> attributeNames() const;
};

const std::map<std::string_view, Kind>& kinds();
