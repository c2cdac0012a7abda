#include "ui/strings.h"

#include "engine/label.h"
#include "engine/value.h"
#include "ui/language.h"

#include <utf8.h>

size_t utfstrlen(std::string_view text) {
    std::string whole = repairUtf8(text);
    return size_t(utf8::unchecked::distance(whole.begin(), whole.end()));
}

std::string utf8sub(std::string_view text, int first, int last) {
    std::string whole = repairUtf8(text);
    int count = int(utf8::unchecked::distance(whole.begin(), whole.end()));
    if (first < 0) first += count + 1;
    if (last < 0) last += count + 1;
    first = std::max(first, 1);
    last = std::min(last, count);
    if (last < first) return {};
    auto start = whole.begin();
    utf8::unchecked::advance(start, first - 1);
    auto end = start;
    utf8::unchecked::advance(end, last - first + 1);
    return {start, end};
}

std::string wordWrapByLength(std::string_view text, float width, float fontSize) {
    if (measureText(text, {.size = fontSize}).width <= width) return std::string(text);
    std::string_view language = chosenLanguage().language_code;
    if (language == "de") return utf8sub(text, 1, int(760 / fontSize)) + "...";
    if (language == "ru") return utf8sub(text, 1, int(380 / fontSize)) + "...";
    return std::string(text) + "...";
}
