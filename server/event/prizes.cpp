// The stages and prizes of ranked events: the client's tables, as the server sends them.
#include "engine/files.h"
#include "server/message.h"
#include "tables/table.h"

namespace server {

// Turns a table file into a list of maps, one for each line under the head, with the column names
// as keys; both messages below answer with such lists.
static Value rowsOf(const std::string& table) {
    // The views below point into this text, so it must live until the rows are built. A file that
    // can't be read counts as empty and gives no rows.
    const std::string text = files::read("config/" + table + ".tsv").value_or("");
    std::string_view lines = text;
    const std::string_view head = Cell::cut(lines, '\n');
    std::vector<Value> rows;
    while (!lines.empty()) {
        // Cutting uses up a view, so each row starts with a fresh copy of the head.
        std::string_view columns = head, cells = Cell::cut(lines, '\n');
        std::vector<Value::Member> row;
        while (!columns.empty()) {
            const std::string_view column = Cell::cut(columns, '\t');
            row.emplace_back(column, Cell::cut(cells, '\t'));
        }
        rows.push_back(Value::map(row));
    }
    return Value::list(rows);
}

static const Message ofLords("LimitComp_Message", [](Player&, const Value&) -> Value {
    return {{"tempLimitedComp", rowsOf("tempLimitedCompetition")},
        {"tempLimitedCompReward", rowsOf("tempLimitCompetitionreward")}};
});

static const Message ofAlliances("GuildLimitComp_Message", [](Player&, const Value&) -> Value {
    return {{"tempAlliLimitedComp", rowsOf("tempAlliLimitedComp")},
        {"tempAlliLimitedCompReward", rowsOf("tempAlliLimitedCompReward")}};
});

}  // namespace server
