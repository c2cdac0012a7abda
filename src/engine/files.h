// Files by name, looked for in the folders of the search path in order.
#pragma once
#include <future>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace files {
std::string home();  // the folder nearest above the program that holds `res`, or empty
void setSearchPath(std::vector<std::string> folders);
void setWritable(const std::string& folder);  // made when missing; also first on the search path
const std::string& writable();

std::string find(std::string_view name);  // the full path, or empty
std::optional<std::string> read(std::string_view name);
// Into the writable folder. It is on the disk before it takes the old one's name: whatever happens, one of both is
// there.
bool write(std::string_view name, std::string_view bytes);
std::future<bool> writeLater(std::string_view name, std::string bytes);  // the same, while the game goes on
bool setAside(std::string_view name);              // a broken file, so that a new one can take its place
void trim(std::string_view folder, size_t bytes);  // to that size: the oldest files go
bool claim();  // the writable folder, until the process ends; false when another has it
bool move(std::string_view name, std::string_view to);  // within the writable folder
bool remove(std::string_view name);                     // a file, or a folder with all in it

// Relative, without "..", of letters, digits and "_-./" alone: for names that come from outside.
bool isSafeName(std::string_view name);
}  // namespace files
