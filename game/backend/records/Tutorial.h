#pragma once
#include <optional>
#include <string>
#include <vector>

/// Something that has to be so before a hint shows or ends.
struct TutorialTrigger {
    static constexpr const char *TILE_STATUS = "tile_status", *BP_ACTIVATED = "bp_activated",
                                *DRAGGABLE_ID = "draggable_id", *DRAGGING = "dragging", *SCREEN = "screen",
                                *END_QUEST = "end_quest", *END_STEP = "end_step", *VISION = "vision";
    std::string type, value, pos;
    std::pair<std::string, std::string> getPosition() const; // "3,4" and "3:4" are two parts
    bool isAboutTiles() const { return type != SCREEN && type != END_QUEST && type != END_STEP; } // of one floor
    bool operator==(const TutorialTrigger&) const = default;
};

/// One hint: a glow, a hand, somebody who talks, or a way through several screens.
struct TutorialAction {
    static constexpr const char *TYPE_POPUP = "popup", *TYPE_ARROW = "arrow", *TYPE_ARROW2 = "arrow2",
                                *TYPE_BUY_BUILDING = "buy_building", *TYPE_SHOW_QUEST = "show_quest",
                                *TYPE_REMOVE_GRID = "remove_grid", *TYPE_SHOW_PRODUCTION = "show_production",
                                *TYPE_EAT_USABLE = "eat_usable", *TYPE_BEGIN = "begin",
                                *TYPE_SWITCH_REGEN = "switch_regen", *TYPE_PUSH_PERMISSION = "push_permission",
                                *TYPE_PLAY_VIDEO = "play_video", *TYPE_SHOW_SCREEN = "show_screen",
                                *VISIT_SHOP_NEW = "visit_shop_new";
    int id = 0;
    std::string name, type, image, value, position; // where it points: "tile", "npc" ..
    int entity = 0; // whom, or which
    double x = 0, y = 0, delay = 0; // the cell; seconds
    std::optional<TutorialTrigger> startTrigger, endTrigger;
    void parsePosition(const std::string& text); // "npc:5", "tile:3,4", "drag_ui"
    bool isPointing() const { return type == TYPE_ARROW || type == TYPE_ARROW2; } // by itself, on one screen
    bool operator==(const TutorialAction& other) const { return id == other.id; }
};

/// What is taught while a quest is at one of its steps, on one screen.
struct TutorialStep {
    int id = 0, activeQuest = 0, activeQuestStep = 0; // the step: 0 before the quest begins, -1 all of them
    std::string name, screen; // a word for the screen; "": everywhere
    int mineId = 0, floorId = 0; // 0: any
    std::vector<TutorialAction> actions;
};

/// Where a session begins.
struct TutorialScreenStruct {
    std::string screenId;
    int mineId = 0; // 0: none
};

/// A part of the menus that opens or closes with a quest's step.
struct TutorialUI {
    int active_quest = 0, active_quest_step = 0, finished_quest_step = 0;
    std::string target, action; // "lock" or "unlock"
};
