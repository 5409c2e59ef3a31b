#include "game/world/hero/SkinPopups.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/spine/GUISpineSkin.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MurroSkinsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/spines/SpineExtended.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/world/hero/OnStartSkinSelectionManager.h"
#include <algorithm>
#include <span>

static const Register<NewMurroSkinPopup, AbstractPopup> newSkin("NewMurroSkinPopup");
static const Register<OnStartSkinSelectionPopup, AbstractPopup> selection("OnStartSkinSelectionPopup");
static const Register<OnStartSkinSelectionConfirmPopup, AbstractPopup> confirmation("OnStartSkinSelectionConfirmPopup");

static constexpr double LARGE_SCALE = 5;

/// The hero in an element, wearing that skin. He moves as long as somebody holds him.
static Ref<CharacterSpineAnimation> showHero(GUIElement* element, int skinId, double scale, Core* core) {
    Ref<CharacterSpineAnimation> hero = make<CharacterSpineAnimation>();
    hero->setAllowedTiredAnimations(false);
    hero->setForcedSkinId(skinId);
    if (element)
        hero->onRefreshed.add(bind(element, [=, figure = WeakRef<CharacterSpineAnimation>(hero)] {
            if (!figure) return;
            Ref<GUISpineSkin> skin = make<GUISpineSkin>("", figure->getSpineExtended()->getSpine()->getSpine());
            skin->scaleX = skin->scaleY = scale;
            element->setSkin(skin);
        }));
    hero->setup(core, nullptr);
    return hero;
}

// One that was won

void NewMurroSkinPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _skinId = dialogData["skin_id"].toInt();
    setAutoZoom();
}

void NewMurroSkinPopup::show_protected() {
    setText("header_txt", LocalizationManager::trans("SKIN_NEW"));
    setText("costume_name_txt",
            LocalizationManager::trans(_core->getLoadersManager()->getMurroSkinsLoader()->getNameLoc(_skinId)));
    setText("text1_txt", LocalizationManager::trans("SKIN_ASK"));
    _hero = showHero(getElement("asset"), _skinId, LARGE_SCALE, _core);
    addButton(Button::create(getElement("btn_yes"), bind(this, &NewMurroSkinPopup::onConfirmButton_handler), _core));
    addButton(Button::create(getElement("btn_no"), bind(this, [this] { close(); }), _core));
    if (int gems = _data["gems"].toInt()) {
        setText("header_txt", LocalizationManager::trans("GUI3192"));
        setText("text1_txt", LocalizationManager::trans("SKIN_OWN", {gems}));
        setText("btn_no_text", LocalizationManager::trans("MOB103"));
        getElement("btn_no")->setAnchorX(0);
        getElement("btn_yes")->setVisible(false);
    }
    AbstractPopup::show_protected();
}

void NewMurroSkinPopup::onConfirmButton_handler() {
    Ref<MurroSkinManager> skins = _core->getGameManagers()->getMurroSkinManager();
    int skin = _skinId;
    hideDialog();
    skins->changeActiveSkin(skin);
}

// The choice at the start

void OnStartSkinSelectionPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "OnSkinSelectionPopup";
    alwaysOnTop = true;
}

static std::span<const int> getSkinSet() {
    using Choice = OnStartSkinSelectionManager;
    return Choice::FEMALE_CHAR_ALLOWED ? Choice::FEMALE_CHARACTER_SET : Choice::ORIGINAL_CHARACTER_SET;
}

static std::string getPicture(int skinId) { return "free_skin_" + std::to_string(skinId); }

void OnStartSkinSelectionPopup::show_protected() {
    setText("body_lbl", LocalizationManager::trans("GUI3553"));
    for (int skin : getSkinSet()) {
        Ref<GUIElement> made = _assetWrapper->createGUIElement("assets/popups/skin_choice_card_prototype.xml");
        made->setName(getPicture(skin));
        made->getChildByName("picture")->setSkin(GUISkinManager::getSkin(getPicture(skin)));
        made->onMouseUp().add(bind(this, [this, skin](const GMouseInput&) { selectSkin(skin); }));
        getElement("skins")->addChild(made);
    }
    addButton(Button::create(getElement("confirm_btn"), bind(this, &OnStartSkinSelectionPopup::onConfirmButton_handler),
                             _core));
    selectSkin(getSkinSet()[getSkinSet().size() / 2]);
    AbstractPopup::show_protected();
}

void OnStartSkinSelectionPopup::selectSkin(int skinId) {
    _currentlySelectedSkin = skinId;
    getElement("skins")->setState("default");
    getElement(getPicture(skinId))->setState("selected");
    moveConfirmButton(skinId);
}

/// It stands below the one whom it means.
void OnStartSkinSelectionPopup::moveConfirmButton(int skinId) {
    constexpr double CARD_AND_GAP = 360;
    std::span<const int> skins = getSkinSet();
    double place = double(std::ranges::find(skins, skinId) - skins.begin());
    getElement("confirm_btn")->setAnchorX((place - double(skins.size() - 1) / 2) * CARD_AND_GAP);
}

void OnStartSkinSelectionPopup::onConfirmButton_handler() {
    manager->showDialog<OnStartSkinSelectionConfirmPopup>(Dynamic::object({{"skin", _currentlySelectedSkin}}),
                                                          {.alwaysOnTop = true, .multiInstance = false});
}

void OnStartSkinSelectionConfirmPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "OnSkinSelectionConfirmPopup";
    alwaysOnTop = true;
}

void OnStartSkinSelectionConfirmPopup::show_protected() {
    setText("popup_header_text", LocalizationManager::transToUpperCase("GUI3555"));
    setText("popup_text", LocalizationManager::trans("GUI3556"));
    setText("popup_yes_btn_lbl", LocalizationManager::trans("GUI0014"));
    setText("popup_no_btn_lbl", LocalizationManager::trans("MOB098"));
    getElement("popup_skin")->setSkin(GUISkinManager::getSkin(getPicture(_data["skin"].toInt())));
    addButton(Button::create(getElement("popup_yes_btn"),
                             bind(this, &OnStartSkinSelectionConfirmPopup::confirmSelection), _core));
    addButton(Button::create(getElement("popup_no_btn"), bind(this, [this] { close(); }), _core));
    AbstractPopup::show_protected();
}

void OnStartSkinSelectionConfirmPopup::confirmSelection() {
    _core->getOnStartSkinSelectManagerInstance()->select(_data["skin"].toInt());
}
