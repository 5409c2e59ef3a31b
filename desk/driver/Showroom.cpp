#include "desk/driver/Showroom.h"
#include "desk/driver/FigureWall.h"
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GPrototype.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/node/GNode.h"
#include "engine/text/GFontManager.h"
#include "engine/textures/GTextureManager.h"
#include <stdexcept>

namespace {

constexpr int CAMERA_GROUP = 1 << 18;
constexpr double HEIGHT = 1536;
WeakRef<GNode> shown;

std::string read(const std::string& path) {
    Ref<GFileInput> file = make<GFileInput>(GFileSystem::applicationDirectory + "/" + path);
    if (!file->open()) throw std::runtime_error("Can't read " + GFileSystem::applicationDirectory + "/" + path);
    return file->getBytes();
}

GTexture* loadPicture(const std::string& path) {
    if (GTexture* there = GTextureManager::getTexture(path)) return there;
    return GTextureManager::createTexture(path, read(path));
}

} // namespace

void Showroom::loadArt() {
    static const char* const SHEETS[] = {"hud/hud", "hud2/hud2", "hud3/hud3"};
    static const char* const FONTS[] = {"oswald_bold", "murro_typeface", "murro_outline",
                                        "font_bold",   "font_regular",   "font_bold_shadow"};
    if (GTextureManager::getTexture("panel_wood") && GFontManager::getFont("font_regular")) return;
    for (const char* sheet : SHEETS) {
        std::string path = std::string("assets/") + sheet;
        if (GTextureManager::getTexture(path + ".png")) continue;
        if (GTexture* page = loadPicture(path + ".png"))
            GTextureManager::createSubTextures(*page, read(path + ".xml"), false);
    }
    for (const char* font : FONTS)
        if (!GFontManager::getFont(font))
            GFontManager::createTextureFont(font, loadPicture(std::string("assets/fonts/") + font + ".png"),
                                            read(std::string("assets/fonts/") + font + ".fnt"));
    for (const Ref<GPrototype>& skin :
         GXmlPrototypeParser::fromXml(read("assets/skins.xml"), "assets/skins.xml")->children)
        GPrototypeFactory::createInstance(*skin);
}

void Showroom::show(const std::string& path, const std::string& state) {
    close();
    loadArt();
    bool isFigure = path.ends_with(".json");
    Ref<GUIElement> element;
    if (!isFigure) {
        element = GPrototypeFactory::create<GUIElement>(*GXmlPrototypeParser::fromXml(read(path), path));
        if (!element) throw std::runtime_error(path + " describes no element");
    }

    Ref<GNode> room = make<GNode>("showroom");
    shown = room;
    room->setCameraGroup(CAMERA_GROUP);
    Engine::instance().root()->addChild(room);
    const GRectangle& stage = Engine::instance().getStageViewRect();
    double width = HEIGHT * stage.width / stage.height;
    auto* camera = GNode::createWithComponent<GCameraController>("showroomCamera");
    camera->getContextCamera().mask = CAMERA_GROUP;
    room->addChild(camera->getNode());
    camera->setViewport(width, HEIGHT);
    if (isFigure) {
        room->addChild(FigureWall::build(path, state, width, HEIGHT));
        return;
    }
    auto* gui = GNode::createWithComponent<GUI>("showroomGui");
    gui->getNode()->setMouseEnabled(true);
    gui->setBounds({0, 0, width, HEIGHT});
    room->addChild(gui->getNode());
    gui->getRoot()->addChild(element);
    if (!state.empty()) element->setState(state);
}

void Showroom::close() {
    if (shown) shown->dispose();
}
