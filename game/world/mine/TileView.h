#pragma once
#include "base/Object.h"
#include "engine/tween/RunningTween.h"
#include <string>
#include <vector>

class AddonGClip;
class AnimatedAsset;
class Asset;
class GTexture;
class GTile;
class LoadersManager;
class MineLoader;
class MineTile;
class TiledAsset;

/// Where an addon lies: under the tile, in front of it, or over everything that can be dug.
enum class AddonLayer { BACKGROUND, FOREGROUND, STATIC };

/// How a tile looks: a cell for each layer of the mine, and the pictures for them. The renderer has one for each tile of
/// its floor, from the moment when the floor's pictures are chosen. Cells are made when they are first needed.
class TileView : public Object {
public:
    explicit TileView(MineTile* tile);
    const MineTile& getTile() const { return *_tile; }

    // Pictures, as the tile is now
    void updateAssets(std::vector<Ref<Asset>>* usedAssets = nullptr); // adds what the floor has to load
    Ref<AnimatedAsset> tileAsset, tileBreakAsset, backgroundAddonAsset, foregroundAddonAsset, staticAddonAsset,
        miscAsset, draggableAsset;
    Ref<TiledAsset> backgroundAsset;
    std::string backgroundAddonSpineAsset, foregroundAddonSpineAsset, staticAddonSpineAsset;

    // Cells
    void updateRenderers();
    Ref<GTile> tileRenderer, backgroundRenderer, backgroundAddonRenderer, backgroundAddonOverrideRenderer,
        foregroundAddonRenderer, staticAddonRenderer, fogRenderer, miscRenderer, draggableRenderer, uiRenderer,
        miniGameRenderer, diggingQueueRenderer;
    int getDragSizeX() const { return _dragSizeX; } // in cells
    int getDragSizeY() const { return _dragSizeY; }

    // What moves
    void uncover(); // the hero digs: one sees what lies below
    void turnThing(bool left);
    double getSwitchTime() const; // seconds that its lever takes; 0: it has one picture

    // Marks for the player
    void updateStaminaUI(); // red when the player can't afford it
    void setUi(bool visible, double alpha, int autoFadeMilliseconds);
    void showDiggingQueueUISelected(int indexInQueue, bool withAnimation = false);
    void showDiggingQueueUIRemoved();
    void hideDiggingQueueUI();

protected:
    void onDispose() override;

private:
    /// One of the three places for addons, with what is drawn there.
    struct Addon {
        AddonLayer layer;
        int id;
        Ref<AnimatedAsset>& asset;
        std::string& spine;
        WeakRef<AddonGClip>& clip;
        Ref<GTile>& renderer;
    };
    Addon backgroundAddon();
    Addon foregroundAddon();
    Addon staticAddon();
    Ref<AnimatedAsset> generateTileAsset(int columns, int rows, const std::string& mobileAsset, int frames, int message,
                                         bool horizontalFlip = false, bool verticalFlip = false, int rotation = 0);
    Ref<AnimatedAsset> generateMiscAsset();
    LoadersManager& tables() const;
    MineLoader& floor() const;
    void updateBackground();
    void updateTile();
    void updateAddon(const Addon& addon, bool visible);
    void updateFog();
    void updateDraggable();
    void updateMisc();
    void updateUI();
    void updateNpc();
    bool needsCell(Ref<GTile>& cell, bool drawn);

    const Ref<MineTile> _tile;
    WeakRef<AddonGClip> _backgroundAddonClip, _foregroundAddonClip, _staticAddonClip;
    bool _uiAutoFade = false;
    int _dragSizeX = 0, _dragSizeY = 0;
    RunningTween _uiAutoFadeTween, _diggingQueueTween;
    WeakRef<GTexture> _currentEnergyTexture;
};
