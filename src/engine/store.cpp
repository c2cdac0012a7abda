#include "engine/store.h"

#include "engine/files.h"
#include "engine/log.h"
#include "engine/value.h"

#include <sqlite3.h>
#include <unordered_map>

// Read once, written through: a look-up never touches the disk.
namespace {
class Settings {
public:
    explicit Settings(const std::string& folder) : folder(folder) {
        std::string path = folder.empty() ? ":memory:" : folder + "/settings.db";
        if (sqlite3_open(path.c_str(), &file) != SQLITE_OK ||
            !run("CREATE TABLE IF NOT EXISTS settings (key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID") ||
            !run("PRAGMA synchronous = NORMAL"))
            log("Settings can't be kept in {}: {}", path, sqlite3_errmsg(file));
        sqlite3_exec(
            file, "SELECT key, value FROM settings",
            [](void* to, int, char** row, char**) {
                static_cast<Settings*>(to)->values[row[0]] = row[1] ? row[1] : "";
                return 0;
            },
            this, nullptr);
    }
    ~Settings() { sqlite3_close(file); }

    void write(const char* sql, std::string_view key, std::string_view value) {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(file, sql, -1, &statement, nullptr);
        sqlite3_bind_text(statement, 1, key.data(), int(key.size()), SQLITE_STATIC);
        if (sqlite3_bind_parameter_count(statement) > 1)
            sqlite3_bind_text(statement, 2, value.data(), int(value.size()), SQLITE_STATIC);
        if (sqlite3_step(statement) != SQLITE_DONE) log("The setting {} can't be saved: {}", key, sqlite3_errmsg(file));
        sqlite3_finalize(statement);
    }

    const std::string folder;
    std::unordered_map<std::string, std::string> values;

private:
    bool run(const char* sql) { return sqlite3_exec(file, sql, nullptr, nullptr, nullptr) == SQLITE_OK; }

    sqlite3* file = nullptr;
};
}  // namespace

static Settings& settings() {
    static std::unique_ptr<Settings> open;
    if (!open || open->folder != files::writable()) open = std::make_unique<Settings>(files::writable());
    return *open;
}

static const std::string* find(std::string_view key) {
    auto& values = settings().values;
    auto found = values.find(std::string(key));
    return found == values.end() ? nullptr : &found->second;
}

std::string store::text(std::string_view key, std::string_view fallback) {
    auto* value = find(key);
    return value ? *value : std::string(fallback);
}

int64_t store::num(std::string_view key, int64_t fallback) {
    auto* value = find(key);
    return value ? toNumber(*value, fallback) : fallback;
}

bool store::flag(std::string_view key, bool fallback) { return num(key, fallback) != 0; }

void store::set(std::string_view key, std::string_view value) {
    auto& kept = settings();
    auto [entry, isNew] = kept.values.try_emplace(std::string(key));
    if (!isNew && entry->second == value) return;
    entry->second = value;
    kept.write("INSERT OR REPLACE INTO settings VALUES (?, ?)", key, value);
}

void store::set(std::string_view key, const char* value) { set(key, std::string_view(value)); }
void store::set(std::string_view key, int64_t value) { set(key, std::string_view(std::to_string(value))); }
void store::set(std::string_view key, int value) { set(key, int64_t{value}); }
void store::set(std::string_view key, bool value) { set(key, int64_t{value}); }

void store::erase(std::string_view key) {
    if (settings().values.erase(std::string(key))) settings().write("DELETE FROM settings WHERE key = ?", key, {});
}
