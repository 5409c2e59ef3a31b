/*
 * Lays the mine's texture, with a caption giving its size, over the active screen and lets it be
 * dragged. The constructor does all the work through `show`; if the texture, camera or screen is
 * missing it logs a warning and `isShown` stays false. The mouse handlers share the previous
 * position, from which each move takes its distance.
 */
#include "game/console/MineAtlasViewer.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "game/Core.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/ScreenManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include <cmath>
#include <limits>

namespace {
// Not a number equals nothing, itself included, so it has to be tested with `std::isnan`.
constexpr double NOWHERE = std::numeric_limits<double>::quiet_NaN();
constexpr int SCREEN_GROUP = 4, SCALE = 2;
constexpr const char* LOG_NAME = "MineAtlasViewer.onShowMineAtlas";
} // namespace

MineAtlasViewer::MineAtlasViewer(Core* core) : _prevMousePosX(NOWHERE), _prevMousePosY(NOWHERE) { show(core); }

void MineAtlasViewer::show(Core* core) {
    // Has to come first: `createMinelement` uses the texture without a check.
    if (!GTextureManager::getTexture("mine")) return MurroError::warning(LOG_NAME, "mine texture is null!");
    createMinelement();
    IMurroCameraController* camera = core ? core->getUiCamera() : nullptr;
    if (!camera) return MurroError::warning(LOG_NAME, "viewport is null!");
    // `core` can't be null from here on, since the camera was obtained through it.
    AbstractScreen* screen = !core->isDisposed() && core->getScreenManager()
                                 ? core->getScreenManager()->getActiveScreenComponent()
                                 : nullptr;
    if (!screen) return MurroError::warning(LOG_NAME, "core or screen null / game restarting");
    const GViewport& view = camera->getViewport();
    auto* gui = GNode::createWithComponent<GUI>("mineAtlas");
    _node = gui->getNode();
    gui->setBounds(view.getVisibleBounds());
    _node->setMouseEnabled(true);
    _node->setCameraGroup(SCREEN_GROUP);
    // The screen's tree holds the node and the viewer only a weak reference, so the node may be
    // gone before the viewer is.
    screen->getNode()->addChild(_node);
    gui->getRoot()->addChild(_element);
    // Set last, so that it is true only when every step before has succeeded.
    _shown = true;
}

void MineAtlasViewer::createMinelement() {
    // Parsed at the first use and shared by later viewers.
    static const Ref<GPrototype> prototype = GXmlPrototypeParser::fromXml(R"(
        <element name="mine_atlas">
          <element skin="@solid_black" preferredWidth="4096" preferredHeight="4096"/>
          <element name="text" skin="@oswald_54_white_at"/>
          <element name="asset" anchorY="100"/>
        </element>)");
    _element = GPrototypeFactory::create<GUIElement>(*prototype);
    GTexture* texture = GTextureManager::getTexture("mine");
    GUIElement* asset = _element->getChildByName("asset");
    asset->setSkin(make<GUITextureSkin>("", texture));
    asset->setPreferredWidth(texture->getNativeWidth() * SCALE);
    asset->setPreferredHeight(texture->getNativeHeight() * SCALE);
    asset->onMouseDown().add(bind(this, &MineAtlasViewer::startMove));
    asset->onMouseMove().add(bind(this, &MineAtlasViewer::moveElement));
    // The caption gives the native size times the texture's scale factor, not the doubled size on
    // the screen. With a native width of 1000 and a factor of 0.5 it says 500, while the picture
    // is 2000 wide.
    auto size = [&](double native) { return formatNumber(native * texture->getScaleFactor()); };
    _element->getChildByName("text")->setModel("mine " + size(texture->getNativeWidth()) + " x " +
                                               size(texture->getNativeHeight()));
}

/// A finger comes down anywhere, without a way there.
void MineAtlasViewer::startMove(const GMouseInput& input) {
    // Without this a new drag could be measured from the end of the last one, if no move with the
    // button up came between, and the sheet would jump.
    _prevMousePosX = input.worldX;
    _prevMousePosY = input.worldY;
}

void MineAtlasViewer::moveElement(const GMouseInput& input) {
    if (!input.buttonDown) {
        _prevMousePosX = _prevMousePosY = NOWHERE;
        return;
    }
    // The first move after a reset only records its position. Later ones add the difference: from
    // 100 to 130 the whole element, caption included, goes 30 to the right.
    if (!std::isnan(_prevMousePosX)) {
        _element->setAnchorX(_element->getAnchorX() + input.worldX - _prevMousePosX);
        _element->setAnchorY(_element->getAnchorY() + input.worldY - _prevMousePosY);
    }
    _prevMousePosX = input.worldX;
    _prevMousePosY = input.worldY;
}

void MineAtlasViewer::onDispose() {
    if (_node) _node->dispose();
    _element = nullptr;
    _shown = false;
    Object::onDispose();
}
