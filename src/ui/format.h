// How figures, times and places are written, everywhere in the same way.
#pragma once
#include "tables/text.h"  // numbers, shares and lists

std::string shareText(int64_t held, int64_t of);                // 350/2,400
std::string clockText(int64_t seconds);                         // 00:59:59, from a day on 2d 01:59:48
std::string placeText(int64_t x, int64_t y);                    // X:581 Y:450
std::string levelText(int64_t level);                           // Lv.12
std::string levelText(const std::string& name, int64_t level);  // Castle Lv.12
int64_t get_timezone_offset(int64_t time);  // formatDate writes it as the server's zone has it, UTC+8
std::string lordName(const std::string& alliance, const std::string& name);  // (OAK)Alaric; the short name may be empty
