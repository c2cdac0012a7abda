// Static game tables: res/config/<name>.tsv as typed rows. The type of a field says what its column refers to
// (refs.h), and so it is checked.
#pragma once
#include "engine/fields.h"
#include "tables/refs.h"

#include <fmt/core.h>

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// A cell that packs several values: "3|5|8" is a List<int, '|'>. A record in a cell names its own separator, so
// "200001,5;200002,1" is a List<Amount, ';'> of   struct Amount { int code, count; FIELDS(code, count)
//                                                                 static constexpr char separator = ','; };
template <class T, char Separator>
struct List : std::vector<T> {};

class TableFile {
public:
    explicit TableFile(const char* name);
    TableFile(const TableFile&) = delete;
    virtual ~TableFile();

    const std::string& name() const { return fileName; }
    void load() const;                    // on first use
    void reload() const;                  // after an update of the files
    void add(const Value& record) const;  // a row that the files lack, from the server

    static const std::vector<const TableFile*>& all();
    // Reads the file anew and follows what it refers to: "tempWish.tsv:12: lv: "x" is no number", …
    std::vector<std::string> check() const;
    virtual bool has(const std::string& key) const = 0;

protected:
    virtual void clear() const = 0;
    virtual std::vector<std::string_view> columns() const = 0;
    virtual void addRow(const std::vector<std::string_view>& cells) const = 0;  // in the order of columns()
    virtual void follow() const = 0;
    void problem(const std::string& what) const;  // in the cell being read
    void unknownKey(const std::string& key) const;
    mutable int line = 0;
    mutable std::string_view column;

    friend struct Cell;

private:
    std::string fileName;
    mutable bool loaded = false;
    mutable std::vector<std::string> problems;
    mutable std::vector<std::string> unknown;
};

// Reads one cell into a field; a misshapen one is a problem of the table.
struct Cell {
    const TableFile& table;

    void read(std::string_view cell, int& field) const { field = int(whole(cell, 1LL << 31)); }
    void read(std::string_view cell, int64_t& field) const { field = whole(cell, 1LL << 53); }
    void read(std::string_view cell, double& field) const { field = number(cell); }
    void read(std::string_view cell, bool& field) const { field = whole(cell, 2); }
    void read(std::string_view cell, refs::Id& field) const { read(cell, field.id); }
    void read(std::string_view cell, std::string& field) const;
    template <class T, char Separator>
    void read(std::string_view cell, List<T, Separator>& field) const {
        while (!cell.empty()) read(cut(cell, Separator), field.emplace_back());
    }
    template <Record T>
    void read(std::string_view cell, T& record) const {
        eachField(record, [&](std::string_view, auto& field) { read(cut(cell, T::separator), field); });
        if (!cell.empty()) table.problem(fmt::format("\"{}\" is too much", cell));
    }

    double number(std::string_view cell) const;
    int64_t whole(std::string_view cell, int64_t below) const;
    static std::string_view cut(std::string_view& from, char separator);  // the part before the separator
    void in(std::string_view column) const { table.column = column; }

    template <class T>
    void follow(T& field) const {
        if constexpr (requires { field.fault(); }) {
            if (std::string fault = field.fault(); !fault.empty()) table.problem(fault);
        } else if constexpr (Record<T>) {
            eachField(field, [&](std::string_view, auto& each) { follow(each); });
        } else if constexpr (requires { field.begin(); }) {
            for (auto& each : field) follow(each);
        }
    }
};

// Rows by the first field, in the file's order. An unknown key gives an empty row and one log line.
template <Record Row>
class Table : public TableFile {
public:
    using TableFile::TableFile;
    static auto& first(Row& row) {
        return row.fields([](auto& first, auto&...) -> auto& { return first; });
    }
    using Key = std::conditional_t<std::is_convertible_v<decltype(first(std::declval<Row&>())), int>, int, std::string>;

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
    bool has(const std::string& key) const override {
        if constexpr (std::is_same_v<Key, int>) return find(int(toNumber(key)));
        else return find(key);
    }

protected:
    void clear() const override {
        rows.clear();
        lines.clear();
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
            constexpr bool isList = requires { field.emplace_back(); };  // for which "0" is none
            if (auto text = cells[i++]; !text.empty() && !(isList && text == "0")) cell.read(text, field);
        });
        Key key = first(row);
        if (!places.emplace(key, rows.size()).second) {
            cell.in(columns()[0]);
            return problem(fmt::format("{} stands twice", key));
        }
        rows.push_back(std::move(row));
        lines.push_back(line);
    }
    void follow() const override {
        Cell cell{*this};
        for (size_t i = 0; i < rows.size(); ++i) {
            line = lines[i];
            eachField(rows[i], [&](std::string_view name, auto& field) {
                cell.in(name);
                cell.follow(field);
            });
        }
    }

private:
    mutable std::deque<Row> rows;
    mutable std::vector<int> lines;  // where they stand in the file
    mutable std::unordered_map<Key, size_t> places;
};
