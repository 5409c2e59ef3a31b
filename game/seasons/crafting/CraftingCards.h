#pragma once
#include "game/screens/templates/MurroBehaviour.h"
#include "host/wrapper/Prefab.h"

class CraftingEventScreen;
class ProductionItemDef;
class ProductionSlot;
class RectTransform;
class Text;
namespace wrapper {
class Button;
}

/// A material of the crafting event, and how much of it.
class CraftingMaterialBehaviour : public MurroBehaviour {
public:
    WeakRef<::Image> Image;
    WeakRef<Text> AmountText;
    void SetMaterial(int id, MurroBehaviour& parent); // who loads its picture
};

/// A place where something is made.
class CraftingSlotBehaviour : public MurroBehaviour {
public:
    WeakRef<Text> TitleText, AmountText, TimeText, GemsText;
    WeakRef<::Image> Image;
    WeakRef<RectTransform> Shine;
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
