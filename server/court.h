// The king and his court.
#pragma once
#include <string>

namespace server {

std::string kingUid();
void crown(const std::string& uid);  // after a war; a new reign begins

}  // namespace server
