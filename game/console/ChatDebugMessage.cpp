/*
 * Fills one chat row from a message and keeps the seen state that decides whether the row may
 * still flash. The constructor shows the raw uid until the user lookup answers. SetData can run
 * again for the same row and then rewrites its texts.
 */
#include "game/console/ChatDebugMessage.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/screens/utils/GameHelper.h"
#include "host/chat/ChatManager.h"
#include <ctime>

static constexpr double FLASH = 0.5; // seconds, each way

ChatDebugMessage::ChatDebugMessage(const Ref<GUIElement>& element, const std::string& uid, bool seen)
    : _element(element), Seen(seen) {
    GameHelper::setTextModel(_element->getChildByName("user_name", true), "[" + uid + "]");
    chat::ChatManager::Instance()->GetUserInfo(uid, bind(this, [this](const chat::ChatUserData& user) {
                                                   GameHelper::setTextModel(_element->getChildByName("user_name", true),
                                                                            user.n);
                                               }));
}

void ChatDebugMessage::SetData(const chat::ChatMessageData& message) {
    Data = message;
    std::time_t seconds = std::time_t(chat::Timestamp::of(message.t).seconds);
    std::tm parts{};
    // Broken down as UTC, so the shown time doesn't depend on the device's time zone.
    gmtime_r(&seconds, &parts);
    char time[32];
    std::strftime(time, sizeof(time), "%m/%d/%Y %H:%M:%S", &parts);
    GameHelper::setTextModel(_element->getChildByName("info", true), std::string("[") + time + "] [" + message.k + "]");
    // An absent d and an empty d both count as not deleted.
    GameHelper::setTextModel(_element->getChildByName("message", true),
                             message.d.value_or("").empty() ? "[" + message.m + "]" : "[DELETED]");
}

void ChatDebugMessage::SetSeen() {
    // exchange returns the old value, so a row built as seen never flashes.
    if (std::exchange(Seen, true)) return;
    GUIElement* flash = _element->getChildByName("flash", true);
    // The tween may outlast the element, hence the weak reference.
    GTween::create(flash, FLASH)->to("alpha", 1)->onComplete(bind(this, [flash = WeakRef<GUIElement>(flash)] {
        if (flash) GTween::create(flash, FLASH)->to("alpha", 0);
    }));
}

void ChatDebugMessage::onDispose() {
    _element->dispose();
    Object::onDispose();
}
