#pragma once

struct MapObject;
class World;

void addBorder(World& world, const MapObject& fortress);  // of the land that it commands
