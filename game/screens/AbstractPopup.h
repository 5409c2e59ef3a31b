#pragma once
#include "base/Dynamic.h"
#include "engine/components/GComponent.h"
#include <string>
#include <vector>

class Asset;
class ButtonBase;
class Core;
class GMouseInput;
class GTweenStep;
class GUI;
class GUIElement;
class GUITextLabel;
class IMurroCameraController;
class PopupAssetWrapper;
class PopupManager;
class TextLabelContainer;
class Debt;
struct ItemDef;

/// Base of every popup. The popup manager makes it, sets it up, shows it when its turn has come, and hides it; it comes
/// into sight once its pictures are there. A popup fills in `setup` and `show_protected`, and gives the prototype that
/// it is built from:
///
///     class HelloPopup : public AbstractPopup {
///         void setup(Core* core, const Dynamic& dialogData) override {
///             AbstractPopup::setup(core, dialogData);
///             _name = "HelloPopup";
///         }
///         std::string getViewResourceId() const override { return "assets/popups/hello_popup_prototype.xml"; }
///         void show_protected() override {
///             addButton(Button::create(getElement("btn_ok"), bind(this, &HelloPopup::hideDialog), _core));
///             AbstractPopup::show_protected();
///         }
///     };
class AbstractPopup : public GComponent {
public:
    // For the popup manager
    virtual void setup(Core* core, const Dynamic& dialogData);
    void show();
    virtual void hide();
    void update(double deltaMs);
    virtual std::string getName() const { return _name; } // decides its turn, see PopupManager::POPUP_PRIORITY
    const std::string& GetPopupId() const { return _popupId; } // its template, if it is built from one
    virtual void hideTextInputs() {}
    virtual void restoreTextInputs() {}
    void refreshAutoZoom(); // of the camera that all popups share
    int priority = -1;
    bool alwaysOnTop = false; // shows at once, over all others
    // stays before those shown later, and gets the back key first
    bool keepOnTop = false;

    // the one that made it: the game's, the login's or the skin choice's
    WeakRef<PopupManager> manager;

    /// Closes it.
    void hideDialog();
    /// The player wants it to close, by its cross or by a tap beside it. What comes of it stands in `onClose`.
    void close();
    void back(); // the phone's key: to the page before, else it closes
    PopupAssetWrapper* getAssetWrapper() const { return _assetWrapper; }
    const Dynamic& getData() const { return _data; }
    double getAlpha() const { return _alpha; }
    void setAlpha(double value); // of its content

    // Handlers that prototypes name
    void backMouseUp_handler(const GMouseInput& input);
    void buttonPushed_handler(const GMouseInput& input);
    void buttonRestored_handler(const GMouseInput& input);

    // Rewards that fly to their counters
    /// From the reward elements, in their order, to the target or to where each of them belongs.
    void createRewardDrops(const std::vector<ItemDef>& rewards, GUIElement* target = nullptr, double dropOffsetX = 0,
                           double dropOffsetY = 0);
    void addRewardElement(GUIElement* element);
    void clearRewardElements();
    void firework(GUIElement* element, const std::string& textureId, int density, double radius);

protected:
    // What popups fill in
    virtual std::string getViewResourceId() const { return ""; } // its prototype; "": none
    // its prototype stands; ends with the base's, now or later
    virtual void show_protected();
    virtual void showReady(); // it comes into sight
    virtual void update_protected(double /*deltaMs*/) {} // each frame in sight
    /// May he close it, now? What wants to be read or taken by its button says no; what waits for an answer lets him go.
    virtual bool canClose() const { return true; }
    virtual bool closesBeside() const { return true; } // a tap beside it is easily made by accident
    virtual bool goBack() { return false; } // to the page before; false: this is the first
    virtual void onClose() { hideDialog(); } // he has closed it: here he gets what he didn't collect
    virtual void dispose_protected();
    virtual bool isSoundEnabled() const { return true; }
    virtual bool isFadedIn() const { return true; } // else it stands there at once
    virtual IMurroCameraController* getPopupCamera() const;
    virtual IMurroCameraController* getUICamera() const;
    virtual Ref<PopupAssetWrapper> getAssetWrapperInstance();
    void onDispose() override;

    // What they use
    GUIElement* getElement(const std::string& name) const; // of its content, at any depth; null: none
    void setText(const std::string& elementName, const std::string& text);
    void showPicture(const std::string& elementName, const std::string& asset, double width,
                     const std::string& folder = "graphics/all/");
    template<class T> T* addButton(const Ref<T>& button) { // it ends with the popup
        own(button);
        return button;
    }
    GUITextLabel* addTextLabel(const Ref<GUITextLabel>& label);
    GUITextLabel* getTextLabel(const GUIElement* element) const;
    /// What the player gets here is his already, whatever happens to the popup: it owes that from `setup` on. His tap calls
    /// `pay`, and `hide` does it for who never tapped. `credit` is bound to the core.
    Debt* owe(std::vector<ItemDef> rewards, const Callback<const std::vector<ItemDef>&>& credit);
    GTweenStep* addTween(GTweenStep* tween); // it stops when the popup goes
    void setAutoZoom(); // on phones "popup_body" grows to the screen
    int getPopupBodyHeight() const;
    void pushButton(GUIElement* element); // the look of a pressed one
    void restorePushedButton();

    Dynamic _data;
    std::string _popupId;
    WeakRef<Core> _core;
    std::string _name;
    WeakRef<GUI> _ui;
    WeakRef<GUIElement> _prototypeInstance; // the content
    Ref<PopupAssetWrapper> _assetWrapper;
    bool _inputDelay = false; // no taps in its first second
    bool _useHDDecalManager = false, _forcePopupDecalManager = false, _forceNullTarget = false; // how rewards fly

private:
    friend class RewardStage;
    void own(const Ref<ButtonBase>& button);
    void assetWrapperInitialized();
    void callRefreshAutoZoom();
    void releaseInput();
    void showSkin(GUIElement* element, char lastCharacter);
    void dropLoaded(Asset* asset, const ItemDef& reward, double x, double y, GUIElement* target);

    WeakRef<GUIElement> _pushedButton;
    WeakRef<GTweenStep> _showTimer, _refreshZoomTimer;
    std::vector<WeakRef<GTweenStep>> _tweens;
    Ref<TextLabelContainer> _textLabelContainer;
    std::vector<Ref<ButtonBase>> _buttons;
    std::vector<Ref<Debt>> _debts;
    std::vector<WeakRef<GUIElement>> _rewardElem;
    bool _mouseDisabled = false, _isAutoZoom = false, _hidden = false, _ended = false;
    // it asks something about a newer popup, which lies higher than others
    bool _isOverNewer = false;
    double _alpha = 1;
};

/// Base of the newer popups, which are drawn by the newer cameras.
class AbstractPopupNew : public AbstractPopup {
protected:
    IMurroCameraController* getPopupCamera() const override;
    IMurroCameraController* getUICamera() const override;
};
