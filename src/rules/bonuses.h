// What studies, talents and the technologies of an alliance bring at a level.
#pragma once
#include "tables/amount.h"

namespace bonuses {  // 0.04 is four percent; some are a whole number
BuffValue ofStudy(int code, int level);
BuffValue ofTalent(int code, int level);
BuffValue ofTechnology(int code, int level);
BuffValue toldOfTechnology(int code, int level);  // as texts have it: 4 is four percent
}  // namespace bonuses
