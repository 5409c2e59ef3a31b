#include "game/world/hero/NpcDialogBubble.h"
#include "base/Register.h"
#include "client/capabilities/ICapabilities.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/Npc.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/text/TextColorParser.h"
#include <algorithm>

static const Register<NpcDialogBubble, GComponent> registered("NpcDialogBubble");

static constexpr int LINE_LENGTH = 50, HEAD = -120, ROW = 35, PADDING = 36;
static constexpr uint32_t INK = 0xFF2B2030;

void NpcDialogBubble::setup(Core* core, int npcRows) {
    auto* gui = GNode::createWithComponent<GUI>();
    gui->setUseNodePosition(true);
    gui->getNode()->setPosition(0, HEAD - (std::max(1, npcRows) - 1) * ROW);
    gui->getNode()->setVisible(false);
    getNode()->addChild(gui->getNode());
    _ui = gui;
    Ref<GUIElement> element =
        GPrototypeFactory::create<GUIElement>(*PrototypesCache::createProto("assets/dialog/dialog.xml"));
    gui->getRoot()->addChild(element);
    _dialogElement = element;
    GUIElement* text = element->getChildByName("dialogText", true);
    if (auto* font = text ? dynamic_cast<GUIFontSkin*>(text->getSkin()) : nullptr)
        _defaultFormat = font->getTextFormat();
}

/// The letters have the same size on the screen, however near the camera is.
void NpcDialogBubble::showText(int location, Core* core, const std::string& message) {
    IMurroCameraController* camera = location == Npc::CAMP   ? core->getUiCamera()
                                     : location == Npc::CITY ? core->getCityCamera()
                                                             : core->getMineCamera();
    GUIElement *text = _dialogElement->getChildByName("dialogText", true),
               *background = _dialogElement->getChildByName("dialogBackground", true);
    auto* font = text ? dynamic_cast<GUIFontSkin*>(text->getSkin()) : nullptr;
    if (!font || !background || !camera) return;
    double scale = 1 / std::max(0.1, camera->getZoom());
    font->setFontScale(scale);
    TextColorParserResult colored =
        TextColorParser::process(GameHelper::wrapText(message, LINE_LENGTH), _defaultFormat, INK);
    font->setTextFormat(colored.Format);
    text->setModel(colored.Text);
    double width = font->getMinWidth() + 2 * PADDING * scale, height = font->getMinHeight() + PADDING * scale;
    background->setPreferredWidth(width);
    background->setPreferredHeight(height);

    double x = getNode()->getX() + (location == Npc::MINE ? 0 : getNode()->getParent()->getX());
    background->setAnchorX(DecalContainer::getShiftIntoView(*camera, x, width));
    _dialogElement->setAlpha(1);
    _ui->getNode()->setVisible(true);
}

void NpcDialogBubble::onStartHide() {
    GUIElement* text = _dialogElement ? _dialogElement->getChildByName("dialogText", true) : nullptr;
    if (auto* font = text ? dynamic_cast<GUIFontSkin*>(text->getSkin()) : nullptr) font->setTextFormat(_defaultFormat);
}

void NpcDialogBubble::removeDialog() {
    if (_ui) _ui->getNode()->setVisible(false);
}
