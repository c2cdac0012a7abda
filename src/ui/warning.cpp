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

// Where the banned word ends that begins there; 0 if none does.
static size_t endOfWord(const std::vector<std::string>& letters, size_t at) {
    static const auto words = [] {
        std::unordered_set<std::string> words;
        for (auto& row : config::StaticData_warning)
            if (!row.word.empty()) words.insert(row.word);
        return words;
    }();
    static const size_t longest =
        std::max_element(words.begin(), words.end(), [](auto& a, auto& b) { return a.size() < b.size(); })->size();
    std::string word;
    for (; at < letters.size() && word.size() < longest; ++at) {
        if (letters[at] != " ") word += letters[at];
        if (words.contains(word)) return at + 1;
    }
    return 0;
}

template <class Clean, class Banned>
static void walk(std::string_view text, Clean clean, Banned banned) {
    const auto letters = lettersOf(text);
    for (size_t at = 0; at < letters.size();) {
        const size_t end = endOfWord(letters, at);
        if (!end) clean(letters[at++]);
        for (; at < end; ++at) banned(letters[at]);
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
