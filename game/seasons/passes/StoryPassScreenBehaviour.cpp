#include "game/seasons/passes/StoryPassScreenBehaviour.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/storage/ResourceId.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/hud/TopMenu.h"
#include "game/screens/PopupManager.h"
#include "game/screens/templates/HostPopup.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/seasons/passes/EventpassScreenController.h"
#include "game/seasons/passes/StoryPassManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<StoryPassScreenBehaviour, HostScreenBehaviour>
    registered("StoryPassScreenBehaviour", [](auto& c) {
        using T = StoryPassScreenBehaviour;
        c.template members<&T::TrackHolder, &T::Track, &T::ScrollBGTop, &T::ScrollBGBottom, &T::ToolTipButton,
                           &T::ToolTip, &T::ToggleInterstitialsTooltip, &T::TitleText, &T::EndsInText,
                           &T::EndsInValueText, &T::OnBackButtonClick, &T::OnInfoButtonClick>();
    });

static EventPassInstance* eventPass(Core& core) {
    EventPassManager& passes = *core.getGameManagers()->getEventPassManager();
    return passes.canShowEventIcon(passes.getEventPassId())
               ? static_cast<EventPassInstance*>(passes.getPassById(passes.getEventPassId(), false))
               : nullptr;
}

static const HudButton::Register
    button({.name = "eventPassButton",
            .icon = "ico_event_pass",
            .isShown = [](Core& core) { return eventPass(core) != nullptr; },
            .open = [](Core& core) { core.showScreen(ScreenType::EVENT_PASS, Dynamic::object()); },
            .getText =
                [](Core& core) {
                    EventPassInstance* pass = eventPass(core);
                    return pass ? pass->getWayToReward().getText() : "";
                },
            .getBadge =
                [](Core& core) {
                    EventPassInstance* pass = eventPass(core);
                    return pass ? pass->getNumberOfUnclaimedRewards() : 0;
                }});

// Behind the track lies the camp of the region in which he began

static const PackageDescriptor& getBackground(Core& core) {
    static const PackageDescriptor* const CAMPS[] = {ResourceId::CAMP_EGYPT_BG,  ResourceId::CAMP_VALHALLA_BG,
                                                     ResourceId::CAMP_CHINA_BG,  ResourceId::CAMP_ATLANTIS_BG,
                                                     ResourceId::CAMP_GREECE_BG, ResourceId::CAMP_AMERICA_BG,
                                                     ResourceId::CAMP_TERRA_BG,  ResourceId::CAMP_MARS_BG};
    PassInstance* pass = core.getGameManagers()->getStoryPassManager()->getPassById(0);
    int region = pass ? pass->getStartedRegion() : core.getDataManager()->getLastRegion();
    return *CAMPS[std::clamp(region, 1, int(std::size(CAMPS))) - 1];
}

Ref<ScreenAssetWrapper> StoryPassScreenBehaviour::GetAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(getCore(), "StoryPassAssetWrapper", nullptr, false, &getBackground(*getCore()));
}

/// It fills the room below the title, whatever shape that has.
void StoryPassScreenBehaviour::RefreshNotch() {
    constexpr double TITLE = 150, SHAPE = 2.27;
    HostScreenBehaviour::RefreshNotch();
    const GViewport& view = getCore()->getUiCameraNew()->getViewport();
    double width = view.getVisibleWidth(), height = view.getVisibleHeight() - TITLE;
    RectTransform& camp = *ScrollBGTop->getRectTransform();
    camp.setSizeDeltaX(std::max(width, height * SHAPE));
    camp.setSizeDeltaY(std::max(height, width / SHAPE));
    ScrollBGBottom->getRectTransform()->setSizeDeltaX(width);
}

void StoryPassScreenBehaviour::Start() {
    HostScreenBehaviour::Start();
    getCore()->getBottomMenu()->hide();
    getCore()->getTopMenu()->hide();
    PassType type = _screenHolder->screenId == ScreenType::EVENT_PASS ? PassType::EVENT : PassType::STORY;
    EndsInText->setText(L::trans("GUI3328"));
    const PackageDescriptor& camp = getBackground(*getCore());
    ScrollBGTop->setSprite(camp.textures[0].id);
    ScrollBGBottom->setSprite(camp.textures[1].id);
    _controller = Track->InstantiatePrefab(TrackHolder)->GetComponent<EventpassScreenController>();
    _controller->Open(type == PassType::EVENT ? getCore()->getGameManagers()->getEventPassManager()->getEventPassId()
                                              : _openProperties["PassId"].toInt(),
                      type);
    std::string title = L::trans("GUI3166");
    if (auto* pass = dynamic_cast<EventPassInstance*>(_controller->getPass()))
        title = L::trans(getCore()->getLoadersManager()->getStoriesLoader()->getNameLoc(pass->getEventId()));
    TitleText->setText(title);
}

void StoryPassScreenBehaviour::Hide() {
    HostScreenBehaviour::Hide();
    getCore()->getTopMenu()->show();
}

/// An event's pass is only there while it runs; that of the story can be emptied after its end.
void StoryPassScreenBehaviour::checkEventPassActive() {
    PassInstance* pass = _controller ? _controller->getPass() : nullptr;
    bool isOver =
        !pass || (pass->getType() == PassType::EVENT &&
                  !getCore()->getGameManagers()->getEventPassManager()->getPassById(pass->getPassId(), false));
    if (isOver && !getCore()->isChangingScreen())
        getCore()->showScreen(ScreenType::CAMP_UPPER, Dynamic::object({{"showWarning", L::trans("GUI3797")}}));
}

void StoryPassScreenBehaviour::Update2PerSecond() {
    checkEventPassActive();
    setShown(ToolTipButton, VideoRewardsManager::seesInterstitials(getCore()));
    if (_eventEnded || !_controller || !_controller->getPass()) return;
    int remaining = _controller->getPass()->getRemainingTime();
    _eventEnded = remaining < 1;
    EndsInValueText->setText(_eventEnded ? "" : L::formatTime(remaining, 24));
    if (!_eventEnded) return;
    EndsInText->setText(L::transToUpperCase("GUI3647"));
    _controller->HideBuyButton();
}

void StoryPassScreenBehaviour::OnBackButtonClick() { HandleSystemBackButton(); }

void StoryPassScreenBehaviour::ToggleInterstitialsTooltip() { setShown(ToolTip, !isShown(ToolTip)); }

bool StoryPassScreenBehaviour::closePanel() {
    bool isOpen = isShown(ToolTip) && !_screenHolder->isPaused();
    if (isOpen) ToggleInterstitialsTooltip();
    return isOpen;
}

void StoryPassScreenBehaviour::OnInfoButtonClick() {
    if (!_controller->getPass()) return;
    getCore()->getPopupManager()->showDialogByPopupId(
        Popups::StoryPassInfoPopup, Dynamic::object({{"PassId", _controller->getPass()->getPassId()},
                                                     {"PassType", int(_controller->getPass()->getType())}}));
}
