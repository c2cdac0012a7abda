/*
 * Keeps settings as text in an SQLite table, with a full copy in memory. The first call opens the
 * database and reads its rows into a map; look-ups are answered from there, and a change goes to
 * the map first and then to the table. When saving fails, the map still holds the new value for as
 * long as the settings stay open.
 */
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
        open();
        // A damaged file is closed, set aside and opened anew, once. Its log has to go too, or
        // SQLite could replay old pages into the new file.
        if (!isBroken) return;
        sqlite3_close(file);
        files::remove(std::string(NAME) + "-wal");
        wereBroken = files::setAside(NAME);
        open();
    }
    ~Settings() { sqlite3_close(file); }

    void write(const char* sql, std::string_view key, std::string_view value) {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(file, sql, -1, &statement, nullptr);
        sqlite3_bind_text(statement, 1, key.data(), int(key.size()), SQLITE_STATIC);
        // The delete statements have one parameter and take no value.
        if (sqlite3_bind_parameter_count(statement) > 1)
            sqlite3_bind_text(statement, 2, value.data(), int(value.size()), SQLITE_STATIC);
        if (sqlite3_step(statement) != SQLITE_DONE) log("The setting {} can't be saved: {}", key, sqlite3_errmsg(file));
        sqlite3_finalize(statement);
    }

    const std::string folder;
    std::unordered_map<std::string, std::string> values;
    bool wereBroken = false;

private:
    static constexpr char NAME[] = "settings.db";

    // With a log beside it a power cut leaves the old settings or the new ones.
    void open() {
        values.clear();
        isBroken = hasFailed = false;
        const std::string path = folder.empty() ? ":memory:" : folder + "/" + NAME;
        check(sqlite3_open(path.c_str(), &file));
        // Has to come before WAL is switched on: only then does SQLite keep the log's index in its
        // own memory instead of a shared file.
        run("PRAGMA locking_mode = EXCLUSIVE");  // else a full disk has no room for what its readers share
        run("PRAGMA journal_mode = WAL");
        run("PRAGMA synchronous = NORMAL");
        run("CREATE TABLE IF NOT EXISTS settings (key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID");
        // An intact file gives the single row ok; otherwise the rows describe the problems.
        run("PRAGMA integrity_check", [](void* to, int, char** row, char**) {
            static_cast<Settings*>(to)->isBroken |= !row[0] || std::string_view(row[0]) != "ok";
            return 0;
        });
        run("SELECT key, value FROM settings", [](void* to, int, char** row, char**) {
            if (row[0]) static_cast<Settings*>(to)->values[row[0]] = row[1] ? row[1] : "";
            return 0;
        });
    }
    void run(const char* sql, int (*heard)(void*, int, char**, char**) = nullptr) {
        check(sqlite3_exec(file, sql, heard, this, nullptr));
    }
    // Damage only sets the flag, for the constructor to act on. Other errors are logged once for
    // each open, as one cause, such as a full disk, can fail several statements in a row.
    void check(int result) {
        isBroken |= result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
        if (result != SQLITE_OK && !isBroken && !std::exchange(hasFailed, true))
            log("Settings can't be kept in {}: {}", folder, sqlite3_errmsg(file));
    }

    sqlite3* file = nullptr;
    bool isBroken = false, hasFailed = false;
};
}  // namespace

static Settings& settings() {
    static std::unique_ptr<Settings> open;
    // A changed folder opens another database; the old one is closed after the new one has been
    // read.
    if (!open || open->folder != files::writable()) open = std::make_unique<Settings>(files::writable());
    return *open;
}

bool store::wereBroken() { return settings().wereBroken; }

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
    // A new key is written even when its value is empty, though the fresh entry already equals it.
    if (!isNew && entry->second == value) return;
    entry->second = value;
    kept.write("INSERT OR REPLACE INTO settings VALUES (?, ?)", key, value);
}

// Without this overload a literal would pick bool, since the language prefers that conversion of a
// pointer to building a string_view.
void store::set(std::string_view key, const char* value) { set(key, std::string_view(value)); }
void store::set(std::string_view key, int64_t value) { set(key, std::string_view(std::to_string(value))); }
// An int converts to int64_t and to bool equally well, so without this overload the call would be
// ambiguous.
void store::set(std::string_view key, int value) { set(key, int64_t{value}); }
void store::set(std::string_view key, bool value) { set(key, int64_t{value}); }

void store::clear() {
    settings().values.clear();
    settings().write("DELETE FROM settings WHERE key <> ?", "", {});
}

void store::erase(std::string_view key) {
    if (settings().values.erase(std::string(key))) settings().write("DELETE FROM settings WHERE key = ?", key, {});
}
