#include "model/language.h"

#include "engine/store.h"
#include "tables/text.h"

static constexpr const char* KEY = "fhl_locale";
static constexpr int ENGLISH = 5;

const LanguageRow& currentLanguage() {
    auto* chosen = config::tempLanguageList.find(int(store::num(KEY)));
    return chosen ? *chosen : config::tempLanguageList[ENGLISH];
}

void storeLanguage(int index) {
    store::set(KEY, index);
}

void loadLanguage(std::string_view device) {
    if (!store::num(KEY)) {
        int index = ENGLISH;
        if (device.starts_with("de")) index = 1;
        if (device.starts_with("ru")) index = 2;
        if (device.starts_with("tr")) index = 3;
        if (device.starts_with("zh")) index = 4;
        storeLanguage(index);
    }
    setLanguage(currentLanguage().config);
}
