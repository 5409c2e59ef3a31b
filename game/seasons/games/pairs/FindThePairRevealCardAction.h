#pragma once
#include "base/Dynamic.h"

class Core;

/// Asks the server what lies under one card. While gems were bought that the server hasn't heard of, it waits: the turn
/// may cost some of them. Whoever asks keeps it until the answer is there.
class FindThePairRevealCardAction : public Object {
public:
    using Reply = Callback<const Dynamic&>;
    using Failure = Callback<const std::string&, int>; // text and code
    /// `data`: "row", "column" and "playboard_id".
    FindThePairRevealCardAction(Core* core, const Dynamic& data, const Reply& callback, const Failure& failCallback);
    void callServerApi();

private:
    WeakRef<Core> _core;
    Dynamic _data;
    Reply _callback;
    Failure _failCallback;
};
