#pragma once
#include "game/story/quests/QuestDef.h"

class GUIElement;
class QuestManager;
class ScreenAssetWrapper;

/// The row of one objective: its picture, what is to do, and how far it is. The journal and the quest's popup show it.
class QuestObjectiveElement {
public:
    /// The caller adds the element to a column, and has the wrapper load its pictures.
    static Ref<GUIElement> create(QuestManager& quests, ScreenAssetWrapper& wrapper,
                                  const ObjectiveInstance& objective);
    /// Three of them fit where two do.
    static void flatten(GUIElement& row);
    /// Nobody knows yet what it will be.
    static Ref<GUIElement> createUnknown(ScreenAssetWrapper& wrapper, const std::string& text);
    /// Puts an objective's picture into an element with the skin "asset".
    static void showPicture(QuestManager& quests, ScreenAssetWrapper& wrapper, const ObjectiveInstance& objective,
                            GUIElement* element, double size);
};
