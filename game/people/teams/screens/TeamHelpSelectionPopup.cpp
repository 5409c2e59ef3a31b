#include "game/people/teams/screens/TeamHelpSelectionPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/utils/ButtonBase.h"
#include <algorithm>

static const Register<TeamHelpSelectionPopup, AbstractPopup> registered("TeamHelpSelectionPopup");

static constexpr double SHOW_DELAY = 0.3, TICK = 1; // seconds
static constexpr int PICTURE_SIZE = 155, GAP = 25;

void TeamHelpSelectionPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void TeamHelpSelectionPopup::show_protected() {
    addButton(Button::create(getElement("team_help_select_btn"),
                             bind(this, &TeamHelpSelectionPopup::onTeamHelpSelectBtn_handler), _core));
    addButton(Button::create(getElement("btn_close"), bind(this, &TeamHelpSelectionPopup::close), _core));
    TeamVisuals::setLabel(_prototypeInstance, "team_help_select_hint", LocalizationManager::trans("GUI3347"));
    _list = make<TeamList>(getElement("team_help_select_scrollable_part_holder"),
                           getElement("team_help_select_scrollable_holder"), getPopupCamera(), _assetWrapper);
    initRequestScrollablePart();
    invalidateItems();
    addTween(GTween::delay(SHOW_DELAY, bind(this, [this] { AbstractPopup::show_protected(); })));
}

// Cards

void TeamHelpSelectionPopup::initRequestScrollablePart() {
    for (const Card& card : std::exchange(_cards, {})) card.element->dispose();
    for (const Request& request :
         TeamVisuals::getManager(_core)->getRequestItems(_core->getDataManager()->getLastRegion())->requestAmountItems)
        initRequestScrollableElementVisual(request);
    _list->arrangeCards(GAP);
}

void TeamHelpSelectionPopup::initRequestScrollableElementVisual(const Request& request) {
    Ref<GUIElement> card = _assetWrapper->createGUIElement("assets/team/team_help_scrollable_item_prototype.xml");
    const TeamsManager& manager = *TeamVisuals::getManager(_core);
    TeamVisuals::setLabel(card, "team_help_amount", std::to_string(request->amount));
    TeamVisuals::showPicture(_assetWrapper, card->getChildByName("team_help_asset", true),
                             manager.getHelpRequestMobileAssetById(request->id), PICTURE_SIZE);
    if (int badge = manager.getHelpRequestRegionBadgeIdById(request->id); badge > 0) {
        GUIElement* holder = card->getChildByName("region_badge_holder", true);
        holder->setState("region" + std::to_string(badge));
        holder->setVisible(true);
    }
    card->onMouseClick().add(bind(this, [this, request](const GMouseInput&) { onTeamHelp_handler(request); }));
    _list->getElement()->addChild(card);
    _cards.push_back({request, card});
}

bool TeamHelpSelectionPopup::canAsk(const Request& request) const {
    return TeamVisuals::getManager(_core)->getTeamDataHandler()->canRequestHelpById(request->id);
}

void TeamHelpSelectionPopup::invalidateItems() {
    bool hasEnded = std::any_of(_cards.begin(), _cards.end(), [](const Card& card) {
        return card.request->isTimedRequest() && card.request->timedRequestEndTime < ServerTime::now();
    });
    const TeamRequestAmountDef& offered =
        *TeamVisuals::getManager(_core)->getRequestItems(_core->getDataManager()->getLastRegion());
    if (hasEnded || offered.requestAmountItems.size() != _cards.size()) {
        _selected = nullptr;
        initRequestScrollablePart();
    }
    for (const Card& card : _cards) invalidateCard(card);
    getElement("team_help_select_btn")->setState(_selected && canAsk(_selected) ? "help_selected" : "default");
    setEndTimeLabel();
    addTween(GTween::delay(TICK, bind(this, &TeamHelpSelectionPopup::invalidateItems)));
}

void TeamHelpSelectionPopup::invalidateCard(const Card& card) {
    card.element->setState("default");
    if (card.request->isTimedRequest()) card.element->setState("team_help_is_timed");
    if (!canAsk(card.request)) {
        card.element->setState("is_on_cooldown");
        int seconds = TeamVisuals::getManager(_core)->getTeamDataHandler()->getRequestHelpTimeById(card.request->id);
        TeamVisuals::setLabel(card.element, "team_help_cooldown", LocalizationManager::formatTime(seconds));
    }
    if (card.request == _selected) card.element->setState("selected");
}

/// When the chosen thing, or the only one of its kind, is no longer offered.
void TeamHelpSelectionPopup::setEndTimeLabel() {
    int end = -1;
    bool isSame = true;
    for (const Card& card : _cards) {
        if (!card.request->isTimedRequest()) continue;
        isSame &= end < 0 || end == card.request->timedRequestEndTime;
        end = card.request->timedRequestEndTime;
    }
    const char* state = end < 0 ? "default" : "is_time_limited";
    getElement("team_help_time_limited_info_element")->setState(state);
    getElement("team_help_select_hint")->setState(state);
    if (!isSame) end = _selected ? _selected->timedRequestEndTime : -1;
    TeamVisuals::setLabel(_prototypeInstance, "team_help_time_limited_info_element_label",
                          LocalizationManager::trans("GUI3492"));
    TeamVisuals::setLabel(_prototypeInstance, "team_help_time_limited_info_element_time",
                          end < 0 ? "" : LocalizationManager::formatTime(end - ServerTime::now()));
}

// Choosing

void TeamHelpSelectionPopup::onTeamHelp_handler(const Request& request) {
    if (!canAsk(request) && !request->isTimedRequest()) return;
    _selected = request;
    for (const Card& card : _cards) invalidateCard(card);
    getElement("team_help_select_btn")->setState(canAsk(request) ? "help_selected" : "default");
    setEndTimeLabel();
}

void TeamHelpSelectionPopup::onTeamHelpSelectBtn_handler() {
    if (!_selected || !canAsk(_selected)) return;
    Dynamic callback = _data["callback"];
    int id = _selected->id;
    hideDialog();
    callback(id);
}

void TeamHelpSelectionPopup::hide() {
    if (_list) _list->dispose();
    AbstractPopup::hide();
}
