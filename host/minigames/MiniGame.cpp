#include "host/minigames/MiniGame.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/components/GSprite.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GPrototype.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/node/GNode.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "gui/text/GUITextLabel.h"
#include "host/minigames/MiniGamesManager.h"
#include <algorithm>
#include <cmath>

namespace {

const std::string FOLDER = "Assets/Minigames/";
constexpr const char *CONFIRM = "SolveGameConfirmPopup", *FINISHED = "FinishedGamePopup", *SOLVE = "autoSolveButton";
constexpr double PRESSED_SHIFT = 7, POPUP_SECONDS = 0.3;

std::string readFile(const std::string& name) {
    Ref<GFileInput> file = make<GFileInput>(GFileSystem::applicationDirectory + "/" + FOLDER + name);
    if (!file->open()) MurroError::warning("MiniGame.readFile", "there is no " + FOLDER + name);
    return file->getBytes();
}

GSprite* addTable(GNode& scene) {
    constexpr const char* ID = "minigames_table";
    if (!GTextureManager::getTexture(ID)) GTextureManager::createTexture(ID, readFile("Table.png"), 2);
    auto* table = GNode::createWithComponent<GSprite>("table");
    table->setTextureId(ID);
    table->getNode()->setPosition(MiniGame::WIDTH / 2, MiniGame::HEIGHT / 2);
    scene.addChild(table->getNode());
    return table;
}

} // namespace

// Set-up

void MiniGame::ConfigureUI(const std::string& solveButtonText, const std::string& topTitleText,
                           const std::string& finishedGameInfoText, const std::string& finishedGamePopupContinueText) {
    _texts = {{"SolveButtonText", solveButtonText},
              {"TopTitleText", topTitleText},
              {"FinishedGamePopupInfoText", finishedGameInfoText},
              {"FinishedGamePopupContinueText", finishedGamePopupContinueText}};
}

void MiniGame::ConfigureSkipDialogTexts(const std::string& solveGameConfirmPopupText,
                                        const std::string& solveGameConfirmPopupOkButtonText,
                                        const std::string& solveGameConfirmPopupCancelButtonText) {
    _texts.insert(_texts.end(), {{"SolveGameConfirmPopupText", solveGameConfirmPopupText},
                                 {"SolveGameConfirmPopupOkButtonText", solveGameConfirmPopupOkButtonText},
                                 {"SolveGameConfirmPopupCancelButtonText", solveGameConfirmPopupCancelButtonText}});
}

void MiniGame::ConfigureGame(int difficulty, int rows, int columns, int autoSolveTimer, const std::string& imageURL) {
    _difficulty = difficulty;
    _rows = rows;
    _columns = columns;
    _hasAutoSolve = autoSolveTimer >= 0;
    _maxAutoSolveTimer = _currentAutoSolveTime = autoSolveTimer;
    if (imageURL.empty() || (_picture && imageURL == _imageURL)) return;
    MurroError::info("loading picture from: " + FOLDER + imageURL);
    _imageURL = imageURL;
    _picture = GBitmap::decode(readFile(imageURL + ".png"));
}

void MiniGame::StartGame(GNode* table) {
    if (!_picture) { // a grey one can be solved too
        _picture = make<GBitmap>(int(BOARD_SIZE), int(BOARD_SIZE));
        _picture->fill(0, 0, int(BOARD_SIZE), int(BOARD_SIZE), 0xFF8A9AB0);
    }
    _scene = make<GNode>(_gameName);
    table->addChild(_scene);
    _table = addTable(*_scene);
    _tableUi = addLayer("GameCanvas", _scene);
    _cornerUi = addLayer("Corner", _scene);
    _board = make<GNode>("board");
    _board->setPosition(BOARD.x, BOARD.y);
    _scene->addChild(_board);
    _popupUi = addLayer("Popups", _scene);
    for (const auto& [name, text] : _texts) setText(name.c_str(), text);
    _controls.clear();
    addControl("cancelButton", "", &MiniGame::CancelGame);
    addControl(SOLVE, "", &MiniGame::OpenSolveConfirmPopup);
    addControl("continueButton", FINISHED, &MiniGame::CloseGame);
    addControl("solveOkButton", CONFIRM, &MiniGame::CloseSolveConfirmPopup); // stays with the puzzle
    addControl("solveCancelButton", CONFIRM, &MiniGame::AutoSolvePuzzle); // has had enough of it
    element(SOLVE)->setVisible(_hasAutoSolve);
    _currentAutoSolveTime = _maxAutoSolveTimer;
    _autoSolved = false;
    state = Starting;
    setupBoard(*_board);
    showCountdown();
}

GUI* MiniGame::addLayer(const char* name, GNode* table) {
    static const std::string FILE = "MiniGame.xml";
    auto* gui = GNode::createWithComponent<GUI>(name);
    gui->setBounds({0, 0, WIDTH, HEIGHT});
    Ref<GPrototype> prototype = GXmlPrototypeParser::fromXml(readFile(FILE), FILE);
    for (const Ref<GPrototype>& layer : prototype->children)
        if (layer->get("name") == name) gui->getRoot()->addChild(GPrototypeFactory::create<GUIElement>(*layer));
    table->addChild(gui->getNode());
    return gui;
}

GUIElement* MiniGame::element(const char* name) const {
    for (GUI* layer : {_tableUi.get(), _cornerUi.get(), _popupUi.get()})
        if (GUIElement* found = layer ? layer->getRoot()->getChildByName(name, true) : nullptr) return found;
    return nullptr;
}

void MiniGame::setText(const char* name, const std::string& text) {
    if (GUIElement* holder = element(name)) _labels.push_back(make<GUITextLabel>(holder, text));
}

void MiniGame::resize(const GRectangle& seen, const GRectangle& safeArea) {
    // The table reaches to all edges, on phones that fold too.
    if (_table) {
        const GTexture& wood = *_table->getTexture();
        double scale = std::max({1.0, seen.width / wood.getWidth(), seen.height / wood.getHeight()});
        _table->getNode()->setScale(scale, scale);
    }
    if (_cornerUi) _cornerUi->setBounds(safeArea);
}

// The end

void MiniGame::InvokeFinishedCallback() { (_autoSolved ? OnAutoSolvedCallback : OnFinishedCallback).dispatch(); }

void MiniGame::CancelGame() {
    state = Canceled;
    InvokeCancelledCallback();
    OnGameFinished();
}

void MiniGame::OnGameFinished() {
    clearBoard();
    for (GCallback0* list : {&OnFinishedCallback, &OnAutoSolvedCallback, &OnCancelledCallback}) list->removeAll();
    for (const Ref<GUITextLabel>& label : std::exchange(_labels, {})) label->dispose();
    _controls.clear();
    if (Ref<GNode> scene = std::exchange(_scene, nullptr)) scene->dispose();
    if (MiniGamesManager* place = MiniGamesManager::Instance()) place->finished(*this);
}

void MiniGame::GameIsFinished() {
    state = Solved;
    open(CONFIRM, false); // its last block was still sliding
    open(FINISHED, true);
    element("cancelButton")->setVisible(false); // there is nothing to give up any more
    if (MiniGamesManager* place = MiniGamesManager::Instance()) place->playSound("puzzle_done");
    InvokeFinishedCallback();
}

void MiniGame::AutoSolvePuzzle() {
    _autoSolved = true;
    open(CONFIRM, false);
    solveBoard();
}

// Frames

void MiniGame::Update(double seconds) {
    updateBoard(seconds);
    if (state == Solved) _currentAutoSolveTime = _maxAutoSolveTimer;
    else if (_hasAutoSolve) _currentAutoSolveTime -= seconds;
    showCountdown();
    animatePopups(seconds);
}

bool MiniGame::back() {
    if (isOpen(CONFIRM)) CloseSolveConfirmPopup();
    else if (state == Solved) CloseGame();
    else if (state == Playing) CancelGame();
    else return false;
    return true;
}

void MiniGame::showCountdown() {
    GUIElement* button = element(SOLVE);
    if (!button || !_hasAutoSolve) return;
    bool usable = isSolveButtonUsable();
    int left = std::max(0, int(std::ceil(_currentAutoSolveTime)));
    std::string seconds = formatNumber(left % 60);
    button->setState(usable ? "default" : "waiting");
    element("solveCountdown")
        ->setModel(usable ? "" : formatNumber(left / 60) + (seconds.size() < 2 ? ":0" : ":") + seconds);
}

// Popups

bool MiniGame::isOpen(const char* popup) const {
    GUIElement* found = element(popup);
    return found && found->isVisible();
}

void MiniGame::open(const char* popup, bool value) {
    if (GUIElement* found = element(popup)) found->setVisible(value);
    _popupTime = 0;
    animatePopups(0);
}

void MiniGame::OpenSolveConfirmPopup() { open(CONFIRM, true); }
void MiniGame::CloseSolveConfirmPopup() { open(CONFIRM, false); }

/// They rise from below, a little too far at first.
void MiniGame::animatePopups(double seconds) {
    _popupTime = std::min(POPUP_SECONDS, _popupTime + seconds);
    double t = 1 - _popupTime / POPUP_SECONDS, down = t * t * (2.7 * t - 1.7) * 700;
    for (const char* panel : {"confirmPanel", "finishedPanel"}) {
        GUIElement* found = element(panel);
        if (!found) continue;
        found->setTop(down);
        found->setBottom(-down);
    }
}

// Touches

void MiniGame::addControl(const char* name, const char* popup, void (MiniGame::*click)()) {
    if (GUIElement* found = element(name)) _controls.push_back({found, *popup ? element(popup) : nullptr, click});
}

/// An open popup keeps all that lies under it from being touched.
MiniGame::Control* MiniGame::controlAt(const GPoint& point) {
    GUIElement* popup = isOpen(CONFIRM) ? element(CONFIRM) : isOpen(FINISHED) ? element(FINISHED) : nullptr;
    for (Control& control : _controls) {
        GUIElement* at = control.element;
        if (!at || !at->isVisible() || control.popup != popup) continue;
        if (point.x >= at->getWorldLeft() && point.x <= at->getWorldRight() && point.y >= at->getWorldTop() &&
            point.y <= at->getWorldBottom())
            return &control;
    }
    return nullptr;
}

void MiniGame::press(const GPoint& point) {
    if (Control* control = controlAt(point)) {
        if (control->click == &MiniGame::OpenSolveConfirmPopup && !isSolveButtonUsable()) return;
        _pressed = control->element.get();
        _pressed->setAnchorY(_pressed->getAnchorY() + PRESSED_SHIFT);
        if (MiniGamesManager* place = MiniGamesManager::Instance()) place->playSound("ui_button");
        return;
    }
    if (state == Playing && !isOpen(CONFIRM)) pressBoard({point.x - BOARD.x, point.y - BOARD.y});
}

void MiniGame::move(const GPoint& point) {
    if (!_pressed) moveBoard({point.x - BOARD.x, point.y - BOARD.y});
}

void MiniGame::release(const GPoint& point) {
    GUIElement* pressed = _pressed;
    _pressed = nullptr;
    if (!pressed) return releaseBoard({point.x - BOARD.x, point.y - BOARD.y});
    pressed->setAnchorY(pressed->getAnchorY() - PRESSED_SHIFT);
    Control* control = controlAt(point);
    if (control && control->element == pressed) (this->*control->click)();
}

void MiniGame::onDispose() {
    for (GCallback0* list : {&OnFinishedCallback, &OnAutoSolvedCallback, &OnCancelledCallback}) list->removeAll();
    if (_scene) _scene->dispose();
    Object::onDispose();
}
