/*
 * Shows two shelves of cards that slide sideways, map pages above and running events below, and
 * opens what is tapped. showStart fills _maps and _stories first, because the shelves refer to
 * them by index. createShelf then makes a few cards for each shelf and hands them to a
 * SlideController together with fillMap or fillStory. A fill writes the entry's index into the
 * card's userData, and a tap reads it back to find the page or event. hideStart takes both shelves
 * down, so showStart builds them anew each time.
 */
#include "game/map/MapManagerScreen.h"
#include "base/Register.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/assets/AssetSkin.h"
#include "game/assets/BitmapAsset.h"
#include "game/assets/ResourceId.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/builder/BuilderEventManager.h"
#include "game/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/map/MapManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenType.h"
#include "game/sound/SoundManager.h"
#include "game/utils/ButtonBase.h"
#include "game/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <cmath>

// Both names are looked up as text, so renaming the class or the handler means changing the
// strings too.
static const Register<MapManagerScreen, AbstractScreen> registered("MapManagerScreen", [](auto& c) { c.method("scrollMouseDown_handler", &MapManagerScreen::scrollMouseDown_handler); });

static constexpr int CARD = 560, SIDE_PAGES = 100;         // from this order on

AtlasLoaderCSV& MapManagerScreen::table() const { return *_core->getLoadersManager()->getAtlasLoader(); }
std::string MapManagerScreen::getTopTitle() const { return LocalizationManager::trans("MOB011"); }
Ref<ScreenAssetWrapper> MapManagerScreen::getAssetWrapperInstance() { return make<ScreenAssetWrapper>(_core.get(), "MapManagerAssetWrapper", ResourceId::MAP_MANAGER); }

void MapManagerScreen::initBeforeFirstShow_custom() {
    setupUI();
    setContent("assets/map_manager/map_manager_prototype.xml");
}

void MapManagerScreen::showStart() {
    const GViewport& view = getCamera()->getViewport();
    GUIElement* back = getGUIElement("btn_back");
    back->setAnchorX(view.screenLeft + GameHelper::getNotchOffset(*_core) + 40);
    _btnBack = Button::create(back, bind(this, [this] { if (!DragController::isDragging()) handleSystemBackButton(); }), _core);
    double width = std::max(view.screenRight - view.screenLeft, 2640.0);   // covers every screen
    if (auto* land = dynamic_cast<AssetSkin*>(getGUIElement("land")->getSkin())) land->attachAsset(_assetWrapper->createAsset("map_bg_home", false, "graphics/map/"), width);
    // The notch margin goes on the parents, because createShelf sets the x of the holders
    // themselves to 0.
    for (const char* name : {"topScroll", "bottomScroll"}) getGUIElement(name)->getParent()->setAnchorX(view.screenLeft + GameHelper::getNotchOffset(*_core) + 50);

    _maps = getMaps();
    // getMaps keeps positive ids only, so a wanted id of 0 finds nothing and the start falls back
    // to the player's region.
    auto wanted = std::find(_maps.begin(), _maps.end(), GameHelper::getIntFromJSON(_data, "scrollToMapId"));
    bool isWanted = wanted != _maps.end();
    // The fallback counts two cards to a region: last region 3 gives 2 * 3 - 2 = 4, the fifth
    // card. Region 0 would give -2 and is raised to 0.
    int first = isWanted ? int(wanted - _maps.begin()) : std::max(0, 2 * _core->getDataManager()->getLastRegion() - 2);
    _mapShelf = createShelf("topScroll", int(_maps.size()), first, isWanted || _data.has("scrollToEventId"), bind(this, &MapManagerScreen::fillMap));

    _stories = getStories();
    int event = GameHelper::getIntFromJSON(_data, "scrollToEventId");
    // An event that is not among the stories leaves the lower shelf at its first card.
    auto story = std::find_if(_stories.begin(), _stories.end(), [event](const Story& s) { return s.id == event; });
    _storyShelf = createShelf("bottomScroll", int(_stories.size()), story == _stories.end() ? 0 : int(story - _stories.begin()), true, bind(this, &MapManagerScreen::fillStory));
    getGUIElement("more_events")->setVisible(_stories.size() < 2);
    getGUIElement("hint_text")->setModel(LocalizationManager::trans("MAP001"));
    _assetWrapper->loadAssets();
    showEnd();
}

/// The pages of the regions that the player has reached, then the side pages, then the regions ahead.
std::vector<int> MapManagerScreen::getMaps() const {
    std::vector<int> maps;
    int region = _core->getDataManager()->getLastRegion();
    for (int id : table().getKeys())
        if (id > 0 && table().getFilter(id) != "tutorial") maps.push_back(id);
    auto rank = [&](int id) {
        int order = table().getOrderId(id);
        // Pages sort by group, then by order. With the player in region 3, a page of region 2 with
        // order 5 ranks (0, 5), one with order 120 ranks (1, 120) whatever its region, and one of
        // region 4 with order 7 ranks (2, 7). Pages of equal rank keep the table's order.
        return std::pair(order >= SIDE_PAGES ? 1 : table().getRegionId(id) > region ? 2 : 0, order);
    };
    std::stable_sort(maps.begin(), maps.end(), [&](int a, int b) { return rank(a) < rank(b); });
    return maps;
}

bool MapManagerScreen::isLocked(int mapId) const {
    std::string filter = table().getFilter(mapId), quests = table().getQuests(mapId);
    // The region holds back only "god" and "side" pages; pages with another filter depend on their
    // quests alone.
    if ((filter == "god" || filter == "side") && _core->getDataManager()->getLastRegion() < table().getRegionId(mapId)) return true;
    if (quests.empty()) return false;
    std::vector<std::string> ids = split(quests, ",");
    // One quest of the list that is active or finished is enough to open the page: with "12,15"
    // and only 15 active it is open.
    return std::none_of(ids.begin(), ids.end(), [this](const std::string& id) {
        int quest = Dynamic(id).toInt();
        return _core->getDataManager()->isQuestActive(quest) || _core->getDataManager()->isQuestFinished(quest);
    });
}

MapManagerScreen::Shelf MapManagerScreen::createShelf(const char* parent, int count, int first, bool immediate, const SlideController::FillCard& fill) {
    const GViewport& view = getCamera()->getViewport();
    GUIElement* holder = getGUIElement(parent);
    holder->disposeChildren();
    holder->setAnchorX(0);
    Shelf shelf;
    // The division rounds down and two cards are added for those cut off at the edges: a view 2640
    // wide gives 4 + 2 = 6 cards, however many entries there are.
    for (int i = 0; i < int((view.screenRight - view.screenLeft) / CARD) + 2; ++i) {
        Ref<GUIElement> card = _assetWrapper->createGUIElement("assets/map_manager/map_manager_card_foreground_prototype.xml");
        holder->addChild(card);
        shelf.cards.push_back(card);
        bool isMap = holder->getName() == "topScroll";
        // The index is read from userData at the tap, not captured here, because a card may have
        // been filled with another entry since. The weak reference keeps the handler from holding
        // its own card alive.
        card->onMouseUp().add(bind(this, [this, isMap, held = WeakRef<GUIElement>(card)](const GMouseInput&) {
            if (held && !DragController::isDragging()) isMap ? mapMouseUp(held->userData.toInt()) : storyMouseUp(held->userData.toInt());
        }));
    }
    shelf.slide = make<SlideController>(holder, shelf.cards, fill, CARD, count);
    shelf.slide->invalidate(false);
    // The right bound is the same expression as in scrollMouseDown_handler; change both together,
    // or the start and the drag will disagree about where the shelf ends.
    shelf.slide->setStartIndex(first, {}, int(view.screenRight) - 2 * GameHelper::getNotchOffset(*_core), immediate);
    return shelf;
}

static void fill(GUIElement& card, int index, const std::string& name, const std::string& info, ImageAsset* asset) {
    card.userData = index;
    card.getChildByName("name", true)->setModel(name);
    card.getChildByName("info", true)->setModel(info);
    auto* skin = dynamic_cast<AssetSkin*>(card.getChildByName("gfx", true)->getSkin());
    // A card filled again with the picture it already has keeps it, without attaching it a second
    // time.
    if (skin && asset && skin->getAsset() != asset) skin->attachAsset(asset, 480);
}

void MapManagerScreen::fillMap(int index, GUIElement* card) {
    int id = _maps[size_t(index)];
    card->setState(isLocked(id) ? "locked" : "default");
    ImageAsset* picture = _assetWrapper->createAsset(table().getMobileAsset(id), false, "graphics/map/");
    fill(*card, index, LocalizationManager::trans(table().getNameLoc(id)), "", picture);
    _assetWrapper->loadAssets();
}

void MapManagerScreen::fillStory(int index, GUIElement* card) {
    const Story& story = _stories[size_t(index)];
    // The time left is worked out when the card is filled and stands until the next fill. An
    // endsAt of 0 comes out negative and leaves the text empty.
    double left = story.endsAt - ServerTime::getTimestamp();
    fill(*card, index, story.name, left > 0 ? LocalizationManager::formatTime(int(left)) : "", _assetWrapper->createAsset(story.mobileAsset, false, "graphics/map/"));
    _assetWrapper->loadAssets();
}

void MapManagerScreen::mapMouseUp(int index) {
    int id = _maps[size_t(index)];
    if (isLocked(id)) return;
    _core->getSoundManager()->playSound("ui_map");
    _core->showMapScreen(table().getRegionId(id), table().getFilter(id), 0, "");
}

void MapManagerScreen::storyMouseUp(int index) {
    int story = _stories[size_t(index)].id;
    BuilderEventManager& builder = *_core->getGameManagers()->getBuilderEventManager();
    // The builder event that is current opens through its own manager; other stories go to the
    // event screen with their id.
    if (builder.getEventId() == story) builder.openUI();
    else _core->showScreen(ScreenType::EVENT_SCREEN, Dynamic::object({{"eventId", story}}));
}

void MapManagerScreen::scrollMouseDown_handler(const GMouseInput& input) {
    const GViewport& view = getCamera()->getViewport();
    // Dividing by the zoom turns the pointer's y into view units: 800 at zoom 2 is 400, which is
    // in the upper half of a view 1000 high and so moves the maps.
    Shelf& shelf = input.contextY / view.zoom < view.screenBottom / 2 ? _mapShelf : _storyShelf;
    // There is no slide before showStart and after hideStart.
    if (!shelf.slide) return;
    Ref<DragController> drag = shelf.slide->onMouseDown_handler(0, int(view.screenRight) - 2 * GameHelper::getNotchOffset(*_core), view.zoom, int(input.contextX));
    if (drag) drag->setSoundEnabled(true);
}

/// Not back into a mine that has closed meanwhile.
bool MapManagerScreen::handleSystemBackButton() {
    int mine = _core->getDataManager()->getLastMine();
    if (_core->getScreenManager()->getPreviousScreenId() == ScreenType::MINE && mine) {
        MapLocation* location = _core->getMapManager()->getLocation(mine);
        // Going back would lead into a mine that is now locked or being renewed, so the player is
        // sent to the upper camp and the button counts as handled.
        if (location && (_core->getMapManager()->isMineLocked2(*location) || location->isRefreshing())) {
            _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
            return true;
        }
    }
    return _core->back();
}

void MapManagerScreen::hideStart() {
    for (Shelf* shelf : {&_mapShelf, &_storyShelf}) {
        // The slide is disposed before the shelf is emptied, which also drops the plain pointers
        // to the cards. The card elements stay in the holder until createShelf clears it.
        if (shelf->slide) shelf->slide->dispose();
        *shelf = {};
    }
    if (_btnBack) _btnBack->dispose();
    _btnBack = nullptr;
    AbstractScreen::hideStart();
}
