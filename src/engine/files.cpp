/*
 * Finds, reads and writes files by name. Reading goes through find, which tries the writable
 * folder before the search path, so a written file hides one of the same name there; relative
 * names are written under the writable folder. Both folders are static state shared by these
 * functions. A file that is missing or a write that fails is told by an empty result or false.
 */
#include "engine/files.h"

#include "engine/log.h"

#include <sys/file.h>

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <unistd.h>
#include <unordered_map>

namespace fs = std::filesystem;

static std::vector<std::string> searchPath = {"res"};
static std::string writableFolder;

std::string files::home() {
    std::error_code error;
    fs::path folder = fs::read_symlink("/proc/self/exe", error).parent_path();
    while (!fs::is_directory(folder / "res", error)) {
        // The root is its own parent, and so is the empty path left when the link can't be read:
        // the climb ends there with nothing found.
        if (folder == folder.parent_path()) return {};
        folder = folder.parent_path();
    }
    return folder;
}

void files::setSearchPath(std::vector<std::string> folders) { searchPath = std::move(folders); }

void files::setWritable(const std::string& folder) {
    writableFolder = folder;
    if (folder.empty()) return;
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) log("The folder {} can't be made: {}", folder, error.message());
}

const std::string& files::writable() { return writableFolder; }

std::string files::find(std::string_view name) {
    if (name.empty()) return {};
    std::error_code error;
    // A full path skips the folders and just has to be a regular file.
    if (name.front() == '/') return fs::is_regular_file(name, error) ? std::string(name) : std::string();
    auto in = [&](const std::string& folder) {
        fs::path path = fs::path(folder) / name;
        return fs::is_regular_file(path, error) ? path.string() : std::string();
    };
    if (!writableFolder.empty())
        if (auto path = in(writableFolder); !path.empty()) return path;
    for (auto& folder : searchPath)
        if (auto path = in(folder); !path.empty()) return path;
    return {};
}

std::optional<std::string> files::read(std::string_view name) {
    std::string path = find(name);
    if (path.empty()) return {};
    // Opened at its end, so that tellg gives the size; the reading then starts over from 0.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return {};
    std::string bytes(size_t(file.tellg()), '\0');
    file.seekg(0);
    file.read(bytes.data(), std::streamsize(bytes.size()));
    // A read that falls short gives nothing instead of half a file.
    if (!file) return {};
    return bytes;
}

// Gives what went wrong.
static std::string replace(const fs::path& path, std::string_view bytes) {
    // Beside the target, since a rename takes the old file's place in one step only within one
    // file system.
    const fs::path aside = path.string() + ".part";
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    const int file = open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    bool isWhole = file >= 0;
    // write may take just part of the bytes: the rest is tried again until none is left. A call
    // interrupted by a signal is repeated; another failure ends the loop.
    while (isWhole && !bytes.empty()) {
        const ssize_t count = ::write(file, bytes.data(), bytes.size());
        if (count > 0) bytes.remove_prefix(size_t(count));
        else isWhole = count < 0 && errno == EINTR;
    }
    isWhole = isWhole && fsync(file) == 0;
    // Read before close and remove, which may change errno.
    if (!isWhole) error = {errno, std::generic_category()};
    if (file >= 0) close(file);
    if (isWhole) fs::rename(aside, path, error);
    if (!error) return {};
    std::error_code ignored;
    fs::remove(aside, ignored);
    return fmt::format("{} can't be written: {}", path.string(), error.message());
}

bool files::write(std::string_view name, std::string_view bytes) {
    const std::string trouble = replace(fs::path(writableFolder) / name, bytes);
    if (!trouble.empty()) log("{}", trouble);
    return trouble.empty();
}

std::future<bool> files::writeLater(std::string_view name, std::string bytes) {
    // The path is put together before the thread starts, so a later setWritable doesn't redirect
    // it. The future waits in its destructor: a caller who drops it at once waits for the disk.
    return std::async(std::launch::async,
        [path = fs::path(writableFolder) / name, bytes = std::move(bytes)] { return replace(path, bytes).empty(); });
}

bool files::setAside(std::string_view name) {
    const std::string broken = std::string(name) + ".broken";
    const bool isAside = move(name, broken);
    if (isAside) log("{} can't be read: it is kept as {}", name, broken);
    return isAside;
}

void files::trim(std::string_view folder, size_t bytes) {
    struct File {
        fs::file_time_type written;
        size_t size;
        fs::path path;
    };
    std::vector<File> all;
    std::error_code error;
    for (auto& each : fs::directory_iterator(fs::path(writableFolder) / folder, error))
        all.push_back({each.last_write_time(error), each.file_size(error), each.path()});
    std::ranges::sort(all, std::greater(), &File::written);
    size_t sum = 0;
    // Newest first, and removed files still count in the sum, so everything older goes as well.
    // For 10 bytes and sizes 4, 5, 3, 1 the sums are 4, 9, 12, 13: the last two go.
    for (auto& each : all)
        if ((sum += each.size) > bytes) fs::remove(each.path, error);
}

bool files::claim() {
    // The descriptor is left open on purpose, as closing it would give up the lock.
    const int file = open((fs::path(writableFolder) / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    // Only a lock held elsewhere gives false; a lock file that can't be opened counts as claimed.
    return file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

bool files::move(std::string_view name, std::string_view to) {
    const fs::path path = fs::path(writableFolder) / to;
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    fs::rename(fs::path(writableFolder) / name, path, error);
    return !error;
}

bool files::remove(std::string_view name) {
    std::error_code error;
    return fs::remove_all(fs::path(writableFolder) / name, error) > 0;
}

bool files::isSafeName(std::string_view name) {
    if (name.empty() || name.front() == '/' || name.find("..") != name.npos) return false;
    // isalnum is undefined for negative values, hence the unsigned char.
    return std::all_of(name.begin(), name.end(),
        [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-' || c == '.' || c == '/'; });
}
