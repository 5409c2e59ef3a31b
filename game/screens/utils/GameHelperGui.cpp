#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "engine/components/GSprite.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <set>

namespace {

constexpr int HAND_FRAMES = 11, FLY_HEIGHT = 200;
constexpr double HAND_SECONDS = 0.8, FLY_SECONDS = 1.5;

std::set<std::string> handledNames;
Ref<GPrototype> _shopBuyPrototype;

GUIElement& part(const GUIElement& element, const char* name) {
    GUIElement* found = element.getChildByName(name, true);
    if (!found) throw std::runtime_error(element.getName() + " lacks " + name);
    return *found;
}

void resize(GUIElement& element, double width, double height) {
    element.setPreferredWidth(width);
    element.setPreferredHeight(height);
}

} // namespace

// Texts

std::string GameHelper::handleLongText(const std::string& loca_id, int max_length) {
    std::string text = LocalizationManager::trans(loca_id);
    int length = utf16Length(text);
    if (length <= max_length) return text;
    if (handledNames.insert(loca_id).second && !Config::isLive())
        MurroError::warning("loca too long",
                            "lang:" + LocalizationManager::getLang() + ", id: " + loca_id + ", size:" +
                                std::to_string(length) + ", max:" + std::to_string(max_length) + ", text: " + text,
                            false);
    return utf16Substring(text, 0, std::max(0, max_length - 3)) + "...";
}

// Elements

void GameHelper::resizeGuiElementByTextSize(GUIElement& element, const GUISkin& textSkin, int offset) {
    int own = element.getSkin() ? truncToInt(element.getSkin()->getMinWidth()) : 0;
    element.setPreferredWidth(std::max(own, truncToInt(textSkin.getMinWidth()) + offset));
}

void GameHelper::extendElements(const GViewport& viewport, const GUIElement& holder,
                                const std::vector<std::string>& element_names) {
    for (const std::string& name : element_names) {
        GUIElement* element = holder.getChildByName(name, true);
        if (!element) continue;
        element->setAnchorX(viewport.screenLeft);
        element->setPreferredWidth(viewport.getVisibleWidth());
        // A window that is higher than 4:3 goes on below the design's end: what reaches that end follows.
        constexpr double END = 1500;
        double bottom = element->getAnchorY() + element->getPreferredHeight();
        if (bottom > END && bottom < viewport.screenBottom)
            element->setPreferredHeight(viewport.screenBottom - element->getAnchorY());
    }
}

GUIElement* GameHelper::seekParentByName(const GUIElement* element, const std::string& name) {
    GUIElement* parent = element ? element->getParent() : nullptr;
    while (parent && parent->getName() != name) parent = parent->getParent();
    return parent;
}

int GameHelper::getNotchOffset(const Core& core) {
    return core.getScreenShape()->getLeftNotch() + core.getScreenShape()->getRightNotch();
}

int GameHelper::getLockType(const Core& core, int requiredLevel, int requiredRegion, int requiredQuestId) {
    if (requiredRegion > core.getDataManager()->getLastRegion()) return 2;
    if (requiredLevel > core.getInventoryManager()->getLevel()) return 1;
    return requiredQuestId > 0 && !core.getDataManager()->isQuestFinished(requiredQuestId) ? 4 : 0;
}

double GameHelper::getScaleDiff(const Core& core) {
    const GViewport& viewport = core.getUiCamera()->getViewport();
    return viewport.getVisibleWidth() / ScreenShape::NATIVE_SCREEN_WIDTH;
}

// The hand

GSprite* GameHelper::getArrowAnimation() {
    std::vector<GTexture*> frames;
    for (int i = 1; i <= HAND_FRAMES; ++i)
        frames.push_back(
            GTextureManager::getTexture((i < 10 ? "touch_univerzal000" : "touch_univerzal00") + std::to_string(i)));
    Ref<GFrameAnimation> animation = make<GFrameAnimation>();
    animation->setFrames(frames);
    animation->setFrameRate(20);
    animation->setRepeatable(false);
    auto* arrow = GNode::createWithComponent<GSprite>("arrow");
    arrow->setFrameAnimation(animation);
    arrow->getNode()->setVisible(false);
    return arrow;
}

void GameHelper::showArrowAnimation(GSprite* arrow, double x, double y) {
    GNode* node = arrow ? arrow->getNode() : nullptr;
    if (!node) return;
    node->setPosition(x, y);
    node->setVisible(true);
    arrow->getFrameAnimation()->gotoAndPlay(0);
    GTween::delay(HAND_SECONDS, bind(arrow, [arrow] { hideArrowAnimation(arrow); }));
}

void GameHelper::hideArrowAnimation(GSprite* arrow) {
    if (arrow && arrow->getNode()) arrow->getNode()->setVisible(false);
}

// Rewards

GUIElement* GameHelper::createFlyoutIcon(GUIElement& parent, BitmapAsset* asset, int amount, const GPoint* offset,
                                         const std::optional<std::string>& customText) {
    if (!_shopBuyPrototype) _shopBuyPrototype = PrototypesCache::createProto("assets/shop/shop_buy_prototype.xml");
    Ref<GUIElement> element = GPrototypeFactory::create<GUIElement>(*_shopBuyPrototype);
    part(*element, "goodsAmount").setModel(customText.value_or("+" + GameHelper::formatNumber(amount)));
    if (offset) {
        element->setAnchorX(element->getAnchorX() + offset->x);
        element->setAnchorY(element->getAnchorY() + offset->y);
    }
    GUIElement& icon = part(*element, "goodsIcon");
    if (!asset) icon.setVisible(false);
    else if (auto* skin = dynamic_cast<AssetSkin*>(icon.getSkin())) skin->attachAsset(asset, 120);
    parent.addChild(element);
    GUIElement* flying = element;
    GTween::create(flying, FLY_SECONDS)
        ->to("alpha", 0)
        ->to("anchorY", element->getAnchorY() - FLY_HEIGHT)
        ->ease(GQuad::easeOut)
        ->onComplete(bind(flying, [flying] { flying->dispose(); }));
    return flying;
}

Ref<GUIElement> GameHelper::getPopupRewardElement(const LoadersManager& loadersManager, const ItemDef& reward,
                                                  BitmapAsset* rewardImage, bool forceShowCount) {
    Ref<GUIElement> element = GPrototypeFactory::create<GUIElement>(
        *PrototypesCache::createProto("assets/popups/popup_reward_2_prototype.xml"));
    bool isBuilding = reward.type == ItemType::BUILDING;
    GUIElement &image = part(*element, "rewardImage"), &graphics = part(*element, "rewardGraphics"),
               &wrapper = part(*element, "rewardGraphicsWrapper");
    if (auto* skin = dynamic_cast<AssetSkin*>(image.getSkin())) {
        skin->setPreferred(isBuilding ? 200 : 150, isBuilding ? 200 : 150);
        skin->attachAsset(rewardImage);
    }

    std::string amount, value;
    IObjectLoader* table = loadersManager.getObjectLoader(reward.type);
    if (reward.object_id == 1 || reward.object_id == 2 || reward.type == ItemType::ENERGY)
        amount = std::to_string(reward.amount);
    else {
        if (forceShowCount || reward.amount > 1) amount = std::to_string(reward.amount) + " x";
        if (isBuilding && table) {
            int capacity = table->getMaxStamina(reward.object_id);
            graphics.setState(capacity > 0 ? "storage" : "regen");
            resize(wrapper, 93.8, 49);
            value = GameHelper::formatNumber(capacity > 0 ? capacity : table->getStaminaReg(reward.object_id));
            image.setAnchorY(image.getAnchorY() - 15);
        } else if (int worth = reward.type == ItemType::USABLE && table ? table->getValue(reward.object_id) : 0;
                   worth >= 1) {
            if (table->getAction(reward.object_id) == "add_stamina") {
                graphics.setState("energy");
                resize(wrapper, 46.4, 56);
                value = GameHelper::formatNumber(worth);
            } else amount += " " + LanguageFormat::hours(worth);
        }
    }
    if (!amount.empty()) part(*element, "rewardAmount").setModel(amount);
    if (!value.empty()) part(*element, "rewardValue").setModel(value);
    else {
        GUIElement& text = part(*element, "text");
        text.setAnchorX(text.getAnchorX() + 63);
    }
    return element;
}

void GameHelper::dispose() {
    handledNames.clear();
    _shopBuyPrototype = nullptr;
}
