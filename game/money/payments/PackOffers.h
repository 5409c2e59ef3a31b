#pragma once
#include "base/Object.h"
#include <vector>

class Core;

/// Offers packs by itself: each once a session, as soon as the server has named them and the store their prices. During
/// the tutorial nothing but the upper camp is disturbed by them.
class PackOffers : public Object {
public:
    explicit PackOffers(Core& core); // listens to the core's pack and payment managers

    // Moments in which the server may have another pack for him
    void askForPackOf(int quest); // one of the tutorial has begun or ended
    void offerEnergy(bool isOut); // he digs; to who runs out some may be offered, once in half an hour

private:
    void showNewPacks(); // those that have come since the last look

    Core& _core;
    std::vector<int> _packs_shown;
    bool _isNewPack = false, _was_fetch = false;
};
