#pragma once
#include <string>
#include <vector>

class GUIElement;
class LoadersManager;
class ScreenAssetWrapper;

/// One material of a price, and how much of it he has.
struct PriceRow {
    int material = 0, amount = 0, owned = 0;
    bool canBuyMore = false; // for real money: gems of a shop's price
    bool isEnough() const { return owned >= amount || canBuyMore; }
    std::string getShortage() const; // "(12)", what he has, when that isn't enough
};

std::string describeCosts(const std::vector<PriceRow>& price, LoadersManager& tables); // "-150 Coins", a line for each
/// Lists a price in an element with a column that `fits`: a row for each material, however many there are.
void showPriceRows(GUIElement& list, const std::vector<PriceRow>& price, ScreenAssetWrapper& assets,
                   LoadersManager& tables, const std::string& prototype = "assets/shop/price_prototype.xml");
