#include "game/story/tutorial/TutorialDevPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/story/tutorial/TutorialManager.h"

static const Register<TutorialDevPopup, AbstractPopup> registered("TutorialDevPopup", [](auto& c) {
    c.method("okMouseUp_handler", &TutorialDevPopup::okMouseUp_handler);
});

static constexpr uint32_t STEP_COLOR = 0xFF0000AA, ACTION_COLOR = 0xFF990033, END_COLOR = 0xFF000000;

void TutorialDevPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void TutorialDevPopup::show_protected() {
    _core->getTutorialManager()->onStateChange.add(bind(this, &TutorialDevPopup::refresh));
    refresh();
    AbstractPopup::show_protected();
}

void TutorialDevPopup::refresh() {
    if (_core->getTutorialManager()->isFinished()) return setText("text", "Tutorial is finished");
    std::string text;
    Ref<GTextFormat> colors = make<GTextFormat>();
    for (const TutorialDevInfo& line : _core->getTutorialManager()->getDevInfo()) {
        colors->setIndexColor(int(text.size()), line.type == TutorialDevInfo::STEP ? STEP_COLOR : ACTION_COLOR);
        text += line.info;
        colors->setIndexColor(int(text.size()), END_COLOR);
    }
    setText("text", text); // which takes the former colours away
    if (auto* skin = dynamic_cast<GUIFontSkin*>(getElement("text")->getSkin())) skin->setTextFormat(colors);
}

void TutorialDevPopup::okMouseUp_handler(const GMouseInput&) { close(); }

void TutorialDevPopup::onClose() {
    hideDialog();
    _data["callback"]();
}
