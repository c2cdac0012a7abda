/*
 * Compares the text table of each language with the English one, and checks how figures, lists and
 * lines of mixed direction are written. The first test reads the tables from disk with textsOf and
 * has faultOf judge each text; the others call the functions that write or lay out text and
 * compare the results with fixed strings. setLanguage and setScript outlast the call, so the tests
 * that use them end on English.
 */
#include "engine/files.h"
#include "engine/glyphs.h"
#include "engine/script.h"
#include "tables/table.h"
#include "tables/text.h"
#include "tests/client.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>
#include <utf8.h>

using Texts = std::map<int, std::string>;

// The first line holds no text and is cut off before the loop. Each row after it is an id, a tab
// and the text; a table that cannot be read throws at value().
static Texts textsOf(const std::string& table) {
    Texts texts;
    const auto file = files::read("config/" + table + ".tsv").value();
    std::string_view rest = file;
    for (Cell::cut(rest, '\n'); !rest.empty();) {
        auto row = Cell::cut(rest, '\n');
        const int id = std::atoi(std::string(Cell::cut(row, '\t')).c_str());
        texts[id] = row;
    }
    return texts;
}

static std::set<char> placesOf(std::string_view text) {
    std::set<char> places;
    // At the end find gives npos, and npos + 1 is 0, which ends the loop; until then at is the
    // character after a brace. "{1} of {0}" gives 0 and 1, so a translation may change their
    // order.
    for (size_t at = 0; (at = text.find('{', at) + 1) > 0;) places.insert(text[at]);
    return places;
}

// Its words, but for the places and for what is called so everywhere.
static std::vector<std::string> latinWords(std::string_view text) {
    static const std::set<std::string> NAMES = {"VIP", "Facebook", "Google", "Twitter"};
    std::vector<std::string> words;
    std::string word;
    // The space added at the end closes the last word. Letters beyond ASCII part words, so
    // "Saldırı" gives just "Sald": its r stands alone, and single letters are dropped.
    for (bool isPlace = false; char c : std::string(text) + " ") {
        isPlace = (isPlace || c == '{') && c != '}';
        if (!isPlace && std::isalpha(static_cast<unsigned char>(c))) {
            word += c;
            continue;
        }
        if (word.size() > 1 && !NAMES.contains(word)) words.push_back(word);
        word.clear();
    }
    return words;
}

// What is wrong with a text of that language; English is its model.
static std::string faultOf(const std::string& text, const std::string& english, bool isLatin) {
    if (text.empty()) return "is missing";
    if (placesOf(text) != placesOf(english)) return "takes other values";
    const bool isCopy = text == english && latinWords(text).size() > 1;  // "Hospital" may be called so elsewhere
    const bool isForeign =
        !isLatin && !latinWords(text).empty() && std::ranges::all_of(text, [](char c) { return c > 0; });
    return isCopy || isForeign ? "is English" : "";
}

TEST(Languages, EachHasEveryText) {
    const Texts english = textsOf("temp_en");
    int languages = 0;
    for (auto& entry : std::filesystem::directory_iterator("res/config")) {
        const std::string table = entry.path().stem();
        if (!table.starts_with("temp_") || table == "temp_en") continue;
        ++languages;
        // Not const, because [] adds an empty text for an id that is lacking, which faultOf then
        // reports as missing.
        Texts texts = textsOf(table);
        const bool isLatin = !latinWords(texts[102104]).empty();  // "Upgrade"
        for (auto& [id, model] : english) {
            const std::string fault = faultOf(texts[id], model, isLatin);
            EXPECT_EQ(fault, "") << table << ": " << id << " \"" << model << '"';
        }
        for (auto& [id, text] : texts) EXPECT_TRUE(english.contains(id)) << table << ": " << id << " has no English";
    }
    EXPECT_EQ(languages, 10);
}

TEST(Languages, AWordGoesWithItsNumber) {
    const std::string russian = "{0:день|дня|дней}", arabic = "{0:يوم|يومان|أيام|يومًا}";
    // The last digits decide, not the size: 1,021 goes like 1, but 11 and 112 go like 5. The comma
    // between the digits must not disturb this.
    for (auto [number, day] :
        {std::pair("1", "день"), {"3", "дня"}, {"5", "дней"}, {"11", "дней"}, {"1,021", "день"}, {"112", "дней"}})
        EXPECT_EQ(fillIn(russian, {number}), day) << number;
    for (auto [number, day] : {std::pair("1", "يوم"), {"2", "يومان"}, {"10", "أيام"}, {"11", "يومًا"}, {"103", "أيام"}})
        EXPECT_EQ(fillIn(arabic, {number}), day) << number;
}

TEST(Languages, EachWritesFiguresAndListsInItsWay) {
    struct Written {
        const char *table, *whole, *share, *list;
    };
    for (auto& [table, whole, share, list] :
        {Written{"temp_de", "-1.234.567", "-1.012,5%", "a, b"}, {"temp_tr", "-1.234.567", "-%1.012,5", "a, b"},
            {"temp_ru", "-1\u00a0234\u00a0567", "-1\u00a0012,5%", "a, b"},
            {"temp_zh_CN", "-1,234,567", "-1,012.5%", "a、b"}, {"temp_en", "-1,234,567", "-1,012.5%", "a, b"}}) {
        setLanguage(table);
        EXPECT_EQ(number_format(-1234567), whole);
        EXPECT_EQ(percentText(-1012.5), share);
        EXPECT_EQ(listText({"a", "b"}), list);
    }
    // As a double 0.29 * 100 is a little less than 29, so cutting it off would give 28. English is
    // still set here, as the last of the list.
    EXPECT_EQ(percentText(0.29 * 100, 2) + " " + percentText(0.29 * 100), "29.00% 29%");
}

// The letters from left to right, as they are drawn.
static std::string seen(const std::string& shown) {
    const Paragraph paragraph(shown, {});
    std::vector<std::pair<float, std::string>> letters;
    for (auto at = shown.begin(); at != shown.end();) {
        const auto start = at;
        utf8::unchecked::next(at);
        // Takes the place of each character by its bytes. What has no width is left out, so marks
        // that merely steer the direction do not show up in the result.
        for (const Rect& box : paragraph.boxes(size_t(start - shown.begin()), size_t(at - shown.begin())))
            if (box.width > 0) letters.emplace_back(box.x, std::string(start, at));
    }
    std::ranges::stable_sort(letters, {}, [](auto& letter) { return letter.first; });
    std::string line;
    for (auto& [x, letter] : letters) line += letter;
    return line;
}

TEST(Languages, FiguresAndNamesKeepTheirOrderAmongArabic) {
    Client client;
    setScript("ar");
    // seen gives the characters as stored, not their mirrored shapes, so the opening bracket of
    // "(دب 5)" comes out at the right.
    for (auto [written, drawn] : {std::pair("دب (OAK)Rowan", "(OAK)Rowan بد"), {"(OAK)Rowan دب", "بد (OAK)Rowan"},
             {"دب: 2026-05-31 18:30", "2026-05-31 18:30 :بد"}, {"دب +12%", "+12% بد"}, {"دب ￥30", "￥30 بد"},
             {"دب (دب 5)", ")5 بد( بد"}, {"12 / 400", "12 / 400"}, {"Who goes there?", "Who goes there?"}})
        EXPECT_EQ(seen(inOrder(written)), drawn) << written;
    EXPECT_EQ(seen(inOrder("VIP 4 ") + inOrder("(ELM)دب")), "بد(ELM) VIP 4") << "pieces of a line follow each other";
    setScript("fa");
    // Figures get Persian digits and signs, 1,012.5 becoming ۱٬۰۱۲٫۵, but the full stops of a date
    // stay.
    for (auto [written, drawn] : {std::pair("دب +1,012.5%", "+۱٬۰۱۲٫۵٪ بد"), {"2026.05.31 18:30", "۲۰۲۶.۰۵.۳۱ ۱۸:۳۰"},
             {"VIP 6 دب 1.5K", "۱٫۵K بد VIP 6"}})
        EXPECT_EQ(seen(inOrder(written)), drawn) << written;
    setScript("en");
    EXPECT_EQ(inOrder("(OAK)Rowan دب 5"), "(OAK)Rowan دب 5");
}

TEST(Languages, NoLineEndsWithinAShare) {
    Client client;
    const std::string words = withWholeShares("Saldırı (+%0,59)");
    const float whole = Paragraph(words, {}).size().width;
    // Each width is too narrow for the whole line, so it breaks, and the second line must begin
    // with the bracket, not within (+%0,59).
    for (float width = 0.7f * whole; width < whole - 1; ++width)
        EXPECT_EQ(words[Paragraph(words, {}, width).lineStart(1)], '(') << width;
}

TEST(Languages, ChineseHasWideSigns) {
    Client client;
    setScript("zh-Hant");
    // A wide colon swallows the space after it. A line in Latin letters, or a colon with nothing
    // before it, stays as it is.
    for (auto [written, shown] : {std::pair("剩餘: 3", "剩餘：3"), {"稅率8%: -1.0K", "稅率8%：-1.0K"},
             {"第1章： 新", "第1章：新"}, {"Oda: 1, 2", "Oda: 1, 2"}, {": 3", ": 3"}})
        EXPECT_EQ(withWideSigns(written), shown);
    setScript("en");
    EXPECT_EQ(withWideSigns("剩餘: 3"), "剩餘: 3");
}
