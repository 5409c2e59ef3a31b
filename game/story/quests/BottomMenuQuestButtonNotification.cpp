#include "game/story/quests/BottomMenuQuestButtonNotification.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "game/Core.h"
#include "game/backend/LocationReplacesManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/records/ScreenType.h"
#include "game/screens/ScreenManager.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/mine/MineScreen.h"
#include "gui/effects/GUIJumpBounceAnimator.h"
#include <algorithm>

/// Only mines are told apart.
static std::string place(const std::string& type, int mine = -1) {
    return type + "||" + formatNumber(type == "floor" ? mine : -1);
}

BottomMenuQuestButtonNotification::BottomMenuQuestButtonNotification(GUIElement* element, Core* core)
    : _core(core), _element(element) {
    QuestManager* quests = core->getQuestManager();
    quests->onNotificationShow.add(bind(this, &BottomMenuQuestButtonNotification::questStartStepNotify_handler));
    quests->onQuestFinished.add(bind(this, &BottomMenuQuestButtonNotification::onQuestFinished_handler));
}

void BottomMenuQuestButtonNotification::questStartStepNotify_handler(QuestDef* quest) {
    const ObjectiveInstance* objective = quest->getFirstIncompletedObjective();
    if (!objective) return;
    QuestsStepsObjectivesLoaderCSV& objectives = _core->getQuestManager()->getTable().objectives();
    std::string type = objectives.getLocationType(objective->def_id),
                key =
                    place(type, _core->getReplacesManager()->getReplaceID(objectives.getLocationId(objective->def_id)));
    if (type.empty() || key == getCurrentScreenLocationNotify() ||
        std::ranges::find(_notifiyLocations, key) != _notifiyLocations.end())
        return;
    _notifiyLocations.push_back(key);
    refreshQuestButtonAnimations();
}

std::string BottomMenuQuestButtonNotification::getCurrentScreenLocationNotify() const {
    std::string screen = _core->getActiveScreen();
    if (screen == ScreenType::CAMP_UPPER) return place("camp");
    if (screen == ScreenType::CITY) return place("city");
    if (screen == ScreenType::MAP) return place("map");
    auto* mine = screen == ScreenType::MINE
                     ? dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent())
                     : nullptr;
    return mine ? place("floor", mine->getMineId()) : "";
}

void BottomMenuQuestButtonNotification::refreshAfterScreenChange() {
    if (std::erase(_notifiyLocations, getCurrentScreenLocationNotify())) refreshQuestButtonAnimations();
}

void BottomMenuQuestButtonNotification::removeAllQuestLocationsFromNotify() {
    _notifiyLocations.clear();
    refreshQuestButtonAnimations();
}

void BottomMenuQuestButtonNotification::refreshQuestButtonAnimations() {
    bool jumps = !_notifiyLocations.empty();
    if (GUIElement* note = _element->getChildByName("questNoteHolder", true)) note->setVisible(jumps);
    if (jumps == bool(_questIconAnimator)) return;
    if (!jumps) {
        _questIconAnimator->dispose();
        _questIconAnimator = nullptr;
    } else if (auto* skin = dynamic_cast<GUITextureSkin*>(_element->getChildByName("quest_icon", true)->getSkin())) {
        _questIconAnimator = make<GUIJumpBounceAnimator>(std::vector<GUITextureSkin*>{skin});
        _questIconAnimator->start();
    }
}

void BottomMenuQuestButtonNotification::onDispose() {
    if (_questIconAnimator) _questIconAnimator->dispose();
    Object::onDispose();
}
