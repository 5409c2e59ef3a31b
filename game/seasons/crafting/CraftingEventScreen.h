#pragma once
#include "game/screens/templates/HostScreen.h"
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class CraftingEventManager;
class ProductionItemDef;
class ProductionSlot;
class ScrollView;
class ShopCardBehaviour;

/// The crafting event: its progress, the places where things are made, and its shop. Above them what the player has of the
/// event's materials.
class CraftingEventScreen : public HostScreenBehaviour, public TemplateTabs {
public:
    static constexpr int PROGRESS_TAB = 1, CRAFTING_TAB = 2, SHOP_TAB = 3;
    static CraftingEventManager& crafting();

    WeakRef<RectTransform> Materials; // their row
    WeakRef<RectTransform> InfoPanel, CommonMaterials, PremiumMaterial;
    Ref<Prefab> MaterialPrefab;

    MurroBehaviour* getParent() override { return this; }

    GUIElement* getMaterialElement(int materialId) const; // where it flies to
    void OnBackButtonClick();
    void OnInfoClicked(); // what the materials are good for
    bool HandleSystemBackButton() override;
    void Hide() override;
    std::string GetTopTitle() const override;
    void Update2PerSecond(double delta) override;

protected:
    void Start() override;

private:
    class CraftingMaterialBehaviour* addMaterial(int id, RectTransform& row);
    Ref<TabsController> _tabsController;
    std::vector<std::pair<int, WeakRef<class CraftingMaterialBehaviour>>> _materials;
};

class CraftingMaterialBehaviour : public MurroBehaviour {
public:
    WeakRef<::Image> Image;
    WeakRef<Text> AmountText;
};

/// How many mines are done, and what that pays.
class ProgressTab : public TabBehaviour {
public:
    WeakRef<Text> ProgressText, TimeText, RewardText, AmountText;
    WeakRef<Image> RewardImage;
    WeakRef<RectTransform> ProgressBar, FillImage, Highlight, MapNotification;
    WeakRef<wrapper::Button> MapButton, ClaimButton;
    void OnMapClicked();
    void OnClaimClicked();
    void Update2PerSecond() override;

protected:
    void Start() override;
};

/// A place where something is made.
class CraftingSlotBehaviour : public MurroBehaviour {
public:
    WeakRef<Text> TitleText, AmountText, TimeText, GemsText;
    WeakRef<::Image> Image;
    WeakRef<wrapper::Button> CraftButton, SpeedupButton, ClaimButton, StopButton;
    int index = 0; // in the list of such places
    Callback<int> onCraft;
    WeakRef<CraftingEventScreen> screen; // what was made flies to its material there

    void Refresh();
    void OnCraftClicked() { onCraft(index); }
    void OnSpeedupClicked();
    void OnClaimClicked();
    void OnStopClicked();

private:
    ProductionSlot* slot() const;
    void cancelProduction(int slotIndex);
    int _shownItem = 0;
};

/// Something that can be made, and what it takes.
class CraftingOptionBehaviour : public MurroBehaviour {
public:
    WeakRef<Text> NameText, AmountText, TimeText;
    WeakRef<::Image> Image;
    WeakRef<RectTransform> Costs;
    Ref<Prefab> MaterialPrefab;
    WeakRef<wrapper::Button> CraftButton;
    Callback<ProductionItemDef*> onChosen;
    void Set(ProductionItemDef* option, MurroBehaviour& parent);
    void Refresh();
    void OnClick();

private:
    WeakRef<ProductionItemDef> _option;
    std::vector<WeakRef<CraftingMaterialBehaviour>> _costs;
};

class CraftingTab : public TabBehaviour {
public:
    WeakRef<RectTransform> Slots, OptionsPanel;
    WeakRef<ScrollView> Options;
    Ref<Prefab> SlotPrefab, OptionPrefab;
    void OnCloseOptionsClicked();
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    void chooseFor(int slotIndex);
    void showOptions();
    void optionChosen(ProductionItemDef* option);
    void speedupConfirmed(const std::string& kind, int slotIndex);
    std::vector<WeakRef<CraftingSlotBehaviour>> _slots;
    std::vector<WeakRef<CraftingOptionBehaviour>> _options;
    int _selectedCraftSlot = 0;
};
