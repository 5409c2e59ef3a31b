#include "game/seasons/games/pairs/FindThePairCardBehaviour.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/spine/GUISpineSkinScalable.h"
#include "engine/tween/GEase.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/spines/SpineExtended.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/games/pairs/FindThePairManager.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <numbers>

static const Register<FindThePairCardBehaviour, Component> registered("FindThePairCardBehaviour", [](auto& c) {
    using Card = FindThePairCardBehaviour;
    c.template members<&Card::RewardImage, &Card::HudImage, &Card::EnergyImage, &Card::LoadingImage, &Card::ValueText,
                       &Card::CountText, &Card::HudImageHolder, &Card::EnergyImageHolder, &Card::ValuePanel,
                       &Card::SpineBg, &Card::CountHolder, &Card::OnCardClick>();
});

namespace {

constexpr double SHINE_CHANCE = 0.1, LOADING_TURN = 0.8;
const std::string FILES = "assets/spines/ftp_card";

Ref<SpineExtended> createCard() {
    Ref<SpineExtended> spine = make<SpineExtended>();
    EmbeddedData& files = *EmbeddedData::instance();
    spine->init();
    spine->setId("ftp_card");
    spine->getSpine()->setup(files.getAsString(FILES + ".atlas"), QVTextureHelper::getTexture(FILES + ".png"), "back");
    spine->getSpine()->addSkeleton("default", files.getAsString(FILES + ".json"));
    spine->getSpine()->setActiveSkeleton("default");
    return spine;
}

} // namespace

// Set-up

void FindThePairCardBehaviour::setup(MurroBehaviour* parent, int row, int column, Core* core,
                                     BaseAssetsWrapper* assetWrapper, double spineScale) {
    _parentBehaviour = parent;
    _row = row;
    _column = column;
    _core = core;
    _assetWrapper = assetWrapper;
    if (SpineBg && !_spine) {
        _spine = createCard();
        addSpine(spineScale);
    }
    for (Component* part :
         std::initializer_list<Component*>{EnergyImage, RewardImage, ValueText, HudImage, LoadingImage,
                                           EnergyImageHolder, HudImageHolder, ValuePanel, CountHolder})
        setShown(part, false);
}

void FindThePairCardBehaviour::addSpine(double scale) {
    GUIElement* element = SpineBg->GetGUIElement();
    if (!element) return MurroError::warning("FindThePairReward.addSpine", "spine bg element is null!");
    Ref<GUISpineSkinScalable> skin = make<GUISpineSkinScalable>("", _spine->getSpine()->getSpine());
    skin->scaleX = skin->scaleY = scale * DEFAULT_SPINE_SCALE;
    element->setSkin(skin);
    play("back", true);
}

void FindThePairCardBehaviour::play(const char* animation, bool toSetupPose) {
    if (_spine) _spine->playAnimation(animation, {.setToSetupPose = toSetupPose, .loop = false});
}

void FindThePairCardBehaviour::OnCardClick() {
    if (!_isRevealed) clickSignal.dispatch(this);
}

// Turning

void FindThePairCardBehaviour::flipCard(bool animate, const Callback<FindThePairCardBehaviour*>& callback) {
    _flipCallback = callback;
    _isTurned = true; // also while the server hasn't said what it hides
    if (!animate || !_spine) {
        play("front", false);
        return callFlipCallback(0);
    }
    _spine->getSpine()->getSpine()->onAnimationComplete.add(bind(this, &FindThePairCardBehaviour::callFlipCallback));
    play("flip", true);
}

void FindThePairCardBehaviour::callFlipCallback(int) {
    if (_spine)
        _spine->getSpine()->getSpine()->onAnimationComplete.remove(
            bind(this, &FindThePairCardBehaviour::callFlipCallback));
    std::exchange(_flipCallback, {})(this);
}

void FindThePairCardBehaviour::displayLoading() {
    if (!LoadingImage) return;
    LoadingImage->setSprite("loading_big");
    setShown(LoadingImage, true);
    rotateLoading();
}

void FindThePairCardBehaviour::rotateLoading() {
    LoadingImage->setRotation(0);
    _loadingRotationTween = GTween::create(LoadingImage, LOADING_TURN)
                                ->to("rotation", 2 * std::numbers::pi)
                                ->ease(GQuint::easeOut)
                                ->onComplete(bind(this, &FindThePairCardBehaviour::rotateLoading));
}

void FindThePairCardBehaviour::hideLoading() {
    _loadingRotationTween.stop();
    setShown(LoadingImage, false);
}

/// Face down it shines now and then, until it is turned.
void FindThePairCardBehaviour::animateShine() {
    _shineDelayStep.stop();
    if (_isRevealed || _isTurned || !_spine) return;
    _shineDelayStep = GTween::delay(1 + Random::next(), bind(this, &FindThePairCardBehaviour::animateShine));
    if (Random::next() > 1 - SHINE_CHANCE)
        _spine->playAnimation("back_efekt", {.setToSetupPose = false, .loop = false, .force = true});
}

// A found pair

void FindThePairCardBehaviour::animateClaimed() {
    play("highlight", false);
    if (_spine)
        _spine->getSpine()->getSpine()->onAnimationComplete.add(
            bind(this, &FindThePairCardBehaviour::displayClaimedAfterHighlight));
    moveToTop();
}

void FindThePairCardBehaviour::displayClaimedAfterHighlight(int) {
    _spine->getSpine()->getSpine()->onAnimationComplete.remove(
        bind(this, &FindThePairCardBehaviour::displayClaimedAfterHighlight));
    displayClaimed();
}

void FindThePairCardBehaviour::displayClaimed(bool orangeBackground) {
    if (!_spine || isDisposed()) return;
    play(orangeBackground ? "front_highlight" : "claimed", !orangeBackground);
    if (orangeBackground) return;
    for (Image* image : {RewardImage.get(), CountHolder.get(), EnergyImage.get(), HudImage.get()})
        if (image) image->setA(0.3);
    for (Text* text : {CountText.get(), ValueText.get()})
        if (text) text->setA(0.5);
}

void FindThePairCardBehaviour::moveToTop() {
    GUIElement* element = GetGUIElement();
    if (GUIElement* holder = element ? element->getParent() : nullptr)
        holder->setChildIndex(element, holder->getChildCount() - 1);
}

void FindThePairCardBehaviour::hideBackground() { setShown(SpineBg, false); }

// What it hides

void FindThePairCardBehaviour::showFrontWithReward(int defId, FindThePairManager* manager) {
    _isRevealed = true;
    _defId = defId;
    _reward = manager->getPlayboardCardsLoader()->getCardReward(defId, manager->getStartingRegionId());
    _pairCardWithId = manager->getPlayboardCardsLoader()->getPairWith(defId);
    play("front", false);
    if (_reward) displayReward(); // one without a reward for this region stays empty
}

void FindThePairCardBehaviour::displayReward() {
    bool isBuilding = _reward->type == ItemType::BUILDING, isUsable = _reward->type == ItemType::USABLE;
    if (isBuilding && HudImage)
        HudImage->setSprite(
            _core->getLoadersManager()->getObjectLoader(ItemType::BUILDING)->getStaminaReg(_reward->object_id) >= 1
                ? "hud_regen"
                : "hud_storage");
    if (isUsable && EnergyImage) {
        bool isFood =
            _core->getLoadersManager()->getObjectLoader(_reward->type)->getAction(_reward->object_id) == "add_stamina";
        EnergyImage->setSprite(isFood ? "ico_energy" : "ico_time"); // tea saves time
    }
    RewardImage->setScaleX(isBuilding ? 0.8 : 1);
    RewardImage->setScaleY(isBuilding ? 0.8 : 1);
    for (Image* image : {RewardImage.get(), CountHolder.get(), EnergyImage.get(), HudImage.get()})
        if (image) image->setA(1);
    for (Text* text : {CountText.get(), ValueText.get()})
        if (text) text->setA(1);
    showRewardImage();
    showTexts();
    ValueText->SetDirty();
    // In the next frame, when all of it has its place.
    GTween::delay(0, bind(this, [this, isBuilding, isUsable] {
                      for (Component* part : std::initializer_list<Component*>{HudImage, HudImageHolder})
                          setShown(part, isBuilding);
                      for (Component* part : std::initializer_list<Component*>{EnergyImage, EnergyImageHolder})
                          setShown(part, isUsable);
                      setShown(ValueText, true);
                      setShown(RewardImage, true);
                  }));
}

void FindThePairCardBehaviour::showRewardImage() {
    std::string picture = _core->getLoadersManager()->getObjectMobileAssetSmall(_reward->object_id, _reward->type);
    if (picture.empty()) return;
    RewardImage->setSprite(picture);
    if (_reward->type != ItemType::SYSTEM && _parentBehaviour)
        _parentBehaviour->LoadSpriteToImage(RewardImage, picture, RewardIcon::getIconFolder(_reward->type));
}

void FindThePairCardBehaviour::showTexts() {
    LoadersManager& loaders = *_core->getLoadersManager();
    bool hasValue = _reward->type == ItemType::USABLE || _reward->type == ItemType::BUILDING;
    std::string count = _reward->type == ItemType::BUILDING && _reward->amount == 1
                            ? ""
                            : GameHelper::formatNumber(_reward->amount) + "x",
                value = count;
    if (_reward->type == ItemType::MURRO_SKIN)
        value = LocalizationManager::trans(loaders.getObjectNameLoc2(_reward->object_id, _reward->type));
    else if (hasValue) value = loaders.getObjectValue(_reward->object_id, _reward->type);
    if (hasValue) CountText->setText(count);
    setShown(CountHolder, hasValue && !count.empty());
    ValueText->setText(value);
    setShown(ValuePanel, !value.empty());
}

// The end

void FindThePairCardBehaviour::stop() {
    _shineDelayStep.stop();
    _loadingRotationTween.stop();
    clickSignal.removeAll();
    _flipCallback = {};
}

void FindThePairCardBehaviour::OnDestroy() {
    stop();
    if (_spine) _spine->dispose();
    _spine = nullptr;
    Component::OnDestroy();
}
