/*
 * Keeps the chosen language in the store as a row number and loads the texts which that row names.
 */
#include "ui/language.h"

#include "engine/app.h"
#include "engine/store.h"
#include "tables/text.h"

static constexpr auto KEY = "fhl_locale";
enum Row { GERMAN = 1, RUSSIAN, TURKISH, CHINESE, ENGLISH };

static int deviceRow() {
    std::string code = deviceLanguage();
    return code == "zh" ? CHINESE : code == "de" ? GERMAN : code == "ru" ? RUSSIAN : code == "tr" ? TURKISH : ENGLISH;
}

const LanguageRow& chosenLanguage() {
    // With no row for the stored number, the device's language is taken and stored, English unless
    // it is one of the other four.
    if (auto* row = config::tempLanguageList.find(int(store::num(KEY)))) return *row;
    store::set(KEY, deviceRow());
    return config::tempLanguageList[deviceRow()];
}

void chooseLanguage(const LanguageRow& row) { store::set(KEY, row.index); }

void loadLanguage() { setLanguage(chosenLanguage().config); }
