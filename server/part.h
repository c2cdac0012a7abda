// What a single area keeps of a player, a lord, an alliance or the realm. The area declares it in its own file and
// changes it in place; in the world's file it stands under its key:
//   static const Part<Siege> siegeOf("siege");
//   ++siegeOf(player).wave;
#pragma once
#include "server/record.h"

#include <any>
#include <map>
#include <memory>

namespace server {

struct Player;

class Parts {  // all that areas keep of one owner
public:
    // As the world's file has them.
    Value operator[](std::string_view key) const {  // missing: no area has begun with it
        if (!all) return {};
        auto found = all->find(key);
        return found == all->end() ? Value() : found->second.saved();
    }
    void set(std::string_view key, const Value& saved) { own().insert_or_assign(std::string(key), Kept{saved}); }
    operator Value() const {
        std::vector<Value::Member> members;
        if (all)
            for (auto& [key, kept] : *all)
                if (Value saved = kept.saved()) members.emplace_back(key, saved);
        return Value::map(members);
    }

private:
    template <class T, class Owner>
    friend class Part;
    struct Kept {
        template <class T>
        explicit Kept(T content, Value (*save)(const std::any&) = nullptr)
            : content(std::make_shared<std::any>(std::move(content))), save(save) {}
        Value saved() const { return save ? save(*content) : std::any_cast<const Value&>(*content); }

        std::shared_ptr<std::any> content;  // a value from the file, until the area asks for it
        Value (*save)(const std::any& content);
    };
    using Map = std::map<std::string, Kept, std::less<>>;

    template <class T>
    static Value save(const std::any& content) {
        return toValue(std::any_cast<const T&>(content));
    }
    Map& own() const {
        if (!all) all = std::make_shared<Map>();
        else if (all.use_count() > 1) all = std::make_shared<Map>(*all);
        return *all;
    }
    template <class T>
    T* find(std::string_view key, bool toChange) const {
        if (!all) return nullptr;
        Map& map = toChange ? own() : *all;
        auto found = map.find(key);
        if (found == map.end()) return nullptr;
        Kept& kept = found->second;
        if (!kept.save) kept = Kept(read<T>(std::any_cast<const Value&>(*kept.content)), save<T>);
        else if (toChange && kept.content.use_count() > 1) kept.content = std::make_shared<std::any>(*kept.content);
        return &std::any_cast<T&>(*kept.content);
    }
    template <class T>
    T& add(std::string_view key, T begun) const {
        Kept& kept = own().insert_or_assign(std::string(key), Kept(std::move(begun), save<T>)).first->second;
        return std::any_cast<T&>(*kept.content);
    }

    // Copies share it until one of them is changed: each request keeps one, for the case that it is refused.
    mutable std::shared_ptr<Map> all;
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
        T* kept = partsOf(owner).template find<T>(key, true);
        return kept ? *kept : partsOf(owner).add(key, first ? first(owner, key) : T{});
    }
    const T& operator()(const Owner& owner) const {
        static const T none{};
        if (T* kept = partsOf(owner).template find<T>(key, false)) return *kept;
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
