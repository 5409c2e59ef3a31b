#include "game/seasons/games/cards/LuckyCardsCard.h"
#include "engine/gui/GUIElement.h"
#include "engine/spine/GUISpineSkinScalable.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpineExtended.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"
#include <cmath>

// Any figure

static constexpr double SCALE = 2.4;

LuckyCardsAnimation::LuckyCardsAnimation(GUIElement* holder, ScreenAssetWrapper* assetWrapper,
                                         const std::string& skeleton, LuckyCardsRarity rarity)
    : _element(assetWrapper->createGUIElement("assets/popups/lucky_cards_item.xml")), _spine(make<SpineExtended>()),
      _rarity(rarity) {
    static const std::string SHEET = "assets/spines/lucky_cards";
    EmbeddedData& files = *EmbeddedData::instance();
    _spine->init();
    _spine->setId(skeleton);
    _spine->getSpine()->setup(files.getAsString(SHEET + ".atlas"), QVTextureHelper::getTexture(SHEET + ".png"),
                              "default");
    _spine->getSpine()->addSkeleton("default", files.getAsString("assets/spines/" + skeleton + ".json"));
    _spine->getSpine()->setActiveSkeleton("default");
    _spine->getSpine()->getSpine()->onAnimationComplete.add(bind(this, &LuckyCardsAnimation::animationEnded));
    Ref<GUISpineSkinScalable> skin = make<GUISpineSkinScalable>("", _spine->getSpine()->getSpine());
    skin->scaleX = skin->scaleY = SCALE;
    part("spine_holder")->setSkin(skin);
    holder->addChild(_element);
}

GUIElement* LuckyCardsAnimation::part(const char* name) const { return _element->getChildByName(name, true); }

std::string LuckyCardsAnimation::getSuffix() const {
    return _rarity == LuckyCardsRarity::BRONZE ? "_bronze" : _rarity == LuckyCardsRarity::SILVER ? "_silver" : "_gold";
}

void LuckyCardsAnimation::play(const std::string& animation, bool loop, const Callback<>& then) {
    _then = then;
    _spine->playAnimation(animation, {.loop = loop, .force = true});
}

void LuckyCardsAnimation::animationEnded(int) { std::exchange(_then, {})(); }

void LuckyCardsAnimation::after(double seconds, const Callback<>& step) {
    _delay.stop();
    if (seconds > 0) _delay = GTween::delay(seconds, step);
    else step();
}

void LuckyCardsAnimation::setVisible(bool value) {
    _element->setVisible(value);
    part("spine_holder")->setVisible(value);
}

void LuckyCardsAnimation::hide(double delay) {
    part("spine_holder")->setVisible(false);
    after(delay, bind(this, [this] { _element->setVisible(false); }));
}

/// Where a place begins, in its holder.
static GPoint getPlace(int place) {
    constexpr int ROW = 3, WIDTH = 110, HEIGHT = 85, SHIFT = 24;
    return {std::floor(place % ROW * WIDTH * SCALE - SHIFT), std::floor(place / ROW * HEIGHT * SCALE)};
}

void LuckyCardsAnimation::reposition(int place) {
    _element->setAnchorX(getPlace(place).x);
    _element->setAnchorY(getPlace(place).y);
}

void LuckyCardsAnimation::animateToPosition(int place, double seconds) {
    GPoint aim = getPlace(place);
    _move =
        GTween::create(_element, seconds)->to("anchorX", aim.x, GQuad::easeOut)->to("anchorY", aim.y, GQuad::easeOut);
}

void LuckyCardsAnimation::onDispose() {
    _move.stop();
    _delay.stop();
    _then = {};
    _element->dispose();
    _spine->dispose();
    Object::onDispose();
}

// The heap

LuckyCardsShuffleAnimation::LuckyCardsShuffleAnimation(GUIElement* holder, ScreenAssetWrapper* assetWrapper)
    : LuckyCardsAnimation(holder, assetWrapper, "lucky_cards_shuffle", LuckyCardsRarity::GOLD) {}

void LuckyCardsShuffleAnimation::playShuffle(LuckyCardsRarity rarity, const Callback<>& callback) {
    setRarity(rarity);
    play("shuffle" + getSuffix(), false, callback);
}

// One card

LuckyCardsCardItem::LuckyCardsCardItem(GUIElement* holder, Core* core, ScreenAssetWrapper* assetWrapper,
                                       LuckyCardsRarity rarity)
    : LuckyCardsAnimation(holder, assetWrapper, "lucky_cards_single_card", rarity), _core(core),
      _assetWrapper(assetWrapper) {
    getElement()->onMouseClick().add(bind(this, &LuckyCardsCardItem::click_handler));
    showBackSide();
}

void LuckyCardsCardItem::click_handler(const GMouseInput&) { _click(this); }

void LuckyCardsCardItem::setItem(const std::optional<RandomRewardItemDef>& item) {
    _item = item;
    getElement()->setState("default");
}

void LuckyCardsCardItem::displayItem() {
    if (!_item) return;
    bool isEnergy = (_item->type == ItemType::SYSTEM && _item->object_id == ItemId::SYSTEM_STAMINA) ||
                    (_item->type == ItemType::ENERGY && !_item->object_id);
    getElement()->setState(isEnergy ? "energy" : "custom_reward");
    GameHelper::setTextModel(part(isEnergy ? "text" : "text_custom_reward"), GameHelper::formatNumber(_item->amount));
    if (isEnergy) return;
    std::string asset =
        _core->getLoadersManager()->getObjectMobileAsset(_item->object_id, _item->type, "LuckyCardsCardItem");
    for (const char* name : {"custom_icon_shadow", "custom_icon"})
        if (auto* skin = dynamic_cast<AssetSkin*>(part(name)->getSkin())) {
            skin->setPreferred(90, 90);
            skin->attachAsset(_assetWrapper->createAsset(asset, false, RewardIcon::getIconFolder(_item->type)));
        }
    _assetWrapper->loadAssets();
}

void LuckyCardsCardItem::showFrontSide(Look look, double delay) {
    static constexpr const char* FRONTS[] = {"front", "front_glow", "front_outline"};
    after(delay, bind(this, [this, look] {
              play(FRONTS[look]);
              displayItem();
          }));
}

void LuckyCardsCardItem::showBackSide() {
    getElement()->setState("default");
    play("back" + getSuffix(), true);
}

void LuckyCardsCardItem::flipToFrontSide(Look look, double delay, const Callback<>& callback) {
    after(delay, bind(this, [this, look, callback] {
              _core->getSoundManager()->playSound("puzzle_slide");
              play("flip_back" + getSuffix() + (look == OUTLINED ? "_outline" : ""), false,
                   bind(this, [this, look, callback] {
                       showFrontSide(look);
                       callback();
                   }));
          }));
}

void LuckyCardsCardItem::animateToRarity(LuckyCardsRarity rarity, const std::optional<RandomRewardItemDef>& item,
                                         bool glow, const Callback<>& callback) {
    constexpr double PAUSE = 0.8;
    setRarity(rarity);
    getElement()->setState("default");
    play("flip_front" + getSuffix(), false, bind(this, [=, this] {
             showBackSide();
             after(PAUSE, bind(this, [=, this] {
                       setItem(item);
                       flipToFrontSide(glow ? GLOWING : NORMAL, 0, callback);
                   }));
         }));
}
