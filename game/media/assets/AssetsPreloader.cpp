#include "game/media/assets/AssetsPreloader.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/LocalStorageService.h"

IMineGraphics* IMineGraphics::instance = nullptr;
bool AssetsPreloader::disabled = false;

namespace {

/// Elements of a plan stand alone or in a list.
std::vector<Dynamic> listOf(const Dynamic& holder, const char* group, const char* element) {
    Dynamic value = holder[group][element];
    if (value.isArray()) return value.items();
    return value.isNull() ? std::vector<Dynamic>() : std::vector<Dynamic>{value};
}

} // namespace

void AssetsPreloader::preloadMine(int p_mineId) {
    if (!p_mineId || disabled || _minesPreloaded.contains(p_mineId)) return;
    if (contains(_minesToPreload, p_mineId)) return;
    MurroError::info("[AssetsPreloader] mine start: " + formatNumber(p_mineId));
    _minesToPreload.push_back(p_mineId);
    loadNext();
}

void AssetsPreloader::loadNext() {
    if (disabled || _currentId || _minesToPreload.empty() || !IMineGraphics::instance) return;
    _currentId = _minesToPreload.front();
    _minesToPreload.pop_front();
    _planRead = false;
    _isWhole = true;
    IMineGraphics::instance->loadFloors(_currentId, bind(this, &AssetsPreloader::floorsLoaded));
}

void AssetsPreloader::mineGraphicsGone() {
    if (_currentId) _minesToPreload.push_front(std::exchange(_currentId, 0));
    _assetsToLoad.clear();
}

void AssetsPreloader::floorsLoaded(const std::vector<Dynamic>& floors) {
    _planRead = true;
    _isWhole = !floors.empty();
    for (const Dynamic& floor : floors) parseFloor(floor);
    loadNextAsset();
}

void AssetsPreloader::parseFloor(const Dynamic& floor) {
    IMineGraphics& mine = *IMineGraphics::instance;
    std::vector<std::string> graphics, skins, sounds;
    auto add = [](std::vector<std::string>& list, const std::string& name) {
        if (!name.empty() && name != "null" && name != "{}" && !contains(list, name)) list.push_back(name);
    };
    auto idOf = [](const Dynamic& text) { return ReflectUtil::stringToIntDef(text.toText(), 0); };
    for (const Dynamic& background : listOf(floor, "backgrounds", "background")) {
        add(sounds, mine.backgroundSound(idOf(background["id"])));
        add(graphics, mine.backgroundGraphic(idOf(background["id"])));
    }
    for (const Dynamic& addon : listOf(floor, "addons", "addon")) add(graphics, mine.addonGraphic(idOf(addon["id"])));
    for (const auto& [group, element] :
         {std::pair{"entrances", "entrance"}, std::pair{"exits", "exit"}, std::pair{"hints", "hint"}})
        for (const Dynamic& place : listOf(floor, group, element)) add(graphics, place["mobile_asset"].toText());
    for (const Dynamic& beacon : listOf(floor, "beacons", "beacon"))
        for (const Dynamic& part : listOf(beacon, "parts", "part")) {
            add(graphics, part["mobile_asset"].toText());
            add(sounds, part["mobile_sound_asset"].toText());
        }
    for (const Dynamic& area : listOf(floor, "loot_areas", "loot_area")) {
        int id = idOf(area["object_id"]);
        std::string type = area["type"].toText();
        if (id > 0 && !type.empty()) add(type == ItemType::MURRO_SKIN ? skins : graphics, mine.objectGraphic(id, type));
    }
    Dynamic spawning = floor["mobile_assets"];
    auto each = [&](const char* field, auto&& take) {
        if (!spawning[field].toText().empty())
            for (const std::string& entry : split(spawning[field].toText(), ",")) take(entry);
    };
    each("spawning_subtypes", [&](const std::string& entry) {
        std::vector<std::string> parts = split(entry, ":");
        add(graphics, mine.subtypeGraphic(parts.size() > 1 ? idOf(parts[1]) : 0));
    });
    each("spawning_draggables", [&](const std::string& entry) { add(graphics, mine.draggableGraphic(idOf(entry))); });
    each("spawning_tokens", [&](const std::string& entry) { add(graphics, mine.tokenGraphic(idOf(entry))); });

    for (const std::string& name : graphics) addToLoad("mobile/graphics/all/" + name + ".png");
    for (const std::string& name : skins) addToLoad("mobile/graphics/gui/murro_skin/" + name + ".png");
    for (const std::string& name : sounds) addToLoad("mobile/sounds/ogg/" + name + ".ogg");
}

void AssetsPreloader::addToLoad(const std::string& id) {
    if (_assetsLoaded.contains(id) || contains(_assetsToLoad, id)) return;
    if (!LocalStorageService::assets()->hasOnLocal(id) && !LocalStorageService::hasEmbedded(id))
        _assetsToLoad.push_back(id);
}

void AssetsPreloader::loadNextAsset() {
    if (isPaused() || _downloading) return; // one download at a time, however often it paused
    if (!_assetsToLoad.empty()) {
        std::string id = _assetsToLoad.front();
        _assetsToLoad.pop_front();
        _downloading = true;
        LocalStorageService::assets()->load(id,
                                            bind(this,
                                                 [this](const Resource&) {
                                                     _downloading = false;
                                                     loadNextAsset();
                                                 }),
                                            bind(this, [this](const LoadError& error) {
                                                _downloading = _isWhole = false;
                                                MurroError::warning("AssetsPreloader.onAssetLoaddedFailed",
                                                                    error.message, false);
                                                loadNextAsset();
                                            }));
        return;
    }
    if (_currentId && !_planRead) return;
    if (_currentId) {
        MurroError::info("[AssetsPreloader] mine finshed: " + formatNumber(_currentId));
        if (_isWhole) _minesPreloaded.insert(_currentId);
        _currentId = 0;
    }
    loadNext();
}

void AssetsPreloader::unpause() {
    _paused = false;
    loadNextAsset();
}

void AssetsPreloader::assetLoadedFromAssetManager(const std::string& p_asset) {
    std::erase(_assetsToLoad, p_asset);
    _assetsLoaded.insert(p_asset);
}

void AssetsPreloader::onChangingScreen_handler(bool value, const std::string& activeScreen) {
    if (value) pause();
    else if (activeScreen == "campUpperScreen" || activeScreen == "cityScreen" || activeScreen == "mineScreen")
        unpause();
}

void AssetsPreloader::dispose_protected() {
    _assetsToLoad.clear();
    _minesToPreload.clear();
    AbstractGameObject::dispose_protected();
}
