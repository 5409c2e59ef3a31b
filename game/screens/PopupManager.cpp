#include "game/screens/PopupManager.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/PopupType.h"
#include "game/backend/loaders/csv_loaders/PopupHintContentLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PopupLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/AbstractPopup.h"
#include "game/screens/IPackPopup.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/popups/InfoPopup.h"
#include "game/screens/popups/LoadingPopup.h"
#include "game/screens/templates/HostPopup.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static const Register<PopupManager, GComponent> registered("PopupManager");

/// Of an event that begins, the second page goes before the first page of another one.
const std::vector<std::string> PopupManager::POPUP_PRIORITY = {"PaymentPopup",
                                                               "GemsPopupPrefab",
                                                               "GemsPopup",
                                                               "PacksSystemPopup",
                                                               "ClientUpdateRewardPopup",
                                                               "SpeakerHintPopup",
                                                               "InquiryPopup",
                                                               "RizavidPopup",
                                                               "CookingEventCollectIngredientPopupPrefab",
                                                               "QuestFinishedPopup",
                                                               "SurveyPopup",
                                                               "StoryStart2Popup",
                                                               "StoryStart1Popup",
                                                               "QuestPopup",
                                                               "LevelupPopup",
                                                               "MuseumAchievementPopup",
                                                               "MysteryBoxConfirmPopup",
                                                               "MysteryBoxPopup",
                                                               "EventShopPopupPrefab"};

int PopupManager::getPriority(const std::string& name) {
    auto found = std::find(POPUP_PRIORITY.begin(), POPUP_PRIORITY.end(), name);
    return found == POPUP_PRIORITY.end() ? -1 : int(found - POPUP_PRIORITY.begin());
}

void PopupManager::setup(Core* core) {
    _core = core;
    _assetWrapper = make<PopupAssetWrapper>(core);
    _assetWrapper->initialize({});
}

// Opening

AbstractPopup* PopupManager::showDialog(const std::string& className, const Dynamic& dialogData,
                                        const PopupOptions& options) {
    if (const Class* found = Class::find(className)) return showDialog(*found, dialogData, options);
    MurroError::warning("PopupManager.showDialog", "There is no " + className, false);
    return nullptr;
}

AbstractPopup* PopupManager::showDialog(const Class& dialogClass, const Dynamic& dialogData,
                                        const PopupOptions& options) {
    if (!options.multiInstance.value_or(true) && isPopup(dialogClass)) return nullptr;
    AbstractPopup* popup = create(dialogClass, dialogData, options);
    if (popup) addToStack(popup);
    return popup;
}

void PopupManager::showDialogByPopupId(const std::string& popupId, const Dynamic& dialogData,
                                       const PopupOptions& options) {
    if (!options.multiInstance.value_or(false) && !getDialogsByPopupId(popupId).empty()) return;
    auto* holder = static_cast<HostPopupHolder*>(create(Class::of<HostPopupHolder>(), dialogData, options, popupId));
    if (holder)
        holder->CreateHostPopup(popupId, dialogData,
                                bind(this, [this, holder = WeakRef<HostPopupHolder>(holder)] { addToStack(holder); }));
}

AbstractPopup* PopupManager::create(const Class& dialogClass, const Dynamic& dialogData, const PopupOptions& options,
                                    const std::string& popupId) {
    if (!_core) return nullptr;
    Ref<GNode> node = make<GNode>(popupId.empty() ? dialogClass.getName() : popupId);
    auto* popup = dynamic_cast<AbstractPopup*>(node->addComponent(dialogClass));
    if (!popup) {
        MurroError::warning("PopupManager.showDialog", dialogClass.getName() + " is no popup");
        return nullptr;
    }
    if (options.alwaysOnTop && !dialogClass.getName().ends_with("LoginLanguagePopup")) hideAllTextInputs();
    if (_core->getScreenManager()) _core->getScreenManager()->hideAllTextInputs();
    _created.push_back({node, popup});
    popup->manager = this;
    popup->restoreTextInputs();
    popup->setup(_core, dialogData);
    popup->priority = getPriority(popupId.empty() ? popup->getName() : popupId);
    popup->alwaysOnTop = options.alwaysOnTop;
    popup->keepOnTop = options.keepOnTop;
    return popup;
}

void PopupManager::addToStack(AbstractPopup* popup) {
    auto found =
        std::find_if(_created.begin(), _created.end(), [&](const Entry& entry) { return entry.popup.get() == popup; });
    if (found == _created.end()) return;
    _dialogStack.push_back(*found);
    _created.erase(found);
    _invalidateShowPopup = true;
}

void PopupManager::showTutorialDialog(int id) {
    LoadersManager* loaders = _core ? _core->getLoadersManager() : nullptr;
    PopupLoaderCSV* popups = loaders ? loaders->getPopupLoader() : nullptr;
    std::string type = popups ? popups->getType(id) : "";
    if (type == PopupType::CINEMA || type == PopupType::CINEMA_TALK || type == PopupType::INFO)
        return MurroError::error("PopupManager.showTutorialDialog", type + " is deprecated");
    PopupHintContentLoaderCSV* hints = loaders ? loaders->getPopupHintContentLoader() : nullptr;
    if (type != PopupType::SPEAKER_HINT || !hints) return;
    for (int row : hints->getContentList(popups->getRefId(id))) {
        HintPopupContent content{hints->getSpeaker(row), hints->getContent(row), hints->getType(row),
                                 hints->getPosition2(row)};
        showDialog("SpeakerHintPopup", Dynamic::object({{"id", id}, {"content", Dynamic::ofRecord(content)}}));
    }
}

void PopupManager::showNoEnergyPopup(int lastMineId, bool calledFromHud) {
    showDialog(IS_NEW_ENERGY_POPUP ? "OutOfEnergyPopup" : "NoenergyPopup",
               Dynamic::object({{"calledFromHud", calledFromHud}, {"lastMineId", lastMineId}}));
}

void PopupManager::showPackPopup(const Dynamic& packDefs, const Dynamic& callback, int scrollToPackId) {
    if (packDefs.size() == 0) return;
    for (AbstractPopup* open : getDialogsByClass(Class::of<AbstractPopup>(), true))
        if (auto* packs = dynamic_cast<IPackPopup*>(open)) {
            if (packs->hasSamePacks(packDefs)) return;
            if (!packs->isPaymentInProgress()) hideDialog(open);
        }
    showDialog("PacksSystemPopup",
               Dynamic::object({{"packDefs", packDefs}, {"callback", callback}, {"scrollToPackId", scrollToPackId}}));
}

void PopupManager::showVideoForcedSuccessPopup() {
    InfoPopupData data{LocalizationManager::trans("GUI3650"), LocalizationManager::trans("GUI3651"), true};
    showDialog<InfoPopup>(Dynamic::ofRecord(data), {.alwaysOnTop = true});
}

// Closing

void PopupManager::hideDialog(AbstractPopup* popup) {
    Ref<AbstractPopup> closing = popup;
    // First it leaves the lists: whatever its end calls may close all popups, and must not come back here.
    auto leave = [&](std::vector<Entry>& list) {
        return std::erase_if(list, [&](const Entry& entry) { return entry.popup.get() == popup; }) > 0;
    };
    Ref<GNode> node = popup ? popup->getNode() : nullptr;
    if (!node || (!leave(_dialogStack) && !leave(_created))) return;
    if (std::erase_if(_visiblePopups, [&](const Ref<AbstractPopup>& visible) { return visible.get() == popup; }) &&
        _core)
        _core->rest();
    if (_currentPopup == popup) {
        _currentPopup = nullptr;
        GameHelper::disposeTween(_lookTimer);
        _lookTimer = nullptr;
    }
    _invalidateShowPopup = true;
    popup->hide();
    if (getNode() && node->getParent() == getNode()) getNode()->removeChild(node);
    if (_core && _core->getScreenManager()) _core->getScreenManager()->restoreTextInputs();
    if (_visiblePopups.empty()) return letScreensTakeInput(true);
    Ref<AbstractPopup> below = getFrontPopup();
    if (!below) return;
    below->refreshAutoZoom();
    below->restoreTextInputs();
}

void PopupManager::hideAllDialogs() {
    std::vector<Entry> open = _created; // also those that are being built
    open.insert(open.end(), _dialogStack.begin(), _dialogStack.end());
    for (size_t i = open.size(); i-- > 0;)
        if (!dynamic_cast<LoadingPopup*>(open[i].popup.get())) hideDialog(open[i].popup);
    _invalidateShowPopup = !_dialogStack.empty(); // closing one may have opened another
}

void PopupManager::hideDialogsByClass(const Class& dialogClass) {
    for (AbstractPopup* popup : getDialogsByClass(dialogClass)) hideDialog(popup);
}

void PopupManager::hidePopupsByPopupId(const std::string& popupId) {
    for (HostPopupHolder* popup : getDialogsByPopupId(popupId)) hideDialog(popup);
}

// Questions

std::vector<AbstractPopup*> PopupManager::getDialogsByClass(const Class& dialogClass, bool allowSubclass) const {
    std::vector<AbstractPopup*> found;
    for (const Entry& entry : _dialogStack)
        if (allowSubclass ? dialogClass.isInstance(*entry.popup) : &Class::of(*entry.popup) == &dialogClass)
            found.push_back(entry.popup);
    return found;
}

bool PopupManager::isPopup(const Class& dialogClass) const {
    auto is = [&](const Entry& entry) {
        auto* holder = dynamic_cast<HostPopupHolder*>(entry.popup.get());
        return dialogClass.isInstance(*entry.popup) ||
               (holder && holder->GetPopupBehaviour() && dialogClass.isInstance(*holder->GetPopupBehaviour()));
    };
    return std::any_of(_dialogStack.begin(), _dialogStack.end(), is) ||
           std::any_of(_created.begin(), _created.end(), is);
}

std::vector<HostPopupHolder*> PopupManager::getDialogsByPopupId(const std::string& popupId) const {
    std::vector<HostPopupHolder*> found;
    for (const std::vector<Entry>* list : {&_dialogStack, &_created})
        for (const Entry& entry : *list)
            if (entry.popup->GetPopupId() == popupId) found.push_back(static_cast<HostPopupHolder*>(entry.popup.get()));
    return found;
}

HostPopupBehaviour* PopupManager::getDialogByPopupId(const std::string& popupId) const {
    std::vector<HostPopupHolder*> found = getDialogsByPopupId(popupId);
    return found.empty() ? nullptr : found.front()->GetPopupBehaviour();
}

std::vector<AbstractPopup*> PopupManager::getVisiblePopups() const {
    return {_visiblePopups.begin(), _visiblePopups.end()};
}

/// The one that is drawn in front: cameras draw in the order of their groups.
AbstractPopup* PopupManager::getFrontPopup() const {
    const GNode* node = getNode();
    AbstractPopup* front = nullptr;
    for (int i = node ? node->getChildCount() : 0; i-- > 0;)
        for (const Ref<AbstractPopup>& popup : _visiblePopups)
            if (popup->getNode() == node->getChildAt(i) &&
                (!front || popup->getNode()->getCameraGroup() > front->getNode()->getCameraGroup()))
                front = popup;
    return front;
}

void PopupManager::hideAllTextInputs() {
    for (AbstractPopup* popup : getVisiblePopups()) popup->hideTextInputs();
}

// Frames

void PopupManager::update(double deltaMs) {
    if (std::exchange(_invalidateShowPopup, false)) {
        if (!_currentPopup) choosePopup();
        showThoseOnTop();
    }
    std::vector<Ref<AbstractPopup>> visible = _visiblePopups;
    for (const Ref<AbstractPopup>& popup : visible) popup->update(deltaMs);
}

/// The one whose name stands highest, else the oldest.
void PopupManager::choosePopup() {
    if (_dialogStack.empty()) return void(_look = 0); // what he opens himself comes at once
    AbstractPopup* best = nullptr;
    for (const Entry& entry : _dialogStack)
        if (!entry.popup->alwaysOnTop && entry.popup->priority != -1 &&
            (!best || entry.popup->priority < best->priority))
            best = entry.popup;
    _currentPopup = best ? best : _dialogStack.front().popup.get();
    if (_currentPopup->alwaysOnTop) return; // it comes all the same, and whoever waits has his look later
    double look = std::exchange(_look, 0);
    if (look > 0) _lookTimer = GTween::delay(look, bind(this, &PopupManager::showCurrent));
    else showPopup(_currentPopup);
}

void PopupManager::letSee(double seconds) {
    _look = std::max(_look, seconds);
    _invalidateShowPopup = true;
}

/// A question that has come meanwhile stays in front of it.
void PopupManager::showCurrent() {
    showPopup(_currentPopup);
    showThoseOnTop();
}

void PopupManager::showThoseOnTop() {
    std::vector<Entry> stack = _dialogStack;
    for (const Entry& entry : stack)
        if (entry.popup->alwaysOnTop) showPopup(entry.popup);
}

void PopupManager::showPopup(AbstractPopup* popup) {
    if (!popup || !popup->getNode()) return;
    GNode* node = getNode();
    if (std::none_of(_visiblePopups.begin(), _visiblePopups.end(),
                     [&](const Ref<AbstractPopup>& visible) { return visible.get() == popup; })) {
        _visiblePopups.push_back(popup);
        node->addChild(popup->getNode());
        if (popup->getName() != "TutorialDevPopup") letScreensTakeInput(false);
        if (_core) _core->rest();
        popup->show();
    }
    if (!popup->getNode() || popup->getNode()->getParent() != node) return; // it closed itself at once
    if (popup->alwaysOnTop) node->putChildToFront(popup->getNode());
    for (const Ref<AbstractPopup>& visible : _visiblePopups)
        if (visible->keepOnTop && visible->getNode()) node->putChildToFront(visible->getNode());
}

void PopupManager::letScreensTakeInput(bool value) {
    ScreenManager* screens = _core ? _core->getScreenManager() : nullptr;
    if (screens && screens->getNode()) screens->getNode()->setMouseChildren(value);
}

void PopupManager::onSystemBackButton() {
    Ref<AbstractPopup> front = getFrontPopup();
    if (!front) front = _currentPopup.get();
    if (front) front->back();
}

void PopupManager::onDispose() {
    hideAllDialogs();
    hideDialogsByClass(Class::of<LoadingPopup>());
    _dialogStack.clear();
    _created.clear();
    _visiblePopups.clear();
    if (_assetWrapper) _assetWrapper->dispose();
    GComponent::onDispose();
}
