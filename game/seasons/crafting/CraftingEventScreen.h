#pragma once
#include "game/screens/templates/HostScreen.h"
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class CraftingMaterialBehaviour;

/// The crafting event: its progress, the places where things are made, and its shop. Above them what the player has of the
/// event's materials.
class CraftingEventScreen : public HostScreenBehaviour, public TemplateTabs {
public:
    static constexpr int PROGRESS_TAB = 1, CRAFTING_TAB = 2, SHOP_TAB = 3;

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
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    CraftingMaterialBehaviour* addMaterial(int id, RectTransform& row);
    Ref<TabsController> _tabsController;
    std::vector<std::pair<int, WeakRef<CraftingMaterialBehaviour>>> _materials;
};
