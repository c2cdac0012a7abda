/*
 * Reads tab-separated files into the typed tables and collects what is wrong with them. load()
 * matches the header with the fields of the row type and hands each line's cells, in field order,
 * to addRow(), which parses them through Cell. A bad cell is reported and reading goes on. The
 * members line and column are shared state that tells problem() where reading stands, so they must
 * be set before a cell is read or followed.
 */
#include "tables/table.h"

#include "engine/files.h"
#include "engine/log.h"

// Tables are constructed in several files in no fixed order; a static inside the function exists
// as soon as the first of them registers.
static std::vector<const TableFile*>& tables() {
    static std::vector<const TableFile*> all;
    return all;
}

TableFile::TableFile(const char* name) : fileName(name) { tables().push_back(this); }
TableFile::~TableFile() { std::erase(tables(), this); }

const std::vector<const TableFile*>& TableFile::all() { return tables(); }

std::vector<std::string> TableFile::check() const {
    reload();
    follow();
    return std::exchange(problems, {});
}

void TableFile::problem(const std::string& what) const {
    problems.push_back(fmt::format("{}.tsv:{}: {}{}{}", fileName, line, column, column.empty() ? "" : ": ", what));
    logLine(problems.back());
}

void TableFile::unknownKey(const std::string& key) const {
    if (std::find(unknown.begin(), unknown.end(), key) != unknown.end()) return;
    unknown.push_back(key);
    log("{} has no row {}", fileName, key);
}

// This clears the rows, including those from add(), so pointers and references to rows must not be
// kept across it.
void TableFile::reload() const {
    loaded = false;
    load();
}

// A field can't be called "default".
static std::string_view columnOf(std::string_view field) {
    while (field.ends_with('_')) field.remove_suffix(1);
    return field;
}

void TableFile::add(const Value& record) const {
    // Loading later would clear the added row.
    load();
    std::vector<std::string> texts;
    for (auto name : columns()) texts.push_back(record[columnOf(name)].text());
    addRow({texts.begin(), texts.end()});
}

void TableFile::load() const {
    if (loaded) return;
    // Set before reading, so that a missing file is reported once and not at each lookup.
    loaded = true;
    clear();
    line = 0;
    column = {};
    auto file = files::read("config/" + fileName + ".tsv");
    if (!file) return problem("there is no such file");

    std::string_view rest = *file;
    std::vector<std::string_view> header;
    for (auto names = Cell::cut(rest, '\n'); !names.empty();) header.push_back(Cell::cut(names, '\t'));
    line = 1;
    std::vector<size_t> places;  // of each field in a row of the file
    for (auto name : columns()) {
        auto found = std::find(header.begin(), header.end(), columnOf(name));
        if (found == header.end()) problem(fmt::format("there is no column {}", name));
        // A missing column gets the place header.size(), so in a row no longer than the header its
        // field keeps the default.
        places.push_back(size_t(found - header.begin()));
    }
    for (size_t i = 0; i < header.size(); ++i)
        if (std::find(places.begin(), places.end(), i) == places.end())
            problem(fmt::format("nobody reads the column {}", header[i]));

    std::vector<std::string_view> cells, ordered(places.size());
    while (!rest.empty()) {
        // Empty lines count too, so that the reported number is that of the file.
        ++line;
        auto row = Cell::cut(rest, '\n');
        if (row.empty()) continue;
        cells.clear();
        while (!row.empty()) cells.push_back(Cell::cut(row, '\t'));
        column = {};
        if (cells.size() > header.size()) problem("there are more cells than columns");
        for (size_t i = 0; i < places.size(); ++i)
            ordered[i] = places[i] < cells.size() ? cells[places[i]] : std::string_view();
        addRow(ordered);
    }
}

std::string_view Cell::cut(std::string_view& from, char separator) {
    size_t end = std::min(from.find(separator), from.size());
    auto part = from.substr(0, end);
    // "3|5" gives "3" and leaves "5"; the last part leaves nothing, so a separator at the end adds
    // no empty item.
    from.remove_prefix(std::min(end + 1, from.size()));
    return part;
}

double Cell::number(std::string_view cell) const {
    // Left-out parts count as 0: the gift "200200,5" has no '$', so its quality is read from an
    // empty cell.
    if (cell.empty()) return 0;
    double value = toReal(cell, std::numeric_limits<double>::infinity());
    if (std::isfinite(value)) return value;
    table.problem(fmt::format("\"{}\" is no number", cell));
    return 0;
}

int64_t Cell::whole(std::string_view cell, int64_t below) const {
    double value = number(cell);
    // The bound holds for both signs and keeps the conversion in range; up to 2^53 a double holds
    // whole numbers exactly.
    if (value == std::trunc(value) && std::abs(value) < double(below)) return int64_t(value);
    table.problem(fmt::format("{} is no whole number", cell));
    return 0;
}

void Cell::read(std::string_view cell, std::string& field) const {
    field.clear();
    for (size_t i = 0; i < cell.size(); ++i) {
        // A backslash at the very end has nothing to escape and stays as it is.
        if (cell[i] != '\\' || i + 1 == cell.size()) {
            field += cell[i];
            continue;
        }
        char c = cell[++i];
        field += c == 'n' ? '\n' : c == 't' ? '\t' : c;
    }
}
