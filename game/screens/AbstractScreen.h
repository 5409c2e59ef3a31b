#pragma once
#include "base/Dynamic.h"
#include "client/signals/BaseSignal.h"
#include "client/signals/EventSignal.h"
#include "engine/components/GComponent.h"
#include <string>
#include <vector>

class Core;
class GUI;
class GUIElement;
class GUITextLabel;
class IMurroCameraController;
class ScreenAssetWrapper;
class TextLabelContainer;
struct TutorialAction;

/// Where a hint of the tutorial points: what glows, and where its hand stands. Both are null when the screen has no
/// such thing now.
struct HintTarget {
    Object* drawing = nullptr;
    Object* place = nullptr;
};

/// Base of every full-screen view. The screen manager makes each once and shows and hides it; a screen lives as long as
/// the game. Before it comes, its pictures are made ready. A screen fills in:
///
///     class ShopScreen : public AbstractScreen {
///         Ref<ScreenAssetWrapper> getAssetWrapperInstance() override { return make<ScreenAssetWrapper>(_core, "shop", ResourceId::SHOP); }
///         void showStart() override { setContent("assets/shop/shop_prototype.xml"); refresh(getData()); showEnd(); }
///         void hideStart() override { _cards.clear(); AbstractScreen::hideStart(); }
///     };
///     static const Register<ShopScreen, AbstractScreen> registered("ShopScreen");   // the screen manager finds it by this name
class AbstractScreen : public GComponent {
public:
    using Done = Callback<AbstractScreen*>;

    // For the screen manager
    virtual void setup(Core* core);
    virtual void show(const Dynamic& data, const Done& callback);
    /// Calls back when it is gone, at once if it is already.
    virtual void hide(const Done& callback = {});
    virtual void pauseScreen();
    virtual void unpauseScreen() { _isPaused = false; }
    void update(double delta); // milliseconds; only while it is on
    bool onSystemBackButton() { return handleSystemBackButton(); }
    virtual void onError() {}
    virtual void hideTextInputs() {} // native text fields would lie over popups
    virtual void restoreTextInputs() {}
    virtual std::string getTopTitle() const { return ""; }
    virtual HintTarget getHintTarget(const TutorialAction& /*action*/) { return {}; }
    virtual std::string getName() const { return screenId; }
    std::string screenId; // under which it is shown
    bool showLoading = false; // wants the loading popup even over the same place
    bool isMainScreen = false; // stands for a place: camp, mine, map ..

    bool isShown() const { return _isShown; }
    bool isHidden() const { return _isHidden; } // or on its way
    bool isPaused() const { return _isPaused; } // left under another one
    Signal0 onShowEnd;
    const Dynamic& getData() const { return _data; }

    // Screens that belong to a place: hidden with it, and drawn with its pictures too
    void addSlaveScreen(AbstractScreen* screen);
    AbstractScreen* getMasterScreen() const { return _masterScreen; }

    ScreenAssetWrapper* getAssetWrapper() const { return _assetWrapper; }
    bool isAssetWrapperInitialized() const;
    GUIElement* getGUIElement(const std::string& name) const; // of its content, at any depth

protected:
    // What screens fill in
    virtual Ref<ScreenAssetWrapper> getAssetWrapperInstance();
    virtual void initBeforeFirstShow_custom() {} // once, with the pictures there
    virtual void showStart() { showEnd(); } // builds the view and fills it; ends in `showEnd`, now or later
    virtual void showEnd();
    /// Measures what the window's shape and its notch decide: before it comes into sight, and when they change.
    virtual void fitScreen() {}
    /// The view goes when the screen does: each visit builds it anew, from what is true then and in the language of then.
    /// An override lets go of its own things first and calls its base last, now or after an animation.
    virtual void hideStart();
    void hideEnd();
    virtual void hideFinish();
    virtual void update_protected(double /*delta*/) {}
    virtual bool handleSystemBackButton() { return false; }
    virtual IMurroCameraController* getCamera() const;
    void onDispose() override;

    // What they use
    void setupUI(); // the root of its view, over the whole screen
    GUIElement* setContent(const std::string& prototypeId);
    GUITextLabel* addTextLabel(const Ref<GUITextLabel>& label);
    GUITextLabel* getTextLabel(const GUIElement* element) const;
    void addSignalSlot(const Ref<event::Slot>& slot); // dropped when the screen hides
    template<class T> T* addDragController(const Ref<T>& controller) { // disposed when the screen pauses
        _dragControllers.push_back(Ref<Object>(controller.get()));
        return controller;
    }

    Dynamic _data;
    WeakRef<Core> _core;
    WeakRef<GUI> _ui;
    Ref<ScreenAssetWrapper> _assetWrapper;
    WeakRef<GUIElement> _prototypeInstance; // the content

private:
    void assetWrapperInitialize();
    void initializeAssetWrapper(const Callback<>& callback);

    std::vector<WeakRef<AbstractScreen>> _slaveScreens;
    WeakRef<AbstractScreen> _masterScreen;
    Done _showCallback, _hideCallback;
    bool _wasInit = false, _isShown = false, _isPaused = false, _isHidden = true, _hiding = false, _started = false;
    bool _lettingGo = false; // `hideStart` runs
    std::vector<Ref<event::Slot>> _signalSlots;
    std::vector<Ref<Object>> _dragControllers;
    Ref<TextLabelContainer> _textLabelContainer;
};
