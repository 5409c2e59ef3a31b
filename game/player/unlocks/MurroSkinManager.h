#pragma once
#include "engine/GCallback.h"
#include "game/managers/GameManagerInstance.h"
#include "game/player/inventory/InventoryManager.h"
#include <string>
#include <vector>

class GTweenStep;
class LoadersManager;
class MurroSkinsLoaderCSV;
class PopupManager;

/// One of the hero's costumes, as the table tells it.
class MurroSkinDef : public Object {
public:
    MurroSkinDef() = default; // the one that is always there
    MurroSkinDef(MurroSkinsLoaderCSV& table, int id);
    const int id = 1;
    std::string name, nameLoc, mobileAsset, spineAsset = "murro", spineSkin = "Default";
    int idleAnimationDelay = 0, tiredAnimationDelay = 0; // loops before he does something of his own
    const std::string& getDefaultIdleAnimation() const { return first(_idle); }
    const std::string& getDefaultTiredAnimation() const { return first(_tired); }
    bool hasSpecialIdleAnimation() const { return _idle.size() > 1; }
    bool hasSpecialTiredAnimation() const { return _tired.size() > 1; }
    const std::string& getRandomSpecialIdleAnimation() const { return special(_idle); }
    const std::string& getRandomSpecialTiredAnimation() const { return special(_tired); }

private:
    static const std::string& first(const std::vector<std::string>& animations);
    static const std::string& special(const std::vector<std::string>& animations);
    std::vector<std::string> _idle{"Idle"}, _tired{"Tired"}; // the usual one first
};

/// The hero's costumes: those that the player owns, and the one that the hero wears.
class MurroSkinManager : public GameManagerInstance, public IOwnedSkins {
public:
    static constexpr int GEMS_FOR_SECOND = 45; // whoever has won one that he has gets these
    void init(LoadersManager* loadersManager, DataManager* dataManager, PopupManager* popupManager);
    bool areSkinsEnabled() const;
    int getActiveSkinId() const { return _activeSkinId; }
    bool isCorrectSkinDisplayed(int id) const { return !areSkinsEnabled() || id == _activeSkinId; }
    void changeActiveSkin(int id); // the server hears of it a little later
    void saveChangedSkin(); // at once, if one was put on a moment ago
    GCallback0& getMurroSkinChangeSignal() { return _murroSkinChangeSignal; }
    bool isSkinOwned(int id) override;
    void addOwnedSkin(int id, bool showPopup = true) override;
    std::vector<ShopItemStruct> getOwnedSkinsAsShopStruct() const;

    Ref<MurroSkinDef> getActiveSkinData();
    Ref<MurroSkinDef> getSkinDataForId(int id) const; // null: below 1
    Ref<MurroSkinDef> getDefaultSkinData();

protected:
    void dispose_protected() override;

private:
    int getDefaultSkinId() const;
    void sortSkins();
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<DataManager> _dataManager;
    WeakRef<PopupManager> _popupManager;
    std::vector<int> _ownedSkins;
    int _activeSkinId = 0;
    Ref<MurroSkinDef> _activeSkinDef, _defaultSkinDef;
    WeakRef<GTweenStep> _saving;
    GCallback0 _murroSkinChangeSignal;
};
