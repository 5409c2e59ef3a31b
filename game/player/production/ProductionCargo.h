#pragma once
#include <string>

class LoadersManager;
struct CargoDef;

/// How a card shows one thing that a production gives: food by its energy, drinks by their hours, the rest by its number.
struct ProductionCargo {
    ProductionCargo(LoadersManager& loaders, const CargoDef& cargo);
    std::string asset, text;
    bool isEnergy = false;
    static bool isTokenVisible(LoadersManager& loaders, int tokenId);
};
