// The language of the texts: how its letters look, and from which side it is read.
#pragma once
#include <string>
#include <string_view>

void setScript(const std::string& language);  // "de", "zh-Hant"

bool readsFromRight();  // the language
bool readsFromRight(std::string_view text);
// In a language that is read from the right, words and figures from the left keep their order: "(OAK)Rowan", "+12%".
// Persian has figures of its own: "۱۲".
std::string inOrder(std::string shown);
// In Chinese, colons beside its own letters are wide: "剩餘：3" for "剩餘: 3".
std::string withWideSigns(std::string shown);
// No line ends within "+%5", as Turkish writes it.
std::string withWholeShares(std::string shown);

struct _PangoLayout* makeLayout(std::string_view text);
