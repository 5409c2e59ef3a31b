/*
 * Keeps one chat record and, on demand, the element that shows it. getGuiElement builds the
 * element from the subclass's prototype and has the subclass fill it: the sender, then what stays,
 * then what changes, and last the width. Later updateMessage and nameSender refresh only their own
 * part, and do nothing visible while there is no element. disposeGuiElement takes back the
 * listener, the buttons and the remembered sender, so that the next build starts afresh.
 */
#include "game/people/chat/TeamChatMessageBase.h"
#include "base/Clock.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamLogosLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/text/WrittenText.h"
#include <cmath>

static constexpr int MARGINS = 300, MARGINS_WITH_NOTCH = 400, LEFT = 50, DAY = 24 * 3600;

TeamChatMessageBase::TeamChatMessageBase(Core* core, ChatMessageData* data) : _core(core), _chatMessageData(data) {}

// Who says it, and when

/// Chat users are called "environment_player".
std::string TeamChatMessageBase::getSenderId() const {
    // "live_123" gives "123"; an id without an underscore is taken whole.
    std::vector<std::string> parts = split(_chatMessageData->uid, "_");
    return parts.size() > 1 ? parts[1] : _chatMessageData->uid;
}

// Asks the virtual getSenderId, so a help request is compared by who asked for it and not by the
// chat user.
bool TeamChatMessageBase::isMine() const { return getSenderId() == Session::getUid(); }

/// The clock's time where the player is; of older ones how many days ago.
std::string TeamChatMessageBase::getTime() const {
    int64_t seconds = _chatMessageData->key.seconds;
    int age = int(ServerTime::getTimestamp() - double(seconds));
    // Begun days count as whole ones: an age of 86400 seconds gives 1, 86401 gives 2.
    if (age >= DAY) return LanguageFormat::counted("GUI3378", (age + DAY - 1) / DAY);
    // The offset is in minutes. 23:59:00 with an offset of 120 is 86340 + 7200 = 93540, which
    // leaves 7140 after the day is taken off: "01:59:00".
    int64_t local = (seconds + Clock::timeZoneOffset() * 60) % DAY;
    auto digits = [](int64_t value) { return padLeft(std::to_string(value), '0', 2); };
    return digits(local / 3600) + ":" + digits(local / 60 % 60) + ":" + digits(local % 60);
}

// Its element

GUIElement* TeamChatMessageBase::getGuiElement() {
    ScreenAssetWrapper* pictures = getAssetWrapper();
    // Without the team screen's assets nothing is built and null is returned; the next call tries
    // again.
    if (_guiElement || !pictures) return _guiElement;
    _guiElement = pictures->createGUIElement(getPrototype());
    if (isMine()) _guiElement->setState("my_message");
    setText("team_message_timestamp", getTime());
    prepareSender();
    prepareGuiElement();
    invalidate();
    // Comes last because a subclass may size its bubble by what has been written on it.
    setElementWidth();
    _core->getScreenShape()->onNotchChanged.add(bind(this, &TeamChatMessageBase::setElementWidth));
    return _guiElement;
}

ScreenAssetWrapper* TeamChatMessageBase::getAssetWrapper() const {
    AbstractScreen* screen = _core ? _core->getScreenManager()->getScreen(ScreenType::TEAM) : nullptr;
    return screen ? screen->getAssetWrapper() : nullptr;
}

void TeamChatMessageBase::updateMessage(ChatMessageData* data) {
    // The record is replaced even without an element, and a later build uses it.
    _chatMessageData = data;
    if (!_guiElement) return;
    invalidate();
    setElementWidth();
}

void TeamChatMessageBase::nameSender() {
    if (!_guiElement) return;
    std::string before = _sender;
    prepareSender();
    // showSender changes _sender only for another name or logo, so an unchanged one costs no new
    // layout.
    if (_sender != before) setElementWidth();
}

void TeamChatMessageBase::setElementWidth() {
    if (!_guiElement) return;
    int width = int(std::round(_core->getUiCamera()->getViewport().screenRight)) -
                (_core->getScreenShape()->hasNotch() || _core->getScreenShape()->hasRightNotch() ? MARGINS_WITH_NOTCH
                                                                                                 : MARGINS);
    _guiElement->setAnchorX(LEFT);
    _guiElement->setPreferredWidth(width);
    GUIElement* bubble = get("team_message_bg");
    // On a screen 2000 wide without a notch the element gets 1700; a bubble anchored at 100 or
    // -100 is then offered 1600.
    bubble->setPreferredWidth(getBgWidth(width - int(std::abs(bubble->getAnchorX()))));
}

void TeamChatMessageBase::disposeGuiElement() {
    // Otherwise showSender would take the name for shown already and leave the new element's
    // sender blank.
    _sender.clear();
    if (_core) _core->getScreenShape()->onNotchChanged.remove(bind(this, &TeamChatMessageBase::setElementWidth));
    // The members are emptied before anything is disposed, so a second call finds nothing left to
    // do.
    for (const Ref<ButtonBase>& button : std::exchange(_buttons, {})) button->dispose();
    if (Ref<GUIElement> element = std::exchange(_guiElement, nullptr)) element->dispose();
}

void TeamChatMessageBase::dispose_protected() {
    disposeGuiElement();
    AbstractGameObject::dispose_protected();
}

// What is on it

GUIElement* TeamChatMessageBase::get(const char* element) const { return _guiElement->getChildByName(element, true); }
void TeamChatMessageBase::setText(const char* element, const std::string& text) {
    GameHelper::setTextModel(get(element), text);
}

void TeamChatMessageBase::showSender(const std::string& name, int logoId) {
    // Name and logo make one key, so a change of either writes both again.
    std::string sender = name + "\n" + std::to_string(logoId);
    if (std::exchange(_sender, sender) == sender) return;
    showWritten(get("team_message_sender_name"), name);
    if (!isMine() && logoId > 0)
        showPicture("team_message_sender_logo",
                    _core->getLoadersManager()->getTeamLogosLoader()->getMobileAsset(logoId));
}

void TeamChatMessageBase::showPicture(const char* element, const std::string& asset) {
    TeamVisuals::showPicture(getAssetWrapper(), get(element), asset,
                             int(std::round(get(element)->getPreferredHeight())));
}

void TeamChatMessageBase::addButton(const char* element, const Callback<>& action) {
    // Kept so that disposeGuiElement can dispose the buttons together with the element.
    _buttons.push_back(Button::create(get(element), action, _core));
}
