#include "game/world/hero/NpcDialogBubble.h"
#include "base/Clock.h"
#include "base/Register.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/Npc.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/text/TextColorParser.h"

static const Register<NpcDialogBubble, GComponent> registered("NpcDialogBubble");

static constexpr int LINE_LENGTH = 50, HEAD = -120, ROW = 35;
static constexpr uint32_t INK = 0xFF2B2030;

void NpcDialogBubble::setup(Core* core, int npcRows) {
    _core = core;
    auto* gui = GNode::createWithComponent<GUI>();
    gui->setUseNodePosition(true);
    gui->getNode()->setVisible(false);
    gui->getNode()->setMouseEnabled(true);
    getNode()->addChild(gui->getNode());
    _ui = gui;
    Ref<GUIElement> element =
        GPrototypeFactory::create<GUIElement>(*PrototypesCache::createProto("assets/dialog/dialog.xml"));
    if (npcRows > 0) element->setAnchorY(element->getAnchorY() - (npcRows - 1) * ROW);
    gui->getRoot()->addChild(element);
    _dialogElement = element;
    element->getChildByName("dialogBackground", true)->onMouseUp().add(bind(this, [this](const GMouseInput&) {
        constexpr double NOTICED = 0.7; // the second tap of a hurried thumb isn't meant for what has just come
        if (Clock::sinceStart() - _begin > NOTICED) onTapped.dispatch();
    }));
    GUIElement* text = element->getChildByName("dialogText", true);
    if (auto* font = text ? dynamic_cast<GUIFontSkin*>(text->getSkin()) : nullptr)
        _defaultFormat = font->getTextFormat();
    // Later than the screen, which may move its camera.
    core->getScreenShape()->onNotchChanged.add(
        bind(this, [this] { GTween::delay(0, bind(this, &NpcDialogBubble::place)); }));
}

IMurroCameraController* NpcDialogBubble::getCamera() const {
    return _location == Npc::CAMP   ? _core->getUiCamera()
           : _location == Npc::CITY ? _core->getCityCamera()
                                    : _core->getMineCamera();
}

void NpcDialogBubble::showText(int location, const std::string& message) {
    _location = location;
    GUIElement *text = _dialogElement->getChildByName("dialogText", true),
               *background = _dialogElement->getChildByName("dialogBackground", true);
    auto* font = text ? dynamic_cast<GUIFontSkin*>(text->getSkin()) : nullptr;
    if (!font || !background || !getCamera()) return;
    TextColorParserResult colored =
        TextColorParser::process(GameHelper::wrapText(message, LINE_LENGTH), _defaultFormat, INK);
    font->setTextFormat(colored.Format);
    text->setModel(colored.Text);
    _dialogElement->setAlpha(1);
    _begin = Clock::sinceStart();
    _ui->getNode()->setVisible(true);
    place();
}

/// Inside the view. The letters have the same size on the screen, however near the camera is.
void NpcDialogBubble::place() {
    if (!_ui || !_ui->getNode()->isVisible()) return;
    IMurroCameraController& camera = *getCamera();
    GUIElement *text = _dialogElement->getChildByName("dialogText", true),
               *background = _dialogElement->getChildByName("dialogBackground", true);
    auto* font = dynamic_cast<GUIFontSkin*>(text->getSkin());
    auto* bubble = dynamic_cast<GUITextureSkin*>(background->getSkin());
    if (!font || !bubble) return;
    double scale = DecalContainer::getBubbleScale(&camera);
    font->setFontScale(scale * 0.6);
    text->setAnchorY(scale * 32);
    double width = scale * 100 + font->getMinWidth();
    bubble->setScaleX(scale);
    bubble->setScaleY(scale);
    background->setPreferredWidth(width);
    background->setPreferredHeight(scale * 44 + font->getMinHeight());
    background->setAnchorY(scale * 44 - font->getMinHeight()); // its lower edge stays where it is

    double top = getNode()->getWorldY() + HEAD + _dialogElement->getAnchorY() + background->getAnchorY();
    background->setAnchorX(DecalContainer::getBubbleShift(camera, getNode()->getWorldX(), width, scale));
    _ui->getNode()->setY(HEAD + DecalContainer::getHiddenByBar(*_core, camera, top));
    DecalContainer::pointTip(*background, scale);
}

void NpcDialogBubble::onStartHide() {
    GUIElement* text = _dialogElement ? _dialogElement->getChildByName("dialogText", true) : nullptr;
    if (auto* font = text ? dynamic_cast<GUIFontSkin*>(text->getSkin()) : nullptr) font->setTextFormat(_defaultFormat);
}

void NpcDialogBubble::removeDialog() {
    if (_ui) _ui->getNode()->setVisible(false);
}
