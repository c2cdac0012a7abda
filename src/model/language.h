// The language that the player has chosen; on the first run that of the device, as far as there are texts.
#pragma once
#include "tables/city.h"

const LanguageRow& chosenLanguage();
void chooseLanguage(const LanguageRow& row);  // from the next start on
void loadLanguage();                          // its texts, anew
