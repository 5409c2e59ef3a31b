#pragma once
#include "client/AbstractGameObject.h"
#include "game/media/sound/SoundAsset.h"
#include <functional>
#include <map>

class GTweenStep;
class MusicController;
class SoundManager;

/// One playing or pending sound.
class SoundTask : public AbstractGameObject {
public:
    SoundTask(SoundManager* manager, std::string soundId, SoundAsset* sound, double delay, int repeat);
    const std::string& getSoundId() const { return _soundId; }
    void play();
    void stop(); // one that has not begun never will
    bool isEnded() const { return _ended; }
    bool isLoop() const { return _repeat == SoundChannel::ENDLESS; }
    bool isPlaying() const { return _channel && !_ended; }
    void setVolume(double value);

protected:
    void dispose_protected() override;

private:
    WeakRef<SoundManager> _manager;
    std::string _soundId;
    Ref<SoundAsset> _sound;
    Ref<SoundChannel> _channel;
    int _repeat;
    bool _ended = false;
    WeakRef<GTweenStep> _delay;
};

/// What the music follows: where the player is. The core tells.
struct MusicSurroundings {
    std::function<std::string()> activeScreen;
    std::function<int()> lastRegion;
    std::function<std::vector<std::string>(int regionId)> campMusic, regionMusic;
};

/// Plays every sound and all music of the game by their ids.
class SoundManager : public AbstractGameObject {
public:
    // Ids of the shipped sounds; others come from the data of mines and figures
    static constexpr const char* SND_BTN = "snd_btn";
    static constexpr const char* SND_TAB = "snd_tab";
    static constexpr const char* SND_MIRROR = "snd_mirror";
    static constexpr const char* SND_POPUP_LEVEL_UP = "snd_popup_levelup";
    static constexpr const char* SND_QUEST_COMPLETED = "snd_popup_quest_completed";
    static constexpr const char* SND_MINE_COMPLETED = "snd_popup_mine_completed";
    static constexpr const char* SND_BUILDING_PLACED = "snd_building_placed";
    static constexpr const char* SND_TELEPORT_IN = "snd_teleport_in";
    static constexpr const char* SND_TELEPORT_OUT = "snd_teleport_out";
    static constexpr const char* SND_MAP = "ui_map";
    static constexpr const char* SND_DEBRIS = "SND_DEBRIS";
    static constexpr const char* SND_CAMP_WALK = "snd_camp_walk";
    static constexpr const char* SND_SHOP_QUICK_SWIPE = "SND_SHOP_QUICK_SWIPE";
    static constexpr const char* SND_LOWER_CAMP_QUICK_SWIPE = "SND_LOWER_CAMP_QUICK_SWIPE";
    static constexpr const char* SND_CLAIM_REWARD = "SND_CLAIM_REWARD";
    static constexpr const char* SND_BTN_2 = "SND_BTN_2";
    static constexpr const char* SND_CELEBRATE = "SND_CELEBRATE";
    static constexpr const char* SND_POPUP = "SND_POPUP";
    static constexpr const char* SND_MUSEUM_ENTER = "SND_MUSEUM_ENTER";
    static constexpr const char* SND_MUSEUM_ACHIEVEMENT = "SND_MUSEUM_ACHIEVEMENT";
    static constexpr const char* SND_KITCHEN_ENTER = "SND_KITCHEN_ENTER";
    static constexpr const char* SND_CARAVAN_ENTER = "SND_CARAVAN_ENTER";
    static constexpr const char* SND_METALLURG_ENTER = "SND_METALLURG_ENTER";
    static constexpr const char* SND_CLAIM = "SND_CLAIM";
    static constexpr const char* SND_CLAIM2 = "SND_CLAIM_2";
    static constexpr const char* SND_CLAIM3 = "SND_CLAIM_3";
    static constexpr const char* SND_CLAIM4 = "SND_CLAIM_4";
    static constexpr const char* SND_CLAIM5 = "SND_CLAIM_5";
    static constexpr const char* SND_CLAIM6 = "SND_CLAIM_6";
    static constexpr const char* SND_CLAIM7 = "SND_CLAIM_7";
    static constexpr const char* SND_RECIPE_CLAIM = "SND_RECIPE_CLAIM";
    static constexpr const char* SND_LEVEL_UP = "SND_LEVEL_UP";
    static constexpr const char* SND_CARAVAN_DONE = "SND_CARAVAN_DONE";
    static constexpr const char* SND_KITCHEN_DONE = "SND_KITCHEN_DONE";
    static constexpr const char* SND_METALLURG_DONE = "SND_METALLURG_DONE";
    static constexpr const char* SND_BUY_GEMS = "SND_BUY_GEMS";
    static constexpr const char* SND_LOOT_TOKEN = "snd_loot_token";
    static constexpr const char* SND_CONSUME_USABLE = "snd_consume_usable";
    static constexpr const char* SND_SHOP_BUY = "snd_shop_buy";
    static constexpr const char* SND_ENTER_FLOOR = "SND_ENTER_FLOOR";
    static constexpr const char* SND_RIZAVID_PIECE = "SND_RIZAVID_PIECE";
    static constexpr const char* SND_RIZAVID_COMPLETE = "SND_RIZAVID_COMPLETE";

    static constexpr int INFINITE_COUNT = -1;
    static constexpr int MUSIC_CAMP_ID = 0, MUSIC_GAME_ID = 1, MUSIC_MINE_ID = 2, MUSIC_LAST_ID = 2;
    static const std::vector<std::string> SNDS_CLAIMS_ALL;
    static std::string getRandomClaimSound();

    /// The flags are those of the game's configuration: 1 allows sounds, 1 allows music.
    SoundManager(int soundFlag, int musicFlag, MusicSurroundings surroundings);

    // Sounds
    /// `delay` in seconds; `repeat` is the number of plays. Null when nothing will be heard.
    Ref<SoundTask> playSound(const std::string& soundId, double delay = 0, int repeat = 0);
    void stopSound(SoundTask* task);
    void playDragSound(const std::string& soundId); // one loop at a time; it goes before the walk's
    void stopDragSound();
    void playWalkSound(const std::string& soundId);
    void stopWalkSound();
    void stopSounds(); // and pauses the music

    // Assets; creating one that exists gives null
    SoundAsset* createSoundAsset(const std::string& soundId, const std::string& file = "");
    SoundAsset* createMusicAsset(const std::string& musicId);
    SoundAsset* getSoundAsset(const std::string& id) const;
    SoundAsset* getMusicAsset(const std::string& id) const;
    SoundAsset* getSound(const std::string& soundId) const; // only a loaded one
    static bool isValidSoundId(const std::string& id) { return !id.empty(); }
    /// Calls back once when none of these is loading any more, loaded or not.
    void loadAssets(const std::vector<SoundAsset*>& assets, const Callback<>& callback);

    // Music
    void showScreen(const std::string& screenId); // each screen says so once it stands
    void setActiveMusicByScreen(const std::string& screenId);
    void onGameInitialized(); // no music before
    void setRegion(int regionId, bool playMusic = true);
    void setFloorMusic(const std::vector<std::string>& musicIds); // none: the region's
    void playMusic();
    void stopMusic();
    void pauseMusic();
    void pauseAll();
    void resumeAll();
    bool isMusicWanted() const { return _wasMusicInit && _musicEnabled && _musicOn && !_holds && !isDisposed(); }
    void hold(); // no music until it is released as often: a film has its own
    void release();

    // Asked by each sound before it begins, and told when it plays
    bool admit(const SoundTask& task);
    void balance();

    // The player's switches
    bool isSoundOn() const { return _soundOn; }
    bool isMusicOn() const { return _musicOn; }
    void setSoundOn(bool value);
    void setMusicOn(bool value);
    void dumpSoundSettings(); // stores them, whatever they are
    bool isSoundEnabled() const { return _soundEnabled; }
    bool isMusicEnabled() const { return _musicEnabled; }
    void onAppActivate();
    void onAppDeactivate();

protected:
    void dispose_protected() override;

private:
    struct Batch : Object {
        std::vector<WeakRef<SoundAsset>> waiting;
        Callback<> callback;
    };
    void assetLoaded(Batch& batch, SoundAsset* asset);
    void stopLoop(Ref<SoundTask>& loop);

    MusicSurroundings _surroundings;
    std::map<std::string, Ref<SoundAsset>> _soundAssets, _musicAssets;
    std::vector<Ref<SoundTask>> _tasks; // they play on though their callers forget them
    Ref<SoundTask> _currentDragSound, _currentWalkSound;
    Ref<MusicController> _musicController;
    std::vector<Ref<Batch>> _loadingQueue;
    bool _soundEnabled, _musicEnabled, _soundOn = true, _musicOn = true, _wasMusicInit = false;
    int _currentRegion = 0, _holds = 0;
    std::map<std::string, int64_t> _lastStarts; // milliseconds
};
