#include "game/world/city/CityScreen.h"
#include "base/Lists.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/components/GSprite.h"
#include "engine/geom/GRectangle.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CitySlotsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/QuestChange.h"
#include "game/backend/records/Tutorial.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/MissingAssets.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/ClipExtended.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/TutorialUtils.h"
#include "game/world/city/CityDecoration.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "game/world/hero/Npc.h"
#include "game/world/hero/PhoneScale.h"
#include "game/world/hero/QuestMark.h"
#include "game/world/mine/AStarLib.h"
#include "gui/cameras/CameraDragManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

static const Register<CityScreen, AbstractScreen> registered("CityScreen");

namespace {

constexpr int CITY_CAMERA = 8; // draws this group
constexpr double SMALL_SCREEN_SCALE = 1.65;
constexpr const char* CITIES[] = {"egypt", "scandinavia", "china", "atlantis", "greece", "amazon", "terra", "mars"};

std::string getLayoutFile(int cityId) {
    if (cityId >= 1 && cityId <= int(std::size(CITIES)))
        return "assets/city/city_" + std::string(CITIES[cityId - 1]) + ".xml";
    std::string usual = "assets/city/city_egypt.xml";
    MurroError::warning("Default: CityScreen.setup",
                        "getCityId() = " + std::to_string(cityId) + " :: default:" + usual);
    return usual;
}

} // namespace

CityScreen::CityScreen() : _missing(make<MissingAssets>()) {
    _missing->onCame.add(bind(this, &CityScreen::showPictures));
}
CityScreen::~CityScreen() = default;

Ref<ScreenAssetWrapper> CityScreen::getAssetWrapperInstance() { return make<ScreenAssetWrapper>(_core.get(), "city"); }
std::string CityScreen::getTopTitle() const { return LocalizationManager::trans("GUI0024"); }
bool CityScreen::handleSystemBackButton() { return _core->back(); }
int CityScreen::number(const char* property) const {
    return _layout ? Dynamic(_layout->get(property, "0")).toInt() : 0;
}

int CityScreen::getCityId() const {
    if (_data.has("city_id")) return readInt(_data["city_id"]);
    return _core->getGameManagers()->getRegionsManager()->getLastUnlockedCity();
}

// Showing

void CityScreen::initBeforeFirstShow_custom() {
    auto layer = [this](const char* name) {
        Ref<GNode> node = make<GNode>(name);
        node->setCameraGroup(CITY_CAMERA);
        getNode()->addChild(node);
        return node.get();
    };
    _cityId = getCityId();
    _scene = layer("city");
    _scene->setMouseEnabled(true);
    _scene->onMouseUp().add(bind(this, &CityScreen::sceneMouseUp_handler));
    _decorations = layer("decorations");
    _npcs = layer("people");
    _hero = layer("hero");
    _isPhone = ScreenShape::MOBILE_SCREEN;
    refreshCharacter();
    _arrow = GameHelper::getArrowAnimation();
    _arrow->getNode()->setCameraGroup(CITY_CAMERA);
    getNode()->addChild(_arrow->getNode());
}

/// A phone was folded, or unfolded: he still sees the hero.
void CityScreen::fitScreen() {
    constexpr double EDGE = 60;
    GNode& view = *_core->getCityCamera()->getNode();
    double hero = _character->getNode()->getX(),
           room = _core->getCityCamera()->getViewport().getVisibleWidth() / 2 - EDGE;
    view.setX(std::clamp(view.getX(), hero - room, hero + room));
    CameraDragManager::updateBounds(getCityBounds());
    CameraDragManager::moveInside();
    if (std::exchange(_isPhone, ScreenShape::MOBILE_SCREEN) == ScreenShape::MOBILE_SCREEN) return;
    scaleForPhone({_npcs.get()});
    _character->rescale(_isPhone ? SMALL_SCREEN_SCALE : 1);
}

void CityScreen::refreshCharacter() {
    GNode* old = _character ? _character->getNode() : nullptr;
    if (old && _core->getGameManagers()->getMurroSkinManager()->isCorrectSkinDisplayed(_character->getActiveSkinId()))
        return;
    double x = old ? old->getX() : 0, y = old ? old->getY() : 0,
           scale = ScreenShape::MOBILE_SCREEN ? SMALL_SCREEN_SCALE : 1;
    if (!_character) _character = CharacterSpineAnimation::createForCamp(_core);
    _character->setAllowedSpecialAnimations(false);
    _character->setAllowedTiredAnimations(false);
    _character->setAllowedFastAnimations(false);
    _character->setup(_core, _hero, x, y);
    _character->rescale(scale);
}

void CityScreen::showStart() {
    if (int id = getCityId(); id != _cityId) {
        _cityId = id;
        clear();
    }
    ++_visit;
    _layout = GXmlPrototypeParser::fromXml(EmbeddedData::instance()->getAsString(getLayoutFile(_cityId)));
    _core->getCityCamera()->getNode()->setPosition(0, 0);
    _core->getDataManager()->enterCity(_core->getGameManagers()->getRegionsManager()->getCityId(_cityId),
                                       inVisit(&CityScreen::loadPictures));
}

/// A step that comes late, when he has gone or is in another town, is none of this visit.
template<class... Args> Callback<Args...> CityScreen::inVisit(void (CityScreen::*step)(Args...)) {
    return bind(this, [this, step, visit = _visit](Args... args) {
        if (visit == _visit && _core && !isHidden()) (this->*step)(args...);
    });
}

void CityScreen::loadPictures(const Dynamic& reply) {
    _people = reply;
    std::vector<Asset*> pictures;
    for (const Ref<GPrototype>& element : _layout->children) {
        std::string name = element->get("texture");
        if (element->name != "element" || name.empty() || _pictures.contains(name)) continue;
        pictures.push_back(_pictures[name] =
                               _core->getAssetManager()->createImageAsset(name, name, 0, 0, _layout->get("url")));
    }
    _core->getAssetManager()->loadAssets(pictures, inVisit(&CityScreen::placePictures));
}

void CityScreen::placePictures() {
    for (const Ref<GPrototype>& element : _layout->children) {
        std::string name = element->get("texture");
        if (!_pictures.contains(name)) continue;
        auto value = [&](const char* property, const char* usual) {
            return Dynamic(element->get(property, usual)).toDouble();
        };
        auto* sprite = GNode::createWithComponent<GSprite>(name);
        GNode* node = sprite->getNode();
        node->setPosition(value("x", "0") - 512, value("y", "0") - 384);
        node->setScale(value("scaleX", "1"), value("scaleY", "1"));
        node->setMouseEnabled(true);
        node->setVisible(false); // until it has its picture
        _scene->addChild(node);
    }
    showPictures();
    setupPathFinding();
    loadPeople();
}

void CityScreen::showPictures() {
    if (isDisposed() || !_core || isHidden()) return;
    for (int i = 0; i < _scene->getChildCount(); ++i) {
        GNode* node = _scene->getChildAt(i);
        auto* sprite = node->getComponent<GSprite>();
        auto picture = _pictures.find(node->getName());
        if (!sprite || sprite->getTexture() || picture == _pictures.end()) continue;
        auto* asset = dynamic_cast<BitmapAsset*>(picture->second);
        if (asset && asset->getTexture()) {
            sprite->setTexture(asset->getTexture());
            node->setVisible(true);
            continue;
        }
        MurroError::warning("CityScreen.cityAssetsLoaded_textureCreated",
                            "cant add sprite to scene: " + node->getName());
        _missing->add(picture->second);
    }
}

void CityScreen::loadPeople() {
    std::vector<SoundAsset*> sounds;
    fitScreen(); // they come in the size for the device that it is now
    for (const Dynamic& person : readList(_people["npcs"])) {
        if (person.isNull()) continue;
        const std::string& sound = addNpc(readInt(person["def_id"]), readInt(person["slot"]))->getMobileSoundAsset();
        SoundAsset* asset = sound.empty() ? nullptr : _core->getSoundManager()->createSoundAsset(sound);
        if (asset) addUnique(sounds, asset);
    }
    if (sounds.empty() || !_core->getSoundManager()->isSoundOn()) finishInitialization();
    else _core->getSoundManager()->loadAssets(sounds, inVisit(&CityScreen::finishInitialization));
    for (Npc* npc : getNpcs()) npc->load();
}

void CityScreen::finishInitialization() {
    parsePossibleNpcsForQuest();
    _core->getBottomMenu()->show("city");
    _core->setTitle(getTopTitle());
    listenToQuests(true);
    for (const Dynamic& decoration : readList(_people["decors"]))
        if (!decoration.isNull()) addDecoration(readInt(decoration["def_id"]), readInt(decoration["slot"]));
    GRectangle bounds = getCityBounds();
    CameraDragManager::apply(_core->getCityCamera(), bounds)
        ->setPopupVisibleStopsDrag(true)
        ->setPosition(getFoot(_column, _row).x, 0);
    _ready = true;
    showEnd();
}

void CityScreen::showEnd() {
    AbstractScreen::showEnd();
    _core->getSoundManager()->setRegion(_core->getLoadersManager()->getCitiesLoader()->getRegionId(_cityId));
    _core->getGameManagers()->getMurroSkinManager()->getMurroSkinChangeSignal().add(
        bind(this, &CityScreen::refreshCharacter));
}

/// Where its middle may be: from the city's left end to its right one.
GRectangle CityScreen::getCityBounds() const {
    const GViewport& view = _core->getCityCamera()->getViewport();
    double least = -view.screenLeft, greatest = view.screenLeft - (view.screenRight - 1024) + number("width");
    return {least, 0, std::max(0.0, greatest - least), 0};
}

void CityScreen::clear() {
    for (GNode* layer : {_scene.get(), _decorations.get(), _npcs.get()})
        if (layer) layer->disposeChildren();
    _pan.stop();
    _missing->clear();
    for (WeakRef<QuestMark>& mark : _marks) {
        if (mark && mark->getNode()) mark->getNode()->dispose();
        mark = nullptr;
    }
}

void CityScreen::hideStart() {
    _ready = false;
    stopWalking();
    clear();
    CameraDragManager::disposeInstance();
    CameraDragManager::enabled = true;
    listenToQuests(false);
    for (const auto& [name, asset] : std::exchange(_pictures, {})) _core->getAssetManager()->disposeAsset(asset);
    _core->getGameManagers()->getMurroSkinManager()->getMurroSkinChangeSignal().remove(
        bind(this, &CityScreen::refreshCharacter));
    AbstractScreen::hideStart();
}

void CityScreen::pauseScreen() {
    AbstractScreen::pauseScreen();
    stopWalking();
}

void CityScreen::unpauseScreen() {
    AbstractScreen::unpauseScreen();
    refreshCharacter();
}

void CityScreen::onDispose() {
    _pan.stop();
    GameHelper::disposeTween(_step);
    CameraDragManager::enabled = true;
    AbstractScreen::onDispose();
}

void CityScreen::update_protected(double delta) {
    AbstractScreen::update_protected(delta);
    if (_ready) handleQuestMarks();
}

// Who and what is here

std::vector<Npc*> CityScreen::getNpcs() const {
    std::vector<Npc*> all;
    for (int i = 0; _npcs && i < _npcs->getChildCount(); ++i)
        if (Npc* npc = _npcs->getChildAt(i)->getComponent<Npc>()) all.push_back(npc);
    return all;
}

Npc* CityScreen::addNpc(int npcId, int slotId) {
    Npc* npc = GNode::createWithComponent<Npc>("npc_" + std::to_string(npcId));
    npc->setup(npcId, _core, slotId, Npc::CITY);
    if (slotId == 0) MurroError::warning("CityScreen.addNpc NPC with incorrect SLOT!", std::to_string(npcId));
    GPoint cell = _core->getLoadersManager()->getCitySlotsLoader()->getTabletPositionForSlot(slotId),
           foot = getFoot(int(cell.x), int(cell.y));
    GNode* node = npc->getNode();
    node->setPosition(foot.x, foot.y);
    if (ScreenShape::MOBILE_SCREEN)
        node->setScale(node->getScaleX() * SMALL_SCREEN_SCALE, node->getScaleY() * SMALL_SCREEN_SCALE);
    npc->onMouseClick().add(bind(this, &CityScreen::npcClicked));
    _npcs->addChild(node);
    return npc;
}

HintTarget CityScreen::getHintTarget(const TutorialAction& action) {
    Npc* npc = action.position == "npc" ? getNpc(action.entity) : nullptr;
    GNode* figure = npc && !npc->beingRemoved && npc->getSpine() ? npc->getSpine()->getNode() : nullptr;
    return {figure, figure};
}

void CityScreen::removeNpc(int slotId) {
    for (Npc* npc : getNpcs()) {
        if (npc->getSlot() != slotId || npc->beingRemoved) continue;
        if (npc->getSpine()) TutorialUtils::stopHints(npc->getSpine()->getNode());
        npc->beingRemoved = true;
        WeakRef<Npc> leaving = npc;
        auto gone = [leaving] {
            if (leaving && leaving->getNode()) leaving->getNode()->dispose();
        };
        npc->onRemoveNpcCity.add(bind(this, [gone](Npc*) { gone(); }));
        GTween::create(npc->getNode(), 1)->to("alpha", 0)->onComplete(bind(this, gone));
    }
}

void CityScreen::addDecoration(int decorationId, int slotId) {
    GPoint cell = _core->getLoadersManager()->getCitySlotsLoader()->getTabletPositionForSlot(slotId);
    if (cell.x < 0 || cell.y < 0) return;
    auto* decoration = GNode::createWithComponent<CityDecoration>("decoration");
    GPoint foot = getFoot(int(cell.x), int(cell.y));
    decoration->getNode()->setPosition(foot.x - 30, foot.y);
    _decorations->addChild(decoration->getNode());
    decoration->setup(_core, decorationId, slotId);
}

void CityScreen::listenToQuests(bool listen) {
    INpcQuests* quests = INpcQuests::instance;
    if (!quests || _listens == listen) return;
    _listens = listen;
    if (listen) quests->onChange.add(bind(this, &CityScreen::questChanged));
    else quests->onChange.remove(bind(this, &CityScreen::questChanged));
}

void CityScreen::questChanged(const QuestChange& change) {
    if (change.place != QuestChange::CITY || change.cityId != _cityId) return;
    if (change.kind == QuestChange::SPAWN_NPC) addNpc(change.objectId, change.slotId)->load();
    else if (change.kind == QuestChange::REMOVE_NPC) removeNpc(change.slotId);
    else if (change.kind == QuestChange::ADD_DECO) addDecoration(change.objectId, change.slotId);
    else
        for (int i = _decorations->getChildCount() - 1; i >= 0; --i)
            if (auto* decoration = _decorations->getChildAt(i)->getComponent<CityDecoration>();
                decoration && decoration->getSlot() == change.slotId)
                decoration->getNode()->dispose();
}
