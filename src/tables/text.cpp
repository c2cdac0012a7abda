#include "tables/text.h"

#include "engine/files.h"
#include "tables/table.h"

#include <bit>

namespace {
struct Place {
    size_t length = 0, value = 0;  // no length: none stands here
    std::string_view one = {}, more = {};
};
}  // namespace

// That the form begins with.
static Place placeAt(std::string_view form) {
    const size_t end = form.find('}'), bar = form.substr(0, end).find('|');
    if (end == form.npos || end < 2 || form[0] != '{' || !std::isdigit(form[1])) return {};
    const Place place{.length = end + 1, .value = size_t(form[1] - '0')};
    if (end == 2) return place;
    if (form[2] != ':' || bar == form.npos) return {};
    return {place.length, place.value, form.substr(3, bar - 3), form.substr(bar + 1, end - bar - 1)};
}

// The values that a form takes as bits, and -1 for a brace out of place.
static int placesIn(std::string_view form) {
    int places = 0;
    for (size_t i = 0; i < form.size(); ++i) {
        if (form[i] != '{' && form[i] != '}') continue;
        const Place place = placeAt(form.substr(i));
        if (!place.length) return -1;
        places |= 1 << place.value;
        i += place.length - 1;
    }
    return places;
}

namespace {
struct Form : std::string {
    std::string fault() const {
        int places = placesIn(*this);
        return places & (places + 1) || places < 0 ? "the places for values aren't {0}, {1}, …" : "";
    }
};

struct TextRow {
    int id = 0;
    Form text;
    FIELDS(id, text)
};
}  // namespace

static Table<TextRow> english("temp_en");
static std::unique_ptr<Table<TextRow>> chosen;

void setLanguage(const std::string& table) {
    chosen.reset();
    if (table == english.name()) english.reload();
    else if (!files::find("config/" + table + ".tsv").empty())  // not all languages have texts yet
        chosen = std::make_unique<Table<TextRow>>(table.c_str());
}

static const TextRow* find(int id) {
    const TextRow* row = chosen ? chosen->find(id) : nullptr;
    return row && !row->text.empty() ? row : english.find(id);
}

bool hasText(int id) { return find(id); }

const std::string& text(int id) {
    auto* row = find(id);
    return row ? row->text : english[id].text;
}

std::string refs::missingText(int id, int values) {
    if (!hasText(id)) return fmt::format("there is no text {}", id);
    int taken = std::bit_width(unsigned(placesIn(text(id))));
    return taken <= values ? "" : fmt::format("text {} takes {} values and gets {}", id, taken, values);
}

std::string fillIn(std::string_view form, std::initializer_list<std::string> values) {
    std::string filled;
    for (size_t i = 0; i < form.size(); ++i) {
        const Place place = placeAt(form.substr(i));
        if (!place.length || place.value >= values.size()) {
            filled += form[i];
            continue;
        }
        const std::string& value = values.begin()[place.value];
        filled += place.more.empty() ? value : value == "1" ? place.one : place.more;
        i += place.length - 1;
    }
    return filled;
}

std::string number_format(int64_t number) {
    std::string text = std::to_string(number);
    for (int at = int(text.size()) - 3; at > (number < 0); at -= 3) text.insert(size_t(at), ",");
    return text;
}
