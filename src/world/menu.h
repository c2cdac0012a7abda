// The ring menu over a tile of the world map: what stands there, and what the player can do with it.
#pragma once
#include "tables/tilemenus.h"
#include "world/worldcamera.h"

struct TileTarget {
    Tile tile;
    std::string key;        // the menu, of config::tileMenus; empty: there is none
    MapObject object = {};  // type 0: nothing stands there
    std::string sound = {};
    bool isEarlier = false;  // the menu is that of an earlier version
};
TileTarget targetAt(const World& world, Tile tile);  // menukinds.cpp
TileTarget emptyKingdomTile(Tile tile);              // or one of the palace or of an honor city

bool isOwnGround();  // the player's kingdom, or the battle field that he takes part in

class TipWorld : public Node {
public:
    TipWorld(const World& world, const TileTarget& target);

    const TileTarget target;
    const bool canOccupy, canBuild;  // the land allows it
    bool isNatural() const;          // its panel has a figure of the object

    void hide();  // folds up and goes
    bool isClosing() const { return closing; }

private:
    void showStock();
    void countDown(int64_t amount, double speed);
    void addButton(const TileButton& row, Vec2 at);

    Node& buttons;
    Node& panel;
    bool closing = false;
};

void pressTileButton(TipWorld& menu, std::string_view button);  // menuactions.cpp

// Opens what a tap asks for; one menu at a time.
class TileMenus : public Node {
public:
    explicit TileMenus(WorldCamera& camera);
    static TileMenus* live();  // of the newest map, or null

    WorldCamera& camera;

    void tap(Tile tile);
    void open(const TileTarget& target);
    void removeTip(bool atOnce = false);
    bool isInView() const;  // who has gone elsewhere has forgotten the menu that he left open

private:
    void redrawn(Tile tile);
    std::string kindAt(Tile tile) const;
    void showWhole(const Node& menu);
    void findHiddenGames(Tile tile);

    Weak<TipWorld> tip;
    std::string kind;  // the menu that its tile had when it opened
    int taps = 0;      // on one tile, since the first of them
    double firstTap = 0;
    bool isAtCat = false;
};

void visitTile(Tile tile);  // closes the screens over the map, or opens the world there
