#pragma once
#include "base/Dynamic.h"
#include "base/Object.h"
#include <map>
#include <set>
#include <string>
#include <vector>

class DataManager;
class EnergyManagers;
class InventoryManager;

/// Keeps the desk's server up to date about what the player owns, so that it needs no copy of the game's rules: with
/// each packet of actions go the amounts that changed until then, so that it hears of a claim and of its goods together.
/// `features/Goods.cpp` stores them.
class Ledger : public Object {
public:
    static void follow(); // whatever game runs in this process, from now on
    Ledger(InventoryManager* inventory, EnergyManagers* energy, DataManager* dataManager);
    void report(); // adds actions if anything changed

private:
    using Amounts = std::map<std::pair<std::string, int>, int>; // by type and id
    void seeToPacket(); // within seconds
    std::string ownedSkins() const;
    void reportQuests();
    void reportEvents();
    Dynamic eventPasses() const; // both as the profile has them
    Dynamic storyPass() const;
    void reportTower();
    // "instance:kind:line:slot:line:slot," for both camps, as the server counts
    std::string placedBuildings() const;
    void reportCamp();
    void reportAchievements();
    void reportProduction();
    void reportDailyTasks();
    void reportTeamChest();
    WeakRef<InventoryManager> _inventory;
    WeakRef<EnergyManagers> _energy;
    WeakRef<DataManager> _dataManager;
    std::set<std::pair<std::string, int>> _changed;
    std::string _skins, _buildings, _production, _achievements, _quests, _events, _dailyTasks, _teamChest, _tower;
    std::vector<int> _openSlots;
    Amounts getOwed() const;
    int getOwed(const std::string& type, int id) const;
    Amounts _owed; // when it was reported last
    int _rope = 0, _purchasesRead = 0;
    bool _knowsStart = false, _isPacketDue = false;
    bool _vitals = false; // level, experience, energy or the like
};
