#pragma once
#include "client/AbstractGameObject.h"
#include "game/screens/OpenPanel.h"
#include <string>
#include <vector>

class BaseAssetsWrapper;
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
    std::string icon; // a skin, or a picture of the delivery network with its folder ("graphics/map/story_1")
    std::string clip = ""; // a figure that moves in its place, below "mobile/graphics/"
    bool (*isShown)(Core&) = nullptr; // asked twice a second
    void (*open)(Core&) = nullptr;
    std::string (*getText)(Core&) = nullptr; // below the icon, as a rule the time that is left
    int (*getBadge)(Core&) = nullptr; // what waits there; 0: no badge
    std::string (*getIcon)(Core&) = nullptr; // instead of `icon`, where a table chooses it
    std::string (*getClip)(Core&) = nullptr; // instead of `clip`; "": it stands still, as its icon
    std::string (*getNews)(Core&) = nullptr; // said beside it for a while, until the player has looked

    /// Where there may be several of a kind, each with a picture and a time of its own.
    struct Entry {
        int id = 0;
        std::string icon, text;
    };
    std::vector<Entry> (*getEntries)(Core&) = nullptr;
    void (*openEntry)(Core&, int id) = nullptr;
    bool isFolded = false; // one button tells their number, until a tap unfolds them over all others

    static bool isInCamp(Core& core); // the upper or the lower one

    struct Register {
        explicit Register(const HudButton& button) { all().push_back(button); }
    };
    static std::vector<HudButton>& all();
};

/// A column of such buttons: those that are shown, four below each other, on phones three: a fourth would cover the hero
/// and the houses. On the right the uppermost place is for stories, and the fourth of the first column stays free: the
/// wheel of lucky cards stands there.
class SideHUD : public AbstractGameObject, public OpenPanel {
public:
    static constexpr int ROWS = 4, ROWS_ON_PHONES = 3, SIDE_HUD_BUTTON_ANCHOR_X_OFFSET = 156,
                         SIDE_HUD_BUTTON_ANCHOR_Y_OFFSET = 156;
    // the order in each; a button that stands nowhere comes last on the right. The lower camp has its offers too.
    static const std::vector<std::string> LEFT, RIGHT, LOWER_CAMP;
    enum class Side { LEFT, RIGHT, LOWER_CAMP };

    SideHUD(Core* core, GUIElement* holder, Side side);
    void refresh(); // visibility, texts and badges
    bool closePanel() override; // folds them again

protected:
    void dispose_protected() override;

private:
    struct Face {
        const HudButton* button;
        size_t index; // of its entries
        Ref<GUIElement> element;
        Ref<Button> tap;
        std::string picture; // its icon or clip
        bool isShown = false;
        int newsSeen = 0; // refreshes in which he could read them
    };
    Face& getFace(const HudButton& button, size_t index);
    void show(Face& face, const std::string& icon, const std::string& text, int badge);
    void showIcon(Face& face, const std::string& icon);
    void playClip(Face& face, const std::string& path);
    void place(GUIElement& element, int cell) const;
    void tapped(const HudButton* button, size_t index);

    WeakRef<Core> _core;
    WeakRef<GUIElement> _holder;
    std::vector<const HudButton*> _buttons; // from the top
    std::vector<Face> _faces;
    Ref<BaseAssetsWrapper> _assets;
    const HudButton* _unfolded = nullptr;
    int _shown = 0;
    Side _side;
};
