#pragma once
#include "engine/components/GComponent.h"
#include "engine/tween/RunningTween.h"
#include <string>

class GSprite;
class GText;

/// The bubble that shows where a quest goes on: over somebody's head, or at an edge of the city, with an arrow.
class QuestMark : public GComponent {
public:
    static constexpr int CONFIG_NPC = 0, CONFIG_CITY_L = 1, CONFIG_CITY_R = 2;
    static constexpr int BUBBLE_BLUE = 0, BUBBLE_GREEN = 1, BUBBLE_GOLD = 2, BUBBLE_RED = 3; // side, -, main, event
    static constexpr int TYPE_NONE = 0, TYPE_ACCEPT = 1, TYPE_OBJECTIVE = 2, TYPE_MATERIAL_SELLER = 3,
                         TYPE_OFFERWALL_DOUBLE_PROMOTION = 4, TYPE_OFFERWALL = 5;

    void playConfig(int config, int type, int bubbleColor = 0, const std::string& text = "");
    void hide();
    int questMarkType = TYPE_NONE, questMarkConfig = 0, bubble_color = 0;
    int nearest_npc_id = 0; // of the city's screen

protected:
    void onDispose() override;

private:
    void build();
    void animate();
    void pulseArrow(double wait);
    void stopAnimation();
    WeakRef<GSprite> _background, _foreground, _arrow, _arrowCopy;
    WeakRef<GText> _text;
    RunningTween _scaling, _turning, _bobbing, _pointing;
    double _y = 0; // where its owner has put it
};
