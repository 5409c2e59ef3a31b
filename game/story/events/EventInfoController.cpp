#include "game/story/events/EventInfoController.h"
#include "base/Register.h"
#include "game/backend/localization/LocalizationManager.h"
#include "gui/scroll/SlideController2.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"

static const Register<EventInfoItem, MurroBehaviour> item("EventInfoItem", [](auto& c) {
    c.template members<&EventInfoItem::TitleText, &EventInfoItem::Text, &EventInfoItem::Image>();
});
static const Register<InfoStepBehaviour, MurroBehaviour> step("InfoStepBehaviour", [](auto& c) {
    c.alias("661f9619be3e75447bd2c2952ef5cbaf");
    c.property("ActiveImage", &InfoStepBehaviour::ActiveImage);
});

static constexpr int SPEED = 5000; // pixels a second

void EventInfoController::Start(double elementWidth, const std::vector<EventInfoData>& data, bool setElementWidth) {
    select(0);
    _scrolling = false;
    ScrollView& scroll = *_view->ScrollElement();
    scroll.SetUiCamera(_core->getUiCameraNew());
    scroll.SetSnapMode(true, true);
    std::vector<int> sizes;
    std::vector<WeakRef<EventInfoItem>> pages = _view->ItemsElement();
    for (size_t i = 0; i < pages.size() && i < data.size(); ++i) {
        EventInfoItem& page = *pages[i];
        if (setElementWidth) page.getRectTransform()->setSizeDeltaX(elementWidth);
        else elementWidth = page.getRectTransform()->getRectW();
        const std::string& title = data[i].TitleLoca;
        if (page.TitleText)
            page.TitleText->setText(title.empty()                 ? ""
                                    : data[i].ForceUpperCaseTitle ? LocalizationManager::transToUpperCase(title)
                                                                  : LocalizationManager::trans(title));
        page.Text->Color = data[i].UseColorText;
        page.Text->setText(LocalizationManager::trans(data[i].DescLoca));
        _view->Parent()->LoadSpriteToImage(page.Image, data[i].Asset, data[i].AssetPath);
        sizes.push_back(int(elementWidth));
    }
    scroll.SetItemSizes(sizes);
    if (SlideController2* slider = scroll.getScrollController()) {
        slider->snapIndexChangedCallback.add(bind(this, &EventInfoController::OnSnapIndexChanged));
        slider->controllerFinishedCallback.add(bind(this, &EventInfoController::OnScrollFinished));
        slider->dragStartedCallback.add(bind(this, &EventInfoController::OnScrollStarted));
    }
}

void EventInfoController::Hide() {
    if (ScrollView* scroll = _view->ScrollElement())
        if (SlideController2* slider = scroll->getScrollController()) {
            slider->snapIndexChangedCallback.remove(bind(this, &EventInfoController::OnSnapIndexChanged));
            slider->controllerFinishedCallback.remove(bind(this, &EventInfoController::OnScrollFinished));
            slider->dragStartedCallback.remove(bind(this, &EventInfoController::OnScrollStarted));
        }
    for (const WeakRef<EventInfoItem>& page : _view->ItemsElement())
        if (page) _view->Parent()->StopLoadSpriteToImage(page->Image);
}

void EventInfoController::select(int index) {
    _selectedIndex = index;
    InvalidateButtons();
}

void EventInfoController::OnPrevClicked() {
    if (_scrolling || _selectedIndex < 1) return;
    select(_selectedIndex - 1);
    _view->ScrollElement()->ScrollToIndex(_selectedIndex, 0, SPEED);
}

void EventInfoController::OnNextClicked() {
    if (_scrolling || _selectedIndex >= int(_view->StepsArrayElement().size()) - 1) return;
    select(_selectedIndex + 1);
    _view->ScrollElement()->ScrollToIndex(_selectedIndex, 0, SPEED);
}

void EventInfoController::InvalidateButtons() {
    std::vector<WeakRef<RectTransform>> steps = _view->StepsArrayElement();
    _view->PrevButtonElement()->getUiObject()->SetActive(_selectedIndex > 0);
    _view->NextButtonElement()->getUiObject()->SetActive(_selectedIndex < int(steps.size()) - 1);
    for (size_t i = 0; i < steps.size(); ++i)
        if (steps[i]) steps[i]->getUiObject()->SetActive(int(i) == _selectedIndex);
}

void EventInfoController::OnSnapIndexChanged(int index) { select(index); }
