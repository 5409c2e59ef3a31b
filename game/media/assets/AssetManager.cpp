#include "game/media/assets/AssetManager.h"
#include "base/Lists.h"
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"
#include "engine/textures/GTextureManager.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/ResourceId.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/AssetsPreloader.h"
#include "game/media/assets/QVTextureHelper.h"
#include <exception>

namespace {

constexpr int SIMULTANEOUS_MAX_LOADS = 5;

Ref<AssetManager>& held() {
    static auto* manager = new Ref<AssetManager>;
    return *manager;
}

/// Cuts the outermost texels off bars that are stretched, or their rims would show.
void trim(const char* id, double x, double y) {
    GTexture* texture = GTextureManager::getTexture(id);
    if (!texture) return;
    const GRectangle& r = texture->getRegion();
    texture->setRegion({r.x + x, r.y + y, r.width - 2 * x, r.height - 2 * y});
}

void processHudAtlas() {
    for (const char* id :
         {"top_bar_exp", "top_bar_energy", "top_bar_bg", "top_context_shadow", "quests_list_shadow_top",
          "quests_list_shadow_bottom", "quests_progress_fill", "camp_ui_progress_bar_fill", "camp_ui_progress_bar_bg"})
        trim(id, 1, 0);
    for (const char* id : {"quests_list_bg", "quests_objective_highlight"}) trim(id, 0, 1);
    for (const char* id :
         {"out_of_energy_pic_half", "popup_levelup", "popup_quest", "production_destination_card_locked",
          "shop_equip_ph2", "shop_equip_ph3", "shop_equip_ph4", "special_week_discount_50", "special_week_discount_30",
          "special_week_x2", "special_week_1_plus_1", "minus_20_percent"})
        // stored at half their size
        if (GTexture* texture = GTextureManager::getTexture(id)) texture->setScaleFactor(2);
}

} // namespace

AssetManager* AssetManager::getInstance() {
    // Its textures live as long as the process, unless the system takes all.
    AssetManager* manager = held();
    bool isEmptied = manager && !manager->_shared.empty() && !manager->_shared.front()->textures.front();
    if (isEmptied) forget();
    if (!held()) held() = make<AssetManager>();
    return held();
}

void AssetManager::forget() {
    if (held()) held()->dispose();
    held() = nullptr;
}

void AssetManager::initializeTextures(const Callback<>& callback) {
    if (_initialized) return callback();
    onInitialized.addOnce(callback);
    if (_currentlyLoading || !_packageBuffer.empty()) return;
    _packageBuffer = {ResourceId::UI_HUD,  ResourceId::UI_HUD2, ResourceId::UI_HUD3,
                      ResourceId::UI_MINE, ResourceId::SHADOWS, ResourceId::COMMON_TEXTURES};
    loadNext();
}

void AssetManager::loadNext() {
    int most = SystemUtil::instance().isWeakDevice() ? 1 : SIMULTANEOUS_MAX_LOADS;
    while (!_packageBuffer.empty() && _currentlyLoading < most) {
        const PackageDescriptor* package = _packageBuffer.back();
        _packageBuffer.pop_back();
        ++_currentlyLoading;
        ResourceService::getPackage(package,
                                    bind(this,
                                         [this, package](const std::shared_ptr<PackageTextures>& textures) {
                                             --_currentlyLoading;
                                             if (textures) _shared.push_back(textures);
                                             if (textures && package == ResourceId::UI_HUD) processHudAtlas();
                                             loadNext();
                                         }),
                                    package == ResourceId::SHADOWS);
    }
    if (!_currentlyLoading && _packageBuffer.empty()) texturesLoaded();
}

void AssetManager::texturesLoaded() {
    try {
        QVTextureHelper::createPrototypes(EmbeddedData::instance()->getAsString(ResourceId::SkinsXML),
                                          ResourceId::SkinsXML);
    } catch (const std::exception& error) {
        MurroError::error("AssetManager.embeddedAssets_loaded",
                          std::string("XML parse and create prototypes failed ") + error.what() + " skins.xml");
    }
    make<AssetSkin>("asset"); // registers itself; elements that show assets take it
    _initialized = true;
    onInitialized.dispatch();
}

Asset* AssetManager::getAsset(const std::string& id) const {
    auto found = _assets.find(id);
    return found != _assets.end() && !found->second->isDisposed() ? found->second.get() : nullptr;
}

template<class T, class... Args>
T* AssetManager::create(const std::string& name, const std::string& id, const std::string& src, Args... args) {
    if (src.empty()) MurroError::warning("AssetManager." + name, "p_src=" + src);
    if (!getAsset(id)) _assets[id] = make<T>(id, src, args...);
    return dynamic_cast<T*>(_assets[id].get());
}

ImageAsset* AssetManager::createImageAsset(const std::string& id, const std::string& src, double pivotX, double pivotY,
                                           const std::string& path, double scaleFactor) {
    bool fresh = !getAsset(id);
    auto* asset = create<ImageAsset>("createImageAsset", id, src, pivotX, pivotY, scaleFactor);
    if (fresh && asset && !path.empty()) asset->setAssetsPath(path);
    return asset;
}

AnimatedAsset* AssetManager::createAnimatedAsset(const std::string& id, const std::string& src, double pivotX,
                                                 double pivotY, int frameWidth, int frameHeight, int frames) {
    return create<AnimatedAsset>("createAnimatedAsset", id, src, pivotX, pivotY, frames, frameWidth, frameHeight);
}

TiledAsset* AssetManager::createTiledAsset(const std::string& id, const std::string& src, double pivotX, double pivotY,
                                           int frameWidth, int frameHeight) {
    return create<TiledAsset>("createTiledAsset", id, src, pivotX, pivotY, frameWidth, frameHeight);
}

void AssetManager::loadAssets(const std::vector<Asset*>& assets, const Callback<>& callback) {
    auto left = std::make_shared<int>(1); // one for this call itself
    auto ended = [this, left, callback](Asset* asset) {
        if (asset) {
            if (_assetsPreloader && !asset->isWanting())
                _assetsPreloader->assetLoadedFromAssetManager(asset->getFilePath());
            onAssetLoaded.dispatch(asset);
        }
        if (--*left == 0) callback();
    };
    std::vector<Ref<Asset>> waiting;
    for (Asset* asset : assets)
        if (asset && asset->isWanting() && !asset->isDisposed() && !contains(waiting, asset)) waiting.push_back(asset);
    *left += int(waiting.size());
    for (const Ref<Asset>& asset : waiting) {
        auto once = std::make_shared<bool>(false);
        auto handler = bind(this, [ended, once](Asset* asset) {
            if (!std::exchange(*once, true)) ended(asset);
        });
        asset->onLoaded.addOnce(handler);
        asset->onFailed.addOnce(handler);
        asset->load();
    }
    ended(nullptr);
}

void AssetManager::disposeAsset(Asset* asset) {
    if (!asset || (asset->users > 0 && --asset->users > 0)) return;
    Ref<Asset> kept = asset;
    auto found = _assets.find(asset->getId());
    if (found != _assets.end() && found->second == asset) _assets.erase(found);
    asset->dispose();
}

void AssetManager::clearCache() {
    std::map<std::string, Ref<Asset>> all = _assets;
    for (const auto& [id, asset] : all)
        if (asset->isLoaded()) {
            asset->users = 0;
            disposeAsset(asset);
        }
}

AssetsPreloader* AssetManager::getAssetsPreloader() {
    if (!_assetsPreloader) _assetsPreloader = make<AssetsPreloader>();
    return _assetsPreloader;
}

void AssetManager::onDispose() {
    for (const auto& [id, asset] : std::exchange(_assets, {})) asset->dispose();
    if (_assetsPreloader) _assetsPreloader->dispose();
    _assetsPreloader = nullptr;
    _shared.clear();
    Object::onDispose();
}
