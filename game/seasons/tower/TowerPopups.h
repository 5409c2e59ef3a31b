#pragma once
#include "game/screens/templates/HostPopup.h"
#include "host/wrapper/Prefab.h"

class GUIElement;
class RewardsListBehaviour;
class ScrollView;
class Text;
namespace wrapper {
class Button;
}

/// There is no energy left for the tower.
class TowerEnergyPopupBehaviour : public HostPopupBehaviour {
protected:
    void Start() override;
};

/// The time is over while he digs in it.
class TowerEndedPopupBehaviour : public HostPopupBehaviour {
public:
    void OnContinueClicked();
    bool CanClose() const override { return false; }
};

/// One who may climb it.
class TowerCharacterScrollItemBehaviour : public MurroBehaviour {
public:
    WeakRef<::Image> Image;
    WeakRef<RectTransform> SelectedImage;
    int CharacterId = 0;
    Callback<int> onClicked;
    void OnClicked() { onClicked(CharacterId); }
};

/// The player chooses who climbs the tower for him, once.
class TowerCharacterSelectPopupBehaviour : public HostPopupBehaviour {
public:
    WeakRef<ScrollView> Characters;
    Ref<Prefab> CharacterPrefab;
    WeakRef<wrapper::Button> ConfirmButton;
    void OnConfirmClicked();

protected:
    void Start() override;

private:
    void OnCharacterSelected(int id);
    std::vector<WeakRef<TowerCharacterScrollItemBehaviour>> _elements;
    int _selectedCharacter = 0;
};

/// His place at the end, and what it is worth. Its data: "LeaderBoardId" and "Position".
class TowerRewardPopupBehaviour : public HostPopupBehaviour {
public:
    WeakRef<RewardsListBehaviour> RewardsList;
    WeakRef<Text> PositionText;
    void OnCollectClicked();

protected:
    void Start() override;

private:
    std::vector<struct ItemDef> getRewards() const;
    bool _claimed = false;
};
