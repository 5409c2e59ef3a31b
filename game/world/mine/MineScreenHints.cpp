// What the tutorial can point at on a floor.
#include "engine/node/GNode.h"
#include "engine/tilemap/GTile.h"
#include "game/backend/records/Tutorial.h"
#include "game/media/spines/ClipExtended.h"
#include "game/screens/utils/TutorialUtils.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"

namespace {

/// A node over the cell, for the hand.
GNode* placeAt(const MineRenderer& renderer, int x, int y) {
    Ref<GNode> place = renderer.getTutorialNodeByPosition(x, y);
    if (!place->getParent()) {
        place->setPosition(x * MineTile::SIZE, y * MineTile::SIZE);
        renderer.getTutorialContainer()->addChild(place);
    }
    return place;
}

/// What the player sees of a cell that he could mean by it.
GTile* drawingOf(const TileView& view) {
    const MineTile& tile = view.getTile();
    if ((tile.isTeleport() || tile.isEntrance() || tile.isExit()) && view.uiRenderer) return view.uiRenderer;
    if (view.miscRenderer && !tile.isBeaconPart()) return view.miscRenderer;
    for (const Ref<GTile>& drawing :
         {view.staticAddonRenderer, view.tileRenderer, view.backgroundAddonRenderer, view.backgroundRenderer})
        if (drawing) return drawing;
    return nullptr;
}

/// Several may have one name: those come first to whom nothing points yet.
HintTarget findPerson(const MineRenderer& renderer, int npcId) {
    HintTarget person;
    for (Npc* npc : renderer.getMineLoader()->getNpc(npcId)) {
        if (npc->beingRemoved || npc->showingText || !npc->getSpine()) continue;
        HintTarget target{npc->getSpine()->getNode(), placeAt(renderer, npc->getX(), npc->getY())};
        bool isKnown = TutorialUtils::isGlowing(target.drawing) || TutorialUtils::hasHand(target.place);
        if (isKnown) person = target;
        else return target;
    }
    return person;
}

} // namespace

HintTarget MineScreen::getHintTarget(const TutorialAction& action) {
    if (!_mineLoader || !_mineRenderer || !_mineRenderer->isRendering()) return {};
    if (action.position == "npc") return findPerson(*_mineRenderer, action.entity);
    Character* hero = _mineRenderer->getCharacter();
    MineTile* held = hero->isState(CharacterState::START_DRAG) ? hero->getHandlingTile() : nullptr;
    if (action.position == "drag_ui") {
        constexpr int WAYS[][2] = {{0, 0}, {0, -1}, {1, 0}, {0, 1}, {-1, 0}}; // up, right, down, left
        if (!held || !_mineRenderer->isDraggingUI()) return {};
        const int* way = WAYS[action.entity >= 1 && action.entity <= 4 ? action.entity : 0];
        int x = held->mineX + way[0], y = held->mineY + way[1];
        return {_mineRenderer->getDraggingUI("mine_drag_place", x, y), placeAt(*_mineRenderer, x, y)};
    }
    bool isThing = action.position == "draggable";
    if (isThing && held) return {}; // he has it in his hands
    MineTile* tile =
        isThing ? _mineLoader->getDraggableTile(action.entity) : _mineLoader->getTileAt(int(action.x), int(action.y));
    if (!tile) return {};
    TileView* view = tile->isVisible() ? tile->getView() : nullptr;
    GTile* drawing = !view                         ? nullptr
                     : action.position == "beacon" ? (tile->isBeaconPart() ? view->miscRenderer.get() : nullptr)
                     : isThing                     ? view->draggableRenderer.get()
                                                   : drawingOf(*view);
    if (!drawing && action.position != "tile") return {};
    return {drawing, placeAt(*_mineRenderer, tile->mineX, tile->mineY)};
}
