// What a single area keeps of a player, a lord, an alliance or the realm. The area declares it in its own file and
// changes it in place; in the world's file it stands under its key:
//   static const Part<Siege> siegeOf("siege");
//   ++siegeOf(player).wave;
#pragma once
#include "server/record.h"

#include <any>
#include <map>

namespace server {

struct Player;

class Parts {  // all that areas keep of one owner
public:
    // As the world's file has them.
    Value operator[](std::string_view key) const {  // missing: no area has begun with it
        auto found = all.find(key);
        return found == all.end() ? Value() : found->second.saved();
    }
    void set(std::string_view key, const Value& saved) { all.insert_or_assign(std::string(key), Kept{saved}); }
    operator Value() const {
        std::vector<Value::Member> members;
        for (auto& [key, kept] : all)
            if (Value saved = kept.saved()) members.emplace_back(key, saved);
        return Value::map(members);
    }

private:
    template <class T, class Owner>
    friend class Part;
    struct Kept {
        std::any content;  // a value from the file, until the area asks for it
        Value (*save)(const std::any& content) = nullptr;
        Value saved() const { return save ? save(content) : std::any_cast<const Value&>(content); }
    };
    template <class T>
    T* find(std::string_view key) const {
        auto found = all.find(key);
        if (found == all.end()) return nullptr;
        if (Kept& kept = found->second; !kept.save) kept = keep(read<T>(std::any_cast<const Value&>(kept.content)));
        return &std::any_cast<T&>(found->second.content);
    }
    template <class T>
    T& add(std::string_view key, T begun) const {
        Kept& kept = all.insert_or_assign(std::string(key), keep(std::move(begun))).first->second;
        return std::any_cast<T&>(kept.content);
    }
    template <class T>
    static Kept keep(T content) {
        return {std::move(content), [](const std::any& kept) { return toValue(std::any_cast<const T&>(kept)); }};
    }
    mutable std::map<std::string, Kept, std::less<>> all;
};

inline void fill(Parts& parts, const Value& from) {
    for (auto [key, value] : from.members()) parts.set(key, value);
}

template <class T, class Owner = Player>
class Part {
public:
    using First = T (*)(const Owner& owner, std::string_view key);  // how it begins, if not empty
    explicit constexpr Part(std::string_view key, First first = nullptr) : key(key), first(first) {}

    T& operator()(Owner& owner) const {
        T* kept = partsOf(owner).template find<T>(key);
        return kept ? *kept : partsOf(owner).add(key, first ? first(owner, key) : T{});
    }
    const T& operator()(const Owner& owner) const {
        static const T none{};
        if (T* kept = partsOf(owner).template find<T>(key)) return *kept;
        return first ? partsOf(owner).add(key, first(owner, key)) : none;
    }

    const std::string_view key;

private:
    static const Parts& partsOf(const Owner& owner) {
        if constexpr (std::is_same_v<Owner, Parts>) return owner;
        else return owner.more;
    }
    First first;
};

}  // namespace server
