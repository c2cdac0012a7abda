// What the screens about one battle share.
#pragma once
#include "model/mail.h"
#include "report/parts.h"

Words outcomeOf(const Mail& report);
std::string headlineOf(const Mail& report);  // who attacked whom
std::string placeOf(const Mail& report);

using Members = std::vector<Value>;
Members membersOf(const Mail& report, bool areOwn);  // of a side, its leader first

void showBattleDetail(const Mail& report);
