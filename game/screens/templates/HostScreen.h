#pragma once
#include "game/screens/AbstractScreen.h"
#include "game/screens/templates/MurroBehaviour.h"
#include <vector>

/// Screens that are built from templates: the id under which each is shown, its template and its behaviour.
struct Screens {
    std::string Type, Id, behaviour;
    static const std::vector<Screens>& all();
    static const Screens* find(const std::string& type);
};

/// Moves the content of a template's root away from the device's notch.
void keepOffNotch(Core& core, RectTransform& safeArea);

class HostScreenHolder;

/// Base of the behaviour on a template screen's root. It gets its data before it is shown, and lives as long as the
/// screen is on.
class HostScreenBehaviour : public MurroBehaviour, public IAssetWrapperBehaviour {
public:
    void SetData(HostScreenHolder* screenHolder, ScreenAssetWrapper* assetWrapper, const Dynamic& data);
    virtual void Show();
    virtual void Hide();
    BaseAssetsWrapper* GetAssetWrapper() override;
    virtual Ref<ScreenAssetWrapper> GetAssetWrapperInstance();
    virtual bool HandleSystemBackButton();
    virtual std::string GetTopTitle() const { return ""; }
    virtual void Update2PerSecond() {}
    virtual void RefreshNotch(); // it is on the other side now
    WeakRef<RectTransform> SafeArea; // of the template, if it names one: keeps off the notch
    std::vector<WeakRef<RectTransform>> Centered; // in it, but in the middle of the whole screen

protected:
    void Awake() override; // hides it until `Show`: `Start` finds its data there
    Dynamic _openProperties;
    WeakRef<HostScreenHolder> _screenHolder;
    WeakRef<ScreenAssetWrapper> _assetsWrapper;
};

/// Gives a template screen its place among the others. Each visit builds the template anew.
class HostScreenHolder : public AbstractScreen {
public:
    HostScreenBehaviour* GetScreenBehaviour() const { return _hostScreenBehaviour; }
    void show(const Dynamic& data, const Done& callback) override;
    void hide(const Done& callback = {}) override;
    void onError() override { _wasError = true; }
    std::string getTopTitle() const override;

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void showEnd() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;
    IMurroCameraController* getCamera() const override;
    void onDispose() override;

private:
    void build();
    void disposeBehaviourAndAssets();
    Ref<UiObject> _tree;
    WeakRef<HostScreenBehaviour> _hostScreenBehaviour;
    double _delta = 0;
    bool _wasError = false;
};
