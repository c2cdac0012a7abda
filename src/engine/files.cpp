#include "engine/files.h"

#include "engine/log.h"

#include <filesystem>
#include <fstream>
#include <unordered_map>

namespace fs = std::filesystem;

static std::vector<std::string> searchPath = {"res"};
static std::string writableFolder;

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
    if (name.front() == '/') return fs::is_regular_file(name) ? std::string(name) : std::string();
    auto in = [&](const std::string& folder) {
        fs::path path = fs::path(folder) / name;
        std::error_code error;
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
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return {};
    std::string bytes(size_t(file.tellg()), '\0');
    file.seekg(0);
    file.read(bytes.data(), std::streamsize(bytes.size()));
    if (!file) return {};
    return bytes;
}

bool files::write(std::string_view name, std::string_view bytes) {
    fs::path path = fs::path(writableFolder) / name, aside = path.string() + ".part";
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    std::ofstream file(aside, std::ios::binary | std::ios::trunc);
    file.write(bytes.data(), std::streamsize(bytes.size()));
    file.close();
    if (file) fs::rename(aside, path, error);
    if (file && !error) return true;
    log("{} can't be written", path.string());
    fs::remove(aside, error);
    return false;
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
    return std::all_of(name.begin(), name.end(),
        [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-' || c == '.' || c == '/'; });
}
