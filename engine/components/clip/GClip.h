#pragma once
#include "engine/components/GRenderable.h"
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/GClipRenderState.h"
#include "engine/components/clip/GClipType.h"
#include "engine/components/clip/animation/AnimationState.h"
#include "engine/components/clip/atlas/GAtlasTextureLoader.h"
#include "engine/components/clip/attachment/GAtlasAttachmentLoader.h"
#include "engine/context/IGContext.h"
#include "engine/geom/GPoint.h"
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// Plays a skeleton clip on its node. Clips of one id share the document, the atlas and the textures; each has a pose
/// of its own.
///
///     GClip* clip = GNode::createWithComponent<GClip>();
///     clip->setup("chest", atlasText, texture);
///     clip->addStructureLoaded("chest", json);
///     clip->setActiveStructure("chest", "opening", false);
///
/// Whoever removes a clip for good calls `disposeResources`, then disposes it. What other clips still use stays.
class GClip : public GRenderable {
public:
    void init() override;

    // Set-up. An empty id throws an `Exception`.
    void setup(const std::string& id, std::string_view atlasText, GTexture* texture,
               const std::string& defaultAnimation = "");
    void setupLoaded(const std::string& id, std::string_view atlasText, GTexture* texture,
                     const std::string& defaultAnimation = "") {
        setup(id, atlasText, texture, defaultAnimation);
    }
    void setupCustom(); // pictures come from the preview textures
    void addStructureLoaded(const std::string& id, std::string_view json);
    /// Shows the structure last added under the id. An unknown animation gives the first one; they start at a random
    /// time within a second, so that clips side by side don't move in step. Null: no such structure, or shown already.
    ClipStructure* setActiveStructure(const std::string& id, const std::string& animation, bool loop = true,
                                      int clipType = GClipType::FLASH);
    ClipStructure* getActiveStructure() const { return _activeStructure.get(); }
    static std::map<std::string, Ref<ClipStructure>>& getStructures();
    std::string getAnimationType(const std::string& id, const std::string& animation) const; // "loop" when unknown

    // Animation
    void setAnimation(const std::string& name, bool loop = true);
    void resetAnimation(bool loop = true); // from its start
    void play();
    void pause();
    bool isPaused() const { return _paused; }
    void update(double deltaMilliseconds);
    const std::string& getActiveAnimation() const { return _selectedAnimation; }
    AnimationState* getActiveAnimationState() const { return _activeState.get(); }
    Listeners* OnStart() const; // null before a structure is active
    Listeners* OnComplete() const;
    Listeners* OnEnd() const;
    void clearAnimationStates();

    // Symbols
    Symbol* getSymbolByName(const std::string& name) const;
    const std::vector<Ref<Symbol>>* getAllSymbols() const;
    void removeSymbolByName(const std::string& name);
    void updateWorldTransform();
    void setAttachment(const std::string& slotName, const std::string& attachmentName);
    void setSkin(const std::string& name); // renames the skin of every known structure

    // Bounds, in the node's own units
    void setBounds(int x, int y, int width, int height); // structures no longer replace them
    GRectangle getBounds() const { return {bounds_x, bounds_y, bounds_w, bounds_h}; }
    bool getBounds(GRectangle& bounds) const override;
    bool hitTest(double x, double y) const override;
    void captureMouseInput(GMouseInput& input) override;
    GPoint& addPivot(int x, int y);
    const GPoint* getPivot(int index) const; // null past the end

    // Drawing
    void render(GCamera& camera, bool useMatrix) override;
    void render(); // where its node stands
    void addRenderState(GClipRenderState* state);
    GClipRenderState* getRenderState(const std::string& id) const;
    void removeRenderState(const std::string& id);
    void removeAllrenderStates() { _renderStates.clear(); }
    void setRenderStates(const std::vector<Ref<GClipRenderState>>& states) { _renderStates = states; }
    void setCustomRescale(double value); // larger or smaller pictures at the same places
    double getCustomRescale() const { return _customScale; }
    GTexture* getTexture() const;
    GAtlasTextureLoader* getAtlas() const { return _atlasLoader.get(); }
    const std::string& getId() const { return _id; }

    // What clips share. Each of these leaves alone what another living clip uses; that one's end then frees it.
    void disposeResources();
    void disposeStructures();
    static void disposeStaticResources(const std::string& id);
    static void disposeAll();

    bool visible = true; // off: neither animated nor drawn
    double bounds_x = 0, bounds_y = 0, bounds_w = 0, bounds_h = 0;
    std::vector<GPoint> pivots;

protected:
    void onDispose() override;

private:
    struct Pass {
        double rotation;
        bool turns;
        double scaleX, scaleY, x, y;
        GColor color;
    };
    void renderFlash(IGContext& context, const Pass& pass) const;
    void renderSpine(IGContext& context) const;
    void leaveShared();

    Ref<GAtlasAttachmentLoader> _attachmentLoader;
    Ref<GAtlasTextureLoader> _atlasLoader;
    Ref<AnimationState> _activeState;
    Ref<ClipStructure> _activeStructure;
    std::vector<Ref<AnimationState>> _animationStates;
    std::string _selectedAnimation, _id;
    std::vector<Ref<GClipRenderState>> _renderStates;
    bool _paused = false, bounds_overriden = false;
    int _clipType = GClipType::FLASH;
    double _customScale = 1;
};
