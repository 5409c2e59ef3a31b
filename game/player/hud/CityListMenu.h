#pragma once
#include "client/AbstractGameObject.h"
#include <vector>

class Button2;
class Core;
class GMouseInput;
class GUIElement;
class ScreenAssetWrapper;
class SlideController;

/// In a city, the other ones that are open: a column of buttons above the bottom menu, which makes it and shows it. From
/// the sixth on it scrolls.
class CityListMenu : public AbstractGameObject {
public:
    CityListMenu(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* parent);
    void refresh(); // for the screen that is shown now
    void hide();
    void scrollMouseDown_handler(const GMouseInput& input);

protected:
    void dispose_protected() override;

private:
    void refreshNotch();
    void refreshCityListButton(int index, GUIElement* button);
    void cityButtonMouseUp_handler(Button2* button);
    void disposeButtons();
    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    Ref<GUIElement> _prototypeInstance;
    std::vector<int> _cities;
    std::vector<Ref<Button2>> _buttons;
    Ref<SlideController> _slideController;
};
