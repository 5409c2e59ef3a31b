#pragma once
#include <string>

class Core;
class GUIElement;
class LoadersManager;
class ProductionItemDef;
class ScreenAssetWrapper;
struct CargoDef;

/// How a card shows one thing that a production gives: food by its energy, drinks by their hours, the rest by its number.
struct ProductionCargo {
    ProductionCargo(LoadersManager& loaders, const CargoDef& cargo);
    std::string asset, folder, text; // the picture's name and where it lies; how much it is
    bool isEnergy = false;
    static bool isTokenVisible(LoadersManager& loaders, int tokenId);
    /// The sign of the event that brings a production, on its card.
    static void showEvent(Core& core, ScreenAssetWrapper& assets, const ProductionItemDef& item,
                          const GUIElement& card);
};
