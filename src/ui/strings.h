// Texts counted and cut by letters; measureText, cutText and wrapText of engine/label.h do it by their width.
#pragma once
#include <string>
#include <string_view>

size_t utfstrlen(std::string_view text);
// From the first to the last letter, both counted from 1, or from the end: -1 is the last.
std::string utf8sub(std::string_view text, int first, int last = -1);
