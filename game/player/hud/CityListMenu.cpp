/*
 * Makes the column of city buttons anew at each `refresh` and takes it down in `hide`, while the
 * frame around it is made once and stays. At most five cards exist; the `SlideController` is given
 * them with the full number of cities, and `refreshCityListButton` puts a city on a card. The
 * city's id is stored in the button's `data`, from which a tap reads it.
 */
#include "game/player/hud/CityListMenu.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/SlideController.h"
#include <algorithm>

static const Register<CityListMenu, AbstractGameObject> registered("CityListMenu", [](auto& c) {
    c.method("scrollMouseDown_handler", &CityListMenu::scrollMouseDown_handler);
});

CityListMenu::CityListMenu(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* parent)
    : _core(core), _assetWrapper(assetWrapper),
      _prototypeInstance(assetWrapper->createGUIElement("assets/hud/city_list_prototype.xml")) {
    _prototypeInstance->setController(this);
    _prototypeInstance->setVisible(false);
    parent->addChild(_prototypeInstance);
    core->getScreenShape()->onNotchChanged.add(bind(this, &CityListMenu::refreshNotch));
    refreshNotch();
}

void CityListMenu::refreshNotch() {
    _prototypeInstance->setState(_core->getScreenShape()->hasRightNotch() ? "right_notch" : "default");
}

void CityListMenu::refresh() {
    constexpr size_t MOST = 4; // have room at once
    // Taking down the old cards first keeps them from piling up, and every early return below
    // leaves the list hidden.
    hide();
    if (!_core || _core->isDisposed() || _core->getActiveScreen() != ScreenType::CITY) return;
    RegionsManager* regions = _core->getGameManagers()->getRegionsManager();
    _cities = regions->getActualCityList(regions->lastCity);
    if (_cities.empty()) return;
    GUIElement* list = _prototypeInstance->getChildByName("list", true);
    list->setAnchorY(0);
    std::vector<GUIElement*> cards;
    // One more than `MOST`, because a window three and a half cards high can touch five of them:
    // scrolled by 0.75 of a card, it reaches from 0.75 to 4.25.
    for (size_t i = 0; i < std::min(_cities.size(), MOST + 1); ++i) {
        Ref<GUIElement> card = _assetWrapper->createGUIElement("assets/hud/bottom_city_button_prototype.xml");
        list->addChild(card);
        cards.push_back(card);
        _buttons.push_back(Button2::create(0, card, bind(this, &CityListMenu::cityButtonMouseUp_handler), _core));
    }
    // a half button below the whole ones tells that there are more
    int size = int(cards.front()->getPreferredHeight());
    // With cards 80 high, three cities give 240, and nine give 80 * 7 / 2 = 280. Only a list of
    // more than four is masked, and the mask is also what `scrollMouseDown_handler` goes by.
    _prototypeInstance->setPreferredHeight(_cities.size() > MOST ? size * 7 / 2 : size * int(_cities.size()));
    _prototypeInstance->getChildByName("mask_wrapper", true)->setUseMask(_cities.size() > MOST);
    _slideController = make<SlideController>(list, cards, bind(this, &CityListMenu::refreshCityListButton), size,
                                             int(_cities.size()), SlideController::MODE_VERTICAL);
    _slideController->invalidate(false);
    _assetWrapper->loadAssets();
    _prototypeInstance->setVisible(true);
}

// `index` counts cities, not cards, so a card's button is found by its element and gets the new id
// along with the picture. City 3 uses "bottom_city_3" and, when pressed, "bottom_city_3p".
void CityListMenu::refreshCityListButton(int index, GUIElement* card) {
    std::string picture = "bottom_city_" + std::to_string(_cities[size_t(index)]);
    for (const auto& [icon, name] : {std::pair("buttonIcon", picture), {"buttonIconPressed", picture + "p"}})
        AssetSkin::show(card->getChildByName(icon, true), _assetWrapper->createAsset(name, false, "graphics/gui/"));
    for (const Ref<Button2>& button : _buttons)
        if (button->getElement() == card) button->data = _cities[size_t(index)];
    _assetWrapper->loadAssets();
}

void CityListMenu::scrollMouseDown_handler(const GMouseInput& input) {
    if (_slideController && _prototypeInstance->getChildByName("mask_wrapper", true)->isUseMask())
        _slideController->onMouseDown_handler(0, int(_prototypeInstance->getPreferredHeight()),
                                              _core->getUiCameraNew()->getZoom(), int(input.contextY));
}

void CityListMenu::cityButtonMouseUp_handler(Button2* button) {
    if (!_core->getCurtain()->isShowingLoading()) _core->showCityScreen(Dynamic::object({{"city_id", button->data}}));
}

void CityListMenu::hide() {
    _prototypeInstance->setVisible(false);
    disposeButtons();
}

// The controller goes first, as it was given the cards that are disposed next. Each card is
// fetched before its button is disposed, because it has to be disposed after it.
void CityListMenu::disposeButtons() {
    if (_slideController) std::exchange(_slideController, nullptr)->dispose();
    for (const Ref<Button2>& button : std::exchange(_buttons, {})) {
        Ref<GUIElement> card = button->getElement();
        button->dispose();
        if (card) card->dispose();
    }
}

void CityListMenu::dispose_protected() {
    disposeButtons();
    AbstractGameObject::dispose_protected();
}
