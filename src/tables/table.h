// Static game tables: res/config/<name>.tsv as typed rows.
#pragma once
#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include <fmt/core.h>

#include "engine/fields.h"

// A cell that packs several values: "3|5|8" is a List<int, '|'>. A record in a cell names its own separator, so
// "200001,5;200002,1" is a List<Amount, ';'> of   struct Amount { int code, count; FIELDS(code, count)
//                                                                 static constexpr char separator = ','; };
template <class T, char Separator>
struct List : std::vector<T> {};

// A cell that holds the id of a text: text(row.name).
struct TextId {
    int id = 0;
    operator int() const { return id; }
};

class TableFile {
public:
    explicit TableFile(const char* name);
    virtual ~TableFile() = default;

    const std::string& name() const { return fileName; }
    void load() const;    // on first use
    void reload() const;  // after an update of the files

    static const std::vector<const TableFile*>& all();
    // Everything found wrong so far: "tempWish.tsv:12: lv: "x" is no number".
    static const std::vector<std::string>& problems();

protected:
    virtual void clear() const = 0;
    virtual std::vector<std::string_view> columns() const = 0;
    virtual void addRow(const std::vector<std::string_view>& cells) const = 0;  // in the order of columns()
    void problem(const std::string& what) const;
    void unknownKey(const std::string& key) const;

    friend struct Cell;

private:
    std::string fileName;
    mutable bool loaded = false;
    mutable int line = 0;
    mutable std::string_view column;
    mutable std::vector<std::string> unknown;
};

// Reads one cell into a field; a misshapen one is a problem of the table.
struct Cell {
    const TableFile& table;

    void read(std::string_view cell, int& field) const { field = int(number(cell)); }
    void read(std::string_view cell, int64_t& field) const { field = int64_t(number(cell)); }
    void read(std::string_view cell, double& field) const { field = number(cell); }
    void read(std::string_view cell, bool& field) const { field = number(cell) != 0; }
    void read(std::string_view cell, TextId& field) const { field.id = int(number(cell)); }
    void read(std::string_view cell, std::string& field) const;
    template <class T, char Separator>
    void read(std::string_view cell, List<T, Separator>& field) const {
        while (!cell.empty()) read(cut(cell, Separator), field.emplace_back());
    }
    template <Record T>
    void read(std::string_view cell, T& record) const {
        eachField(record, [&](std::string_view, auto& field) { read(cut(cell, T::separator), field); });
    }

    double number(std::string_view cell) const;
    static std::string_view cut(std::string_view& from, char separator);  // the part before the separator
    void in(std::string_view column) const { table.column = column; }
};

// Rows by the first field, in the file's order. An unknown key gives an empty row and one log line.
template <Record Row>
class Table : public TableFile {
public:
    using TableFile::TableFile;
    using Key = std::remove_cvref_t<std::tuple_element_t<0, decltype(std::declval<Row&>().fields())>>;

    const Row* find(const Key& key) const {
        load();
        auto found = places.find(key);
        return found == places.end() ? nullptr : &rows[found->second];
    }
    const Row& operator[](const Key& key) const {
        if (auto* row = find(key)) return *row;
        unknownKey(fmt::format("{}", key));
        static const Row none{};
        return none;
    }
    auto begin() const { return load(), rows.begin(); }
    auto end() const { return load(), rows.end(); }
    size_t size() const { return load(), rows.size(); }

protected:
    void clear() const override {
        rows.clear();
        places.clear();
    }
    std::vector<std::string_view> columns() const override {
        constexpr auto names = Row::fieldNames();
        return {names.begin(), names.end()};
    }
    void addRow(const std::vector<std::string_view>& cells) const override {
        Row row;
        size_t i = 0;
        Cell cell{*this};
        eachField(row, [&](std::string_view name, auto& field) {
            cell.in(name);
            if (auto text = cells[i++]; !text.empty()) cell.read(text, field);
        });
        Key key = std::get<0>(row.fields());
        if (!places.emplace(key, rows.size()).second)
            problem(fmt::format("{} stands twice", key));
        else
            rows.push_back(std::move(row));
    }

private:
    mutable std::deque<Row> rows;
    mutable std::unordered_map<Key, size_t> places;
};
