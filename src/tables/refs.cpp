/*
 * Looks up what table cells refer to; an empty answer means that the reference holds, and other
 * text goes through Cell::follow() into the table's problems.
 */
#include "tables/refs.h"

#include "engine/picture.h"
#include "tables/resources.h"
#include "tables/table.h"

std::string refs::missingRow(const std::string& key, Names tables) {
    std::string places;
    for (std::string_view name : tables) {
        // A key in one of the tables is enough; asking has() loads a table that is not yet read.
        for (auto* table : TableFile::all())
            if (table->name() == name && table->has(key)) return {};
        places += fmt::format("{}{}", places.empty() ? "" : " or ", name);
    }
    return fmt::format("there is no {} in {}", key, places);
}

std::string refs::missingPicture(const std::string& part, Names forms) {
    constexpr std::string_view notDrawnYet[] = {"city/", "world/", "soldier/", "cityskins/", "monster/"};
    std::string name;
    for (auto form : forms) {
        name = fmt::format(fmt::runtime(form), part);
        for (auto folder : notDrawnYet)
            if (name.starts_with(folder)) return {};
        if (pictureExists(name)) return {};
    }
    return fmt::format("there is no picture {}", name);
}

std::string PrizeKind::fault() const {
    // findGain() gives null for an empty key too, so empty() is asked first.
    const bool known = empty() || findGain(&Resource::key, *this);
    return known ? "" : refs::missingRow(*this, {"tempGoods"});
}
