#pragma once
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class CraftingOptionBehaviour;
class CraftingSlotBehaviour;
class ProductionItemDef;
class ScrollView;

/// The places where things are made for the event. A tap on a free one asks what it shall be.
class CraftingTab : public TabBehaviour {
public:
    WeakRef<RectTransform> Slots, OptionsPanel;
    WeakRef<ScrollView> Options;
    Ref<Prefab> SlotPrefab, OptionPrefab;
    void OnCloseOptionsClicked();
    void Update2PerSecond() override;
    void Hide() override;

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
