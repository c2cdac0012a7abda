/*
 * Holds the language in use as one Script, from which the Pango layouts are made and by which
 * texts are adapted before they are shown. The text functions return what they got when the
 * language has no need of them; withWholeShares() alone doesn't ask for it. A new language takes
 * effect for later calls, while texts and layouts made earlier stay as they were. Texts must be
 * valid UTF-8, since they are decoded unchecked.
 */
#include "engine/script.h"

#include <pango/pangocairo.h>

#include <utf8.h>

namespace {
struct Script {
    PangoContext *context, *fromRight;  // a layout keeps the one that it was made with
    bool isFromRight, isChinese, isPersian;
};
}  // namespace

static Script makeScript(const char* language) {
    // One font map for all languages; it lives as long as the program.
    static PangoFontMap* fonts = pango_cairo_font_map_new();
    auto* known = pango_language_from_string(language);
    auto make = [&](PangoDirection way) {
        auto* made = pango_font_map_create_context(fonts);
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        // With metrics unhinted and positions unrounded, letters advance by fractions of a pixel.
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        pango_context_set_round_glyph_positions(made, false);
        pango_context_set_language(made, known);
        pango_context_set_base_dir(made, way);
        return made;
    };
    // "zh-Hant" counts as Chinese by its beginning, but Persian must be exactly "fa". Whether it
    // is read from the right, Pango tells by the script of the language.
    return {make(PANGO_DIRECTION_WEAK_LTR), make(PANGO_DIRECTION_RTL),
        pango_language_includes_script(known, PANGO_SCRIPT_ARABIC) != 0, std::string_view(language).starts_with("zh"),
        std::string_view(language) == "fa"};
}

static Script& script() {
    static Script chosen = makeScript("en");
    return chosen;
}

void setScript(const std::string& language) {
    // The new contexts are in place before the old are let go. A layout holds a reference of its
    // own, so those still in use outlive this.
    auto before = std::exchange(script(), makeScript(language.c_str()));
    g_object_unref(before.context);
    g_object_unref(before.fromRight);
}

static bool isFromRight(uint32_t letter) {  // Hebrew, Arabic and their kin, but for their figures
    // These figures are written from the left even within Arabic, and the signs up to 0x66C go
    // with them.
    if ((letter >= 0x660 && letter < 0x66D) || (letter >= 0x6F0 && letter < 0x6FA)) return false;
    return (letter >= 0x590 && letter < 0x900) || (letter >= 0xFB1D && letter < 0xFE00) ||
           (letter >= 0xFE70 && letter < 0xFEFF);
}

static bool hasLettersFromRight(std::string_view text) {
    for (auto at = text.begin(); at != text.end();)
        if (isFromRight(utf8::unchecked::next(at))) return true;
    return false;
}

bool readsFromRight() { return script().isFromRight; }

bool readsFromRight(std::string_view text) {
    // In such a language one letter from the right anywhere is enough: "Rowan" followed by Hebrew
    // still reads from the right. Elsewhere the first letter decides, and figures and signs before
    // it are passed over.
    if (script().isFromRight) return hasLettersFromRight(text);
    for (auto at = text.begin(); at != text.end();) {  // as its first letter does
        const uint32_t letter = utf8::unchecked::next(at);
        if (isFromRight(letter)) return true;
        if (g_unichar_isalpha(letter)) return false;
    }
    return false;
}

PangoLayout* makeLayout(std::string_view text) {
    const bool isTurned = script().isFromRight && hasLettersFromRight(text);  // though it may begin with a foreign name
    PangoLayout* layout = pango_layout_new(isTurned ? script().fromRight : script().context);
    // Left on, Pango would take the direction from the first letter and turn the line back. The
    // caller owns the layout and must unref it.
    pango_layout_set_auto_dir(layout, !isTurned);
    pango_layout_set_text(layout, text.data(), int(text.size()));
    return layout;
}

std::string withWideSigns(std::string shown) {
    static constexpr std::string_view COLON = "：";
    if (!script().isChinese) return shown;
    // Any byte beyond ASCII passes for Chinese. For a colon at 0, at - 2 wraps to a huge number,
    // which the test of the size refuses.
    auto isChinese = [&](size_t at) { return at < shown.size() && (shown[at] & 0x80 || shown[at] == '%'); };
    // The search begins at 1, so shown[at - 1] is there. ": " gives way to the wide colon, which
    // brings its own room; a space after one already wide goes.
    for (size_t at = 0; (at = shown.find(' ', at + 1)) != shown.npos;) {
        if (shown[at - 1] == ':' && (isChinese(at - 2) || isChinese(at + 1))) shown.replace(at - 1, 2, COLON);
        else if (std::string_view(shown).substr(0, at).ends_with(COLON)) shown.erase(at, 1);
    }
    return shown;
}

std::string withWholeShares(std::string shown) {
    static constexpr std::string_view JOINER = "\u2060";
    // "+%5" gets a word joiner, which has no width, between its signs; "5%" stays as it is.
    for (size_t at = 0; (at = shown.find('%', at + 1)) != shown.npos;)
        if (shown[at - 1] == '+' || shown[at - 1] == '-') shown.insert(at, JOINER), at += JOINER.size();
    return shown;
}

// Figures with their signs as Persian has them, but for those in or after foreign words: "R4", "VIP 6", "X:387".
static std::string inPersian(std::string_view shown) {
    static constexpr std::string_view DIGITS[] = {"۰", "۱", "۲", "۳", "۴", "۵", "۶", "۷", "۸", "۹"};
    auto isOne = [&](size_t at, int (*kind)(int)) { return at < shown.size() && shown[at] > 0 && kind(shown[at]); };
    auto goesOn = [&](size_t at) {
        // A comma or dot belongs to the word only between two figures: "1,234.5" is one word, but
        // in "5." the dot stands alone.
        const bool isBetween = at > 0 && isOne(at - 1, std::isdigit) && isOne(at + 1, std::isdigit);
        return isOne(at, std::isalnum) || (isBetween && (shown[at] == ',' || shown[at] == '.'));
    };
    std::string written;
    bool isForeign = false;
    for (size_t at = 0, end = 0; at < shown.size(); at = end) {
        while (goesOn(end)) ++end;
        if (end == at) ++end;
        const std::string_view word = shown.substr(at, end - at);
        const auto letters = std::ranges::count_if(word, [](char sign) { return std::isalpha(uint8_t(sign)); });
        // Stays set until Persian letters come, so the 6 of "VIP 6" is kept. "1.5K" has one letter
        // and begins with a figure, so it is turned.
        if (letters > 1 || isOne(at, std::isalpha)) isForeign = true;                 // not "1.5K"
        // The first bytes of U+0600 to U+06FF in UTF-8.
        if (uint8_t(word[0]) >= 0xD8 && uint8_t(word[0]) <= 0xDB) isForeign = false;  // Persian begins
        // "12.05.2024" has two dots: its figures are turned, its dots stay.
        const bool isDate = std::ranges::count(word, '.') > 1;
        for (char sign : word) {
            if (isForeign) written += sign;
            else if (std::isdigit(uint8_t(sign))) written += DIGITS[sign - '0'];
            else if (sign == ',' && word.size() > 1) written += "٬";
            else if (sign == '.' && word.size() > 1 && !isDate) written += "٫";
            else if (sign == '%' && at > 0 && isOne(at - 1, std::isdigit)) written += "٪";
            else written += sign;
        }
    }
    return written;
}

std::string inOrder(std::string shown) {
    // The last mark keeps what follows, say the next piece of a line of chat, from joining in.
    static constexpr std::string_view OPEN = "\u200E", CLOSE = "\u200E\u200F", BEFORE = "+-~#([<$", AFTER = "%)]>+";
    if (!script().isFromRight) return shown;
    constexpr size_t NONE = std::string::npos;
    std::string ordered;
    size_t done = 0, signs = NONE, start = NONE, end = 0;  // signs right before a word, and what is read from the left
    auto close = [&] {
        if (start == NONE) return;
        // Puts the run between marks: for "+12%" start is 0 and end 4, so both signs stay on their
        // sides.
        ordered.append(shown, done, start - done).append(OPEN).append(shown, start, end - start).append(CLOSE);
        done = end, start = NONE;
    };
    for (auto at = shown.begin(); at != shown.end();) {
        const size_t place = size_t(at - shown.begin());
        const uint32_t letter = utf8::unchecked::next(at);
        const bool isWord = g_unichar_isalnum(letter);
        auto isOne = [&](std::string_view signs) { return letter < 128 && signs.find(char(letter)) != signs.npos; };
        // Spaces and other signs don't end a run. They join it if another word follows, as end
        // then jumps past them, and stay outside if none does.
        if (isFromRight(letter) || letter == '\n') {
            close();
        } else if (isWord || (start != NONE && end == place && isOne(AFTER))) {
            start = std::min({start, signs, place});
            end = size_t(at - shown.begin());
        }
        // Signs in a row keep the place of the first: in "-$5" it is 0, and the run starts there.
        // Anything else between them and the word forgets them.
        signs = isOne(BEFORE) || g_unichar_type(letter) == G_UNICODE_CURRENCY_SYMBOL ? std::min(signs, place) : NONE;
    }
    close();
    ordered.append(shown, done);
    // Must come last: the search above knows "%" in ASCII, and would miss the Persian one.
    return script().isPersian ? inPersian(ordered) : ordered;
}
