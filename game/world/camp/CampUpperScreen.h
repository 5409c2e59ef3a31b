#pragma once
#include "engine/geom/GPoint.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/ServerAlarm.h"
#include "game/screens/AbstractScreen.h"
#include <map>
#include <string>
#include <vector>

class Button;
class CampUpperAssetWrapper;
class CharacterSpineAnimation;
class Class;
class CompanionNpc;
class GMouseInput;
class GTweenStep;
class Npc;
class ParticlesInstance;
class ProductionManager;
class SoundAsset;
struct AddonBuildingInstance;
struct QuestChange;

/// The camp above ground: its buildings, the people who stand there, and the hero who walks along their row. It looks like
/// the region that the player saw last on the map. The lower camp and the production screens open over it.
///
/// Its sources: CampUpperScreen.cpp (showing, hiding, places), CampUpperBuildings.cpp (production, ways to other screens),
/// CampUpperPeople.cpp (people, hero, companion, caravan), CampUpperAddons.cpp (museum, pass, wheel, particles, popups).
class CampUpperScreen : public AbstractScreen {
public:
    void setup(Core* core) override;
    void pauseScreen() override;
    void unpauseScreen() override;
    std::string getTopTitle() const override;
    HintTarget getHintTarget(const TutorialAction& action) override;
    void disposeAssetWraperTexture();
    int recalculateBuildingPosition(double anchorX) const; // a place of the design on this screen

    // Buildings
    void refreshProdBuilding();
    void checkProduction(const std::string& kind, bool force = false);
    void setElevatorButtonVisibility(bool visible); // it stays there, and answers or not
    GUIElement* getElevator() const { return getGUIElement("elevator_button"); }
    GUIElement* getProuctionElement(const std::string& screenId) const; // to which a hint points; null: none
    void addonCaravanMouseDown_handler(const GMouseInput& input);
    void addonKitchenMouseDown_handler(const GMouseInput& input);
    void addonMetlaurgMouseDown_handler(const GMouseInput& input);
    void addonMuseumMouseDown_handler(const GMouseInput& input);
    void addonStoryPassMouseDown_handler(const GMouseInput& input);
    void addonWofMouseDown_handler(const GMouseInput& input);
    void elevatorMouseDown_handler();

    // People
    Npc* addNpc(int npcId, bool load = true);
    void removeNpc(int npcId); // he fades
    void spawnNpc(int npcId);
    Npc* getNpc(int npcId) const; // null: he isn't on the screen
    bool hasSpawnedNpc(int npcId) const;
    bool isAnybodySpeaking() const;
    void addStoryNpc(int storyId); // everybody of that story
    void removeStoryNpc(int storyId);
    void parsePossibleNpcsForQuest(); // their marks; who has one stands in front
    // of a place in the row, which closes up as it fills
    int recalculatePosition(double anchorX) const;
    void backgroundMouseUp_handler(const GMouseInput& input);
    void refreshCharacter();

    // Addons
    void setMuseumVisibility(bool visible);
    void refreshMuseumNote();
    void refreshStoryPassVisibility();
    void refreshStoryPassNotification();
    void refreshWofVisibility();
    void refreshDebrisDiscount();
    void enableParticles(bool visible);

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    void onDispose() override;

private:
    // Showing
    CampUpperAssetWrapper* assets() const;
    void showStart_atlasLoaded();
    void placeElements();
    void soundsLoaded_handler();
    void surroundingsChanged();

    // Buildings
    void updateProduction(const std::string& kind);
    void addonBuilding_handler(const AddonBuildingInstance& building);
    ProductionManager* production() const;
    void showAddonBuildings();
    using Pulses = std::map<std::string, WeakRef<GTweenStep>>;
    void createPulse(Pulses& pulses, const std::string& kind);
    void stopPulse(Pulses& pulses, const std::string& kind);
    void addonSpawnTween(const std::string& kind);
    void open(const std::string& screenId);

    // People
    void initNpcList();
    void listenToQuests(bool listen);
    void questChanged(const QuestChange& change);
    void loadNpcs();
    void loadSounds();
    void npcRemoved_handler(Npc* npc);
    void refreshOfferWallNpc();
    void refreshMaterialSeller();
    const Class& getNpcClass(int npcId) const;
    void recalculatePositions();
    void setPositions();
    Npc* goingToNpc(double x) const;
    void go(Npc* npc, const GMouseInput& input);
    void moveComplete_handler();
    void stopWalking();
    void talkToNpc(Npc* npc);
    bool canAddcompanion() const;
    void refreshCompanion();
    void loadCaravanNpc();

    // Addons
    GTweenStep* createNoteTween(GUIElement* note) const;
    void setWofNoteVisibility(bool visible);
    void onWofCooldown(int seconds);
    void createBallonTween();
    void invalidateStoryPassProgress();
    void loadParticles();
    void onParticleLoaded(ParticlesInstance* instance);
    void openPopupsAtShow();
    void initPopupsAfterShow();

    static constexpr int PLACES = 12;
    struct Place {
        int x = 0; // on this screen
        // the last place takes all that find no other
        std::vector<int> npcIds;
    };
    Ref<GNode> _npcContainer, _npcCaravanContainer, _companionContainer;
    std::vector<int> _npcIdList; // who stands here, shown or not
    std::vector<WeakRef<Npc>> _npcList; // who is on the screen
    std::map<Npc*, int> _npcIndexesMap; // their places
    Place _places[PLACES];
    int NPC_Y_POSITION = 0;
    double _width = 0; // of the screen that the hero's place belongs to
    WeakRef<Npc> _talkNpc; // to whom the hero walks
    int _offerWallNpcId = 0, _materialSellerId = 0; // guests; 0: none
    std::vector<SoundAsset*> _soundsToLoad;
    Ref<CharacterSpineAnimation> _characterSpine;
    WeakRef<CompanionNpc> _companion;
    static constexpr double HERO = 2.2, HERO_ON_PHONES = 3.63; // his scale
    int getGround() const;
    bool _isPhone = false; // people are larger there
    RunningTween _characterTween;

    WeakRef<GUI> _uiButtons; // over people and hero
    WeakRef<GUIElement> _prototypeInstanceButtons;
    Ref<Button> _elevatorButton;
    bool _elevatorDisabled = false, _listensToQuests = false;
    Pulses _productionTween, _addonSpawnTween;
    RunningTween _museumRewardNoteTween, _wofNoteTween, _balloonTween, _balloonWaits;
    ServerAlarm _wofRefresh;
    WeakRef<ParticlesInstance> _particles_instance;
    Ref<GNode> _particles_instance_node;
    int _timerPopup = 0; // milliseconds; 0: nothing waits
    std::map<std::string, GPoint> _drawnAt; // where the prototype has them
};
