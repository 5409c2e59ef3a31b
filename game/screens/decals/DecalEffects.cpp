// What a layer of decals shows besides rewards.
#include "base/Random.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/MurroError.h"
#include "engine/Engine.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/textures/GTextureShare.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/particles/ParticleBase.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

static constexpr int HATS = 105; // how far a sign's bubble hangs into the tile above

GNode* DecalContainer::createSpriteDecal(const std::string& textureId, double x, double y, const std::string& decalId,
                                         double rotation) {
    GNode* decal = isAlive() && spriteDecalPool
                       ? take(spriteDecalPool, GTextureManager::getTexture(textureId), x, y, 1, 1)
                       : nullptr;
    if (!decal) return nullptr;
    decal->setRotation(rotation);
    // An id that is given twice leads to the newer decal from now on; the older one stays on the
    // layer, but lookUp no longer finds it.
    if (!decalId.empty()) lookUp[decalId] = decal;
    return decal;
}

// `x` is the middle of the words. Their width is known only after they are written, so the decal
// is taken at `x` first and moved left afterwards: words 80 wide at a scale of 0.5 go 20 units
// left.
GNode* DecalContainer::createTextDecal(const std::string& words, double x, double y, const std::string& decalId) {
    if (!isAlive()) return nullptr;
    if (!textDecalPool) {
        MurroError::warning("DecalContainer.createTextDecal", "textDecalPool == null");
        return nullptr;
    }
    double scale = getTextScale();
    GNode* decal = take(textDecalPool, nullptr, x, y, scale, scale);
    if (!decal) {
        // A tester's mass digging is expected to run out of decals, so it isn't reported.
        if (!massDigging) MurroError::warning("createTextDecal", "textDecalPool.getNext() == null");
        return nullptr;
    }
    GTextureTextRenderer& text = writeText(decal, words);
    text.setHAlign(GHAlignType::CENTER);
    text.setLineSpace(-5);
    decal->setX(x - text.getWidth() * 0.5 * scale);
    if (!decalId.empty()) lookUp[decalId] = decal;
    return decal;
}

void DecalContainer::removeDecals(std::vector<std::string>& ids) {
    // The caller's list is emptied before the first removal, as removing runs callbacks that may
    // touch that list. Ids that aren't known are skipped.
    for (const std::string& id : std::exchange(ids, {}))
        if (auto found = lookUp.find(id); found != lookUp.end()) removeDecal(found->second);
}

// The ids are gathered first, so that lookUp isn't changed while it is walked. An empty prefix
// fits every id; decals made without an id are never reached.
void DecalContainer::removeDecalsByPrefix(const std::string& prefix) {
    std::vector<std::string> ids;
    for (const auto& [id, decal] : lookUp)
        if (id.starts_with(prefix)) ids.push_back(id);
    removeDecals(ids);
}

// The decal rises 50 units while it fades and is taken off after 1.5 seconds, so a caller
// shouldn't keep the node for longer.
GNode* DecalContainer::createTokenDecal(double x, double y, const std::string& words, GTexture* texture, double scale,
                                        bool verticalLayout) {
    if (!isAlive()) return nullptr;
    const char* missing = !tokenDecalPool ? "dropLabelDecalPool == null" : !texture ? "p_texture == null" : nullptr;
    if (missing) {
        MurroError::warning("DecalContainer.createTokenDecal", missing);
        return nullptr;
    }
    GNode* decal = take(tokenDecalPool, texture, x, y, scale, scale);
    if (!decal) return nullptr;
    writeText(decal, words);
    // The place of the words is estimated from their length, not measured. Three letters beside a
    // picture 50 wide, with a scale factor of 1, stand at -10.5 - 20 = -30.5; the vertical layout
    // also lifts them by 0.4 of the picture's height.
    decal->getChildAt(1)->setPosition(
        -3.5 * utf16Length(words) - 0.4 * texture->getNativeWidth() * texture->getScaleFactor(),
        verticalLayout ? -0.4 * texture->getNativeHeight() * texture->getScaleFactor() : 0);
    animate(decal, GTween::create(decal, 1.5)->to("y", y - 50)->to("alpha", 0),
            bind(this, [=, this] { removeDecal(decal); }));
    return decal;
}

// Unlike the offsets of storeBuilding, `dx` and `dy` are the point where the flight ends: from x =
// 100 with dx = 300 it ends at 300, not at 400.
void DecalContainer::createFireworkDecal(GTexture* texture, double x, double y, int dx, int dy) {
    if (!isAlive()) return;
    GNode* decal = spriteDecalPool ? take(spriteDecalPool, texture, x, y, 2, 2) : nullptr;
    if (!decal)
        return MurroError::warning("DecalContainer.createFireworkDecal",
                                   spriteDecalPool ? "decal == null" : "spriteDecalPool == null");
    auto* sparks = createEmitter<ParticleFirework>(x, y);
    WeakRef<ParticleBase> emitter = sparks;
    // The callback needs the picture only after the flight, so it is held through a share and not
    // as a bare pointer.
    GTextureShare picture = GTextureShare::found(texture);
    animate(decal, GTween::create(decal, 0.4)->to("x", dx)->to("y", dy)->ease(GSine::easeOut),
            bind(this, [=, this] { createFireworkDecalEnd(decal, picture.get(), dx, dy); }));
    // This tween moves the sparks, but it is filed under the decal: when the decal goes early, the
    // sparks are stopped with it.
    animate(decal, GTween::create(sparks->getNode(), 0.4)->to("x", dx)->to("y", dy)->ease(GSine::easeOut),
            bind(this, [=, this] { stopParticles(emitter); }));
}

// Swaps the picture for a star that drifts on for half a second. The star's tween is filed under
// its own node, because the decal is already off the layer by then.
void DecalContainer::createFireworkDecalEnd(GNode* decal, GTexture* texture, int dx, int dy) {
    if (!isAlive()) return;
    removeDecal(decal);
    auto* star = createEmitter<ParticleFireworkStar>(dx, dy);
    star->setTexture(texture);
    WeakRef<ParticleBase> emitter = star;
    animate(star->getNode(),
            GTween::create(star->getNode(), 0.5)->to("x", dx + Random::next() * 10)->to("y", dy + Random::next() * 100),
            bind(this, [=, this] { stopParticles(emitter); }));
}

void DecalContainer::storeBuilding(GTexture* texture, double x, double y, double offsetX, double offsetY) {
    if (!isAlive()) return;
    if (!spriteDecalPool) return MurroError::warning("DecalContainer.storeBuilding", "spriteDecalPool == null");
    GNode* decal = take(spriteDecalPool, texture, x, y, 2, 2);
    if (!decal) return;
    animate(decal, GTween::create(decal, 0.8)->to("x", x + offsetX, GQuad::easeOut));
    // An empty step of 0.3 seconds, then a fade of 0.5: it ends together with the two moves of
    // 0.8.
    animate(decal, GTween::create(decal, 0.3)->next(0.5)->to("alpha", 0));
    // The height is bent towards a point 450 above the start, which makes an arc of the even way
    // sideways. Only this tween removes the decal, as one removal is enough.
    animate(decal, GTween::create(decal, 0.8)->curveTo("y", y - 450, y + offsetY, GQuad::easeOut),
            bind(this, [=, this] { removeDecal(decal); }));
}

// Speech bubble

double DecalContainer::getBubbleScale(IMurroCameraController* camera) {
    constexpr double DENSITY = 320, HEIGHT = 1080; // of a screen on which the letters are as large as they should be
    // Dividing by the zoom cancels it: at a zoom of 0.5 the bubble is made twice as large. The
    // limit of 0.1 keeps a zoom of 0 from dividing and the factor at 10 or less.
    double scale = camera ? 1 / std::max(0.1, camera->getZoom()) : 1;
    if (Config::isEmulator()) scale /= 2;
    double density = Capabilities::instance() ? Capabilities::instance()->screenDPI() : 0;
    // A tablet isn't dense, but all that is around the words is larger there.
    double larger = density > 0 && density <= DENSITY && !Config::isEmulator()
                        ? Engine::instance().getStageViewRect().height / HEIGHT
                        : 1;
    // The largest factor wins, they aren't multiplied: a density of 480 gives 1.5, and so does a
    // density of 240 on a view 1620 high. An unknown density, 0, leaves the scale as it is.
    return scale * std::max({1.0, density / DENSITY, larger});
}

/// How far from a bubble's middle its tip may stand: its corners are round.
static double getTipReach(double width, double scale) {
    constexpr double CORNER = 44;
    // A bubble 400 wide at scale 1 lets its tip go 156 to either side; one narrower than two
    // corners keeps it in the middle.
    return std::max(0.0, width / 2 - scale * CORNER);
}

/// `edge` is the part of the view that stays free on each side.
static double getShift(IMurroCameraController& camera, double x, double width, double edge) {
    // The view's width is turned into the camera's units, and `room` is how far the middle of the
    // words may be from the middle of the view. A view of 1000 at zoom 0.5 shows 2000; words 400
    // wide have a room of 800.
    double view = Engine::instance().getStageViewRect().width / camera.getZoom(), room = (view - width) / 2;
    if (room <= 0) return 0;
    // When the free edges take up all the room, `way` is 0 and the words go to the middle. A
    // negative `way` would also give clamp its limits in the wrong order.
    double middle = camera.getNode()->getX(), way = std::max(0.0, room - view * edge);
    return std::clamp(x, middle - way, middle + way) - x;
}

/// Buttons stand along both edges of the screen: words stay between them.
double DecalContainer::getShiftIntoView(IMurroCameraController& camera, double x, double width) {
    constexpr double BUTTONS = 0.11;
    return getShift(camera, x, width, BUTTONS);
}

double DecalContainer::getBubbleShift(IMurroCameraController& camera, double x, double width, double scale) {
    // The first shift goes only as far as the tip can still point at `x`; the second keeps the
    // bubble on the screen even if the tip is left behind. With the view from 0 to 2000, a width
    // of 400 and x = 2000, the first is -156 instead of -420, the second -44: -200 in all.
    double reach = getTipReach(width, scale), shift = std::clamp(getShiftIntoView(camera, x, width), -reach, reach);
    return shift + getShift(camera, x + shift, width, 0);
}

double DecalContainer::getHiddenByBar(const Core& core, const IMurroCameraController& camera, double top) {
    constexpr double BAR = 104;
    // The bar's lower edge, measured from the middle of the screen. With a UI zoom of 1 and a view
    // 1000 high it is -396; a camera at 700 with zoom 2 sees it at 502, so a top of 480 must move
    // down by 22.
    double edge = BAR * core.getUiCameraNew()->getZoom() - Engine::instance().getStageViewRect().height / 2;
    return std::max(0.0, camera.getNode()->getY() + edge / camera.getZoom() - top);
}

// Reads the bubble's width and anchor, so both must be set before. The anchor is how far the
// bubble was shifted, hence its opposite is where the speaker is: a shift of -156 puts the middle
// of the tip at 156. A bubble without a tip is left alone.
void DecalContainer::pointTip(GUIElement& bubble, double scale) {
    constexpr double WIDTH = 48, HEIGHT = 30, EDGE = 9;
    GUIElement* tip = bubble.getChildByName("dialogTip", true);
    if (!tip) return;
    double way = getTipReach(bubble.getPreferredWidth(), scale);
    tip->setPreferredWidth(scale * WIDTH);
    tip->setPreferredHeight(scale * HEIGHT);
    tip->setAnchorX(std::clamp(-bubble.getAnchorX(), -way, way) - scale * WIDTH / 2);
    tip->setAnchorY(-scale * EDGE);
}

void DecalContainer::createDialog() {
    GUI* gui = createGui("dialog");
    _dialog = gui;
    // showDialog moves the bubble by its node, so the GUI has to follow the node's position.
    gui->setUseNodePosition(true);
    gui->getNode()->setVisible(false);
    Ref<GUIElement> element =
        GPrototypeFactory::create<GUIElement>(*PrototypesCache::createProto("assets/dialog/dialog.xml"));
    if (element) gui->getRoot()->addChild(element);
    _dialogElement = element;
}

/// (x, y) is a tile above the sign. Whoever reads it stands beside it: the bubble ends above his hat.
void DecalContainer::showDialog(double x, double y, const std::string& text, double time, GTextFormat* format) {
    GUIElement* words = _dialogElement ? _dialogElement->getChildByName("dialogText", true) : nullptr;
    GUIElement* background = _dialogElement ? _dialogElement->getChildByName("dialogBackground", true) : nullptr;
    auto* font = words ? dynamic_cast<GUIFontSkin*>(words->getSkin()) : nullptr;
    auto* bubble = background ? dynamic_cast<GUITextureSkin*>(background->getSkin()) : nullptr;
    // Without a font or a background nothing changes: the bubble isn't shown and no timer starts.
    if (!font || !bubble) return;
    _dialog->getNode()->setVisible(true);
    _dialog->getNode()->setPosition(x, y);

    double scale = getBubbleScale(getMineCamera());
    // Scale, text and format all come before the font is asked for its smallest size, because the
    // bubble is built around that size.
    font->setFontScale(scale * 0.6);
    words->setAnchorY(scale * 32);
    GameHelper::setTextModel(words, text);
    if (format) font->setTextFormat(format);
    bubble->setScaleX(scale);
    bubble->setScaleY(scale);
    // At scale 2, words of 300 by 80 get a bubble of 500 by 168, whose top is at 105 - 168 = -63.
    double width = scale * 100 + font->getMinWidth();
    background->setPreferredWidth(width);
    background->setAnchorX(getMineCamera() ? getBubbleShift(*getMineCamera(), x, width, scale) : 0);
    double height = scale * 44 + font->getMinHeight();
    background->setPreferredHeight(height);
    double top = HATS - height; // more lines grow upwards, as far as the bar
    if (_core && getMineCamera())
        top += getHiddenByBar(*_core, *getMineCamera(), y + _dialogElement->getAnchorY() + top);
    background->setAnchorY(top);
    // Comes last, as it needs the final width and shift.
    pointTip(*background, scale);

    // Reading time: 53 letters without the spaces add 3 seconds to `time`. The new timer takes the
    // place of the old one, or the text before would hide this one too early.
    int letters = utf16Length(replaceAll(text, " ", ""));
    _dialogActuator = GTween::delay(time + letters * 3.0 / 53, bind(this, &DecalContainer::hideDialog));
}

void DecalContainer::hideDialog() {
    if (_dialog) _dialog->getNode()->setVisible(false);
    _dialogActuator.stop();
}

// Dark screen

void DecalContainer::createDarkScreen() {
    GUI* gui = createGui("dark_screen");
    _darkScreen = gui;
    gui->getNode()->setMouseEnabled(true);
    // Parsed once and shared by all layers. The anchors stretch it over the bounds that
    // showDarkScreen sets.
    static const Ref<GPrototype> prototype =
        GXmlPrototypeParser::fromXml("<element name=\"dark_screen\" skin=\"@solid_black\" alpha=\"0\" anchorLeft=\"0\" "
                                     "anchorRight=\"1\" anchorTop=\"0\" anchorBottom=\"1\"/>");
    gui->getRoot()->addChild(GPrototypeFactory::create<GUIElement>(*prototype));
    gui->getRoot()->setVisible(false);
}

void DecalContainer::showDarkScreen(const Callback<>& callback) {
    // Without a dark screen the callback still runs, at once, so that whatever waits for the dark
    // goes on.
    if (!_darkScreen) return callback();
    if (IMurroCameraController* camera = getUiCamera()) {
        const GViewport& view = camera->getViewport(); // the screen may have turned since the last time
        _darkScreen->setBounds({view.screenLeft, view.screenTop, view.getVisibleWidth(), view.getVisibleHeight()});
    }
    _darkScreen->getRoot()->setVisible(true);
    fadeDarkScreen(1, callback);
}

void DecalContainer::hideDarkScreen() {
    // The root is hidden only when the fade is over; until then it has to stay visible for the
    // fade to be seen.
    if (_darkScreen) fadeDarkScreen(0, bind(this, [this] { _darkScreen->getRoot()->setVisible(false); }));
}

/// A fade ends the one before it, or a screen shown again at once would be hidden by the older fade.
void DecalContainer::fadeDarkScreen(double alpha, const Callback<>& callback) {
    _darkScreenTween = GTween::create(_darkScreen->getRoot()->getChildAt(0), 1)
                           ->to("alpha", alpha, GQuad::easeIn)
                           ->onComplete(callback);
}
