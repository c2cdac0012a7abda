// Packages that a screen recommends.
#pragma once
#include "engine/node.h"
#include "tables/offers.h"

using Packages = std::vector<const PackageRow*>;
Packages packagesOf(int type);  // by code

// One a page, by turns; a tap opens it. Fills the node, or leaves it empty when there are none.
void showPackages(Node& in, const Packages& packages);
