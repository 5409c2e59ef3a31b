#pragma once
#include "base/Object.h"
#include <cassert>
#include <vector>

/// While they come a question would be answered by half of them: whoever asks begins too early.
inline bool areGuestsComing = false;

/// Base of an interface by which features answer those below them, who don't know who they are. A feature joins by being
/// made, and has left when it is disposed.
///
///     class MineGuest : public Guests<MineGuest> {
///     public:
///         virtual bool closes(int /*locationId*/) const { return false; }
///     };
///     if (MineGuest::ask(&MineGuest::closes, mine)) ..
template<class Guest> class Guests {
public:
    Guests(const Guests&) = delete;
    Guests& operator=(const Guests&) = delete;

    /// The first answer that says something; where nobody has one there is nothing to it.
    template<class Question, class... About> static auto ask(Question question, const About&... about) {
        assert(!areGuestsComing);
        using Answer = decltype((std::declval<Guest&>().*question)(about...));
        for (Guest* guest : present())
            if (Answer answer = (guest->*question)(about...); !(answer == Answer())) return answer;
        return Answer();
    }
    template<class What, class... About> static void tell(What what, About&&... about) {
        for (Guest* guest : present()) (guest->*what)(about...);
    }

protected:
    Guests() { _all.push_back(this); }
    virtual ~Guests() { std::erase(_all, this); }
    /// In the order in which they were made.
    static std::vector<Guest*> present() {
        std::vector<Guest*> guests;
        for (Guests* each : _all)
            if (auto* guest = static_cast<Guest*>(each); !isGone(ObjectAccess::objectOf(guest)))
                guests.push_back(guest);
        return guests;
    }

private:
    static bool isGone(const Object* object) { return object && object->isDisposed(); }
    static inline std::vector<Guests*> _all;
};
