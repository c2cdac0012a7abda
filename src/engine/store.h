// The key-value store of settings that outlive the process.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace store {
std::string text(std::string_view key, std::string_view fallback = {});
int64_t num(std::string_view key, int64_t fallback = 0);
bool flag(std::string_view key, bool fallback = false);

void set(std::string_view key, std::string_view value);
void set(std::string_view key, const char* value);
void set(std::string_view key, int64_t value);
void set(std::string_view key, int value);
void set(std::string_view key, bool value);
void erase(std::string_view key);
void clear();

bool wereBroken();  // since the start new ones stand in their place
}  // namespace store
