// What cells refer to. TableFile::check() tells which of them lead nowhere.
#pragma once
#include <algorithm>
#include <initializer_list>
#include <string>

#include <fmt/core.h>

struct Id {
    int id = 0;
    operator int() const { return id; }
};

template <class T>
    requires std::is_base_of_v<Id, T>
struct fmt::formatter<T> : fmt::formatter<int> {};

template <size_t Size>
struct Words {  // a text between < and >
    char text[Size];
    constexpr Words(const char (&from)[Size]) { std::copy_n(from, Size, text); }
};

using WordList = std::initializer_list<const char*>;
std::string rowFault(const std::string& key, WordList tables);
std::string textFault(int id, int values);
std::string pictureFault(const std::string& part, WordList forms);

// The code of a row in one of these tables: Ref<"tempGoods", "tempHeroDetail">. 0 is none.
template <Words... Tables>
struct Ref : Id {
    std::string fault() const { return id ? rowFault(std::to_string(id), {Tables.text...}) : ""; }
};

// The same for tables whose first column is no number.
template <Words... Tables>
struct KeyRef : std::string {
    std::string fault() const { return empty() ? "" : rowFault(*this, {Tables.text...}); }
};

struct PrizeKind : std::string {  // "gold", "food", …, or the code of an item
    std::string fault() const;
};

// The id of a text that takes this many values: text(row.target, row.para1, row.para2). 0 is none.
template <int Values>
struct TextForm : Id {
    std::string fault() const { return textFault(id, Values); }
};
using TextId = TextForm<0>;

// The part of a picture's name that stands in the table: PictureName<"icon/{}.png">. One of the forms must exist.
template <Words... Forms>
struct PictureName : std::string {
    std::string fault() const { return pictureFault(*this, {Forms.text...}); }
};
