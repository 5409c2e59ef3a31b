/*
 * Keeps the offer of mystery boxes and carries a box from its sale to the claim. refreshOffer
 * picks one week and fills _mysteryBoxes and _finish, which the camp button and the popup read;
 * update empties the offer when its time is over. A sale runs through buyBox, then mysteryBoxOpen
 * with the server's answer, then claimCurrentBox, which works on whatever box was opened last.
 * Boxes that the server reports as opened but not confirmed wait in their own list, and the player
 * is reminded of them in camp.
 */
#include "game/seasons/mysterybox/MysteryBoxManager.h"
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/PopupManager.h"
#include "game/seasons/mysterybox/MysteryBoxConfirmPopup.h"
#include "game/seasons/mysterybox/MysteryBoxPopup.h"
#include <algorithm>

// Null as long as there are no game managers; isShown therefore tests it before it asks for the
// offer.
static MysteryBoxManager* managerOf(Core& core) {
    return core.getGameManagers() ? core.getGameManagers()->getMysteryBoxManager() : nullptr;
}

static const HudButton::Register button(
    {.name = "mysteryBoxButton",
     .icon = "ico_mystery_box",
     .isShown =
         [](Core& core) {
             return HudButton::isInCamp(core) && managerOf(core) && managerOf(core)->isMysteryBoxAvailable() &&
                    core.getLoadersManager()->getConfigMobileLoader()->getMysteryBox() == 1;
         },
     .open = [](Core& core) { core.getPopupManager()->showDialog<MysteryBoxPopup>(Dynamic::object()); },
     .getText =
         [](Core& core) { return LocalizationManager::formatTime(managerOf(core)->getFinish() - ServerTime::now()); },
     .getClip = [](Core& core) { return MysteryBoxManager::getButtonPath(core) + "/button_val_box_new"; }});

/// Those that the player has paid but not taken.
static void remind(Core& core) {
    // Both the camp welcome and the server's late answer come here; without this check the same
    // boxes would be asked about twice.
    if (core.getPopupManager()->isPopup(Class::of<MysteryBoxConfirmPopup>())) return;
    for (const MysteryBox& box : managerOf(core)->getUnconfirmedBoxes())
        core.getPopupManager()->showDialog<MysteryBoxConfirmPopup>(Dynamic::object({{"uuid", box.uuid}}));
}

/// And once a session, what is on offer.
static const CampWelcome boxes([](Core& core, Dynamic) {
    MysteryBoxManager& manager = *managerOf(core);
    remind(core);
    // The reminder above runs even without an offer. The mark is set only when the offer really
    // opens, so a player who is still below the level has not used up his one time.
    if (!manager.isMysteryBoxAvailable() || manager.getMysteryBoxShown()) return;
    manager.setMysteryBoxShown(true);
    core.getPopupManager()->showDialog<MysteryBoxPopup>(Dynamic::object());
});

static std::vector<MysteryBoxItemDef> readItems(const Dynamic& list) {
    std::vector<MysteryBoxItemDef> items;
    for (const Dynamic& entry : readList(list)) {
        // Entries that are no objects are left out, so a box may hold fewer things than the list
        // has entries.
        if (!entry.isObject()) continue;
        MysteryBoxItemDef item;
        item.object_id = readInt(entry["object_id"]);
        item.type = entry["type"].toText();
        item.amount = readInt(entry["amount"]);
        item.rarity = entry["rarity"].toText();
        item.poolType = entry["pool_type"].toText();
        items.push_back(item);
    }
    return items;
}

MysteryBoxLoaderCSV& MysteryBoxManager::table() const { return *_core->getLoadersManager()->getMysteryBoxLoader(); }

void MysteryBoxManager::init(Core* core) {
    _core = core;
    // init makes no offer itself: that waits for this event. _core has to be set before, since the
    // handlers work through it.
    core->getGameManagers()->getSpecialWeeksManager()->onWeeksChanged.add(bind(this, &MysteryBoxManager::refreshOffer));
    core->getBackendManagers()->getServerApi()->directUnconfirmedBoxes(
        bind(this, &MysteryBoxManager::unconfirmedBoxes_completed));
}

void MysteryBoxManager::unconfirmedBoxes_completed(const Dynamic& reply) {
    // Here "id" becomes the uuid and "box_def_id" the kind. The things stay in the order of the
    // reply; only mysteryBoxOpen sorts them.
    for (const Dynamic& box : readList(reply["records"]))
        _unconfirmedMysteryBoxes.push_back({readInt(box["id"]), readInt(box["box_def_id"]), readItems(box["items"])});
    if (HudButton::isInCamp(*_core)) remind(*_core); // the answer was slow: he is there already
}

// The offer

bool MysteryBoxManager::isMysteryBoxAvailable() const {
    // Level 20 is enough, 19 is not. getBoxes does not look at the level.
    return !_mysteryBoxes.empty() && _core->getInventoryManager()->getLevel() >= LEVEL;
}
bool MysteryBoxManager::isWithinLimit(int id) const {
    // A limit below 1 means no limit. Otherwise the tokens that buyBox adds are the count of
    // purchases: with a limit of 3, two tokens still allow a box and three do not.
    return table().getLimit(id) < 1 ||
           _core->getInventoryManager()->getItemAmount(ItemType::TOKEN, table().getTokenId(id)) < table().getLimit(id);
}

/// Of all weeks whose boxes can still be bought, the one that matters most.
void MysteryBoxManager::refreshOffer() {
    _mysteryBoxes.clear();
    int best = -1, region = _core->getDataManager()->getLastRegion();
    for (const SpecialWeeksInstance* week : _core->getGameManagers()->getSpecialWeeksManager()->getMysteryBox()) {
        std::vector<int> boxes = week->getInfoArr();
        // The limit is checked for the whole list, before boxes of other regions are dropped: one
        // box that is used up closes its week. Region 0 means everywhere.
        bool isOpen = std::all_of(boxes.begin(), boxes.end(), [this](int id) { return isWithinLimit(id); });
        std::erase_if(boxes, [&](int id) { return table().getRegionId(id) && table().getRegionId(id) != region; });
        // Of two weeks with the same priority the first one stays, because a later one must be
        // strictly higher.
        if (!isOpen || boxes.empty() || (best != -1 && week->priority <= best)) continue;
        best = week->priority;
        _finish = week->time_finish;
        _mysteryBoxes = boxes;
    }
}

void MysteryBoxManager::update() {
    // At the very second of _finish the offer still stands. Nothing new is chosen here; that takes
    // another refreshOffer.
    if (ServerTime::getTimestamp() > _finish) _mysteryBoxes.clear();
}

// A box

/// The price leaves in the packet that asks for the box: the server hears of both or of neither.
void MysteryBoxManager::buyBox(int id, const Callback<int, int, const Dynamic&>& opened) {
    InventoryManager& owned = *_core->getInventoryManager();
    // This token is what isWithinLimit counts. Gems are taken without a look at the balance, so
    // the caller checks them first, as MysteryBoxPopup::buy does.
    if (int token = table().getTokenId(id)) owned.addItem(ItemType::TOKEN, token, 1);
    if (int price = table().getGemsPrice(id)) owned.removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, price);
    _core->getDataManager()->openMysteryBox(id, opened);
}

void MysteryBoxManager::mysteryBoxOpen(int uuid, int id, const Dynamic& items) {
    _currentMysteryBox = {uuid, id, readItems(items)};
    // Things of the "main" pool go to the front, and both groups keep their order: extra, main,
    // other becomes main, extra, other. The popup relies on it, since it enlarges the card at
    // index 0.
    std::stable_partition(_currentMysteryBox.items.begin(), _currentMysteryBox.items.end(),
                          [](const MysteryBoxItemDef& item) { return item.poolType == "main"; });
}

void MysteryBoxManager::claimCurrentBox() {
    for (const MysteryBoxItemDef& item : _currentMysteryBox.items)
        _core->getInventoryManager()->addReward("mysteryBoxClaimReward", item.type, item.object_id, item.amount);
    _core->getDataManager()->confirmMysteryBox(_currentMysteryBox.uuid);
    confirmBox(_currentMysteryBox.uuid);
    // The token from buyBox may have reached the limit, so the week is chosen anew before the
    // popup asks what is left.
    refreshOffer();
}

void MysteryBoxManager::confirmBox(int uuid) {
    auto box = std::find_if(_unconfirmedMysteryBoxes.begin(), _unconfirmedMysteryBoxes.end(),
                            [uuid](const MysteryBox& one) { return one.uuid == uuid; });
    // A box that was bought and claimed in one go is usually not in this list; then nothing
    // happens.
    if (box != _unconfirmedMysteryBoxes.end()) _unconfirmedMysteryBoxes.erase(box);
}

// Its looks

std::string MysteryBoxManager::getGraphicsPath(const Core& core) {
    GMysteryBoxesLoaderCSV& looks = *core.getLoadersManager()->getGMysteryBoxesLoader();
    // Id 0 means that no looks are active, and the default folder is used.
    if (int id = looks.getActiveId())
        return SystemUtil::instance().isWeakDevice() ? looks.getSpineAssetWeak(id) : looks.getSpineAsset(id);
    MurroError::warning("MysteryBoxPopup.getMysteryBoxGraphicsPath", "No active g_mystery_boxes !!");
    return "gui/valentine_box";
}

std::string MysteryBoxManager::getButtonPath(const Core& core) {
    GMysteryBoxesLoaderCSV& looks = *core.getLoadersManager()->getGMysteryBoxesLoader();
    int id = looks.getActiveId();
    return id ? looks.getButtonAsset(id) : "gui/valentine_box";
}

double MysteryBoxManager::getGraphicsScale(const Core& core) {
    GMysteryBoxesLoaderCSV& looks = *core.getLoadersManager()->getGMysteryBoxesLoader();
    int id = looks.getActiveId();
    // Must choose by the same test as getGraphicsPath: the figures for weak devices have a scale
    // of their own.
    return !id ? 1 : SystemUtil::instance().isWeakDevice() ? looks.getScaleWeak(id) : looks.getScale(id);
}
