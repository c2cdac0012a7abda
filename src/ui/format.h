// How figures are written.
#pragma once
#include <cstdint>
#include <string>

std::string number_format(int64_t number);  // 9,876,543
std::string returnFormat2(double number);   // cut to two decimals: 12.5, 33.33
std::string formatDays(int64_t seconds);    // 12d 4:0:59, as long waits are written
int64_t get_timezone_offset(int64_t time);  // formatDate writes it as the server's zone has it, UTC+8
std::string lordName(const std::string& alliance, const std::string& name);  // (OAK)Alaric; the short name may be empty
