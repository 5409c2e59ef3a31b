#pragma once
#include "base/Callback.h"
#include "engine/gui/GUI.h"
#include <string>
#include <vector>

class BottomMenuNotif;
class BottomMenuQuestButtonNotification;
class BottomMenuQuestProgressNotif;
class Button;
class Core;
class GUIElement;
class GUIJumpBounceAnimator;
class ProductionSlot;
class ScreenAssetWrapper;
struct ObjectiveInstance;

/// The bar at the lower edge that leads to the game's main places. It shows itself on them, and hides below everything
/// that opens over them.
class BottomMenu : public GUI {
public:
    static constexpr const char *SHOP = "shop", *STORAGE = "storage", *QUEST = "quest", *CAMP = "camp",
                                *CAMP_LOWER = "camp_lower", *MAP = "map", *CITY = "city",
                                *MINE = "mine";            // the buttons; and states: where the player is

    void setup(Core* core);
    GUIElement* getElement() const { return _element; }
    void show(const std::string& id);                      // a state
    void hide();
    void refreshAfterScreenChange();
    void refreshButtons();                                 // something was unlocked
    void refreshLocalizations();
    void refreshNotch();
    bool isButtonUnlocked(const std::string& id) const;
    GUIElement* getButtonElement(const std::string& screenId) const;   // that leads there; null: none

    /// While something is placed in the camp, the storage takes it back: only that button stays, with another meaning.
    void forceShowStorageButtonWithCustomClickHandler(const Callback<>& handler);
    void removeForceShowStorageButton();

    void showNotif(const std::string& icon, const std::string& text); // a note rolls up from behind the bar
    void animateButton(const std::string& id, bool jumps); // it asks to be tapped

    // The one way into a mine
    static bool isMineDisabled(Core* core, int mineId);
    /// Enters it, or asks first while it is still being renewed.
    static void checkAndEnterMine(Core* core, int mineId, bool delay = true);

protected:
    void onDispose() override;

private:
    struct Entry;
    static const std::vector<Entry>& entries();
    GUIElement* get(const std::string& name) const;
    void listen();
    void refreshVisibility();
    void click(const Entry& entry);
    void onShopClicked_handler();
    void onStorageClicked_handler();
    void onMapClicked_handler();
    void productionArrivedStart_handler(ProductionSlot* slot);
    void questArrivedStart_handler(const ObjectiveInstance& objective);

    WeakRef<Core> _core;
    Ref<GUIElement> _element;
    std::string _state;
    std::vector<Ref<Button>> _buttons; // as `entries`
    Ref<ScreenAssetWrapper> _assetWrapper;
    Ref<BottomMenuNotif> _notif;
    Ref<BottomMenuQuestProgressNotif> _questProgressNotif;
    Ref<BottomMenuQuestButtonNotification> _bottomMenuQuestButtonNotification;
    std::vector<std::pair<std::string, Ref<GUIJumpBounceAnimator>>> _animators;
    Callback<> _customStorageClickHandler;
    bool _isHide = true;
};
