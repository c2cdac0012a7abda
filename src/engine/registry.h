// What files of the code add to a common list while the process starts, each entry once: a second one would hide the
// first, or never be heard. So it ends the process, which tells what it was.
#pragma once
#include <fmt/ranges.h>

#include <map>
#include <stdexcept>

template <class Key, class T>
class Registry {
public:
    explicit Registry(const char* kind) : kind(kind) {}

    void add(const Key& key, T entry) {
        if (!all.emplace(key, std::move(entry)).second)
            throw std::logic_error(fmt::format("The {} {} is registered twice", kind, key));
    }
    const T* find(const Key& key) const {
        auto found = all.find(key);
        return found == all.end() ? nullptr : &found->second;
    }

private:
    const char* kind;
    std::map<Key, T> all;
};
