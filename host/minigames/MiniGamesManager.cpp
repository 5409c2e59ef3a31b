#include "host/minigames/MiniGamesManager.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "client/timers/TimeUtils.h"
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/files/GFileSystem.h"
#include "engine/node/GNode.h"
#include "host/boot/MurroRoot.h"
#include "host/device/HostDevice.h"
#include "host/http/HostHttpClient.h"
#include "host/minigames/PuzzleGame.h"
#include "host/minigames/SlidingPuzzleGame.h"
#include "host/sound/AudioDevice.h"

namespace {

constexpr int CAMERA_GROUP = 1 << 21; // no layer of the game's
constexpr const char* SOUNDS[] = {"ui_button",   "ui_pop",       "puzzle_pick", "puzzle_snap",
                                  "puzzle_back", "puzzle_slide", "puzzle_done"};
WeakRef<MiniGamesManager> instance;

} // namespace

MiniGamesManager* MiniGamesManager::Instance() { return instance; }

MiniGamesManager::MiniGamesManager() : miniGames{make<PuzzleGame>().get(), make<SlidingPuzzleGame>().get()} {
    if (!instance) instance = this;
    HostDevice::onFocusChanged().add(bind(this, &MiniGamesManager::cameBack));
    // Its pictures go with the game's, which begins anew: see HostMurro, which hears of it after this.
    HostDevice::onGraphicsLost().add(bind(this, [this] {
        if (_playing) Ref<MiniGame>(_playing)->OnGameFinished();
    }));
    if (IAudioDevice* audio = IAudioDevice::instance())
        for (const std::string name : SOUNDS)
            audio->load(GFileSystem::applicationDirectory + "/assets/sounds/" + name + ".ogg",
                        bind(this, [this, name](IAudioClip* clip, const std::string&) { _sounds[name] = clip; }));
}

MiniGame* MiniGamesManager::GetGameByName(const std::string& gameName) const {
    for (const Ref<MiniGame>& game : miniGames)
        if (game->getGameName() == gameName) return game;
    MurroError::warning("MiniGamesManager.GetGameByName", "there is no game " + gameName);
    return nullptr;
}

void MiniGamesManager::StartGame(const std::string& gameName) {
    MiniGame* game = GetGameByName(gameName);
    if (!game || _playing) return;
    _table = make<GNode>("minigames");
    _table->setCameraGroup(CAMERA_GROUP);
    Engine::instance().root()->addChild(_table);
    _camera = GNode::createWithComponent<GCameraController>("miniGameCamera");
    _camera->getContextCamera().mask = CAMERA_GROUP;
    _table->addChild(_camera->getNode());
    _camera->setViewport(MiniGame::WIDTH, MiniGame::HEIGHT);
    _seen = _fitted = {};
    game->StartGame(_table);
    _playing = game;
    fit();
    SetMurroCameraEnabled(false);
}

/// Off: what the game shows is neither drawn nor touched, and none of its frames runs.
void MiniGamesManager::SetMurroCameraEnabled(bool enabled) {
    if (enabled)
        for (const WeakRef<GNode>& camera : std::exchange(_gamesCameras, {}))
            if (camera) camera->setActive(true);
    if (!enabled)
        for (GCameraController* camera : Engine::instance().getCameras())
            if (GNode* node = camera->getNode(); camera != _camera && node && node->isActive()) {
                node->setActive(false);
                _gamesCameras.push_back(node);
            }
    if (MurroRoot* root = MurroRoot::instance()) root->SetRootComponentEnabled(enabled);
}

void MiniGamesManager::finished(MiniGame&) {
    SetMurroCameraEnabled(true);
    _playing = nullptr;
    if (Ref<GNode> table = std::exchange(_table, nullptr)) table->dispose();
}

void MiniGamesManager::update(double seconds) {
    if (!_playing) return;
    // Requests go on; the game hears of them when it is back. So does its music.
    if (auto* http = dynamic_cast<HostHttpClient*>(IHttpClient::instance())) http->poll(false);
    if (auto* audio = dynamic_cast<AudioDevice*>(IAudioDevice::instance())) audio->update();
    _seconds = seconds;
    followWindow();
    Engine::instance().frameApart(seconds * 1000, bind(this, &MiniGamesManager::updateGame));
}

/// The game does that as a rule, and does it again when it is back.
void MiniGamesManager::followWindow() {
    const HostDevice::Screen& screen = HostDevice::screen;
    const GRectangle& stage = Engine::instance().getStageViewRect();
    if (stage.width != screen.width || stage.height != screen.height)
        Engine::instance().resize(0, 0, screen.width, screen.height);
}

/// After so long the game begins anew, and must not wait for the puzzle.
void MiniGamesManager::cameBack(bool isBack) {
    constexpr int LONG = 3600; // seconds
    if (isBack && _playing && GetTimer::getLastInactiveDuration() > LONG) Ref<MiniGame>(_playing)->OnGameFinished();
}

void MiniGamesManager::updateGame() {
    std::erase_if(_sources, [](const Ref<IAudioSource>& source) { return !source->isPlaying(); });
    fit();
    Ref<MiniGame> game = _playing.get();
    if (HostDevice::wasPressed("escape") && game->back()) return;
    const std::vector<HostDevice::PointerEvent> events = HostDevice::pointer;
    for (const HostDevice::PointerEvent& event : events) {
        if (!_playing) return; // that touch has ended it
        GPoint point = _camera->screenToWorld(event.x, event.y);
        if (event.action == HostDevice::PointerEvent::PRESS) game->press(point);
        else if (event.action == HostDevice::PointerEvent::MOVE) game->move(point);
        else if (event.action == HostDevice::PointerEvent::RELEASE) game->release(point);
        else game->release({-MiniGame::WIDTH, 0}); // two fingers, or a call: he meant nothing
    }
    if (_playing) game->Update(Engine::instance().getCurrentFrameDeltaTime() / 1000);
}

/// Buttons keep clear of notches.
void MiniGamesManager::fit() {
    const GRectangle& stage = Engine::instance().getStageViewRect();
    const GRectangle& safe = HostDevice::screen.safeArea;
    auto toTable = [this](double left, double top, double right, double bottom) {
        GPoint from = _camera->screenToWorld(left, top), to = _camera->screenToWorld(right, bottom);
        return GRectangle{from.x, from.y, to.x - from.x, to.y - from.y};
    };
    GRectangle seen = toTable(0, 0, stage.width, stage.height),
               area = toTable(safe.left(), stage.height - safe.bottom(), safe.right(), stage.height - safe.top());
    if (seen == _seen && area == _fitted) return;
    _seen = seen;
    _fitted = area;
    _playing->resize(seen, area);
}

void MiniGamesManager::playSound(const std::string& name) {
    auto clip = _sounds.find(name);
    if (clip == _sounds.end() || !IAudioDevice::instance() ||
        !PersistentStorageService::instance().getBool("settings_sound", true))
        return;
    Ref<IAudioSource> source = IAudioDevice::instance()->createSource(clip->second);
    if (!source) return;
    source->play();
    _sources.push_back(source);
}

void MiniGamesManager::onDispose() {
    _sources.clear();
    _sounds.clear();
    for (const Ref<MiniGame>& game : std::exchange(miniGames, {})) game->dispose();
    if (_table) _table->dispose();
    Object::onDispose();
}
