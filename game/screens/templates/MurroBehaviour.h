#pragma once
#include "game/Core.h"
#include "game/screens/EventAggregator.h"
#include "host/wrapper/Component.h"
#include <map>
#include <string>
#include <vector>

class BaseAssetsWrapper;
class Image;

/// A behaviour that owns the pictures of all below it.
class IAssetWrapperBehaviour {
public:
    virtual ~IAssetWrapperBehaviour() = default;
    virtual BaseAssetsWrapper* GetAssetWrapper() = 0;
};

/// Base of the game's own components in screens that are built from templates: it reaches the core, the pictures of its
/// screen or popup, and the messages between screens.
class MurroBehaviour : public UIBehaviour, public IUpdate {
public:
    Core* getCore() const { return Core::instance; }
    // its own, or that of the nearest behaviour above; null: none
    BaseAssetsWrapper* getAssetsWrapper();

    /// Shows a picture of the delivery network, and a turning glass until it is there. The newest wish of an image counts.
    void LoadSpriteToImage(Image* image, const std::string& sprite, const std::string& subdir,
                           const Callback<const std::string&>& callback = {}, bool loadImmediatly = true);
    void StopLoadSpriteToImage(Image* image);
    void StopLoadSpriteToImages();

    /// The registration ends with the behaviour.
    template<class E>
    void RegisterEvent(const Callback<const E&>& handler, int priority = EventAggregator::USUAL,
                       bool registerOnce = false) {
        if (EventAggregator* events = getCore() ? getCore()->getEventAggregator() : nullptr)
            events->Register<E>(handler, priority, registerOnce);
    }
    template<class E> void TriggerEvent(const E& event) {
        if (EventAggregator* events = getCore() ? getCore()->getEventAggregator() : nullptr) events->Trigger(event);
    }

    void Update(double deltaMilliseconds) override; // an override calls its base's

protected:
    void OnDestroy() override;

private:
    struct SpriteRequest {
        WeakRef<Image> image;
        std::string assetId;
        bool waiting = false; // the glass turns
    };
    void show(Image* image, const std::string& assetId, const std::string& sprite,
              const Callback<const std::string&>& callback);
    WeakRef<BaseAssetsWrapper> _assetWrapperCache;
    std::vector<SpriteRequest> _spriteRequests;
};

/// Shows and hides the objects of a template's parts. A part that the template lacks is passed over.
void setShown(Component* part, bool shown = true);
bool isShown(Component* part);

/// Translates the text beside it when its template starts.
class TranslationBehaviour : public UIBehaviour {
public:
    std::string LocaCode;
    bool Translate = false, ToUpperCase = false, Color = false;

protected:
    void Start() override;
};
