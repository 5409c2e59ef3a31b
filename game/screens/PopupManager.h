#pragma once
#include "base/Class.h"
#include "engine/node/GNode.h"
#include <optional>
#include <string>
#include <vector>

class AbstractPopup;
class Core;
class GTweenStep;
class HostPopupBehaviour;
class HostPopupHolder;
class PopupAssetWrapper;

/// How a popup opens.
struct PopupOptions {
    bool alwaysOnTop = false;
    /// Off: nothing opens while another one is there. Unless it is told, those of a class may be many, and of each
    /// template there is one.
    std::optional<bool> multiInstance = {};
    bool keepOnTop = false; // stays before those shown later
};

/// Opens popups, one at a time: each waits in a queue for its turn, which its name decides. Those always on top come at
/// once. While one is open the screens below take no input.
///
///     _core->getPopupManager()->showDialog<WarningPopup>(Dynamic::object({{"text", "Not enough coins"}}));
class PopupManager : public GComponent {
public:
    /// Popups that go before others, the first first. All that stand here go before all that don't.
    static const std::vector<std::string> POPUP_PRIORITY;
    static inline bool IS_NEW_ENERGY_POPUP = false; // the player's group gets the newer one

    void setup(Core* core);
    PopupAssetWrapper* getAssetWrapper() const { return _assetWrapper; } // shared by rewards of templates

    // Opening; null when there is one already that shall be the only one
    template<class T> T* showDialog(const Dynamic& dialogData = Dynamic::object(), const PopupOptions& options = {}) {
        return static_cast<T*>(showDialog(Class::of<T>(), dialogData, options));
    }
    AbstractPopup* showDialog(const Class& dialogClass, const Dynamic& dialogData, const PopupOptions& options = {});
    /// A popup of another feature, by the name of its class.
    AbstractPopup* showDialog(const std::string& className, const Dynamic& dialogData,
                              const PopupOptions& options = {});
    /// One that is built from a template, see `Popups`. It joins the queue when it is built.
    void showDialogByPopupId(const std::string& popupId, const Dynamic& dialogData = Dynamic::object(),
                             const PopupOptions& options = {});
    void showTutorialDialog(int id);
    void showNoEnergyPopup(int lastMineId, bool calledFromHud);
    void showPackPopup(const Dynamic& packDefs, const Dynamic& callback, int scrollToPackId = -1);
    void showVideoForcedSuccessPopup();

    // Closing
    void hideDialog(AbstractPopup* popup); // also one that still waits
    void hideAllDialogs(); // but not what covers a change of screen: whoever opened that closes it
    void hideDialogsByClass(const Class& dialogClass);
    void hidePopupsByPopupId(const std::string& popupId);

    // Questions
    std::vector<AbstractPopup*> getDialogsByClass(const Class& dialogClass, bool allowSubclass = false) const;
    std::vector<HostPopupHolder*> getDialogsByPopupId(const std::string& popupId) const;
    HostPopupBehaviour* getDialogByPopupId(const std::string& popupId) const; // the oldest; null: none
    bool isPopup(const Class& dialogClass) const; // also one whose behaviour is such
    std::vector<AbstractPopup*> getVisiblePopups() const;
    bool isVisiblePopup() const { return _currentPopup || !_visiblePopups.empty(); } // or waits for its moment
    AbstractPopup* getFrontPopup() const; // of those that are visible; null: none
    bool isChanging() const { return _invalidateShowPopup; } // one comes or has gone in this frame

    /// First he looks at what he has just got, reached or built: the one that waits for its turn, or comes in this frame,
    /// comes so many seconds later. Those always on top don't wait.
    void letSee(double seconds);
    void hideAllTextInputs();
    void update(double deltaMs);
    void onSystemBackButton();

protected:
    void onDispose() override;

private:
    struct Entry {
        Ref<GNode> node;
        Ref<AbstractPopup> popup;
    };
    AbstractPopup* create(const Class& dialogClass, const Dynamic& dialogData, const PopupOptions& options,
                          const std::string& popupId = "");
    void addToStack(AbstractPopup* popup);
    static int getPriority(const std::string& name);
    void choosePopup();
    void showCurrent();
    void showThoseOnTop();
    void showPopup(AbstractPopup* popup);
    void letScreensTakeInput(bool value);

    WeakRef<Core> _core;
    std::vector<Entry> _dialogStack; // queued or shown, in the order of opening
    std::vector<Ref<AbstractPopup>> _visiblePopups; // in the order of showing
    std::vector<Entry> _created; // made, but not in the queue yet
    WeakRef<AbstractPopup> _currentPopup;
    bool _invalidateShowPopup = false;
    double _look = 0; // seconds before the next one comes
    WeakRef<GTweenStep> _lookTimer;
    Ref<PopupAssetWrapper> _assetWrapper;
};
