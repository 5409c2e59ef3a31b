#include "game/screens/templates/Tabs.h"
#include "base/Register.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<TabBehaviour, MurroBehaviour> page("TabBehaviour");
static const Register<TabButtonBehaviour, UIBehaviour> button("TabButtonBehaviour", [](auto& c) {
    c.template members<&TabButtonBehaviour::Button, &TabButtonBehaviour::DefaultState,
                       &TabButtonBehaviour::SelectedState, &TabButtonBehaviour::DefaultText,
                       &TabButtonBehaviour::SelectedText, &TabButtonBehaviour::NotifIcon,
                       &TabButtonBehaviour::NotifText, &TabButtonBehaviour::OnClick>();
});

void TabBehaviour::Show() {
    getUiObject()->SetActive(true);
    RefreshNotch();
}

void TabBehaviour::Hide() { getUiObject()->SetActive(false); }

void TabButtonBehaviour::SetSelected(bool value) {
    _selected = value;
    if (SelectedState) SelectedState->getUiObject()->SetActive(value);
    if (DefaultState) DefaultState->getUiObject()->SetActive(!value);
}

void TabButtonBehaviour::SetText(const std::string& text) {
    if (DefaultText) DefaultText->setText(text);
    if (SelectedText) SelectedText->setText(text);
}

TabsController::TabsController(ITabsBehaviour* view) : _view(view) {
    for (TabBehaviour* tab : pages()) tab->ParentBehaviour = view->getParent();
}

std::vector<TabBehaviour*> TabsController::pages() const {
    return _view ? _view->getTabsArrayElement() : std::vector<TabBehaviour*>();
}
std::vector<TabButtonBehaviour*> TabsController::buttons() const {
    return _view ? _view->getTabsButtonsElement() : std::vector<TabButtonBehaviour*>();
}

void TabsController::Start(int startIndex, const std::vector<std::string>& labels) {
    std::vector<TabButtonBehaviour*> buttons = this->buttons();
    for (size_t i = 0; i < buttons.size(); ++i) {
        if (i < labels.size()) buttons[i]->SetText(labels[i]);
        buttons[i]->OnClickedSignal.add(bind(this, &TabsController::OnTabClickedHandler));
    }
    if (startIndex >= 1 && startIndex <= int(buttons.size())) OnTabClickedHandler(buttons[size_t(startIndex - 1)]);
    RefreshNotch();
}

void TabsController::OnTabClickedHandler(TabButtonBehaviour* clickedTab) {
    if (isDisposed() || !_view || !_view->IsTabInteractable()) return;
    std::vector<TabButtonBehaviour*> buttons = this->buttons();
    std::vector<TabBehaviour*> tabs = pages();
    size_t clicked = buttons.size();
    for (size_t i = 0; i < buttons.size(); ++i)
        if (buttons[i] == clickedTab) clicked = i;
        else buttons[i]->SetSelected(false);
    for (size_t i = 0; i < tabs.size(); ++i)
        if (i != clicked) tabs[i]->Hide();
    if (clicked < tabs.size()) tabs[clicked]->Show();
    clickedTab->SetSelected(true);
    OnTabClicked.dispatch(clicked < buttons.size() ? int(clicked) + 1 : 0);
}

void TabsController::RefreshNotch() {
    for (TabBehaviour* tab : pages()) tab->RefreshNotch();
}

void TabsController::Update2PerSecond() {
    if (isDisposed()) return;
    for (TabBehaviour* tab : pages()) tab->Update2PerSecond();
}

void TabsController::onDispose() {
    for (TabBehaviour* tab : pages()) tab->OnParentClosed();
    for (TabButtonBehaviour* button : buttons()) button->OnClickedSignal.removeAll();
    Object::onDispose();
}
