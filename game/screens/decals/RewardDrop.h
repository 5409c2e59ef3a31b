#pragma once
#include "base/Object.h"
#include "game/backend/records/ItemDef.h"
#include <vector>

class BaseAssetsWrapper;
class Core;
class DecalContainer;
class GUIElement;

/// Shows one reward on its way from a point of the screen to its counter, once its picture is there:
///
///     make<RewardDrop>(core, wrapper, reward)->setAnimateDropEndOnly(true)->showAtElementPosition(card);
class RewardDrop : public Object {
public:
    struct Way {
        bool useHDCamera = true, usePopupCamera = false; // they choose the layer
        GUIElement* target = nullptr; // null: the counter of such items
    };
    RewardDrop(Core* core, BaseAssetsWrapper* assetWrapper, const ItemDef& item, const Way& way);
    RewardDrop(Core* core, BaseAssetsWrapper* assetWrapper, const ItemDef& item)
        : RewardDrop(core, assetWrapper, item, Way{}) {}
    // no jump before the flight
    RewardDrop* setAnimateDropEndOnly(bool flag) { return _animateDropEndOnly = flag, this; }
    RewardDrop* setAllowBottomMenuTargets(bool flag) { return _allowBottomMenuTargets = flag, this; }
    void showAtWorldPosition(double x, double y);
    void showAtElementPosition(GUIElement* element); // the middle of its upper edge
    void showDrop();
    /// Those for which no popup stands any more: from the middle of the screen, beside each other.
    static void showAll(Core& core, const std::vector<ItemDef>& rewards);

private:
    DecalContainer* getLayer() const;
    int _x = 0, _y = 0;
    ItemDef _item;
    WeakRef<BaseAssetsWrapper> _assetWrapper;
    WeakRef<Core> _core;
    bool _useHDCamera, _usePopupCamera, _allowBottomMenuTargets = false, _animateDropEndOnly = false, _hasTarget;
    WeakRef<GUIElement> _target;
};
