#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/screens/AbstractPopup.h"
#include <map>
#include <vector>

class SandGlass;

/// Base of the museum's popups: something with its rewards, which can be claimed when it is done. Data: "id".
class MuseumPopup : public AbstractPopup {
protected:
    virtual std::vector<ItemDef> getRewards() const = 0;
    virtual int getEventId() const = 0;
    virtual void getRewardMouseUp_handler() = 0;
    void showSoon(bool isWon); // with its rewards; stars burst around what waits to be claimed
    // pays them; they fly to their counters
    void claim(const char* reason, const std::vector<ItemDef>& rewards);
    int getId() const { return _data["id"].toInt(); }
};

/// One achievement: how far the player is, and what the level brings.
class MuseumAchievementPopup : public MuseumPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    bool closesBeside() const override; // what waits isn't left by accident
    std::string getViewResourceId() const override { return "assets/museum/achievement_popup_prototype.xml"; }
    void show_protected() override;
    std::vector<ItemDef> getRewards() const override;

private:
    void offerFilm();
    void filmSeen();
    void filmEnded();
    int getEventId() const override;
    void getRewardMouseUp_handler() override;
    Ref<SandGlass> _sandGlass;
};

/// One treasure: its pieces, where those lie that are missing, and what the whole brings.
class MuseumTreasurePopup : public MuseumPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/museum/treasure_popup_prototype.xml"; }
    void show_protected() override;
    std::vector<ItemDef> getRewards() const override;

private:
    void showArtifacts(bool isWhole);
    void showPicture(const std::string& asset);
    void onArtifactItemClicked(int artifact);
    void pointAt(int artifact);
    void onArtifactPopupButtonMine();
    int getEventId() const override;
    void getRewardMouseUp_handler() override;
    std::map<int, WeakRef<GUIElement>> _artifacts; // by their ids
    int _mine_id = 0; // where the chosen one lies
    std::string _map_filter; // or in which group of mines
    int _region_id = 0; // the group's
};
