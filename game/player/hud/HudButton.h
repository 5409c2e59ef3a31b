#pragma once
#include "client/AbstractGameObject.h"
#include <string>
#include <vector>

class Button;
class Core;
class GUIElement;

/// A button at the side of the screen that leads into a feature. Each feature describes its own, in its own source:
///
///     static const HudButton::Register tasks({.name = "dailyTaskButton", .icon = "ico_calendar",
///                                             .isShown = [](Core& core) { return core.getActiveScreen() == ScreenType::CAMP_UPPER; },
///                                             .open = [](Core& core) { core.showScreen(ScreenType::DAILY_TASKS, {}); }});
struct HudButton {
    std::string name; // of its element, and its place in `SideHUD`
    std::string icon; // a skin
    bool (*isShown)(Core&) = nullptr; // asked twice a second
    void (*open)(Core&) = nullptr;
    std::string (*getText)(Core&) = nullptr; // below the icon, as a rule the time that is left
    int (*getBadge)(Core&) = nullptr; // what waits there; 0: no badge
    std::string (*getIcon)(Core&) = nullptr; // instead of `icon`, where a table chooses it

    struct Register {
        explicit Register(const HudButton& button) { all().push_back(button); }
    };
    static std::vector<HudButton>& all();
};

/// A column of such buttons: those that are shown, from the top, four below each other.
class SideHUD : public AbstractGameObject {
public:
    static constexpr int ROWS = 4, SIDE_HUD_BUTTON_ANCHOR_X_OFFSET = 156, SIDE_HUD_BUTTON_ANCHOR_Y_OFFSET = 170;
    // the order in each; a button that stands nowhere comes last on the right
    static const std::vector<std::string> LEFT, RIGHT;

    SideHUD(Core* core, GUIElement* holder, bool isRight);
    void refresh(); // visibility, texts and badges

protected:
    void dispose_protected() override;

private:
    struct Entry {
        const HudButton* button;
        Ref<GUIElement> element;
        Ref<Button> tap;
        std::string icon; // that it shows
    };
    WeakRef<Core> _core;
    std::vector<Entry> _entries;
    bool _isRight;
};
