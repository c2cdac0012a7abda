/*
 * Turns an alliance's record into display texts and a banner path, and puts them into the nodes a
 * layout has.
 */
#include "ui/cells/alliance.h"

#include "engine/image.h"
#include "rules/alliances.h"
#include "tables/text.h"
#include "ui/form.h"
#include "ui/format.h"

std::string bannerPicture(int64_t flag) {
    // A flag outside 1 to FLAGS, such as 0, gets banner 1.
    return fmt::format("banner/{}.png", flag >= 1 && flag <= alliances::FLAGS ? flag : 1);
}

std::string allianceName(const Value& record) { return lordName(record["shortName"].text(), record["name"].text()); }

const std::string& allianceLanguage(int64_t language) {
    constexpr int ANY = 115600;
    // A number that has no text falls back to the one for any language.
    return text(hasText(int(language)) ? int(language) : ANY);
}

void showAlliance(const Node& in, const Value& record) {
    const std::pair<const char*, std::string> lines[] = {{"txt_name", allianceName(record)},
        {"txt_leader", text(103756) + ": " + record["managerName"].text()},
        {"txt_power", number_format(record["guildForce"].num())},
        {"txt_members", shareText(record["memberNum"].num(), record["maxNumbers"].num())},
        {"txt_language", allianceLanguage(record["languageCode"].num(-1))}};
    // Layouts differ in what they hold, so each name is sought first and a missing one is skipped.
    for (auto& [name, line] : lines)
        if (in.seek(name)) setTexts(in, {{name, line}});
    if (auto* flag = in.seek<Image>("img_flag")) flag->setPicture(bannerPicture(record["flag"].num()));
}
