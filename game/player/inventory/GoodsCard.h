#pragma once
#include "base/Object.h"

class Core;
class GUIElement;
class ScreenAssetWrapper;
struct ItemDef;

/// A thing as offers show it: its name, picture and region, how many, and what it is worth: the energy in food, what a
/// building stores, on which ground, and how many of it he has.
class GoodsCard {
public:
    static Ref<GUIElement> create(Core& core, ScreenAssetWrapper& assets, const ItemDef& item);
};
