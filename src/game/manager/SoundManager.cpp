/*
 * Plays one music track at a time, effect sounds and voices, and loads files the asset manager
 * lacks. A sound that is held starts at once. Otherwise the request joins a waiting list; a load
 * takes over the whole list, and its end handler plays what is still wanted and starts the next
 * batch. _musicName holds the track wanted last, so the late file of a replaced track stays
 * silent. Voices go through speak(), which keeps them from talking over each other. The two
 * switches are stored in LocalStore whenever they are set.
 */
#include "game/manager/SoundManager.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/AssetId.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"
#include "platform/file/Assets.h"

namespace {

constexpr double kMusicVolume = 0.8;
constexpr double kVoiceKeepsOff = 0.85; // Of its length.

AssetManager* assets()
{
    const auto model = findModel<ModelGame>();
    return model ? model->assetManager.get() : nullptr;
}

String lowerCase(String name)
{
    for (char& letter : name)
        if (letter >= 'A' && letter <= 'Z')
            letter = static_cast<char>(letter + ('a' - 'A'));
    return name;
}

// The track that plays for it: the only one, where there is such.
String trackOf(const String& name)
{
    // Needs the game model to exist; playMusic() makes sure of that by testing assets() first.
    const String only = findModel<ModelGame>()->getOnlyMusic();
    return lowerCase(only.empty() ? name : only);
}

// "" when the manifest lists no such file.
String fileOf(std::string_view folder, const String& name)
{
    return isAssetId(name) ? Tools::getAssetsPath(String(folder) + name + String(SoundManager::EXT))
                           : String();
}

void noteMissing(const String& name)
{
    AssetManager::noteMissing("sound", name);
    EffectManager::instance().addBarrage("音效文件 " + name + " 不存在");
}

bool readSwitch(std::string_view key)
{
    const String stored = LocalStore::getString(key, false, true);
    // A switch that was never stored counts as on and is written as such. Of stored values only
    // "1" means on.
    if (stored.empty())
        LocalStore::setString(key, "1", false, true);
    return stored.empty() || stored == "1";
}

}

SoundManager& SoundManager::instance()
{
    static const Ref<SoundManager> manager = make<SoundManager>();
    return *manager;
}

SoundManager::SoundManager()
{
    // The setters write the values back, but no music starts here: there is no track yet and
    // _toPlay is false.
    setSound(readSwitch(LocalStore::SOUND));
    setMusic(readSwitch(LocalStore::MUSIC));
}

// Switches

void SoundManager::setSound(bool value)
{
    _isSound = value;
    LocalStore::setString(LocalStore::SOUND, value ? "1" : "0", false, true);
}

void SoundManager::setMusic(bool value, bool _toPlay)
{
    _isMusic = value;
    LocalStore::setString(LocalStore::MUSIC, value ? "1" : "0", false, true);
    if (!value)
        stopMusic();
    else if (_music && _musicChannel)
        startMusic(_musicChannel->positionMs(), _musicChannel->volume());
    else if (_music)
        startMusic(0, kMusicVolume);
    else if (_toPlay && findModel<ModelGame>())
        playMusic(findModel<ModelGame>()->getSoundCfg(), kMusicVolume, true);
}

// Music

void SoundManager::playMusic(const String& name, double vol, bool isReset, bool isGnore, double pos)
{
    if (!assets() || (!_isMusic && !isGnore) || (!isReset && name == _musicName))
        return;
    // The name is compared again once resolved, since a different spelling or the only track may
    // lead to what is set already.
    const String track = trackOf(name);
    if (!isReset && track == _musicName)
        return;
    // Set before the file is there, so that musicLoaded() can tell whether this track is still
    // wanted.
    _musicName = track;
    if (assets()->hasSound(track)) {
        _music = assets()->sound(track);
        startMusic(pos, vol);
        return;
    }
    if (fileOf(PATH_MUSIC, track).empty()) {
        noteMissing(track);
        return;
    }
    // What is asked for during a music load stays in the list until musicLoaded() starts the next
    // batch.
    _waitMusic.push_back({ track, vol, false });
    if (!assets()->isLoading())
        loadMusic();
}

void SoundManager::startMusic(double pos, double vol)
{
    if (_musicChannel) {
        // The listener goes before the stop, so that stopping the old channel cannot be taken for
        // the track's end and start it again.
        _musicChannel->off(SoundChannel::kEnded, this, &SoundManager::musicEnded);
        _musicChannel->stop();
    }
    _musicChannel = _music->play(pos, vol);
    // play() may give no channel, which is why users of _musicChannel test it.
    if (_musicChannel)
        _musicChannel->on(SoundChannel::kEnded, this, &SoundManager::musicEnded);
}

void SoundManager::musicEnded(Event&)
{
    if (_music && _musicChannel)
        startMusic(0, _musicChannel->volume());
}

void SoundManager::stopMusic(bool _musicNull)
{
    if (_musicNull)
        _music = nullptr;
    if (_musicChannel) {
        // Read before the stop; goon() starts again from this position.
        _musicPosition = _musicChannel->positionMs();
        _musicChannel->stop();
    }
}

void SoundManager::pause()
{
    stopSound();
    stopMusic();
}

void SoundManager::goon()
{
    if (_isMusic && _music && _musicChannel && !_musicChannel->isPlaying()) // Another may have begun.
        startMusic(_musicPosition, _musicChannel->volume());
}

double SoundManager::getMainMusicPos() const
{
    // Gives a position only while the current track is the game's only one. The test for an empty
    // name keeps "no track" from matching "no only track".
    const bool isOnly = _music && _musicChannel && findModel<ModelGame>() && !_musicName.empty()
        && _musicName == lowerCase(findModel<ModelGame>()->getOnlyMusic());
    return isOnly ? _musicChannel->positionMs() : 0;
}

// Effect sounds and voices

void SoundManager::playSound(const String& name, double vol, bool isAvatarSound, bool isBreak)
{
    if (name.empty() || !_isSound || !assets())
        return;
    const String sound = lowerCase(name);
    if (assets()->hasSound(sound)) {
        // Volume 0 asks for loading only, and the file is already here.
        if (vol == 0)
            return;
        if (isAvatarSound)
            speak(*assets()->sound(sound), vol, isBreak);
        else
            _soundChannel = assets()->sound(sound)->play(0, vol);
        return;
    }
    if (fileOf(isAvatarSound ? PATH_SOUND : PATH_MUSIC, sound).empty()) {
        noteMissing(sound);
        return;
    }
    _waitSound.push_back({ sound, vol, isAvatarSound });
    if (!assets()->isLoading())
        loadSounds();
}

void SoundManager::speak(Sound& voice, double vol, bool isBreak)
{
    const double now = Clock::sinceStart();
    // A break stops the running voice and skips the waiting time. Otherwise a voice of 2000 ms
    // started at 10000 keeps others off for 1700 ms: one at 11500 is dropped, one at 11800 plays.
    // A _lastTime of 0 means that none has spoken yet.
    if (isBreak)
        stopSound(true);
    else if (_lastTime && now - _lastTime < _lastAvatar)
        return;
    _avatarChannel = voice.play(0, vol);
    _lastAvatar = voice.lengthMs() * kVoiceKeepsOff;
    _lastTime = now;
    // Voices still loading were asked for before this one; with the list empty, soundsLoaded()
    // will not speak them late.
    _avatarSounds.clear();
}

void SoundManager::playAvatarSound(const String& soundId, double vol, bool isBreak)
{
    const String voice = lowerCase(soundId);
    if (fileOf(PATH_SOUND, voice).empty())
        return;
    // Noted before playing, as speak() empties the list. If the file must be loaded first, the
    // entry tells soundsLoaded() which voice came last.
    _avatarSounds.push_back(voice);
    playSound(voice, vol, true, isBreak);
}

void SoundManager::loadAvatarSounds(const Value& sounds, const Callback<void()>& fun)
{
    // There is room for one callback; a new call replaces one that has not run. The load below is
    // started even with nothing to fetch, because soundsLoaded() is what calls it.
    _loadFun = fun;
    if (!assets())
        return;
    for (const String& key : sounds.keys())
        if (const String voice = lowerCase(key);
            !assets()->hasSound(voice) && !fileOf(PATH_SOUND, voice).empty())
            _waitSound.push_back({ voice, 0, true });
    if (!assets()->isLoading())
        loadSounds();
}

void SoundManager::stopSound(bool isAvatar)
{
    // The member is emptied before the stop. Only the channel started last is held, so earlier
    // effect sounds that still play are not reached.
    if (const Ref<SoundChannel> channel = std::exchange(isAvatar ? _avatarChannel : _soundChannel, nullptr))
        channel->stop();
}

void SoundManager::playEffectSound(const String& effectId)
{
    EffectManager& effects = EffectManager::instance();
    effects.addEffectOne(effects.getAttrs(effectId));
}

// Files that the asset manager does not hold yet

void SoundManager::load(const Requests& requests, void (SoundManager::*done)())
{
    // Callers have tested assets() before, directly or in the callback below.
    for (const Request& request : requests)
        assets()->enqueue(fileOf(request.isAvatar ? PATH_SOUND : PATH_MUSIC, request.name));
    assets()->loadQueue({ this, [this, done](double progress) {
                             if (progress == 1 && assets()) // The game may have ended meanwhile.
                                 (this->*done)();
                         } });
}

void SoundManager::loadMusic()
{
    // Moving the list out lets new requests gather in _waitMusic while this batch loads.
    _loadMusic = std::exchange(_waitMusic, {});
    load(_loadMusic, &SoundManager::musicLoaded);
}

void SoundManager::musicLoaded()
{
    for (const Request& request : std::exchange(_loadMusic, {})) {
        // Skips tracks that were replaced meanwhile. A file that failed to load is skipped too, as
        // playMusic() would queue it again.
        if (request.name != _musicName || request.vol == 0 || !assets()->hasSound(request.name))
            continue;
        // Needs the reset, since the name equals _musicName and playMusic() would otherwise return
        // at once.
        playMusic(request.name, request.vol, true);
        break;
    }
    if (!_waitMusic.empty())
        loadMusic();
}

void SoundManager::loadSounds()
{
    _loadSound = std::exchange(_waitSound, {});
    load(_loadSound, &SoundManager::soundsLoaded);
}

// Of the voices only the last one that was asked for speaks; other sounds are heard from the next time on.
void SoundManager::soundsLoaded()
{
    // Both lists are taken out before anything plays: speak() clears _avatarSounds, while
    // voices.back() is still read in the loop.
    const Requests loaded = std::exchange(_loadSound, {});
    const std::vector<String> voices = std::exchange(_avatarSounds, {});
    for (const Request& request : loaded) {
        if (!voices.empty() && request.name == voices.back() && request.vol != 0
            && assets()->hasSound(request.name))
            playSound(request.name, request.vol, request.isAvatar);
    }
    if (!_waitSound.empty())
        loadSounds();
    // Emptied before the call, so that the callback can ask for more voices and set a new one.
    if (const Callback<void()> fun = std::exchange(_loadFun, {}))
        fun();
}
