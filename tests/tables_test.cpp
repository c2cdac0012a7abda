/*
 * Checks the game's data as a whole: every table file in res/config, and the text numbers that
 * sources and layouts mention. A table written with faults shows how each kind is reported. The
 * paths are relative, so the tests have to run in the folder that holds src and res.
 */
#include "engine/files.h"
#include "tables/amount.h"
#include "tables/text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

TEST(Tables, EveryFileIsSoundAndAllThatItRefersToExists) {
    // The tables checked so far. A new language brings further tables, and check then looks at
    // those alone.
    std::set<std::string> read;
    auto check = [&read] {
        for (auto* table : TableFile::all())
            if (read.insert(table->name()).second)
                for (auto& fault : table->check()) ADD_FAILURE() << fault;
    };
    check();
    for (auto& file : std::filesystem::directory_iterator("res/config")) {
        const std::string name = file.path().stem();
        // The language has to be set before the next line asks who reads its file.
        if (name.starts_with("temp_")) setLanguage(name), check();
        EXPECT_TRUE(read.contains(name) || file.path().extension() != ".tsv") << "nobody reads " << file.path();
    }
    // Later tests in this process expect English texts.
    setLanguage("temp_en");
}

// Has one column for each kind of value whose faults are told apart below.
struct BrokenRow {
    int code = 0;
    TextId name;
    TextForm<1> goal;
    List<Amount, ';'> cost;
    PrizeAmount prize;
    PictureName<"icon/{}.png"> icon;
    FIELDS(code, name, goal, cost, prize, icon)
};

TEST(Tables, AFaultIsNamedByFileLineAndColumn) {
    const std::string folder = testing::TempDir() + "broken_table";
    files::setWritable(folder);
    files::write("config/broken.tsv",
        "code\tname\tgoal\tcost\tprize\ticon\tnote\n"
        "1\t102000\t105667\t200001,5;200002,1\tgold,5\tsmall_time_icon1\n"
        "2\t99\t102000\t200001,5;299999,1\tglod,5\ticon_fool\n"
        "3\t105667\t\t200001,x;200001,5,7\n"
        "\n"
        "3\n"
        "4.5\n");
    Table<BrokenRow> table("broken");
    auto faults = table.check();
    std::filesystem::remove_all(folder);
    EXPECT_EQ(faults, (std::vector<std::string>{
                          "broken.tsv:1: nobody reads the column note",
                          "broken.tsv:4: cost: \"x\" is no number",
                          "broken.tsv:4: cost: \"7\" is too much",
                          "broken.tsv:6: code: 3 stands twice",
                          "broken.tsv:7: code: 4.5 is no whole number",
                          "broken.tsv:3: name: there is no text 99",
                          "broken.tsv:3: cost: there is no 299999 in tempGoods",
                          "broken.tsv:3: prize: there is no glod in tempGoods",
                          "broken.tsv:3: icon: there is no picture icon/icon_fool.png",
                          "broken.tsv:4: name: text 105667 takes 1 values and gets 0",
                      }));
    table.add({{"code", 5}, {"cost", "200001,7;200002,1"}});
    EXPECT_EQ(table[5].cost.front().count, 7);
    // A cost of 0 means no cost at all, not an amount of something called 0.
    table.add({{"code", 6}, {"cost", "0"}});
    EXPECT_TRUE(table[6].cost.empty());
}

// The number of values in a call from its first argument on: "102104, name)" has one.
static int valuesIn(std::string_view call) {
    int depth = 0, values = 0;
    bool quoted = false;
    for (char c : call) {
        // Commas in quotes or inner brackets separate nothing: 102104, f(a, b), "x,y") has two
        // values. The bracket that takes the depth below 0 closes the call itself.
        quoted ^= c == '"';
        if (quoted) continue;
        if (c == '(' || c == '{' || c == '[') ++depth;
        if ((c == ')' || c == '}' || c == ']') && --depth < 0) break;
        values += c == ',' && !depth;
    }
    return values;
}

// Calls f with the file and what follows each mark in it.
template <class F>
static void afterEach(std::string_view mark, const char* folder, std::string_view ending, F f) {
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ending) continue;
        std::stringstream bytes;
        bytes << std::ifstream(entry.path()).rdbuf();
        std::string file = bytes.str();
        for (size_t at = 0; (at = file.find(mark, at)) != file.npos;) {
            char before = at ? file[at - 1] : ' ';
            at += mark.size();
            // After a letter, digit, underscore or dot the mark is the end of another name or a
            // method, such as value.text(, and doesn't count.
            if (!std::isalnum(before) && before != '_' && before != '.')
                f(entry.path(), std::string_view(file).substr(at));
        }
    }
}

TEST(Tables, CodeAndLayoutsGiveEachTextTheValuesThatItTakes) {
    afterEach("text(", "src", ".cpp", [](auto& file, std::string_view call) {
        // The view reaches to the end of the file's string, so its closing zero stops atoi at the
        // latest. A call with a variable in place of the number gives 0 and is passed over.
        int id = std::atoi(call.data()), values = valuesIn(call);
        if (!id) return;
        EXPECT_EQ(refs::missingText(id, values), "") << file;
        // Satisfied with this many values but not with one less: together that means exactly as
        // many as the text takes.
        EXPECT_TRUE(!values || refs::missingText(id, values - 1) != "") << file << ": too many for " << id;
    });
    // Layouts give no values. Ten are granted here so that placeholders aren't faulted and what
    // counts is whether the text exists.
    afterEach("@", "res", ".xml",
        [](auto& file, std::string_view id) { EXPECT_EQ(refs::missingText(std::atoi(id.data()), 10), "") << file; });
}
