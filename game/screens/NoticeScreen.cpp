#include "game/screens/NoticeScreen.h"
#include "base/Register.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/media/assets/ScreenAssetWrapper.h"

static const Register<NoticeScreen, AbstractScreen> registered("NoticeScreen");

Ref<ScreenAssetWrapper> NoticeScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "notice");
}

void NoticeScreen::showStart() {
    static const Ref<GPrototype> prototype = GXmlPrototypeParser::fromXml(R"(
        <element name="notice" anchorRight="1" anchorBottom="1">
          <element skin="@solid_black" anchorRight="1" anchorBottom="1" color="0x2b1a1e"/>
          <element skin="@panel_wood" anchorAlign="MIDDLE_CENTER" pivotAlign="MIDDLE_CENTER" preferredWidth="1200" preferredHeight="420">
            <element name="notice_text" skin="@oswald_60_brown_center_middle" anchorRight="1" anchorBottom="1" left="90" right="90"/>
          </element>
        </element>)");
    if (!_ui) setupUI();
    Ref<GUIElement> notice = GPrototypeFactory::create<GUIElement>(*prototype);
    notice->getChildByName("notice_text", true)->setModel(screenId + " is not open yet");
    notice->onMouseClick().add(bind(this, [this](const GMouseInput&) { handleSystemBackButton(); }));
    _ui->getRoot()->addChild(notice);
    _prototypeInstance = notice;
    showEnd();
}

bool NoticeScreen::handleSystemBackButton() { return _core && _core->back(); }
