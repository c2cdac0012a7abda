/*
 * Finds the table of texts to load: the one in the settings, else the row stored on the device,
 * else the device's language, which is then stored.
 */
#include "model/language.h"

#include "engine/app.h"
#include "engine/script.h"
#include "engine/store.h"
#include "link/settings.h"
#include "tables/text.h"

static constexpr auto KEY = "fhl_locale";
// These numbers look up rows of tempLanguageList, so they must match its indexes.
enum Row { GERMAN = 1, RUSSIAN, TURKISH, CHINESE, ENGLISH };

static int deviceRow() {
    std::string code = deviceLanguage();
    return code == "zh" ? CHINESE : code == "de" ? GERMAN : code == "ru" ? RUSSIAN : code == "tr" ? TURKISH : ENGLISH;
}

const LanguageRow& chosenLanguage() {
    for (auto& row : config::tempLanguageList)
        if (row.config == config::settings.LANGUAGE) return row;
    if (auto* row = config::tempLanguageList.find(int(store::num(KEY)))) return *row;
    store::set(KEY, deviceRow());
    return config::tempLanguageList[deviceRow()];
}

void chooseLanguage(const LanguageRow& row) { store::set(KEY, row.index); }

void loadLanguage() {
    const std::string& setting = config::settings.LANGUAGE;
    const std::string table = setting.empty() ? chosenLanguage().config : setting;
    setLanguage(table);
    // "temp_en" becomes "en"; without an underscore find() gives npos, whose + 1 is 0, and the
    // whole name is kept.
    setScript(table == "temp_zh_FN" ? "zh-Hant" : table == "temp_pe" ? "fa" : table.substr(table.find('_') + 1));
}
