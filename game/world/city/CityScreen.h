#pragma once
#include "engine/geom/GPoint.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/records/QuestChange.h"
#include "game/screens/AbstractScreen.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

class AStarLib;
class Asset;
class CharacterSpineAnimation;
class GMouseInput;
class GNode;
class GPrototype;
class GSprite;
class GTweenStep;
class MissingAssets;
class Npc;
class QuestMark;
struct GRectangle;

/// The town of a region. The hero walks over its grid from cell to cell, and talks to whom he is sent. Marks at the
/// screen's edges point to people with quests who are out of sight. A city's pictures and its grid stand in
/// `assets/city/city_NAME.xml`; the server says who is there. CityWalk.cpp has the walking and the marks.
class CityScreen : public AbstractScreen {
public:
    CityScreen();
    ~CityScreen() override;
    std::string getTopTitle() const override;
    HintTarget getHintTarget(const TutorialAction& action) override;
    void pauseScreen() override;
    void unpauseScreen() override;
    int getCityId() const;
    Npc* getNpc(int id) const; // null: he isn't here
    bool lookAt(int npcId); // false: he isn't here
    bool go(int column, int row); // false: there is no way, or he is there

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void showEnd() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;
    void onDispose() override;

private:
    bool _isPhone = false; // people are larger there
    // Showing
    template<class... Args> Callback<Args...> inVisit(void (CityScreen::*step)(Args...));
    void loadPictures(const Dynamic& reply);
    void placePictures();
    void showPictures();
    void loadPeople();
    void finishInitialization();
    void clear();
    void refreshCharacter();
    void listenToQuests(bool listen);
    void questChanged(const QuestChange& change);
    Npc* addNpc(int npcId, int slotId);
    void removeNpc(int slotId);
    void addDecoration(int decorationId, int slotId);
    GRectangle getCityBounds() const; // of the camera
    int number(const char* property) const; // of the layout
    std::vector<Npc*> getNpcs() const;

    // Walking
    void setupPathFinding();
    std::vector<int> findPath(int column, int row) const;
    bool findPathBeside(int column, int row, std::vector<int>& path) const;
    void goPathNext();
    void afterMove();
    void stopWalking();
    void talkToNpc(Npc* npc);
    void parsePossibleNpcsForQuest();
    Npc* getNpcAt(int column, int row) const;
    Npc* getFigureAt(double x, double y) const; // in the scene
    void sceneMouseUp_handler(const GMouseInput& input);
    void npcClicked(Npc* npc, const GMouseInput& input);
    GPoint getFoot(int column, int row) const; // where somebody in that cell stands

    // Marks at the edges
    void handleQuestMarks();
    void setQuestMark(bool right, Npc* nearest, int color);
    void makeRoomForMarks(bool right);
    void questMarkClicked(bool right);

    int _cityId = 0, _visit = 0;
    Ref<GPrototype> _layout;
    std::map<std::string, Asset*> _pictures;
    Dynamic _people; // the server's answer
    WeakRef<GNode> _scene, _decorations, _npcs, _hero;
    WeakRef<GSprite> _arrow;
    Ref<CharacterSpineAnimation> _character;
    WeakRef<QuestMark> _marks[2]; // left, right
    bool _listens = false, _ready = false;

    std::unique_ptr<AStarLib> _grid;
    int _column = 0, _row = 0; // the hero's, or where his step leads
    std::vector<int> _path; // column, row, column ..
    WeakRef<GTweenStep> _step;
    RunningTween _pan;
    Ref<MissingAssets> _missing; // pictures that didn't come
    WeakRef<Npc> _talkNpc;
};
