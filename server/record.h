// Records as values, the way back from fill(): for the file in which the world is kept.
#pragma once
#include "engine/fields.h"

#include <fmt/core.h>

#include <deque>

namespace server {

template <class T>
Value toValue(const T& from) {
    if constexpr (Record<T>) {
        std::vector<Value::Member> members;
        eachField(from, [&](std::string_view name, auto& field) { members.emplace_back(name, toValue(field)); });
        return Value::map(members);
    } else if constexpr (Mapping<T>) {
        std::deque<std::string> keys;
        std::vector<Value::Member> members;
        for (auto& [key, value] : from) members.emplace_back(keys.emplace_back(fmt::format("{}", key)), toValue(value));
        return Value::map(members);
    } else if constexpr (requires { typename T::value_type; } && !std::is_same_v<T, std::string>) {
        std::vector<Value> items;
        for (auto& each : from) items.push_back(toValue(each));
        return Value::list(items);
    } else {
        return from;
    }
}

}  // namespace server
