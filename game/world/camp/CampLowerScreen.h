#pragma once
#include "engine/context/GBlendMode.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/SaleItemStruct.h"
#include "game/screens/AbstractScreen.h"
#include "game/world/camp/CampLines.h"

class AssetSkin;
class Asset;
class Button;
class CampBuilding;
class CampDebris;
class CampLowerScreenUIManager;
class GMouseInput;
class InventoryManager;
class SideHUD;

/// The camp below the ground: six lines of 24 slots, on which buildings give energy or room for it. One line is active;
/// there the player puts buildings, moves them, and clears debris. Lines are numbered from the top, slots from the left.
///
/// The storage and the shop hand over a building as the screen's data: "objectId" (its kind), "actionType" ("storage" or
/// "shop"), "other_camp_set" (it stands in the other camp already) and "item" (a `ShopItemStruct` record) from the
/// storage, "saleItem" (a `SaleItemStruct` record) and "offer" from the shop.
///
/// What can stand where is told by `CampLines`, what clearing costs by `CampDebris`; `CampPlacement` settles what was placed.
///
/// Its sources: CampLowerScreen.cpp (life, the buildings on their lines, scrolling), CampLowerLines.cpp (the active line,
/// the panels around), CampLowerPlacement.cpp and CampLowerDebris.cpp.
class CampLowerScreen : public AbstractScreen {
public:
    static constexpr int BUILDLINES = CampLines::BUILDLINES, SLOTS = CampLines::SLOTS, SLOT_WIDTH = 120;
    void pauseScreen() override;
    void unpauseScreen() override;
    /// Also while it is shown: a building that is asked for gets the best place.
    void setData(const Dynamic& p_screenData);
    std::string getTopTitle() const override;
    void onCampSwitched(); // the other camp's buildings, on the same line

    // For the tutorial
    bool canCancel() const { return isSelectedCampBuilding(); }
    bool isSelectedCampBuilding() const; // one is being placed
    int getBuildingIdToBuy() const; // of the sale; 0: none is bought
    GUIElement* getFirstDebris() const; // on any line that can be reached; null: none
    bool canDestroyDebrisWithMaterials() const; // the next piece
    GUIElement* getDebrisUnlock() const;
    bool getDbrisUnlockHighlighted() const { return _debrisUnlockHighlighted; }

    // The active line
    void setActiveBuildline(int p_buildline, bool p_animate = true);
    bool isBuildline_Up_ButtonDisabled() const;
    bool isBuildline_Down_ButtonDisabled() const;

    // Handlers that the prototype names
    void scrollMouseDown_handler(const GMouseInput& input);
    void buildlineMouseDown_handler(const GMouseInput& input);
    void buildlineMouseUp_handler(const GMouseInput& input);
    void debrisPopupUp_handler(const GMouseInput& input);

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void fitScreen() override;
    void showStart() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;
    void onDispose() override;

private:
    // Life
    void setupPrototype();
    void disposeControls();
    void disposeView();
    GUIElement* getBuildline(int p_buildline) const;
    GUIElement* getPart(int p_buildline, const char* part) const; // "background", "buildings" or "debris"
    CampLines lines() const { return CampLines(_core); }
    int campState() const;
    InventoryManager& inventory() const;
    void playSound(const char* id) const;

    // The buildings on their lines
    void refreshBuildings();
    void placeBuilding(int p_buildline, int p_index, const CampBuilding& p_campBuilding);
    GUIElement* getBuildingElement(int p_buildline, int p_index) const;
    static void showRegionBadge(GUIElement* element, const CampBuilding& building);
    AssetSkin* attachBuilding(GUIElement* element, const CampBuilding& building);
    void disposeBuildings();
    void invalidateButtons0();
    double getStripStart() const;
    double getLeftEdge() const; // for what stands over the lines
    void scrollToColumn(int p_column, int p_size);

    // The active line and the panels around
    void activeBuildlineSet_handler();
    void handleLockText();
    void refreshBuildlineButtons();
    void setEnableDisableBuildlineButton(const char* p_id, bool p_disabled);
    void buildlineUpMouseDown_handler();
    void buildlineDownMouseDown_handler();
    void refreshInfoText();
    void animateRow(const char* row, double& rest, const char* particle);
    void particlesStaminaRow(GUIElement* p_element, const std::string& p_particle, GBlendMode p_mode);
    void campMouseDown_handler();
    void showSwitchPackSO(bool visible);

    // Placing
    void selectBuilding(int p_buildline, int p_index, CampBuilding* p_campBuilding);
    void moveSelectedBuilding(int p_buildline, int p_index);
    void confirmMouseDown_handler();
    void cancelMouseDown_handler();
    void storageMouseDown_handler();
    void offerStorage();
    bool confirmPlacement(); // false: it could not be paid, or is no more
    void storeDisplaced();
    void storeCrowdedOut(); // what has no room any more
    void cancelPlacement();
    void unselect();
    void clearData();
    void highlightBuildlines();
    void refreshSilhouette();
    void refreshParameters();
    void invalidateSelectedButtons();
    void displayBuildingPrice();
    void showMoveToStorage(GUIElement* p_element);
    const SaleItemStruct* getDataSale() const;
    int getTappedSlot(const GMouseInput& input) const; // of the active line; -1: none

    // Debris
    void highlightDebrisUnlock();
    void unhighlightDebrisUnlock();
    void invalidateDebrisButtons();
    void setDebrisSkin(GUIElement* debris, int size, bool highlight);
    void showDebrisPopup();
    void hideDebrisPopup();
    void debrisPopupConfirmUp_handler();
    void debrisPopupGemUp_handler();
    void removeDebris(bool p_usedGems);
    void createDebrisDrops(const std::vector<ItemDef>& loot);
    void debrisDropLoaded_handler(Asset* asset, const ItemDef& reward);

    WeakRef<GUIElement> _scroll, _selectedBuildingUI;
    double _stripStart = 0; // where the lines began at the last look
    std::vector<Ref<Button>> _buttons;
    Ref<CampLowerScreenUIManager> _parameterManager;
    Ref<CampDebris> _debris;
    Ref<SideHUD> _offers;
    double _sinceOffers = 0; // milliseconds since they were looked at
    int _activeBuildline = 1;
    RunningTween _scrollTween, _infoTween, _refreshBuildingsStep;
    double _storageRowAnchorY = 0, _regenRowAnchorY = 0; // where the rows of the info panel rest

    Ref<CampBuilding> _selectedCampBuilding; // null: nothing is placed
    int _selectedBuildingIndex = 0; // its slot for now
    bool _placementValid = true, _selectedHint = false, _debrisUnlockHighlighted = false;
};
