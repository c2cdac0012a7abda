// Screens and their parts from files: "layout/Upgrade.csb" is res/layout/Upgrade.xml, told in docs/layouts.md.
#pragma once
#include "engine/node.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Layout {
// A file that is missing or broken gives an empty node, and the log says what is wrong where.
std::unique_ptr<Node> loadScene(std::string_view file);  // as large as the window
std::unique_ptr<Node> loadLayer(std::string_view file);  // the same, for popups and the like
std::unique_ptr<Node> loadNode(std::string_view file);   // in its own size

// One element of a file with all that is in it, as often as needed: the rows of a list.
std::unique_ptr<Node> loadPart(std::string_view file, std::string_view name);

void forgetFiles();  // they have changed: they are read anew

// Who knows the texts that layouts name by their numbers: text="@102104".
void onText(std::function<std::string(int id)> f);
}  // namespace Layout
