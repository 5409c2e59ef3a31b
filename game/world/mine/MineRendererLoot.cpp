// How it looks when something is found (he has it already: MineLoaderLoot.cpp), what the player is told, and the people.
#include "base/Random.h"
#include "engine/components/GText.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTexture.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/AddonsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemDef.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/BaseSpine.h"
#include "game/media/spines/ClipExtended.h"
#include "game/media/spines/SpineManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/TutorialUtils.h"
#include "game/world/hero/AddonGClip.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/text/TextColorParser.h"

// Shows finds, messages, people and moving addons on top of the mine, placing them by multiplying
// cell numbers by SIZE. Finds go through throwDrop, which sends a picture from the tile to its
// counter, while messages become decals that rise lifts, fades and removes. Pictures that may not
// be loaded yet pass through withTexture, so what follows can happen later than the call.
// createNpc and removeNpc must stay a pair: the first marks the cells a person covers and the
// second frees them, both by way of forEachCell.
constexpr double SIZE = MineTile::SIZE;

// What is found

/// How low a drop of several comes to rest: their amounts stand one below the other.
static double getDropHeight(const std::vector<Ref<Loot>>& loot, size_t index) {
    constexpr double TOP = 30, RANGE = 80, LINE = 26;
    double range = std::max(RANGE, LINE * double(loot.size()));
    return TOP + (double(index) + (loot.size() > 1 ? 0 : Random::next())) * range / double(loot.size());
}

/// It jumps out to the left or right of the tile, and flies to its counter.
void MineRenderer::throwDrop(const MineTile& tile, const ItemDef& item, GTexture* texture, bool left, double y,
                             double minX) {
    // The distance is drawn first and its sign chosen afterwards, so minX holds on either side.
    double x = minX + Random::between(0, 80);
    GUIElement* target = _core->getScreenManager()->getDecalTargetElement(item.type, item.object_id);
    _decalManager->createDrops(texture, tile.mineX * SIZE + SIZE / 2, tile.mineY * SIZE + SIZE / 2, left ? -x : x, y,
                               1.5, 1.5, item, target, true);
}

// Takes the whole list and an index rather than one Loot, because the resting height depends on
// how many fall together. Loot without an asset is thrown with a null texture.
void MineRenderer::loot_handler(const MineTile& tile, const std::vector<Ref<Loot>>& all, size_t index,
                                const ItemDef& item, bool left) {
    const Loot& loot = *all[index];
    throwDrop(tile, item, loot.asset ? loot.asset->getTexture() : nullptr, left, getDropHeight(all, index));
    if (loot.isTokenSound()) _core->getSoundManager()->playSound(SoundManager::SND_LOOT_TOKEN);
}

/// At once if the picture is there; else it is fetched first.
void MineRenderer::withTexture(ImageAsset* asset, const std::function<void(GTexture*)>& show) {
    if (!asset) return;
    if (asset->isLoaded()) return show(asset->getTexture());
    // Added before load, so that a picture that is there at once is still noticed.
    asset->onLoaded.addOnce(bind(this, [show, asset](Asset*) { show(asset->getTexture()); }));
    asset->load();
}

static constexpr double BONUS_EFFECT_TIME = 2; // seconds; its animations are shorter

// Two independent parts: the item that flies to its counter, and a burst at the foot of the tile.
// If the burst's spine isn't loaded it is left out, and the item is thrown all the same.
void MineRenderer::spawnBonusEffect(MineTile* tile, const ItemDef& item, int effectId) {
    std::string picture = _core->getLoadersManager()->getObjectMobileAsset(item.object_id, item.type);
    withTexture(_mineLoader->createImageAsset(picture, {.small = true}),
                [this, item, tile = WeakRef<MineTile>(tile)](GTexture* texture) {
                    // The tile may be gone by the time the picture arrives; then nothing is
                    // thrown.
                    if (tile) throwDrop(*tile, item, texture, true, 10 + Random::between(0, 80), 10);
                });
    SpineManager& spines = *_core->getSpineManager();
    Ref<ButtonSpine> effect =
        spines.isSpineLoaded("Bonus_effect") ? spines.getSpineInstance<ButtonSpine>("Bonus_effect") : nullptr;
    GClip* clip = effect ? effect->getClip() : nullptr;
    if (!clip || !clip->getNode()) return;
    _npcContainer->addChild(clip->getNode());
    clip->getNode()->setPosition(tile->mineX * SIZE + SIZE / 2, tile->mineY * SIZE + SIZE);
    clip->setAnimation("effect_" + std::to_string(effectId), false);
    // until then nobody else holds it
    GTween::delay(BONUS_EFFECT_TIME, bind(_npcContainer.get(), [effect, node = WeakRef<GNode>(clip->getNode())] {
                      if (node) node->dispose();
                      effect->dispose();
                  }));
}

// What the player is told

void MineRenderer::showArrow(MineTile* tile) {
    GameHelper::showArrowAnimation(_arrow, tile->mineX * SIZE + SIZE / 2, tile->mineY * SIZE + SIZE / 2);
}

// For a switch that takes 5 the text is "-5x". It climbs to 20 above the tile's top, while
// showNeedToken stops at 10 above and is gone sooner.
void MineRenderer::showFlyoutToken(MineTile* tile) {
    showToken(tile, "-" + GameHelper::formatNumber(tile->beacon->beaconReqAmount) + "x", 1.5, false, -20, 3);
}
void MineRenderer::showNeedToken(MineTile* tile) {
    showToken(tile, LocalizationManager::trans("MOB187"), 1, true, -10, 2);
}

/// The token that a switch takes. It rises to `y` and fades.
void MineRenderer::showToken(MineTile* tile, const std::string& text, double scale, bool verticalLayout, double y,
                             double seconds) {
    TokensLoaderCSV& tokens = *_core->getLoadersManager()->getTokensLoader();
    // Tokens not marked as visible stay hidden from players, but testers see them.
    if (tokens.getVisibility(tile->beacon->beaconReqMat) != 1 && !Session::isTester()) return;
    withTexture(_mineLoader->createImageAsset(tokens.getMobileAsset(tile->beacon->beaconReqMat),
                                              {.small = true, .minePrefix = true}),
                [=, this, x = tile->mineX * SIZE + SIZE / 2, top = tile->mineY * SIZE](GTexture* texture) {
                    rise(_decalManager->createTokenDecal(x, top + 20, text, texture, scale, verticalLayout), top + y,
                         seconds);
                });
}

static constexpr uint32_t INK = 0xFF2B2030; // of "dialog_font"

void MineRenderer::showHint(MineTile* tile) {
    std::string text =
        LocalizationManager::trans(_mineLoader->getPlan().getHint(tile->miscId)["localization"].toText());
    // Wrapped before it is parsed, so that the format belongs to the text with its line breaks in
    // place.
    TextColorParserResult words = TextColorParser::process(GameHelper::wrapText(text, 50), nullptr, INK);
    // The dialog waits until turnToWords calls back, and then opens one tile above the hint's top
    // edge. It keeps the cell's numbers, not the tile.
    turnToWords(*tile, bind(this, [this, words, x = tile->mineX, y = tile->mineY] {
        _decalManager->showDialog(x * SIZE + SIZE / 2, y * SIZE - SIZE, words.Text, 2, words.Format);
    }));
}

// Travels 30 upwards, from 20 below the top edge of the row to 10 above it, in `time` seconds.
void MineRenderer::showText(int column, int row, const std::string& text, double time) {
    rise(_decalManager->createTextDecal(text, column * SIZE - 25, row * SIZE + 20), row * SIZE - 10, time);
}

/// Fades late, so that it can be read, and stays in view. It goes with its floor.
void MineRenderer::rise(GNode* decal, double y, double seconds) {
    constexpr double NEAR = 5 * SIZE; // what lies further up isn't in sight
    if (!decal) return;
    IMurroCameraController& camera = *_core->getMineCamera();
    if (auto* text = decal->getComponent<GText>()) {
        // The renderer's width is unscaled, so it is multiplied by the decal's scale. Half of it
        // is added to x below because the shift is asked for from the middle of the text.
        double width = text->getRenderer().getWidth() * decal->getScaleX();
        decal->setX(decal->getX() + DecalContainer::getShiftIntoView(camera, decal->getX() + width / 2, width));
    }
    // Start and goal are lowered by the same amount, so the way stays as long as before: with 40
    // hidden, a rise from 130 to 100 becomes one from 170 to 140. Beyond NEAR the decal is left
    // where it is.
    if (double hidden = DecalContainer::getHiddenByBar(*_core, camera, y); hidden < NEAR) {
        decal->setY(decal->getY() + hidden);
        y += hidden;
    }
    // The cubic curve leaves seven eighths of the alpha at half time. At the end the decal is
    // removed through the manager that made it.
    _decalManager->animate(decal, GTween::create(decal, seconds)->to("y", y)->to("alpha", 0, GCubic::easeIn),
                           bind(_decalManager.get(), [this, decal] { _decalManager->removeDecal(decal); }));
}

void MineRenderer::showCantGetThere(MineTile* tile) {
    bool small = ScreenShape::MOBILE_SCREEN; // there it has to be read longer
    // On a small screen the text also starts higher, 80 above the tile instead of 25, and climbs
    // 80 instead of 30.
    double top = tile->mineY * SIZE - (small ? 80 : 25), seconds = small ? 6 : 3;
    rise(_decalManager->createTextDecal(LocalizationManager::trans("MIPL03"), tile->mineX * SIZE + SIZE / 2, top),
         top - (small ? 80 : 30), seconds);
}

// People, and addons that move

/// The cells that somebody covers: from his own to the right and upwards.
void MineRenderer::forEachCell(const MineTile& anchor, int columns, int rows,
                               const std::function<void(MineTile&)>& call) const {
    for (int x = 0; x < std::max(1, columns); ++x)
        for (int y = 0; y < std::max(1, rows); ++y)
            if (MineTile* tile = _mineLoader->getTileAt(anchor.mineX + x, anchor.mineY - y)) call(*tile);
}

void MineRenderer::createNpc(MineTile* tile) {
    NpcLoaderCSV& people = *_core->getLoadersManager()->getNpcLoader();
    int columns = std::max(1, people.getColumns(tile->npcId));
    Npc* npc = GNode::createWithComponent<Npc>("npc " + std::to_string(tile->npcId));
    // The node stands at the middle of the covered columns, on the bottom edge of the tile's row:
    // from column 5 with 2 columns that is 6 * SIZE. Dividing by 2.0 keeps the half for odd
    // widths.
    npc->getNode()->setPosition((tile->mineX + columns / 2.0) * SIZE, (tile->mineY + 1) * SIZE);
    npc->setup(tile->npcId, _core, 0, Npc::MINE, tile->mineIndex, tile->mineX, tile->mineY);
    npc->setGrayscale(_mineLoader->isNoir());
    npc->getNode()->setVisible(tile->isVisible());
    npc->mineTile = tile;
    // Connected before load, so that the click handler is in place whenever loading ends.
    npc->onMouseClick().add(bind(this, &MineRenderer::onNpcMouseClick));
    _npcContainer->addChild(npc->getNode());
    npc->load();
    tile->npcStanding = true;
    forEachCell(*tile, columns, people.getRows(tile->npcId), [&](MineTile& covered) {
        // Whoever covers a cell already keeps it. Otherwise walkability is worked out last, after
        // the fields that say somebody stands there.
        if (covered.npc) return;
        covered.npc = npc;
        covered.npcStanding = true;
        covered.updateWalkability();
    });
}

// The cells are freed at once, so they no longer count as occupied while the figure is still
// fading.
void MineRenderer::removeNpc(Npc* npc) {
    if (MineTile* tile = _mineLoader->getTileAt(npc->getX(), npc->getY()))
        forEachCell(*tile, npc->getColumns(), npc->getRows(), [&](MineTile& covered) {
            // Where covered areas overlap, a cell that belongs to somebody with another id is left
            // alone.
            if (covered.npc && covered.npc->getId() != npc->getId()) return;
            covered.npcId = 0;
            covered.npc = nullptr;
            covered.npcStanding = false;
            covered.updateWalkability();
        });
    npc->beingRemoved = true;
    if (npc->getSpine()) TutorialUtils::stopGlow(npc->getSpine()->getNode());
    TutorialUtils::stopHand(getTutorialNodeByPosition(npc->getX(), npc->getY()));
    // Without a node there is nothing to fade, so the last step follows directly.
    if (!npc->getNode()) return removeNpcAfterDelay(npc);
    double seconds = npc->showingText ? npc->getTextTime() : 1; // his last words can be read
    GTween::create(npc->getNode(), seconds)->to("alpha", 0)->onComplete(bind(npc, [this, npc] {
        removeNpcAfterDelay(npc);
    }));
}

// The node is hidden here, not disposed of.
void MineRenderer::removeNpcAfterDelay(Npc* npc) {
    npc->clearAnimation();
    if (npc->getNode()) npc->getNode()->setVisible(false);
}

// The container also holds nodes without an Npc, such as the bonus effects, and these are passed
// over. Gives null if nobody has the id.
Npc* MineRenderer::getNpc(int npcId) const {
    for (int i = 0; i < _npcContainer->getChildCount(); ++i)
        if (Npc* npc = _npcContainer->getChildAt(i)->getComponent<Npc>(); npc && npc->getId() == npcId) return npc;
    return nullptr;
}

void MineRenderer::parsePossibleNpcsForQuest() {
    for (int i = 0; i < _npcContainer->getChildCount(); ++i)
        if (Npc* npc = _npcContainer->getChildAt(i)->getComponent<Npc>()) npc->refreshQuestMark();
}

AddonGClip* MineRenderer::createAddonClip(MineTile& tile, int addonId, AddonLayer layer) {
    AddonsLoaderCSV& addons = *_core->getLoadersManager()->getAddonsLoader();
    AddonGClip* clip = GNode::createWithComponent<AddonGClip>("addon " + std::to_string(addonId));
    // Unlike a person, an addon reaches downwards from its tile: at (5, 9) with 3 columns and 2
    // rows the node is at 6.5 and 11 times SIZE. A size of 0 counts as 1.
    clip->getNode()->setPosition((tile.mineX + std::max(1, addons.getColumns(addonId)) / 2.0) * SIZE,
                                 (tile.mineY + std::max(1, addons.getRows(addonId))) * SIZE);
    clip->setup(addonId, _core, 0, Npc::MINE, tile.mineIndex, tile.mineX, tile.mineY);
    clip->setGrayscale(_mineLoader->isNoir());
    clip->getNode()->setVisible(tile.isVisible());
    clip->mineTile = &tile;
    // The layer is the index of the container, which decides what the clip is drawn with.
    _addonClips[size_t(layer)]->addChild(clip->getNode());
    clip->load();
    return clip;
}

// Places that the tutorial points at

Ref<GNode> MineRenderer::getTutorialNodeByPosition(double x, double y) const {
    for (int i = 0; i < _tutorialContainer->getChildCount(); ++i)
        if (GNode* node = _tutorialContainer->getChildAt(i); node->getX() == x * SIZE && node->getY() == y * SIZE)
            return node;
    return make<GNode>();
}
