#pragma once
#include "game/managers/GameManagerInstance.h"
#include "game/media/assets/AssetsPreloader.h"

class Core;
class LoadersManager;

/// When a quest begins, what the mines need that it leads to is fetched while the player is still busy elsewhere.
class NextMines : public GameManagerInstance, public IMineGraphics {
public:
    void init(Core* core);

    void loadFloors(int mineId, const Callback<const std::vector<Dynamic>&>& done) override;
    std::string backgroundGraphic(int id) override;
    std::string backgroundSound(int id) override;
    std::string addonGraphic(int id) override;
    std::string subtypeGraphic(int id) override;
    std::string draggableGraphic(int id) override;
    std::string tokenGraphic(int id) override;
    std::string objectGraphic(int id, const std::string& type) override;

protected:
    void dispose_protected() override;

private:
    void preload(int mineId);
    WeakRef<Core> _core;
    WeakRef<LoadersManager> _tables;
};
