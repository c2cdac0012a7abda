/*
 * Turns a layout file into a tree of tags, and the text of attributes into values. readTags() has
 * pugixml parse the bytes, then Reader copies the elements, writes out the repeats and notes each
 * tag's file and line for messages. Attributes stay text until a read() overload is called for a
 * type; it returns null on success, else the form it expects. Texts given by number and colours
 * given by name come from a function and a table kept here, which have to be filled before they
 * are asked.
 */
#include "engine/markup.h"

#include "engine/files.h"
#include "engine/layout.h"

#include <charconv>
#include <pugixml.hpp>
#include <unordered_map>

static std::function<std::string(int)> textById;

void Layout::onText(std::function<std::string(int)> f) { textById = std::move(f); }

std::string_view Tag::operator[](std::string_view name) const {
    for (auto& [key, value] : attributes)
        if (key == name) return value;
    return {};
}

namespace {

class Reader {
public:
    Reader(const std::string& file, const std::string& bytes) : file(file) {
        for (size_t i = 0; i < bytes.size(); ++i)
            if (bytes[i] == '\n') lineEnds.push_back(ptrdiff_t(i));
    }

    std::string place(ptrdiff_t offset) const {
        auto line = std::lower_bound(lineEnds.begin(), lineEnds.end(), offset) - lineEnds.begin() + 1;
        return fmt::format("{}:{}", file, line);
    }

    void read(const pugi::xml_node& node, const std::string& number, std::vector<Tag>& into) const {
        int first = 1, last = 1;
        auto repeat = node.attribute("repeat");
        int count = std::sscanf(repeat.value(), "%d-%d", &first, &last);
        // "5" fills only first, so it means 1 to 5. Without the attribute, or with one that can't
        // be read, both stay 1 and the tag comes once.
        if (count == 1) last = first, first = 1;
        if (repeat && count < 1)
            log("{}: repeat=\"{}\" should be 5 or 3-8", place(node.offset_debug()), repeat.value());
        // An inner repeat replaces the number for its own subtree; without one the outer number is
        // passed down.
        for (int i = first; i <= last; ++i) into.push_back(readOne(node, repeat ? std::to_string(i) : number));
    }

private:
    Tag readOne(const pugi::xml_node& node, const std::string& number) const {
        Tag tag{node.name(), {}, {}, place(node.offset_debug())};
        for (auto attribute : node.attributes()) {
            std::string name = attribute.name(), value = attribute.value();
            if (name == "repeat") continue;
            if (!number.empty())
                for (size_t at; (at = value.find("{n}")) != value.npos;) value.replace(at, 3, number);
            tag.attributes.emplace_back(std::move(name), std::move(value));
        }
        for (auto child : node.children())
            if (child.type() == pugi::node_element) read(child, number, tag.children);
        return tag;
    }

    // Not a copy: the path must outlive the Reader, as it does in readTags().
    const std::string& file;
    std::vector<ptrdiff_t> lineEnds;
};

}  // namespace

std::optional<Tag> readTags(std::string_view file) {
    std::string path = files::find(file);
    auto bytes = files::read(file);
    if (!bytes) {
        log("There is no layout {}", file);
        return {};
    }
    Reader reader(path, *bytes);
    pugi::xml_document document;
    auto result = document.load_buffer(bytes->data(), bytes->size());
    if (!result) {
        log("{}: {}", reader.place(result.offset), result.description());
        return {};
    }
    std::vector<Tag> tags;
    reader.read(document.document_element(), "", tags);
    return std::move(tags.front());
}

// Counts the letters to insert, delete or replace, ignoring case, with a single row of the usual
// table: row[k] is still the value above, row[k - 1] already the one to the left, and before the
// one diagonally between. "Txt" and "Text" are 1 apart.
static size_t difference(std::string_view a, std::string_view b) {
    std::vector<size_t> row(b.size() + 1);
    for (size_t k = 0; k <= b.size(); ++k) row[k] = k;
    for (size_t i = 1; i <= a.size(); ++i) {
        size_t before = std::exchange(row[0], i);
        for (size_t k = 1; k <= b.size(); ++k) {
            bool same = std::tolower(a[i - 1]) == std::tolower(b[k - 1]);
            size_t now = std::min({row[k] + 1, row[k - 1] + 1, before + !same});
            before = std::exchange(row[k], now);
        }
    }
    return row.back();
}

std::string guess(std::string_view wrong, const std::vector<std::string_view>& known) {
    std::string_view nearest;
    // The comparison below is strict, so up to 2 differences pass for words of at most 8 letters
    // and 4 for one of 12. At a tie the earlier word stays.
    size_t least = std::max<size_t>(2, wrong.size() / 3) + 1;
    for (auto word : known)
        if (size_t now = difference(wrong, word); now < least) least = now, nearest = word;
    return nearest.empty() ? "" : fmt::format(" ({}?)", nearest);
}

std::string Phrase::text() const {
    int id = 0;
    // read() returns null when it succeeds, hence the negation. "@abc" holds no number and stays
    // as written.
    if (written.starts_with('@') && !read(std::string_view(written).substr(1), id))
        return textById ? textById(id) : written;
    return written;
}

template <class T>
static bool readNumber(std::string_view text, T& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text has to be used up: "12px" fails although value is 12 by then, so value counts
    // only after success.
    return error == std::errc() && end == text.data() + text.size();
}

const char* read(std::string_view text, float& value) { return readNumber(text, value) ? nullptr : "a number"; }
const char* read(std::string_view text, int& value) { return readNumber(text, value) ? nullptr : "a whole number"; }

const char* read(std::string_view text, bool& value) {
    value = text == "yes" || text == "true";
    return value || text == "no" || text == "false" ? nullptr : "yes or no";
}

const char* read(std::string_view text, std::string& value) {
    value = text;
    for (size_t at = 0; (at = value.find("\\n", at)) != value.npos;) value[at] = '\n', value.erase(at + 1, 1);
    return nullptr;
}

const char* read(std::string_view text, Phrase& value) { return read(text, value.written); }

static std::unordered_map<std::string, Color>& colors() {
    static std::unordered_map<std::string, Color> named{{"white", WHITE}, {"black", BLACK}};
    return named;
}

void nameColor(const std::string& name, Color color) { colors()[name] = color; }

const char* read(std::string_view text, Color& value) {
    if (auto named = colors().find(std::string(text)); named != colors().end()) {
        value = named->second;
        return nullptr;
    }
    uint32_t bits = 0;
    // The first character is checked for '#' below; min() keeps the start within an empty text.
    auto [end, error] =
        std::from_chars(text.data() + std::min<size_t>(1, text.size()), text.data() + text.size(), bits, 16);
    bool whole = text.starts_with('#') && error == std::errc() && end == text.data() + text.size();
    if (!whole || (text.size() != 7 && text.size() != 9))
        return "a colour as #ffcc00, #ffcc0080 or a name in styles.xml";
    // Without an alpha the colour is opaque: #ffcc00 becomes ffcc00ff, that is 255, 204, 0, 255.
    if (text.size() == 7) bits = bits << 8 | 255;
    value = {uint8_t(bits >> 24), uint8_t(bits >> 16), uint8_t(bits >> 8), uint8_t(bits)};
    return nullptr;
}

const char* read(std::string_view text, Vec2& value) {
    size_t gap = text.find_first_of(" ,");
    if (gap == text.npos) {
        value.y = 0;
        if (!readNumber(text, value.x)) return "one or two numbers";
        value.y = value.x;
        return nullptr;
    }
    // Taken from behind the last separator, so "10, 20" with a comma and a space gives 20.
    auto second = text.substr(text.find_last_of(" ,") + 1);
    return readNumber(text.substr(0, gap), value.x) && readNumber(second, value.y) ? nullptr : "one or two numbers";
}

const char* read(std::string_view text, Size& value) {
    Vec2 sides;
    if (read(text, sides)) return "a width and a height";
    value = {sides.x, sides.y};
    return nullptr;
}

const char* read(std::string_view text, Length& value) {
    static constexpr const char* FORM = "a length as 40, 50% or 100%-40";
    value = {};
    if (size_t sign = text.find('%'); sign != text.npos) {
        if (!readNumber(text.substr(0, sign), value.part)) return FORM;
        value.part /= 100;
        text.remove_prefix(sign + 1);
        if (text.empty()) return nullptr;
        if (text.front() != '+' && text.front() != '-') return FORM;
        // from_chars takes a minus but no plus. "100%-40" ends as part 1 and units -40, "50%" as
        // part 0.5 and units 0.
        if (text.front() == '+') text.remove_prefix(1);
    }
    return readNumber(text, value.units) ? nullptr : FORM;
}

int wordIndex(std::string_view word, std::string_view words) {
    for (int index = 0; !words.empty(); ++index) {
        auto next = words.substr(0, words.find(' '));
        if (next == word) return index;
        // The last word has no space after it, so the step past it is cut to what remains.
        words.remove_prefix(std::min(next.size() + 1, words.size()));
    }
    return -1;
}
