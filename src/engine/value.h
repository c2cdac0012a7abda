// One JSON value: what replies and pushes bring and what requests carry.
#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Copies share their content, which never changes. Reading never fails: what is missing or misshapen gives the
// fallback, and numbers and numeric texts stand for each other. A list may stand for a map with the keys "1", "2", …
class Value {
public:
    enum class Kind : uint8_t { Missing, Flag, Whole, Real, Text, List, Map };
    using Member = std::pair<std::string_view, Value>;

    Value() = default;
    Value(bool flag);
    Value(int number) : Value(int64_t{number}) {}
    Value(int64_t number);
    Value(double number);
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(std::string_view text);
    Value(std::initializer_list<Member> members) : Value(map(std::vector<Member>(members))) {}
    static Value map(const std::vector<Member>& members);
    static Value list(const std::vector<Value>& items);
    // Missing when it is no JSON. A list with more records than `longest` is cut, as is one that packs as many in a
    // row.
    static Value parse(std::string_view json, size_t longest = 1 << 20);

    Value(const Value& other) : item(other.item), owner(other.owner) { keep(); }
    Value(Value&& other) noexcept : item(other.item), owner(std::exchange(other.owner, nullptr)) { other.item = {}; }
    Value& operator=(Value other) noexcept {
        std::swap(item, other.item);
        std::swap(owner, other.owner);
        return *this;
    }
    ~Value() { drop(); }

    explicit operator bool() const { return item.kind != Kind::Missing; }
    Kind kind() const { return item.kind; }
    bool isList() const { return item.kind == Kind::List; }
    bool isMap() const { return item.kind == Kind::Map; }

    int64_t num(int64_t fallback = 0) const;  // a number beyond 2^53 is misshapen: nothing sums up to an overflow
    double real(double fallback = 0) const;
    bool flag(bool fallback = false) const;
    std::string text(std::string_view fallback = {}) const;
    std::string_view view() const;  // of a text; empty for anything else
    std::string json() const;

    size_t size() const { return isList() || isMap() ? item.size : 0; }
    Value operator[](std::string_view key) const;
    Value operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    Value operator[](int64_t index) const;  // place in a list, or a key of a map that is a number
    Value operator[](int index) const { return (*this)[int64_t{index}]; }
    Value operator[](size_t index) const { return (*this)[int64_t(index)]; }
    Value find(std::string_view key, size_t& hint) const;  // fast when keys are asked in their order
    Value with(std::string_view key, Value value) const;   // a copy of this map with one member set

    // for (Value item : list), for (auto [key, value] : map.members())
    template <class Element>
    class Iterator;
    template <class Element>
    struct Range;
    Iterator<Value> begin() const;
    Iterator<Value> end() const;
    Range<Member> members() const;

private:
    struct Pair;
    struct Item {
        union {
            int64_t whole = 0;
            double real;
            const char* chars;
            const Item* items;
            const Pair* pairs;
        };
        uint32_t size = 0;
        Kind kind = Kind::Missing;
    };
    struct Pair {
        std::string_view key;
        Item value;
    };
    class Arena;
    class Reader;
    Value(const Item& item, Arena* owner) : item(item), owner(owner) { keep(); }
    void keep() const;
    void drop() const;
    Value at(size_t place) const;
    Member memberAt(size_t place) const;
    static void write(const Item& item, std::string& out);

    Item item;
    Arena* owner = nullptr;
};

template <class Element>
class Value::Iterator {
public:
    Iterator(const Value* of, size_t place) : of(of), place(place) {}
    Element operator*() const {
        if constexpr (std::is_same_v<Element, Member>) return of->memberAt(place);
        else return of->at(place);
    }
    Iterator& operator++() {
        ++place;
        return *this;
    }
    bool operator!=(const Iterator& other) const { return place != other.place; }

private:
    const Value* of;
    size_t place;
};

template <class Element>
struct Value::Range {
    Value of;
    Iterator<Element> begin() const { return {&of, 0}; }
    Iterator<Element> end() const { return {&of, of.size()}; }
};

inline Value::Iterator<Value> Value::begin() const { return {this, 0}; }
inline Value::Iterator<Value> Value::end() const { return {this, size()}; }
inline Value::Range<Value::Member> Value::members() const { return {*this}; }

int64_t toNumber(std::string_view text, int64_t fallback = 0);
double toReal(std::string_view text, double fallback = 0);
std::string repairUtf8(std::string_view bytes);  // invalid sequences become U+FFFD
