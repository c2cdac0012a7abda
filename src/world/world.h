// The map of the world with all that stands and moves on it. objects.cpp draws what the server tells of, places.cpp the
// palace and the honor cities, which never move.
#pragma once
#include "model/world.h"
#include "world/mapkind.h"

#include <deque>
#include <functional>

class World : public Node {
public:
    // Round the map there is room for a whole window, so that its corners can be brought into the middle.
    World(const MapKind& kind, Size window, bool playMigrate = false);

    const MapKind& kind;

    WorldMap& map;

    // Layers, the lowest first. What stands on a tile goes by its key.
    Node& groundContainer;     // trodden earth
    Node& territoryContainer;  // borders round the fortresses
    Node& objectContainer;
    Node& labelContainer;  // names and levels
    Node& trackContainer;  // ways of marches and who walks on them
    Node& menuContainer;

    Vec2 tileToWorld(Vec2 tile) const { return map.position() + map.middleOf(tile); }
    Vec2 toTile(Vec2 point) const { return map.tileAt(point - map.position()); }

    Tile touchedTile(Vec2 at) const;  // in the window

    Node* getObject(int x, int y) const { return objectContainer.child(tileKey(x, y)); }
    std::function<void(Tile)> onRedrawn;   // an open menu there has to tell something else, or to go
    std::function<void(Tile)> onMigrated;  // the server has moved the player's city

private:
    Node& addLayer();
    void updateObjects(const std::vector<int>& gone, const std::vector<int>& come);
    void addObject(const MapObject& object, bool arrives = false);
    void removeObject(int key);
    void fadeIn(int key);
    void eachNode(int key, const std::function<void(Node&)>& f);  // of that object
    void refreshObject(const MapObject& object);
    void drawSome();
    void recolour();

    std::deque<int> objectQueue;  // to be drawn in the next frames
    bool playMigrate;             // the player's own city has moved and will be seen to arrive
    int64_t alliance;             // of the player, whose friends the names and borders tell
};

enum class Relation { Own, Friend, Other };  // of the player to an owner
Relation relationTo(const std::string& uid);
Color colorOf(Relation relation);  // of names

// objects.cpp: the ground under something whose middle is there; the object with its label
Node& addGround(World& world, Vec2 at, float width, int key = -1);
void drawObject(World& world, const MapObject& object, bool arrives);
void showArrival(World& world, Node& city);  // it takes three seconds

// places.cpp
void addPalace(World& world);
void addHonorCities(World& world);
std::unique_ptr<Node> trebuchet(const World& world, const MapObject& object);
void refreshTrebuchet(const World& world, const MapObject& object);
