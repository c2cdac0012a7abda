// What cells refer to. TableFile::check() tells which of them lead nowhere.
#pragma once
#include <fmt/core.h>

#include <algorithm>
#include <initializer_list>
#include <string>

namespace refs {
struct Id {
    int id = 0;
    operator int() const { return id; }
};

template <size_t Size>
struct Letters {  // a text between < and >
    char text[Size];
    constexpr Letters(const char (&from)[Size]) { std::copy_n(from, Size, text); }
};

// What is wrong, or nothing.
using Names = std::initializer_list<const char*>;
std::string missingRow(const std::string& key, Names tables);
std::string missingText(int id, int values);
std::string missingPicture(const std::string& part, Names forms);
}  // namespace refs

// The code of a row in one of these tables: Ref<"tempGoods", "tempHeroDetail">. 0 is none.
template <refs::Letters... Tables>
struct Ref : refs::Id {
    std::string fault() const { return id ? refs::missingRow(std::to_string(id), {Tables.text...}) : ""; }
};

// The same for tables whose first column is no number.
template <refs::Letters... Tables>
struct KeyRef : std::string {
    std::string fault() const { return empty() ? "" : refs::missingRow(*this, {Tables.text...}); }
};

struct PrizeKind : std::string {  // "gold", "food", …, or the code of an item
    std::string fault() const;
};

// The id of a text that takes this many values: text(row.target, row.para1, row.para2). 0 is none.
template <int Values>
struct TextForm : refs::Id {
    std::string fault() const { return id ? refs::missingText(id, Values) : ""; }
};
using TextId = TextForm<0>;

// The part of a picture's name that stands in the table: PictureName<"icon/{}.png">. One of the forms must exist.
template <refs::Letters... Forms>
struct PictureName : std::string {
    std::string fault() const { return empty() ? "" : refs::missingPicture(*this, {Forms.text...}); }
};

template <class T>
requires std::is_base_of_v<refs::Id, T>
struct fmt::formatter<T> {
    constexpr auto parse(format_parse_context& context) { return context.begin(); }
    auto format(const refs::Id& id, format_context& context) const { return format_to(context.out(), "{}", id.id); }
};
