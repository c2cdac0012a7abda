// Music and effects by name. Never fails: a missing file or device is silence.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Audio {
// Both switches are kept from run to run.
bool isMusicOn();
bool isEffectOn();
void setMusicOn(bool on);  // off stops the music; on starts none
void setEffectOn(bool on);

void playMusic(std::string_view name, bool loop = false);  // sound/music/<name>.mp3, in place of what plays
void preloadMusic(std::string_view name);

// sound/effect/<name>.mp3; an empty name is silence. The id is for stopEffect.
std::optional<int> playEffect(std::string_view name, bool loop = false);
void stopEffect(int id);
void preloadEffects(std::vector<std::string> names);  // one every 0.1 s
}  // namespace Audio
