// The texts that the player reads, by id, in the language chosen.
#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

const std::string& text(int id);  // one that the language lacks comes in English
bool hasText(int id);
// "{0}" is the first value, "{0:day|days}" a word that goes with it: the first one with 1, else the second.
std::string fillIn(std::string_view form, std::initializer_list<std::string> values);

std::string number_format(int64_t number);                // 9,876,543
std::string decimal_format(double number, int decimals);  // 12.50
std::string returnFormat2(double number);                 // cut to the two decimals at most that it takes: 12.5, 7,000
std::string signedText(int64_t change);                   // +12,500
constexpr int AS_NEEDED = -1;
std::string percentText(double percent, int decimals = AS_NEEDED);  // 12.5%
std::string listText(const std::vector<std::string>& parts);        // wood, iron, silver

inline std::string textOf(const std::string& value) { return value; }
inline std::string textOf(std::string_view value) { return std::string(value); }
inline std::string textOf(const char* value) { return value; }
template <class Number>
std::string textOf(Number value) requires std::is_integral_v<Number> {
    return number_format(int64_t(value));
}

template <class... Values>
std::string text(int id, const Values&... values) {
    return fillIn(text(id), {textOf(values)...});
}

void setLanguage(const std::string& table);  // "temp_en"; reads the file anew
