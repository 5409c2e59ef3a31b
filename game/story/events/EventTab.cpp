#include "game/story/events/EventTab.h"
#include "engine/gui/GUIElement.h"
#include "game/story/events/EventScreen.h"

EventTab::EventTab(EventScreen* screen, GUIElement* element) : _screen(screen), _prototypeInstance(element) {
    element->setController(this);
    element->setVisible(false);
}

void EventTab::showTab() { _prototypeInstance->setVisible(true); }
void EventTab::hideTab() { _prototypeInstance->setVisible(false); }
GUIElement* EventTab::part(const char* name) const { return _prototypeInstance->getChildByName(name, true); }
Core* EventTab::core() const { return _screen->getCore(); }
ScreenAssetWrapper* EventTab::assets() const { return _screen->getAssetWrapper(); }
void EventTab::onDispose() {
    _prototypeInstance->dispose();
    Object::onDispose();
}
