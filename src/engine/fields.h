// Records: structs whose fields can be named, so that replies and tables fill them.
#pragma once
#include "engine/value.h"

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Lists the fields of a struct by their names in replies and tables: FIELDS(code, level, endTime)
#define FIELDS(...)                      \
    template <class F>                   \
    decltype(auto) fields(F&& f) {       \
        return f(__VA_ARGS__);           \
    }                                    \
    template <class F>                   \
    decltype(auto) fields(F&& f) const { \
        return f(__VA_ARGS__);           \
    }                                    \
    static constexpr auto fieldNames() { return splitNames<countNames(#__VA_ARGS__)>(#__VA_ARGS__); }

// One more than the commas: "code, level, endTime" has two, so 3. FIELDS uses the result as the
// array size for splitNames.
constexpr size_t countNames(std::string_view list) {
    size_t count = 1;
    for (char c : list) count += c == ',';
    return count;
}

template <size_t Count>
constexpr std::array<std::string_view, Count> splitNames(std::string_view list) {
    // The names are views into the list given, which FIELDS makes a string literal, so they stay
    // valid.
    std::array<std::string_view, Count> names;
    for (auto& name : names) {
        // find gives npos when nothing is left; the minimum with the size keeps remove_prefix
        // within the view.
        list.remove_prefix(std::min(list.find_first_not_of(" \n\t"), list.size()));
        size_t end = std::min(list.find(','), list.size());
        name = list.substr(0, end);
        while (!name.empty() && (name.back() == ' ' || name.back() == '\n')) name.remove_suffix(1);
        list.remove_prefix(std::min(end + 1, list.size()));
    }
    return names;
}

template <class T>
concept Record = requires {
    std::remove_cvref_t<T>::fieldNames();
};

// f(name, field) for each field
template <Record T, class F>
void eachField(T&& record, F f) {
    static constexpr auto names = std::remove_cvref_t<T>::fieldNames();
    // The comma fold runs from left to right, so `i` counts along with the fields and each gets
    // its own name.
    record.fields([&, i = size_t{0}](auto&... field) mutable { (f(names[i++], field), ...); });
}

// Declared ahead because the overloads call each other: a vector may hold records whose fields are
// vectors again.
template <Record T>
void fill(T& record, const Value& from);
template <class T>
T read(const Value& from);

inline void fill(int& field, const Value& from) {
    constexpr int64_t MOST = 1'000'000'000;  // two of them still make an int
    const int64_t number = from.num();
    // A number out of range becomes 0 and isn't clamped: 1'000'000'001 gives 0.
    field = std::abs(number) <= MOST ? int(number) : 0;
}
inline void fill(int64_t& field, const Value& from) { field = from.num(); }
inline void fill(double& field, const Value& from) {
    const double number = from.real();
    // NaN fails the comparison too and becomes 0.
    field = std::abs(number) <= 1e15 ? number : 0;
}
inline void fill(bool& field, const Value& from) { field = from.flag(); }
inline void fill(std::string& field, const Value& from) {
    if (from.kind() == Value::Kind::Text) field = from.view();
    else field = from.text();
}
inline void fill(Value& field, const Value& from) { field = from; }
template <class T>
void fill(std::vector<T>& field, const Value& from) {
    // Filling again replaces the old elements instead of adding to them.
    field.clear();
    field.reserve(from.size());
    for (Value each : from) fill(field.emplace_back(), each);
}

// Maps by code, as std::map<int, T>.
template <class T>
concept Mapping = requires {
    typename T::mapped_type;
};
template <Mapping T>
void fill(T& field, const Value& from) {
    field.clear();
    // Keys that read as the same key share one entry, which the later value fills over.
    for (auto [key, value] : from.members()) fill(field[read<typename T::key_type>(key)], value);
}

// Keys that the value lacks stay as they were.
template <Record T>
void fill(T& record, const Value& from) {
    size_t hint = 0;
    eachField(record, [&](std::string_view name, auto& field) {
        if (Value value = from.find(name, hint)) fill(field, value);
    });
}

template <class T>
T read(const Value& from) {
    // The braces zero plain numbers, so a field whose key is lacking has its default instead of
    // garbage.
    T read{};
    fill(read, from);
    return read;
}
