#include "game/people/teams/screens/TeamPlayerLogoSelectionPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<TeamPlayerLogoSelectionPopup, AbstractPopup> registered("TeamPlayerLogoSelectionPopup");

static constexpr int PICTURE_SIZE = 195, GAP = 25;

void TeamPlayerLogoSelectionPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "TeamLogoSelectionPopup";
    setAutoZoom();
}

void TeamPlayerLogoSelectionPopup::show_protected() {
    addButton(Button::create(getElement("team_logo_select_btn"),
                             bind(this, &TeamPlayerLogoSelectionPopup::onTeamLogoSelectBtn_handler), _core));
    addButton(Button::create(getElement("btn_close"), bind(this, &TeamPlayerLogoSelectionPopup::close), _core));
    _list = make<TeamList>(getElement("team_logo_select_scrollable_part_holder"),
                           getElement("team_logo_select_scrollable_holder"), getPopupCamera(), _assetWrapper);
    const TeamsManager* manager = TeamVisuals::getManager(_core);
    for (int id : _data["playerMode"].toBool() ? manager->getListOfPossiblePlayerPictureIDs()
                                               : manager->getListOfPossibleTeamPictureIDs())
        initLogoScrollableElement(id);
    _list->arrangeCards(GAP);
    selectLogoById(_data["selectedId"].toInt(-1));
    AbstractPopup::show_protected();
}

void TeamPlayerLogoSelectionPopup::initLogoScrollableElement(int id) {
    Ref<GUIElement> logo = _assetWrapper->createGUIElement("assets/team/team_logo_scrollable_item_prototype.xml");
    logo->setName("team_logo_" + std::to_string(id));
    TeamVisuals::showLogo(*_core, _assetWrapper, logo->getChildByName("team_logo", true), id, PICTURE_SIZE);
    logo->onMouseClick().add(bind(this, [this, id](const GMouseInput&) { selectLogoById(id); }));
    _list->getElement()->addChild(logo);
    _logos.emplace_back(id, logo);
}

void TeamPlayerLogoSelectionPopup::selectLogoById(int id) {
    _selectedLogoId = id;
    for (const auto& [other, logo] : _logos) logo->setState(other == id ? "selected" : "default");
}

void TeamPlayerLogoSelectionPopup::onTeamLogoSelectBtn_handler() {
    Dynamic callback = _data["callback"];
    hideDialog();
    callback(_selectedLogoId);
}

void TeamPlayerLogoSelectionPopup::hide() {
    if (_list) _list->dispose();
    _logos.clear();
    AbstractPopup::hide();
}
