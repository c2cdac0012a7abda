/*
 * Counts and cuts text by code points. Both functions run repairUtf8 first, because the unchecked
 * steps of utf8 don't notice malformed bytes or the end of the text.
 */
#include "ui/strings.h"

#include "engine/value.h"

#include <utf8.h>

size_t utfstrlen(std::string_view text) {
    std::string whole = repairUtf8(text);
    return size_t(utf8::unchecked::distance(whole.begin(), whole.end()));
}

std::string utf8sub(std::string_view text, int first, int last) {
    std::string whole = repairUtf8(text);
    int count = int(utf8::unchecked::distance(whole.begin(), whole.end()));
    // Of 5 letters, -1 becomes 5 and -2 becomes 4.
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
