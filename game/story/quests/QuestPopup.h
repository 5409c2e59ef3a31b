#pragma once
#include "engine/text/GTextFormat.h"
#include "game/screens/AbstractPopup.h"

class Button;

/// Presents a quest that has begun or gone on: who speaks, what he says, and what there is to do. Its data: "questId".
class QuestPopup : public AbstractPopup {
public:
    /// From now on it comes by itself when a quest begins or goes on. It waits for its turn: the reward for the one before
    /// may still be on the screen.
    static void listen(Core& core);
    static void hideAll(Core& core, int questId); // also those that wait
    void setup(Core* core, const Dynamic& dialogData) override;
    int getQuestId() const { return _data["questId"].toInt(); }

protected:
    std::string getViewResourceId() const override; // an older look goes with the older journal
    void show_protected() override;
    void update_protected(double deltaMs) override;
    void onClose() override; // first it hurries who speaks

private:
    bool mustGo() const; // the tutorial leads him there
    void showDescription();
    void showSpeaker(const std::string& speaker);
    void goToQuestLocation();
    WeakRef<Button> _goButton;
    double _spoken = 0, _sinceCheck = 0; // letters, milliseconds
    Ref<GTextFormat> _colors; // of single words
    int _letters = 0; // of what he says; 0: all is there
    bool _isHurried = false;
};
