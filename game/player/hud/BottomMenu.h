#pragma once
#include "base/Callback.h"
#include "engine/gui/GUI.h"
#include <map>
#include <string>
#include <vector>

class BottomMenuNotif;
class Button;
class CityListMenu;
class Core;
class GUIElement;
class GUIJumpBounceAnimator;
class ProductionSlot;
class ScreenAssetWrapper;

/// The bar at the lower edge that leads to the game's main places. It shows itself on them, and hides below everything
/// that opens over them.
///
/// Features join it by themselves, each in its own source:
///
///     static const BottomMenu::Guest trophies([](BottomMenu& menu, Core* core) {
///         core->getAchievementManager()->onAchievementLevelUp.add(bind(&menu, [&menu] { menu.showNotif(..); }));
///         return Ref<Object>();
///     });
class BottomMenu : public GUI {
public:
    static constexpr const char *SHOP = "shop", *STORAGE = "storage", *QUEST = "quest", *CAMP = "camp",
                                *CAMP_LOWER = "camp_lower", *MAP = "map", *CITY = "city", *MINE = "mine",
                                *EVENT = "event", *TOWER = "tower",
                                *TOWERPASS = "towerPass"; // the buttons; and states: where the player is

    static constexpr double NOTES_ROLL_UP = 300; // above the bar

    /// Called when a menu stands; what it gives back lives as long as the menu.
    struct Guest {
        using Join = Ref<Object> (*)(BottomMenu& menu, Core* core);
        explicit Guest(Join join) { all().push_back(join); }
        static std::vector<Join>& all();
    };
    /// What a feature has to say about a button: whether it is there, and where it leads.
    struct Way {
        bool (*isOpen)(Core*) = nullptr; // null: always
        bool (*go)(Core*) = nullptr; // false: nothing special here, it simply opens its screen
    };
    void addWay(const std::string& id, const Way& way) { _ways.emplace(id, way); }

    static bool isOnTowerFloor(Core& core); // he digs there now

    void setup(Core* core);
    GUIElement* getElement() const { return _element; }
    ScreenAssetWrapper* getAssetWrapper() const { return _assetWrapper; }
    void show(const std::string& id); // a state
    void hide();
    void refreshAfterScreenChange();
    void refreshButtons(); // something was unlocked
    void refreshLocalizations();
    void refreshNotch();
    bool isButtonUnlocked(const std::string& id) const;
    GUIElement* getButtonElement(const std::string& screenId) const; // that leads there; null: none

    /// While something is placed in the camp, the storage takes it back: only that button stays, with another meaning.
    void forceShowStorageButtonWithCustomClickHandler(const Callback<>& handler);
    void removeForceShowStorageButton();

    void showNotif(const std::string& icon, const std::string& text,
                   bool isProduction = false); // a note rolls up from behind the bar
    void animateButton(const std::string& id, bool jumps); // it asks to be tapped

protected:
    void onDispose() override;

private:
    struct Entry;
    static const std::vector<Entry>& entries();
    GUIElement* get(const std::string& name) const;
    void listen();
    void refreshVisibility();
    void click(const Entry& entry);
    bool isWayOpen(const std::string& id) const;
    void productionArrivedStart_handler(ProductionSlot* slot);

    WeakRef<Core> _core;
    Ref<GUIElement> _element;
    std::string _state;
    std::vector<Ref<Button>> _buttons; // as `entries`
    Ref<ScreenAssetWrapper> _assetWrapper;
    Ref<CityListMenu> _cityList;
    Ref<BottomMenuNotif> _rewardNotif, _productionNotif;
    std::vector<Ref<Object>> _guests;
    std::multimap<std::string, Way> _ways; // by button
    std::vector<std::pair<std::string, Ref<GUIJumpBounceAnimator>>> _animators;
    Callback<> _customStorageClickHandler;
    bool _isHide = true;
};
