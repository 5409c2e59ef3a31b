/*
 * Fills one side of the screen with the registered feature buttons that belong there. The
 * constructor picks and sorts them once; each `refresh` then asks them what they have to show and
 * hands out cells from the top. Their faces are made on first need and kept, hidden, for later. A
 * tap opens a feature or one of its entries, or sets `_unfolded`, which leaves that one button's
 * faces alone in the column until it is cleared.
 */
#include "game/player/hud/HudButton.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/spines/SpineManager.h"
#include "game/media/spines/SpineSkin.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static constexpr double ICON = 96;
static constexpr int NEWS_STAY = 20; // half seconds: then they only hide what is behind them

const std::vector<std::string> SideHUD::LEFT = {"teamButton",       "teamChestButton",   "removeInterstitialsButton",
                                                "packButton",       "dailyRewardButton", "offerButton",
                                                "mysteryBoxButton", "tieredOfferButton", "inquiryQuestionButton"};
const std::vector<std::string> SideHUD::RIGHT = {
    "storyButton",     "freeStoryButton",   "eventPassButton", "globalContractButton", "craftingEventBtn",
    "cookingEventBtn", "findThePairButton", "towerButton",     "dailyTaskButton",      "newsButton"};

// These names are in `LEFT` as well; `refresh` lets just one of the two sides show them at a time.
const std::vector<std::string> SideHUD::LOWER_CAMP = {"offerButton", "mysteryBoxButton", "tieredOfferButton"};

bool HudButton::isInCamp(Core& core) {
    return core.getActiveScreen() == ScreenType::CAMP_UPPER || core.getActiveScreen() == ScreenType::CAMP_LOWER;
}

// Never deleted, so it outlasts the other statics. `SideHUD` keeps pointers to its members, so a
// button has to be registered before the first `SideHUD` is made: growth of the vector could move
// them.
std::vector<HudButton>& HudButton::all() {
    static auto* buttons = new std::vector<HudButton>;
    return *buttons;
}

SideHUD::SideHUD(Core* core, GUIElement* holder, Side side)
    : _core(core), _holder(holder), _assets(make<BaseAssetsWrapper>(core, "SideHUD")), _side(side) {
    auto placeIn = [](const std::vector<std::string>& order, const HudButton& button) {
        return std::ranges::find(order, button.name) - order.begin();
    };
    const std::vector<std::string>& order = side == Side::LEFT ? LEFT : side == Side::RIGHT ? RIGHT : LOWER_CAMP;
    for (const HudButton& button : HudButton::all()) {
        bool isNamed = placeIn(order, button) < ptrdiff_t(order.size()),
             isOfLeft = placeIn(LEFT, button) < ptrdiff_t(LEFT.size());
        // A button that neither `LEFT` nor `RIGHT` names goes to the right side. `placeIn` gives
        // all such buttons the same place, after the named ones, and the stable sort keeps them in
        // the order of registration.
        if (isNamed || (side == Side::RIGHT && !isOfLeft)) _buttons.push_back(&button);
    }
    std::ranges::stable_sort(
        _buttons, [&](const HudButton* a, const HudButton* b) { return placeIn(order, *a) < placeIn(order, *b); });
}

SideHUD::Face& SideHUD::getFace(const HudButton& button, size_t index) {
    for (Face& face : _faces)
        if (face.button == &button && face.index == index) return face;
    Ref<GUIElement> element = GPrototypeFactory::create<GUIElement>(
        *_core->getPrototypesCache()->get("assets/hud/top_menu_pack_icon_prototype.xml"));
    // The first face bears the button's plain name and the next ones count from 2: "offerButton",
    // "offerButton2".
    element->setName(index ? button.name + std::to_string(index + 1) : button.name);
    element->setPivotX(_side != Side::LEFT);
    element->setVisible(false);
    _holder->addChild(element);
    Ref<Button> tap = Button::create(element, bind(this, [this, &button, index] { tapped(&button, index); }), _core);
    _faces.push_back({&button, index, element, tap});
    return _faces.back();
}

void SideHUD::refresh() {
    if (!_core) return;
    _shown = 0;
    for (Face& face : _faces) face.isShown = false;
    // If the unfolded button has nothing to show any more, it must be let go, or it would keep all
    // others out of the column.
    if (_unfolded && !_unfolded->isShown(*_core)) _unfolded = nullptr;
    bool isHere = (_core->getActiveScreen() == ScreenType::CAMP_LOWER) == (_side == Side::LOWER_CAMP);
    for (const HudButton* button : _buttons) {
        if (!isHere || !button->isShown(*_core) || (_unfolded && button != _unfolded)) continue;
        if (!button->getEntries) {
            show(getFace(*button, 0), button->getIcon ? button->getIcon(*_core) : button->icon,
                 button->getText ? button->getText(*_core) : "", button->getBadge ? button->getBadge(*_core) : 0);
            // In a mine it would cover who speaks there.
            bool isCamp = _core->getActiveScreen() == ScreenType::CAMP_UPPER;
            std::string news = isCamp && button->getNews ? button->getNews(*_core) : "";
            Face& face = getFace(*button, 0);
            // Counts the refreshes with news while no popup is open. News that changes without
            // being empty in between doesn't start the count again.
            if (news.empty()) face.newsSeen = 0;
            else if (!_core->getPopupManager()->isVisiblePopup()) ++face.newsSeen;
            GUIElement* tooltip = face.element->getChildByName("tooltip");
            tooltip->setVisible(!news.empty() && face.newsSeen <= NEWS_STAY);
            GameHelper::setTextModel(tooltip->getChildByName("tooltipText"), news);
            continue;
        }
        std::vector<HudButton::Entry> entries = button->getEntries(*_core);
        // A single entry isn't worth folding and takes face 0 itself. With three, face 0 is the
        // folder with a badge of 3, and the entries are faces 1 to 3.
        bool isFolded = button->isFolded && entries.size() > 1;
        if (isFolded) show(getFace(*button, 0), button->icon, "", int(entries.size()));
        if (isFolded && button != _unfolded) continue;
        for (size_t i = 0; i < entries.size(); ++i)
            show(getFace(*button, i + isFolded), entries[i].icon, entries[i].text, 0);
    }
    for (const Face& face : _faces) face.element->setVisible(face.isShown);
}

void SideHUD::show(Face& face, const std::string& icon, const std::string& text, int badge) {
    face.isShown = true;
    bool isStories = face.button->isFolded && !face.index;
    int place = isStories ? 0 : _shown++;
    // On the right, cell 0 is kept for the folder even if there is none. The others go to cells 1
    // and 2, and then on from 4, or from 3 on phones.
    if (_side == Side::RIGHT && !isStories) place += place < 2 || ScreenShape::MOBILE_SCREEN ? 1 : 2;
    this->place(*face.element, place);
    std::string clip = face.button->getClip ? face.button->getClip(*_core) : face.button->clip,
                picture = clip.empty() ? icon : clip;
    // Done only when the picture changes; otherwise each refresh would attach the icon or start
    // the clip again.
    if (std::exchange(face.picture, picture) != picture) {
        if (clip.empty()) showIcon(face, icon);
        else playClip(face, clip);
    }
    GUIElement* label = face.element->getChildByName("timerText", true);
    label->getParent()->setVisible(!text.empty());
    label->setModel(text);
    GUIElement* count = face.element->getChildByName("badgeText", true);
    count->getParent()->setVisible(badge > 0);
    count->setModel(badge);
}

// Cells run down a column and then on to the next one towards the middle: with 5 rows, cell 7 is
// in column 1, row 2.
void SideHUD::place(GUIElement& element, int cell) const {
    int rows = ScreenShape::MOBILE_SCREEN ? ROWS_ON_PHONES : ROWS;
    element.setAnchorX((_side == Side::LEFT ? 1 : -1) * SIDE_HUD_BUTTON_ANCHOR_X_OFFSET * (cell / rows));
    element.setAnchorY(SIDE_HUD_BUTTON_ANCHOR_Y_OFFSET * (cell % rows));
}

void SideHUD::showIcon(Face& face, const std::string& icon) {
    GUIElement* picture = face.element->getChildByName("packIcon", true);
    // Without a slash `rfind` gives `npos`, and adding 1 makes it 0: then the icon is the name of
    // a skin. "gui/packs/x" gives 10, so the folder is "gui/packs/" and the asset "x".
    size_t folder = icon.rfind('/') + 1;
    picture->setSkin(GUISkinManager::getSkin(folder ? "asset" : icon));
    auto* skin = folder ? dynamic_cast<AssetSkin*>(picture->getSkin()) : nullptr;
    if (!skin) return;
    skin->attachAsset(_assets->createAsset(icon.substr(folder), false, icon.substr(0, folder)), ICON);
    _assets->loadAssets();
}

void SideHUD::playClip(Face& face, const std::string& path) {
    SpineManager& spines = *_core->getSpineManager();
    std::string id = path.substr(path.rfind('/') + 1);
    spines.batchAddSpine(id, path);
    Ref<ButtonSpine> clip = spines.getSpineInstance<ButtonSpine>(id);
    Ref<SpineSkin> skin = make<SpineSkin>();
    skin->setPreferred(ICON, ICON);
    skin->setAlign(GUIAlignType::BOTTOM_CENTER);
    skin->attachSpine(clip);
    clip->setLoop(true);
    face.element->getChildByName("packIcon", true)->setSkin(skin);
    spines.batchLoad();
}

// The entries are asked for again and may be fewer than when the faces were drawn, so an index
// beyond them is ignored. `isFolded` takes away the place of the folder: face 1 is then entry 0.
void SideHUD::tapped(const HudButton* button, size_t index) {
    if (!button->getEntries) return button->open(*_core);
    std::vector<HudButton::Entry> entries = button->getEntries(*_core);
    bool isFolded = button->isFolded && entries.size() > 1;
    if (isFolded && !index) {
        _unfolded = _unfolded ? nullptr : button;
        return refresh();
    }
    _unfolded = nullptr;
    if (size_t entry = index - isFolded; entry < entries.size()) button->openEntry(*_core, entries[entry].id);
}

// Tells whether something was unfolded, so the caller knows if the call had an effect.
bool SideHUD::closePanel() {
    bool isOpen = std::exchange(_unfolded, nullptr);
    if (isOpen) refresh();
    return isOpen;
}

void SideHUD::dispose_protected() {
    for (const Face& face : std::exchange(_faces, {})) {
        face.tap->dispose();
        face.element->dispose();
    }
    _assets->dispose();
    AbstractGameObject::dispose_protected();
}
