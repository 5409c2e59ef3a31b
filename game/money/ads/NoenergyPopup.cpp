/*
 * Offers a player without energy several ways to get some: eat food of his own, go to the shop or
 * the storage, buy food for gems or watch a film. EnergyOffers makes the choices and does the
 * deals, while the popup draws what it finds there and turns taps into calls to it. After a deal
 * that leaves the popup open, refresh() chooses again and redraws the view. The tap handlers and
 * refresh() all need _offers, which show_protected() makes before it draws anything.
 */
#include "game/money/ads/NoenergyPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/EnergyOffers.h"
#include "game/player/inventory/CardsScreen.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>
#include <functional>

static const Register<NoenergyPopup, AbstractPopup> registered("NoenergyPopup");

void NoenergyPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true; // he was just tapping at a wall
    setAutoZoom();
}

void NoenergyPopup::show_protected() {
    addButton(Button::create(getElement("btn_shop_or_eat"), bind(this, &NoenergyPopup::onShopMouseUp_handler), _core));
    addButton(Button::create(getElement("btn_storage"), bind(this, &NoenergyPopup::onStorageMouseUp_handler), _core));
    addButton(
        Button::create(getElement("buy_directly_btn"), bind(this, &NoenergyPopup::onUsableBuyMouseUp_handler), _core));
    addButton(Button::create(getElement("film_btn"), bind(this, &NoenergyPopup::onFilmMouseUp_handler), _core));
    addButton(Button::create(getElement("chest"), bind(this, &NoenergyPopup::videoChestUp_handler), _core));
    _offers = make<EnergyOffers>(_core, _data);
    setText("title", LocalizationManager::trans("GUI0066"));
    setText("film_btn_text", LocalizationManager::transToUpperCase("NEF001"));
    refresh();
    _offers->sendEvent("open");
    // The base class's part waits 0.3 seconds; by then the view is filled and the handlers have
    // their _offers.
    addTween(GTween::delay(0.3, bind(this, [this] { AbstractPopup::show_protected(); })));
}

// Runs at the start, after deals and when new films are due, so whatever the last run showed has
// to be hidden or cleared here too.
void NoenergyPopup::refresh() {
    // Comes first, as the lines below read ownFood, buyableFood and their values.
    _offers->chooseFood();
    LoadersManager& tables = *_core->getLoadersManager();
    std::string energy = tables.getObjectMobileAsset(0, ItemType::ENERGY, "NoenergyPopup") + "_small";
    // The plain state goes on before the special ones: food, then film, then the chest's content
    // from showFilmChest().
    _prototypeInstance->setState("default");
    _prototypeInstance->setState(_offers->ownFood ? "storage_usable" : "no_storage_usable");
    getElement("film_btn")->setVisible(_offers->canWatchFilm());
    setText("ad_limit_reached_txt", _offers->areFilmsUsedUp() ? LocalizationManager::trans("GUI3119") : "");
    // Looks again one second after new films are due: with 3600 seconds left at 10000, the alarm
    // is set for 13601.
    if (_offers->areFilmsUsedUp())
        _newFilms.set(ServerTime::now() + _offers->getSecondsToNewFilms() + 1, bind(this, &NoenergyPopup::refresh));
    // Used-up films keep this part in view beside the notice, while the film button above follows
    // canWatchFilm() alone.
    if (_offers->canWatchFilm() || _offers->areFilmsUsedUp()) {
        _prototypeInstance->setState("film");
        showPicture("film_energy", energy, 0);
        setText("film_value", LocalizationManager::trans("NEF002", {_offers->getMostFilmEnergy()}));
        showFilmChest();
    }
    if (_offers->ownFood) {
        showPicture("usable_icon_asset", tables.getUsablesLoader()->getMobileAsset(_offers->ownFood), 200);
        showPicture("usable_icon_energy", energy, 0);
        setText("usable_icon_text2", GameHelper::formatNumber(_offers->ownValue));
    }
    setText("btn_shop_or_eat_text", LocalizationManager::transToUpperCase(_offers->ownFood ? "MOB036" : "MOB006"));
    setText("btn_storage_text", LocalizationManager::transToUpperCase("MOB008"));
    _offers->pointToFood(getElement("btn_shop_or_eat"));
    getElement("buy_directly")->setVisible(_offers->buyableFood);
    if (_offers->buyableFood) {
        showPicture("buy_directly_image", tables.getUsablesLoader()->getMobileAsset(_offers->buyableFood), 200);
        showPicture("buy_directly_energy_icon", energy, 0);
        setText("buy_directly_value", GameHelper::formatNumber(_offers->buyableValue));
        setText("buy_directly_btn_gem_text", GameHelper::formatNumber(_offers->getPrice()));
    }
    _assetWrapper->loadAssets();
}

// Eating

void NoenergyPopup::onShopMouseUp_handler() {
    if (!_offers->ownFood) {
        CardsScreen::open(*_core, ScreenType::SHOP,
                          Dynamic::object({{"activeTab", "usable"}, {"fromNoEnergyPopup", true}}));
        return hideDialogWithState("shop");
    }
    // Zero from eat() lets no number rise. ownFood is read again afterwards: while there is food
    // the popup stays for another bite, otherwise it closes.
    if (int energy = _offers->eat()) rise("energy_animation", energy);
    if (_offers->ownFood) refresh();
    else hideDialogWithState("close");
}

void NoenergyPopup::onStorageMouseUp_handler() {
    hideDialog();
    CardsScreen::open(*_core, ScreenType::STORAGE, Dynamic::object({{"activeTab", "usable"}}));
}

void NoenergyPopup::onUsableBuyMouseUp_handler() {
    _offers->buy(bind(this,
                      [this] {
                          // The number rises before refresh(), which chooses again and may put
                          // another food's value into buyableValue.
                          rise("energy_animation_buy_directly", _offers->buyableValue);
                          refresh();
                      }),
                 bind(this, [this] { hideDialogWithState("gem_screen"); }));
}

/// A tap on the chest shows what the film may bring: the most, and below it the rest.
void NoenergyPopup::videoChestUp_handler() {
    // refresh() starts from the default state, so a second tap folds the content away again.
    _isContentShown = !_isContentShown;
    refresh();
}

void NoenergyPopup::showFilmChest() {
    std::vector<int> amounts = _offers->getFilmAmounts();
    // front() below needs at least one amount.
    if (!_isContentShown || amounts.empty()) return;
    // Amounts of 20, 80 and 40 become 80, 40, 20: the best item shows 80, the holder 40 and 20
    // with three spaces between. A single amount leaves the holder empty.
    std::ranges::sort(amounts, std::greater());
    std::string others;
    for (size_t i = 1; i < amounts.size(); ++i) others += (i > 1 ? "   " : "") + GameHelper::formatNumber(amounts[i]);
    setText("chest_content_best_item", GameHelper::formatNumber(amounts.front()));
    setText("chest_content_holder", others);
    _prototypeInstance->setState("chest_content_shown");
}

void NoenergyPopup::onFilmMouseUp_handler() {
    _offers->watchFilm(bind(this, &NoenergyPopup::filmSeen), bind(this, &NoenergyPopup::refresh));
}

void NoenergyPopup::filmSeen(int energy) {
    _core->getSoundManager()->playSound(SoundManager::SND_CONSUME_USABLE);
    rise("energy_animation_film", energy);
    refresh();
}

void NoenergyPopup::rise(const char* name, int value) {
    GUIElement* element = getElement(name);
    // A view without this element does without the animation.
    if (!element) return;
    GameHelper::setTextModel(element->getChildByName("energy_animation_text", true),
                             "+" + GameHelper::formatNumber(value));
    // An earlier run left the anchor at -200, so it goes back to 0 before the element climbs again
    // for one second.
    element->setAnchorY(0);
    element->setVisible(true);
    addTween(GTween::create(element, 1)->to("anchorY", -200)->onComplete(bind(element, [element] {
        element->setVisible(false);
    })));
}

// Its end

void NoenergyPopup::hideDialogWithState(const std::string& state) {
    _offers->sendClosed(state);
    hideDialog();
}
