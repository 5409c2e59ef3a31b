#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/records/ItemDef.h"
#include "host/services/ChatMessageData.h"
#include <map>
#include <set>
#include <utility>
#include <vector>

class Core;
class Dynamic;
class GUIElement;
class TeamChatExtension;
class TeamChatMessageBase;
class TeamDef;

/// What the player's team talks about: what its members write, who asks for help and who wants to join, in one list.
/// Texts come from the chat service, requests from the game server through `TeamDataHandler`.
class TeamChat : public AbstractGameObject {
public:
    static constexpr size_t MAX_NUMBER_OF_MESSAGES = 70; // shown
    using Messages = std::vector<Ref<TeamChatMessageBase>>;

    explicit TeamChat(Core* core);

    // The team's room
    void startOfTheAppTeamChatInit(); // signs in, and opens the room of his team
    void joinTeamChatInit(TeamDef* team); // he has joined another team
    void initializeChat(const std::string& token);
    void handleTeamExit();
    void resetRoom(); // it begins anew; who listens goes on to listen
    bool isInitialized() const { return _isInitialized; }
    bool isAuthenticated() const;
    void join(); // while he looks
    void leave();
    void logout();
    void sendMessage(const std::string& text);
    std::string takeUnsent() { return std::exchange(_unsent, {}); } // what couldn't be written
    void askForOlderMessages(); // than those that are known; not again until some have come
    const Messages& getChatMessagesArray(); // the last ones, the newest last
    bool hasUnseenMessage() const;
    void setAllSeen(); // he has read what there is

    // Requests
    void addHelpRequestToMessages(TeamRequestAmountItemDef* request);
    void removeHelpRequestFromMessages(TeamRequestAmountItemDef* request);
    bool playerAlreadyClickedOnRequest(const TeamRequestAmountItemDef* request) const;
    void addJoinRequestToMessages(TeamJoinRequestDef* request);
    void acceptJoinRequest(int playerId);
    void denyJoinRequest(int playerId);
    void donateHelpRequestSent(int requestId);

    GCallback0& onInitialized() { return _onInitialized; }
    GCallback0& getTeamChatIsAuthenticatedCallback() { return _isAuthenticatedChanged; }
    GCallback1<const Messages&>& getInitialMessagesReceivedCallback() { return _initialMessagesReceived; }
    GCallback0& getMessageFailedCallback() { return _messageFailed; }
    GCallback1<const Messages&>& getOlderMessagesReceivedCallback() { return _olderMessagesReceived; }
    GCallback1<const Messages&>& getNewMessagesReceivedCallback() { return _newMessagesReceived; }
    // true: it has gone
    GCallback2<TeamChatMessageBase*, bool>& getChatMessageDataChangedCallback() { return _messageDataChanged; }
    /// The icon, the request's element, what team mates gave.
    GCallback3<const std::string&, GUIElement*, const ItemDef&>& getPlayerReceivesItemCallback() {
        return _playerReceivesItem;
    }
    GCallback1<TeamChatMessageBase*>& getJoinRequestAcceptedCallback() { return _joinRequestAccepted; }
    GCallback1<TeamChatMessageBase*>& getJoinRequestDeniedCallback() { return _joinRequestDenied; }
    GCallback1<TeamChatMessageBase*>& getHelpRequestDonatedCallback() { return _helpRequestDonated; }

protected:
    void dispose_protected() override;

private:
    using Records = std::vector<Ref<ChatMessageData>>;
    void requestToken();
    void firebaseTokenRetrieved(const Dynamic& reply);
    void tryAgain(); // later
    void onChatAuthorizationStateChanged(const std::string& state);
    void initialize();
    void addInitialMessages(const Records& records);
    void addChatMessages(const Records& records);
    void addOlderMessages(const Records& records);
    Messages merge(const Records& records);
    void meet(const TeamChatMessageBase& message);
    void updateExistingChatMessage(TeamChatMessageBase* message, ChatMessageData* record);
    void receiveItems(TeamChatMessageBase* message, const TeamRequestAmountItemDef& request, int amount);
    Ref<ChatMessageData> createRecord(const std::string& key, const std::string& text, int createdAt) const;
    Ref<ChatMessageData> createHelpRecord(TeamRequestAmountItemDef* request) const;
    void closeJoinRequest(int playerId, const GCallback1<TeamChatMessageBase*>& signal);

    WeakRef<Core> _core;
    Ref<TeamChatExtension> _teamChatExtension;
    bool _isInitialized = false; // the team's room is known
    double _asksForOlderAgain = 0; // seconds since the start: an answer may never come
    bool _isAskingForToken = false, _isLookedAt = false;
    RunningTween _triesAgain;
    // by type and id: who writes a text chooses its id, and may take that of a request
    std::map<std::pair<std::string, std::string>, Ref<TeamChatMessageBase>> _chatMessages;
    Messages _chatMessagesSorted;
    std::set<std::string> _helpRequestsAlreadyDonated; // ids; the server lists them on

    std::string _unsent;
    std::set<std::string> _strangers; // who wrote, and isn't known in the team

    GCallback0 _onInitialized, _isAuthenticatedChanged, _messageFailed;
    GCallback1<const Messages&> _initialMessagesReceived, _newMessagesReceived, _olderMessagesReceived;
    GCallback2<TeamChatMessageBase*, bool> _messageDataChanged;
    GCallback3<const std::string&, GUIElement*, const ItemDef&> _playerReceivesItem;
    GCallback1<TeamChatMessageBase*> _joinRequestAccepted, _joinRequestDenied, _helpRequestDonated;
};
