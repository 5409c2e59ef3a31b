#include "game/story/quests/QuestPopup.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/templates/HostPopup.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/story/quests/QuestDef.h"
#include "game/story/quests/QuestItemElement.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestObjectiveElement.h"
#include "game/story/tutorial/TutorialManager.h"
#include <algorithm>

static const Register<QuestPopup, AbstractPopup> registered("QuestPopup");

void QuestPopup::listen(Core& core) {
    core.getQuestManager()->onNotificationShow.add(bind(&core, [&core](QuestDef* quest) {
        constexpr double A_LOOK = 1.2; // first at what he has just reached or built
        hideAll(core, quest->getDefId()); // the step before may have ended at once
        core.getPopupManager()->showDialog<QuestPopup>(Dynamic::object({{"questId", quest->getDefId()}}));
        core.getPopupManager()->letSee(A_LOOK);
        core.getBottomMenu()->refreshButtons();
    }));
}

void QuestPopup::hideAll(Core& core, int questId) {
    PopupManager& popups = *core.getPopupManager();
    for (AbstractPopup* popup : popups.getDialogsByClass(Class::of<QuestPopup>()))
        if (static_cast<QuestPopup*>(popup)->getQuestId() == questId) popups.hideDialog(popup);
}

void QuestPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

std::string QuestPopup::getViewResourceId() const {
    return QuestManager::IS_NEW_QUEST_SCREEN ? "assets/popups/quest/quest_popup_prototype.xml"
                                             : "assets/popups/quest/quest_popup_old_prototype.xml";
}

void QuestPopup::show_protected() {
    QuestManager& quests = *_core->getQuestManager();
    Ref<QuestDef> quest = quests.getActiveQuest(getQuestId());
    if (!quest) { // it has ended while this waited for its turn
        MurroError::info("QuestPopup: the quest is over");
        return hideDialog();
    }
    QuestsStepsLoaderCSV& steps = quests.getTable().steps();
    setText("quest_title", quests.getHeading(getQuestId()));
    std::string description = LocalizationManager::trans(steps.getDescriptionText(quest->getStepDefId()));
    setText("quest_description", description);
    if (auto* font = dynamic_cast<GUIFontSkin*>(getElement("quest_description")->getSkin()))
        _colors = font->getTextFormat();
    _letters = int(codePoints(getElement("quest_description")->getModel().toText()).size());
    showDescription();
    showSpeaker(steps.getNpcSpeaker(quest->getStepDefId()));
    GUIElement* column = getElement("quest_objectives");
    constexpr double GAP = 30, WIDEST = 940;
    double room = getElement("quest_objectives_holder")->getPreferredWidth() - 40;
    double count = double(quest->getObjectives().size());
    for (const ObjectiveInstance& objective : quest->getObjectives()) {
        Ref<GUIElement> row = QuestObjectiveElement::create(quests, *_assetWrapper, objective);
        row->setState("popup"); // larger than in the journal
        row->setPreferredWidth(std::min(WIDEST, (room - GAP * (count - 1)) / count));
        column->addChild(row);
    }
    QuestItemElement::showSteps(*quest, *getElement("quest_steps"), 44);
    setText("later_button_text", LocalizationManager::transToUpperCase("GUI3561"));
    setText("go_button_text", LocalizationManager::transToUpperCase("GUI3562"));
    addButton(Button::create(getElement("later_button"), bind(this, &QuestPopup::hideDialog), _core));
    _goButton = addButton(Button::create(getElement("go_button"), bind(this, &QuestPopup::goToQuestLocation), _core));
    QuestItemElement::showWay(*_core, *quest, *_goButton, *getElement("go_button_text"));
    if (mustGo()) {
        getElement("later_button")->setVisible(false);
        getElement("go_button")->setAnchorX(0);
    }
    _core->getStoriesManager()->onDeadlineStory.add(bind(this, [this](int event) {
        if (event == _core->getQuestManager()->getTable().getEventId(getQuestId())) hideDialog();
    }));
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
    quests.pageRead(getQuestId());
}

/// Newcomers do, and whoever is taught an event does for its quests. Unless the way is closed: nobody is held before a grey
/// button.
bool QuestPopup::mustGo() const {
    int event = _core->getQuestManager()->getTable().getEventId(getQuestId());
    bool isTaught =
        !_core->isTutorialFinished() || (event && event == _core->getTutorialManager()->getTutorialEventStory());
    return QuestManager::IS_NEW_QUEST_SCREEN && isTaught && _goButton && _goButton->getEnabled();
}

/// It is spoken letter by letter; those to come have their places already.
void QuestPopup::showDescription() {
    auto* font = dynamic_cast<GUIFontSkin*>(getElement("quest_description")->getSkin());
    if (!font || !_letters) return;
    if (_spoken >= _letters) {
        _letters = 0;
        return font->setTextFormat(_colors);
    }
    Ref<GTextFormat> format = make<GTextFormat>();
    auto part = [](double value) { return uint32_t(std::clamp(value, 0.0, 1.0) * 255); };
    format->setIndexColor(0, 0xFF000000 | part(font->getRed()) << 16 | part(font->getGreen()) << 8 |
                                 part(font->getBlue()));
    if (_colors)
        for (auto [letter, color] : _colors->getColors())
            if (letter < int(_spoken)) format->setIndexColor(letter, color);
    format->setIndexColor(int(_spoken), 0);
    font->setTextFormat(format);
}

void QuestPopup::update_protected(double deltaMs) {
    constexpr double LETTER = 25, HURRIED_LETTER = 1, CHECK = 1000; // milliseconds
    AbstractPopup::update_protected(deltaMs);
    _spoken += deltaMs / (_isHurried ? HURRIED_LETTER : LETTER);
    showDescription();
    if ((_sinceCheck += deltaMs) < CHECK) return;
    _sinceCheck -= CHECK;
    QuestDef* quest = _core->getQuestManager()->getActiveQuest(getQuestId());
    if (quest && _goButton) QuestItemElement::showWay(*_core, *quest, *_goButton, *getElement("go_button_text"));
}

void QuestPopup::onClose() {
    if (_letters) _isHurried = true;
    else if (mustGo()) goToQuestLocation();
    else hideDialog();
}

void QuestPopup::showSpeaker(const std::string& speaker) {
    GUIElement* picture = getElement("quest_giver_asset");
    if (auto* skin = speaker.empty() ? nullptr : dynamic_cast<AssetSkin*>(picture->getSkin()))
        skin->attachAsset(_assetWrapper->createAsset(speaker, false, "graphics/quests/"), 300);
    else picture->setSkin(GUISkinManager::getSkin("letter_icon"));
}

void QuestPopup::goToQuestLocation() {
    Ref<QuestManager> quests = _core->getQuestManager();
    Ref<QuestDef> quest = quests->getActiveQuest(getQuestId());
    bool isMine = _core->getActiveScreen() == ScreenType::MINE;
    if (VideoRewardsManager* videos = VideoRewardsManager::of(_core))
        videos->showInterstitials("quest_popup", isMine ? _core->getDataManager()->getLastMine() : 0);
    PopupManager* popups = _core->getPopupManager();
    hideDialog();
    for (const char* news : {Popups::NewsBoxPopup, Popups::BuilderEventProgressPopup})
        popups->hidePopupsByPopupId(news);
    if (quest) quests->goToQuestLocation(quest);
}
