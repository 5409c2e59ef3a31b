#include "game/story/quests/BottomMenuQuestProgressNotif.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestObjectiveElement.h"

static constexpr double PICTURE = 90, WIDTH = 270, WIDTH_COMPLETED = 290;

BottomMenuQuestProgressNotif::BottomMenuQuestProgressNotif(GUIElement* element, double rollUp, QuestManager* quests,
                                                           ScreenAssetWrapper* wrapper)
    : BottomMenuNotif(element, rollUp), _quests(quests), _wrapper(wrapper) {}

void BottomMenuQuestProgressNotif::render_protected() {
    if (!_quests || !_wrapper) return;
    QuestObjectiveElement::showPicture(*_quests, *_wrapper, objectiveInstance,
                                       _element->getChildByName("notif_quest_progress_icon", true), PICTURE);
    _wrapper->loadAssets();
    bool completed = objectiveInstance.progress >= objectiveInstance.amount;
    GUIElement* text = _element->getChildByName("notif_quest_progress_txt", true);
    text->setVisible(!completed);
    _element->getChildByName("notif_quest_progress_completed", true)->setVisible(completed);
    if (!completed)
        GameHelper::setTextModel(text, GameHelper::formatNumber(objectiveInstance.progress) + "/" +
                                           GameHelper::formatNumber(objectiveInstance.amount));
    _element->setPreferredWidth(completed ? WIDTH_COMPLETED : WIDTH);
}
