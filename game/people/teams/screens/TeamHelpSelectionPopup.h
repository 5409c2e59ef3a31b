#pragma once
#include "game/backend/records/TeamRequestAmountItemDef.h"
#include "game/screens/AbstractPopup.h"

class TeamList;

/// Lets a member choose what to ask his team for. Each thing rests for a while after it was asked for, and some are
/// offered for a limited time only. Its data: "callback", which gets the id of the request.
class TeamHelpSelectionPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/team_help_selection_popup_prototype.xml"; }
    void show_protected() override;

private:
    using Request = Ref<TeamRequestAmountItemDef>;
    struct Card {
        Request request;
        Ref<GUIElement> element;
    };
    bool canAsk(const Request& request) const;
    void initRequestScrollablePart(); // all cards anew
    void initRequestScrollableElementVisual(const Request& request);
    void invalidateItems(); // every second: what rests, and what has ended
    void invalidateCard(const Card& card);
    void setEndTimeLabel();
    void onTeamHelp_handler(const Request& request);
    void onTeamHelpSelectBtn_handler();

    Request _selected;
    std::vector<Card> _cards;
    Ref<TeamList> _list;
};
