#pragma once
#include "game/screens/OpenPanel.h"
#include "game/story/events/EventTab.h"
#include <string>
#include <vector>

class GUITooltip;

/// What an event is about: its story, how far the player is, and what can be found only there.
class InfoTab : public EventTab, public OpenPanel {
public:
    InfoTab(EventScreen* screen, GUIElement* element);
    void hideTab() override;
    void update(double delta) override;
    void refresh() override;
    void fitScreen() override;
    void hideInfoTabTooltips(const GMouseInput& input);
    bool closePanel() override;

protected:
    void onDispose() override;

private:
    void createCompletionBadge(const char* icon, const char* name, int finished, int total);
    void createLocations(const char* name, int amount);
    void setupStoryMaterials();
    void createEventMaterial(int id, int amount);
    void hideInfoTooltips(GUITooltip* except = nullptr);
    std::vector<Ref<GUITooltip>> _tooltips;
};
