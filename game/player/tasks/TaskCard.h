#pragma once
#include "base/Callback.h"
#include "engine/geom/GPoint.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/TaskDef.h"
#include <vector>

class Button;
class Core;
class GUIElement;
class ScreenAssetWrapper;

/// A task on a screen: what is to be done, how far it is, and its tokens, which fly to their counter when it is handed in.
/// Each kind of task adds what else it brings, and what can be done with it.
class TaskCard : public Object {
public:
    /// As many cards as there are tasks; `makeCard` makes a new one.
    template<class Card, class Make>
    static void showAll(std::vector<Ref<Card>>& cards, const std::vector<TaskDef>& tasks, const Make& makeCard) {
        for (; cards.size() > tasks.size(); cards.pop_back()) cards.back()->dispose();
        while (cards.size() < tasks.size()) cards.push_back(makeCard());
        for (size_t i = 0; i < tasks.size(); ++i) cards[i]->setData(tasks[i]);
    }

protected:
    TaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder, GUIElement* tokenTarget,
             const std::string& prototype);
    void onDispose() override;
    void addButton(const char* name, const Callback<>& click);
    void showProgress(const std::string& nameLoc); // of `_task`
    /// Of the button that hands it in: to be asked before the card shows another task.
    GPoint getClaimPlace() const;
    void flyTokens(const GPoint& from, const ItemDef& tokens, const std::string& picture, const std::string& folder);
    GUIElement* part(const char* name) const;

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    Ref<GUIElement> _element;
    TaskDef _task;

private:
    WeakRef<GUIElement> _tokenTarget;
    std::vector<Ref<Button>> _buttons;
};
