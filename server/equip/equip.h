// The lord's equipment, its crystals, and the materials for it.
#pragma once
#include "server/player.h"

namespace server {

struct Lord;

Equip& gainEquip(Player& player, int code, int quality);  // quality 0 to 5
Equip& equipOf(Player& player, const Value& id);          // refuses when there is none
int64_t newEquipId(Player& player);
Value wornChange(const Player& player);  // what changes with the pieces that he wears: buffs and power

void addEquipment(const Player& player, Buffs& buffs);  // of what he wears
int64_t equipPower(const Player& player);

Value wornBy(const Player& player, const Lord& lord);  // who may be the player

void findSoulStones(Player& player, int64_t load);  // among what he gathers
void makeMaterials(Player& player);                 // those that are done by now leave the workshop's queue
void outfit(Player& player);                        // a lord in the middle of the game

// What the login tells of today.
int washes(const Player& player);
bool hasSetGift(const Player& player);

}  // namespace server
