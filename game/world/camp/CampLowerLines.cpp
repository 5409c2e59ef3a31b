// The lower camp's active line, and the panels around the lines.
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/node/GNode.h"
#include "engine/particles/GParticleSystem.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/particles/ParticleBase.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/CampRope.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/camp/CampLowerScreen.h"
#include "game/world/camp/CampLowerScreenUIManager.h"
#include <algorithm>
#include <cstdlib>

namespace {

constexpr double MOVE = 0.5; // seconds from line to line
// where the active line's floor lies on the screen; the info panel below the strip's top
constexpr int FLOOR = 940, INFO = 200;
constexpr double DIMMED = 0.2;

void setSkinLight(GUIElement* element, double light) {
    GUISkin* skin = element ? element->getSkin() : nullptr;
    if (!skin) return;
    skin->setRed(light);
    skin->setGreen(light);
    skin->setBlue(light);
}

} // namespace

void CampLowerScreen::setActiveBuildline(int p_buildline, bool p_animate) {
    if (!_scroll || !getBuildline(p_buildline)) return;
    if (_debrisUnlockHighlighted) unhighlightDebrisUnlock();
    for (int line = 1; line <= BUILDLINES; ++line)
        getBuildline(line)->setVisible(std::abs(line - _activeBuildline) <= 1 || std::abs(line - p_buildline) <= 1);
    getGUIElement("lockedText")->setVisible(false);
    _activeBuildline = p_buildline;
    for (RunningTween* tween : {&_scrollTween, &_infoTween}) tween->stop(); // two quick taps: only the last one counts

    GUIElement* info = getGUIElement("infoTab");
    int top =
        FLOOR - truncToInt(getBuildline(p_buildline)->getAnchorY()) - CampLines::getSize(p_buildline) * SLOT_WIDTH;
    if (p_animate) {
        _scrollTween = GTween::create(_scroll, MOVE)
                           ->to("anchorY", top)
                           ->onUpdate(bind(this, &CampLowerScreen::invalidateButtons0))
                           ->onComplete(bind(this, &CampLowerScreen::handleLockText));
        _infoTween = GTween::create(info, MOVE)
                         ->to("anchorY", top + INFO)
                         ->onComplete(bind(this, &CampLowerScreen::activeBuildlineSet_handler));
    } else {
        _scroll->setAnchorY(top);
        info->setAnchorY(top + INFO);
        activeBuildlineSet_handler();
        handleLockText();
    }
    _core->setTitle(getTopTitle());
    refreshBuildlineButtons();
    highlightBuildlines();
    refreshSilhouette();
    refreshParameters();
    if (!_selectedCampBuilding) return;
    moveSelectedBuilding(p_buildline, lines().getBestSlot(p_buildline, *_selectedCampBuilding));
}

/// Only the active line and its neighbours are drawn.
void CampLowerScreen::activeBuildlineSet_handler() {
    for (int line = 1; line <= BUILDLINES; ++line)
        if (GUIElement* element = getBuildline(line)) element->setVisible(std::abs(line - _activeBuildline) <= 1);
}

/// Tells why it goes no deeper.
void CampLowerScreen::handleLockText() {
    GUIElement* text = getGUIElement("lockedText");
    if (!text) return;
    bool isLocked = _activeBuildline < BUILDLINES && !lines().checkRopeReq(_activeBuildline + 1);
    text->setVisible(isLocked);
    if (!isLocked) return;
    int sizeBelowNext = CampLines::getSize(std::min(_activeBuildline + 2, BUILDLINES));
    GameHelper::setTextModel(text, LocalizationManager::trans("MOB049", {CampRope::FREE_ROPE_LEVELS[sizeBelowNext]}));
    text->setAnchorX(100);
    text->setAnchorY(1090);
    text->setAlpha(0);
    GTween::create(text, MOVE)->to("alpha", 1);
}

// Up and down

bool CampLowerScreen::isBuildline_Up_ButtonDisabled() const {
    return _activeBuildline == 1 ||
           (_selectedCampBuilding && CampLines::getSize(_activeBuildline - 1) < _selectedCampBuilding->rows);
}

bool CampLowerScreen::isBuildline_Down_ButtonDisabled() const {
    return _activeBuildline == BUILDLINES || !lines().checkRopeReq(_activeBuildline + 1);
}

void CampLowerScreen::refreshBuildlineButtons() {
    setEnableDisableBuildlineButton("buildlineUp", isBuildline_Up_ButtonDisabled());
    setEnableDisableBuildlineButton("buildlineDown", isBuildline_Down_ButtonDisabled());
}

void CampLowerScreen::setEnableDisableBuildlineButton(const char* p_id, bool p_disabled) {
    setSkinLight(getGUIElement(p_id), p_disabled ? DIMMED : 1);
}

void CampLowerScreen::buildlineUpMouseDown_handler() {
    if (isBuildline_Up_ButtonDisabled()) return;
    playSound(SoundManager::SND_BTN);
    setActiveBuildline(_activeBuildline - 1);
}

void CampLowerScreen::buildlineDownMouseDown_handler() {
    if (isBuildline_Down_ButtonDisabled()) return;
    playSound(SoundManager::SND_BTN);
    setActiveBuildline(_activeBuildline + 1);
}

// The info panel

void CampLowerScreen::refreshInfoText() {
    int free = 0;
    for (int open : inventory().getDebrisInstance()) free += open;
    for (const Ref<CampBuilding>& building : inventory().getCampBuildings())
        if (building->hasCampState(campState())) free -= building->columns;
    auto setText = [this](const char* element, const std::string& text) {
        GameHelper::setTextModel(getGUIElement(element), text);
    };
    setText("info_regen", LocalizationManager::transToUpperCase("MOB018"));
    setText("info_regen_value",
            GameHelper::formatNumber(_core->getEnergyManager()->getEnergyRegen(EnergyManagers::STAMINA)));
    setText("info_storage", LocalizationManager::transToUpperCase("MOB019"));
    setText("info_storage_value",
            GameHelper::formatNumber(_core->getEnergyManager()->getMaxEnergy(EnergyManagers::STAMINA)));
    setText("info_slots", LocalizationManager::transToUpperCase("MOB021") + " " + std::to_string(std::max(0, free)));
}

/// A row of the panel hops and sparkles: what it says has changed.
void CampLowerScreen::animateRow(const char* row, double& rest, const char* particle) {
    GUIElement* element = isShown() ? getGUIElement(row) : nullptr;
    if (!element) return;
    refreshInfoText();
    if (!rest) rest = roundHalfUp(element->getAnchorY());
    GTween::create(element, 0.2)
        ->to("anchorY", rest - 30, GQuad::easeIn)
        ->next(0.2)
        ->to("anchorY", rest, GQuad::easeIn);
    particlesStaminaRow(element, particle, GBlendMode::ADD);
    particlesStaminaRow(element, particle, GBlendMode::MULTIPLY);
}

void CampLowerScreen::particlesStaminaRow(GUIElement* p_element, const std::string& p_particle, GBlendMode p_mode) {
    auto* emitter = GNode::createWithComponent<ParticleStaminaChange>("staminaChange");
    emitter->setTexture(p_particle);
    emitter->setBlendMode(p_mode);
    Ref<GNode> node = emitter->getNode();
    getNode()->addChild(node);
    node->setPosition((p_element->getWorldLeft() + p_element->getWorldRight()) / 2, p_element->getWorldTop());
    for (int i = 0; i < 50; ++i) emitter->getParticleSystem()->update(400); // it begins in full flow
    GTween::delay(1, bind(emitter, &ParticleStaminaChange::stop));
    GTween::delay(4, bind(node, [node = WeakRef<GNode>(node)] { node->dispose(); }));
}

// The ways out

void CampLowerScreen::campMouseDown_handler() {
    playSound(SoundManager::SND_BTN_2);
    if (!isSelectedCampBuilding())
        GTween::delay(0, bind(this, [this] { _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object()); }));
}

void CampLowerScreen::showSwitchPackSO(bool visible) { getGUIElement("additionalButtons")->setVisible(visible); }
