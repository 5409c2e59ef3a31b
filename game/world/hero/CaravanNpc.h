#pragma once
#include "game/world/hero/Npc.h"

/// The caravan that waits beside its building in the camp. Each region has its own.
class CaravanNpc : public Npc {
public:
    void setup(int id, Core* core, int slot, int location, int mineIndex = -1, int x = 0, int y = 0) override;
    void load() override {} // `setup` has done it
    bool canTalk() const override { return false; }
    void showQuestMark(int) override { hideQuestMark(); }

private:
    void createCaravan(const std::string& atlasPath, const std::string& pngPath, const std::string& jsonPath);
};
