/*
 * Finds texts by id, fills values into them and writes numbers the way the language does. A chosen
 * table lies over the English one, which stands in for what it lacks. placeAt() alone knows how a
 * place for a value is written; the check of the tables, the count of values and fillIn() all rest
 * on it. The number formats take their marks from the texts too, so they follow setLanguage().
 */
#include "tables/text.h"

#include "engine/files.h"
#include "tables/table.h"

#include <fmt/ranges.h>

#include <bit>
#include <cmath>

namespace {
// The words are a view into the form and mustn't outlive it.
struct Place {
    size_t length = 0, value = 0;  // no length: none stands here
    std::string_view words = {};
};
}  // namespace

// That the form begins with.
static Place placeAt(std::string_view form) {
    const size_t end = form.find('}');
    if (end == form.npos || end < 2 || form[0] != '{' || !std::isdigit(form[1])) return {};
    // The length counts both braces: "{0:day|days}" gives 12, value 0 and the words "day|days". A
    // value has one digit, so "{12}" is no place.
    const Place place{.length = end + 1, .value = size_t(form[1] - '0')};
    if (end == 2) return place;
    const std::string_view words = form.substr(3, end - 3);
    const auto bars = std::ranges::count(words, '|');
    return form[2] == ':' && bars >= 1 && bars <= 3 ? Place{place.length, place.value, words} : Place{};
}

// The word that goes with a number. How many forms are written tells by which rule: English has two, Russian three (21
// goes with 1, 22 with 2), Arabic four (1, 2, up to 10, more).
static std::string_view wordFor(const std::string& value, std::string_view words) {
    // The value comes as it was written for the player; taking only its digits turns "1,234" back
    // into 1234.
    int64_t number = 0;
    for (char c : value)
        if (std::isdigit(c)) number = number * 10 + (c - '0');
    // The last two digits, not the tens alone: 111 gives 11 and so counts as a teen.
    const int64_t tens = number % 100, ones = number % 10;
    const bool isTeen = tens / 10 == 1;
    size_t form = number != 1;
    if (std::ranges::count(words, '|') == 2) form = isTeen || ones == 0 || ones > 4 ? 2 : ones > 1;
    if (std::ranges::count(words, '|') == 3) form = number == 1 ? 0 : number == 2 ? 1 : tens >= 3 && tens <= 10 ? 2 : 3;
    // Drops one word and its bar at a time until the wanted one stands first.
    for (; form > 0; --form) words.remove_prefix(words.find('|') + 1);
    return words.substr(0, words.find('|'));
}

// The values that a form takes as bits, and -1 for a brace out of place.
static int placesIn(std::string_view form) {
    int places = 0;
    for (size_t i = 0; i < form.size(); ++i) {
        if (form[i] != '{' && form[i] != '}') continue;
        const Place place = placeAt(form.substr(i));
        if (!place.length) return -1;
        places |= 1 << place.value;
        // Stops on the closing brace, which the loop then steps over.
        i += place.length - 1;
    }
    return places;
}

namespace {
struct Form : std::string {
    std::string fault() const {
        int places = placesIn(*this);
        // Adding 1 clears an unbroken run of bits from the lowest: 3 & 4 is 0, but {0} and {2}
        // give 5 & 6 = 4, a gap. For -1 the sum is 0, so it needs its own test.
        return places & (places + 1) || places < 0 ? "the places for values aren't {0}, {1}, …" : "";
    }
};

struct TextRow {
    int id = 0;
    Form text;
    FIELDS(id, text)
};
}  // namespace

static Table<TextRow> english("temp_en");
static std::unique_ptr<Table<TextRow>> chosen;

void setLanguage(const std::string& table) {
    // This destroys the table, so a reference that text() gave out mustn't be kept across a change
    // of language.
    chosen.reset();
    if (table == english.name()) english.reload();
    else if (!files::find("config/" + table + ".tsv").empty())  // not all languages have texts yet
        chosen = std::make_unique<Table<TextRow>>(table.c_str());
}

static const TextRow* find(int id) {
    const TextRow* row = chosen ? chosen->find(id) : nullptr;
    // An empty text counts as lacking.
    return row && !row->text.empty() ? row : english.find(id);
}

bool hasText(int id) { return find(id); }

const std::string& text(int id) {
    auto* row = find(id);
    return row ? row->text : english[id].text;
}

std::string refs::missingText(int id, int values) {
    if (!hasText(id)) return fmt::format("there is no text {}", id);
    // The highest place decides: {0} and {2} need three values. A brace out of place gives -1, all
    // 32 bits, and so is reported as well.
    int taken = std::bit_width(unsigned(placesIn(text(id))));
    return taken <= values ? "" : fmt::format("text {} takes {} values and gets {}", id, taken, values);
}

std::string fillIn(std::string_view form, std::initializer_list<std::string> values) {
    std::string filled;
    for (size_t i = 0; i < form.size(); ++i) {
        const Place place = placeAt(form.substr(i));
        // A brace that begins no place, or asks for a value that wasn't given, stays in the text
        // as it is.
        if (!place.length || place.value >= values.size()) {
            filled += form[i];
            continue;
        }
        const std::string& value = values.begin()[place.value];
        const size_t at = filled.size();
        filled += place.words.empty() ? value : wordFor(value, place.words);
        // After an empty value this reads the null character at the end of the string, which is no
        // sign.
        const bool isSigned = filled[at] == '-' || filled[at] == '+';
        if (isSigned && i > 0 && form[i - 1] == '%') std::swap(filled[at - 1], filled[at]);  // "-%5" in Turkish
        i += place.length - 1;
    }
    return filled;
}

namespace {
enum { COMMA = 11, POINT = 6544000, SHARE = 6544001, NEXT = 6544002 };
}

std::string number_format(int64_t number) {
    const std::string& comma = text(COMMA);  // a point in German, a space in Russian
    std::string figures = std::to_string(number);
    // Goes from right to left, so that what is put in doesn't shift the places still to come. A
    // minus raises the limit to 1: -123456 becomes -123,456 and not -,123,456.
    for (int at = int(figures.size()) - 3; at > (number < 0); at -= 3) figures.insert(size_t(at), comma);
    return figures;
}

std::string decimal_format(double number, int decimals) {
    // Rounds before the whole part is split off, so 999.96 with one decimal carries over to
    // 1,000.0.
    const std::string figures = fmt::format("{:.{}f}", std::abs(number), decimals);
    const size_t point = std::min(figures.find('.'), figures.size());
    std::string written = number_format(std::atoll(figures.c_str()));
    if (point < figures.size()) written += text(POINT) + figures.substr(point + 1);
    // The minus is set here because the whole part of -0.5 is a bare 0; what rounds to 0.00 gets
    // none.
    return number < 0 && figures.find_first_of("123456789") != figures.npos ? "-" + written : written;
}

std::string returnFormat2(double number) {
    constexpr double ERROR = 1e-6;  // 0.29 * 100 is a little less than 29
    const double hundredths = std::floor(number * 100 + ERROR);
    // 12.5 gives 1250 hundredths, which 10 divides and 100 doesn't: one decimal.
    return decimal_format(hundredths / 100, std::fmod(hundredths, 100) == 0  ? 0
                                            : std::fmod(hundredths, 10) == 0 ? 1
                                                                             : 2);
}

// A loss brings its own minus, and 0 stays without a sign.
std::string signedText(int64_t change) { return (change > 0 ? "+" : "") + number_format(change); }

std::string percentText(double percent, int decimals) {
    return text(SHARE, decimals < 0 ? returnFormat2(percent) : decimal_format(percent, decimals));
}

std::string listText(const std::vector<std::string>& parts) { return fmt::format("{}", fmt::join(parts, text(NEXT))); }
