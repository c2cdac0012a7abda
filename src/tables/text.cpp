#include "tables/text.h"

#include "engine/files.h"
#include "tables/table.h"

#include <bit>

// The places {0}, {1}, … of a form as bits, and -1 for a brace out of place.
static int placesIn(std::string_view form) {
    int places = 0;
    for (size_t i = 0; i < form.size(); ++i) {
        if (form[i] != '{' && form[i] != '}') continue;
        if (form[i] == '}' || i + 2 >= form.size() || !std::isdigit(form[i + 1]) || form[i + 2] != '}') return -1;
        places |= 1 << (form[i + 1] - '0');
        i += 2;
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
        size_t place = i + 2 < form.size() && form[i] == '{' && form[i + 2] == '}' ? size_t(form[i + 1] - '0') : 10;
        if (place < values.size()) {
            filled += values.begin()[place];
            i += 2;
        } else {
            filled += form[i];
        }
    }
    return filled;
}
