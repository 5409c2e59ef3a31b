// What leads to other features: museum, story pass, wheel; and popups that wait for the player to be here.
#include "base/Numbers.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "engine/particles/GParticleSystem.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/managers/GameManagers.h"
#include "game/media/particles/ParticlesManager.h"
#include "game/money/payments/PaymentPopupFactory.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/camp/CampDebris.h"
#include "game/world/camp/CampUpperScreen.h"
#include "game/world/hero/Npc.h"
#include "game/world/museum/AchievementManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <cmath>

static constexpr double NOTE_START_ANCHOR = -30, NOTE_TIME = 0.8;

// One round lasts 1.6 seconds: 0.8 to anchor 0 and 0.8 back to -30, then it begins again at
// "start". The first move sets out from wherever the note is, which is why the callers put it at
// NOTE_START_ANCHOR when they stop or restart it.
GTweenStep* CampUpperScreen::createNoteTween(GUIElement* note) const {
    return GTween::create(note, NOTE_TIME)
        ->name("start")
        ->to("anchorY", 0)
        ->next(NOTE_TIME)
        ->to("anchorY", NOTE_START_ANCHOR)
        ->repeat("start");
}

// Museum

/// Whoever has something to show may go there, however far the tutorial is.
void CampUpperScreen::setMuseumVisibility(bool visible) {
    GUIElement* museum = getGUIElement("museum");
    if (!museum) return;
    museum->setVisible(visible || _core->getTreasureManager()->haveTreasures() ||
                       _core->getAchievementManager()->haveAchievements() ||
                       _core->getInventoryManager()->getItemAmountOfType(ItemType::TABLET) > 0);
}

void CampUpperScreen::refreshMuseumNote() {
    GUIElement* note = getGUIElement("museumRewardNote");
    if (!note || isHidden()) return;
    bool waits =
        _core->getTreasureManager()->isWaitingConfirmation() || _core->getAchievementManager()->isWaitingConfirmation();
    note->setVisible(waits);
    // This refresh may come many times while a reward waits; the check lets a running tween go on
    // instead of starting another on the same note.
    if (waits && !_museumRewardNoteTween.isRunning()) _museumRewardNoteTween = createNoteTween(note);
    if (waits) return;
    _museumRewardNoteTween.stop();
    // Stopping can leave the note halfway, so it is put back for the next start.
    note->setAnchorY(NOTE_START_ANCHOR);
}

// Story pass

void CampUpperScreen::refreshStoryPassVisibility() {
    GUIElement* balloon = getGUIElement("storypass");
    if (!balloon) return;
    CampGuest::StoryPass pass = CampGuest::ask(&CampGuest::getStoryPass);
    bool isThere = pass.active || pass.finished;
    constexpr double AGAIN = 0.5;
    // Speech holds back only a balloon that isn't shown yet. While somebody talks it stays hidden
    // and this method calls itself again after 0.5 seconds, until there is silence or the pass is
    // gone. A balloon that is already up stays up when someone begins to speak.
    bool isHeard = Npc::getLastWords() > 0 || isAnybodySpeaking(); // one listens first
    if (isThere && !balloon->isVisible() && isHeard)
        _balloonWaits = GTween::delay(AGAIN, bind(this, &CampUpperScreen::refreshStoryPassVisibility));
    // The old visibility is read here before it is overwritten, and the retry above depends on it
    // as well, so nothing may change it earlier in the method.
    balloon->setVisible(isThere && (balloon->isVisible() || !isHeard));
    if (!balloon->isVisible()) return _balloonTween.stop();
    createBallonTween();
    invalidateStoryPassProgress();
}

void CampUpperScreen::createBallonTween() {
    constexpr double RISE = 30, TIME = 3;
    GUIElement* image = getGUIElement("storypassImage");
    // Each refresh of a visible balloon comes through here. While the image floats its anchor is
    // on the move, and a second tween would take that passing value as its base.
    if (_balloonTween.isRunning() || !image) return;
    double anchor = image->getAnchorY();
    _balloonTween = GTween::create(image, TIME)
                        ->name("start")
                        ->to("anchorY", anchor - RISE)
                        ->next(TIME)
                        ->to("anchorY", anchor)
                        ->repeat("start");
}

void CampUpperScreen::invalidateStoryPassProgress() {
    constexpr double CAP = 45, NOTE_WITHOUT_BAR = 125;
    GUIElement *progress = getGUIElement("progressBar"), *bar = getGUIElement("progress_bar"),
               *ground = getGUIElement("progressBar_blackBg");
    if (!progress || !ground) return;
    CampGuest::StoryPass pass = CampGuest::ask(&CampGuest::getStoryPass);
    if (bar) bar->setVisible(pass.remaining > 0);
    // With no time left there is no bar to fill: the note moves to its place without the bar, and
    // count and width stay as they were.
    if (pass.remaining < 1) {
        if (GUIElement* note = getGUIElement("storypass_notification")) note->setAnchorY(NOTE_WITHOUT_BAR);
        return;
    }
    if (GUIElement* count = getGUIElement("storypass_count")) GameHelper::setTextModel(count, pass.getCount());
    double width = ground->getPreferredWidth();
    // The first 45 units are always filled, and progress spreads over the rest. On a ground 245
    // wide, progress 0.5 gives 200 * 0.5 + 45 = 145, 0 gives 45 and 1 gives the full 245.
    progress->setPreferredWidth(roundHalfUp(std::min((width - CAP) * pass.progress, width)) + CAP);
}

void CampUpperScreen::refreshStoryPassNotification() {
    GUIElement* note = getGUIElement("storypass_notification");
    if (!note) return;
    CampGuest::StoryPass pass = CampGuest::ask(&CampGuest::getStoryPass);
    // A finished pass shows no note even if rewards are unclaimed. The number is written below in
    // either case, so it is right when the note appears.
    note->setVisible(pass.unclaimed > 0 && !pass.finished);
    if (GUIElement* count = getGUIElement("storypass_notification_txt"))
        GameHelper::setTextModel(count, std::to_string(pass.unclaimed));
}

// The wheel of lucky cards

void CampUpperScreen::refreshWofVisibility() {
    GUIElement* wheel = getGUIElement("wof");
    // The timer set in onWofCooldown() calls this too, possibly when the camp is hidden or the
    // core is gone, so both are checked before anything is asked.
    if (isHidden() || !_core || _core->isDisposed() || !wheel || CampGuest::ask(&CampGuest::isTutorialCamp)) return;
    CampGuest::LuckyCards cards = CampGuest::ask(&CampGuest::getLuckyCards);
    bool available = cards.running && cards.canShow;
    // Cooling means that the wheel runs but can't be shown now, for one of three causes. The wheel
    // then stays visible without its note, unless turns are owed. Owed turns are enough by
    // themselves: with 2 bonuses and no running wheel, both wheel and note are shown and no timer
    // is set.
    bool cooling = cards.running && !cards.canShow && (cards.limitReached || !cards.isReady || cards.cooldown > 0);
    wheel->setVisible(cards.bonuses > 0 || available || cooling);
    setWofNoteVisibility(cards.bonuses > 0 || available);
    // At the limit it is the reset that counts, not the cooldown between two turns.
    if (cooling) onWofCooldown(cards.limitReached ? cards.untilReset : cards.cooldown);
}

/// Longer waits end with the next look at the camp.
void CampUpperScreen::onWofCooldown(int seconds) {
    // One second less than five hours (5 * 3600 - 1).
    constexpr int LONGEST = 17999;
    if (seconds < 1 || seconds > LONGEST) return;
    // The extra second puts the new look safely after the end of the wait: a cooldown of 60 is
    // checked again at now + 61.
    _wofRefresh.set(ServerTime::now() + seconds + 1, bind(this, &CampUpperScreen::refreshWofVisibility));
}

void CampUpperScreen::setWofNoteVisibility(bool visible) {
    GUIElement* note = getGUIElement("wofRewardNote");
    if (!note) return;
    note->setVisible(visible);
    // A note that is already moving keeps its rhythm. Otherwise the anchor is reset first, both
    // for a new tween and for a note that is being hidden.
    if (visible && _wofNoteTween.isRunning()) return;
    note->setAnchorY(NOTE_START_ANCHOR);
    if (visible) _wofNoteTween = createNoteTween(note);
    else _wofNoteTween.stop();
}

void CampUpperScreen::refreshDebrisDiscount() {
    if (GUIElement* badge = getGUIElement("debris_discount")) badge->setVisible(CampDebris::isDiscount(*_core));
}

// Particles of special weeks

void CampUpperScreen::loadParticles() {
    std::string effect = _core->getGameManagers()->getSpecialWeeksManager()->getCampParticleEffect();
    // Without an effect nothing is loaded. Otherwise the node is built later, in
    // onParticleLoaded().
    if (!effect.empty())
        _particles_instance = _core->getGameManagers()->getParticlesManager()->load(
            "mobile/graphics/particles/", effect, bind(this, &CampUpperScreen::onParticleLoaded));
}

void CampUpperScreen::onParticleLoaded(ParticlesInstance* instance) {
    constexpr int STEPS = 50;
    constexpr double STEP = 400; // 20 seconds: the effect starts in full flow
    if (isHidden()) return;
    // A second load replaces the first effect instead of adding to it. The reference is cleared at
    // once because the returns below may leave the camp without a new node.
    if (_particles_instance_node) _particles_instance_node->dispose();
    _particles_instance_node = nullptr;
    if (instance->isDisposed() || !instance->particle_prototype) return;
    Ref<GParticleSystem> system = GPrototypeFactory::create<GParticleSystem>(*instance->particle_prototype);
    if (!system) return;
    const GViewport& view = getCamera()->getViewport();
    // The node stands in the middle of the view, and the particles' horizontal spread is taken
    // from the visible width, so the effect fits the current screen.
    system->dispersionXVariance = view.getVisibleWidth();
    _particles_instance_node = system->getNode();
    _particles_instance_node->setX((view.screenLeft + view.screenRight) / 2);
    getNode()->addChild(_particles_instance_node);
    if (GTexture* texture = instance->texture.empty() ? nullptr : GTextureManager::getTexture(instance->texture))
        texture->setPivotX(-texture->getNativeWidth() / 2);
    for (int i = 0; i < STEPS; ++i) system->update(STEP);
    // The player's setting is applied to each new node here, since enableParticles() does nothing
    // while there is no node.
    enableParticles(_core->getPlayerSettings()->isEnabledParticleEffects());
}

void CampUpperScreen::enableParticles(bool visible) {
    if (_particles_instance_node) _particles_instance_node->setVisible(visible);
}

// Popups

void CampUpperScreen::openPopupsAtShow() {
    PaymentPopupFactory::openWaitingForAccount(_core);
    for (const CampWelcome* welcome : CampWelcome::all()) welcome->open(*_core, _data);
}

/// Whoever led the player here may have something to say.
void CampUpperScreen::initPopupsAfterShow() {
    std::string warning = readText(_data["showWarning"]);
    if (warning.empty()) return;
    // The warning is removed before it is shown, so the same data doesn't bring it up again at the
    // next show.
    _data.set("showWarning", {});
    _core->showWarning(warning);
}
