/*
 * Builds a scene that shows many parts of the engine at once: a tile map with a draggable,
 * zoomable camera, animated and tinted figures, sparks, and a panel with texts, a scrolling list
 * and a button. Everything hangs under one node, and two camera groups keep the mine and the panel
 * apart, each with its own camera. The constructor loads the art and then builds the three parts;
 * after that, mouse input alone drives the list and the button. onDispose() also lets go of what
 * the scene has registered outside its node.
 */
#include "desk/scenes/EngineScene.h"
#include "base/Register.h"
#include "desk/driver/Showroom.h"
#include "engine/Engine.h"
#include "engine/components/GSprite.h"
#include "engine/context/IGContext.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GPrototype.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/input/GMouseInput.h"
#include "engine/particles/GParticleSystem.h"
#include "engine/spine/GSpineComponent.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tilemap/GTileMap.h"
#include "gui/cameras/CameraDragManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

// The panel's XML names this handler in mouseClick, so the string must stay the same in both.
static const Register<EngineScene> registered("EngineScene",
                                              [](auto& c) { c.method("tap_handler", &EngineScene::tap_handler); });

namespace {

// Two different bits: each camera's mask is the group of the nodes it shows, so neither draws the
// other's.
constexpr int MINE = 1, PANEL = 4; // camera groups
constexpr int CELLS = 60, LAYERS = 13;
// A cell is 60 units wide, so the map of 60 cells measures 3600 units a side. The panel is laid
// out for a fixed height of 1536 units, whatever the window's size.
constexpr double CELL = 60, PANEL_HEIGHT = 1536;

// The path is relative to the application's directory. A file that can't be opened throws, so a
// missing asset ends the building of the scene at once.
std::string read(const std::string& path) {
    Ref<GFileInput> file = make<GFileInput>(GFileSystem::applicationDirectory + "/" + path);
    if (!file->open()) throw std::runtime_error("Can't read " + path);
    return file->getBytes();
}

// The path serves as the texture's id, so a scene opened again finds the picture instead of
// decoding it twice. The scale factor counts only when the texture is first made.
GTexture* picture(const std::string& path, double scaleFactor = 1) {
    GTexture* there = GTextureManager::getTexture(path);
    return there ? there : GTextureManager::createTexture(path, read(path), scaleFactor);
}

/// The same ground each time, without a pattern that the eye finds.
int chance(int x, int y, int count) { return int((unsigned(x) * 73856093u ^ unsigned(y) * 19349663u) >> 7) % count; }

// A round room about cell (30, 30), a tunnel along the whole of row 31, and a shaft in column 24
// from row 21 on. Cell (33, 30) is 3 away and dug; (34, 30) is 4 away and solid.
bool isDug(int x, int y) { return std::hypot(x - 30, y - 30) < 3.2 || y == 31 || (x == 24 && y > 20); }

/// What a cell shows in one of a floor's layers; most are empty.
std::string groundOf(int layer, int x, int y) {
    // Dirt stands here twice, so it takes two of the five outcomes.
    static const char* const KINDS[] = {"dirt", "dirt", "clay", "moss", "stone"};
    static const char* const THINGS[] = {"gem", "mushroom", "key", "log", "vase", "crystal"};
    std::string variant = "_" + std::to_string(chance(x, y, 4));
    switch (layer) {
    case 0: return "ground_floor" + variant;
    // A shadow falls where dug ground borders on solid ground: (30, 27) is dug and (30, 26) isn't,
    // so (30, 27) gets one. Layer 2 does the same with the neighbour at x - 1.
    case 1: return isDug(x, y) && !isDug(x, y - 1) ? "ground_shadow_top" : "";
    case 2: return isDug(x, y) && !isDug(x - 1, y) ? "ground_shadow_left" : "";
    case 5:
        // Dug cells stay empty here, which leaves the floor of layer 0 to be seen. Farther than 9
        // cells from the middle all solid ground is basalt.
        return isDug(x, y) ? ""
                           : std::string("ground_") +
                                 (std::hypot(x - 30, y - 30) > 9 ? "basalt" : KINDS[chance(x, y, 5)]) + variant;
    // The swapped x and y give a number other than the one that chose the kind of ground, so finds
    // aren't tied to one kind. About one solid cell in 17 has something.
    case 8: return !isDug(x, y) && chance(y, x, 17) == 0 ? std::string("ground_thing_") + THINGS[chance(x, y, 6)] : "";
    // Distance alone decides, so the far ends of the tunnel are dark too: (10, 31) is dug but 20
    // cells away.
    case 12: return std::hypot(x - 30, y - 30) > 12 ? "ground_dark" : "";
    default: return "";
    }
}

// buildPanel() looks up "texts" and "clip" by name, so renaming them here breaks it. The
// attributes ending in .pressed belong to the state that tap_handler() sets.
constexpr const char* PANEL_XML = R"(
<element name="panel" skin="@panel_wood" anchorAlign="MIDDLE_RIGHT" pivotAlign="MIDDLE_RIGHT" anchorX="-70" preferredWidth="1000" preferredHeight="1180">
  <element skin="@ribbon_red" anchorAlign="TOP_CENTER" pivotAlign="MIDDLE_CENTER" anchorY="30" preferredWidth="1080">
    <element name="title" skin="@typeface_72_white_center_middle" anchorRight="1" anchorBottom="1" model="ENGINE"/>
  </element>
  <element name="texts" skin="@oswald_36_white_center_middle" anchorRight="1" left="100" right="100" anchorY="130" preferredHeight="250"
           model="Every word that is too long for its line goes to the next one. Příliš žluťoučký kůň. Ξεσκεπάζω την ψυχοφθόρα βδελυγμία. Съешь же ещё этих мягких булок."/>
  <element name="window" skin="@panel_paper" anchorRight="1" left="90" right="90" anchorY="400" preferredHeight="470">
    <element name="clip" anchorRight="1" anchorBottom="1" left="20" right="20" top="20" bottom="20" useMask="true" skin="@invisible"/>
  </element>
  <element name="button" skin="@btn_green1" skin.pressed="@btn_green2" anchorAlign="BOTTOM_CENTER" pivotAlign="BOTTOM_CENTER" anchorY="-90" preferredWidth="520" preferredHeight="180" mouseClick="tap_handler">
    <element name="caption" skin="@typeface_72_white_center_middle" anchorRight="1" anchorBottom="1" bottom="16" bottom.pressed="2" model="TAP" model.pressed="TAPPED"/>
  </element>
</element>)";

// "row_text" is looked up for every row to give it its words. The height of 130 is part of the
// list's spacing in buildPanel().
constexpr const char* ROW_XML = R"(
<element skin="@panel_card" preferredWidth="740" preferredHeight="130">
  <element skin="@ico_gem" anchorAlign="MIDDLE_LEFT" pivotAlign="MIDDLE_LEFT" anchorX="24"/>
  <element name="row_text" skin="@oswald_40_brown_left_middle" anchorRight="1" anchorBottom="1" left="150"/>
</element>)";

} // namespace

// The art comes first, since the builders refer to pictures by id.
EngineScene::EngineScene() : _node(make<GNode>("engineScene")) {
    Showroom::loadArt();
    Engine::instance().root()->addChild(_node);
    buildMine();
    buildFigures();
    buildPanel();
}

void EngineScene::buildMine() {
    // One known tile stands for the whole sheet: if it exists, the sheet has been cut before and
    // isn't cut again.
    if (!GTextureManager::getTexture("ground_dirt_0"))
        GTextureManager::createSubTextures(*picture("assets/mine/ground.png", 0.5), read("assets/mine/ground.xml"),
                                           false);
    IMurroCameraController* camera = MurroCameraController::create("mineCamera");
    // The mask has to be the group that the map layers and figures are given below, else this
    // camera would pass them by.
    camera->getContextCamera().mask = MINE;
    camera->enable();
    camera->enableGestureZoom(0.4, 3);
    _node->addChild(camera->getNode());
    CameraDragManager::apply(camera, {-900, -900, 1800, 1800}, 330, 0);
    // The first zoom lies within the limits of 0.4 and 3 set for the gesture.
    camera->setZoomForce(1.6);

    // A tile may stand in many cells: the owner keeps one for each look.
    std::map<std::string, Ref<GTile>> tiles;
    // Layers are added from the lowest up. Only 0, 1, 2, 5, 8 and 12 get tiles from groundOf();
    // the other seven are maps without any.
    for (int layer = 0; layer < LAYERS; ++layer) {
        auto* map = GNode::createWithComponent<GTileMap>("layer" + std::to_string(layer));
        map->getNode()->setCameraGroup(MINE);
        map->setSize(CELLS, CELLS, CELL, CELL);
        for (int y = 0; y < CELLS; ++y)
            for (int x = 0; x < CELLS; ++x) {
                std::string name = groundOf(layer, x, y);
                if (name.empty()) continue;
                // A reference to the map's slot: the first cell with a name fills it, and later
                // ones find it filled. The 3600 cells of layer 0 need at most four tiles that way.
                Ref<GTile>& tile = tiles[name];
                if (!tile) tile = make<GTile>(GTextureManager::getTexture(name));
                map->setTile(x, y, tile);
            }
        _node->addChild(map->getNode());
    }
}

void EngineScene::buildFigures() {
    // Puts a figure into the mine's group and under the scene's node, so it moves and zooms with
    // the ground and goes when the scene goes.
    auto place = [this](GComponent* component, double x, double y) {
        component->getNode()->setCameraGroup(MINE);
        component->getNode()->setPosition(x, y);
        _node->addChild(component->getNode());
    };
    auto* hero = GNode::createWithComponent<GSpineComponent>("hero");
    hero->setup(read("assets/murro2/murro.atlas"), picture("assets/murro2/murro.png"), "Idle");
    // The skeleton is stored under this name, and the next call picks it by the same one.
    hero->addSkeleton("murro", read("assets/murro2/murro.json"));
    hero->setActiveSkeleton("murro");
    place(hero, 30, 60);

    auto* grey = GNode::createWithComponent<GSprite>("grey");
    grey->setTextureId("ico_gift");
    grey->setFilter(make<GDesaturateFilter>());
    place(grey, -90, -10);
    auto* tinted = GNode::createWithComponent<GSprite>("tinted");
    tinted->setTextureId("ico_gift");
    tinted->getNode()->setColor(0x7fd0ff);
    place(tinted, 130, -10);

    auto* sparks = GNode::createWithComponent<GParticleSystem>("sparks");
    sparks->setTextureId("dot_on");
    sparks->emit = true;
    sparks->emission = 60;
    sparks->energy = 1.6;
    // A variance of a full turn lets the sparks fly in all directions.
    sparks->dispersionAngleVariance = 2 * M_PI;
    sparks->initialVelocity = 40;
    sparks->initialVelocityVariance = 60;
    sparks->initialScale = 0.6;
    sparks->endScale = 0.1;
    sparks->endAlpha = 0;
    sparks->blendMode = GBlendMode::ADD;
    place(sparks, 210, 70);
}

void EngineScene::buildPanel() {
    const GRectangle& stage = Engine::instance().getStageViewRect();
    // The width follows the stage's proportions, so nothing is stretched: a stage of 1920 by 1080
    // gives 1536 * 1920 / 1080, about 2731 units.
    double width = PANEL_HEIGHT * stage.width / stage.height;
    auto* camera = GNode::createWithComponent<GCameraController>("panelCamera");
    camera->getContextCamera().mask = PANEL;
    camera->setViewport(width, PANEL_HEIGHT);
    _node->addChild(camera->getNode());
    auto* gui = GNode::createWithComponent<GUI>("panelGui");
    gui->getNode()->setCameraGroup(PANEL);
    gui->getNode()->setMouseEnabled(true);
    // The same size as the camera's viewport, so elements anchored to an edge keep to the edge of
    // the stage.
    gui->setBounds({0, 0, width, PANEL_HEIGHT});
    _node->addChild(gui->getNode());

    Ref<GUIElement> panel =
        GPrototypeFactory::create<GUIElement>(*GXmlPrototypeParser::fromXml(PANEL_XML, "EngineScene"));
    // The XML knows the click handler by name only; the controller is the object on which that
    // name is looked up.
    panel->setController(this);
    gui->getRoot()->addChild(panel);
    Ref<GTextFormat> colors = make<GTextFormat>();
    colors->setIndexColor(0, 0xFF6B4326);
    colors->setIndexColor(6, 0xFFC93A2E);
    colors->setIndexColor(10, 0xFF6B4326);
    // The cast isn't checked at run time, so "texts" must keep a font skin in the XML.
    static_cast<GUIFontSkin*>(panel->getChildByName("texts", true)->getSkin())->setTextFormat(colors);

    _list = make<GUIElement>();
    _list->setName("list");
    // Parsed once; the loop builds all twelve rows from the same prototype.
    Ref<GPrototype> row = GXmlPrototypeParser::fromXml(ROW_XML, "EngineScene");
    for (int i = 0; i < 12; ++i) {
        Ref<GUIElement> element = GPrototypeFactory::create<GUIElement>(*row);
        element->setName("row" + std::to_string(i + 1));
        // 130 units of row and 12 of gap: the last row begins at 11 * 142 = 1562 and ends at 1692.
        element->setAnchorY(i * 142);
        element->getChildByName("row_text", true)->setModel("Row " + std::to_string(i + 1));
        _list->addChild(element);
    }
    panel->getChildByName("clip", true)->addChild(_list);
    // A drag can begin only inside the clip. Moves and the release come from the whole context, so
    // it goes on when the pointer leaves the panel.
    panel->getChildByName("clip", true)->onMouseDown().add(bind(this, [this](const GMouseInput& input) {
        _dragging = true;
        _lastY = input.contextY;
    }));
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.add(bind(this, &EngineScene::dragList));
}

// Hears every mouse event of the context. A release ends the drag wherever it happens, and moves
// without a drag are ignored.
void EngineScene::dragList(const GMouseInput& input) {
    if (input.type == GMouseInput::UP) _dragging = false;
    if (!_dragging || input.type != GMouseInput::MOVE) return;
    // Turns stage pixels into panel units: on a stage 1080 high a pixel is about 1.42 units, so
    // 100 pixels move the list by one row.
    double unit = PANEL_HEIGHT / Engine::instance().getStageViewRect().height;
    // At 0 the first row is at the top. The list is 1692 long and the clip 470 - 20 - 20 = 430
    // high, so -1270 shows the last row with 8 units to spare. Other row counts or heights need
    // another limit.
    _list->setAnchorY(std::clamp(_list->getAnchorY() + (input.contextY - _lastY) * unit, -1270.0, 0.0));
    // Kept even when the list has hit its limit, so it moves back as soon as the pointer turns.
    _lastY = input.contextY;
}

// Each click flips the state, so the button stays pressed until the next one. A target that isn't
// a GUI element is ignored.
void EngineScene::tap_handler(const GMouseInput& input) {
    auto* button = dynamic_cast<GUIElement*>(input.target.get());
    if (button) button->setState(button->getState() == "pressed" ? "default" : "pressed");
}

// The drag manager and the context's input signal lie outside the scene's node, so they are
// released by hand before the node goes.
void EngineScene::onDispose() {
    CameraDragManager::disposeInstance();
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.remove(bind(this, &EngineScene::dragList));
    _node->dispose();
    Object::onDispose();
}
