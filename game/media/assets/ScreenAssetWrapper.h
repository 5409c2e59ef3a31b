#pragma once
#include "game/backend/storage/PackageDescriptor.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/assets/ResourceService.h"

class GUIElement;
class GUISkin;

/// Readies all that a screen draws with, and lets go of it: its atlas and textures, its skins, and the elements built
/// from its prototypes. It can be made ready again after each disposal.
class ScreenAssetWrapper : public BaseAssetsWrapper {
public:
    explicit ScreenAssetWrapper(Core* core, const std::string& prefix = "", const PackageDescriptor* atlas = nullptr,
                                bool alwaysDisposeAtlas = false, const PackageDescriptor* textures = nullptr);

    /// Calls back once when it is ready, at once if it is. A package that can't be read leaves its pictures out, so that
    /// nobody waits for ever; the next time it is tried again.
    virtual void initialize(const Callback<>& callback);
    void addOnInitializeCallback(const Callback<>& callback);
    bool isInitialized() const { return _initialized; }
    bool isInitializationInProgress() const { return _initializeInProgress; }
    virtual bool allowedDisposeScreenTexture() const { return true; }

    void createSkins(const std::string& resourceId); // all skins of a shipped XML, kept until the disposal
    GUISkin* addSkin(const std::string& skinId, GUISkin* skin);
    /// The screen's own element of that prototype, built once.
    GUIElement* getViewInstance(const std::string& resourceId);
    /// A new element each time; the caller holds it.
    Ref<GUIElement> createGUIElement(const std::string& resourceId);
    PrototypesCache* getPrototypesCache() const { return _prototypesCache.get(); }

    void disposeScreenAtlasTexture();
    void disposeTextures();
    void disposeSkins();
    void disposeGUIElements();

protected:
    /// Runs when the textures are there; a subclass calls it first and then creates its skins.
    virtual void initialize_internal();
    void dispose_protected() override;
    const PackageDescriptor *_screenAtlasDescriptor, *_texturesDescriptor;

private:
    void loadPackages();
    bool isWanted() const;
    bool _initialized = false, _initializeInProgress = false, _alwaysDisposeAtlas;
    Signal0 onScreenAtlasLoadedS;
    std::shared_ptr<PackageTextures> _atlas, _textures;
    std::map<std::string, Ref<GUISkin>> _skinsMap;
    std::map<std::string, Ref<GUIElement>> _guiElementsMap;
    Ref<PrototypesCache> _prototypesCache;
};

/// The wrapper of popups: their shared skins, and textures that stay.
class PopupAssetWrapper : public ScreenAssetWrapper {
public:
    explicit PopupAssetWrapper(Core* core, const PackageDescriptor* textures = nullptr,
                               const PackageDescriptor* atlas = nullptr, const std::string& name = "");
    bool allowedDisposeScreenTexture() const override { return false; }

protected:
    void initialize_internal() override;
};

/// The event screen's: its map atlas and skins.
class EventScreenAssetWrapper : public ScreenAssetWrapper {
public:
    explicit EventScreenAssetWrapper(Core* core);

protected:
    void initialize_internal() override;
};
