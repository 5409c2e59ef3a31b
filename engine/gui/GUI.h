#pragma once
#include "engine/components/GRenderable.h"

class GUIElement;

/// Shows a tree of GUI elements. It takes input when its node does.
class GUI : public GRenderable {
public:
    void init() override;
    GUIElement* getRoot() const { return _root.get(); } // its name is "root"
    void setRoot(GUIElement* value);
    const GRectangle& getBoundsRectangle() const { return _bounds; }
    void setBounds(const GRectangle& bounds);
    void invalidate(); // lays the whole tree out now
    /// Draws at the node's place in place of the bounds' own.
    void setUseNodePosition(bool value);
    GRectangle getPlacedBounds() const; // where the root's parent would lie

    void render(GCamera& camera, bool useMatrix) override;
    void captureMouseInput(GMouseInput& input) override;

protected:
    void onDispose() override;

private:
    Ref<GUIElement> _root;
    GRectangle _bounds, _placed;
    bool _useNodePosition = false;
};
