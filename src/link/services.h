// Small requests beside the signed game road: translations, the avatar, the gold balance, gift codes.
#pragma once
#include <functional>
#include <string>

namespace Request {
void translate(const std::string& text, const std::string& language,
    std::function<void(const std::string& translated, const std::string& from)> done);
void upload(const std::string& file, int kingdom, std::function<void(const std::string& answer)> done);
void askGold(std::function<void(int64_t gold)> done);  // no answer, no call
void sendCdKey(const std::string& code);               // a toast tells how it went
}  // namespace Request
