#pragma once
#include "engine/tween/RunningTween.h"
#include "game/people/teams/screens/TeamTab.h"

class Button;
class TeamChat;
class TeamChatMessageBase;
class TextInputWrapper;
struct ItemDef;

/// Where the team talks: messages, requests for help, applications, and a field to write in. While it is open it is in the
/// team's room, asks the game server every few seconds what the team needs, and takes what team mates gave.
class TeamChatTab : public TeamTab {
public:
    static constexpr int MAX_CHARS = 160;

    TeamChatTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper);
    void invalidate() override;
    void destroyScrollables() override;
    void hideTextInputs() override;
    void restoreTextInputs() override;

protected:
    void dispose_protected() override;

private:
    using Messages = std::vector<Ref<TeamChatMessageBase>>;
    TeamChat* getChat() const;
    void enter();
    void openTextInput();

    // Messages
    void addMessages(const Messages& messages);
    void addOlderMessages(const Messages& messages);
    void showMessages();
    void readOn();
    void giveBack();
    void nameSenders();
    void updateMessage(TeamChatMessageBase* message, bool isRemoved);
    void helpRequestDonated(TeamChatMessageBase* message);
    void removeMessage(TeamChatMessageBase* message);
    void removeMessages();
    void scrollToLastMessage();

    // Writing
    void invalidateCounterElement();
    void onSendBtn_handler();

    // Asking for help
    void invalidateHelpBtn(); // every second while it counts down
    void onRequestHelpBtn_handler();
    void getChatInfo(bool isFirst); // of this visit
    void showMaterialsReceivedPopup();
    void playerReceivesItem(const std::string& icon, GUIElement* element, const ItemDef& item);

    bool _isOpen = false;
    Messages _messages; // those that are shown, the newest last
    Ref<TextInputWrapper> _tiChatInputWrapper;
    Ref<Button> _buttonSend, _buttonHelp;
    RunningTween _chatInfoUpdateTimer, _helpTimer, _donationsTimer;
};
