#include "game/people/chat/TeamChatTab.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/chat/TeamChatMessageBase.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamHelper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamHelpSelectionPopup.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamMaterialsReceivedPopup.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "host/services/TextInputWrapper.h"
#include <algorithm>

static constexpr double ASKS_AGAIN = 5, GIFTS_AFTER = 0.5, GIVEN = 1.5; // seconds

TeamChatTab::TeamChatTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper)
    : TeamTab(core, tabPrototypeInstance, assetWrapper) {
    _buttonSend = Button::create(get("team_chat_msg_btn"), bind(this, &TeamChatTab::onSendBtn_handler), core);
    _buttonHelp =
        Button::create(get("team_chat_request_holder"), bind(this, &TeamChatTab::onRequestHelpBtn_handler), core);

    TeamChat& chat = *getChat();
    chat.onInitialized().add(bind(this, &TeamChatTab::enter));
    chat.getTeamChatIsAuthenticatedCallback().add(bind(this, &TeamChatTab::invalidateCounterElement));
    chat.getInitialMessagesReceivedCallback().add(bind(this, &TeamChatTab::addMessages));
    chat.getNewMessagesReceivedCallback().add(bind(this, &TeamChatTab::addMessages));
    chat.getOlderMessagesReceivedCallback().add(bind(this, &TeamChatTab::addOlderMessages));
    chat.getMessageFailedCallback().add(bind(this, &TeamChatTab::giveBack));
    chat.getChatMessageDataChangedCallback().add(bind(this, &TeamChatTab::updateMessage));
    chat.getJoinRequestAcceptedCallback().add(bind(this, &TeamChatTab::removeMessage));
    chat.getJoinRequestDeniedCallback().add(bind(this, &TeamChatTab::removeMessage));
    chat.getHelpRequestDonatedCallback().add(bind(this, &TeamChatTab::helpRequestDonated));
    chat.getPlayerReceivesItemCallback().add(bind(this, &TeamChatTab::playerReceivesItem));

    TeamDataHandler& data = *getTeamManager()->getTeamDataHandler();
    data.getCurrentPlayerParsedCallback().add(bind(this, &TeamChatTab::nameSenders));
    data.getInitialDonationsRetrieved().add(bind(this, &TeamChatTab::showMaterialsReceivedPopup));
    getTeamManager()->getRequestPutOnCooldown().add(bind(this, [this](bool) { invalidateHelpBtn(); }));
}

TeamChat* TeamChatTab::getChat() const { return getTeamManager() ? getTeamManager()->getTeamChat() : nullptr; }

// Opening and leaving

/// The screen has just put all its elements into their plain state.
void TeamChatTab::invalidate() {
    if (Config::isPlatform(Config::PLATFORM_HUAWEI)) _tabPrototypeInstance->setState("isHuawei"); // without a chat
    createList("team_chat_scrollable_part_holder", "team_chat_scrollable_holder");
    _list->onScrolled.add(bind(this, &TeamChatTab::readOn));
    _isOpen = true;
    openTextInput();
    enter();
    addMessages({});
    invalidateHelpBtn();
    getChat()->startOfTheAppTeamChatInit();
    if (getTeamManager()->getTeamDataHandler()->getDonationsSentToMe().empty()) getChatInfo(true);
    else _donationsTimer = GTween::delay(GIFTS_AFTER, bind(this, &TeamChatTab::showMaterialsReceivedPopup));
}

/// Also when the player's room is known only after he has come.
void TeamChatTab::enter() {
    if (_isOpen && getChat()->isInitialized()) getChat()->join();
}

void TeamChatTab::destroyScrollables() {
    if (_isOpen && getChat()) getChat()->leave();
    _isOpen = false;
    for (RunningTween* timer : {&_chatInfoUpdateTimer, &_helpTimer, &_donationsTimer}) timer->stop();
    removeMessages();
    if (_tabPrototypeInstance) hideTextInputs();
    TeamTab::destroyScrollables();
}

void TeamChatTab::dispose_protected() {
    destroyScrollables();
    if (_tiChatInputWrapper) _tiChatInputWrapper->dispose();
    _buttonSend->dispose();
    _buttonHelp->dispose();
    TeamTab::dispose_protected();
}

// Messages

void TeamChatTab::addMessages(const Messages&) {
    if (!_isOpen) return;
    showMessages();
    getChat()->setAllSeen();
    scrollToLastMessage();
}

/// Somebody new may have spoken before the server told of him.
void TeamChatTab::nameSenders() {
    if (!_isOpen) return;
    for (const Ref<TeamChatMessageBase>& message : _messages) message->nameSender();
    showMessages();
    _list->refresh();
}

/// Whoever is at the top wants to know what was said before.
void TeamChatTab::readOn() {
    constexpr double NEAR = 200;
    GUIElement* list = _list->getElement();
    if (_isOpen && !_messages.empty() && list->getAnchorY() > -NEAR &&
        list->getMinHeight() > list->getParent()->getFinalHeight())
        getChat()->askForOlderMessages();
}

/// What he was reading stays where it is.
void TeamChatTab::addOlderMessages(const Messages&) {
    if (!_isOpen) return;
    GUIElement* list = _list->getElement();
    double before = list->getMinHeight();
    showMessages();
    list->setAnchorY(list->getAnchorY() - (list->getMinHeight() - before));
    _list->refresh();
}

/// The chat keeps them in order; a request that is older than what is shown goes where it belongs.
void TeamChatTab::showMessages() {
    GUIElement* list = _list->getElement();
    Messages all = getChat()->getChatMessagesArray();
    for (const Ref<TeamChatMessageBase>& message : _messages)
        if (!contains(all, message)) message->disposeGuiElement();
    _messages = all;
    for (int i = 0; i < int(_messages.size()); ++i) {
        GUIElement* element = _messages[size_t(i)]->getGuiElement();
        if (element && (element->getParent() != list || list->getChildIndex(element) != i))
            list->addChildAt(element, i);
    }
}

void TeamChatTab::scrollToLastMessage() {
    get("team_chat_empty")->setVisible(_messages.empty());
    _list->scrollToEnd();
}

void TeamChatTab::updateMessage(TeamChatMessageBase* message, bool isRemoved) {
    const TeamRequestAmountItemDef* request = message->getChatMessageData()->requestData;
    if (isRemoved || (request && request->current_progress >= request->amount)) removeMessage(message);
}

/// It stays until its rewards have left it.
void TeamChatTab::helpRequestDonated(TeamChatMessageBase* message) {
    if (!_isOpen) return;
    message->updateMessage(message->getChatMessageData());
    message->getGuiElement()->setState("given");
    GTween::delay(GIVEN, bind(this, [this, held = Ref<TeamChatMessageBase>(message)] { removeMessage(held); }));
}

void TeamChatTab::removeMessage(TeamChatMessageBase* message) {
    auto shown = std::find(_messages.begin(), _messages.end(), message);
    if (shown == _messages.end()) return;
    Ref<TeamChatMessageBase> held = *shown;
    _messages.erase(shown);
    held->disposeGuiElement();
    get("team_chat_empty")->setVisible(_messages.empty());
    _list->refresh();
}

void TeamChatTab::removeMessages() {
    for (const Ref<TeamChatMessageBase>& message : std::exchange(_messages, {})) message->disposeGuiElement();
}

// Writing

void TeamChatTab::openTextInput() {
    if (Config::isPlatform(Config::PLATFORM_HUAWEI)) return;
    if (!_tiChatInputWrapper) {
        _tiChatInputWrapper = make<TextInputWrapper>(make<TextInput>(get("team_chat_msg_txt")));
        _tiChatInputWrapper->setPromptText(LocalizationManager::trans("GUI3342"));
        _tiChatInputWrapper->setRgbColor(0.42, 0.26, 0.15);
        _tiChatInputWrapper->setAlignment(TextInputWrapperAlignment::MiddleLeft);
        _tiChatInputWrapper->onChange().add(bind(this, &TeamChatTab::invalidateCounterElement));
    }
    restoreTextInputs();
    invalidateCounterElement();
    giveBack();
}

void TeamChatTab::hideTextInputs() {
    if (_tiChatInputWrapper) _tiChatInputWrapper->setVisible(false);
}

void TeamChatTab::restoreTextInputs() {
    if (_tiChatInputWrapper && _isOpen) _tiChatInputWrapper->setVisible(true);
}

void TeamChatTab::invalidateCounterElement() {
    if (!_tiChatInputWrapper) return;
    int length = utf16Length(_tiChatInputWrapper->getText());
    GameHelper::setTextModel(get("team_chat_msg_char_counter"), formatNumber(length) + "/" + formatNumber(MAX_CHARS));
    _buttonSend->setEnabledWithGrayscale(length <= MAX_CHARS && getChat()->isInitialized());
}

/// What can't be sent stays in the field, so that he can change it.
void TeamChatTab::onSendBtn_handler() {
    std::string written = _tiChatInputWrapper->getText(), text = TeamHelper::FilterOutUndesiredCharacters(written);
    if (text.empty() && !trim(written).empty()) return TeamMinipopup::showNotice(*_core, "GUI3222", "CHATSIGNS");
    if (!TeamHelper::ChatMessageLengthIsOk(text) || !getChat()->isInitialized()) return;
    _tiChatInputWrapper->setText("");
    getChat()->sendMessage(text);
    invalidateCounterElement();
}

/// What couldn't be written waits until he looks. What he has begun since goes behind it.
void TeamChatTab::giveBack() {
    if (!_isOpen || !_tiChatInputWrapper) return;
    std::string text = getChat()->takeUnsent();
    if (text.empty()) return;
    std::string begun = _tiChatInputWrapper->getText();
    _tiChatInputWrapper->setText(begun.empty() ? text : text + " " + begun);
    TeamMinipopup::showNotice(*_core, "GUI3222", "CLMA07");
}

// Asking for help

void TeamChatTab::invalidateHelpBtn() {
    _helpTimer.stop();
    if (!_isOpen) return;
    bool canAsk = getTeamManager()->canRequestHelp();
    get("team_chat_request_holder")->setState(canAsk ? "default" : "help_disabled");
    TeamVisuals::setLabel(_tabPrototypeInstance, "team_chat_request_txt",
                          canAsk ? LocalizationManager::trans("GUI3264")
                                 : LocalizationManager::formatTime(getTeamManager()->getRequestHelpBtnCooldown()));
    if (!canAsk) _helpTimer = GTween::delay(1, bind(this, &TeamChatTab::invalidateHelpBtn));
}

void TeamChatTab::onRequestHelpBtn_handler() {
    if (getTeamManager()->canRequestHelp())
        _core->getPopupManager()->showDialog<TeamHelpSelectionPopup>(
            Dynamic::object({{"callback", bind(getTeamManager(), &TeamsManager::requestHelp)}}));
}

/// Gifts that wait are told in the first answer of a visit; those that come later, by the progress of the request.
void TeamChatTab::getChatInfo(bool isFirst) {
    _chatInfoUpdateTimer.stop();
    if (!_isOpen || !getTeamManager()) return;
    auto askAgain = bind(this, [this](bool next) {
        _chatInfoUpdateTimer.stop();
        if (_isOpen) _chatInfoUpdateTimer = GTween::delay(ASKS_AGAIN, bind(this, [this, next] { getChatInfo(next); }));
    });
    getTeamManager()->getChatInfo(isFirst, bind(this, [askAgain] { askAgain(false); }),
                                  bind(this, [askAgain, isFirst] { askAgain(isFirst); }));
}

// What team mates gave

/// Where nobody looks, they wait until he comes.
void TeamChatTab::showMaterialsReceivedPopup() {
    if (!_isOpen) return;
    Dynamic shown = Dynamic::array();
    for (const Ref<TeamDonationDef>& gift : getTeamManager()->getTeamDataHandler()->takeDonationsSentToMe())
        shown.push(gift);
    if (!shown.size()) return getChatInfo(true);
    _core->getPopupManager()->showDialog<TeamMaterialsReceivedPopup>(
        Dynamic::object({{"donations", shown}, {"callback", bind(this, [this] { getChatInfo(false); })}}));
}

void TeamChatTab::playerReceivesItem(const std::string&, GUIElement* element, const ItemDef& item) {
    if (_isOpen && element)
        make<RewardDrop>(_core.get(), _assetWrapper.get(), item, RewardDrop::Way{.useHDCamera = false})
            ->showAtElementPosition(element);
}
