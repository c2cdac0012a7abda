// The chapters have numbers from 1; the server tells them by their names, which are texts.
#pragma once
#include <algorithm>
#include <array>
#include <string>

inline constexpr std::array CHAPTER_NAMES{108957, 108958, 109231, 109232, 109233, 109234};

// Those that aren't known pass for the first.
inline int chapterNamed(int name) {
    auto found = std::find(CHAPTER_NAMES.begin(), CHAPTER_NAMES.end(), name);
    return found == CHAPTER_NAMES.end() ? 1 : int(found - CHAPTER_NAMES.begin()) + 1;
}
inline int nameOfChapter(int number) {
    return CHAPTER_NAMES[number >= 1 && number <= int(CHAPTER_NAMES.size()) ? size_t(number) - 1 : 0];
}
inline std::string pictureOfChapter(int number) { return "ui/pic_chapter" + std::to_string(number) + ".jpg"; }
