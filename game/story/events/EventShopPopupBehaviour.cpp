#include "game/story/events/EventShopPopupBehaviour.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/player/hud/MaterialBars.h"
#include "game/player/shop/EventShopTab.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/SettingsPopup.h"
#include "game/screens/templates/HostScreen.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

/// Its cards. A building leads to the camp, and gems that are missing to where they are sold.
class EventShopPage : public EventShopTab {
public:
    int EventId = 0;
    GCallback0 OnLeave;

protected:
    void Start() override {
        EventShopTab::Start();
        _shopkeeper->onLeave.add(bind(this, [this] { OnLeave.dispatch(); }));
    }
    int getEventId() const override { return EventId; }
    const char* getShopType() const override { return "event_shop"; }
};

static const Register<EventShopPage, EventShopTab> page("EventShopPage");
static const Register<EventShopPopupBehaviour, HostPopupBehaviour> registered("EventShopPopupBehaviour", [](auto& c) {
    using T = EventShopPopupBehaviour;
    c.template members<&T::SafeArea, &T::EventImage, &T::InfoText, &T::MaterialBars, &T::Shop,
                       &T::OnSettingsButtonClick>();
});

int EventShopPopupBehaviour::getEventId() const { return readInt(_openProperties["eventId"]); }

void EventShopPopupBehaviour::Show() {
    Shop->EventId = getEventId();
    Shop->OnLeave.add(bind(this, &HostPopupBehaviour::OnCloseButtonClick));
    HostPopupBehaviour::Show();
    Shop->Show();
}

void EventShopPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    LoadersManager& tables = *getCore()->getLoadersManager();
    int material = std::max(1, readInt(_openProperties["eventMaterialId"]));
    LoadSpriteToImage(EventImage, tables.getStoriesLoader()->getShelfGraphics(getEventId()), "graphics/map/");
    setShown(MaterialBars->RightMaterial1, false);
    MaterialBars->LeftMaterial1->Setup(ItemType::SYSTEM, ItemId::SYSTEM_XP);
    MaterialBars->LeftMaterial2->Setup(ItemType::SYSTEM, ItemId::SYSTEM_STAMINA);
    MaterialBars->RightMaterial2->Setup(ItemType::MATERIAL, material);
    MaterialBars->RightMaterial3->Setup(ItemType::MATERIAL, ItemId::ITEM_GEM);
    MaterialBars->LeftMaterial1->MaterialImage->setSprite("ico_xp");
    MaterialBars->LeftMaterial1->ProgressImage->setSprite("bar_blue");
    MaterialBars->LeftMaterial2->MaterialImage->setSprite("ico_energy");
    MaterialBars->LeftMaterial2->ProgressImage->setSprite("bar_green");
    LoadSpriteToImage(MaterialBars->RightMaterial2->MaterialImage,
                      tables.getObjectMobileAsset(material, ItemType::MATERIAL) + "_small", "graphics/all/");
}

void EventShopPopupBehaviour::Update2PerSecond() {
    StoriesManager& stories = *getCore()->getStoriesManager();
    InfoText->setText(stories.isStoryActive(getEventId())
                          ? L::trans("GUI3835", {L::formatTime(stories.getStoryRemainingTime(getEventId()))})
                          : L::trans("GUI3337"));
    Shop->Update2PerSecond();
}

void EventShopPopupBehaviour::RefreshNotch() { keepOffNotch(*getCore(), *SafeArea); }

void EventShopPopupBehaviour::OnSettingsButtonClick() {
    getCore()->getPopupManager()->showDialog<SettingsPopup>({}, {.alwaysOnTop = true});
}

void EventShopPopupBehaviour::Hide() {
    HostPopupBehaviour::Hide();
    _openProperties["onClosed"]();
}
