// The language that the player reads, one of config::tempLanguageList.
#pragma once
#include <string_view>

#include "tables/city.h"

const LanguageRow& currentLanguage();  // English until one is chosen
void storeLanguage(int index);         // read at the next start

// At the start, and again once the files are updated. Before any choice the device's language ("de") decides.
void loadLanguage(std::string_view device);
