// The hero on his way through a city, and the marks that show where he is wanted.
#include "base/Text.h"
#include "engine/geom/GRectangle.h"
#include "engine/gui/GPrototype.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CitySlotsLoaderCSV.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/ClipExtended.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/city/CityScreen.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "game/world/hero/Npc.h"
#include "game/world/hero/QuestMark.h"
#include "game/world/mine/AStarLib.h"
#include "gui/cameras/CameraDragManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <cmath>

static constexpr int CELL = 60;

void CityScreen::setupPathFinding() {
    int columns = std::max(1, number("cols"));
    _grid = std::make_unique<AStarLib>(columns, number("rows"));
    std::vector<std::string> marks = split(_layout->get("path"), ",");
    for (int i = 0; i < int(marks.size()); ++i) {
        int column = i % columns, row = i / columns;
        _grid->setWalkability(column, row, marks[size_t(i)] == "1");
        if (marks[size_t(i)] != "2") continue; // here he arrives
        _column = column;
        _row = row;
        GPoint foot = getFoot(column, row);
        _character->getNode()->setPosition(foot.x, foot.y);
    }
}

GPoint CityScreen::getFoot(int column, int row) const {
    return {double(number("offsetX") + CELL * column - 482), double(number("offsetY") + CELL * row - 324)};
}

Npc* CityScreen::getNpc(int id) const {
    for (Npc* npc : getNpcs())
        if (npc->getId() == id) return npc;
    return nullptr;
}

Npc* CityScreen::getNpcAt(int column, int row) const {
    for (Npc* npc : getNpcs()) {
        GPoint cell = _core->getLoadersManager()->getCitySlotsLoader()->getTabletPositionForSlot(npc->getSlot());
        if (int(cell.x) == column && int(cell.y) == row) return npc;
    }
    return nullptr;
}

// Taps

/// Whose figure is drawn there, the one in front: it is higher than his cell.
Npc* CityScreen::getFigureAt(double x, double y) const {
    constexpr double HALF_WIDTH = 22, HEIGHT = 74;
    Npc* found = nullptr;
    for (Npc* npc : getNpcs()) {
        const GNode& node = *npc->getNode();
        double scale = node.getScaleY(), above = node.getY() - y;
        bool isThere = std::abs(node.getX() - x) < HALF_WIDTH * scale && above >= 0 && above < HEIGHT * scale;
        if (isThere && !npc->beingRemoved && (!found || found->getNode()->getY() < node.getY())) found = npc;
    }
    return found;
}

void CityScreen::sceneMouseUp_handler(const GMouseInput& input) {
    if (!_ready) return;
    if (Npc* npc = getFigureAt(input.worldX, input.worldY)) return npcClicked(npc, input);
    int column = int((input.worldX + 512 - number("offsetX")) / CELL),
        row = int((input.worldY + 384 - number("offsetY")) / CELL);
    if (go(column, row)) GameHelper::showArrowAnimation(_arrow, input.worldX, input.worldY);
}

void CityScreen::npcClicked(Npc* npc, const GMouseInput& input) {
    if (!_ready) return;
    GPoint cell = _core->getLoadersManager()->getCitySlotsLoader()->getTabletPositionForSlot(npc->getSlot());
    if (go(int(cell.x), int(cell.y))) GameHelper::showArrowAnimation(_arrow, input.worldX, input.worldY);
}

bool CityScreen::go(int column, int row) {
    if (!_grid) return false;
    Npc* npc = getNpcAt(column, row);
    std::vector<int> path;
    if (npc) {
        if (!findPathBeside(column, row, path)) return false;
    } else {
        path = _grid->findPath(_column, _row, column, row);
        if (path.empty()) return false;
    }
    _core->getSoundManager()->playWalkSound(SoundManager::SND_CAMP_WALK);
    _talkNpc = npc;
    _path = path;
    if (!_step) goPathNext(); // else he finishes his step first
    return true;
}

/// People stand where nobody can walk: he goes to the nearest cell beside them. An empty way: he is there.
bool CityScreen::findPathBeside(int column, int row, std::vector<int>& path) const {
    if (std::abs(column - _column) + std::abs(row - _row) == 1) return true;
    for (auto [x, y] : {std::pair(column + 1, row), {column - 1, row}, {column, row - 1}, {column, row + 1}}) {
        std::vector<int> way = _grid->findPath(_column, _row, x, y);
        if (!way.empty() && (path.empty() || way.size() < path.size())) path = way;
    }
    return !path.empty();
}

// Walking

void CityScreen::goPathNext() {
    _step = nullptr;
    if (_path.size() < 2) return afterMove();
    int column = _path[0], row = _path[1];
    _path.erase(_path.begin(), _path.begin() + 2);
    if (column == _column) _character->setState(CharacterState::CLIMBING);
    else _character->setState(CharacterState::MOVING, column > _column ? Heading::RIGHT : Heading::LEFT);
    _column = column;
    _row = row;
    GPoint foot = getFoot(column, row);
    constexpr double SPEED = 260;
    _step = GTween::create(_character->getNode(), CELL / (GameHelper::getScaleDiff(*_core) * SPEED))
                ->to("x", foot.x)
                ->to("y", foot.y)
                ->onComplete(bind(this, &CityScreen::goPathNext));
}

void CityScreen::afterMove() {
    if (_talkNpc) talkToNpc(_talkNpc);
    _talkNpc = nullptr;
    _character->setState(CharacterState::IDLE);
    _core->getSoundManager()->stopWalkSound();
}

void CityScreen::stopWalking() {
    if (!_character || !_core) return;
    _core->getSoundManager()->stopWalkSound();
    GameHelper::disposeTween(_step);
    _character->setState(CharacterState::IDLE);
}

void CityScreen::talkToNpc(Npc* npc) {
    if (isDisposed() || npc->beingRemoved || npc->isAsking()) return;
    if (npc->getSpine()) {
        GNode* figure = npc->getSpine()->getNode();
        figure->setScaleX(std::copysign(figure->getScaleX(), npc->getNode()->getX() - _character->getNode()->getX()));
    }
    int type = npc->getTalkType();
    npc->talkTo();
    if (type != Npc::TALK_TOKEN) npc->showText();
    parsePossibleNpcsForQuest();
}

void CityScreen::parsePossibleNpcsForQuest() {
    for (Npc* npc : getNpcs()) npc->refreshQuestMark();
}

// Marks at the edges

void CityScreen::handleQuestMarks() {
    IMurroCameraController* camera = _core->getCityCamera();
    const GViewport& view = camera->getViewport();
    double middle = camera->getNode()->getX(), half = view.getVisibleWidth() / 2;
    for (bool right : {false, true}) {
        Npc* nearest = nullptr;
        int color = -1;
        for (Npc* npc : getNpcs()) {
            int type = npc->getQuestMarkType();
            double beyond = (right ? 1 : -1) * (npc->getNode()->getX() - middle) - half;
            if (type <= 0 || beyond <= 0) continue;
            color = std::max(color, npc->getQuestMarkColor());
            // Who waits for an answer comes before who has something new
            auto rank = [&](Npc* other) {
                return std::pair(other->getQuestMarkType() != QuestMark::TYPE_ACCEPT,
                                 (right ? 1 : -1) * other->getNode()->getX());
            };
            if (!nearest || rank(npc) < rank(nearest)) nearest = npc;
        }
        setQuestMark(right, nearest, color);
        if (nearest) makeRoomForMarks(right);
    }
}

/// The mark at the edge goes down to the street while somebody stands behind it who speaks or has a mark of his own. On
/// the right it keeps off the buttons of the other towns there.
void CityScreen::makeRoomForMarks(bool right) {
    constexpr double TOUCH = 260, ROOM = 130, STREET = 0.27; // of the view, below everybody's feet
    constexpr double BUTTONS = 140;
    const GViewport &view = getCamera()->getViewport(), &city = _core->getCityCamera()->getViewport();
    double width = view.getVisibleWidth(), zoom = width / city.getVisibleWidth(), covered = 0;
    GNode* mark = _marks[right]->getNode();
    for (Npc* npc : getNpcs()) {
        if (npc->getQuestMarkType() <= 0 && !npc->showingText) continue;
        double x = width / 2 + (npc->getNode()->getX() - _core->getCityCamera()->getNode()->getX()) * zoom;
        covered = std::max(covered, std::clamp((TOUCH - std::abs(x - mark->getX())) / ROOM, 0.0, 1.0));
    }
    mark->setY(view.getVisibleHeight() * (0.5 + covered * STREET));
    if (right) mark->setX(mark->getX() - covered * BUTTONS);
}

void CityScreen::setQuestMark(bool right, Npc* nearest, int color) {
    WeakRef<QuestMark>& mark = _marks[right];
    if (!nearest) {
        if (mark && mark->questMarkType > 0) {
            mark->hide();
            mark->nearest_npc_id = 0;
        }
        return;
    }
    if (!mark) {
        mark = GNode::createWithComponent<QuestMark>("mark");
        mark->getNode()->setMouseEnabled(true);
        mark->getNode()->setCameraGroup(getCamera()->getContextCamera().mask); // or every camera shows it
        mark->getNode()->onMouseClick().add(bind(this, [this, right](const GMouseInput&) { questMarkClicked(right); }));
        getNode()->addChild(mark->getNode());
    }
    mark->nearest_npc_id = nearest->getId();
    const GViewport& view = getCamera()->getViewport();
    mark->getNode()->setX(right ? view.screenRight - 200 : view.screenLeft + 200); // the window may have changed
    if (mark->questMarkType != 0 && mark->bubble_color == color) return;
    mark->getNode()->setY(view.getVisibleHeight() / 2);
    mark->playConfig(right ? QuestMark::CONFIG_CITY_R : QuestMark::CONFIG_CITY_L,
                     nearest->getQuestMarkType() == QuestMark::TYPE_ACCEPT ? QuestMark::TYPE_ACCEPT
                                                                           : QuestMark::TYPE_OBJECTIVE,
                     color);
}

void CityScreen::questMarkClicked(bool right) {
    if (_marks[right] && _marks[right]->nearest_npc_id) lookAt(_marks[right]->nearest_npc_id);
}

bool CityScreen::lookAt(int npcId) {
    Npc* npc = getNpc(npcId);
    if (!npc) return false;
    CameraDragManager::enabled = false;
    _pan.stop();
    GRectangle bounds = getCityBounds();
    _pan = GTween::create(_core->getCityCamera()->getNode(), 1)
               ->to("x", std::clamp(npc->getNode()->getX(), bounds.left(), bounds.right()))
               ->onComplete(bind(this, [this] {
                   CameraDragManager::enabled = true;
                   _pan = nullptr;
               }));
    return true;
}
