#pragma once
#include "game/managers/GameManagerInstance.h"

class Core;
class Dynamic;

/// Messages of the game's makers to single players: after the start it asks the server for those that were not read yet,
/// and shows each in a popup. Surveys among them are offered a few times only.
class DirectMessagesManager : public GameManagerInstance {
public:
    void init(Core* core);
    void checkUnreadMessages();
    void markMessageAsRead(int messageId);
    static int getNumberOfViews(int messageId, bool withIncrement = false); // on this device, before this one

private:
    void getUnreadMessages_complete(const Dynamic& reply);
    WeakRef<Core> _core;
};
