#pragma once
#include "engine/components/GRenderable.h"
#include "engine/context/GBlendMode.h"
#include "engine/tilemap/GTile.h"
#include <vector>

/// A grid of tiles, centred on its node. Draws only the cells in view, and plays its tiles' frames.
class GTileMap : public GRenderable {
public:
    void setSize(int columns, int rows, double tileWidth, double tileHeight); // empties the map
    int getColumns() const { return _columns; }
    int getRows() const { return _rows; }

    GTile* getTile(int index) const; // index = x + y * columns; null: empty or outside
    void setTile(int index, GTile* tile); // null empties
    GTile* getTile(int x, int y) const;
    void setTile(int x, int y, GTile* tile);

    // Pixels around the view in which cells are drawn all the same
    double horizontalMargin = 0, verticalMargin = 0;
    GBlendMode blendMode = GBlendMode::NORMAL;

    void render(GCamera& camera, bool useMatrix) override;
    /// With mouse input on its node the map is hit everywhere in its camera's view.
    void captureMouseInput(GMouseInput& input) override;

protected:
    void onDispose() override;

private:
    void fill(int x, int y, const GTile& like, GTile* from, GTile* to);
    int _columns = 0, _rows = 0;
    double _tileWidth = 0, _tileHeight = 0;
    std::vector<Ref<GTile>> _tiles;
};
