/*
 * Plays music and effects through SDL_mixer, on one device that opens on first use. Playing checks
 * the stored switch, then takes the sound from a cache by name, which loads it on the first
 * request. Without a device the look-up yields null and nothing is played. Effects get rising ids,
 * noted per channel, through which they can be stopped.
 */
#include "engine/sound.h"

#include "engine/files.h"
#include "engine/store.h"
#include "engine/timer.h"

#include <SDL_mixer.h>

static constexpr auto MUSIC_KEY = "fhl_is_music_on", EFFECT_KEY = "fhl_is_effect_on";

namespace {
struct Device {
    Device() {
        open = Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
        if (open) playing.resize(size_t(Mix_AllocateChannels(24)));
        else log("No sound: {}", Mix_GetError());
    }
    bool open;
    std::vector<int> playing;  // the id of the last effect of each channel
    int lastId = 0;
    std::unordered_map<std::string, Mix_Music*> music;
    std::unordered_map<std::string, Mix_Chunk*> effects;
};
}  // namespace

// Opened with the first sound, and never closed: the sound thread may outlive main.
static Device& device() {
    static Device& one = *new Device;
    return one;
}

// Loaded once; a missing file stays a silent gap.
template <class Sound, class Load>
static Sound* find(
    std::unordered_map<std::string, Sound*>& loaded, std::string_view folder, std::string_view name, Load load) {
    if (!device().open) return nullptr;
    // The entry is made as null before loading, so a missing file is searched for and logged once,
    // and later calls get the null at once.
    auto [entry, isNew] = loaded.try_emplace(std::string(name));
    if (!isNew) return entry->second;
    std::string path = files::find(fmt::format("sound/{}/{}.mp3", folder, name));
    if (path.empty()) path = files::find(fmt::format("sound/{}/{}.ogg", folder, name));
    if (!path.empty()) entry->second = load(path.c_str());
    if (!entry->second) log("There is no sound {}/{}", folder, name);
    return entry->second;
}

static Mix_Music* findMusic(std::string_view name) { return find(device().music, "music", name, Mix_LoadMUS); }

static Mix_Chunk* findEffect(std::string_view name) {
    return find(device().effects, "effect", name, [](const char* path) { return Mix_LoadWAV(path); });
}

bool Audio::isMusicOn() { return store::flag(MUSIC_KEY, true); }
bool Audio::isEffectOn() { return store::flag(EFFECT_KEY, true); }

void Audio::setMusicOn(bool on) {
    if (on != isMusicOn()) store::set(MUSIC_KEY, on);
    if (on) return;
    for (auto& [name, music] : device().music) Mix_FreeMusic(music);  // stops it too
    // The cached pointers are dead now, so the next playMusic has to load afresh.
    device().music.clear();
}

void Audio::setEffectOn(bool on) {
    if (on != isEffectOn()) store::set(EFFECT_KEY, on);
}

void Audio::playMusic(std::string_view name, bool loop) {
    if (!isMusicOn()) return;
    Mix_Music* music = findMusic(name);
    if (music) Mix_PlayMusic(music, loop ? -1 : 1);
    else if (device().open) Mix_HaltMusic();
}

void Audio::preloadMusic(std::string_view name) { findMusic(name); }

std::optional<int> Audio::playEffect(std::string_view name, bool loop) {
    if (name.empty() || !isEffectOn()) return {};
    Mix_Chunk* effect = findEffect(name);
    // For channels the number counts repeats after the first play, so 0 is once; for music 1 is
    // once.
    int channel = effect ? Mix_PlayChannel(-1, effect, loop ? -1 : 0) : -1;
    if (channel < 0) return {};
    return device().playing[size_t(channel)] = ++device().lastId;
}

void Audio::stopEffect(int id) {
    auto& playing = device().playing;
    // An id that a newer effect has overwritten isn't found: if 5 played on channel 3 and 9 took
    // the channel over, stopping 5 leaves 9 alone.
    auto channel = std::find(playing.begin(), playing.end(), id);
    if (channel != playing.end()) Mix_HaltChannel(int(channel - playing.begin()));
}

void Audio::preloadEffects(std::vector<std::string> names) {
    log("Preloading {} effects", names.size());
    // Counted before the names move into the timer's function, which leaves none here to count.
    int count = int(names.size());
    auto next = [names = std::move(names), i = size_t{0}]() mutable { findEffect(names[i++]); };
    if (count) every(nullptr, 0.1, next, count);
}
