#pragma once
#include "engine/tween/RunningTween.h"
#include "game/managers/GameManagerInstance.h"
#include <optional>
#include <string>
#include <vector>

class AbstractPopup;
class Core;
class RizavidLoaderCSV;

/// A god of the pantheon, and how far the player has come with him.
struct RizavidStruct {
    int id = 0, orderId = 0, lastQuest = 0;
    std::string name, localizedName, badgeAsset;
    bool isFinished = false, isCurrent = false;
    std::string getBadgeAssetState() const { return badgeAsset + (isFinished ? "1" : "2"); }
    /// Quests name their line in their own way: blanks, underscores and capitals don't count.
    bool isQuestLineForThisGod(const std::string& questLine) const;
};

/// Each region has a row of gods. Their statues are in pieces; whoever finds one sees it fall into its place.
class RizavidManager : public GameManagerInstance {
public:
    void init(Core* core);
    /// The row of a region, by its name in the table, for one who has finished these quests.
    std::vector<RizavidStruct> getRizavid(const std::string& region, const std::vector<int>& finishedQuests) const;
    std::optional<RizavidStruct> getCurrentPantheonGod(const std::string& region,
                                                       const std::vector<int>& finishedQuests) const;
    std::vector<RizavidStruct> getRizavid() const; // where the player is
    bool isRizavidFinishQuest(int questId) const; // a god is whole with it
    bool isRizavidCompleted(int godId) const; // all pieces are there
    int getLastTablet() const { return _lastTablet; } // the god of the piece that came last; 0: none yet
    void loadStatue(int godId) const; // for `RizavidSpine`

private:
    void addTablet(int itemId, bool initial);
    void awaitStatue();
    void showPopup();
    RizavidLoaderCSV& table() const;
    WeakRef<Core> _core;
    WeakRef<AbstractPopup> _popup;
    int _lastTablet = 0, _newPiece = 0;
    RunningTween _patience; // for the statue
};
