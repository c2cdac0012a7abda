// Missions, wherever they are shown: what they say, the way to where one is done, and their reward.
#pragma once
#include "engine/node.h"
#include "model/missions.h"

std::string titleOf(const TaskRow& mission);
void showIcon(const Node& in, const TaskRow& mission);  // in its pictures "img_icon" and "img_icon2"
std::string progressOf(const Mission& mission);         // 3/5
float percentOf(const Mission& mission);

// Sends for its reward. The state takes it first, then GET_REWARD lets the open screen show it. One that asks to visit
// a page opens that instead.
void claimMission(const Mission& mission, std::function<void()> finished = {});
bool asksForVisit(const Mission& mission);

void goToMission(int code);  // to where it is done
