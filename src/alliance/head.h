// What the alliance's home and its log have on top: the player's own alliance, and what it says to its members.
#pragma once
#include "engine/node.h"
#include "engine/value.h"

void showHead(Node& head);                        // again and again, as the record changes
std::string announcementOf(const Value& record);  // or a welcome
std::string announcementTime(const Value& record);
void breathe(Node& flag);
