#include "game/story/tutorial/SpeakerHintPopup.h"
#include "base/Register.h"
#include "base/Text.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/tutorial/TutorialGuiHandler.h"
#include "game/story/tutorial/TutorialManager.h"

static const Register<SpeakerHintPopup, AbstractPopup> registered("SpeakerHintPopup", [](auto& c) {
    c.method("okMouseUp_handler", &SpeakerHintPopup::okMouseUp_handler);
});

void SpeakerHintPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    if (const HintPopupContent* content = dialogData["content"].record<HintPopupContent>()) _content = *content;
}

bool SpeakerHintPopup::isCallToAction() const {
    TutorialManager* tutorial = _core ? _core->getTutorialManager() : nullptr;
    return _content.type == CALL_TO_ACTION && tutorial && !tutorial->getGuiHandler()->isIdle();
}

void SpeakerHintPopup::show_protected() {
    if (TutorialManager* tutorial = _core->getTutorialManager(); tutorial && _content.type == INFO) tutorial->pause();
    getElement("black_screen")->setVisible(_content.type == INFO);
    addContent();
    showPicture(getElement("img_speaker_head"), _content.speaker, "graphics/quests/", 320);
    setPosition();
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

/// The control that he asks for closes him.
void SpeakerHintPopup::showReady() {
    AbstractPopup::showReady();
    if (!isCallToAction()) return;
    TutorialGuiHandler* ways = _core->getTutorialManager()->getGuiHandler();
    ways->setCalledToAct(true);
    ways->onPressed.addOnce(bind(this, [this] { hideDialog(); }));
}

/// Once the hand is there he lets the taps through to the control; before, they would reach whatever lies behind him. There
/// may be nothing to press, say when he can't pay, or has pulled it out of sight: then any tap will do.
void SpeakerHintPopup::update_protected(double deltaMs) {
    constexpr double PATIENCE = 3000;
    if (_content.type != CALL_TO_ACTION) return;
    bool isPointing = isCallToAction() && _core->getTutorialManager()->getGuiHandler()->getHandElement();
    getNode()->setMouseEnabled(!isPointing);
    getNode()->setMouseChildren(!isPointing);
    if (manager->getVisiblePopups().size() == 1) _core->getScreenManager()->getNode()->setMouseChildren(isPointing);
    _withoutHand = isPointing ? 0 : _withoutHand + deltaMs;
    if (_withoutHand < PATIENCE) return;
    _core->getTutorialManager()->getGuiHandler()->setCalledToAct(false);
    _content.type = INFO;
}

void SpeakerHintPopup::hide() {
    Ref<TutorialManager> tutorial = _core ? _core->getTutorialManager() : nullptr;
    if (_content.type == CALL_TO_ACTION && tutorial) tutorial->getGuiHandler()->setCalledToAct(false);
    AbstractPopup::hide();
    if (_content.type == INFO && tutorial) tutorial->resume();
}

/// One below the other. What is no text's key is a picture; pictures take the room that the texts leave.
void SpeakerHintPopup::addContent() {
    constexpr double LARGEST = 260;
    static const Ref<GPrototype> text = GXmlPrototypeParser::fromXml(
        R"(<element skin="@oswald_54_brown_center_middle" anchorAlign="TOP_CENTER" pivotAlign="TOP_CENTER"/>)");
    static const Ref<GPrototype> picture =
        GXmlPrototypeParser::fromXml(R"(<element anchorAlign="TOP_CENTER" pivotAlign="TOP_CENTER"/>)");
    GUIElement* content = getElement("content");
    double width = content->getPreferredWidth(), room = content->getPreferredHeight(), texts = 0;
    struct Part {
        GUIElement* element;
        std::string asset, said; // one of them
    };
    std::vector<Part> parts;
    int pictures = 0;
    for (const std::string& name : split(_content.content, ",")) {
        std::string key = trim(name), said = LocalizationManager::trans(key);
        bool isPicture = said.starts_with("??");
        Ref<GUIElement> element = GPrototypeFactory::create<GUIElement>(isPicture ? *picture : *text);
        content->addChild(element);
        parts.push_back({element, isPicture ? key : "", said});
        pictures += isPicture;
        if (isPicture) continue;
        int height = GameHelper::getTextHeight(said, width, dynamic_cast<GUIFontSkin*>(element->getSkin()), 12);
        element->setPreferredWidth(width);
        element->setPreferredHeight(height);
        texts += height;
    }
    double most = pictures ? room * 0.6 : room, scale = texts > most ? most / texts : 1;
    texts *= scale;
    for (const Part& part : parts) {
        if (!part.asset.empty()) continue;
        part.element->setPreferredHeight(part.element->getPreferredHeight() * scale);
        GameHelper::setTextModel(part.element, part.said);
    }
    double size = pictures ? std::min(LARGEST, (room - texts) / pictures) : 0, y = (room - texts - size * pictures) / 2;
    for (const Part& part : parts) {
        part.element->setAnchorY(y);
        if (!part.asset.empty()) {
            part.element->setPreferredWidth(size);
            part.element->setPreferredHeight(size);
            Ref<GUIElement> image = make<GUIElement>(GUISkinManager::getSkin("asset"));
            image->setPivotAlign(GUIAlignType::MIDDLE_CENTER);
            image->setAnchorX(size / 2);
            image->setAnchorY(size / 2);
            part.element->addChild(image);
            showPicture(image, part.asset, "graphics/tutorial2/", size);
        }
        y += part.element->getPreferredHeight();
    }
}

void SpeakerHintPopup::showPicture(GUIElement* element, const std::string& asset, const char* folder, double width) {
    if (!asset.empty()) AssetSkin::show(element, _assetWrapper->createAsset(asset, false, folder), width);
}

/// As on a keypad.
void SpeakerHintPopup::setPosition() {
    constexpr double SIDE = 600, BOTTOM = -380, TOP = 450;
    constexpr GUIAlignType PLACES[] = {
        GUIAlignType::BOTTOM_LEFT, GUIAlignType::BOTTOM_CENTER, GUIAlignType::BOTTOM_RIGHT,
        GUIAlignType::MIDDLE_LEFT, GUIAlignType::MIDDLE_CENTER, GUIAlignType::MIDDLE_RIGHT,
        GUIAlignType::TOP_LEFT,    GUIAlignType::TOP_CENTER,    GUIAlignType::TOP_RIGHT};
    GUIElement* body = getElement("popup_body");
    if (!body || _content.position < 1 || _content.position > 9) return;
    int column = (_content.position - 1) % 3, row = (_content.position - 1) / 3;
    body->setState(column == 0 ? "left" : "right");
    body->setAnchorAlign(PLACES[_content.position - 1]);
    body->setAnchorX(column == 0 ? SIDE : column == 2 ? -SIDE : 0);
    body->setAnchorY(row == 0 ? BOTTOM : row == 2 ? TOP : 0);
}

void SpeakerHintPopup::okMouseUp_handler(const GMouseInput&) {
    if (!isCallToAction()) hideDialog();
}
