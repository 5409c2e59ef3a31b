#pragma once
#include <vector>

class Core;
class GUIElement;
class LoadersManager;
class ProductionItemDef;
class ScreenAssetWrapper;
struct CargoDef;

/// What the cards of a production tell of it.
class ProductionCargo {
public:
    /// What it gives, side by side in a list that `fits`: food by its energy, drinks by their hours, the rest by its
    /// number.
    static void show(GUIElement& list, const std::vector<CargoDef>& cargo, double iconWidth, ScreenAssetWrapper& assets,
                     LoadersManager& tables);
    static bool isTokenVisible(LoadersManager& loaders, int tokenId);
    /// The sign of the event that brings a production, on its card.
    static void showEvent(Core& core, ScreenAssetWrapper& assets, const ProductionItemDef& item,
                          const GUIElement& card);
};
