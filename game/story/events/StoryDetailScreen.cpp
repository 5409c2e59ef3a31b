#include "game/story/events/StoryDetailScreen.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/storage/ResourceId.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/inventory/Gems.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/events/StoryOverview.h"
#include "gui/cameras/IMurroCameraController.h"

static const Register<StoryDetailScreen, AbstractScreen> registered("StoryDetailScreen");

std::string StoryDetailScreen::getTopTitle() const { return LocalizationManager::trans("MOB011"); }
Ref<ScreenAssetWrapper> StoryDetailScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "MapManagerAssetWrapper", ResourceId::MAP_MANAGER);
}

void StoryDetailScreen::showStart() {
    setContent("assets/map_manager/map_manager_story_detail_prototype.xml");
    _core->getBottomMenu()->hide();
    auto add = [this](const char* name, auto action) {
        _buttons.push_back(Button::create(getGUIElement(name), bind(this, action), _core));
    };
    add("btn_back", [this] { _core->back(false); });
    add("btn_buy", [this] { buy(); });
    add("btn_buy_free", [this] { buy(); });
    add("arrow_prev", [this] { turnPage(-1); });
    add("arrow_next", [this] { turnPage(1); });
    drawStory(readInt(_data["story_id"]));
    showEnd();
}

void StoryDetailScreen::fitScreen() {
    getGUIElement("btn_back")
        ->setAnchorX(getCamera()->getViewport().screenLeft + GameHelper::getNotchOffset(*_core) + 40);
}

void StoryDetailScreen::drawStory(int storyId) {
    _currentStory = storyId;
    StoriesLoaderCSV& table = *_core->getLoadersManager()->getStoriesLoader();
    std::string name = LocalizationManager::trans(table.getNameLoc(storyId));
    StoryOverview::fill(*_core, *_assetWrapper, *_prototypeInstance, storyId);
    GameHelper::setTextModel(getGUIElement("title"), name);
    GameHelper::setTextModel(getGUIElement("btn_buy_text"), LocalizationManager::trans("MOB139", {name}));
    GameHelper::setTextModel(getGUIElement("btn_buy_text_free"), LocalizationManager::trans("MOB147", {name}));
    showPrice();
    getGUIElement("arrow_prev")->setVisible(getPage(-1));
    getGUIElement("arrow_next")->setVisible(getPage(1));
}

void StoryDetailScreen::showPrice() {
    _price = _core->getStoriesManager()->getPremiumPrice(_currentStory);
    GameHelper::setTextModel(getGUIElement("btn_buy_text_price"), GameHelper::formatNumber(_price));
    getGUIElement("btn_buy")->setVisible(_price > 0);
    getGUIElement("btn_buy_free")->setVisible(_price < 1);
}

/// A week in which it is free may begin or end meanwhile.
void StoryDetailScreen::update_protected(double) {
    if (_currentStory && _price != _core->getStoriesManager()->getPremiumPrice(_currentStory)) showPrice();
}

/// 0: there is none.
int StoryDetailScreen::getPage(int by) const {
    const Dynamic& stories = _data["stories"];
    int count = stories.size(), at = 0;
    while (at < count && stories[at].toInt() != _currentStory) ++at;
    if (at == count) at = -1; // it isn't on sale itself: all others come after it
    return at + by >= 0 && at + by < count ? stories[at + by].toInt() : 0;
}

void StoryDetailScreen::turnPage(int by) {
    if (int story = getPage(by)) drawStory(story);
}

/// The camp buys it, and tells how it begins.
void StoryDetailScreen::buy() {
    auto price = [this] { return _core->getStoriesManager()->getPremiumPrice(_currentStory); };
    askForGems(*_core, price, bind(this, [this] {
        _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object({{"story_id", _currentStory}}));
    }));
}

bool StoryDetailScreen::handleSystemBackButton() { return _core->back(false); }

void StoryDetailScreen::hideStart() {
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    AbstractScreen::hideStart();
}
