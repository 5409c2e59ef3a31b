#pragma once
#include "base/Object.h"
#include <string>

class ChatCloud;

/// Members of the desk's teams who like to chat. A room has heard a few of them when the player first comes; they answer
/// him after a while, and now and then say something by themselves, less often while he is elsewhere.
class TalkativeMembers : public Object {
public:
    explicit TalkativeMembers(ChatCloud* cloud);

private:
    void listened(const std::string& collection);
    void stored(const std::string& document);
    void remember(); // what was said before
    void talkLater();
    void answer(const std::string& text);
    void say(int speaker, const std::string& text, double secondsAgo = 0);

    WeakRef<ChatCloud> _cloud;
    std::string _room; // the document of the one where the player listens
    int _said = 0, _silences = 0;
    bool _isTalking = false; // the next remark is on its way
};
