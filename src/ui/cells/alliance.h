// An alliance as everyone sees it.
#pragma once
#include "engine/node.h"
#include "engine/value.h"

std::string bannerPicture(int64_t flag);                // 1 to 15
std::string allianceName(const Value& record);          // (OAK)Oakshield
const std::string& allianceLanguage(int64_t language);  // a text's number, or -1 for any

// Fills what a layout has of "img_flag", "txt_name", "txt_leader", "txt_power", "txt_members" and "txt_language".
void showAlliance(const Node& in, const Value& record);
