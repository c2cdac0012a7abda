// Guests of the tavern, invited for tokens: who they are, and how they come.
#pragma once
#include <functional>

struct Guests {
    int type, title, token, book;  // each brings a book beside
};
inline constexpr Guests GUESTS[] = {{0, 122423, 201270, 200061}, {1, 122424, 201271, 200063}};

bool isFree(const Guests& guests, int count);
// They turn up one after another; `left` follows once the player has seen them all.
void recruit(const Guests& guests, int count, std::function<void()> left);
