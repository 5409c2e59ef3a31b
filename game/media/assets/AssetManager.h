#pragma once
#include "engine/GCallback.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ResourceService.h"
#include <map>
#include <string>
#include <vector>

class AssetsPreloader;

/// All assets by their id, each made once and shared; and the textures that every screen needs, loaded at the start.
class AssetManager : public Object {
public:
    // Folders below "mobile/"
    static constexpr const char* PATH_SOUNDS_OGG = "sounds/ogg/";
    static constexpr const char* PATH_GRAPHICS_ALL = "graphics/all/";
    static constexpr const char* PATH_GRAPHICS_EXTENSIONS = "graphics/extensions/";
    static constexpr const char* PATH_GRAPHICS_SKINS = "graphics/skins/";
    static constexpr const char* PATH_GRAPHICS_MAP = "graphics/map/";
    static constexpr const char* PATH_GRAPHICS_NEWS = "graphics/news/";
    static constexpr const char* PATH_GRAPHICS_TUTORIAL2 = "graphics/tutorial2/";
    static constexpr const char* PATH_GRAPHICS_QUEST = "graphics/quests/";
    static constexpr const char* PATH_GRAPHICS_NPC = "graphics/npc/";
    static constexpr const char* PATH_GRAPHICS_RIZAVID = "graphics/rizavid/";
    static constexpr const char* PATH_GRAPHICS_GUI = "graphics/gui/";
    static constexpr const char* PATH_GRAPHICS_DECORATIONS = "graphics/decorations/";
    static constexpr const char* PATH_GRAPHICS_DECORATIONS_CITIES = "graphics/cities/decorations/";
    static constexpr const char* PATH_GRAPHICS_COLLECTION = "graphics/collection/";
    static constexpr const char* PATH_GRAPHICS_CITIES_ICONS = "graphics/cities/icons/webgl/";
    static constexpr const char* PATH_GRAPHICS_GLOBAL_CONTRACT = "graphics/gui/global_contract/";
    static constexpr const char* PATH_GRAPHICS_EVENT_PASS = "graphics/gui/eventpass/";
    static constexpr const char* PATH_GRAPHICS_COOKING_EVENT = "graphics/gui/cooking_event/";
    static constexpr const char* PATH_GRAPHICS_MURRO_SKIN_SPINE = "gui/murro_skin/"; // below "mobile/graphics/"
    static constexpr const char* PATH_GRAPHICS_MURRO_SKIN = "graphics/gui/murro_skin/";
    static constexpr const char* PATH_GRAPHICS_TEAM_CHEST = "graphics/gui/team_chest/";
    static constexpr const char* PATH_GRAPHICS_PACKS = "graphics/gui/packs/";
    static constexpr const char* PATH_GRAPHICS_PACK_ICONS = "graphics/gui/packs/icons/";
    static constexpr const char* PATH_GRAPHICS_GODS = "graphics/gods/";
    static constexpr const char* PATH_GRAPHICS_DAILY_TASKS = "graphics/gui/daily_task/";
    static constexpr const char* PATH_GRAPHICS_MINIGAMES = "graphics/gui/minigames/";
    static constexpr const char* PATH_GRAPHICS_TOWER = "graphics/gui/tower/";
    static constexpr const char* PATH_GRAPHICS_STORYPASS = "graphics/gui/storypass/";
    static constexpr const char* PATH_GRAPHICS_FTP = "graphics/gui/find_the_pair/";

    static AssetManager* getInstance(); // one for the process, whatever restarts
    static void forget(); // for tests

    /// Loads the textures that every screen needs; the second time they are there already.
    void initializeTextures(const Callback<>& callback);
    GCallback0 onInitialized;
    GCallback1<Asset*> onAssetLoaded; // each that a group waited for, loaded or failed

    Asset* getAsset(const std::string& id) const; // null: none, or disposed
    /// The living asset of that id, else a new one; null when the id belongs to another kind.
    ImageAsset* createImageAsset(const std::string& id, const std::string& src, double pivotX = 0, double pivotY = 0,
                                 const std::string& path = "", double scaleFactor = 0);
    AnimatedAsset* createAnimatedAsset(const std::string& id, const std::string& src, double pivotX, double pivotY,
                                       int frameWidth, int frameHeight, int frames);
    TiledAsset* createTiledAsset(const std::string& id, const std::string& src, double pivotX, double pivotY,
                                 int frameWidth, int frameHeight);
    /// Loads those that need it and calls back once when all have ended, however they did.
    void loadAssets(const std::vector<Asset*>& assets, const Callback<>& callback);
    /// One user less; when it was the last, the picture goes.
    void disposeAsset(Asset* asset);
    void clearCache(); // disposes every loaded asset

    AssetsPreloader* getAssetsPreloader(); // made on first use

protected:
    void onDispose() override;

private:
    template<class T, class... Args>
    T* create(const std::string& name, const std::string& id, const std::string& src, Args... args);
    void loadNext();
    void texturesLoaded();
    std::map<std::string, Ref<Asset>> _assets;
    std::vector<std::shared_ptr<PackageTextures>> _shared; // held for the life of the process
    std::vector<const PackageDescriptor*> _packageBuffer;
    int _currentlyLoading = 0;
    bool _initialized = false;
    Ref<AssetsPreloader> _assetsPreloader;
};
