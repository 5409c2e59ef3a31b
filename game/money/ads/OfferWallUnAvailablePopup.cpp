#include "game/money/ads/OfferWallUnAvailablePopup.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<OfferWallUnAvailablePopup, AbstractPopup> registered("OfferWallUnAvailablePopup");
static const Register<OfferWallUnAvailablePopupNew, AbstractPopup> registeredNew("OfferWallUnAvailablePopupNew");

template<class Base> void OfferWallUnAvailable<Base>::setup(Core* core, const Dynamic& dialogData) {
    Base::setup(core, dialogData);
    this->_name = "OfferWallUnAvailablePopup";
}

template<class Base> void OfferWallUnAvailable<Base>::show_protected() {
    this->addButton(Button::create(this->getElement("btn_ok"), bind(this, [this] { this->close(); }), this->_core));
    this->setText("not_available_text", LocalizationManager::trans("GUI3448"));
    Base::show_protected();
}

template class OfferWallUnAvailable<AbstractPopup>;
template class OfferWallUnAvailable<AbstractPopupNew>;
