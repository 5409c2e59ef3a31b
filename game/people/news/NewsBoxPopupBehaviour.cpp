#include "game/people/news/NewsBoxPopupBehaviour.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/SystemUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/DWHEvents.h"
#include "client/timers/TimeUtils.h"
#include "client/utils/ObjectsPool.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MailLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SpecialWeeksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/news/NewsPopupsManager.h"
#include "game/people/news/NewsScrollItemElement.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestPopup.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/GridLayoutGroup.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<NewsBoxPopupBehaviour, UIBehaviour> registered("NewsBoxPopupBehaviour", [](auto& c) {
    using T = NewsBoxPopupBehaviour;
    c.template members<&T::PopupTitleText, &T::MessageTitleText, &T::MessageText, &T::DateText, &T::NoNewsTxt,
                       &T::PriceTxt, &T::InfoText, &T::SpecialWeekText1, &T::SpecialWeekText2, &T::Scroll,
                       &T::DetailScroll, &T::ScrollItemElement, &T::ScrollItemEventElement, &T::Ribbon, &T::DetailPanel,
                       &T::ButtonsPanel, &T::ImagePanel, &T::InfoPanel, &T::ComunityPanel, &T::MurroPanel,
                       &T::SpecialWeekPanel, &T::MessageImage, &T::RewardsPanel, &T::ActivateBtn, &T::InfoBtn,
                       &T::ClaimBtn, &T::PlayBtn, &T::DoBtn, &T::OnClaimBtnClicked, &T::OnInfoBtnClicked,
                       &T::OnPlayBtnClicked, &T::OnActivateClicked, &T::OnDoBtnClicked, &T::OnTwitterButtonClick,
                       &T::OnFacebookButtonClick, &HostPopupBehaviour::OnCloseButtonClick>();
});

namespace {

constexpr const char *INFO_TAB = "Info Tab", *MAP_TAB = "Map Tab", *SHOP_TAB = "Shop Tab";
constexpr double FACEBOOK_APP_TIME = 1;

void write(Text* text, const std::string& value) {
    if (text) text->setText(value);
}
void label(wrapper::Button* button, const std::string& value) {
    if (button) write(button->Text, value);
}

} // namespace

NewsPopupsManager& NewsBoxPopupBehaviour::news() const { return *getCore()->getGameManagers()->getNewsPopupsManager(); }
static MailLoaderCSV& table() { return *Core::instance->getLoadersManager()->getMailLoader(); }
int NewsBoxPopupBehaviour::selectedEvent() const {
    return _selectedData ? table().getEventId(_selectedData->def_id) : 0;
}

void NewsBoxPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    bool isFake = SystemUtil::instance().isFakeLoginUsed();
    if (!isFake) DWHEvents::sendNewsOpenScreen();
    setShown(DetailPanel, false);
    write(PopupTitleText, L::trans("GUI3649"));
    label(ClaimBtn, isFake ? "Fake login (NO CLAIM)" : L::trans("GUI2129"));
    label(InfoBtn, L::trans("GUI3331"));
    label(ActivateBtn, L::trans("GUI3656"));
    label(PlayBtn, L::trans("GUI3121"));
    initScrollablePart();
}

/// Once: a mail that expires while the box is open stays listed.
void NewsBoxPopupBehaviour::initScrollablePart() {
    for (ScrollView* scroll : {Scroll.get(), DetailScroll.get()}) scroll->SetUiCamera(getCore()->getUiCameraNew());
    std::vector<NewsMessageData*> messages = news().getUnExpiredMails();
    NoNewsTxt->getUiObject()->SetActive(messages.empty());
    write(NoNewsTxt, L::trans("NWS001"));
    StoriesListData stories = getCore()->getStoriesManager()->getStoriesIds();
    std::vector<int> premium = stories._premium_inactive_bought, sizes;
    premium.insert(premium.end(), stories._premium_inactive_not_bought.begin(),
                   stories._premium_inactive_not_bought.end());
    auto* wanted = _openProperties["MessageToOpen"].to<NewsMessageData>();
    int first = 0;
    _itemsPool = make<ObjectsPool>();
    Scroll->SetPoolMode();
    Scroll->InvalidateCallback()->add(bind(this, &NewsBoxPopupBehaviour::InvalidateItems));
    for (NewsMessageData* mail : messages) {
        constexpr int HEIGHT = 119, EVENT_HEIGHT = 161;
        int event = table().getEventId(mail->def_id);
        if (event >= 1) mail->notBought = std::ranges::find(premium, event) != premium.end();
        auto line = make<NewsScrollData>();
        line->mail = mail;
        line->isEvent = table().getMessageType(mail->def_id).starts_with("event");
        if (mail == wanted) first = int(sizes.size());
        sizes.push_back(line->isEvent ? EVENT_HEIGHT : HEIGHT);
        _mails.push_back(line);
    }
    Scroll->SetItemSizes(sizes);
    if (!sizes.empty()) ShowDetail(_mails[size_t(first)]->mail, false, first);
}

// Only the lines in view are there: some players keep thousands of mails

void NewsBoxPopupBehaviour::InvalidateItems(int dataIndex, bool hide, int anchor) {
    ScrollPoolHelper::InvalidateItems(_mails, dataIndex, *Scroll, *_itemsPool, *this, hide, anchor);
}

Component* NewsBoxPopupBehaviour::CreateElement(ScrollData& data) {
    const Ref<Prefab>& look = static_cast<NewsScrollData&>(data).isEvent ? ScrollItemEventElement : ScrollItemElement;
    auto* item = look->InstantiatePrefab(Scroll->content)->GetComponent<NewsScrollItemElement>();
    item->OnClicked.add(bind(this, &NewsBoxPopupBehaviour::OnItemClicked));
    return item;
}

void NewsBoxPopupBehaviour::InvalidateElement(ScrollData& data, Component* element) {
    auto& item = *static_cast<NewsScrollItemElement*>(element);
    NewsMessageData* mail = static_cast<NewsScrollData&>(data).mail;
    item.SetSelected(mail == _selectedData);
    item.SetData(getCore(), mail, this);
}

void NewsBoxPopupBehaviour::refreshItems() {
    for (const Ref<NewsScrollData>& line : _mails)
        if (auto* item = static_cast<NewsScrollItemElement*>(line->Element.get())) {
            item->SetSelected(line->mail == _selectedData);
            item->Refresh();
        }
}

void NewsBoxPopupBehaviour::OnItemClicked(NewsScrollItemElement* item) { ShowDetail(item->getData(), false); }

// The mail that he reads

void NewsBoxPopupBehaviour::ShowDetail(NewsMessageData* data, bool keepDetailScrollPosition, int setToIndex) {
    if (!data) return;
    _selectedData = data;
    NewsMessageData& mail = *data;
    if (!SystemUtil::instance().isFakeLoginUsed()) DWHEvents::sendNewsSelectNews(mail.def_id);
    _keepDetailScrollPosition = keepDetailScrollPosition;
    _setToIndex = setToIndex;
    setShown(DetailPanel);
    news().readMail(&mail);
    write(MessageText, L::trans(table().getMessageLoc(mail.def_id)));
    hideDetails();

    if (!table().getPrimaryButtonTarget(mail.def_id).empty()) {
        std::string key = table().getButtonLoc(mail.def_id);
        setShown(ButtonsPanel), setShown(DoBtn);
        label(DoBtn, L::trans(key.empty() ? "GUI3657" : key));
    }
    std::string type = table().getMessageType(mail.def_id), header = table().getHeaderLoc(mail.def_id);
    int event = selectedEvent();
    std::string titleKey = showByType(type, event), title = titleKey.empty() ? "" : L::trans(titleKey);
    if (mail.containsRewards()) showRewards();
    int week = table().getSpecialWeekId(mail.def_id);
    int weekRemaining =
        week < 1 ? 0 : getCore()->getLoadersManager()->getSpecialWeeksLoader()->getFinish(week) - ServerTime::now();
    setShown(SpecialWeekPanel, weekRemaining > 0);
    if (weekRemaining > 0)
        write(SpecialWeekText1, L::trans("GUI3713")), write(SpecialWeekText2, L::formatTime(weekRemaining));
    showPicture(type);
    if (event >= 1) title = L::transToUpperCase(getCore()->getLoadersManager()->getStoriesLoader()->getNameLoc(event));
    write(MessageTitleText, header.empty() ? title : L::trans(header));
    write(DateText, mail.getDate());
    _assetsWrapper->loadAssets();
    refreshItems();
    if (auto* buttons = ButtonsPanel->GetComponent<HorizontalLayoutGroup>()) buttons->SetDirty();
    _needInvalidateScrollSize = true; // its text is laid out with the next frame
    InvalidateScroll();
}

void NewsBoxPopupBehaviour::hideDetails() {
    for (wrapper::Button* button : {ActivateBtn.get(), InfoBtn.get(), PlayBtn.get(), ClaimBtn.get(), DoBtn.get()})
        setShown(button, false);
    for (RectTransform* panel :
         {ImagePanel.get(), ButtonsPanel.get(), InfoPanel.get(), ComunityPanel.get(), MurroPanel.get(), Ribbon.get()})
        setShown(panel, false);
    RewardsPanel->ReturnElementsToPool();
    setShown(RewardsPanel, false);
    StopLoadSpriteToImage(MessageImage);
    _refreshEventId = 0;
}

std::string NewsBoxPopupBehaviour::showByType(const std::string& type, int event) {
    if (type.starts_with("event")) {
        showEvent(type, event);
        return "";
    }
    if (type == "survey" || type == "community_selection") setShown(ButtonsPanel);
    if (type == "community_selection") setShown(ComunityPanel);
    return type == "system"                ? "GUI3668"
           : type == "gift"                ? "GUI3659"
           : type == "survey"              ? "GUI3661"
           : type == "community_selection" ? "GUI3669"
                                           : "GUI3663";
}

void NewsBoxPopupBehaviour::showEvent(const std::string& type, int event) {
    StoriesManager& stories = *getCore()->getStoriesManager();
    bool isRunning = event >= 1 && stories.isStoryActive(event),
         isInShopTime = event >= 1 && stories.isStoryActive(event, true);
    setShown(ButtonsPanel);
    setShown(Ribbon, type == "event");
    bool isForSale = type == "event_shop" && _selectedData->notBought;
    setShown(ActivateBtn, isForSale);
    if (isForSale) write(PriceTxt, GameHelper::formatNumber(stories.getPremiumPrice(event)));
    setShown(InfoBtn, isRunning || (type == "event_free" && isFreeEvent(event))); // its page begins the event
    setShown(PlayBtn, !isForSale && isInShopTime);
    label(PlayBtn, L::trans(isRunning ? "GUI3121" : "GUI0022"));
    if (!isInShopTime) return;
    setShown(InfoPanel);
    write(InfoText, L::trans("GUI3328") + " " + L::formatTime(GetEventRemaining(event)));
    _refreshEventId = event;
}

void NewsBoxPopupBehaviour::showRewards() {
    setShown(RewardsPanel);
    RewardsPanel->ShowRewards(_selectedData->getAllRewards(), *this, *getCore()->getLoadersManager());
    if (auto* grid = RewardsPanel->GetComponent<GridLayoutGroup>()) { // the mail is as long as its rows
        int columns = std::max(1, grid->getConstraintCount()), count = int(RewardsPanel->GetElements().size());
        double row = grid->getCellSizeY() + grid->getSpacingY();
        grid->getRectTransform()->setSizeDeltaY((count + columns - 1) / columns * row - grid->getSpacingY());
    }
    if (_selectedData->isReadyToClaim()) {
        setShown(ClaimBtn);
        return setShown(ButtonsPanel);
    }
    setShown(InfoPanel);
    write(InfoText, L::trans("GUI3804"));
}

void NewsBoxPopupBehaviour::showPicture(const std::string& type) {
    std::string picture = table().getMobileAsset(_selectedData->def_id);
    setShown(ImagePanel, !picture.empty());
    if (!picture.empty()) LoadSpriteToImage(MessageImage, picture, "graphics/news/");
    else setShown(MurroPanel, type == "system" || type == "survey");
}

int NewsBoxPopupBehaviour::GetEventRemaining(int event) const {
    StoriesManager& stories = *getCore()->getStoriesManager();
    int remaining = stories.getStoryRemainingTime(event);
    return remaining >= 1 ? remaining : stories.getStorySaleRemainingTime(event);
}

void NewsBoxPopupBehaviour::Update(double deltaMilliseconds) {
    HostPopupBehaviour::Update(deltaMilliseconds);
    if (std::exchange(_needInvalidateScrollSize, false)) InvalidateScroll();
    if (_refreshEventId <= 0) return;
    int remaining = GetEventRemaining(_refreshEventId);
    if (remaining > 0) return write(InfoText, L::trans("GUI3328") + " " + L::formatTime(remaining));
    write(InfoText, L::trans("GUI3647"));
    _refreshEventId = 0;
    setShown(PlayBtn, false);
}

/// Without buttons the mail has their place too.
void NewsBoxPopupBehaviour::InvalidateScroll() {
    constexpr double MARGIN = 21, ABOVE_BUTTONS = 133;
    bool hasButtons = false;
    for (wrapper::Button* button : {ActivateBtn.get(), InfoBtn.get(), PlayBtn.get(), ClaimBtn.get(), DoBtn.get()})
        hasButtons |= button && button->getUiObject()->isActiveSelf();
    DetailScroll->getRectTransform()->setOffsetMinY(hasButtons ? ABOVE_BUTTONS : MARGIN);
    DetailScroll->InvalidateViewPort();
    int length = DetailScroll->MeasureItems();
    if (std::exchange(_detailLength, length) != length) _needInvalidateScrollSize = true; // until it has come to rest
    if (!_keepDetailScrollPosition) DetailScroll->SetToStart();
    if (_setToIndex < 0) return;
    Scroll->InvalidateViewPort();
    Scroll->SetToIndex(_setToIndex);
    if (!_needInvalidateScrollSize) _setToIndex = -1;
}

void NewsBoxPopupBehaviour::InvalidateSelectedItem(bool keepDetailScrollPosition) {
    ShowDetail(_selectedData, keepDetailScrollPosition);
}

// Buttons

void NewsBoxPopupBehaviour::OnClaimBtnClicked() {
    if (!_selectedData || !news().claimMail(_selectedData)) return;
    GetAbstractPopup()->clearRewardElements();
    GetAbstractPopup()->keepRewardsInside();
    for (GUIElement* element : RewardsPanel->GetElements()) GetAbstractPopup()->addRewardElement(element);
    GetAbstractPopup()->createRewardDrops(_selectedData->getAllRewards());
    InvalidateSelectedItem();
}

bool NewsBoxPopupBehaviour::isFreeEvent(int event) const {
    const SpecialWeeksInstance* week = getCore()->getGameManagers()->getSpecialWeeksManager()->getFreePremiumEvent();
    return week && Dynamic(week->info).toInt() == event;
}

void NewsBoxPopupBehaviour::OnInfoBtnClicked() {
    int event = selectedEvent();
    bool isOpen =
        event >= 1 && (getCore()->getStoriesManager()->isStoryActive(event, true) || _selectedData->notBought ||
                       (table().getMessageType(_selectedData->def_id) == "event_free" && isFreeEvent(event)));
    if (isOpen) openEventScreen(event, INFO_TAB);
    else OnCloseButtonClick();
}

void NewsBoxPopupBehaviour::OnPlayBtnClicked() {
    int event = selectedEvent();
    StoriesManager& stories = *getCore()->getStoriesManager();
    if (stories.getGlobalContractId(event)) {
        Core* core = getCore();
        OnCloseButtonClick();
        if (stories.isStoryActive(event)) return core->showScreen(ScreenType::BUILDER_EVENT_SCREEN, Dynamic::object());
        core->getPopupManager()->showDialogByPopupId(Popups::EventShopPopup, Dynamic::object({{"eventId", event}}));
        return;
    }
    bool isRunning = stories.isStoryActive(event), isInShopTime = stories.isStoryActive(event, true);
    if (isInShopTime && !isRunning) return openEventScreen(event, SHOP_TAB);
    QuestManager& quests = *getCore()->getQuestManager();
    int quest = 0; // of the event, the earliest
    for (const Ref<QuestDef>& active : quests.getActiveQuests())
        if (quests.getTable().getEventId(active->getDefId()) == event && !quests.isTechQuest(active->getDefId()) &&
            (!quest || active->getDefId() < quest))
            quest = active->getDefId();
    if (quest) {
        getCore()->getPopupManager()->showDialog<QuestPopup>(Dynamic::object({{"questId", quest}, {"index", 0}}),
                                                             {.alwaysOnTop = true});
        return OnCloseButtonClick();
    }
    std::string type = table().getMessageType(_selectedData->def_id);
    if (isInShopTime) openEventScreen(event, MAP_TAB);
    else if (type == "event_shop" || (type == "event_free" && isFreeEvent(event))) openEventScreen(event, INFO_TAB);
}

void NewsBoxPopupBehaviour::openEventScreen(int event, const char* tab) {
    Dynamic data = Dynamic::object({{"force_open_tab", tab}, {"eventId", event}});
    if (const StoryDef* free = getCore()->getStoriesManager()->getFreePremiumStory(); free && free->getId() == event)
        data.set("free_event", true);
    getCore()->showScreen(ScreenType::EVENT_SCREEN, data);
    OnCloseButtonClick();
}

void NewsBoxPopupBehaviour::OnActivateClicked() {
    StoriesManager* stories = getCore()->getStoriesManager();
    askForGems(*getCore(), [stories, id = selectedEvent()] { return stories->getPremiumPrice(id); },
               bind(this, &NewsBoxPopupBehaviour::buyEvent),
               {.leaving = bind(this, &NewsBoxPopupBehaviour::OnCloseButtonClick)});
}

void NewsBoxPopupBehaviour::buyEvent() {
    if (!_selectedData || !getCore()->getStoriesManager()->buyPremiumEvent(selectedEvent())) return;
    _selectedData->notBought = false;
    InvalidateSelectedItem();
}

void NewsBoxPopupBehaviour::OnDoBtnClicked() {
    if (_selectedData)
        GetUrlUtil::getUrl(
            replaceAll(table().getPrimaryButtonTarget(_selectedData->def_id), "{player_id}", Session::getUid()));
}

void NewsBoxPopupBehaviour::OnTwitterButtonClick() {
    DWHEvents::sendSocialMediaButtonClick("twitter");
    GetUrlUtil::getUrl(Session::TWITTER_PAGE_URL_BROWSER);
}

/// The page opens in the browser only if no app has taken it.
void NewsBoxPopupBehaviour::OnFacebookButtonClick() {
    GetUrlUtil::getUrl(Session::FACEBOOK_PAGE_URL_APP);
    GTween::delay(FACEBOOK_APP_TIME, bind(getCore(), [] {
                      if (Core::instance && Core::instance->isAppActive() && GetTimer::getTimeFromLastActivate() > 1)
                          GetUrlUtil::getUrl(Session::FACEBOOK_PAGE_URL_BROWSER);
                  }));
}
