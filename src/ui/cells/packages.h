// Packages of goods that are sold for real money: on a strip, on whole pages, in the popup behind cls::LayerPackage.
#pragma once
#include "tables/offers.h"
#include "ui/cells/items.h"

using Packages = std::vector<const PackageRow*>;
Packages packagesOf(int type);                   // by code
Packages packagesFrom(int code, int count = 5);  // of these successive codes; a kind has five

Items itemsOf(const Gifts& gifts);
Items contentOf(const PackageRow& row);  // with the alternative that the player has chosen
bool isAwaited(const PackageRow& row);   // sold once, and on its way
void buyPackage(const PackageRow& row, std::function<void()> bought = {});

// One a page, by turns; a tap opens it. Fills the node, or leaves it empty when there are none.
void showPackages(Node& in, const Packages& packages, const std::function<void()>& bought = {});

// All that a package holds and is worth, the choice between its alternatives, and the button that buys it. As large as
// its place.
struct PackagePage {
    bool isForSale = true;
    std::function<void()> bought = {};
};
std::unique_ptr<Node> packagePage(const PackageRow& row, const PackagePage& options = {});

// Kinds of packages on a strip, and the levels of the chosen one on pages.
class PackageShelf : public Node {
public:
    PackageShelf(class ListView& strip, Node& pages, std::vector<Packages> kinds);
    void choose(int kind);  // from 0; it is as the player has left it

private:
    ListView& strip;
    Node& pages;
    std::vector<Packages> kinds;
    std::vector<Node*> heads, shelves;  // shelves: null until looked at
    int chosen = -1;
};
