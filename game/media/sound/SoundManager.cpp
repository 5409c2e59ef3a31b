/*
 * Turns sound ids into playing sounds, and the player's screen and region into music. playSound
 * looks up a loaded asset and wraps one playing in a SoundTask; the task asks admit just before
 * its channel starts, and balance then shares the loudness among the sounds that do not loop. Both
 * work on _tasks, which also keeps sounds alive when their callers drop them. Music is left to the
 * controller, which is started or resumed here only while isMusicWanted holds, so
 * onGameInitialized has to come first. Assets are loaded in batches that wait in _loadingQueue
 * until none of their assets is outstanding.
 */
#include "game/media/sound/SoundManager.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/tween/GTween.h"
#include "game/media/assets/EmbeddedSounds.h"
#include "game/media/sound/MusicController.h"
#include <algorithm>

namespace {

struct ShippedSound {
    const char* id;
    const char* file;
};
using S = SoundManager;
using E = EmbeddedSounds;
// Each id may stand here once, since createSoundAsset ignores a second row with a known id. Two
// ids may share a file, as the two quick swipes do; each then has its own asset and its own entry
// in _lastStarts.
constexpr ShippedSound SHIPPED[] = {{S::SND_BTN, E::_snd_btn},
                                    {S::SND_TAB, E::_snd_tab},
                                    {S::SND_MIRROR, E::_snd_mirror},
                                    {S::SND_POPUP_LEVEL_UP, E::_snd_popup_level_up},
                                    {S::SND_QUEST_COMPLETED, E::_snd_popup_quest_completed},
                                    {S::SND_MINE_COMPLETED, E::_snd_popup_mine_completed},
                                    {S::SND_BUILDING_PLACED, E::_snd_building_placed},
                                    {S::SND_TELEPORT_IN, E::_snd_teleport_in},
                                    {S::SND_TELEPORT_OUT, E::_snd_teleport_out},
                                    {S::SND_MAP, E::SND_MAP},
                                    {S::SND_DEBRIS, E::SND_DEBRIS},
                                    {S::SND_CAMP_WALK, E::_snd_walk_solid},
                                    {S::SND_SHOP_QUICK_SWIPE, E::_snd_ui_tab},
                                    {S::SND_LOWER_CAMP_QUICK_SWIPE, E::_snd_ui_tab},
                                    {S::SND_CLAIM_REWARD, E::_snd_ui_button_2},
                                    {S::SND_BTN_2, E::SND_BTN_2},
                                    {S::SND_CELEBRATE, E::SND_CELEBRATE},
                                    {S::SND_POPUP, E::_snd_ui_pop},
                                    {S::SND_MUSEUM_ENTER, E::_snd_museum_enter},
                                    {S::SND_MUSEUM_ACHIEVEMENT, E::_snd_museum_done},
                                    {S::SND_KITCHEN_ENTER, E::_snd_kitchen_enter},
                                    {S::SND_CARAVAN_ENTER, E::_snd_caravan_enter},
                                    {S::SND_METALLURG_ENTER, E::_snd_metallurg_enter},
                                    {S::SND_CLAIM, E::_snd_ui_claim},
                                    {S::SND_CLAIM2, E::_snd_ui_claim2},
                                    {S::SND_CLAIM3, E::_snd_ui_claim3},
                                    {S::SND_CLAIM4, E::_snd_ui_claim4},
                                    {S::SND_CLAIM5, E::_snd_ui_claim5},
                                    {S::SND_CLAIM6, E::_snd_ui_claim6},
                                    {S::SND_CLAIM7, E::_snd_ui_claim7},
                                    {S::SND_RECIPE_CLAIM, E::SND_ui_claimItem},
                                    {S::SND_LEVEL_UP, E::SND_ui_level},
                                    {S::SND_CARAVAN_DONE, E::SND_caravan_done},
                                    {S::SND_KITCHEN_DONE, E::SND_kitchen_done},
                                    {S::SND_METALLURG_DONE, E::SND_workshop_done},
                                    {S::SND_BUY_GEMS, E::SND_ui_buy_gems},
                                    {S::SND_LOOT_TOKEN, E::_snd_loot_token},
                                    {S::SND_CONSUME_USABLE, E::_snd_consume_usable},
                                    {S::SND_SHOP_BUY, E::_snd_shop_buy},
                                    {S::SND_ENTER_FLOOR, E::SND_ENTER_FLOOR},
                                    {S::SND_RIZAVID_PIECE, E::SND_RIZAVID_PIECE},
                                    {S::SND_RIZAVID_COMPLETE, E::SND_RIZAVID_COMPLETE},
                                    {"puzzle_slide", "assets/sounds/puzzle_slide.ogg"}};

constexpr double MUSIC_VOLUME = 0.5;

PersistentStorageService& settings() { return PersistentStorageService::instance(); }

} // namespace

const std::vector<std::string> SoundManager::SNDS_CLAIMS_ALL = {SND_CLAIM,  SND_CLAIM2, SND_CLAIM3, SND_CLAIM4,
                                                                SND_CLAIM5, SND_CLAIM6, SND_CLAIM7};

// The bound is the size of the list, so an id added to SNDS_CLAIMS_ALL is drawn without a change
// here.
std::string SoundManager::getRandomClaimSound() {
    return SNDS_CLAIMS_ALL[size_t(Random::below(int(SNDS_CLAIMS_ALL.size())))];
}

// Only a flag of exactly 1 allows sounds or music; 0 and 2 both forbid them. The controller is
// made last, when the assets and switches it can reach through the manager are already set.
SoundManager::SoundManager(int soundFlag, int musicFlag, MusicSurroundings surroundings)
    : _surroundings(std::move(surroundings)), _soundEnabled(soundFlag == 1), _musicEnabled(musicFlag == 1) {
    for (const ShippedSound& sound : SHIPPED) createSoundAsset(sound.id, sound.file);
    _soundOn = settings().getBool("settings_sound", true);
    _musicOn = settings().getBool("settings_music", true);
    _musicController = make<MusicController>(this);
}

void SoundManager::dispose_protected() {
    _musicController->dispose(); // silent at once, whatever the switches say
    // Dropping these references stops nothing; the loop over _tasks below does that.
    _currentDragSound = _currentWalkSound = nullptr;
    // The list is emptied before its tasks are disposed, so the loop runs over a copy that nothing
    // else can change. Tasks go before the assets they play.
    for (const Ref<SoundTask>& task : std::exchange(_tasks, {})) task->dispose();
    for (auto* assets : {&_soundAssets, &_musicAssets})
        for (const auto& [id, asset] : *assets) asset->dispose();
    _loadingQueue.clear();
    AbstractGameObject::dispose_protected();
}

// Sounds

Ref<SoundTask> SoundManager::playSound(const std::string& soundId, double delay, int repeat) {
    if (!_soundEnabled || !_soundOn || !isValidSoundId(soundId) || isDisposed()) return nullptr;
    // Only an id without an asset is worth a warning. A known sound that is still loading, or
    // failed to, gives null quietly.
    if (!_soundAssets.contains(soundId)) MurroError::warning("SoundManager.playSound", "unknown sound " + soundId);
    SoundAsset* asset = getSound(soundId);
    if (!asset) return nullptr;
    // Without a delay the task plays inside its constructor, so admit counts the others before
    // this one is in _tasks.
    Ref<SoundTask> task = make<SoundTask>(this, soundId, asset, delay, repeat);
    // Ended tasks are swept out here and nowhere else before disposal, so a finished one may stay
    // in the list until the next sound is asked for.
    std::erase_if(_tasks, [](const Ref<SoundTask>& last) { return last->isEnded(); });
    _tasks.push_back(task);
    balance();
    // A task that admit refused, or that got no channel, has ended already, and the caller gets
    // null.
    return task->isEnded() ? nullptr : task;
}

/// Of one sound that is asked for many times at once, one is enough; and what the player digs up must not drown his taps.
bool SoundManager::admit(const SoundTask& task) {
    constexpr int64_t AT_ONCE = 50; // milliseconds
    constexpr int MOST = 6;
    // Loops are bound by neither limit and leave no start time behind.
    if (task.isLoop()) return true;
    // An id that never played gets an entry of 0 here, which lies so far back that its first play
    // passes.
    int64_t now = Clock::utcMilliseconds(), &last = _lastStarts[task.getSoundId()];
    if (now >= last && now - last < AT_ONCE) return false; // the clock may have been set back
    auto isHeard = [](const Ref<SoundTask>& other) { return other->isPlaying() && !other->isLoop(); };
    // Six sounds may be heard at once and a seventh is refused, unless it is the button's. The
    // button still has to keep the 50 milliseconds, and while it plays it counts against the
    // others.
    if (std::count_if(_tasks.begin(), _tasks.end(), isHeard) >= MOST && task.getSoundId() != SND_BTN) return false;
    // Only an admitted start moves the time. With starts asked for at 0, 30 and 60 milliseconds
    // the second is refused and the third passes; if the refusal counted too, a steady stream of
    // requests would stay silent.
    last = now;
    return true;
}

/// Together they are no louder than a loudspeaker can be.
void SoundManager::balance() {
    constexpr double TOGETHER = 1.4; // no file is at its loudest all the time
    std::vector<SoundTask*> heard;
    for (const Ref<SoundTask>& task : _tasks)
        if (task->isPlaying() && !task->isLoop()) heard.push_back(task);
    // One sound plays at 1, two at 0.7 each, seven at 0.2 each. When one ends the rest stay as
    // they are until the next balance. With none heard the loop does not run, so nothing is
    // divided by zero.
    for (SoundTask* task : heard) task->setVolume(std::min(1.0, TOGETHER / double(heard.size())));
}

void SoundManager::stopLoop(Ref<SoundTask>& loop) {
    // The member is emptied before the task stops, so whatever the stop sets off already finds no
    // current loop.
    if (Ref<SoundTask> task = std::exchange(loop, nullptr)) task->stop();
}

void SoundManager::stopSound(SoundTask* task) {
    if (!task || isDisposed()) return;
    // An ended task may be gone from _tasks, and then the member cleared below could hold the last
    // reference to it.
    Ref<SoundTask> held = task;
    if (_currentDragSound.get() == task) _currentDragSound = nullptr;
    if (_currentWalkSound.get() == task) _currentWalkSound = nullptr;
    held->stop();
}

void SoundManager::playDragSound(const std::string& soundId) {
    // Asking again for the same sound lets its loop run on instead of starting it over, so this
    // may be called on every move. If playSound gave null the member is empty and the next call
    // tries again.
    if (_currentDragSound && _currentDragSound->getSoundId() == soundId) return;
    stopLoop(_currentDragSound);
    _currentDragSound = playSound(soundId, 0, INFINITE_COUNT);
}

void SoundManager::playWalkSound(const std::string& soundId) {
    // A walk asked for during a drag is dropped, not queued, so it must be asked for again
    // afterwards. A walk loop that already runs is left alone.
    if (_currentDragSound || (_currentWalkSound && _currentWalkSound->getSoundId() == soundId)) return;
    stopLoop(_currentWalkSound);
    _currentWalkSound = playSound(soundId, 0, INFINITE_COUNT);
}

void SoundManager::stopDragSound() { stopLoop(_currentDragSound); }
void SoundManager::stopWalkSound() { stopLoop(_currentWalkSound); }

void SoundManager::stopSounds() {
    // Only the music and the two loops are touched; other sounds play to their end.
    _musicController->pauseAll();
    stopLoop(_currentDragSound);
    stopLoop(_currentWalkSound);
}

// Assets

SoundAsset* SoundManager::createSoundAsset(const std::string& soundId, const std::string& file) {
    if (!isValidSoundId(soundId) || _soundAssets.contains(soundId)) return nullptr;
    Ref<SoundAsset> asset = make<SoundAsset>(soundId);
    _soundAssets[soundId] = asset;
    // Without a file the asset is only registered, and loading it is left to loadAssets or another
    // caller.
    if (!file.empty()) asset->createFromEmbedded(file);
    return asset;
}

SoundAsset* SoundManager::createMusicAsset(const std::string& musicId) {
    // Music has a map of its own, so an id may be used for a sound and for a piece of music alike.
    if (!isValidSoundId(musicId) || _musicAssets.contains(musicId)) return nullptr;
    return _musicAssets[musicId] = make<SoundAsset>(musicId, MUSIC_VOLUME);
}

SoundAsset* SoundManager::getSoundAsset(const std::string& id) const {
    auto found = _soundAssets.find(id);
    return found == _soundAssets.end() ? nullptr : found->second.get();
}

SoundAsset* SoundManager::getMusicAsset(const std::string& id) const {
    auto found = _musicAssets.find(id);
    return found == _musicAssets.end() ? nullptr : found->second.get();
}

SoundAsset* SoundManager::getSound(const std::string& soundId) const {
    SoundAsset* asset = getSoundAsset(soundId);
    return asset && asset->isLoaded() ? asset : nullptr;
}

void SoundManager::loadAssets(const std::vector<SoundAsset*>& assets, const Callback<>& callback) {
    Ref<Batch> batch = make<Batch>();
    batch->callback = callback;
    std::vector<Ref<SoundAsset>> wanted;
    for (SoundAsset* asset : assets)
        if (asset && !asset->isLoaded() && !asset->isDisposed()) wanted.push_back(asset);
    // With nothing left to wait for the callback runs at once, before this method returns.
    if (wanted.empty()) return callback();
    // The whole list is filled before the first load, because an asset may answer inside load().
    // Otherwise the first answer would find the batch empty and call back too early.
    for (const Ref<SoundAsset>& asset : wanted) batch->waiting.push_back(asset);
    _loadingQueue.push_back(batch);
    for (const Ref<SoundAsset>& asset : wanted) {
        auto done = bind(this, [this, batch](Asset* ended) { assetLoaded(*batch, static_cast<SoundAsset*>(ended)); });
        // Both listeners are added before load() for the same reason. They share one handler, and
        // whichever comes first takes the asset off the list.
        asset->onLoaded.addOnce(done);
        asset->onFailed.addOnce(done);
        asset->load();
    }
}

void SoundManager::assetLoaded(Batch& batch, SoundAsset* asset) {
    size_t before = batch.waiting.size();
    // Assets that were destroyed meanwhile are taken out too, so they cannot hold the batch up.
    std::erase_if(batch.waiting,
                  [asset](const WeakRef<SoundAsset>& waiting) { return !waiting || waiting.get() == asset; });
    if (batch.waiting.size() == before) return; // an asset that loaded after it had failed once
    if (!asset->isLoaded())
        MurroError::warning("SoundManager.assetLoaded", "Asset load malformed. Loaded: " + asset->toString());
    if (!batch.waiting.empty()) return;
    // The callback is copied because taking the batch off the queue may destroy it. It runs last,
    // so it can start another load.
    Callback<> callback = batch.callback;
    std::erase_if(_loadingQueue, [&batch](const Ref<Batch>& waiting) { return waiting.get() == &batch; });
    callback();
}

// Music

void SoundManager::showScreen(const std::string& screenId) {
    pauseMusic();
    setActiveMusicByScreen(screenId);
    playMusic();
}

void SoundManager::setActiveMusicByScreen(const std::string& screenId) {
    if (isDisposed()) return;
    // A screen not named here, such as a map, keeps the theme of the one before, and its music
    // goes on.
    if (screenId == "campUpperScreen" || screenId == "campLowerScreen") _musicController->setTheme(MUSIC_CAMP_ID);
    else if (screenId == "cityScreen") _musicController->setTheme(MUSIC_GAME_ID);
    else if (screenId == "mineScreen") _musicController->setTheme(MUSIC_MINE_ID);
}

void SoundManager::onGameInitialized() {
    if (isDisposed()) return;
    // Set first, since isMusicWanted asks for it and setRegion below may already start the music.
    _wasMusicInit = true;
    if (_surroundings.activeScreen) setActiveMusicByScreen(_surroundings.activeScreen());
    if (_surroundings.lastRegion) setRegion(_surroundings.lastRegion());
    playMusic();
}

void SoundManager::setRegion(int regionId, bool playMusic) {
    // The region starts at 0, so a first report of region 0 changes nothing and adds no themes.
    if (isDisposed() || regionId == _currentRegion) return;
    _currentRegion = regionId;
    if (!_musicEnabled) return;
    if (_surroundings.campMusic) _musicController->addTheme(MUSIC_CAMP_ID, _surroundings.campMusic(regionId));
    if (_surroundings.regionMusic) _musicController->addTheme(MUSIC_GAME_ID, _surroundings.regionMusic(regionId));
    // The parameter hides the method of the same name, hence this->.
    if (playMusic) this->playMusic();
}

void SoundManager::setFloorMusic(const std::vector<std::string>& musicIds) {
    if (isDisposed()) return;
    bool playsMine = _musicController->isPlayingTrack(MUSIC_MINE_ID);
    // Going to a floor with the same music, or with none of its own, must not start the playing
    // piece over.
    if (_musicEnabled && playsMine &&
        (musicIds.empty() || _musicController->hasSameThemesAtTrack(MUSIC_MINE_ID, musicIds)))
        return;
    _musicController->reset();
    if (!_musicEnabled) return;
    // A floor without music takes the region's, but only from region 1 up; in region 0 no theme is
    // added.
    if (!musicIds.empty()) _musicController->addTheme(MUSIC_MINE_ID, musicIds);
    else if (_currentRegion >= 1 && _surroundings.regionMusic)
        _musicController->addTheme(MUSIC_MINE_ID, _surroundings.regionMusic(_currentRegion));
    playMusic();
}

void SoundManager::playMusic() {
    // Only starting and resuming ask whether music is wanted. Stopping and pausing go through in
    // any state.
    if (isMusicWanted()) _musicController->play();
}
void SoundManager::stopMusic() { _musicController->stop(); }
void SoundManager::pauseMusic() { _musicController->pause(); }
void SoundManager::pauseAll() { _musicController->pauseAll(); }
void SoundManager::resumeAll() {
    if (isMusicWanted()) _musicController->resumeAll();
}

void SoundManager::hold() {
    if (!_holds++) pauseAll();
}

void SoundManager::release() {
    // A release without a hold is ignored. After two holds the first release only counts down from
    // 2 to 1, and the second brings the music back.
    if (!_holds || --_holds) return;
    // The count is 0 by now, so both calls can pass isMusicWanted. Music first asked for during
    // the hold was never started, and resuming alone would not be enough for it.
    playMusic();
    resumeAll();
}

// Switches

void SoundManager::setSoundOn(bool value) {
    _soundOn = value;
    settings().setBool("settings_sound", value);
    // Switching sounds on brings no loop back. Switching them off ends the loops, while short
    // sounds already begun play out.
    if (value) return;
    stopLoop(_currentDragSound); // music has a switch of its own
    stopLoop(_currentWalkSound);
}

void SoundManager::setMusicOn(bool value) {
    _musicOn = value;
    settings().setBool("settings_music", value);
    if (value) playMusic();
    else stopMusic();
}

void SoundManager::dumpSoundSettings() {
    // The setters also act again, so this starts wanted music or stops it, besides storing the
    // values.
    setSoundOn(_soundOn);
    setMusicOn(_musicOn);
}

void SoundManager::onAppActivate() {
    if (_wasMusicInit) playMusic();
    resumeAll();
}

void SoundManager::onAppDeactivate() {
    stopMusic();
    pauseAll();
}

// One sound

SoundTask::SoundTask(SoundManager* manager, std::string soundId, SoundAsset* sound, double delay, int repeat)
    : _manager(manager), _soundId(std::move(soundId)), _sound(sound), _repeat(repeat) {
    // A delay of 0 or less plays at once, and the task may have ended before its maker gets it.
    if (delay > 0) _delay = GTween::delay(delay, bind(this, &SoundTask::play));
    else play();
}

void SoundTask::play() {
    bool isLate = std::exchange(_delay, nullptr);
    // A delayed sound is judged when it begins, not when it was asked for. If the manager is gone
    // nobody is asked and it plays.
    if (_manager && !_manager->admit(*this)) {
        _ended = true;
        return;
    }
    _channel = _sound->play(1, _repeat);
    if (_channel) _channel->onSoundCompleteSignal.addOnce(bind(this, [this] { _ended = true; }));
    else MurroError::info("SoundTask.play failed" + _soundId);
    _ended = !_channel;
    // A sound that starts at once is not in _tasks yet, so playSound balances after adding it. A
    // late one has to ask for it here.
    if (isLate && _manager) _manager->balance();
}

void SoundTask::setVolume(double value) {
    if (_channel) _channel->setVolume(value);
}

void SoundTask::stop() {
    // Aborting the delay keeps play from running later. Stopping a second time changes nothing
    // more.
    if (_delay) _delay->abort();
    _delay = nullptr;
    if (_channel) _channel->stop();
    _ended = true;
}

void SoundTask::dispose_protected() {
    stop();
    _channel = nullptr;
    AbstractGameObject::dispose_protected();
}
