/*
 * Builds the testers' panel and carries out its commands on the running game. init comes with each
 * game: it swaps _core, rebuilds the overlay and, the first time only, hands the buttons to
 * _script, which calls back into this class. Actions reach the game through _core, and many of
 * them run only while a screen is active. Switches keep their state in _flags, from which flip
 * also sets the static options of the mine code. Several commands toggle the panel through
 * switchActive as they go to a dialog or a mine.
 */
#include "game/console/HostDevConsole.h"
#include "base/Numbers.h"
#include "client/Config.h"
#include "client/ReflectUtil.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/console/ChatDebugScreen.h"
#include "game/console/SpamMemoryPopup.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/ShowVideoCommand.h"
#include "game/money/payments/IPackManager.h"
#include "game/money/payments/PaymentManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/shop/OffersManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/popups/InfoPopup.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/seasons/games/puzzles/MiniGameManager.h"
#include "game/story/quests/QuestDef.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestScreen.h"
#include "game/story/tutorial/TutorialDevPopup.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/AStarLib.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/services/IOfferWallExtension.h"
#include "host/services/IShareFriendsExtension.h"
#include "host/services/StaticNativeExtension.h"

namespace {

constexpr double ZOOM_SIZES[] = {0.8, 0.9, 1, 0}; // centimetres a tile; 0: the usual zoom
constexpr double INCH = 2.54, TILE = 60;
constexpr const char* GEMS_PLACEMENT = "gems_popup";
constexpr int TUTORIAL_DIALOG = 46;

PopupManager& popups(Core& core) { return *core.getPopupManager(); }

} // namespace

bool HostDevConsole::isTester() {
    // A config that isn't live makes everyone a tester. In a live one it takes a tester's session
    // or a fake login, so someone who poses as a player keeps the panel.
    return !Config::isLive() || Session::isTester() || !Session::testerFakeLogin.empty();
}

void HostDevConsole::flip(Flag flag) {
    _flags[flag] = !_flags[flag];
    // These statics are copies of the flags, so both are written again after every flip, whichever
    // flag it was.
    MineTile::revealed = _flags[REVEAL_FOG];
    AStarLib::ghostwalk = getTESTER_ghostwalk();
}

/// Comes with each new game; the panel stays.
void HostDevConsole::init(Object* session) {
    // Without a session there is no game to act on; isPlaying and switchActive then turn back at
    // the null _core.
    _core = session ? Core::instance : nullptr;
    _mineAtlasElement = nullptr;
    if (_script->isActive()) _script->SwitchActive(); // it went with the old game's pictures
    _script->getOverlay().rebuild();
    // What follows runs once. The buttons are bound to this console and read _core when pressed,
    // so they also serve later games.
    if (std::exchange(_isBuilt, true)) return;
    // Both must be set before initButtons, which reads the flags for the first state of the
    // switches.
    setTESTER_speed(true);
    setTESTER_golem(true);
    _script->Show(initButtons(), bind(this, &HostDevConsole::doFakeLogout), bind(this, &HostDevConsole::doFakeLogin),
                  bind(this, &HostDevConsole::switchActive));
}

bool HostDevConsole::isPlaying() const {
    // While the game loads any of these may be missing, so each is tested before the next is asked
    // for.
    ScreenManager* screens = _core && _core->isInGame() ? _core->getScreenManager() : nullptr;
    return screens && screens->getActiveScreenComponent();
}

std::vector<HostDevConsoleElement> HostDevConsole::initButtons() {
    std::vector<HostDevConsoleElement> elements;
    auto addButton = [&](const char* text, const Callback<>& action) {
        elements.push_back({.type = HostDevConsoleElement::BUTTON, .text = text, .action = action});
    };
    // selected is just the state at the time the list is built; it isn't read again from here.
    auto addSwitch = [&](const char* text, const Callback<>& action, bool selected) {
        elements.push_back({.type = HostDevConsoleElement::BUTTON,
                            .text = text,
                            .selectable = true,
                            .selected = selected,
                            .action = action});
    };
    auto addInputField = [&](const char* text, const Callback<const std::string&>& action) {
        elements.push_back({.type = HostDevConsoleElement::INPUT, .text = text, .input_action = action});
    };
    // A gap is a button without text and with an empty action.
    auto addGap = [&] { addButton("", {}); };
    // Most need the game and its screens: while it loads they do nothing.
    auto call = [this](auto what) {
        // what is captured by copy, because the lambda passed in is gone by the time the button is
        // pressed. isPlaying is asked at the press, not while the list is built.
        return bind(this, [this, what] {
            if (isPlaying()) what();
        });
    };
    // Leaves out the isPlaying test, so these act during loading too.
    auto always = [this](auto what) { return bind(this, what); };

    addSwitch("FPS", always([this] { _script->getOverlay().isStatsVisible() ? hideStats() : showStats(); }),
              _script->getOverlay().isStatsVisible());
    addSwitch("PAUSE SYNC", always([this] { pauseSync(); }), _syncPaused);
    addSwitch("GHOST WALK", always([this] { flip(GHOST_WALK); }), _flags[GHOST_WALK]);
    addButton("DIG ALL", call([this] { digAll(); }));
    // The flip comes first: the redraw has to find the new value in MineTile::revealed.
    addSwitch("REVEAL FOG", always([this] { flip(REVEAL_FOG), updateMineRenderer(); }), _flags[REVEAL_FOG]);
    addSwitch("SPEED", always([this] { flip(SPEED); }), _flags[SPEED]);
    addSwitch("MARK BEACONS", always([this] { flip(MARK_BEACONS), updateMineRenderer(); }), _flags[MARK_BEACONS]);
    addButton("SPAM MEMORY", call([this] { spamMemory(); }));
    // call makes callbacks without arguments, so the two fields that take text test isPlaying
    // themselves.
    addInputField("click+minigame id", bind(this, [this](const std::string& text) {
                      if (isPlaying()) {
                          _core->getGameManagers()->getMinigamesManager()->testFunctionStartMinigameByDefId(
                              ReflectUtil::stringToInt(text));
                          switchActive();
                      }
                  }));
    addSwitch("CONSOLE", always([this] { _script->ToggleInGameConsole(); }), _script->getOverlay().isConsoleVisible());
    addButton("FIND TILE", call([this] { findTile(); }));
    addButton("RESET LAST MINE", call([this] { resetLastMine(); }));
    addButton("RELOAD", always([this] { _core->restart(); }));
    addSwitch("GOLEM", always([this] { flip(GOLEM); }), _flags[GOLEM]);
    addGap();
    addButton("CONSUME PAYMENTS", call([this] {
                  if (isTester()) _core->getPaymentManager()->consumeAllProducts();
              }));
    addButton("REGION -", call([this] { changeRegion(-1); }));
    // The step is in hours, so one press goes back a day.
    addButton("TIME -", call([this] { changeTime(-24); }));
    addButton("TUTORIAL",
              call([this] { popups(*_core).showDialog<TutorialDevPopup>(Dynamic::object()), switchActive(); }));
    addButton("POPUP", call([this] { popups(*_core).showTutorialDialog(TUTORIAL_DIALOG); }));
    addButton("TEST MINES", call([this] { showTestMines(); }));
    addButton("SHOW_VIDEO", call([this] {
                  // Kept in a member, since a local reference would end with this lambda and let
                  // go of the command.
                  _video = make<ShowVideoCommand>(_core.get(), VideoRewardsConstants::PLACEMENT_QUEST_FINISHED,
                                                  Dynamic::object({{"quest_id", 2}}), Callback<>());
                  switchActive();
              }));
    addGap();
    addButton("OFFERWALL",
              call([] { StaticNativeExtension::instance().offerWallExtension()->showOfferWall(GEMS_PLACEMENT); }));
    addButton("AB TESTS", call([this] { showABTests(); }));
    addButton("DONT INIT OfferWall", call([this] { dontInitOfferWall(); }));
    addButton("REGION +", call([this] { changeRegion(1); }));
    addButton("TIME +", call([this] { changeTime(24); }));
    addButton("FRIEND SHARE", call([] { StaticNativeExtension::instance().shareFriendExtension()->shareText(); }));
    addSwitch("LOCA CODES", call([this] { onLocaCodes(); }), _flags[LOCA_CODES]);
    addButton("MINE ATLAS", call([this] { switchMineAtlas(); }));
    addButton("NOTCH", call([this] { testNotch(); }));
    addInputField("click+mine id+enter", bind(this, [this](const std::string& text) {
                      if (isPlaying()) {
                          enterMine(ReflectUtil::stringToInt(text));
                          switchActive();
                      }
                  }));
    addSwitch("TILE POSITION", call([this] { toggleMineTilePosition(); }), false);
    addButton("QUEST JUMP", call([this] { jumpQuest(); }));
    addButton("CHAT", call([this] { popups(*_core).showDialog<ChatDebugScreen>(Dynamic::object()), switchActive(); }));
    addButton("FAKE LOGIN", always([this] { _script->ShowFakeLoginScreen(); }));
    addButton("LOGOUT", call([this] {
                  switchActive();
                  // The restart is passed on as fakeLogout's callback instead of being called
                  // right after it.
                  _core->getDataManager()->fakeLogout(::bind(_core.get(), &Core::restart));
              }));
    return elements;
}

void HostDevConsole::switchActive() {
    // It toggles, so a command started from the open panel closes it. Without a tester or a game
    // the panel stays as it is.
    if (!isTester() || !_core) return;
    StaticNativeExtension::instance().offerWallExtension()->initPlacement(GEMS_PLACEMENT);
    _script->SwitchActive();
}

void HostDevConsole::update(double seconds) { _script->getOverlay().update(seconds); }

void HostDevConsole::showConsole() {
    if (isTester()) _script->ShowInGameConsole();
}

void HostDevConsole::onDispose() {
    _script->dispose();
    IDevConsole::onDispose();
}

// The mine he is in

MineScreen* HostDevConsole::mine() const {
    // Null for anyone but a tester, without a game, and when the active screen isn't a mine. The
    // mine commands rely on this one test and do nothing on null.
    ScreenManager* screens = _core && isTester() ? _core->getScreenManager() : nullptr;
    return screens ? dynamic_cast<MineScreen*>(screens->getActiveScreenComponent()) : nullptr;
}

void HostDevConsole::digAll() {
    if (mine()) mine()->_TESTER_digAllFullTiles();
}

void HostDevConsole::findTile() {
    if (MineLoader* floor = mine() ? mine()->getMineLoader() : nullptr) floor->findTile();
}

// Outside a mine nothing is redrawn, so REVEAL FOG and MARK BEACONS then change just their flags.
void HostDevConsole::updateMineRenderer() {
    MineLoader* floor = mine() ? mine()->getMineLoader() : nullptr;
    if (!floor) return;
    for (const Ref<MineTile>& tile : floor->getTiles()) tile->updateRenderers(true);
    mine()->getMineRenderer()->refreshDevUi();
    mine()->getMineRenderer()->updateCameraBounds();
}

// Picks the texture that marks a tile's beacon, or null if the object is no tile, has no beacon or
// the user is no tester. The id joins activation and beacon type; activations other than DIG, PUSH
// and USE share the word default, which gives TESTER_beaconMarker_default_ and then the type. A
// texture that can't be found is reported with its id.
GTexture* HostDevConsole::getBeaconMarker(Object* p_tile) {
    auto* tile = dynamic_cast<MineTile*>(p_tile);
    if (!tile || !tile->beacon || !isTester()) return nullptr;
    BeaconActivationType kind = tile->beacon->beaconActivation;
    bool known =
        kind == BeaconActivationType::DIG || kind == BeaconActivationType::PUSH || kind == BeaconActivationType::USE;
    std::string id = std::string("TESTER_beaconMarker_") + (known ? nameOf(kind) : "default") + "_" +
                     nameOf(tile->beacon->beaconType);
    GTexture* texture = GTextureManager::getTexture(id);
    if (!texture) MurroError::error("HostDevConsole.getBeaconMarker()", "Missing beacon texture " + id);
    return texture;
}

void HostDevConsole::nextZoomSize() {
    // Wraps around: after index 3, the usual zoom, comes index 0 with 0.8 cm.
    _zoomIndex = (_zoomIndex + 1) % int(std::size(ZOOM_SIZES));
    double size = ZOOM_SIZES[_zoomIndex];
    // Dots per inch over 2.54 gives dots per centimetre; times the wanted size and divided by the
    // tile's 60 units, that is the zoom. At 254 dpi and 0.9 cm a tile: 100 * 0.9 / 60 = 1.5.
    _core->getMineCamera()->setZoomForce(size == 0 ? 1 : Capabilities::instance()->screenDPI() / INCH * size / TILE);
}

void HostDevConsole::toggleMineTilePosition() {
    auto clicked = bind(this, &HostDevConsole::writeTilePosition);
    if (mine()) {
        // Removed in either case, so that a press doesn't register the handler a second time. It
        // is added back only if the text is hidden now and about to appear.
        mine()->getMineRenderer()->onTileClicked.remove(clicked);
        if (!_script->getOverlay().isTilePositionVisible()) mine()->getMineRenderer()->onTileClicked.add(clicked);
    }
    // Outside a mine the text can be switched off but not on.
    if (mine() || _script->getOverlay().isTilePositionVisible()) _script->ToggleMineTilePosition();
}

void HostDevConsole::writeTilePosition(MineTile* tile) {
    // Without a tile the last position stays on show.
    if (tile)
        _script->getOverlay().SetMineTilePositionText(formatNumber(tile->mineX) + ", " + formatNumber(tile->mineY));
}

void HostDevConsole::switchMineAtlas() {
    // Read before the dispose below. A viewer that exists but is no longer shown is disposed and
    // replaced in the same press, so it doesn't take two presses to see the atlas again.
    bool shown = _mineAtlasElement && _mineAtlasElement->isShown();
    if (_mineAtlasElement) _mineAtlasElement->dispose();
    _mineAtlasElement = shown ? nullptr : make<MineAtlasViewer>(_core);
}

// To other mines

void HostDevConsole::enterMine(int id) { _core->showScreen(ScreenType::MINE, Dynamic::object({{"mineId", id}})); }

void HostDevConsole::testSpecificMine(int id) {
    // The reset has to come before the entry, so that the mine opens in its renewed state.
    _core->getDataManager()->resetMine(id);
    enterMine(id);
}

void HostDevConsole::showTestMines() {
    if (!_core->getLoadersManager() || !_core->getMapManager()) return;
    std::vector<HostDevConsoleScript::Choice> mines;
    // Ids without a location on the map are left out. Each choice pairs the id with a label: id 12
    // gives the value 12 and a label of 12, a space and the name. The value comes back to
    // testMines as text.
    for (int id : _core->getLoadersManager()->getLocationLoader()->getKeys())
        if (MapLocation* location = _core->getMapManager()->getLocation(id))
            mines.push_back({formatNumber(id), formatNumber(id) + " " + location->getName()});
    _script->ShowTestMines(mines, bind(this, &HostDevConsole::testMines));
}

void HostDevConsole::testMines(const std::string& id) {
    // Called from the list of mines and not through a button's call wrapper, so it makes its own
    // test.
    if (!isTester()) return;
    popups(*_core).hideAllDialogs();
    testSpecificMine(ReflectUtil::stringToInt(id));
    switchActive();
}

/// A mine that is renewed must not be the one that is shown: the way goes over the camp.
void HostDevConsole::resetLastMine() {
    DataManager& data = *_core->getDataManager();
    int id = data.getLastMine();
    // Outside a mine the reset is enough, and the player stays where he is.
    if (!mine()) return data.resetMine(id);
    _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
    // The wait gives the camp time to take the mine's place. The id was read before leaving, so
    // the callback resets the mine that was on show.
    GTween::delay(1, bind(_core.get(), [this, id] { testSpecificMine(id); }));
}

// The player's state

bool HostDevConsole::pauseSync() { return _syncPaused = _core->getDataManager()->switchServerFlush(); }

void HostDevConsole::changeRegion(int by) {
    DataManager& data = *_core->getDataManager();
    data.setLastRegion(data.getLastRegion() + by);
    onChange();
}

void HostDevConsole::changeTime(int hours) {
    // Offsets add up: three presses of TIME + make 72 hours, and one of TIME - brings that to 48.
    timeOffset += hours;
    onChange();
}

/// What is sold depends on the day and the region.
void HostDevConsole::onChange() {
    _core->getPackManager()->evaluatePacks();
    _core->getGameManagers()->getOffersManager()->filterSales(*_core);
}

/// The quest that he looks at goes one step on.
void HostDevConsole::jumpQuest() {
    // A user who is no tester, another screen or a journal without a selected quest each end in
    // null, and nothing happens.
    ScreenManager* screens = isTester() ? _core->getScreenManager() : nullptr;
    auto* journal = screens ? dynamic_cast<QuestScreen*>(screens->getActiveScreenComponent()) : nullptr;
    QuestDef* quest = journal ? journal->getSelectedQuest() : nullptr;
    // The extra reference holds the quest while finishStep runs, even if the screen lets go of it
    // meanwhile.
    if (quest) Ref<QuestDef>(quest)->finishStep(*_core->getQuestManager(), true);
}

void HostDevConsole::doFakeLogin(const std::string& player) {
    switchActive();
    // A static, so the name outlasts the restart that follows.
    Session::testerFakeLogin = player;
    _core->restart();
}

void HostDevConsole::doFakeLogout() {
    // Must come before the clear: in a live config the fake login may be all that makes isTester
    // true, and without it switchActive would return at once and leave the panel open.
    switchActive();
    Session::testerFakeLogin.clear();
    // The empty callback means no restart, unlike LOGOUT; the curtain's message comes up instead.
    _core->getDataManager()->fakeLogout({});
    _core->getCurtain()->error("User logged out!", "", "");
}

// Tests of screen, texts, memory

void HostDevConsole::onLocaCodes() {
    if (!isTester()) return;
    // The flag must change before the refreshes below, which fetch the texts again. Menus and map
    // are refreshed in place, whereas the active screen is shown anew with its own data, forced
    // because it is the current one already.
    flip(LOCA_CODES);
    if (_core->getTopMenu()) _core->getTopMenu()->refreshLocalizations();
    if (_core->getBottomMenu()) _core->getBottomMenu()->refreshLocalizations();
    if (_core->getMapManager()) _core->getMapManager()->refreshLocalizations();
    ScreenManager* screens = _core->getScreenManager();
    if (AbstractScreen* screen = screens ? screens->getActiveScreenComponent() : nullptr)
        screens->showScreen(screens->getActiveScreen(), screen->getData(), {.force = true});
    showPopupsAgain();
}

/// One that hands something over stays as it is: the next one would do so, too.
void HostDevConsole::showPopupsAgain() {
    if (_core->getOwedRewards()->isOwing()) return;
    for (AbstractPopup* open : popups(*_core).getVisiblePopups()) {
        // Holds the popup beyond hideDialog, as its id and class are still read afterwards.
        Ref<AbstractPopup> popup = open;
        // Taken before the popup is hidden and handed to its successor, which so opens with the
        // same content.
        Dynamic data = popup->getData();
        popup->hideDialog();
        // Without an id the popup is made again from its class, otherwise through its id.
        if (popup->GetPopupId().empty()) popups(*_core).showDialog(Class::of(*popup), data, {.alwaysOnTop = true});
        else popups(*_core).showDialogByPopupId(popup->GetPopupId(), data, {.alwaysOnTop = true});
    }
}

void HostDevConsole::testNotch() {
    // Four presses go through all pairs of the two arguments: 0 gives false and true, 1 false and
    // false, 2 true and true, 3 true and false. Then it starts over.
    _core->getScreenShape()->testNotch(_testNotch >= 2, _testNotch % 2 == 0);
    _testNotch = (_testNotch + 1) % 4;
}

void HostDevConsole::spamMemory() {
    if (_core && !_core->isDisposed()) popups(*_core).showDialog<SpamMemoryPopup>(Dynamic::object());
}

void HostDevConsole::showABTests() {
    std::string text;
    // One line for each test, name and group; with no tests the text stays empty and a notice
    // takes its place.
    for (const Dynamic& test : readList(_core->getDataManager()->getMainXml()["ab_tests"]))
        text += test["name"].toText() + " - " + test["group"].toText() + "\n";
    _script->ShowABTest(text.empty() ? "no AB tests" : text);
}

void HostDevConsole::dontInitOfferWall() {
    // Just stored here for the next start, which is why the popup asks to shut the game down.
    PersistentStorageService::instance().setBool("dont_init_ow", true);
    popups(*_core).showDialog<InfoPopup>(Dynamic::ofRecord(InfoPopupData{
        "Offerwall init", "Offerwall will not be initialized next run. Please shut down the game completely"}));
    switchActive();
}

void HostDevConsole::onShowVideo() {}
