// What the home screen is put together from, a file each. `layout` is layout/Scene_Main.csb.
#pragma once
#include "ui/cls.h"

#include <string_view>

class CityView;

namespace cls {
inline DoorTo<Node, CityView*> Tutorial{"Tutorial"};  // lies over the city and its controls, below all popups
}

void addHeader(Node& layout);           // the lord and what he owns
void addFooter(Node& layout);           // the ways to the other screens
void addSideButtons(Node& layout);      // events, offers, skills
void addBadges(Node& layout);           // how many things wait behind the buttons
void addBuilders(Node& layout);         // what the two of them do
void addAlarm(Node& layout);            // of marches that come for the player
void addAllianceButtons(Node& layout);  // to join one, to help its members
void addWeather(Node& layout);
void addTaskTip(Node& layout);      // what the lord should do next
void addPointer(Node& layout);      // to that
void addOverview(Node& layout);     // what the whole city is doing
void addCastleLevel(Node& layout);  // the event of that name
void addNews(Node& layout);         // of the honor cities

void goToWork(int builder);  // 1 or 2: to the site where he is most needed
void hireBuilder();          // the second one
void helpAll();              // members of the alliance who ask for it

void checkSubscriptions();  // with the store

void leaveCity();  // to the world, or to the battle field while the player takes part
