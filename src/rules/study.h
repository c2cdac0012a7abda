// What a study takes.
#pragma once
#include "rules/buff.h"
#include "tables/city.h"

namespace study {  // `level`: the one that it leads to, from 1; nothing past the last one
Costs costs(int code, int level, const Buff& buff);
int64_t seconds(int code, int level, const Buff& buff);
int collegeLevel(int code, int level);  // that it needs
}  // namespace study
