#include "game/money/payments/OfferwallProductBehaviour.h"
#include "base/Register.h"
#include "client/Config.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallManager.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<OfferwallProductBehaviour, MurroBehaviour> registered("OfferwallProductBehaviour", [](auto& c) {
    using Card = OfferwallProductBehaviour;
    c.alias("2ef9e85071f5448ce82ba0eb548b1336");
    c.template members<&Card::CountDownHolder, &Card::CountDownText, &Card::DescText, &Card::FreeRibbonHolder,
                       &Card::PromotionBadgeHolder, &Card::PromotionBadgeText, &Card::PromotionDescText,
                       &Card::PromotionDescHolder, &Card::OnOfferwallClicked>();
});

void OfferwallProductBehaviour::RefreshOfferwall() {
    const OfferWallManager* wall = getCore()->getGameManagers()->getOfferWallManager();
    setShown(this, wall->isAvailable());
    if (!wall->isAvailable()) return;
    DescText->setText(
        LocalizationManager::trans(Config::isOperationSystem(Config::OS_ANDROID) ? "GUI3345" : "GUI3379"));
    if (const OfferWallPromotion* promotion = wall->getCurrentPromotion()) {
        PromotionBadgeText->setText(promotion->displayed_coefficient);
        PromotionDescText->setText(wall->getPromotionText());
    }
    RefreshPromotionCountdown();
}

void OfferwallProductBehaviour::RefreshPromotionCountdown() {
    const OfferWallManager* wall = getCore()->getGameManagers()->getOfferWallManager();
    int left = wall->getCurrentPromotion() ? wall->getPromotionRemainingTime() : 0;
    for (RectTransform* part : {CountDownHolder.get(), PromotionBadgeHolder.get(), PromotionDescHolder.get()})
        setShown(part, left > 0);
    setShown(FreeRibbonHolder, left < 1);
    if (left < 1) return;
    CountDownText->setText(LocalizationManager::formatTime(left));
    _refreshPromotionStep = GTween::delay(1, bind(this, &OfferwallProductBehaviour::RefreshPromotionCountdown));
}
