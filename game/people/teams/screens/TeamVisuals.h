#pragma once
#include "base/Callback.h"
#include <string>

class BaseAssetsWrapper;
class Core;
class GUIElement;
class TeamDef;
class TeamPlayerDef;
class TeamsManager;

/// What all team screens show alike: logos, the rows of teams and members, and why a team can't be joined.
class TeamVisuals {
public:
    static constexpr int LOGO_SIZE = 140;

    static TeamsManager* getManager(const Core* core); // null: there is none, or not any more
    // fits the text to its place
    static void setLabel(const GUIElement* holder, const char* element, const std::string& text);
    // "": it keeps what it shows
    static void showPicture(BaseAssetsWrapper* pictures, GUIElement* element, const std::string& mobileAsset, int size);
    static void showLogo(const Core& core, BaseAssetsWrapper* pictures, GUIElement* element, int logoId,
                         int size = LOGO_SIZE);

    /// The player's own row stands out.
    static void fillMember(const Core& core, BaseAssetsWrapper* pictures, GUIElement* row, const TeamPlayerDef& player);
    static void fillTeam(const Core& core, BaseAssetsWrapper* pictures, GUIElement* row, const TeamDef& team);
    static void fillScoreInfo(const GUIElement* holder); // where points come from
    static std::string getTypeText(bool isOpen);
    static void onTap(Core& core, GUIElement* row, const Callback<>& action); // beside its buttons; not after a drag

    /// May he join now? Shows what keeps him from it, as states of the row and in its labels, whose names begin alike.
    static void showJoinState(const Core& core, GUIElement* row, const TeamDef& team, const std::string& labels);
    struct Joining {
        bool appliesInPause = false; // to a closed team, though he has just left another one: its leader sees that
    };
    /// Joins an open team, applies to a closed one, or tells how long he has to wait. True: it was sent.
    static bool join(Core& core, TeamDef& team, const Joining& how);
};
