#include "tables/text.h"

#include "tables/table.h"

namespace {
struct TextRow {
    int id = 0;
    std::string text;
    FIELDS(id, text)
};
}  // namespace

static Table<TextRow> english("temp_en");
static std::unique_ptr<Table<TextRow>> chosen;

void setLanguage(const std::string& table) {
    chosen.reset();
    if (table == english.name())
        english.reload();
    else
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
