// What a map has of its own; all else is the same in the kingdom and on the battle field.
#pragma once
#include "model/global.h"
#include "world/worldmap.h"

struct TileTarget;
class World;

struct MapKind {
    RootView view;
    const char* land;                      // its tiles, a file of res/world
    const char* picture;                   // all of it at a glance
    void (*addPlaces)(World& world);       // what always stands there
    void (*askForPlaces)();                // how they are, each time the player comes
    TileTarget (*emptyTile)(Tile tile);    // what a tap finds where nothing else stands
    void (*changeControls)(Node& layout);  // those of all maps are in controls.cpp
};

extern const MapKind KINGDOM;  // sceneworld.cpp
