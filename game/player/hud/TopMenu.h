#pragma once
#include "engine/GCallback.h"
#include "engine/gui/GUI.h"
#include "game/player/hud/ResourceBars.h"
#include "game/screens/DecalTarget.h"
#include "game/screens/OpenPanel.h"
#include <map>
#include <string>

class Button;
class Core;
class GMouseInput;
class GUIElementCameraSwapper;
class IMurroCameraController;
class PulsingLight;
class SideHUD;

/// The bar over every screen: what the player has, where he is, and the buttons at both sides. A tap on a counter tells
/// more about it in a small panel, until the next tap anywhere.
class TopMenu : public GUI, public DecalTarget, public OpenPanel {
public:
    void setup(Core* core);
    void update(double delta); // milliseconds
    void refresh(); // after each change of screens
    void refreshLocalizations();
    void refreshNotch();
    void setTitle(const std::string& title);
    void setupBars(const HudBars& bars); // the showing screen's, whenever he comes to it

    void show(); // all of it
    void hide();
    bool isVisible() const;
    void showTopMenu(); // the bar alone, none of its panels open
    void hideTopMenu(const std::string& part = ""); // "": all its parts

    void showCampSwitch(); // between day and night, once there are two camps
    void hideCampSwitch();
    void switchDayNightCamp();

    void openPanel(const std::string& name); // "energyPopup", "expPopup", "coinPopup", "towerEnergyPopup" ..
    bool closePanel() override;
    void openMineProgressPopup(); // in mines, a tap on their name
    void setMineProgress(int dug, int all, int reward); // the experience for all of it; 0: it has none
    void openGemsScreen();
    void openRemoveInterstitials(); // how to be rid of advertising
    void showTowerCrownsPanel(int floor); // which of its crowns he has
    void hideTowerCrownsPanel();
    void showTowerFloorUnlocked(int floor);

    /// The pass of the story, in the mines that bring it on: how far it is to the next reward, and how many wait.
    void invalidateStoryPassProgress(double progress, const std::string& count, int unclaimedRewards);
    void setStoryPassBarVisibility(bool visible);
    bool isStoryPassBarVisible() const;
    GCallback0 onStoryPassBarClicked;

    // Rewards that fly to its counters
    std::optional<GUIElement*> getDecalTarget(const std::string& type, int id) const override;
    void decalLanded(GUIElement& target) override; // a crown that has arrived is filled

    /// Lifts the gem counter over the popups, by so much beside its place, and puts it back.
    void setGemsOnTop(bool onTop, int offsetX = 0, int offsetY = 0, bool hideOtherElements = true);
    void keepGemsOff(const GUIElement& button, const IMurroCameraController& camera); // lifted, they don't cover it
    void changeCameraOfSwappedElement(bool top); // lifted, but under the popups while off
    void setMouseEnabledOfSwappedElement(bool enabled);

protected:
    void onDispose() override;

private:
    void createButtons();
    void refreshCampSwitch();
    void refreshPanels();
    void refreshTowerEnergy();
    void refreshGemOffers(); // a sale and its end, and gems that cost nothing
    void hidePanel(const GMouseInput& input);
    void updateLocationLabel();
    GUIElement* get(const std::string& name) const;
    void setText(const std::string& name, const std::string& text);

    WeakRef<Core> _core;
    Ref<GUIElement> _element;
    WeakRef<GUIElement> _gems; // their counter, wherever it hangs: `setGemsOnTop` lifts it out
    Ref<ResourceBars> _resourceBars;
    Ref<SideHUD> _leftSideHUD, _rightSideHUD;
    std::vector<Ref<Button>> _buttons;
    Ref<PulsingLight> _noteLight; // on the gems
    Ref<Button> _gemsButton; // grey until the tutorial allows to buy some
    Ref<GUIElementCameraSwapper> _gemHolderSwapper;
    std::string _shownPopup; // the open panel
    int _staminaFinishTime = 0;
    std::map<std::string, HudBars> _bars; // of screens that want others than the usual
    bool _campSwitchHidden = false;
    double _delta = 0;
};
