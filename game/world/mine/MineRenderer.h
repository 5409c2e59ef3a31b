#pragma once
#include "engine/GCallback.h"
#include "engine/components/GComponent.h"
#include "engine/geom/GPoint.h"
#include "engine/geom/GRectangle.h"
#include "engine/tween/GEase.h"
#include "game/world/mine/MineTile.h"
#include "game/world/mine/TileView.h"
#include <functional>
#include <optional>
#include <string>
#include <vector>

class Asset;
class Character;
class Core;
class DecalContainerHD;
class DragableDecal;
class GMouseInput;
class GNode;
class GSprite;
class GTexture;
class GTileMap;
class ImageAsset;
class MineLoader;
class OffScreenIndicator;
struct ItemDef;

/// How the camera goes to a tile.
struct FocusOptions {
    bool force = false; // also when the tile can be seen
    bool immediate = false; // at once, without a pan
    bool returns = false; // after `delay` seconds it goes back to `returnPosition`, or to where it was
    double delay = 0;
    std::optional<GPoint> returnPosition = {};
};

/// Draws one floor of a mine and turns the player's taps into tiles for the hero. It has one tile map for each kind of
/// picture, all of the whole floor, so that a tile's change touches only its own cells.
///
/// Its sources: MineRenderer.cpp (layers and drawing), MineRendererCamera.cpp (taps and focus), MineRendererEffects.cpp
/// (digging, dragging, light), MineRendererLoot.cpp (loot, texts, people).
class MineRenderer : public GComponent {
public:
    static constexpr int BEAM_COLOR_FLAGS[] = {0, 1, 2, 4, 8}; // by colour

    // What it tells
    GCallback2<int, const std::string&> onExit; // misc id; "up" or "down"
    GCallback0 onBreakTileFinished, onMineFinished;
    GCallback0 onFloorLeft; // it still stands as he leaves it
    GCallback1<MineTile*> onTileClicked;

    // A floor
    void setup(Core* core); // once
    /// The pictures that it needs. From here on its tiles have views.
    std::vector<Ref<Asset>> prepare(const MineLoader& floor);
    TileView* getView(const MineTile& tile) const; // null: the tile is of another floor
    void redraw(MineTile& tile, bool updateAssets); // it has changed
    void render(const Callback<>& callback, MineLoader* loader);
    void finishScripts();
    void prepareToLeave(); // the app: he may never come back
    void clear();
    bool isRendering() const { return _rendering; }
    void updateTileRenderer(const TileView& view); // takes its cells into the maps
    void updateShadows(std::optional<int> index = {}); // around one tile, or everywhere
    void updateUi(int column, int row); // prices of the tiles around the hero
    void refreshDevUi(); // for testers who have the switches marked: type, id and part on each cell
    void disposeTexture();
    MineLoader* getMineLoader() const { return _mineLoader; }
    Character* getCharacter() const { return _character; }
    DecalContainerHD* getDecalManager() const { return _decalManager; }
    GNode* getNpcContainer() const { return _npcContainer; }
    GNode* getNpcDialogContainer() const { return _npcDialogContainer; }
    GNode* getTutorialContainer() const { return _tutorialContainer; }
    Ref<GNode> getTutorialNodeByPosition(double x, double y) const; // a new one where there is none

    // Camera and taps
    void updateCamera();
    void updateCameraBounds();
    void findHero();
    void viewChanged(); // by his fingers, or with the window's shape
    bool canGo() const;
    /// Pans there, and back after `delay` seconds if it shall return.
    void focus(int x, int y, const FocusOptions& options = {}, const Callback<>& callback = {});
    /// Before somebody speaks there, or a sign shows: the words shall not lie behind the bars around the screen.
    void turnToWords(const MineTile& tile, const Callback<>& then);
    bool isFocusNeeded(double x, double y, double left = 0, double right = 0, double top = 0, double bottom = 0) const;
    void setBeaconActionFocus(bool value); // a script holds the camera: no taps
    void setInteractable(bool value);
    bool isInteractable() const { return !_interactivityDisabled; }
    void refreshMurroIndicator();
    void keepWordsFree(); // somebody speaks: the badge that points at the hero goes for as long
    void handleScreenHide();
    void doExit(int miscId, const std::string& direction);
    void stopWalk();

    // Digging, dragging, light
    void breakTile_handler(bool lastTile); // the hero has dug one: was it the location's last?
    void showBreak(MineTile* tile, const Callback<MineTile*>& afterBreak, double digTime, int staminaCost);
    void showDraggingUI(const DraggablePositions& positions, bool turn, MineTile* tile);
    void hideDraggingUI();
    bool isDraggingUI() const { return _isDraggingUI; }
    GNode* getDraggingUI(const std::string& textureId, int x, int y) const;
    bool isHeroMovingThings() const;
    bool isHeroTurningThings() const; // then their pictures turn by themselves
    void showDraggingTile(MineTile* from, MineTile* to, double secondsPerTile);
    void refreshBeamEmitters();
    void addBeamEmitter(MineTile* tile);

    // Loot, texts, people
    /// One of the things that were found there flies to its counter. `MineLoader::giveLoot` has given it to him.
    void loot_handler(const MineTile& tile, const std::vector<Ref<Loot>>& all, size_t index, const ItemDef& item,
                      bool left);
    void spawnBonusEffect(MineTile* tile, const ItemDef& item, int effectId = 1);
    void showArrow(MineTile* tile);
    void showFlyoutToken(MineTile* tile);
    void showNeedToken(MineTile* tile);
    void showHint(MineTile* tile);
    void showText(int column, int row, const std::string& text, double time);
    void showCantGetThere(MineTile* tile);
    void createNpc(MineTile* tile);
    AddonGClip* createAddonClip(MineTile& tile, int addonId, AddonLayer layer);
    void removeNpc(Npc* npc);
    Npc* getNpc(int npcId) const;
    void parsePossibleNpcsForQuest();

protected:
    void onDispose() override;

private:
    enum Layer {
        BACKGROUND,
        BACKGROUND_ADDON,
        BACKGROUND_ADDON_OVERRIDE,
        MISC,
        TILE,
        FOREGROUND_ADDON,
        SHADOW,
        STATIC_ADDON,
        DRAGGABLE,
        FOG,
        UI,
        MINI_GAME,
        DIGGING_QUEUE,
        LAYERS
    };
    GTileMap* addMap(Layer layer);
    GNode* addContainer(const char* name);
    void drawFloor();
    void sizeMaps();
    void updateShadow(int x, int y);
    void endFocus();
    void refundDigging();
    void payRefundBack();
    int energyKind() const; // towers have their own
    void onStaminaChanged(int energyId, bool byItself);
    void onCharacterStateChange();
    void mouseUp_handler(const GMouseInput& input);
    void onNpcMouseClick(Npc* npc, const GMouseInput& input);
    void pan(int fromX, int fromY, int x, int y, GEase ease, bool immediate, const Callback<>& then);
    void focusFinish(const Callback<>& callback);
    static GPoint middleOf(int x, int y) { // of a cell, in the world
        return {(x + 0.5) * MineTile::SIZE, (y + 0.5) * MineTile::SIZE};
    }
    GPoint getCameraPosition() const;
    GRectangle getCameraArea() const;
    void focusOnMurro();
    bool isAt(int x, int y) const; // the camera
    void refreshIndicatorMouseEnabled();
    void hideBreak(MineTile* tile, const Callback<MineTile*>& afterBreak);
    void throwClods();
    GNode* addDraggingUI(const char* textureId, int x, int y, const std::string& id, double rotation = 0,
                         double offsetX = 0, double offsetY = 0);
    std::string getStaminaRenderDecalName(int cost) const;
    MineTile* sendBeam(const MineTile& emitter); // what it lights; null: it leaves the floor
    void throwDrop(const MineTile& tile, const ItemDef& item, GTexture* texture, bool left, double y,
                   double minX = 100);
    void withTexture(ImageAsset* asset, const std::function<void(GTexture*)>& show);
    void showToken(MineTile* tile, const std::string& text, double scale, bool verticalLayout, double y,
                   double seconds);
    void rise(GNode* decal, double y, double seconds);
    void forEachCell(const MineTile& anchor, int columns, int rows, const std::function<void(MineTile&)>& call) const;
    void removeNpcAfterDelay(Npc* npc);

    WeakRef<Core> _core;
    WeakRef<MineLoader> _mineLoader;
    WeakRef<GTileMap> _maps[LAYERS];
    std::vector<Ref<GTile>> _shadows;
    WeakRef<GNode> _addonClips[3], // by `AddonLayer`
        _npcContainer, _npcDialogContainer, _beamContainer, _clods, _tutorialContainer, _devContainer;
    WeakRef<Character> _character;
    WeakRef<DecalContainerHD> _decalManager;
    WeakRef<DragableDecal> _draggableDecal;
    WeakRef<GSprite> _breakDecal, _cracks, _arrow;
    Ref<OffScreenIndicator> _offscreenIndicator;
    WeakRef<GTweenStep> _breakActuator, _breakAlphaActuator, _focusReturnTimer, _focusTween;
    WeakRef<GTweenStep> _wordsTimer; // runs while words are read
    std::vector<Ref<TileView>> _views; // by the tile's index
    std::vector<WeakRef<TileView>> _visibleUiTiles;
    std::vector<WeakRef<MineTile>> _beamEmitters, _beamSensors;
    struct DraggingDecal {
        WeakRef<GNode> decal;
        int x, y;
    };
    std::vector<DraggingDecal> _draggingUI;
    Callback<> _renderCallback;
    int _breakStaminaCost = 0, _refunded = 0;
    std::optional<GPoint> _pressed; // where the finger came down on the ground
    bool _rendering = false, _isFocus = false, _isDraggingUI = false, _refreshingEmitters = false,
         _interactivityDisabled = false, _isBeaconActionFocus = false;
};
