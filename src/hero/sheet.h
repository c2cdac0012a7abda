// What the screens of single heroes share: the ring of their portraits, their attributes and skills.
#pragma once
#include "model/hero.h"

class Carousel;
class Node;

// In "cards" of the layout, with the arrows beside it. The one whom the hero list has chosen comes first.
Carousel& addPortraits(const Node& layout, const std::vector<int>& codes);

void shareHero(int code);  // outside the game

void showAttributes(const Node& layout, const Hero& hero);
