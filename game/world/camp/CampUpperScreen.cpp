#include "game/world/camp/CampUpperScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Screen.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/particles/ParticlesManager.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/SettingsEvents.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/camp/CampUpperAssetWrapper.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "game/world/hero/CompanionNpc.h"
#include "game/world/hero/PhoneScale.h"
#include "gui/cameras/IMurroCameraController.h"

static const Register<CampUpperScreen, AbstractScreen> registered("CampUpperScreen", [](auto& c) {
    c.template members<&CampUpperScreen::backgroundMouseUp_handler, &CampUpperScreen::addonCaravanMouseDown_handler,
                       &CampUpperScreen::addonKitchenMouseDown_handler,
                       &CampUpperScreen::addonMetlaurgMouseDown_handler, &CampUpperScreen::addonMuseumMouseDown_handler,
                       &CampUpperScreen::addonStoryPassMouseDown_handler,
                       &CampUpperScreen::addonWofMouseDown_handler>();
});

namespace {

constexpr const char* COMMON = "assets/camp_upper/camp_upper_common_prototype.xml";
constexpr double BACKGROUND_WIDTH = 2428, BACKGROUND_HEIGHT = 1070,
                 BACKGROUND_SHAPE = BACKGROUND_WIDTH / BACKGROUND_HEIGHT;

} // namespace

void CampUpperScreen::setup(Core* core) {
    AbstractScreen::setup(core);
    initNpcList();
    listenToQuests(true);
    core->getStoriesManager()->onStoryStart.add(bind(this, &CampUpperScreen::addStoryNpc));
    core->getStoriesManager()->onStoryStart.add(bind(this, [this](int) {
        if (!isShown()) return;
        for (const CampWelcome* welcome : CampWelcome::all())
            if (welcome->isAboutStories) welcome->open(*_core, _data);
    }));
    core->getEventAggregator()->Register<ParticlesSwitched>(bind(this, [this](const ParticlesSwitched& effects) {
        if (isShown()) enableParticles(effects.on);
    }));
    // Testers change the region from the console, and want to see it.
    if (Session::isTester())
        core->getDataManager()->onRegionChange.add(bind(this, [this] {
            if (isShown()) showStart();
        }));
}

CampUpperAssetWrapper* CampUpperScreen::assets() const {
    return static_cast<CampUpperAssetWrapper*>(_assetWrapper.get());
}
Ref<ScreenAssetWrapper> CampUpperScreen::getAssetWrapperInstance() { return make<CampUpperAssetWrapper>(_core.get()); }
std::string CampUpperScreen::getTopTitle() const { return LocalizationManager::trans("MOB014"); }

void CampUpperScreen::disposeAssetWraperTexture() {
    if (!_assetWrapper) return;
    _assetWrapper->disposeScreenAtlasTexture();
    _assetWrapper->disposeTextures();
}

// Showing

/// Where people stand.
int CampUpperScreen::getGround() const {
    constexpr int ABOVE_BOTTOM = 250, HIGHER = 60, FIRST_HIGHER_REGION = 7;
    return roundHalfUp(getCamera()->getViewport().screenBottom - ABOVE_BOTTOM) -
           (_core->getDataManager()->getLastRegion() >= FIRST_HIGHER_REGION ? HIGHER : 0);
}

void CampUpperScreen::initBeforeFirstShow_custom() {
    _isPhone = ScreenShape::MOBILE_SCREEN;
    recalculatePositions();
    NPC_Y_POSITION = getGround();
    _width = getCamera()->getViewport().getVisibleWidth();
    setupUI();
    for (Ref<GNode>* layer : {&_npcCaravanContainer, &_companionContainer, &_npcContainer}) {
        *layer = make<GNode>();
        getNode()->addChild(*layer);
    }
    _npcCaravanContainer->setMouseChildren(false);
    _companionContainer->setMouseChildren(false);
    _npcContainer->setPosition(0, NPC_Y_POSITION);
    refreshCharacter();
    _uiButtons = GNode::createWithComponent<GUI>("campButtons");
    const GViewport& view = getCamera()->getViewport();
    _uiButtons->setBounds(view.getVisibleBounds());
    _uiButtons->getNode()->setMouseEnabled(true);
    getNode()->addChild(_uiButtons->getNode());
}

/// People keep their places in the camp, also when a phone was folded or unfolded.
void CampUpperScreen::fitScreen() {
    recalculatePositions();
    setPositions();
    placeElements();
    double width = getCamera()->getViewport().getVisibleWidth(), wider = width / std::exchange(_width, width);
    int ground = getGround();
    if (std::exchange(NPC_Y_POSITION, ground) != ground || wider != 1) {
        bool isOnHisWay = _characterTween.isRunning();
        stopWalking(); // to where nobody stands any more
        _npcContainer->setPosition(0, ground);
        for (GNode* node :
             {_characterSpine ? _characterSpine->getNode() : nullptr, _companion ? _companion->getNode() : nullptr})
            if (node) node->setPosition(node->getX() * wider, ground);
        if (isOnHisWay && _talkNpc) go(_talkNpc, {});
    }
    if (std::exchange(_isPhone, ScreenShape::MOBILE_SCREEN) == ScreenShape::MOBILE_SCREEN) return;
    scaleForPhone({_npcContainer.get(), _companionContainer.get()});
    if (_characterSpine) _characterSpine->rescale(_isPhone ? HERO_ON_PHONES : HERO);
}

void CampUpperScreen::showStart() {
    MurroError::info("CampUpperScreen.showStart");
    if (!assets()->needChangeAtlas()) return showStart_atlasLoaded();
    _assetWrapper->dispose(); // the player has changed the region meanwhile
    _assetWrapper->initialize(bind(this, &CampUpperScreen::showStart_atlasLoaded));
}

void CampUpperScreen::showStart_atlasLoaded() {
    if (isHidden() || !_core) return;
    GUIElement* last = _prototypeInstance;
    if (last != setContent(assets()->getCurrentCampResourceId())) _drawnAt.clear();
    _prototypeInstanceButtons = _assetWrapper->getViewInstance(COMMON);
    _prototypeInstanceButtons->setController(this);
    _uiButtons->getRoot()->addChild(_prototypeInstanceButtons);
    if (GUIElement* elevator = getElevator())
        _elevatorButton = Button::create(elevator, bind(this, &CampUpperScreen::elevatorMouseDown_handler), _core);
    refreshMuseumNote();
    placeElements();
    showAddonBuildings();
    production()->onAddonBuildingStateChanged.add(bind(this, &CampUpperScreen::addonBuilding_handler));
    refreshMaterialSeller();
    refreshOfferWallNpc();
    refreshCompanion();
    loadNpcs();
    refreshProdBuilding();
    refreshWofVisibility();
    refreshDebrisDiscount();
    setMuseumVisibility(_core->isUnlockedUI("treas"));
    setElevatorButtonVisibility(_core->isUnlockedUI("camp_lower"));
    refreshStoryPassVisibility();
    refreshStoryPassNotification();
    CampGuest::onChanged.add(bind(this, &CampUpperScreen::surroundingsChanged));
    _core->getGameManagers()->getSpecialWeeksManager()->onWeeksChanged.add(
        bind(this, &CampUpperScreen::surroundingsChanged));
    loadParticles();
    _timerPopup = 1000;
    loadSounds();
    openPopupsAtShow();
    _core->getSoundManager()->setRegion(_core->getDataManager()->getLastRegion());
}

void CampUpperScreen::surroundingsChanged() {
    refreshMaterialSeller();
    refreshOfferWallNpc();
    refreshWofVisibility();
    refreshDebrisDiscount();
    refreshStoryPassVisibility();
    refreshStoryPassNotification();
    refreshMuseumNote();
}

int CampUpperScreen::recalculateBuildingPosition(double anchorX) const {
    return roundHalfUp(GameHelper::getScaleDiff(*_core) * anchorX + getCamera()->getViewport().screenLeft);
}

/// The prototype is drawn for the narrowest screens. On wider ones buildings move apart, and the background grows.
void CampUpperScreen::placeElements() {
    const GViewport& view = getCamera()->getViewport();
    constexpr double HIGHEST = 1536; // a tablet's; phones that are unfolded show more sky
    double width = view.getVisibleWidth(), height = view.getVisibleHeight();
    double scale = GameHelper::getScaleDiff(*_core);
    if (GUIElement* dirt = getGUIElement("camp_dirt")) {
        dirt->setAnchorX(view.screenLeft);
        dirt->setPreferredWidth(width);
    }
    if (GUIElement* background = getGUIElement("background")) {
        // On the longest screens it is larger than drawn: its ground stays where the houses stand.
        constexpr double GROUND = 708 / BACKGROUND_WIDTH;
        double drawn = _drawnAt.try_emplace("background", 0, background->getAnchorY()).first->second.y,
               drawnWidth = HIGHEST * BACKGROUND_SHAPE;
        bool isLong = Screen::getCurrentRatio() >= 1.9;
        background->setPreferredWidth(isLong ? width : (height + drawn) * BACKGROUND_SHAPE);
        background->setPreferredHeight(background->getPreferredWidth() / BACKGROUND_SHAPE);
        background->setAnchorY(isLong ? drawn - std::max(0.0, width - drawnWidth) * GROUND : drawn);
    }
    for (const char* name :
         {"caravan", "metalurg", "museum", "cooking", "cookingImageTutorialOnly", "storypass", "wof"}) {
        bool stays = std::string(name) == "wof" && CampGuest::ask(&CampGuest::isTutorialCamp);
        GUIElement* building = stays ? nullptr : getGUIElement(name);
        if (!building) continue;
        GPoint drawn = _drawnAt.try_emplace(name, building->getAnchorX(), building->getAnchorY()).first->second;
        building->setAnchorX(roundHalfUp(scale * drawn.x + view.screenLeft));
        building->setAnchorY(drawn.y + std::max(0.0, view.screenBottom - HIGHEST)); // they stand on the ground
    }

    if (GUIElement* caravan = getGUIElement("caravan")) {
        int region = _core->getDataManager()->getLastRegion();
        double x = caravan->getAnchorX(), y = caravan->getAnchorY();
        if (region == 7) _npcCaravanContainer->setPosition(x, y + 190);
        else if (region == 8) _npcCaravanContainer->setPosition(x + 70, y + 270);
        else
            _npcCaravanContainer->setPosition(
                recalculateBuildingPosition(x + (Screen::getCurrentRatio() < 1.5 ? 250 : 200)),
                view.screenBottom - 444);
    }
}

void CampUpperScreen::soundsLoaded_handler() {
    if (isHidden() || !_core || _core->isDisposed()) return;
    _core->getMineCamera()->getNode()->setPosition(0, 0);
    _core->setTitle(getTopTitle());
    parsePossibleNpcsForQuest();
    showEnd();
    _core->getGameManagers()->getMurroSkinManager()->getMurroSkinChangeSignal().add(
        bind(this, &CampUpperScreen::refreshCharacter));
}

void CampUpperScreen::update_protected(double delta) {
    for (const char* kind : {"caravan", "cooking", "metalurg"}) updateProduction(kind);
    if (_timerPopup > 0 && (_timerPopup -= int(delta)) < 1) {
        _timerPopup = 0;
        initPopupsAfterShow();
    }
    if (_companion) _companion->update(delta);
}

// Hiding

void CampUpperScreen::hideStart() {
    for (Pulses* pulses : {&_addonSpawnTween, &_productionTween})
        while (!pulses->empty()) stopPulse(*pulses, pulses->begin()->first);
    if (_elevatorButton) _elevatorButton->dispose();
    _elevatorButton = nullptr;
    for (RunningTween* tween :
         {&_wofNoteTween, &_museumRewardNoteTween, &_characterTween, &_balloonTween, &_balloonWaits})
        tween->stop();
    CampGuest::onChanged.remove(bind(this, &CampUpperScreen::surroundingsChanged));
    GameManagers* managers = _core ? _core->getGameManagers() : nullptr;
    if (managers)
        managers->getSpecialWeeksManager()->onWeeksChanged.remove(bind(this, &CampUpperScreen::surroundingsChanged));
    if (managers) production()->onAddonBuildingStateChanged.remove(bind(this, &CampUpperScreen::addonBuilding_handler));
    if (managers && _particles_instance) managers->getParticlesManager()->disposeParticles(_particles_instance);
    _particles_instance = nullptr;
    if (_particles_instance_node) _particles_instance_node->dispose();
    _particles_instance_node = nullptr;
    if (_assetWrapper) _assetWrapper->dispose(); // buildings and people go; pictures stay for the next time
    _npcIndexesMap.clear();
    _npcList.clear();
    _timerPopup = 0;
    if (managers)
        managers->getMurroSkinManager()->getMurroSkinChangeSignal().remove(
            bind(this, &CampUpperScreen::refreshCharacter));
    hideEnd();
}

void CampUpperScreen::pauseScreen() {
    AbstractScreen::pauseScreen();
    stopWalking();
    _museumRewardNoteTween.stop();
}

void CampUpperScreen::stopWalking() {
    if (_core && _core->getSoundManager()) _core->getSoundManager()->stopWalkSound();
    _characterTween.stop();
    if (_characterSpine) _characterSpine->setState(CharacterState::IDLE);
}

void CampUpperScreen::unpauseScreen() {
    AbstractScreen::unpauseScreen();
    parsePossibleNpcsForQuest();
    refreshProdBuilding();
    refreshMuseumNote();
    refreshDebrisDiscount(); // he may have cleared the last of it
    refreshCharacter();
}

void CampUpperScreen::onDispose() {
    pauseScreen();
    listenToQuests(false);
    if (_characterSpine) _characterSpine->dispose();
    AbstractScreen::onDispose();
}
