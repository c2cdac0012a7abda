// Files by name, looked for in the folders of the search path in order.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace files {
void setSearchPath(std::vector<std::string> folders);
void setWritable(const std::string& folder);  // made when missing; also first on the search path
const std::string& writable();

std::string find(std::string_view name);  // the full path, or empty
std::optional<std::string> read(std::string_view name);
// Into the writable folder: written aside, then renamed, so that no half file is ever seen.
bool write(std::string_view name, std::string_view bytes);
bool move(std::string_view name, std::string_view to);  // within the writable folder
bool remove(std::string_view name);                     // a file, or a folder with all in it

// Relative, without "..", of letters, digits and "_-./" alone: for names that come from outside.
bool isSafeName(std::string_view name);
}  // namespace files
