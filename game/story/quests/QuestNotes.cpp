#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "engine/tween/RunningTween.h"
#include "game/Core.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/hud/BottomMenu.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/events/StoryStart1Popup.h"
#include "game/story/quests/BottomMenuQuestButtonNotification.h"
#include "game/story/quests/BottomMenuQuestProgressNotif.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestScreen.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/world/hero/Npc.h"
#include <algorithm>

namespace {

/// What quests have to say at the lower edge: how far an objective is, and that one has gone on somewhere else.
class QuestNotes : public Object {
public:
    QuestNotes(BottomMenu& menu, Core* core) : _core(core) {
        GUIElement* bar = menu.getElement();
        _progress = make<BottomMenuQuestProgressNotif>(bar->getChildByName("questProgressNote", true),
                                                       BottomMenu::NOTES_ROLL_UP, core->getQuestManager(),
                                                       menu.getAssetWrapper());
        _button = make<BottomMenuQuestButtonNotification>(bar->getChildByName(BottomMenu::QUEST, true), core);
        QuestManager& quests = *core->getQuestManager();
        quests.onObjectiveProgress.add(bind(this, &QuestNotes::showProgress));
        quests.onQuestFinished.add(bind(&menu, &BottomMenu::refreshButtons));
        quests.onQuestAccepted.add(bind(&menu, &BottomMenu::refreshButtons));
        // It came with an event as a present: the camp tells of that.
        quests.onQuestAccepted.add(bind(this, [&menu, core] {
            if (core->getActiveScreen() != ScreenType::CAMP_UPPER &&
                StoryStart1Popup::isOwed(core->getTutorialManager()->getTutorialEventStory()))
                menu.animateButton(BottomMenu::CAMP, true);
        }));
        quests.onNotificationShow.add(bind(this, [core](QuestDef* quest) {
            if (auto* journal = dynamic_cast<QuestScreen*>(core->getScreenManager()->getScreen(ScreenType::QUEST)))
                journal->markNews(*quest);
        }));
        ScreenManager& screens = *core->getScreenManager();
        screens.onScreenChanged.add(bind(this, [this] { _button->refreshAfterScreenChange(); }));
        menu.addWay(BottomMenu::QUEST, {.go = openLastTab});
        screens.onShowScreen.add(bind(this, [this](const std::string& id) {
            if (id == ScreenType::QUEST) _button->removeAllQuestLocationsFromNotify();
        }));
    }

protected:
    void onDispose() override {
        _waiting.stop();
        _progress->dispose();
        _button->dispose();
        Object::onDispose();
    }

private:
    static bool openLastTab(Core* core) {
        core->showScreen(ScreenType::QUEST, Dynamic::object({{"force_open_tab", QuestManager::LAST_QUEST_SCREEN_TAB}}));
        return true;
    }

    void showProgress(const ObjectiveInstance& objective) {
        if (objective.progress < 1) return;
        _progress->objectiveInstance = objective;
        _waiting.stop();
        // In the camp it would lie over the words of whom one talks to.
        double words = _core->getActiveScreen() == ScreenType::CAMP_UPPER ? Npc::getLastWords() : 0;
        if (words > 0) _waiting = GTween::delay(words, bind(_progress.get(), &BottomMenuNotif::render));
        else _progress->render();
    }

    Core* _core;
    Ref<BottomMenuQuestProgressNotif> _progress;
    RunningTween _waiting;
    Ref<BottomMenuQuestButtonNotification> _button;
};

/// He has one that he can read of.
bool hasQuests(Core* core) {
    QuestManager& quests = *core->getQuestManager();
    return core->isTutorialFinished() || std::ranges::any_of(quests.getActiveQuests(), [&](const Ref<QuestDef>& quest) {
               return !quests.isTechQuest(quest->getDefId());
           });
}

const BottomMenu::Guest notes([](BottomMenu& menu, Core* core) {
    menu.addWay(BottomMenu::QUEST, {.isOpen = hasQuests});
    return Ref<Object>(make<QuestNotes>(menu, core));
});

} // namespace
