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
#include "game/media/spines/SpineExtended.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/world/hero/OnStartSkinSelectionManager.h"

static const Register<NewMurroSkinPopup, AbstractPopup> newSkin("NewMurroSkinPopup");
static const Register<OnStartSkinSelectionPopup, AbstractPopup> selection("OnStartSkinSelectionPopup");
static const Register<OnStartSkinSelectionConfirmPopup, AbstractPopup> confirmation("OnStartSkinSelectionConfirmPopup");

static constexpr double CARD_SCALE = 4.3, LARGE_SCALE = 5;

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
    _name = "NewMurroSkinPopup";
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
    addButton(Button::create(getElement("btn_no"), bind(this, [this] { hideDialog(); }), _core));
    AbstractPopup::show_protected();
}

void NewMurroSkinPopup::onConfirmButton_handler() {
    Ref<MurroSkinManager> skins = _core->getGameManagers()->getMurroSkinManager();
    int skin = _skinId;
    hideDialog();
    skins->changeActiveSkin(skin);
}

void NewMurroSkinPopup::backMouseUp_handler(const GMouseInput& input) {
    auto* element = dynamic_cast<GUIElement*>(input.target.get());
    if (element && element->getName() == "black_screen") hideDialog();
}

// The choice at the start

void OnStartSkinSelectionPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "OnSkinSelectionPopup";
    alwaysOnTop = true;
}

void OnStartSkinSelectionPopup::show_protected() {
    using Choice = OnStartSkinSelectionManager;
    const auto& skins = Choice::FEMALE_CHAR_ALLOWED ? Choice::FEMALE_CHARACTER_SET : Choice::ORIGINAL_CHARACTER_SET;
    setText("body_lbl", LocalizationManager::trans("GUI3553"));
    for (int skin : skins) addCard(*getElement("skins"), skin);
    addButton(Button::create(getElement("confirm_btn"), bind(this, &OnStartSkinSelectionPopup::onConfirmButton_handler),
                             _core));
    selectSkin(skins[std::size(skins) / 2]);
    AbstractPopup::show_protected();
}

void OnStartSkinSelectionPopup::addCard(GUIElement& holder, int skinId) {
    Ref<GUIElement> card = make<GUIElement>(GUISkinManager::getSkin("panel_card")), picture = make<GUIElement>();
    card->setName("free_skin_" + std::to_string(skinId));
    card->setPreferredWidth(330);
    card->setPreferredHeight(560);
    picture->setAnchorRight(1);
    picture->setAnchorBottom(1);
    picture->setTop(290);                                  // he stands in the middle of his element
    picture->setMouseEnabled(false);
    card->addChild(picture);
    holder.addChild(card);
    _heroes.push_back(showHero(picture, skinId, CARD_SCALE, _core));
    card->onMouseUp().add(bind(this, [this, skinId](const GMouseInput&) { selectSkin(skinId); }));
}

void OnStartSkinSelectionPopup::selectSkin(int skinId) {
    _currentlySelectedSkin = skinId;
    GUIElement* skins = getElement("skins");
    for (int i = 0; i < skins->getChildCount(); ++i) {
        GUIElement* card = skins->getChildAt(i);
        bool selected = card->getName() == "free_skin_" + std::to_string(skinId);
        card->setSkin(GUISkinManager::getSkin(selected ? "panel_card_active" : "panel_card"));
    }
    setText("name_lbl",
            LocalizationManager::trans(_core->getLoadersManager()->getMurroSkinsLoader()->getNameLoc(skinId)));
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
    _hero = showHero(getElement("popup_skin"), _data["skin"].toInt(), LARGE_SCALE, _core);
    addButton(Button::create(getElement("popup_yes_btn"),
                             bind(this, &OnStartSkinSelectionConfirmPopup::confirmSelection), _core));
    addButton(Button::create(getElement("popup_no_btn"), bind(this, [this] { hideDialog(); }), _core));
    AbstractPopup::show_protected();
}

void OnStartSkinSelectionConfirmPopup::confirmSelection() {
    _core->getOnStartSkinSelectManagerInstance()->select(_data["skin"].toInt());
}
