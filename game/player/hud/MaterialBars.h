#pragma once
#include "game/player/hud/MaterialToolTip.h"
#include "game/screens/DecalTarget.h"
#include "game/screens/OpenPanel.h"

class Image;
namespace wrapper {
class Button;
}

/// A counter on a screen that is built from templates: an item, the level, or an energy.
class MaterialBar : public MurroBehaviour {
public:
    WeakRef<Image> ProgressImage, MaterialImage, BgImage;
    WeakRef<Text> ProgressText;
    WeakRef<wrapper::Button> PlusButton;

    /// Its owner chooses what it shows, and loads the picture.
    void Setup(const std::string& itemType, int itemId);
    bool Shows(const std::string& itemType, int itemId) const;
    void Refresh();
    void OnItemChanged(const std::string& itemType, int itemId);
    void OnPlusButtonClicked(); // only that of the gems leads anywhere

private:
    std::string _itemType;
    int _itemId = 0;
};

/// A strip of counters, in place of the top menu's. Their owner shows those that he needs.
class MaterialBars : public MurroBehaviour, public DecalTarget, public OpenPanel {
public:
    WeakRef<MaterialBar> LeftMaterial1, LeftMaterial2, RightMaterial1, RightMaterial2, RightMaterial3;
    WeakRef<MaterialToolTip> TowerEnergyToolTip, XPToolTip, EnergyToolTip; // a template may lack them

    void OnMaterial1Click();
    void OnMaterial2Click();
    std::optional<GUIElement*> getDecalTarget(const std::string& type, int id) const override;
    bool closePanel() override;

protected:
    void Start() override;

private:
    std::vector<MaterialBar*> all() const;
    void showToolTip(MaterialToolTip* wanted); // null: none
    void closeToolTips();
    WeakRef<MaterialToolTip> _closed; // by the touch that is under way
};
