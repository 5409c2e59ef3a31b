#pragma once
#include "game/screens/OpenPanel.h"
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"
#include "host/wrapper/ScrollPoolHelper.h"

class CharacterSpineAnimation;
class GMouseInput;
class GSpine;
class GUISkin;
class ObjectsPool;
class ScrollView;
class TowerTabBehaviour;

struct TowerFloorScrollData : ScrollData {
    int locationId = 0, order = 0; // its mine; 1 at the bottom
};

/// One of a floor's three crowns, or the shield where it will be.
class TowerShieldBehaviour : public MurroBehaviour {
public:
    WeakRef<Image> CrownImage;
    WeakRef<RectTransform> Tip; // how to get it
    WeakRef<Text> TipText;
};

/// A floor of the tower.
class TowerScrollItemElement : public MurroBehaviour {
public:
    std::vector<WeakRef<TowerShieldBehaviour>> Shields;
    WeakRef<Text> OrderText, UnlockText;
    WeakRef<RectTransform> Lock, UnlockTip, CheckImage, LedderImage, CharacterContainer, DoorSpineContainer;
    WeakRef<wrapper::Button> GoButton, GoBlueButton; // of the floor that he has come to, and of those below
    WeakRef<Image> CloudImage1, CloudImage2;

    void SetData(const TowerFloorScrollData& data, bool locked, bool current, TowerTabBehaviour& tab);
    void OnGoClicked();
    void OnLockedTipClicked();
    void OnShield1ClickedHandler() { shieldClicked(0); }
    void OnShield2ClickedHandler() { shieldClicked(1); }
    void OnShield3ClickedHandler() { shieldClicked(2); }

private:
    void shieldClicked(size_t index);
    void showClouds();
    WeakRef<TowerTabBehaviour> _tab;
    int _locationId = 0, _order = 0;
    bool _locked = false;
};

/// The floors, the highest at the top. The chosen character stands where the player has got to. When he has reached a new
/// floor, its door opens first.
class TowerTabBehaviour : public TabBehaviour, public IScrollElementProvider, public OpenPanel {
public:
    WeakRef<ScrollView> Scroll;
    Ref<Prefab> FloorPrefab;
    WeakRef<RectTransform> EndedPanel;
    WeakRef<Text> EndedText;

    void goToFloor(int locationId);
    void showTip(RectTransform* tip); // until the next touch
    bool closePanel() override; // the tip

    void OnParentClosed() override;
    void Update2PerSecond() override;
    Component* CreateElement(ScrollData& data) override;
    void InvalidateElement(ScrollData& data, Component* element) override;
    void OnReturnToPool(Component* element) override;

protected:
    void Start() override;

private:
    void createFloors();
    void createCharacter();
    void createDoor();
    void showFirstFloor();
    void openDoor();
    void showNewFloor();
    void InvalidateItems(int dataIndex, bool hide, int anchor);
    int indexOf(int floor) const;
    void hideTip(const GMouseInput& input);

    std::vector<Ref<TowerFloorScrollData>> _floors;
    Ref<ObjectsPool> _itemsPool;
    Ref<CharacterSpineAnimation> _characterSpine;
    Ref<Object> _characterLoader; // calls back as long as it lives
    Ref<GSpine> _doorSpine;
    Ref<GUISkin> _characterSpineSkin, _doorSpineSkin;
    WeakRef<RectTransform> _tip;
    bool _showPrevState = false; // as it was before the new floor
    bool _isSale = false;
};
