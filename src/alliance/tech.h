// What the screens of the alliance's technology share.
#pragma once
#include "model/alliance.h"

class Node;

// The stars of a level, full as far as the members have come; the one that they are working on blinks.
void showStars(Node& row, const AllianceScienceRow& science, const Technology& state);
void showTechnology(const AllianceScienceRow& science);  // to donate, or what it brings
