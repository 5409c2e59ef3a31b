#include "game/story/quests/QuestPopup.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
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
#include "game/screens/utils/ButtonBase.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestObjectiveElement.h"

static const Register<QuestPopup, AbstractPopup> registered("QuestPopup");

void QuestPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "QuestPopup";
    setAutoZoom();
}

std::string QuestPopup::getViewResourceId() const {
    return QuestManager::IS_NEW_QUEST_SCREEN ? "assets/popups/quest/quest_popup_prototype.xml"
                                             : "assets/popups/quest/quest_popup_old_prototype.xml";
}

void QuestPopup::show_protected() {
    QuestManager& quests = *_core->getQuestManager();
    Ref<QuestDef> quest = quests.getActiveQuest(getQuestId());
    if (!quest) {                                          // it has ended while this waited for its turn
        MurroError::info("QuestPopup: the quest is over");
        return hideDialog();
    }
    QuestsStepsLoaderCSV& steps = quests.getTable().steps();
    setText("quest_title", quests.getHeading(getQuestId()));
    setText("quest_description", LocalizationManager::trans(steps.getDescriptionText(quest->getStepDefId())));
    showSpeaker(steps.getNpcSpeaker(quest->getStepDefId()));
    GUIElement* column = getElement("quest_objectives");
    for (const ObjectiveInstance& objective : quest->getObjectives()) {
        Ref<GUIElement> row = QuestObjectiveElement::create(quests, *_assetWrapper, objective);
        row->setState("popup");                            // larger than in the journal
        column->addChild(row);
    }
    showSteps(*quest);
    setText("later_button_text", LocalizationManager::transToUpperCase("GUI3561"));
    setText("go_button_text", LocalizationManager::transToUpperCase("GUI3562"));
    addButton(Button::create(getElement("later_button"), bind(this, &QuestPopup::hideDialog), _core));
    addButton(Button::create(getElement("go_button"), bind(this, &QuestPopup::goToQuestLocation), _core));
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

void QuestPopup::showSpeaker(const std::string& speaker) {
    GUIElement* picture = getElement("quest_giver_asset");
    if (auto* skin = speaker.empty() ? nullptr : dynamic_cast<AssetSkin*>(picture->getSkin()))
        skin->attachAsset(_assetWrapper->createAsset(speaker, false, "graphics/quests/"), 300);
    else picture->setSkin(GUISkinManager::getSkin("letter_icon"));
}

/// A dot for each step: behind him, here, ahead.
void QuestPopup::showSteps(const QuestDef& quest) {
    GUIElement* row = getElement("quest_steps");
    if (quest.getSteps().size() < 2) return;
    for (const auto& [order, id] : quest.getSteps()) {
        Ref<GUIElement> dot = make<GUIElement>(GUISkinManager::getSkin(order < quest.getStepOrder() ? "icon_check_green"
                                                                       : order == quest.getStepOrder() ? "dot_on"
                                                                                                       : "dot_off"));
        dot->setPreferredWidth(44);
        dot->setPreferredHeight(44);
        dot->setExpand(false);
        row->addChild(dot);
    }
}

void QuestPopup::goToQuestLocation() {
    Ref<QuestManager> quests = _core->getQuestManager();
    Ref<QuestDef> quest = quests->getActiveQuest(getQuestId());
    bool isMine = _core->getActiveScreen() == ScreenType::MINE;
    if (VideoRewardsManager* videos = VideoRewardsManager::of(_core))
        videos->showInterstitials("quest_popup", isMine ? _core->getDataManager()->getLastMine() : 0);
    hideDialog();
    if (quest) quests->goToQuestLocation(quest);
}
