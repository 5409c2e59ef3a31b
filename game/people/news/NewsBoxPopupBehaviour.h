#pragma once
#include "game/people/news/NewsMessageData.h"
#include "game/screens/templates/HostPopup.h"
#include "host/wrapper/Prefab.h"
#include "host/wrapper/ScrollPoolHelper.h"

class NewsPopupsManager;
class NewsScrollItemElement;
class RewardsListBehaviour;
class ScrollView;
class Text;
namespace wrapper {
class Button;
}

/// A mail in the list. Those that tell of events look different.
struct NewsScrollData : ScrollData {
    WeakRef<NewsMessageData> mail;
    bool isEvent = false;
    bool UsePool() const override { return !isEvent; }
};

/// The player's mailbox: all mails beside the one that he reads, with its picture, its rewards, and buttons to claim
/// them, to go to the event that it tells of, or to open an address.
///
/// Open properties: "MessageToOpen", a NewsMessageData; without it the first mail is shown.
class NewsBoxPopupBehaviour : public HostPopupBehaviour, public IScrollElementProvider {
public:
    WeakRef<Text> PopupTitleText, MessageTitleText, MessageText, DateText, NoNewsTxt, PriceTxt, InfoText,
        SpecialWeekText1, SpecialWeekText2;
    WeakRef<ScrollView> Scroll, DetailScroll;
    Ref<Prefab> ScrollItemElement, ScrollItemEventElement; // a mail in the list; one that tells of an event
    WeakRef<RectTransform> Ribbon, DetailPanel, ButtonsPanel, ImagePanel, InfoPanel, ComunityPanel, MurroPanel,
        SpecialWeekPanel;
    WeakRef<Image> MessageImage;
    WeakRef<wrapper::Button> ActivateBtn, InfoBtn, ClaimBtn, PlayBtn, DoBtn;
    WeakRef<RewardsListBehaviour> RewardsPanel;

    void OnClaimBtnClicked();
    void OnInfoBtnClicked();
    void OnPlayBtnClicked();
    void OnActivateClicked();
    void OnDoBtnClicked();
    void OnTwitterButtonClick();
    void OnFacebookButtonClick();
    void Update(double deltaMilliseconds) override;
    Component* CreateElement(ScrollData& data) override;
    void InvalidateElement(ScrollData& data, Component* element) override;

protected:
    void Start() override;

private:
    void initScrollablePart();
    void InvalidateItems(int dataIndex, bool hide, int anchor);
    void refreshItems(); // those in view
    void ShowDetail(NewsMessageData* data, bool keepDetailScrollPosition, int setToIndex = -1);
    void hideDetails();
    std::string showByType(const std::string& type, int event); // the title's key
    void showEvent(const std::string& type, int event);
    void showRewards();
    void showPicture(const std::string& type);
    void InvalidateScroll();
    int GetEventRemaining(int event) const;
    void OnItemClicked(NewsScrollItemElement* item);
    void InvalidateSelectedItem(bool keepDetailScrollPosition = true);
    void openEventScreen(int event, const char* tab);
    bool isFreeEvent(int event) const;
    void buyEvent();
    NewsPopupsManager& news() const;
    int selectedEvent() const;

    std::vector<Ref<NewsScrollData>> _mails;
    Ref<ObjectsPool> _itemsPool;
    WeakRef<NewsMessageData> _selectedData;
    int _refreshEventId = 0; // its time is counted down
    int _setToIndex = -1;
    int _detailLength = 0; // of the mail that he reads
    bool _needInvalidateScrollSize = false, _keepDetailScrollPosition = false;
};
