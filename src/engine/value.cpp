/*
 * Holds JSON-like values as small tagged items whose texts, lists and maps lie in a
 * reference-counted arena. Parsing and the builders fill a new arena; reading a child gives an
 * item pointing into the same arena, so nothing is copied but the whole arena stays alive with it.
 * Changing a map means building another that shares the old contents. The count is a plain int, so
 * values that share an arena mustn't be copied or dropped on several threads at once.
 */
#include "engine/value.h"

#include <fmt/format.h>

#include <array>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>
#include <memory>
#include <simdjson.h>
#include <utf8.h>

// The memory behind the texts, lists and maps of one value, freed with the last copy.
class Value::Arena {
public:
    explicit Arena(size_t expected) : next(new char[expected]), left(expected) { blocks.emplace_back(next); }

    // Gives raw memory: callers construct in place, and no destructor runs when the blocks are
    // freed, so only types that need none belong here.
    template <class T>
    T* make(size_t count) {
        // Rounds up to a multiple of 8, so the next piece starts aligned: 13 bytes take 16.
        size_t bytes = (count * sizeof(T) + 7) & ~size_t{7};
        // The rest of the old block is given up. Old blocks don't move, so earlier pointers stay
        // valid.
        if (bytes > left) {
            left = std::max(bytes, size_t{4096});
            next = new char[left];
            blocks.emplace_back(next);
        }
        T* place = reinterpret_cast<T*>(next);
        next += bytes;
        left -= bytes;
        return place;
    }
    std::string_view copy(std::string_view text) {
        char* chars = make<char>(text.size());
        std::memcpy(chars, text.data(), text.size());
        return {chars, text.size()};
    }
    // What another value holds is shared; but a record that is changed again and again mustn't keep all that it has
    // ever been, so in the end it is copied.
    Item hold(const Value& value) {
        constexpr int LONGEST = 32;
        const Item& item = value.item;
        // Flags, numbers and missing values lie in the item itself and need no arena kept.
        const bool isPlain = item.kind != Kind::Text && item.kind != Kind::List && item.kind != Kind::Map;
        if (!value.owner || isPlain) return item;
        // A record changed over and over would have each arena keep the one before. At a chain of
        // 32 the contents are copied over instead, and the old arenas can go.
        if (value.owner->chain == LONGEST) return copy(item);
        // Comparing with the last one kept is enough for neighbours from the same record: twenty
        // members of one map add a single entry.
        if (kept.empty() || kept.back().owner != value.owner) kept.push_back(value);
        chain = std::max(chain, value.owner->chain + 1);
        return item;
    }

    // Starts at 0, so whoever makes an arena must count itself in.
    int users = 0;

private:
    // Copies deeply, with nested texts, lists and maps too, so the result depends on no other
    // arena.
    Item copy(Item item) {
        if (item.kind == Kind::Text) {
            item.chars = copy(std::string_view(item.chars, item.size)).data();
        } else if (item.kind == Kind::List) {
            Item* items = make<Item>(item.size);
            for (size_t i = 0; i < item.size; ++i) new (&items[i]) Item(copy(item.items[i]));
            item.items = items;
        } else if (item.kind == Kind::Map) {
            Pair* pairs = make<Pair>(item.size);
            for (size_t i = 0; i < item.size; ++i)
                new (&pairs[i]) Pair{copy(item.pairs[i].key), copy(item.pairs[i].value)};
            item.pairs = pairs;
        }
        return item;
    }

    std::vector<std::unique_ptr<char[]>> blocks;
    std::vector<Value> kept;
    int chain = 0;  // of values that keep each other
    char* next;
    size_t left;
};

void Value::keep() const {
    if (owner) ++owner->users;
}

// Deleting an arena also destroys the values it keeps, which can free further arenas; the limit in
// hold bounds how deep that goes.
void Value::drop() const {
    if (owner && --owner->users == 0) delete owner;
}

Value::Value(bool flag) {
    item.whole = flag;
    item.kind = Kind::Flag;
}

Value::Value(int64_t number) {
    item.whole = number;
    item.kind = Kind::Whole;
}

Value::Value(double number) {
    item.real = number;
    item.kind = Kind::Real;
}

// The 8 spare bytes leave room for rounding up, so the text fits the first block.
Value::Value(std::string_view text) : owner(new Arena(text.size() + 8)) {
    keep();
    item.chars = owner->copy(text).data();
    item.size = text.size();
    item.kind = Kind::Text;
}

Value Value::map(const std::vector<Member>& members) {
    // Guesses 16 bytes a key; longer keys just spill into another block.
    auto* arena = new Arena(members.size() * (sizeof(Pair) + 16) + 8);
    Pair* pairs = arena->make<Pair>(members.size());
    for (size_t i = 0; i < members.size(); ++i)
        new (&pairs[i]) Pair{arena->copy(members[i].first), arena->hold(members[i].second)};
    Item item;
    item.pairs = pairs;
    item.size = members.size();
    item.kind = Kind::Map;
    return {item, arena};
}

Value Value::list(const std::vector<Value>& values) {
    auto* arena = new Arena(values.size() * sizeof(Item) + 8);
    Item* items = arena->make<Item>(values.size());
    for (size_t i = 0; i < values.size(); ++i) new (&items[i]) Item(arena->hold(values[i]));
    Item item;
    item.items = items;
    item.size = values.size();
    item.kind = Kind::List;
    return {item, arena};
}

// Leaves this value as it is. The key moves to the end even if it was there before: {a:1, b:2}
// with a=3 gives {b:2, a:3}.
Value Value::with(std::string_view key, Value value) const {
    std::vector<Member> changed;
    for (auto [name, old] : members())
        if (name != key) changed.emplace_back(name, old);
    changed.emplace_back(key, std::move(value));
    return map(changed);
}

// Copies the parsed tree into an arena, because the parser reuses its own memory for the next
// text.
class Value::Reader {
public:
    Reader(size_t bytes, size_t longest) : arena(new Arena(bytes * 2 + 64)), longest(longest) {}

    Value read(simdjson::dom::element element) { return {convert(element), arena}; }

private:
    Item convert(simdjson::dom::element element) {
        Item item;
        switch (element.type()) {
            case simdjson::dom::element_type::ARRAY: {
                simdjson::dom::array array = element;
                size_t count = 0;
                bool isOfRecords = true;
                // The size must be known before memory is taken, so the elements are walked twice.
                // The same walk finds out whether all are lists or maps.
                for (auto each : array) ++count, isOfRecords &= each.is_array() || each.is_object();
                constexpr size_t VALUES = 50;  // of a packed record, at most
                // With `longest` 100, a list of records is cut at 100 elements, and one with any
                // plain value in it at 5000.
                count = std::min(count, isOfRecords ? longest : longest * VALUES);
                Item* items = arena->make<Item>(count);
                item.items = items;
                item.size = count;
                item.kind = Kind::List;
                for (auto each : array) {
                    // Elements beyond the limit are dropped without an error.
                    if (count-- == 0) break;
                    new (items++) Item(convert(each));
                }
                break;
            }
            case simdjson::dom::element_type::OBJECT: {
                simdjson::dom::object object = element;
                size_t count = 0;
                for ([[maybe_unused]] auto each : object) ++count;
                // Maps aren't limited, unlike lists.
                Pair* pairs = arena->make<Pair>(count);
                item.pairs = pairs;
                item.size = count;
                item.kind = Kind::Map;
                for (auto each : object) {
                    auto key = arena->copy(each.key);
                    new (pairs++) Pair{key, convert(each.value)};
                }
                break;
            }
            case simdjson::dom::element_type::STRING: {
                auto text = arena->copy(element.get_string().value_unsafe());
                item.chars = text.data();
                item.size = text.size();
                item.kind = Kind::Text;
                break;
            }
            case simdjson::dom::element_type::INT64:
                item.whole = element.get_int64().value_unsafe();
                item.kind = Kind::Whole;
                break;
            // simdjson gives this type only to numbers too large for int64, so they become reals
            // and may lose their last digits.
            case simdjson::dom::element_type::UINT64:
                item.real = double(element.get_uint64().value_unsafe());
                item.kind = Kind::Real;
                break;
            case simdjson::dom::element_type::DOUBLE:
                item.real = element.get_double().value_unsafe();
                item.kind = Kind::Real;
                break;
            case simdjson::dom::element_type::BOOL:
                item.whole = element.get_bool().value_unsafe();
                item.kind = Kind::Flag;
                break;
            case simdjson::dom::element_type::NULL_VALUE: break;
        }
        return item;
    }

    Arena* arena;
    const size_t longest;
};

Value Value::parse(std::string_view json, size_t longest) {
    if (json.empty()) return {};
    // Kept between calls so its buffers are reused; one for each thread, as a parser can't be
    // shared.
    thread_local simdjson::dom::parser parser;
    std::string repaired;
    // `json` then points into `repaired`, which must therefore live until the parsing is done.
    if (!simdjson::validate_utf8(json)) json = repaired = repairUtf8(json);
    simdjson::dom::element root;
    // Broken JSON gives an empty value, just as empty text does.
    if (parser.parse(json.data(), json.size()).get(root)) return {};
    return Reader(json.size(), longest).read(root);
}

int64_t Value::num(int64_t fallback) const {
    // Up to 2^53 a double holds whole numbers exactly; anything beyond gives the fallback.
    constexpr int64_t MOST = int64_t{1} << 53;
    auto bounded = [fallback](int64_t number) { return number >= -MOST && number <= MOST ? number : fallback; };
    switch (item.kind) {
        case Kind::Flag:
        case Kind::Whole: return bounded(item.whole);
        // Cuts towards zero: 2.9 gives 2 and -2.9 gives -2. NaN fails the comparison and gives the
        // fallback.
        case Kind::Real: return std::abs(item.real) <= double(MOST) ? int64_t(item.real) : fallback;
        case Kind::Text: return bounded(toNumber(view(), fallback));
        default: return fallback;
    }
}

double Value::real(double fallback) const {
    switch (item.kind) {
        case Kind::Flag:
        case Kind::Whole: return double(item.whole);
        case Kind::Real: return item.real;
        case Kind::Text: return toReal(view(), fallback);
        default: return fallback;
    }
}

bool Value::flag(bool fallback) const {
    // Text is judged by its content and doesn't use the fallback: "true" and "2.5" are true, "0"
    // is false.
    if (item.kind == Kind::Text) return view() == "true" || toReal(view()) != 0;
    // Lists and maps end up with the fallback too, by way of real.
    return item.kind == Kind::Missing ? fallback : real(fallback) != 0;
}

std::string Value::text(std::string_view fallback) const {
    switch (item.kind) {
        case Kind::Text: return std::string(view());
        case Kind::Flag: return item.whole ? "true" : "false";
        case Kind::Whole:
        case Kind::Real: {
            std::string out;
            write(item, out);
            return out;
        }
        default: return std::string(fallback);
    }
}

// Points into the arena, so it is valid only while some value still shares that.
std::string_view Value::view() const {
    return item.kind == Kind::Text ? std::string_view(item.chars, item.size) : std::string_view();
}

static void writeText(std::string_view text, std::string& out) {
    out += '"';
    for (char c : text) {
        if (c == '"' || c == '\\') (out += '\\') += c;
        else if (c == '\n') out += "\\n";
        else if (uint8_t(c) < 0x20) out += fmt::format("\\u{:04x}", c);
        else out += c;
    }
    out += '"';
}

void Value::write(const Item& item, std::string& out) {
    switch (item.kind) {
        case Kind::Missing: out += "null"; break;
        case Kind::Flag: out += item.whole ? "true" : "false"; break;
        case Kind::Whole: out += std::to_string(item.whole); break;
        case Kind::Real:
            // JSON has no infinity or NaN. Whole reals lose their fraction, so 3.0 is written as
            // 3; the bound of 1e15 keeps the conversion to int64 in range.
            if (!std::isfinite(item.real)) out += "null";
            else if (item.real == std::floor(item.real) && std::abs(item.real) < 1e15)
                out += std::to_string(int64_t(item.real));
            else out += fmt::format("{}", item.real);
            break;
        case Kind::Text: writeText({item.chars, item.size}, out); break;
        case Kind::List:
            out += '[';
            for (uint32_t i = 0; i < item.size; ++i) {
                if (i) out += ',';
                write(item.items[i], out);
            }
            out += ']';
            break;
        case Kind::Map:
            out += '{';
            for (uint32_t i = 0; i < item.size; ++i) {
                if (i) out += ',';
                writeText(item.pairs[i].key, out);
                out += ':';
                write(item.pairs[i].value, out);
            }
            out += '}';
            break;
    }
}

std::string Value::json() const {
    std::string out;
    write(item, out);
    return out;
}

// The search starts at the hint and wraps round: with three pairs and hint 2 it looks at 2, 0, 1.
// A hit moves the hint one past it, so reading keys in stored order finds each at the first try; a
// miss leaves it alone.
Value Value::find(std::string_view key, size_t& hint) const {
    if (!isMap()) return {};
    for (size_t i = 0, place = hint; i < item.size; ++i, ++place) {
        if (place >= item.size) place = 0;
        if (item.pairs[place].key != key) continue;
        hint = place + 1;
        return {item.pairs[place].value, owner};
    }
    return {};
}

Value Value::operator[](std::string_view key) const {
    // In a list, text keys count from 1, so "1" is the element at index 0.
    if (const int64_t place = isList() ? toNumber(key) : 0; place > 0) return (*this)[place - 1];
    size_t hint = 0;
    return find(key, hint);
}

// A number looks up its decimal text in a map, but counts from 0 in a list. Out of range gives an
// empty value.
Value Value::operator[](int64_t index) const {
    if (isMap()) return (*this)[std::string_view(std::to_string(index))];
    return isList() && index >= 0 && index < item.size ? at(index) : Value();
}

// Checks nothing: the value must be a list or map and the place below its size.
Value Value::at(size_t place) const { return {isMap() ? item.pairs[place].value : item.items[place], owner}; }

Value::Member Value::memberAt(size_t place) const {
    if (isMap()) return {item.pairs[place].key, at(place)};
    // The keys are views, so their texts must outlive the call. They count from 1, to match lookup
    // by text; elements past the table get an empty key.
    static const auto KEYS = [] {
        std::array<std::string, 2000> keys;  // longer ones are no maps
        for (size_t i = 0; i < keys.size(); ++i) keys[i] = std::to_string(i + 1);
        return keys;
    }();
    return {place < KEYS.size() ? std::string_view(KEYS[place]) : std::string_view(), at(place)};
}

double toReal(std::string_view text, double fallback) {
    double number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number, so "12px" gives the fallback, as do "inf" and "nan", which
    // from_chars accepts.
    return error == std::errc() && end == text.data() + text.size() && std::isfinite(number) ? number : fallback;
}

int64_t toNumber(std::string_view text, int64_t fallback) {
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Whole numbers are tried first, so large ones stay exact instead of passing through a double.
    if (error == std::errc() && end == text.data() + text.size()) return number;
    // Infinity marks text that is no number and fails the test below. 9.2e18 lies just under 2^63,
    // so the cast fits: "1e3" gives 1000, "2.7" gives 2.
    double real = toReal(text, std::numeric_limits<double>::infinity());
    return std::abs(real) < 9.2e18 ? int64_t(real) : fallback;
}

std::string repairUtf8(std::string_view bytes) {
    std::string repaired;
    repaired.reserve(bytes.size());
    // Puts U+FFFD in place of invalid sequences; as that takes three bytes, the result can outgrow
    // what was reserved.
    utf8::replace_invalid(bytes.begin(), bytes.end(), std::back_inserter(repaired));
    return repaired;
}
