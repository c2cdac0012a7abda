// Words that no one may write, also with spaces between their letters.
#pragma once
#include <string>
#include <string_view>

std::string warningStrGsub(std::string_view text);    // with a star for each of their letters
std::string warningStrGsubIS(std::string_view text);  // only they, one after the other
