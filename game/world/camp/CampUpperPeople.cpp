// Who stands in the camp, and the hero who walks among them.
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUI.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/QuestChange.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/records/Tutorial.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/ClipExtended.h"
#include "game/money/ads/OfferWallPromotionPopup.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/TutorialUtils.h"
#include "game/world/camp/CampUpperAssetWrapper.h"
#include "game/world/camp/CampUpperScreen.h"
#include "game/world/camp/OfferwallNpc.h"
#include "game/world/hero/CaravanNpc.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "game/world/hero/CompanionNpc.h"
#include "game/world/hero/MaterialSellerNpc.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <cmath>

namespace {

/// From the left of the design, in the order in which they are taken.
constexpr int NPC_POSITIONS[] = {1710, 1410, 790, 490, 1560, 1260, 640, 340, 1860, 190, 2000, 50};

template<class T> void removeFirst(std::vector<T>& list, const T& value) {
    if (auto found = std::find(list.begin(), list.end(), value); found != list.end()) list.erase(found);
}

} // namespace

// The list lives as long as the game, whether or not the camp is shown

void CampUpperScreen::initNpcList() {
    NpcLoaderCSV& table = *_core->getLoadersManager()->getNpcLoader();
    for (const Dynamic& person : readList(_core->getDataManager()->getMainXml()["camp"]["npcs"])) {
        int id = readInt(person["def_id"]);
        if (_core->getStoriesManager()->isStoryActive(std::max(0, table.getEventId(id)))) addUnique(_npcIdList, id);
    }
    if (INpcQuests* quests = INpcQuests::instance)
        for (int id : quests->getQuestNpcsForCampInit()) addUnique(_npcIdList, id);
}

bool CampUpperScreen::hasSpawnedNpc(int npcId) const { return contains(_npcIdList, npcId); }

void CampUpperScreen::spawnNpc(int npcId) {
    _npcIdList.push_back(npcId);
    if (!_npcContainer || isHidden()) return; // he comes with the next show
    addNpc(npcId);
    parsePossibleNpcsForQuest();
}

void CampUpperScreen::addStoryNpc(int storyId) {
    NpcLoaderCSV& table = *_core->getLoadersManager()->getNpcLoader();
    for (const Dynamic& person : readList(_core->getDataManager()->getMainXml()["camp"]["npcs"]))
        if (int id = readInt(person["def_id"]); table.getEventId(id) == storyId && !hasSpawnedNpc(id)) spawnNpc(id);
}

void CampUpperScreen::removeStoryNpc(int storyId) {
    NpcLoaderCSV& table = *_core->getLoadersManager()->getNpcLoader();
    for (int id : std::vector<int>(_npcIdList))
        if (table.getEventId(id) == storyId) removeNpc(id);
}

/// He comes and goes with his week, but for somebody who lives here.
void CampUpperScreen::refreshMaterialSeller() {
    int next =
        _core->isTutorialFinished() ? _core->getGameManagers()->getSpecialWeeksManager()->getMaterialSeller() : 0;
    if (next == _materialSellerId) return;
    if (int old = std::exchange(_materialSellerId, 0)) removeNpc(old);
    if (!next || hasSpawnedNpc(next)) return;
    _materialSellerId = next;
    spawnNpc(next);
}

void CampUpperScreen::refreshOfferWallNpc() {
    int next = CampGuest::ask(&CampGuest::getOfferWall).npcId, old = std::exchange(_offerWallNpcId, next);
    auto warn = [](const std::string& text) { MurroError::warning("CampUpperScreen.refreshOfferWallNpc", text); };
    if (next == old) {
        if (old > 0 && !hasSpawnedNpc(old))
            warn("Offerwall NPC " + std::to_string(old) + " should be shown but not shown!");
        return;
    }
    if (old > 0) {
        if (hasSpawnedNpc(old)) removeNpc(old);
        else warn("trying to remove offerwall NPC " + std::to_string(old) + " but not shown!");
    }
    if (next > 0) {
        if (!hasSpawnedNpc(next)) spawnNpc(next);
        else warn("trying to show offerwall NPC " + std::to_string(next) + " but already shown!");
    }
}

// On the screen

void CampUpperScreen::loadNpcs() {
    _core->setLoadingInfo(Curtain::LOAD_PROGRESS_CAMP_NPC);
    assets()->disposeNpcs();
    _npcContainer->disposeChildren();
    _npcIndexesMap.clear();
    _npcList.clear();
    for (Place& place : _places) place.npcIds.clear();
    fitScreen(); // they come in the size for the device that it is now
    _soundsToLoad.clear();
    for (int id : _npcIdList) {
        const std::string& sound = addNpc(id, false)->getMobileSoundAsset();
        if (SoundAsset* asset = sound.empty() ? nullptr : _core->getSoundManager()->createSoundAsset(sound))
            addUnique(_soundsToLoad, asset);
    }
    assets()->loadNpcs();
}

void CampUpperScreen::loadSounds() {
    std::vector<SoundAsset*> sounds = std::exchange(_soundsToLoad, {});
    if (sounds.empty() || !_core->getSoundManager()->isSoundOn()) return soundsLoaded_handler();
    _core->getSoundManager()->loadAssets(sounds, bind(this, &CampUpperScreen::soundsLoaded_handler));
}

const Class& CampUpperScreen::getNpcClass(int npcId) const {
    if (_core->getGameManagers()->getSpecialWeeksManager()->getMaterialSeller() == npcId)
        return Class::of<MaterialSellerNpc>();
    bool isOfferWall = CampGuest::ask(&CampGuest::getOfferWall).npcId == npcId;
    return isOfferWall ? Class::of<OfferwallNpc>() : Class::of<Npc>();
}

Npc* CampUpperScreen::addNpc(int npcId, bool load) {
    int index = 0;
    while (index < PLACES - 1 && !_places[index].npcIds.empty()) ++index;
    Npc* npc = assets()->createNpc(npcId, index, load, getNpcClass(npcId));
    addUnique(_places[index].npcIds, npcId);
    npc->onMouseClick().add(bind(this, &CampUpperScreen::go));
    _npcContainer->addChild(npc->getNode());
    _npcIndexesMap[npc] = index;
    _npcList.push_back(npc);
    recalculatePositions();
    setPositions();
    return npc;
}

Npc* CampUpperScreen::getNpc(int npcId) const {
    for (const WeakRef<Npc>& npc : _npcList)
        if (npc && npc->getId() == npcId) return npc;
    return nullptr;
}

HintTarget CampUpperScreen::getHintTarget(const TutorialAction& action) {
    Npc* npc = action.position == "npc" ? getNpc(action.entity) : nullptr;
    GNode* figure = npc && npc->getSpine() ? npc->getSpine()->getNode() : nullptr;
    return {figure, figure};
}

/// His place is free at once; he himself fades a little later.
void CampUpperScreen::removeNpc(int npcId) {
    if (!_npcContainer) return removeFirst(_npcIdList, npcId); // nobody has seen him yet
    for (const WeakRef<Npc>& shown : std::vector<WeakRef<Npc>>(_npcList)) {
        Npc* npc = shown;
        if (!npc || npc->getId() != npcId) continue;
        npc->beingRemoved = true;
        if (npc->getSpine()) TutorialUtils::stopHints(npc->getSpine()->getNode());
        npc->onRemoveNpcCamp.add(bind(this, &CampUpperScreen::npcRemoved_handler));
        WeakRef<Npc> leaving = npc;
        GTween::create(npc->getNode(), 1)->next(1)->to("alpha", 0)->onComplete(bind(this, [this, leaving] {
            npcRemoved_handler(leaving);
        }));
        for (Place& place : _places) removeFirst(place.npcIds, npcId);
        _npcIndexesMap.erase(npc);
        std::erase_if(_npcList, [npc](const WeakRef<Npc>& other) { return other.get() == npc; });
    }
    recalculatePositions();
    setPositions();
    removeFirst(_npcIdList, npcId);
}

void CampUpperScreen::npcRemoved_handler(Npc* npc) {
    if (npc && npc->getNode()) npc->getNode()->dispose();
}

void CampUpperScreen::recalculatePositions() {
    for (int i = 0; i < PLACES; ++i) _places[i].x = recalculatePosition(NPC_POSITIONS[i]);
}

int CampUpperScreen::recalculatePosition(double anchorX) const {
    double scale = GameHelper::getScaleDiff(*_core), left = getCamera()->getViewport().screenLeft;
    size_t people = _npcList.size();
    if (people <= 8) return roundHalfUp(scale * anchorX + left);
    double closer = (people <= 10 ? 0.85 : 0.7) * scale;
    return roundHalfUp((people <= 10 ? 200 : 450) * closer + closer * anchorX + left);
}

void CampUpperScreen::setPositions() {
    for (const WeakRef<Npc>& npc : _npcList) // those of another region may be gone
        if (npc && npc->getNode()) npc->getNode()->setPosition(_places[_npcIndexesMap[npc]].x, 0);
}

bool CampUpperScreen::isAnybodySpeaking() const {
    return std::ranges::any_of(_npcList, [](const WeakRef<Npc>& npc) { return npc && npc->showingText; });
}

void CampUpperScreen::parsePossibleNpcsForQuest() {
    if (!_npcContainer) return;
    std::vector<GNode*> marked, speaking; // no mark covers words
    for (int i = 0; i < _npcContainer->getChildCount(); ++i)
        if (Npc* npc = _npcContainer->getChildAt(i)->getComponent<Npc>(); npc && npc->showingText)
            speaking.push_back(npc->getNode());
        else if (npc && npc->refreshQuestMark()) marked.push_back(npc->getNode());
    for (const std::vector<GNode*>& inFront : {marked, speaking})
        for (GNode* node : inFront) _npcContainer->addChild(node);
}

// The hero walks, and talks

void CampUpperScreen::refreshCharacter() {
    MurroSkinManager* skins = _core->getGameManagers()->getMurroSkinManager();
    GNode* old = _characterSpine ? _characterSpine->getNode() : nullptr;
    if (old && skins->isCorrectSkinDisplayed(_characterSpine->getActiveSkinId())) return;
    double x = old ? std::round(old->getX()) : GameHelper::getNotchOffset(*_core) + 110;
    if (!_characterSpine) _characterSpine = CharacterSpineAnimation::createForCamp(_core);
    _characterSpine->setAllowedSpecialAnimations(false);
    _characterSpine->setAllowedTiredAnimations(false);
    _characterSpine->setAllowedFastAnimations(false);
    _characterSpine->setup(_core, getNode(), x, NPC_Y_POSITION);
    _characterSpine->rescale(ScreenShape::MOBILE_SCREEN ? HERO_ON_PHONES : HERO);
    if (_uiButtons) getNode()->addChild(_uiButtons->getNode()); // buttons stay over him
}

/// A tap on the ground, at the height of the people.
void CampUpperScreen::backgroundMouseUp_handler(const GMouseInput& input) {
    const double HEIGHT = ScreenShape::MOBILE_SCREEN ? 260 : 200; // up to their hats
    if (input.worldY > NPC_Y_POSITION - HEIGHT && input.worldY < NPC_Y_POSITION) go(goingToNpc(input.worldX), input);
}

/// Whoever stands nearest; of two in one place the one in front.
Npc* CampUpperScreen::goingToNpc(double x) const {
    double reach = ScreenShape::MOBILE_SCREEN ? 85 : 60; // from his middle to the rim of his hat
    Npc* found = nullptr;
    for (int i = _npcContainer->getChildCount() - 1; i >= 0; --i) {
        Npc* npc = _npcContainer->getChildAt(i)->getComponent<Npc>();
        if (!npc || npc->beingRemoved || !npc->canTalk()) continue;
        double distance = std::abs(npc->getNode()->getX() - x);
        if (distance < reach) {
            found = npc;
            reach = distance;
        }
    }
    return found;
}

void CampUpperScreen::go(Npc* npc, const GMouseInput& input) {
    constexpr double BESIDE = 100, SPEED = 450;
    GNode* hero = _characterSpine->getNode();
    double scale = GameHelper::getScaleDiff(*_core), x = hero->getX(), target = input.worldX;
    if (npc) target = npc->getNode()->getX() + (npc->getNode()->getX() > x ? -BESIDE : BESIDE) * scale;
    _talkNpc = npc;
    if (target == x) return talkToNpc(npc);
    _characterTween = GTween::create(hero, std::abs(target - x) / (SPEED * scale))
                          ->to("x", target)
                          ->onComplete(bind(this, &CampUpperScreen::moveComplete_handler));
    _characterSpine->setState(CharacterState::MOVING, target > x ? Heading::RIGHT : Heading::LEFT);
    _core->getSoundManager()->playWalkSound(SoundManager::SND_CAMP_WALK);
}

void CampUpperScreen::moveComplete_handler() {
    _core->getSoundManager()->stopWalkSound();
    _characterSpine->setState(CharacterState::IDLE);
    talkToNpc(_talkNpc);
}

void CampUpperScreen::talkToNpc(Npc* npc) {
    if (!npc || !npc->getNode() || npc->isAsking()) return;
    GNode* figure = npc->getSpine()->getNode();
    figure->setScaleX(std::copysign(figure->getScaleX(), npc->getNode()->getX() - _characterSpine->getNode()->getX()));
    int type = npc->getTalkType();
    if (type == Npc::TALK_ACCEPT) {
        npc->talkTo();
    } else if (type == Npc::TALK_MATERIAL_SELLER) {
        // Asked something meanwhile, he stays where he is.
        if (!_core->getPopupManager()->getFrontPopup())
            _core->showScreen(ScreenType::SHOP, Dynamic::object({{"activeTab", "materialSell"}}));
    } else if (type == Npc::TALK_OFFERWALL || type == Npc::TALK_OFFERWALL_DOUBLE_PROMOTION) {
        _core->getPopupManager()->showDialog<OfferWallPromotionPopup>();
        DWHEvents::sendEventOfferWallNpc("click_npc", npc->getId(), type == Npc::TALK_OFFERWALL_DOUBLE_PROMOTION);
    } else if (!CampGuest::ask(&CampGuest::receive, npc->getId())) {
        npc->talkTo();
        npc->showText();
    }
    parsePossibleNpcsForQuest();
    refreshProdBuilding();
}

// Who can't be talked to

void CampUpperScreen::refreshCompanion() {
    constexpr double NEAREST = 50;
    if (_companion || !_companionContainer || !canAddcompanion()) return;
    double distance = NEAREST + Random::below(50), side = Random::below(2) ? 1 : -1;
    auto* companion = GNode::createWithComponent<CompanionNpc>("companion");
    companion->getNode()->setPosition(_characterSpine->getNode()->getX() + side * distance, NPC_Y_POSITION);
    companion->setup(0, _core, 0, Npc::CAMP);
    companion->load();
    companion->setCharacter(_characterSpine);
    _companionContainer->addChild(companion->getNode());
    _companion = companion;
}

void CampUpperScreen::loadCaravanNpc() {
    constexpr double LARGER = 1.8;
    _npcCaravanContainer->disposeChildren();
    auto* caravan = GNode::createWithComponent<CaravanNpc>("caravanNpc");
    if (_core->getDataManager()->getLastRegion() >= 7) caravan->getNode()->setScale(LARGER, LARGER);
    _npcCaravanContainer->addChild(caravan->getNode());
    caravan->setup(0, _core, 0, Npc::CAMP);
    caravan->load();
}

// Quests

void CampUpperScreen::listenToQuests(bool listen) {
    INpcQuests* quests = INpcQuests::instance;
    if (!quests || _listensToQuests == listen) return;
    _listensToQuests = listen;
    Callback<const QuestChange&> changed = bind(this, &CampUpperScreen::questChanged);
    Callback<> refresh = bind(this, &CampUpperScreen::refreshCompanion);
    if (listen) {
        quests->onChange.add(changed);
        quests->onStepStart.add(refresh);
        quests->onQuestFinished.add(refresh);
    } else {
        quests->onChange.remove(changed);
        quests->onStepStart.remove(refresh);
        quests->onQuestFinished.remove(refresh);
    }
}

void CampUpperScreen::questChanged(const QuestChange& change) {
    if (change.place != QuestChange::CAMP || change.objectId < 1) return;
    if (change.kind == QuestChange::SPAWN_NPC && !hasSpawnedNpc(change.objectId)) spawnNpc(change.objectId);
    if (change.kind == QuestChange::REMOVE_NPC) removeNpc(change.objectId);
}

/// The dog joins the hero when the tutorial has told of him.
bool CampUpperScreen::canAddcompanion() const {
    auto [quest, step] = CampGuest::ask(&CampGuest::getCompanionQuest);
    return quest > 0 && INpcQuests::instance && INpcQuests::instance->isQuestActiveOrFinished(quest, step);
}
