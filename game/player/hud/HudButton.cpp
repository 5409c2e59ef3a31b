#include "game/player/hud/HudButton.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

const std::vector<std::string> SideHUD::LEFT = {
    "teamButton",       "teamChestButton",   "removeInterstitialsButton", "packButton",
    "packButton2",      "packButton3",       "dailyRewardButton",         "offerButton",
    "mysteryBoxButton", "tieredOfferButton", "inquiryQuestionButton"};
const std::vector<std::string> SideHUD::RIGHT = {
    "storyButton",     "freeStoryButton",   "eventPassButton", "globalContractButton", "craftingEventBtn",
    "cookingEventBtn", "findThePairButton", "towerButton",     "dailyTaskButton",      "newsButton"};

std::vector<HudButton>& HudButton::all() {
    static auto* buttons = new std::vector<HudButton>;
    return *buttons;
}

SideHUD::SideHUD(Core* core, GUIElement* holder, bool isRight) : _core(core), _isRight(isRight) {
    auto placeIn = [](const std::vector<std::string>& order, const HudButton& button) {
        return std::find(order.begin(), order.end(), button.name) - order.begin();
    };
    std::vector<const HudButton*> mine;
    for (const HudButton& button : HudButton::all())
        if ((placeIn(LEFT, button) == ptrdiff_t(LEFT.size())) == isRight) mine.push_back(&button);
    const std::vector<std::string>& order = isRight ? RIGHT : LEFT;
    std::stable_sort(mine.begin(), mine.end(),
                     [&](const HudButton* a, const HudButton* b) { return placeIn(order, *a) < placeIn(order, *b); });
    for (const HudButton* button : mine) {
        Ref<GUIElement> element = GPrototypeFactory::create<GUIElement>(
            *core->getPrototypesCache()->get("assets/hud/top_menu_pack_icon_prototype.xml"));
        element->setName(button->name);
        element->setPivotX(isRight);
        element->setVisible(false);
        holder->addChild(element);
        Ref<Button> tap = Button::create(element, bind(this, [this, button] { button->open(*_core); }), core);
        _entries.push_back({button, element, tap, ""});
    }
}

void SideHUD::refresh() {
    if (!_core) return;
    int place = 0;
    for (Entry& entry : _entries) {
        GUIElement& element = *entry.element;
        bool shown = entry.button->isShown(*_core);
        element.setVisible(shown);
        if (!shown) continue;
        std::string icon = entry.button->getIcon ? entry.button->getIcon(*_core) : entry.button->icon;
        if (std::exchange(entry.icon, icon) != icon)
            element.getChildByName("packIcon", true)->setSkin(GUISkinManager::getSkin(icon));
        element.setAnchorX((_isRight ? -1 : 1) * SIDE_HUD_BUTTON_ANCHOR_X_OFFSET * (place / ROWS));
        element.setAnchorY(SIDE_HUD_BUTTON_ANCHOR_Y_OFFSET * (place % ROWS));
        ++place;
        std::string text = entry.button->getText ? entry.button->getText(*_core) : "";
        GUIElement* label = element.getChildByName("timerText", true);
        label->getParent()->setVisible(!text.empty());
        label->setModel(text);
        int waiting = entry.button->getBadge ? entry.button->getBadge(*_core) : 0;
        GUIElement* badge = element.getChildByName("badgeText", true);
        badge->getParent()->setVisible(waiting > 0);
        badge->setModel(waiting);
    }
}

void SideHUD::dispose_protected() {
    for (const Entry& entry : std::exchange(_entries, {})) {
        entry.tap->dispose();
        entry.element->dispose();
    }
    AbstractGameObject::dispose_protected();
}
