#include "game/player/unlocks/MurroSkinManager.h"
#include "base/Lists.h"
#include "base/Random.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MurroSkinsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static constexpr double SAVE_DELAY = 5; // seconds: the player may still be choosing

// A costume

MurroSkinDef::MurroSkinDef(MurroSkinsLoaderCSV& table, int id)
    : id(id), name(table.getName(id)), nameLoc(table.getNameLoc(id)), mobileAsset(table.getMobileAsset(id)),
      spineAsset(table.getSpineAsset(id)), spineSkin(table.getSpineSkin(id)),
      idleAnimationDelay(table.getIdleAnimationDelay(id)), tiredAnimationDelay(table.getTiredAnimationDelay(id)),
      _idle(table.getSupportIdleAnimation(id)), _tired(table.getSupportTiredAnimation(id)) {
    if (_idle.empty()) {
        MurroError::warning("MurroSkinDef.setSupportIdleSkin",
                            "Supported idle skins is null or empty for def id: " + std::to_string(id));
        _idle.push_back("Idle");
    }
    if (_tired.empty()) {
        MurroError::warning("MurroSkinDef.setSupportTiredSkin",
                            "Supported tired skins is null or empty for def id: " + std::to_string(id));
        _tired.push_back("Tired");
    }
}

const std::string& MurroSkinDef::first(const std::vector<std::string>& animations) {
    static const std::string none;
    return animations.empty() ? none : animations.front();
}

const std::string& MurroSkinDef::special(const std::vector<std::string>& animations) {
    if (animations.size() < 2) return first(animations);
    return animations[size_t(1 + Random::below(int(animations.size()) - 1))];
}

// All of them

void MurroSkinManager::init(LoadersManager* loadersManager, DataManager* dataManager, PopupManager* popupManager) {
    _loadersManager = loadersManager;
    _dataManager = dataManager;
    _popupManager = popupManager;
    const Dynamic& profile = dataManager->getMainXml();
    std::vector<int> owned = readIntList(profile["murro_skins"]);
    for (int id : loadersManager->getMurroSkinsLoader()->getAllFreeMurroSkins()) owned.push_back(id);
    for (int id : owned)
        if (id > 0 && !isSkinOwned(id)) _ownedSkins.push_back(id);
    _activeSkinId = readInt(profile["murro_skins_active"]);
    if (_activeSkinId < 1 || !areSkinsEnabled()) _activeSkinId = getDefaultSkinId();
    sortSkins();
}

bool MurroSkinManager::areSkinsEnabled() const {
    return _loadersManager && _loadersManager->getConfigMobileLoader()->getMurroSkinsEnabled();
}
int MurroSkinManager::getDefaultSkinId() const {
    return std::max(1, _loadersManager->getConfigMobileLoader()->getDefaultMurroSkin());
}
bool MurroSkinManager::isSkinOwned(int id) { return contains(_ownedSkins, id); }

void MurroSkinManager::sortSkins() {
    MurroSkinsLoaderCSV* table = _loadersManager->getMurroSkinsLoader();
    std::stable_sort(_ownedSkins.begin(), _ownedSkins.end(),
                     [table](int a, int b) { return table->getOrderId(a) > table->getOrderId(b); });
}

void MurroSkinManager::changeActiveSkin(int id) {
    if (id == _activeSkinId) return;
    _activeSkinId = id;
    _activeSkinDef = nullptr;
    GameHelper::disposeTween(_saving);
    _saving = GTween::delay(SAVE_DELAY, bind(this, &MurroSkinManager::saveChangedSkin));
    _murroSkinChangeSignal.dispatch();
}

void MurroSkinManager::saveChangedSkin() {
    if (!_saving) return;
    GameHelper::disposeTween(_saving);
    _saving = nullptr;
    _dataManager->changeMurroSkin(_activeSkinId);
}

void MurroSkinManager::addOwnedSkin(int id, bool showPopup) {
    if (isDisposed()) return;
    Dynamic news = Dynamic::object({{"skin_id", id}});
    if (isSkinOwned(id)) news.set("gems", GEMS_FOR_SECOND);
    else {
        _ownedSkins.push_back(id);
        sortSkins();
    }
    if (showPopup && _popupManager) _popupManager->showDialog("NewMurroSkinPopup", news);
}

std::vector<ShopItemStruct> MurroSkinManager::getOwnedSkinsAsShopStruct() const {
    std::vector<ShopItemStruct> list;
    for (int id : _ownedSkins)
        if (_loadersManager->getMurroSkinsLoader()->exists(id)) // one may have left the game
            list.push_back({.id = id, .item_type = ItemType::MURRO_SKIN, .order_id = id});
    return list;
}

Ref<MurroSkinDef> MurroSkinManager::getActiveSkinData() {
    if (!_activeSkinDef) _activeSkinDef = getSkinDataForId(std::max(1, _activeSkinId));
    return _activeSkinDef;
}

Ref<MurroSkinDef> MurroSkinManager::getSkinDataForId(int id) const {
    if (id < 1) return nullptr;
    MurroSkinsLoaderCSV* table = _loadersManager->getMurroSkinsLoader();
    return table->exists(id) ? make<MurroSkinDef>(*table, id) : make<MurroSkinDef>();
}

Ref<MurroSkinDef> MurroSkinManager::getDefaultSkinData() {
    if (!_defaultSkinDef) _defaultSkinDef = getSkinDataForId(getDefaultSkinId());
    return _defaultSkinDef;
}

void MurroSkinManager::dispose_protected() {
    GameHelper::disposeTween(_saving);
    _ownedSkins.clear();
    GameManagerInstance::dispose_protected();
}
