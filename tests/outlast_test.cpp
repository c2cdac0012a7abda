// What the game outlasts: pictures made to harm, broken files, clocks set wrong, a second client, a full disk.
#include "engine/codec.h"
#include "engine/files.h"
#include "engine/pixels.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "server/server.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

namespace {
// Gives each test an empty writable folder of its own and removes it afterwards. The process id in
// its name keeps test programs that run side by side apart.
class Outlast : public testing::Test {
protected:
    Outlast() {
        std::filesystem::remove_all(folder);
        files::setWritable(folder);
    }
    ~Outlast() override { std::filesystem::remove_all(folder); }

    // One run of the game in which the player gets a piece of gold. Gives what he has, and the world's time.
    static std::pair<int64_t, int64_t> play(std::string* trouble = nullptr) {
        // Each call makes a new server, so whatever a run knows of the last one comes from the
        // folder. The gold is raised after the login is answered, and the next run finds it only
        // if it is saved after that.
        GameServer server;
        server.onTrouble = [&](GameServer::Trouble what) {
            if (trouble) *trouble += what == GameServer::Trouble::Broken ? "broken " : "not saved ";
        };
        EXPECT_TRUE(server.start());
        server.answer("User_Login", {});
        return {++server.player().gold, server::now()};
    }

    const std::string folder = testing::TempDir() + "outlast" + std::to_string(getpid());
};
}  // namespace

TEST(Pixels, APictureThatWouldTakeMinutesIsRefused) {
    // 4096 pixels a side, and scans of 34 bytes that go over all of them.
    const auto plain = [](const char* text) { return *codec::fromBase64(text); };
    const std::string head =
                          plain(
                              "/9j/2wBDABAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQ"
                              "EBAQEBD/wgALCBAAEAABAREA/8QAFAABAAAAAAAAAAAAAAAAAAAAAP/EABUQAQEAAAAAAAAAAAAAAAAAAOAA") +
                          plain("/9oACAEBAAAAAA==") + std::string(32768, '\0'),
                      scan = plain("/9oACAEBAAE/AH/+/wD9/wD7/wD3/wDv/wDf/wC//wCqqg==");
    // The size of the file tells little of the work: 1500 scans add just 51,000 bytes, yet each
    // goes over 16,777,216 pixels, about 25 billion in all.
    const auto with = [&](int scans) {
        std::string picture = head;
        while (scans--) picture += scan;
        return picture + "\xFF\xD9";
    };
    EXPECT_TRUE(tamePicture(with(1500)).empty());
    const std::string tamed = tamePicture(with(3));
    EXPECT_TRUE(tamed.starts_with("\x89PNG")) << "large ones are kept smaller";
}

TEST_F(Outlast, BrokenSettings) {
    // Using the store while no folder is set makes it let go of its file. The next use then reads
    // from disk again, not from memory.
    const auto close = [&] {
        files::setWritable("");
        store::text("any");
        files::setWritable(folder);
    };
    // 200 values of 40 bytes and their keys come to 9,090 bytes, enough for the gap below, which
    // blanks bytes 4096 to 8191.
    for (int i = 0; i < 200; ++i) store::set("key" + std::to_string(i), std::string(40, 'x'));
    close();
    EXPECT_EQ(store::text("key7").size(), 40u);
    close();
    const std::string whole = *files::read("settings.db");
    std::string noise = whole, gap = whole;
    for (size_t i = 0; i < noise.size(); i += 7) noise[i] = char(i);
    std::fill_n(gap.begin() + 4096, 4096, '\0');
    for (auto& broken : {whole.substr(0, 5000), whole.substr(0, 8000), noise, gap, std::string("none")}) {
        close();
        files::write("settings.db", broken);
        // The first use after the swap has to find the damage, set the file aside unchanged and
        // begin a new one that can be written at once.
        store::set("new", "kept");
        EXPECT_TRUE(store::wereBroken());
        close();
        EXPECT_EQ(store::text("new"), "kept");
        EXPECT_EQ(files::read("settings.db.broken"), broken);
    }
}

TEST_F(Outlast, ABrokenWorld) {
    std::string trouble;
    const int64_t gold = play().first;
    EXPECT_EQ(play(&trouble).first, gold + 1);
    EXPECT_EQ(trouble, "");
    const std::string whole = *files::read("server.json"), half = whole.substr(0, whole.size() / 2);
    files::write("server.json", half);
    EXPECT_EQ(play(&trouble).first, gold);
    EXPECT_EQ(trouble, "broken ");
    EXPECT_EQ(files::read("server.json.broken"), half);

    // It can be read, but not entered.
    for (const std::string lost : {"\"lastLoadTime\":", "\"defenseValue\":", "\"code\":400000,"}) {
        std::string without = whole;
        // Turns "lastLoadTime" into "_astLoadTime", for example: the text stays valid JSON of the
        // same length, but the key is missing. The search ends because a changed key no longer
        // matches.
        for (size_t at; (at = without.find(lost)) != without.npos;) without[at + 1] = '_';
        files::write("server.json", without);
        trouble.clear();
        play(&trouble);
        EXPECT_EQ(trouble, "broken ") << lost;
    }

    // What an older table has known, and what none has.
    std::string older = whole;
    // Puts two pieces in front of those already there, hence the comma at the end: one with code 1
    // and one with quality 99. The world must still open, giving gold + 2, where a fresh one would
    // give gold.
    older.replace(older.find("\"equips\":{"), 10,
        R"("equips":{"77":{"id":77,"code":1,"state":1},"78":{"id":78,"code":500002,"state":1,"quality":99},)");
    older.replace(older.find("\"type\":15,"), 10, "\"type\":0,");  // an honor city that nobody would find
    files::write("server.json", older);
    EXPECT_EQ(play().first, gold + 2);
}

TEST_F(Outlast, ClocksSetWrong) {
    int64_t time = play().second;
    // Moves the device's clock, plays once more and gives the difference between the world's time
    // now and at the last run.
    const auto passed = [&](int64_t device) {  // in the world, while the device's clock went on so far
        setWallTime(wallTime() + device);
        const int64_t before = std::exchange(time, play().second);
        return time - before;
    };
    EXPECT_EQ(passed(90 * MINUTE), 90 * MINUTE);
    EXPECT_EQ(passed(-DAY), 0);
    EXPECT_EQ(passed(5 * MINUTE), 5 * MINUTE);
    // Of a long leap only 6 whole days count, but the 5 hours stay. A clock set back adds nothing,
    // and time then runs on from the new setting.
    EXPECT_EQ(passed(365 * DAY + 5 * HOUR), 6 * DAY + 5 * HOUR) << "it stays the same time of day";
    EXPECT_EQ(passed(-365 * DAY), 0);
    EXPECT_EQ(passed(MINUTE), MINUTE) << "nobody waits for a year";
}

TEST_F(Outlast, ASecondClientAndAFullDisk) {
    EXPECT_TRUE(files::claim());
    EXPECT_FALSE(files::claim());

    store::set("language", "temp_de");
    files::setWritable("");
    store::text("any");  // closed
    files::setWritable(folder);

    const int64_t gold = play().first;
    rlimit before{}, full{1000, 1000};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit drops to 1000 bytes. A lowered hard limit could not be raised again
    // without privileges.
    full.rlim_max = before.rlim_max;
    // By default this signal ends the process when a file outgrows the limit; ignored, it lets the
    // write fail with an error as on a full disk.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    std::string trouble;
    play(&trouble);
    EXPECT_EQ(store::text("language"), "temp_de");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(trouble, "not saved ");
    // The run on the full disk raised the gold too but could not save it, so this one starts from
    // the same world and reaches the same sum.
    EXPECT_EQ(play().first, gold + 1) << "the old world is whole";
}
