#include "game/story/tutorial/SpeakerHintPopup.h"
#include "base/Register.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/story/tutorial/TutorialManager.h"

static const Register<SpeakerHintPopup, AbstractPopup> registered("SpeakerHintPopup", [](auto& c) {
    c.method("okMouseUp_handler", &SpeakerHintPopup::okMouseUp_handler);
});

void SpeakerHintPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "SpeakerHintPopup";
    if (const HintPopupContent* content = dialogData["content"].record<HintPopupContent>()) _content = *content;
}

/// What is no text's key is a picture.
void SpeakerHintPopup::show_protected() {
    if (TutorialManager* tutorial = _core->getTutorialManager()) tutorial->pause();
    getElement("black_screen")->setAlpha(_content.type == INFO ? 1 : 0);
    std::string text, picture;
    for (const std::string& part : split(_content.content, ",")) {
        std::string key = trim(part), said = LocalizationManager::trans(key);
        if (said.starts_with("??")) picture = key;
        else text += (text.empty() ? "" : "\n") + said;
    }
    setText("content", text);
    auto show = [this](const char* element, const std::string& asset, const char* folder, double width) {
        GUIElement* image = getElement(element);
        auto* skin = image ? dynamic_cast<AssetSkin*>(image->getSkin()) : nullptr;
        if (skin && !asset.empty()) skin->attachAsset(_assetWrapper->createAsset(asset, false, folder), width);
    };
    show("content_picture", picture, "graphics/tutorial2/", 260);
    show("img_speaker_head", _content.speaker, "graphics/quests/", 320);
    setPosition();
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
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
    WeakRef<Core> core = _core;
    hideDialog();
    if (core && core->getTutorialManager()) core->getTutorialManager()->resume();
}
