#include "game/money/ads/OfferWallPromotionPopup.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/storage/ResourceId.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/screens/utils/ButtonBase.h"
#include <numbers>

static const Register<OfferWallPromotionPopup, AbstractPopup> registered("OfferWallPromotionPopup");

void OfferWallPromotionPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

Ref<PopupAssetWrapper> OfferWallPromotionPopup::getAssetWrapperInstance() {
    return make<PopupAssetWrapper>(_core, nullptr, ResourceId::GEM_POPUP, "GemPopupAssetWrapper");
}

void OfferWallPromotionPopup::show_protected() {
    addButton(
        Button::create(getElement("btn_open_offerwall"), bind(this, &OfferWallPromotionPopup::openOfferWall), _core));
    addButton(Button::create(getElement("btn_cancel"), bind(this, [this] { close(); }), _core));
    setText("offerwall_title", LocalizationManager::trans("OFW003"));
    setText("offerwall_subtitle", LocalizationManager::trans("OFW004"));
    if (auto* gems = dynamic_cast<GUITextureSkin*>(getElement("gem_picture_ow")->getSkin()))
        gems->setTextureId("gem_gem4");
    showOffer();
    AbstractPopup::show_protected();
}

void OfferWallPromotionPopup::showOffer() {
    const OfferWallPromotion* promotion = _core->getGameManagers()->getOfferWallManager()->getCurrentPromotion();
    _promotionId = promotion ? promotion->id : 0;
    std::vector<Dynamic> bonus;
    if (promotion) bonus.push_back(promotion->displayed_coefficient);
    setText("offerwall_text", LocalizationManager::trans(promotion ? "GUI3979" : "GUI3636", bonus));
    setText("offerwall_button_text", LocalizationManager::trans(promotion ? "GUI3980" : "GUI3633", bonus));
}

/// One may end, and another begin, while he reads.
void OfferWallPromotionPopup::update_protected(double deltaMs) {
    if (!_prototypeInstance) return; // its pictures are on their way
    constexpr double TURN = 7500; // milliseconds
    GUISkin* shine = getElement("gem_picture_shine")->getSkin();
    shine->setRotation(shine->getRotation() + deltaMs / TURN * 2 * std::numbers::pi);
    OfferWallManager& wall = *_core->getGameManagers()->getOfferWallManager();
    if (_promotionId != (wall.isPromotion() ? wall.getCurrentPromotion()->id : 0)) showOffer();
    int seconds = wall.getPromotionRemainingTime();
    getElement("promotion_time")->setVisible(seconds > 0);
    if (seconds > 0) setText("offerwall_promotion_timer", LocalizationManager::formatTime(seconds));
}

void OfferWallPromotionPopup::openOfferWall() {
    _core->getGameManagers()->getOfferWallManager()->showOfferWall(OfferWallManager::PLACEMENT_CAMP_OFFERWALL_NPC);
    leave("open_offer_wall");
}

void OfferWallPromotionPopup::leave(const char* action) {
    OfferWallManager& wall = *_core->getGameManagers()->getOfferWallManager();
    DWHEvents::sendEventOfferWallNpc(action, wall.getOfferWallNpc(), wall.isPromotion());
    hideDialog();
}
