/*
 * Shows loot as short-lived decals: a drop bounces out, flies to its counter or fades, and its
 * amount is written beside it. The nodes come from pools which setup() makes together with the
 * tween controller, so it has to run before any decal is asked for. A drop goes from createDrops()
 * through createDropsEnd() to createDropCount(), in the mine on a layer of the UI, and on arrival
 * removeDecal() lets the target light up. Meanwhile `_decalStruct` follows the bounces, `_amounts`
 * the places of the labels and `_particles` the sparks at the targets.
 */
#include "game/screens/decals/DecalContainer.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/components/GSprite.h"
#include "engine/components/GText.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/textures/GTextureShare.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/media/particles/ParticleBase.h"
#include "game/media/sound/SoundManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/decals/TweenController.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

static const Register<DecalContainer, GComponent> layer("DecalContainer");
static const Register<DecalContainerHD, DecalContainer> layerHD("DecalContainerHD");

namespace {

constexpr int POOL_SIZE = 100;
// In seconds, shared by the picture and its trail of particles so that both arrive together.
constexpr double FLIGHT = 0.7;
constexpr const char* FONT = "murro_outline"; // read on every ground

// Looks at the node itself, then at its first child. The layouts in setup() must keep the picture
// first and the text second, as textOf() takes the second child.
GSprite* pictureOf(GNode* decal) {
    if (GSprite* own = decal->getComponent<GSprite>()) return own;
    GNode* child = decal->getChildAt(0);
    return child ? child->getComponent<GSprite>() : nullptr;
}

// Null for decals from the sprite and drop pools, which have no text; writeText() and the loot
// methods use the result unchecked.
GText* textOf(GNode* decal) {
    if (GText* own = decal->getComponent<GText>()) return own;
    GNode* child = decal->getChildAt(1);
    return child ? child->getComponent<GText>() : nullptr;
}

Ref<GNodePool> createPool(const std::string& xml) {
    return make<GNodePool>(GXmlPrototypeParser::fromXml(xml, "decals"), POOL_SIZE, POOL_SIZE);
}

} // namespace

/// The same size in hand and on a desk, where the mine is seen from further away.
double DecalContainer::getTextScale() { return ScreenShape::MOBILE_SCREEN ? 0.6 : 0.5; }

GTextureTextRenderer& DecalContainer::writeText(GNode* decal, const std::string& words) {
    GText& text = *textOf(decal);
    // A node from the pool keeps its font, so this is needed just on first use. The automatic size
    // must be on before anyone measures the text, as showAmount() does.
    if (!text.getRenderer().getTextureFont()) text.setFont(FONT);
    text.getRenderer().setAutoSize(true);
    text.setText(words);
    return text.getRenderer();
}

/// Of these materials the top menu shows how many he has.
static bool hasCounter(int id) {
    return id == ItemId::ITEM_COIN || id == ItemId::ITEM_GEM || id == ItemId::TOWER_MATERIAL_COIN ||
           id == ItemId::TOWER_MATERIAL_CROWN;
}

// Every material is in at least one of the two menus. STORYPASS_MATERIAL has no counter and so
// gets a yes from both methods; who needs a single answer has to ask here first.
bool DecalContainer::decalTargetIsInTopMenu(const std::string& type, int id) {
    if (type == ItemType::MATERIAL) return hasCounter(id) || id == ItemId::STORYPASS_MATERIAL;
    return type == ItemType::EVENTPASS_XP || type == ItemType::SYSTEM;
}

bool DecalContainer::decalTargetIsInBottomMenu(const std::string& type, int id) {
    if (type == ItemType::MATERIAL) return !hasCounter(id);
    return type == ItemType::MURRO_SKIN || type == ItemType::TABLET || type == ItemType::TOKEN ||
           type == ItemType::USABLE;
}

IMurroCameraController* DecalContainer::getMineCamera() const { return _core ? _core->getMineCamera() : nullptr; }
IMurroCameraController* DecalContainer::getUiCamera() const { return _core ? _core->getUiCamera() : nullptr; }
DecalContainer* DecalContainer::getDecalManagerUIFromCore() const {
    return _core ? _core->getDecalManagerUI() : nullptr;
}
IMurroCameraController* DecalContainerHD::getUiCamera() const {
    return getCore() ? getCore()->getUiCameraNew() : nullptr;
}
DecalContainer* DecalContainerHD::getDecalManagerUIFromCore() const {
    return getCore() ? getCore()->getDecalManagerUIHD() : nullptr;
}

void DecalContainer::setup(Core* core) {
    _core = core;
    spriteDecalPool = createPool("<node><GSprite/></node>");
    textDecalPool = createPool("<node><GText/></node>");
    dropDecalPool = createPool("<node><node><GSprite/></node></node>");
    // The picture hangs 48 below the decal's own place; shine() counts on the same 48 to put its
    // light behind it.
    lootDecalPool = createPool("<node><node y=\"48\" scaleX=\"0.8\" scaleY=\"0.8\"><GSprite/></node><node "
                               "scaleX=\"0.5\" scaleY=\"0.5\"><GText/></node></node>");
    tokenDecalPool = createPool("<node><node x=\"12\" y=\"8\" scaleX=\"0.5\" scaleY=\"0.5\"><GSprite/></node><node "
                                "scaleX=\"0.4\" scaleY=\"0.4\"><GText/></node></node>");
    createDialog();
    createDarkScreen();
    _tweenController = make<TweenController>();
}

GUI* DecalContainer::createGui(const std::string& name) {
    GUI* gui = GNode::createWithComponent<GUI>(name);
    getNode()->addChild(gui->getNode());
    return gui;
}

// Taking and removing decals

GNode* DecalContainer::take(GNodePool* pool, GTexture* texture, double x, double y, double scaleX, double scaleY) {
    // Null when the pool has nothing to give, so callers must check. Alpha, scale, rotation and
    // visibility are set back because the last use may have left the node faded, grown or hidden.
    // An old text is not cleared here; that is up to the caller.
    GNode* decal = pool->getNext();
    if (!decal) return nullptr;
    decal->setVisible(true);
    decal->setAlpha(1);
    decal->setRotation(0);
    decal->setPosition(x, y);
    decal->setScale(scaleX, scaleY);
    if (GSprite* sprite = pictureOf(decal)) sprite->setTexture(texture);
    getNode()->addChild(decal);
    return decal;
}

// A decal may have several tweens at once. Going through the controller is what lets removeDecal()
// and removeAll() stop them by node.
void DecalContainer::animate(GNode* decal, GTweenStep* tween, const Callback<>& callback) {
    _tweenController->addTween(decal, tween, callback);
}

/// A decal whose texture was freed meanwhile vanishes; it stays taken until its tweens end.
bool DecalContainer::hideWithoutTexture(GNode* decal, GTexture* texture) {
    if (texture) return false;
    decal->setVisible(false);
    return true;
}

// Used both for arrival and for plain removal: with a target it also greets it. A null decal ends
// the call before that, whereas one already disposed of skips the cleaning but still lets the
// target be greeted.
void DecalContainer::removeDecal(GNode* decal, GUIElement* target) {
    if (!isAlive() || !decal) return;
    if (!decal->isDisposed()) {
        // Held, because the steps below take the node out of its parent, the table and the tweens,
        // and it must outlive them all.
        Ref<GNode> held = decal;
        if (decal->getParent() == getNode()) getNode()->removeChild(decal);
        std::erase_if(lookUp, [&](const auto& entry) { return entry.second == decal; });
        _tweenController->stopTweens(decal);
        // What followed its tweens may already use this node for another decal.
        if (!decal->getParent()) decal->setActive(false);
    }
    if (target) greetTarget(target);
}

void DecalContainer::removeAll() {
    if (!isAlive() || !_tweenController) return;
    _tweenController->stopAllTweens();
    for (const Ref<GNode>& node : _tweenController->getNodes()) removeDecal(node);
    stopAllParticles();
    // Otherwise new labels would keep making room for ones that are gone.
    _amounts.clear();
}

void DecalContainer::onDispose() {
    _decalStruct.clear();
    // The controller and the pools are still null if setup() never ran.
    if (_tweenController) _tweenController->dispose();
    for (Ref<GNodePool>* pool : {&spriteDecalPool, &textDecalPool, &dropDecalPool, &lootDecalPool, &tokenDecalPool})
        if (*pool) (*pool)->dispose();
    GComponent::onDispose();
}

// Rewards

GNode* DecalContainer::createStaticDrops(GTexture* texture, double x, double y, double scaleX, double scaleY) {
    // Starts no tween, so the decal stays where it is until it is passed to removeDecal().
    if (!isAlive()) return nullptr;
    if (!lootDecalPool) {
        MurroError::warning("DecalContainer.createStaticDrops", "dropLootDecalPool == null");
        return nullptr;
    }
    GNode* decal = take(lootDecalPool, texture, x, y, scaleX, scaleY);
    if (decal) textOf(decal)->setText("");
    return decal;
}

GNode* DecalContainer::createDrops(GTexture* texture, double x, double y, double offsetX, double offsetY, double scaleX,
                                   double scaleY, const ItemDef& item, GUIElement* target, bool mine) {
    if (!isAlive()) return nullptr;
    if (!lootDecalPool) {
        MurroError::warning("DecalContainer.createDrops", "dropLootDecalPool == null");
        return nullptr;
    }
    // A drop in the mine looks as large as one on the screen, whatever the mine's zoom.
    double zoom = mine && getMineCamera() && getUiCamera() ? getUiCamera()->getZoom() / getMineCamera()->getZoom() : 1;
    GNode* decal = take(lootDecalPool, texture, x, y, scaleX * zoom, scaleY * zoom);
    if (!decal) {
        // Mass digging may well use up the pool, so it goes without a warning there.
        if (!massDigging) MurroError::warning("createDrops", "dropDecalPool.getNext() == null");
        return nullptr;
    }
    textOf(decal)->setText("");
    shine(decal, item);
    animate(decal, GTween::create(decal, 1)->to("x", x + offsetX * zoom));
    // Must stand before the tween of y starts, since onBounce() does nothing for a decal without
    // an entry. createDropsEnd() takes it out again.
    _decalStruct[decal] = {y};
    GTextureShare picture = GTextureShare::found(texture); // stays while it flies
    // The target can vanish while the drop bounces. The weak reference is null then, and the drop
    // fades instead of flying.
    WeakRef<GUIElement> aim = target;
    // The end hangs on this tween alone, so it runs once although x moves for the same second. At
    // zoom 1 a drop at y 300 starts at 280, is drawn up towards 300 - offsetY and comes to rest at
    // 350. The end gets the scale without the zoom, because the flight takes place on the screen.
    animate(decal,
            GTween::create(decal, 1)
                ->from("y", y - 20)
                ->curveTo("y", y - offsetY * zoom, y + 50, GBounce::easeOut)
                ->onUpdate(bind(this, [=, this] { onBounce(decal, picture.get()); })),
            bind(this, [=, this] { createDropsEnd(decal, item, scaleX, scaleY, picture.get(), aim, mine); }));
    return decal;
}

/// A piece of a treasure is the event of a mine: it comes in a golden light, which stays with it for the second in which
/// it jumps or rises.
void DecalContainer::shine(GNode* drop, const ItemDef& item) {
    constexpr double LARGER = 0.7, MIDDLE = 48; // of the drop's scale; of its picture, below its place
    if (item.type != ItemType::ARTIFACT) return;
    double scale = drop->getScaleX() * LARGER;
    GNode* light =
        take(spriteDecalPool, GTextureManager::getTexture("reward_glow"), drop->getX(), drop->getY(), scale, scale);
    if (!light) return;
    // The light was added last and would cover the drop.
    getNode()->putChildToFront(drop);
    animate(light,
            GTween::create(light, 1)
                ->to("rotation", std::numbers::pi / 3)
                ->onUpdate(bind(this,
                                [=] {
                                    // Follows the drop on each update, scaled like the layout: at
                                    // a scale of 0.5 it sits 24 below the drop's place. It takes
                                    // over the alpha too, so it fades with a drop that rises and
                                    // fades.
                                    light->setPosition(drop->getX(), drop->getY() + MIDDLE * drop->getScaleY());
                                    light->setAlpha(drop->getAlpha());
                                })),
            bind(this, [=, this] { removeDecal(light); }));
}

// Finds the turning points by comparing y with that of the last update; y grows downwards, so a
// smaller one means rising. The first update merely sets the direction.
void DecalContainer::onBounce(GNode* decal, GTexture* texture) {
    auto found = _decalStruct.find(decal);
    if (hideWithoutTexture(decal, texture) || found == _decalStruct.end()) return;
    LootDecalStruct& drop = found->second;
    double y = decal->getY();
    auto turned = [&](LootDecalStruct::Direction now) {
        // The last small hops stay silent: a turn at 350 after one at 330 sounds, one at 345 after
        // 350 does not. The place is noted either way, so each hop is measured from the turn
        // before it.
        if (std::abs(y - drop.last_bounce) >= 15) playClaimSound();
        drop.last_bounce = y;
        drop.direction = now;
    };
    if (drop.direction == LootDecalStruct::UNKNOWN)
        drop.direction = y < drop.prev_y ? LootDecalStruct::RISING : LootDecalStruct::FALLING;
    else if (drop.direction == LootDecalStruct::RISING && y > drop.prev_y) turned(LootDecalStruct::FALLING);
    else if (drop.direction == LootDecalStruct::FALLING && y < drop.prev_y) turned(LootDecalStruct::RISING);
    drop.prev_y = y;
}

void DecalContainer::createDropsEnd(GNode* decal, const ItemDef& item, double scaleX, double scaleY, GTexture* texture,
                                    GUIElement* target, bool mine, bool showText) {
    // First of all, so that none of the early returns below leaves an entry for a node that will
    // be used again.
    _decalStruct.erase(decal);
    if (!texture || texture->isDisposed()) return removeDecal(decal);
    if (!isAlive()) return;
    if (_core && !_core->getPlayerSettings()->isEnabledParticleEffects()) {
        // Without effects nothing flies to the target, so removeDecal() will not greet it. The
        // screens are told of the arrival here instead, and the picture just rises and fades
        // without its amount.
        if (target && _core->getScreenManager()) _core->getScreenManager()->onEndDecal(target);
        target = nullptr;
        showText = false;
    }
    if (!decal || decal->isDisposed()) return;
    DecalContainer* flightLayer = this;
    if (mine) {
        bool inMenu =
            decalTargetIsInTopMenu(item.type, item.object_id) || decalTargetIsInBottomMenu(item.type, item.object_id);
        // What belongs in a menu flies on the UI layer that goes with this one, which for the HD
        // container is the HD layer; the rest uses the plain UI layer. Outside the mine the drop
        // stays on its own layer.
        flightLayer = inMenu ? getDecalManagerUIFromCore() : _core ? _core->getDecalManagerUI() : nullptr;
        if (flightLayer && getUiCamera() && flightLayer->getUiCamera()) { // as large as it was
            // If this layer's UI camera has zoom 1 and the other's 0.5, the factor is 2, and a
            // scale of 0.6 becomes 1.2.
            double zoom = getUiCamera()->getZoom() / flightLayer->getUiCamera()->getZoom();
            scaleX *= zoom;
            scaleY *= zoom;
        }
    }
    if (flightLayer)
        flightLayer->createDropCount(decal->getX(), decal->getY(), item, scaleX, scaleY, texture, target, mine,
                                     showText);
    // The flight has a decal of its own by now. Without a layer to fly on, the drop simply goes.
    removeDecal(decal);
}

void DecalContainer::createDropCount(double x, double y, const ItemDef& item, double scaleX, double scaleY,
                                     GTexture* texture, GUIElement* target, bool mine, bool showText) {
    if (!isAlive()) return;
    if (!lootDecalPool) return MurroError::warning("DecalContainer.createDropCount", "dropLootDecalPool == null");
    IMurroCameraController *mineCamera = getMineCamera(), *uiCamera = getUiCamera();
    if (mine && mineCamera && uiCamera) {
        const GViewport& view = uiCamera->getViewport();
        double zoom = mineCamera->getZoom() / uiCamera->getZoom();
        // From the mine to the screen: the distance from the mine camera, scaled, then counted
        // from the middle of the view. With zooms 2 and 1, the camera at 500 and a view from 0 to
        // 2000, a drop at 600 lands at 2 * 100 + 1000 = 1200.
        x = zoom * (x - mineCamera->getContextCamera().x) + (view.screenLeft + view.screenRight) / 2;
        y = zoom * (y - mineCamera->getContextCamera().y) + (view.screenTop + view.screenBottom) / 2;
    }
    if (GNode* decal = take(lootDecalPool, texture, x, y, scaleX, scaleY)) {
        textOf(decal)->setText("");
        // A target whose place is not finite cannot be flown to and is treated like none.
        if (target && std::isfinite(target->getWorldLeft())) flyTo(decal, texture, target);
        else {
            shine(decal, item);
            GTextureShare picture = GTextureShare::found(texture); // stays while it flies
            animate(decal,
                    GTween::create(decal, 1)
                        ->to("y", y - 100)
                        ->to("alpha", 0, GCubic::easeIn)
                        ->onUpdate(bind(this, [=] { hideWithoutTexture(decal, picture.get()); })),
                    bind(this, [=, this] { removeDecal(decal); }));
        }
    }
    // Uses the converted place, and comes even if the pool had no node left for the picture.
    if (showText) showAmount(x, y, item, scaleX, scaleY);
}

void DecalContainer::flyTo(GNode* decal, GTexture* texture, GUIElement* target) {
    double x = decal->getX(), y = decal->getY();
    double toX = target->getWorldLeft() + target->getFinalWidth() / 2,
           toY = target->getWorldTop() + target->getFinalHeight() / 2;
    // From below it flies in a higher arc and ends above the counter.
    bool fromBelow = y >= toY;
    // A drop at 900 with its target's middle at 200 curves by way of 650 and ends at 75; one at
    // 100 with the target at 800 curves by way of -25 and ends at 800.
    double endY = fromBelow ? toY - 125 : toY;
    GTextureShare picture = GTextureShare::found(texture); // stays while it flies
    WeakRef<GUIElement> aim = target;
    animate(decal,
            GTween::create(decal, FLIGHT)->curveTo("y", fromBelow ? y - 250 : y - 125, endY)->onUpdate(bind(this, [=] {
                hideWithoutTexture(decal, picture.get());
            })));
    // Both tweens last equally long, and this one carries the arrival: the decal goes and the
    // target, if it still exists, is greeted.
    animate(decal, GTween::create(decal, FLIGHT)->to("x", toX), bind(this, [=, this] { removeDecal(decal, aim); }));

    auto* trail = createEmitter<ParticleLootFlight>(x, y + 125);
    WeakRef<ParticleBase> emitter = trail;
    // Grows over three quarters of the flight. This tween does not go through the controller, so
    // stopping the node's tweens there leaves it running.
    GTween::create(trail->getParticleSystem(), 0.525)->to("emission", 100, GQuad::easeOut);
    animate(trail->getNode(),
            GTween::create(trail->getNode(), FLIGHT)->curveTo("y", fromBelow ? y - 125 : y + 100, endY));
    // The trail ends apart from the decal, through a weak reference, as the emitter may be gone
    // before its tween is.
    animate(trail->getNode(), GTween::create(trail->getNode(), FLIGHT)->to("x", toX),
            bind(this, [=, this] { stopParticles(emitter); }));
}

void DecalContainer::showAmount(double x, double y, const ItemDef& item, double scaleX, double scaleY) {
    if (!textDecalPool) return MurroError::warning("DecalContainer.createDropCount", "textDecalPool == null");
    constexpr double FIRST = 0.25, LAST = 0.8;
    // The label begins at a quarter of the drop's scale, but always grows to LAST itself, whatever
    // that scale was.
    GNode* label = take(textDecalPool, nullptr, x, y, scaleX * FIRST, scaleY * FIRST);
    if (!label) return;
    LoadersManager* loaders = _core ? _core->getLoadersManager() : nullptr;
    std::string name = loaders ? LocalizationManager::trans(loaders->getObjectNameLoc(item.object_id, item.type)) : "";
    GTextureTextRenderer& text = writeText(label, LanguageFormat::amountOf(name, item.amount));
    text.setHAlign(GHAlignType::CENTER);
    text.setVAlign(GVAlignType::MIDDLE);
    text.setLineSpace(-5);
    double width = text.getWidth();
    // Room is sought for the final size, before the label's own place is entered, or it would have
    // to avoid itself.
    GRectangle place = findRoom(x, y, width * LAST, text.getHeight() * LAST);
    _amounts[label] = place;
    x = place.x + place.width / 2;
    // Keeps the middle fixed while the label grows. A text 200 wide with its place at 100 takes up
    // 160 in the end, so its middle is 180; at a scale of 0.25 it starts at 155 and moves left to
    // 100.
    label->setPosition(x - width * 0.5 * label->getScaleX(), place.y);
    animate(label, GTween::create(label, 2)->to("alpha", 0, GCubic::easeIn));
    animate(label,
            GTween::create(label, 2)
                ->to("x", std::floor(place.x))
                ->to("scaleX", LAST)
                ->to("scaleY", LAST)
                ->ease(GQuad::easeOut),
            bind(this, [=, this] {
                // Frees the place for later labels.
                _amounts.erase(label);
                removeDecal(label);
            }));
}

/// On the screen, above the menu, and below those that are still read there; low on the screen above them.
GRectangle DecalContainer::findRoom(double x, double y, double width, double height) const {
    constexpr double MENU = 180;
    GRectangle place{x - width / 2, y, width, height};
    // Without a camera there is no lower limit, and the place is not kept within the sides either.
    double lowest = std::numeric_limits<double>::infinity();
    if (IMurroCameraController* camera = getUiCamera()) {
        const GViewport& view = camera->getViewport();
        // On a screen from 0 to 1000 a label 200 wide around 950 moves from 850 to 800. One wider
        // than the screen is held at the left edge.
        place.x = std::max(view.screenLeft, std::min(place.x, view.screenRight - width));
        lowest = view.screenBottom - MENU - height;
    }
    // Has to be asked before the next line moves the place up, or it would never be true.
    bool isUpwards = place.y > lowest;
    place.y = std::min(place.y, lowest);
    auto covers = [&](const auto& other) {
        const GRectangle& there = other.second;
        // Places that merely touch do not count as covered, so one set exactly against another is
        // free of it.
        return place.x < there.right() && there.x < place.right() && place.y < there.bottom() &&
               there.y < place.bottom();
    };
    // Each round steps past one label, and the number of rounds is limited so that the search ends
    // however they lie.
    for (size_t i = 0; i < _amounts.size(); ++i) {
        auto other = std::find_if(_amounts.begin(), _amounts.end(), covers);
        if (other == _amounts.end()) break;
        // Once the search goes up it stays so and cannot swing between two labels. With the limit
        // at 500, a label from 470 to 510 sends one of height 40 up to 430; a label from 300 to
        // 340 sends it down to 340.
        isUpwards |= other->second.bottom() > lowest;
        place.y = isUpwards ? other->second.y - height : other->second.bottom();
    }
    return place;
}

// Arrival

void DecalContainer::greetTarget(GUIElement* target) {
    // Told before the check below, so the screens hear of the arrival even if the target has been
    // disposed of or has no place.
    if (_core && _core->getScreenManager()) _core->getScreenManager()->onEndDecal(target);
    if (target->isDisposed() || !std::isfinite(target->getWorldLeft())) return;
    WeakRef<GUIElement> aim = target;
    GTween::create(target, 0.1)->to("alpha", 2)->onComplete(bind(this, [=, this] { stopGlowing(aim); }));
    if (auto* skin = dynamic_cast<GUITextureSkin*>(target->getSkin())) {
        skin->setScaleX(1.05);
        skin->setScaleY(1.05);
    }
    int x = int(std::floor(target->getWorldLeft() + target->getFinalWidth() / 2)),
        y = int(std::floor(target->getWorldTop() + target->getFinalHeight() / 2));
    double width = target->getFinalWidth();
    startImpact(x, y, width);
    // The second ring follows with the numbers taken above, so it does not need the target to be
    // there still.
    GTween::delay(0.06, bind(this, [=, this] { startImpact(x, y, width); }));
    playClaimSound();

    // Entries whose emitter has gone would otherwise keep their target from getting new sparks.
    std::erase_if(_particles, [](const Impact& impact) { return !impact.emitter; });
    // Several drops may reach one counter in quick succession: each brings its rings and sound,
    // but the sparks are not started again while the first ones are listed.
    if (std::any_of(_particles.begin(), _particles.end(),
                    [&](const Impact& impact) { return impact.target == target; }))
        return;
    auto* sparks = createEmitter<ParticleLootImpact>(x - 15, y - 15);
    WeakRef<ParticleLootImpact> emitter = sparks;
    _particles.push_back({target, emitter});
    GTween::delay(2, bind(this, [=, this] {
                      std::erase_if(_particles, [&](const Impact& impact) { return impact.emitter == emitter; });
                      stopParticles(emitter);
                  }));
}

// Takes back what greetTarget() set, the larger skin and the raised alpha. The target is null if
// it went away in between.
void DecalContainer::stopGlowing(GUIElement* target) {
    if (!target) return;
    if (auto* skin = dynamic_cast<GUITextureSkin*>(target->getSkin()))
        GTween::create(skin, 0.2)->to("scaleX", 1)->to("scaleY", 1)->ease(GQuad::easeOut);
    GTween::create(target, 0.4)->to("alpha", 1);
}

void DecalContainer::startImpact(int x, int y, double width) {
    // Also reached through a delay, by which time the container may be gone.
    if (!isAlive()) return;
    if (!dropDecalPool) return MurroError::warning("DecalContainer.startImpact", "dropDecalPool == null");
    GTexture* texture = GTextureManager::getTexture("kruh_mobily");
    GNode* ring = texture ? take(dropDecalPool, texture, x, y, 1, 1) : nullptr;
    if (!ring) return;
    // The ring starts at scale 1 and ends 1.2 times as wide as the target: for a width of 120 and
    // a texture 100 wide the scale is 1.44, which makes 144.
    double scale = width / (texture->getNativeWidth() * texture->getScaleFactor()) * 1.2;
    animate(ring,
            GTween::create(ring, 0.4)->to("alpha", 0)->to("scaleX", scale)->to("scaleY", scale)->ease(GQuad::easeIn),
            bind(this, [=, this] { removeDecal(ring); }));
}

void DecalContainer::playClaimSound() {
    if (_core && _core->getSoundManager()) _core->getSoundManager()->playSound(SoundManager::getRandomClaimSound());
}

// Particles

void DecalContainer::stopParticles(ParticleBase* emitter) {
    if (!emitter || !emitter->getNode()) return;
    emitter->stop();
    // The node outlives the stop by `energy` and may be disposed of in that time, hence the weak
    // reference.
    WeakRef<GNode> node = emitter->getNode();
    GTween::delay(emitter->getParticleSystem()->energy, bind(this, [=, this] { removeParticles(node); }));
}

void DecalContainer::removeParticles(GNode* node) {
    if (!isAlive() || !node) return;
    // Before the node is disposed of, so that no tween goes on with it. Emitters are not pooled
    // and therefore do not go through removeDecal().
    _tweenController->removeTweens(node);
    node->dispose();
}

void DecalContainer::stopAllParticles() {
    // The list is emptied first, so nothing can change it during the loop. It holds the sparks at
    // the targets; the trails of flyTo() are not in it.
    for (const Impact& impact : std::exchange(_particles, {})) stopParticles(impact.emitter);
}
