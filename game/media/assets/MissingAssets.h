#pragma once
#include "client/signals/BaseSignal.h"
#include "engine/tween/RunningTween.h"
#include <map>

class Asset;

/// Files that didn't come, though somebody still waits in front of them: each is asked for again after a pause, until it
/// is here or its owner has gone. Nobody else decides when that is, neither for pictures nor for figures.
class MissingAssets : public Object {
public:
    Signal1<Asset*> onCame;
    MissingAssets();
    void add(Asset* asset);
    /// Calls back after a pause, which grows until that id is forgotten.
    void wait(const std::string& id, const Callback<>& askAgain);
    void forget(const std::string& id) { _missing.erase(id); }
    void clear() { _missing.clear(); }

protected:
    void onDispose() override;

private:
    void wait(Asset* asset);
    void networkCame();
    void askFor(Asset* asset);
    void ended(Asset* asset);
    struct Missing {
        double pause = 0; // seconds; it grows
        RunningTween timer;
        Callback<> askAgain;
    };
    std::map<std::string, Missing> _missing; // by id
};
