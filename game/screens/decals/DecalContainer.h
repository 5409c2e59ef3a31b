#pragma once
#include "engine/geom/GRectangle.h"
#include "engine/node/GNode.h"
#include "engine/node/GNodePool.h"
#include "engine/tween/RunningTween.h"
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

class Core;
class GTextFormat;
class GTexture;
class GTweenStep;
class GUI;
class GUIElement;
class GTextureTextRenderer;
class IMurroCameraController;
class ParticleBase;
class ParticleLootImpact;
class TweenController;
struct ItemDef;

/// A layer of short-lived pictures over a screen: rewards that jump out of a tile and fly to their counter, floating
/// texts, a hint's bubble, a fade to black. It only shows; amounts are changed by whoever calls it.
///
/// The core has four of them, the mine one of its own. All works in the units of the layer's node.
class DecalContainer : public GComponent {
public:
    static inline bool massDigging = false; // a tester's tool digs more than there are decals
    static bool decalTargetIsInTopMenu(const std::string& type, int id);
    static bool decalTargetIsInBottomMenu(const std::string& type, int id);

    /// Makes all its nodes in advance. Shipped files and fonts must be there.
    void setup(Core* core);

    // Rewards
    /// Jumps out, bounces for a second, then flies. From the `mine`, place and offset are in the mine's units.
    GNode* createDrops(GTexture* texture, double x, double y, double offsetX, double offsetY, double scaleX,
                       double scaleY, const ItemDef& item, GUIElement* target, bool mine = false);
    // rests until `createDropsEnd`
    GNode* createStaticDrops(GTexture* texture, double x, double y, double scaleX, double scaleY);
    /// Ends a drop and starts its flight, on the layer that the target belongs to.
    void createDropsEnd(GNode* decal, const ItemDef& item, double scaleX, double scaleY, GTexture* texture,
                        GUIElement* target, bool mine = false, bool showText = true);
    /// The flight to the target, or a rise and fade without one, and the amount beside it.
    void createDropCount(double x, double y, const ItemDef& item, double scaleX, double scaleY, GTexture* texture,
                         GUIElement* target, bool mine = false, bool showText = true);
    void startImpact(int x, int y, double width); // the ring around a counter

    // Decals that their caller moves and removes, found again by an id
    GNode* createSpriteDecal(const std::string& textureId, double x, double y, const std::string& decalId = "",
                             double rotation = 0);
    GNode* createTextDecal(const std::string& text, double x, double y, const std::string& decalId = "");
    void removeDecals(std::vector<std::string>& ids); // empties the list
    void removeDecalsByPrefix(const std::string& prefix);

    // Effects that run by themselves
    GNode* createTokenDecal(double x, double y, const std::string& text, GTexture* texture, double scale = 1,
                            bool verticalLayout = false);
    void createFireworkDecal(GTexture* texture, double x, double y, int dx, int dy);
    void storeBuilding(GTexture* texture, double x, double y, double offsetX, double offsetY);

    // Speech bubble and dark screen
    /// The bubble keeps its size on the screen: the camera's zoom and dense screens don't shrink it.
    static double getBubbleScale(IMurroCameraController* camera);
    /// How far words of that width must move to be wholly seen; 0: not at all, or they are too wide.
    static double getShiftIntoView(IMurroCameraController& camera, double x, double width);
    /// The same for a bubble. It may lie below buttons where its tip wouldn't reach who speaks at `x` otherwise.
    static double getBubbleShift(IMurroCameraController& camera, double x, double width, double scale);
    /// How far what begins at `top` must move down to be seen below the bar that lies over the screen.
    static double getHiddenByBar(const Core& core, const IMurroCameraController& camera, double top);
    static void pointTip(GUIElement& bubble, double scale); // down to who speaks, wherever the bubble has moved
    void showDialog(double x, double y, const std::string& text, double time = 2, GTextFormat* format = nullptr);
    void hideDialog();
    void showDarkScreen(const Callback<>& callback);
    void hideDarkScreen();

    /// Takes a decal off the layer; what should have followed its tweens happens now. With a target it has arrived.
    void animate(GNode* decal, GTweenStep* tween, const Callback<>& callback = {}); // until it ends or the decal goes
    void removeDecal(GNode* decal, GUIElement* target = nullptr);
    void removeAll();

protected:
    virtual IMurroCameraController* getMineCamera() const;
    virtual IMurroCameraController* getUiCamera() const;
    virtual DecalContainer* getDecalManagerUIFromCore() const;
    Core* getCore() const { return _core; }
    void onDispose() override;

private:
    /// How a drop moved so far: it sounds where it turns.
    struct LootDecalStruct {
        enum Direction { UNKNOWN, RISING, FALLING };
        double prev_y = 0;
        Direction direction = UNKNOWN;
        double last_bounce = 0;
    };
    struct Impact {
        WeakRef<GUIElement> target;
        WeakRef<ParticleLootImpact> emitter;
    };
    bool isAlive() const { return getNode(); }
    void createDialog();
    void createDarkScreen();
    GUI* createGui(const std::string& name);
    void fadeDarkScreen(double alpha, const Callback<>& callback);
    GNode* take(GNodePool* pool, GTexture* texture, double x, double y, double scaleX, double scaleY);
    static GTextureTextRenderer& writeText(GNode* decal, const std::string& words);
    static double getTextScale();
    GRectangle findRoom(double x, double y, double width, double height) const;
    template<class T> T* createEmitter(double x, double y) {
        T* emitter = GNode::createWithComponent<T>();
        emitter->getNode()->setPosition(x, y);
        getNode()->addChild(emitter->getNode());
        return emitter;
    }
    void onBounce(GNode* decal, GTexture* texture);
    static bool hideWithoutTexture(GNode* decal, GTexture* texture);
    void flyTo(GNode* decal, GTexture* texture, GUIElement* target);
    void shine(GNode* drop, const ItemDef& item);
    void showAmount(double x, double y, const ItemDef& item, double scaleX, double scaleY);
    void greetTarget(GUIElement* target);
    void stopGlowing(GUIElement* target);
    void createFireworkDecalEnd(GNode* decal, GTexture* texture, int dx, int dy);
    void stopParticles(ParticleBase* emitter);
    void removeParticles(GNode* node);
    void stopAllParticles();
    void playClaimSound();

    WeakRef<Core> _core;
    std::map<std::string, WeakRef<GNode>> lookUp; // decals by their id
    Ref<GNodePool> spriteDecalPool, textDecalPool, dropDecalPool, lootDecalPool, tokenDecalPool;
    WeakRef<GUI> _dialog, _darkScreen;
    WeakRef<GUIElement> _dialogElement;
    RunningTween _dialogActuator; // hides the bubble
    RunningTween _darkScreenTween;
    std::vector<Impact> _particles; // at most one for a target
    Ref<TweenController> _tweenController;
    std::unordered_map<GNode*, LootDecalStruct> _decalStruct;
    std::map<GNode*, GRectangle> _amounts; // that are shown, and where
};

/// The layer under the newer camera: the core's for the top and bottom menu, and the mine's.
class DecalContainerHD : public DecalContainer {
protected:
    IMurroCameraController* getUiCamera() const override;
    DecalContainer* getDecalManagerUIFromCore() const override;
};
