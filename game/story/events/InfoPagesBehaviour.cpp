#include "game/story/events/InfoPagesBehaviour.h"
#include "base/Register.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"

static const Register<InfoPagesBehaviour, MurroBehaviour> registered("InfoPagesBehaviour", [](auto& c) {
    using T = InfoPagesBehaviour;
    c.template members<&T::NextButton, &T::PrevButton, &T::Scroll, &T::StepsHolder, &T::InfoItemPrefab, &T::StepPrefab,
                       &T::OnPrevClicked, &T::OnNextClicked>();
});

void InfoPagesBehaviour::Open(const std::vector<EventInfoData>& pages) {
    for (size_t i = 0; i < pages.size(); ++i) {
        _items.push_back(InfoItemPrefab->InstantiatePrefab(Scroll->content)->GetComponent<EventInfoItem>());
        _steps.push_back(StepPrefab->InstantiatePrefab(StepsHolder->getTransform())
                             ->GetComponent<InfoStepBehaviour>()
                             ->ActiveImage->getRectTransform());
    }
    _controller = make<EventInfoController>(getCore(), this);
    Scroll->WhenSized(bind(this, [this, pages] {
        _controller->Start(Scroll->viewport->getRectW(), pages);
        if (BaseAssetsWrapper* wrapper = getAssetsWrapper()) wrapper->loadAssets();
    }));
}

void InfoPagesBehaviour::OnPrevClicked() { _controller->OnPrevClicked(); }
void InfoPagesBehaviour::OnNextClicked() { _controller->OnNextClicked(); }

void InfoPagesBehaviour::OnDestroy() {
    if (_controller && Scroll) _controller->Hide();
    MurroBehaviour::OnDestroy();
}
