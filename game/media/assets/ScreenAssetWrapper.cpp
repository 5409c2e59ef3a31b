/*
 * Loads a screen's atlas and textures, then creates its skins and views from shipped XML, and
 * releases them on disposal. initialize queues the callback and starts loadPackages, which calls
 * itself after each package until none is wanting; then initialize_internal runs and
 * onScreenAtlasLoadedS tells the callers. Packages may outlive a disposal, whereas skins and
 * elements are made anew in each round.
 */
#include "game/media/assets/ScreenAssetWrapper.h"
#include "client/log/MurroError.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "game/Core.h"
#include "game/backend/storage/ResourceId.h"
#include <exception>

ScreenAssetWrapper::ScreenAssetWrapper(Core* core, const std::string& prefix, const PackageDescriptor* atlas,
                                       bool alwaysDisposeAtlas, const PackageDescriptor* textures)
    : BaseAssetsWrapper(core, prefix), _screenAtlasDescriptor(atlas), _texturesDescriptor(textures),
      _alwaysDisposeAtlas(alwaysDisposeAtlas), _prototypesCache(make<PrototypesCache>()) {}

void ScreenAssetWrapper::initialize(const Callback<>& callback) {
    if (_initialized) return callback();
    onScreenAtlasLoadedS.addOnce(callback);
    // A second caller during a load is only added to the signal; starting again would request the
    // packages twice.
    if (std::exchange(_initializeInProgress, true)) return;
    revive(); // a wrapper is used again after each disposal
    loadPackages();
}

void ScreenAssetWrapper::addOnInitializeCallback(const Callback<>& callback) {
    if (_initialized) callback();
    else onScreenAtlasLoadedS.addOnce(callback);
}

bool ScreenAssetWrapper::isWanted() const { return !_core || !_core->isError(); }

void ScreenAssetWrapper::loadPackages() {
    // One package per pass, atlas first: with both missing, the first pass asks for the atlas, the
    // second for the textures, and the third finishes.
    bool needsAtlas = _screenAtlasDescriptor && !_atlas,
         needsTextures = !needsAtlas && _texturesDescriptor && !_textures;
    if (needsAtlas || needsTextures) {
        ResourceService::getPackage(needsAtlas ? _screenAtlasDescriptor : _texturesDescriptor,
                                    bind(this, [this, needsAtlas](const std::shared_ptr<PackageTextures>& textures) {
                                        if (!isWanted()) {
                                            // Clearing the flag lets a later initialize start
                                            // over; the queued callbacks are not called here.
                                            _initializeInProgress = false;
                                            return;
                                        }
                                        // One that could not be read counts as empty for now.
                                        (needsAtlas ? _atlas : _textures) =
                                            textures ? textures : std::make_shared<PackageTextures>();
                                        // A failed package was stored as an empty one, not as
                                        // null; otherwise this call would keep asking for it.
                                        loadPackages();
                                    }));
        return;
    }
    if (!_initialized) initialize_internal();
    // Both flags are settled before the dispatch, so a callback that calls initialize again is
    // answered at once.
    _initializeInProgress = false;
    onScreenAtlasLoadedS.dispatch();
}

// An override has to call this, or the wrapper never counts as initialized.
void ScreenAssetWrapper::initialize_internal() { _initialized = true; }

void ScreenAssetWrapper::createSkins(const std::string& resourceId) {
    try {
        for (const Ref<GPrototype>& child : _prototypesCache->get(resourceId)->children)
            if (Ref<GUISkin> skin = GPrototypeFactory::create<GUISkin>(*child)) _skinsMap[skin->getId()] = skin;
    } catch (const std::exception& error) {
        MurroError::error("ScreenAssetWrapper.createSkins", error.what());
    }
}

GUISkin* ScreenAssetWrapper::addSkin(const std::string& skinId, GUISkin* skin) {
    _skinsMap.emplace(skinId, skin);
    return skin;
}

GUIElement* ScreenAssetWrapper::getViewInstance(const std::string& resourceId) {
    Ref<GUIElement>& element = _guiElementsMap[resourceId];
    // An empty element made after an error is kept here too, so the XML isn't tried again until
    // that element is disposed.
    if (!element || element->isDisposed()) element = createGUIElement(resourceId);
    return element;
}

Ref<GUIElement> ScreenAssetWrapper::createGUIElement(const std::string& resourceId) {
    try {
        if (Ref<GUIElement> element = GPrototypeFactory::create<GUIElement>(*_prototypesCache->get(resourceId)))
            return element;
        MurroError::warning("ScreenAssetWrapper.createGUIElement", resourceId + " is no element", false);
    } catch (const std::exception& error) {
        MurroError::error("ScreenAssetWrapper.createGUIElement", error.what());
    }
    return make<GUIElement>(); // an empty place is better than none: screens look for their parts in it
}

void ScreenAssetWrapper::disposeScreenAtlasTexture() { _atlas = nullptr; }
void ScreenAssetWrapper::disposeTextures() { _textures = nullptr; }

void ScreenAssetWrapper::disposeSkins() {
    for (const auto& [id, skin] : std::exchange(_skinsMap, {})) skin->dispose();
}

void ScreenAssetWrapper::disposeGUIElements() {
    for (const auto& [id, element] : std::exchange(_guiElementsMap, {})) element->dispose();
}

void ScreenAssetWrapper::dispose_protected() {
    disposeGUIElements();
    disposeSkins();
    // Without a memory clean-up or _alwaysDisposeAtlas, packages that hold textures stay, and the
    // next initialize can go straight to initialize_internal.
    bool cleans = _core && _core->isMemoryCleaned() && allowedDisposeScreenTexture();
    // One that failed to load is tried again next time.
    if (_alwaysDisposeAtlas || cleans || (_atlas && _atlas->textures.empty())) disposeScreenAtlasTexture();
    if (_alwaysDisposeAtlas || cleans || (_textures && _textures->textures.empty())) disposeTextures();
    _initialized = _initializeInProgress = false;
    BaseAssetsWrapper::dispose_protected();
}

// The textures come before the atlas here, the reverse of the base constructor, so check the order
// when passing descriptors.
PopupAssetWrapper::PopupAssetWrapper(Core* core, const PackageDescriptor* textures, const PackageDescriptor* atlas,
                                     const std::string& name)
    : ScreenAssetWrapper(core, name.empty() ? "PopupAssetWrapper" : name, atlas, false, textures) {}

// Runs once the packages have been settled, even if one failed, so the skins are attempted in
// either case.
void PopupAssetWrapper::initialize_internal() {
    ScreenAssetWrapper::initialize_internal();
    createSkins(ResourceId::POPUP_SKINS_XML);
}

EventScreenAssetWrapper::EventScreenAssetWrapper(Core* core)
    : ScreenAssetWrapper(core, "EventScreenAssetWrapper", ResourceId::EVENT_SCREEN) {}

// Repeated in the first initialize after each disposal, since dispose_protected empties the skin
// map.
void EventScreenAssetWrapper::initialize_internal() {
    ScreenAssetWrapper::initialize_internal();
    createSkins(ResourceId::EVENT_MAP_SKINS_XML);
}
