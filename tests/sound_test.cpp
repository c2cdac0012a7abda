/*
 * Plays music and effects through Audio and reads from SDL_mixer itself what is sounding, and from
 * the captured log what was complained about.
 */
#include "engine/sound.h"

#include "engine/files.h"
#include "engine/store.h"

#include <gtest/gtest.h>

#include <SDL_mixer.h>

TEST(Audio, PlaysByNameAndFollowsTheSwitches) {
    std::vector<std::string> lines;
    captureLog([&](const std::string& line) { lines.push_back(line); });
    Mix_HaltChannel(-1);  // what other tests have left playing
    Audio::setMusicOn(true);
    Audio::setEffectOn(true);
    Audio::playMusic("main", true);
    EXPECT_TRUE(Mix_PlayingMusic());
    Audio::setMusicOn(false);
    EXPECT_FALSE(Mix_PlayingMusic());
    // Music asked for while the switch is off is forgotten, not kept for later, so switching it on
    // again starts nothing.
    Audio::playMusic("world", true);
    Audio::setMusicOn(true);
    EXPECT_FALSE(Mix_PlayingMusic());
    EXPECT_TRUE(store::flag("fhl_is_music_on"));

    auto first = Audio::playEffect("sound40", true), second = Audio::playEffect("sound40", true);
    ASSERT_TRUE(first && second);
    Audio::stopEffect(*first);
    Audio::stopEffect(*first);
    EXPECT_EQ(Mix_Playing(-1), 1);
    auto third = Audio::playEffect("sound53", true);  // takes the first one's channel
    // This handle is out of date: stopping it must not silence the third sound, which has its
    // channel now.
    Audio::stopEffect(*first);
    EXPECT_EQ(Mix_Playing(-1), 2);
    Audio::stopEffect(*second);
    Audio::stopEffect(*third);
    EXPECT_EQ(Mix_Playing(-1), 0);

    Audio::setEffectOn(false);
    EXPECT_FALSE(Audio::playEffect("sound40"));
    Audio::setEffectOn(true);
    EXPECT_FALSE(Audio::playEffect(""));
    // Neither the switch nor an empty name is worth a line in the log.
    EXPECT_TRUE(lines.empty()) << testing::PrintToString(lines);
    EXPECT_FALSE(Audio::playEffect("no such sound"));
    EXPECT_EQ(lines.size(), 1u);
    captureLog(nullptr);
}
