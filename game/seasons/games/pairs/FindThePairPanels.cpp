#include "game/seasons/games/pairs/FindThePairPanels.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GEase.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetManager.h"
#include "game/player/hud/TopMenu.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/games/pairs/FindThePairCardBehaviour.h"
#include "game/seasons/games/pairs/FindThePairManager.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <numbers>

static const Register<FindThePairClaimPopupBehaviour, UIBehaviour> claim("FindThePairClaimPopupBehaviour", [](auto& c) {
    using Panel = FindThePairClaimPopupBehaviour;
    c.template members<&Panel::LeftCard, &Panel::RightCard, &Panel::MiddleCard, &Panel::ClaimButton, &Panel::ShineImage,
                       &Panel::OnClaimClicked>();
});
static const Register<FindThePairInfoPopupBehaviour, MurroBehaviour> info("FindThePairInfoPopupBehaviour", [](auto& c) {
    using Panel = FindThePairInfoPopupBehaviour;
    c.template members<&Panel::NextButton, &Panel::PrevButton, &Panel::Scroll, &Panel::Items, &Panel::StepsArray,
                       &Panel::Content, &Panel::OnPrevClicked, &Panel::OnNextClicked, &Panel::OnClickBlocker,
                       &Panel::OnCloseButtonClick>();
});
static const Register<FindThePairGemWarningPopupBehaviour, UIBehaviour>
    warning("FindThePairGemWarningPopupBehaviour", [](auto& c) {
        c.property("WarningText", &FindThePairGemWarningPopupBehaviour::WarningText);
        c.method("OnCloseButtonClick", &FindThePairGemWarningPopupBehaviour::OnCloseButtonClick);
    });

namespace {

constexpr double FADE_IN = 1, SLIDE = 0.5, SHINE_TURN = 6; // seconds

GUIElement* elementOf(Component* part) { return part->getUiObject()->getRectTransform()->GetGUIElement(); }

} // namespace

// The claim

void FindThePairClaimPopupBehaviour::Setup(int cardDefId, FindThePairManager* manager, const Callback<>& claimCallback,
                                           MurroBehaviour* parent, Core* core, BaseAssetsWrapper* assetWrapper) {
    _claimCallback = claimCallback;
    _manager = manager;
    _cardId = cardDefId;
    disposeAllTweens();
    resetToStartPosition();
    for (FindThePairCardBehaviour* card : {LeftCard.get(), RightCard.get()}) {
        card->setup(parent, 0, 0, core, assetWrapper, 2);
        card->showFrontWithReward(cardDefId, manager);
        card->displayClaimed(true);
    }
    MiddleCard->setup(parent, 0, 0, core, assetWrapper);
    _tweens.push_back(GTween::create(elementOf(this), FADE_IN)
                          ->to("alpha", 1)
                          ->ease(GQuad::easeOut)
                          ->onComplete(bind(this, &FindThePairClaimPopupBehaviour::animateCardsToMiddle)));
}

void FindThePairClaimPopupBehaviour::resetToStartPosition() {
    _claimButtonDisplayed = false;
    for (Component* part : std::initializer_list<Component*>{LeftCard, RightCard}) {
        setShown(part, true);
        elementOf(part)->setAlpha(1);
    }
    for (Component* part : std::initializer_list<Component*>{ClaimButton, ShineImage, MiddleCard})
        setShown(part, false);
    elementOf(this)->setAlpha(0);
    elementOf(MiddleCard)->setAlpha(0);
    if (!_originalLeftX) {
        _originalLeftX = elementOf(LeftCard)->getAnchorX();
        _originalRightX = elementOf(RightCard)->getAnchorX();
    }
    elementOf(LeftCard)->setAnchorX(*_originalLeftX);
    elementOf(RightCard)->setAnchorX(*_originalRightX);
}

void FindThePairClaimPopupBehaviour::animateCardsToMiddle() {
    for (Component* card : std::initializer_list<Component*>{RightCard, LeftCard})
        _tweens.push_back(GTween::create(elementOf(card), SLIDE)->to("alpha", 0)->to("anchorX", 0));
    _tweens.back()->onComplete(bind(this, &FindThePairClaimPopupBehaviour::displayMiddleCard));
}

void FindThePairClaimPopupBehaviour::displayMiddleCard() {
    setShown(LeftCard, false);
    setShown(RightCard, false);
    setShown(MiddleCard, true);
    MiddleCard->showFrontWithReward(_cardId, _manager);
    MiddleCard->hideBackground();
    setShown(ShineImage, true);
    rotateShining();
    _tweens.push_back(GTween::create(elementOf(MiddleCard), SLIDE)
                          ->to("alpha", 1)
                          ->onComplete(bind(this, &FindThePairClaimPopupBehaviour::displayClaimButton)));
}

void FindThePairClaimPopupBehaviour::rotateShining() {
    ShineImage->setRotation(0);
    _shineRotationTween = GTween::create(ShineImage, SHINE_TURN)
                              ->to("rotation", 2 * std::numbers::pi)
                              ->onComplete(bind(this, &FindThePairClaimPopupBehaviour::rotateShining));
}

void FindThePairClaimPopupBehaviour::displayClaimButton() {
    _claimButtonDisplayed = true;
    setShown(ClaimButton, true);
}

void FindThePairClaimPopupBehaviour::onSystemBackButton() {
    if (_claimButtonDisplayed) OnClaimClicked();
}

void FindThePairClaimPopupBehaviour::OnClaimClicked() {
    setShown(ShineImage, false);
    _shineRotationTween.stop();
    std::exchange(_claimCallback, {})();
}

void FindThePairClaimPopupBehaviour::disposeAllTweens() {
    for (const WeakRef<GTweenStep>& tween : std::exchange(_tweens, {})) GameHelper::disposeTween(tween);
    _shineRotationTween.stop();
}

void FindThePairClaimPopupBehaviour::stop() {
    disposeAllTweens();
    _claimButtonDisplayed = false;
    _claimCallback = {};
    for (FindThePairCardBehaviour* card : {LeftCard.get(), RightCard.get(), MiddleCard.get()})
        if (card) card->stop();
}

void FindThePairClaimPopupBehaviour::OnDestroy() {
    stop();
    UIBehaviour::OnDestroy();
}

// How it is played

void FindThePairInfoPopupBehaviour::Start() {
    MurroBehaviour::Start();
    std::vector<EventInfoData> pages;
    for (const auto& [text, picture] :
         {std::pair("GUI3787", "ftp_info_1"), {"GUI3788", "ftp_info_2"}, {"GUI3790", "ftp_info_3"}})
        pages.push_back({"GUI3502", text, picture, AssetManager::PATH_GRAPHICS_FTP});
    _controller = make<EventInfoController>(getCore(), this);
    _controller->Start(Content->getRectW(), pages);
}

void FindThePairInfoPopupBehaviour::OnCloseButtonClick() {
    setShown(this, false);
    getCore()->getTopMenu()->changeCameraOfSwappedElement(true);
}

void FindThePairInfoPopupBehaviour::OnDestroy() {
    if (_controller) _controller->Hide();
    _controller = nullptr;
    MurroBehaviour::OnDestroy();
}

// The warning

void FindThePairGemWarningPopupBehaviour::Start() {
    UIBehaviour::Start();
    WarningText->setText(LocalizationManager::trans("GUI3786"));
}

void FindThePairGemWarningPopupBehaviour::OnCloseButtonClick() { setShown(this, false); }
