#pragma once
#include "game/screens/AbstractPopup.h"
#include "game/screens/templates/MurroBehaviour.h"
#include <functional>

/// Popups that are built from templates, by the names of those.
struct Popups {
    static constexpr const char* NewsBoxPopup = "NewsBoxPopupPrefab";
    static constexpr const char* TowerCharacterSelectPopup = "TowerCharacterSelectPopupPrefab";
    static constexpr const char* TowerEndedPopup = "TowerEndedPopupPrefab";
    static constexpr const char* TowerRewardPopup = "TowerRewardPopupPrefab";
    static constexpr const char* TowerEnergyPopup = "TowerEnergyPopupPrefab";
    static constexpr const char* StoryPassPopup = "StoryPassPopupPrefab";
    static constexpr const char* StoryPassInfoPopup = "StoryPassInfoPopupPrefab";
    static constexpr const char* StoryPassChestPopup = "StoryPassChestPopupPrefab";
    static constexpr const char* StoryPassEndedPopup = "StoryPassEndedPopupPrefab";
    static constexpr const char* FindThePairPopup = "FindThePairPopupPrefab";
    static constexpr const char* EventInfoPopup = "EventInfoPopupPrefab";
    static constexpr const char* EventShopPopup = "EventShopPopupPrefab";
    static constexpr const char* BuilderEventProgressPopup = "BuilderEventProgressPopupPrefab";
    static constexpr const char* GemPopup = "GemsPopupPrefab";
    static constexpr const char* PaymentPopup = "PaymentPopupPrefab";
    static constexpr const char* PassActivatedPopup = "PassActivatedPopupPrefab";
    static constexpr const char* ClaimPassRewardPopup = "ClaimPassRewardPopupPrefab";

    /// A popup with pictures of its own names their wrapper here, from its source file.
    using WrapperFactory = Ref<PopupAssetWrapper> (*)(Core* core);
    static std::map<std::string, WrapperFactory>& customWrapperFactories();
};

class HostPopupHolder;

/// Base of the behaviour on a template popup's root.
class HostPopupBehaviour : public MurroBehaviour, public IAssetWrapperBehaviour {
public:
    void SetData(HostPopupHolder* holder, PopupAssetWrapper* assetWrapper, const Dynamic& openProperties);
    virtual void Show();
    virtual void Hide();
    BaseAssetsWrapper* GetAssetWrapper() override;
    HostPopupHolder* GetAbstractPopup() const { return _popupHolder; }
    virtual void OnCloseButtonClick(); // templates name it
    virtual bool CanClose() const { return true; } // may the player close it, now?
    virtual void OnClose(); // he has closed it
    virtual void Update2PerSecond() {}
    virtual void RefreshNotch() {}

protected:
    void Awake() override; // hides it until `Show`: `Start` finds its data there
    WeakRef<HostPopupHolder> _popupHolder;
    WeakRef<PopupAssetWrapper> _assetsWrapper;
    Dynamic _openProperties;
};

/// Stands in the popup queue for one template popup.
class HostPopupHolder : public AbstractPopupNew {
public:
    /// Builds the template and calls back when it stands: at once, or when its own pictures are there.
    void CreateHostPopup(const std::string& popupId, const Dynamic& openProperties, const Callback<>& callback);
    HostPopupBehaviour* GetPopupBehaviour() const { return _hostPopupBehaviour; }
    std::string getName() const override { return _popupId.empty() ? "HostPopupHolder" : _popupId; }
    void hide() override;
    /// Rewards rise within the popup, which hides their counters.
    void keepRewardsInside() { _useHDDecalManager = _forcePopupDecalManager = _forceNullTarget = true; }
    bool canClose() const override { return !_hostPopupBehaviour || _hostPopupBehaviour->CanClose(); }

protected:
    void showReady() override;
    void update_protected(double deltaMs) override;
    void onClose() override;
    void onDispose() override;

private:
    void finishBehaviourInit(const Callback<>& callback);
    void destroyTree();
    Ref<UiObject> _tree;
    WeakRef<HostPopupBehaviour> _hostPopupBehaviour;
    Dynamic _openProperties;
    double _delta = 0;
};
