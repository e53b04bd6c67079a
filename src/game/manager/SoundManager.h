#pragma once

#include "platform/sound/Sound.h"
#include "platform/value/Value.h"

// Music, effect sounds and the voices of heroes, and the player's two switches for them. Names are the files'
// without folder and extension, in any letter case.
class SoundManager final : public Object {
public:
    static constexpr std::string_view PATH_MUSIC = "assets/audio/";
    static constexpr std::string_view PATH_SOUND = "assets/sound/"; // Voices
    static constexpr std::string_view EXT = ".mp3";

    static SoundManager& instance();
    SoundManager(); // For tests; everything else uses the one instance.

    // Loops until it is stopped. The track that plays already goes on, unless it is reset. `isGnore` plays it
    // although music is off.
    void playMusic(
        const String& name, double vol = 0.8, bool isReset = false, bool isGnore = false, double pos = 0);
    // Of voices one speaks at a time; another one is dropped for most of that time, or breaks it off.
    void playSound(const String& name, double vol = 0.8, bool isAvatarSound = false, bool isBreak = false);
    void playAvatarSound(const String& soundId, double vol = 1.4, bool isBreak = false);
    void loadAvatarSounds(const Value& sounds, const Callback<void()>& fun = {}); // The keys are voices.
    void clickSound() { playSound("btn1"); }
    void playEffectSound(const String& effectId);

    bool isSound() const { return _isSound; }
    bool isMusic() const { return _isMusic; }
    void setSound(bool value);
    void setMusic(bool value, bool _toPlay = false); // `_toPlay`: the city's music when there is no other.

    void stopSound(bool isAvatar = false);
    void stopMusic(bool _musicNull = false); // Goes on from there later; or forgets the track.
    void pause(); // The application leaves the front,
    void goon(); // and comes back.
    bool isMusicExisit() const { return static_cast<bool>(_music); }
    double getMainMusicPos() const;
    void setMusicName(const String& value) { _musicName = value; }

private:
    struct Request {
        String name;
        double vol; // 0 only loads it.
        bool isAvatar;
    };
    using Requests = std::vector<Request>;

    void startMusic(double pos, double vol);
    void musicEnded(Event& event);
    void speak(Sound& voice, double vol, bool isBreak);
    void loadMusic();
    void musicLoaded();
    void loadSounds();
    void soundsLoaded();
    void load(const Requests& requests, void (SoundManager::*done)());

    bool _isSound = true;
    bool _isMusic = true;
    Ref<Sound> _music;
    String _musicName; // Set while its file is still on its way, too.
    Ref<SoundChannel> _musicChannel; // Kept after a stop.
    double _musicPosition = 0;
    Ref<SoundChannel> _soundChannel;
    Ref<SoundChannel> _avatarChannel;
    double _lastTime = 0; // Of the last voice, since the start of the application.
    double _lastAvatar = 0; // How long it keeps others off, in ms.
    Requests _waitSound, _waitMusic; // Asked for during a load.
    Requests _loadSound, _loadMusic; // On their way.
    std::vector<String> _avatarSounds; // Asked for since the last voice.
    Callback<void()> _loadFun;
};
