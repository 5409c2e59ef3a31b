// Which pictures a floor needs. What the last one used too stays loaded.
#include "base/Lists.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/media/assets/AssetManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/screens/popups/LoadingPopup.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include <algorithm>

constexpr int MOVES_WITH_PRICE = 15; // that are shown for things which can be moved
constexpr int CELL = MineTile::SIZE;

AnimatedAsset* MineLoader::createAnimatedAsset(int tileId, const std::string& mobileAsset, int frames, double pivotX,
                                               double pivotY, int frameWidth, int frameHeight, bool horizontalFlip,
                                               bool verticalFlip, int rotation) {
    if (mobileAsset.empty())
        MurroError::warning("MineLoader.createAnimatedAsset src == null", std::to_string(tileId) + "," +
                                                                              std::to_string(getFloorId()) + "," +
                                                                              std::to_string(getMineId()));
    std::string id = "mine" + mobileAsset;
    bool turned = horizontalFlip || verticalFlip || rotation;
    if (turned)
        id += std::string("_") + (horizontalFlip ? "true" : "false") + "_" + (verticalFlip ? "true" : "false") + "_" +
              std::to_string(rotation);
    AssetManager& assets = *AssetManager::getInstance();
    Asset* known = turned ? assets.getAsset(id) : nullptr;
    AnimatedAsset* asset = assets.createAnimatedAsset(id, mobileAsset, pivotX, pivotY, frameWidth, frameHeight, frames);
    if (!asset || !turned || known) return asset;
    if (horizontalFlip) asset->flipX();
    if (verticalFlip) asset->flipY();
    if (rotation) asset->rotate(rotation);
    return asset;
}

ImageAsset* MineLoader::createImageAsset(const std::string& mobileAsset, const PictureOptions& options) {
    std::string name = mobileAsset + (options.small ? "_small" : "");
    return AssetManager::getInstance()->createImageAsset((options.minePrefix ? "mine_" : "") + name, name, 0, 0,
                                                         options.path, options.scaleFactor);
}

TiledAsset* MineLoader::createTiledAsset(int id, const std::string& name, const std::string& mobileAsset,
                                         int frameWidth, int frameHeight) {
    if (mobileAsset.empty())
        MurroError::error("MineLoader.createTiledAsset",
                          "Empty mobile_asset parameter " + name + "," + std::to_string(id));
    return AssetManager::getInstance()->createTiledAsset("mine" + mobileAsset, mobileAsset, 0, 0, frameWidth,
                                                         frameHeight);
}

void MineLoader::generateAssets() {
    std::vector<Ref<Asset>> wanted = _renderer->prepare(*this);
    auto want = [&](Asset* asset) {
        if (asset) wanted.push_back(asset);
    };
    LoadersManager& tables = *_core->getLoadersManager();
    if (std::optional<ItemDef> item = MineGuest::ask(&MineGuest::getThingToDigFor))
        want(createImageAsset(tables.getObjectMobileAsset(item->object_id, item->type), {.small = true}));

    _staminaValues.clear();
    auto addPrice = [&](int price) { addUnique(_staminaValues, price); };
    for (const Ref<MineTile>& tile : _tileDefs) {
        for (const std::vector<Ref<Loot>>* list : {&tile->loot, &tile->npcLoot})
            for (const Ref<Loot>& loot : *list) want(loot->asset);
        if (tile->getStaminaCost() > 0) addPrice(tile->getStaminaCost());
        if (int move = tile->getDraggableStaminaCost(); move > 0)
            for (int i = 0; i < MOVES_WITH_PRICE; ++i) addPrice(i * move);
    }

    // What scripts may bring later
    Dynamic later = _plan.getJson()["mobile_assets"];
    auto entries = [&](const char* key) {
        std::vector<std::string> list = split(GameHelper::getStringFromJSON(later, key), ",");
        std::erase_if(list, [](const std::string& entry) { return entry.empty() || entry == "{}"; });
        return list;
    };
    for (const std::string& entry : entries("spawning_subtypes")) {
        int look = ReflectUtil::stringToInt(entry.substr(entry.find(':') + 1));
        std::string picture = tables.getTilesLoader()->subtypes().getMobileAsset(look);
        if (picture.empty())
            MurroError::warning("MineLoader.generateAssets spawningSubtypes subtype_mobile_asset == null",
                                "id = " + std::to_string(look));
        else
            want(createAnimatedAsset(look, picture, tables.getTilesLoader()->subtypes().getFrames(look), 0, 0, CELL,
                                     CELL));
    }
    for (const std::string& entry : entries("spawning_draggables")) {
        int thing = ReflectUtil::stringToInt(entry.substr(0, entry.find('_')));
        std::string picture = thing ? tables.getDraggablesLoader()->getMobileAsset(thing) : "";
        if (picture.empty())
            MurroError::warning("MineLoader.generateAssets spawningDraggables draggable_mobile_asset == null",
                                "id = " + std::to_string(thing));
        else want(createAnimatedAsset(thing, picture, 0, 0, 0, CELL, CELL));
        if (thing) addFirstSound(tables.getDraggablesLoader()->getMobileSoundAsset(thing));
    }
    for (const std::string& entry : entries("spawning_tokens"))
        want(createImageAsset(tables.getTokensLoader()->getMobileAsset(ReflectUtil::stringToInt(entry)),
                              {.small = true, .minePrefix = true}));

    std::map<std::string, Ref<Asset>> used;
    for (const Ref<Asset>& asset : wanted) used.try_emplace(asset->getId(), asset);
    for (auto& [id, asset] : used)
        if (auto before = _usedAssets.find(id); before == _usedAssets.end() || before->second != asset) ++asset->users;
    for (auto& [id, asset] : _usedAssets)
        if (!used.contains(id) && id.find("loot_exp_webgl") == std::string::npos &&
            id.find("loot_energy_new") == std::string::npos)
            AssetManager::getInstance()->disposeAsset(asset);
    _usedAssets = std::move(used);
    _assets_loaded_cnt = 0;
    _assets_to_load_cnt = int(_usedAssets.size());
    _core->setLoadingProgressStep("mine_load1");
    _core->setLoadingInfo("Implementing cats that bark...");
    AssetManager::getInstance()->onAssetLoaded.add(bind(this, &MineLoader::onAssetLoadedFirstLoading));
    std::vector<Asset*> toLoad;
    for (auto& [id, asset] : _usedAssets) toLoad.push_back(asset);
    AssetManager::getInstance()->loadAssets(toLoad, next(&MineLoader::assetsLoaded_handler));
}

void MineLoader::onAssetLoadedFirstLoading(Asset*) {
    if (!_core || _assets_loaded_cnt >= _assets_to_load_cnt) return; // one of somebody else
    LoadingPopup::setLoadingText(std::to_string(_assets_loaded_cnt) + " /  " + std::to_string(_assets_to_load_cnt));
    ++_assets_loaded_cnt;
    int step = std::min(5, int(_assets_loaded_cnt / (_assets_to_load_cnt / 5.0) + 1));
    _core->setLoadingProgressStep("mine_load" + std::to_string(step));
}

void MineLoader::disposeUsedAssets() {
    for (auto& [id, asset] : std::exchange(_usedAssets, {})) AssetManager::getInstance()->disposeAsset(asset);
}
