// Layout files as they are read: tags with their attributes, and the values that these hold.
#pragma once
#include "engine/log.h"
#include "engine/place.h"

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

struct Tag {
    std::string kind;
    std::vector<std::pair<std::string, std::string>> attributes;
    std::vector<Tag> children;
    std::string place;  // file and line

    std::string_view operator[](std::string_view name) const;  // empty when it isn't there
};

// A tag with repeat="5" or "3-8" comes that often, "{n}" in it and below it standing for the number.
std::optional<Tag> readTags(std::string_view file);

template <class... Args>
void fault(const Tag& tag, fmt::format_string<Args...> form, Args&&... args) {
    logLine(tag.place + ": " + fmt::format(form, std::forward<Args>(args)...));
}
// What to write in place of an unknown word: " (Text?)" if one is near, else nothing.
std::string guess(std::string_view wrong, const std::vector<std::string_view>& known);

// A text as it is, or "@102104" for the one with that number.
struct Phrase {
    std::string written;
    std::string text() const;
};

// Each returns null, or what it would have understood.
const char* read(std::string_view text, float& value);
const char* read(std::string_view text, int& value);
const char* read(std::string_view text, bool& value);
const char* read(std::string_view text, std::string& value);
const char* read(std::string_view text, Phrase& value);
const char* read(std::string_view text, Color& value);
const char* read(std::string_view text, Vec2& value);  // one number stands for both
const char* read(std::string_view text, Size& value);
const char* read(std::string_view text, Length& value);

void nameColor(const std::string& name, Color color);

// Enumerations are written by their words, in the order of their values.
template <class E>
constexpr const char* WORDS = nullptr;

int wordIndex(std::string_view word, std::string_view words);

template <class E>
requires std::is_enum_v<E>
const char* read(std::string_view text, E& value) {
    int index = wordIndex(text, WORDS<E>);
    if (index < 0) return WORDS<E>;
    value = E(index);
    return nullptr;
}
