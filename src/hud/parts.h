// What it is put together from, a file each.
#pragma once
#include "hud/hud.h"
#include "ui/door.h"

void addHeader(Node& layout);           // the lord and what he owns
void addFooter(Node& layout);           // the ways to the other screens
void addSideButtons(Node& layout);      // events, offers, skills
void addBadges(Node& layout);           // how many things wait behind the buttons
void addAlarm(Node& layout);            // of marches that come for the player
void addAllianceButtons(Node& layout);  // to join one, to help its members
void addNews(Node& layout);             // of the honor cities
