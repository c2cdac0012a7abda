/*
 * Finds banned words letter by letter, then masks or collects them. walk splits the text, asks
 * endOfWord at each place and hands the letters to one of two callbacks, which are all that the
 * public functions differ in.
 */
#include "ui/warning.h"

#include "engine/value.h"
#include "tables/goods.h"

#include <unordered_set>
#include <utf8.h>

static std::vector<std::string> lettersOf(std::string_view text) {
    const std::string whole = repairUtf8(text);
    std::vector<std::string> letters;
    for (auto at = whole.begin(); at != whole.end();) {
        auto start = at;
        utf8::unchecked::next(at);
        letters.emplace_back(start, at);
    }
    return letters;
}

namespace {
// For a word "abc", whole gets "abc" and beginnings gets "", "a" and "ab". The empty beginning
// keeps a search alive while it has met nothing but spaces.
struct Words {
    std::unordered_set<std::string> whole, beginnings;
    Words() {
        for (auto& row : config::StaticData_warning) {
            std::string word;
            for (auto& letter : lettersOf(row.word)) {
                beginnings.insert(word);
                word += letter;
            }
            if (!word.empty()) whole.insert(word);
        }
    }
};
}  // namespace

// Where the banned word ends that begins there; 0 if none does, OPEN if the text ends before it.
static constexpr size_t OPEN = std::string::npos;
static size_t endOfWord(const std::vector<std::string>& letters, size_t at) {
    // Built at the first search and kept, since splitting the whole table for each text would be
    // slow.
    static const Words words;
    std::string word;
    for (; at < letters.size(); ++at) {
        if (letters[at] != " ") word += letters[at];
        // Asked before the beginnings, so the shortest word wins: with "ab" and "abc" both banned,
        // "abcd" is masked as "**cd".
        if (words.whole.contains(word)) return at + 1;
        if (!words.beginnings.contains(word)) return 0;
    }
    return OPEN;
}

template <class Clean, class Banned>
static void walk(std::string_view text, Clean clean, Banned banned) {
    const auto letters = lettersOf(text);
    for (size_t at = 0; at < letters.size();) {
        const size_t end = endOfWord(letters, at);
        if (end == OPEN)  // what is left is let through
            while (at < letters.size()) clean(letters[at++]);
        else if (end == 0) clean(letters[at++]);
        else
            while (at < end) banned(letters[at++]);
    }
}

std::string warningStrGsub(std::string_view text) {
    std::string masked;
    walk(
        text, [&](auto& letter) { masked += letter; }, [&](auto&) { masked += '*'; });
    return masked;
}

std::string warningStrGsubIS(std::string_view text) {
    std::string found;
    walk(
        text, [](auto&) {}, [&](auto& letter) { found += letter; });
    return found;
}
