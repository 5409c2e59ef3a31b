#pragma once
#include "engine/tween/RunningTween.h"
#include "game/media/spines/BaseSpine.h"
#include <vector>

class InventoryManager;
class RizavidLoaderCSV;

/// The statue of a god: those of its parts that the player has.
class RizavidSpine : public BaseSpine {
public:
    using BaseSpine::BaseSpine;
    int tablet_def_id = 0, rizavid_def_id = 0; // the piece that just came, and the god
    GClip* getClip(bool loop = false) override;
    void setCurrentState(RizavidLoaderCSV& table, const InventoryManager& inventory);
    /// The new piece lights up. Then the callback comes, also when there is nothing to see.
    void playAnimation(RizavidLoaderCSV& table, const InventoryManager& inventory, const Callback<>& callback);

protected:
    void dispose_protected() override;

private:
    void refreshRizavidGraphicsFromStates();
    std::vector<bool> _rizavidStates;
    RunningTween _reveal;
};
